import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import {
  buildPermissionTreeFromRoleNode,
  getFirstExpandableSecondId,
  getSelectedRoleNodeIds,
  type PermissionNode,
} from './permissionTree';
import { getNodeList, isThirdLevel, normalizeRolePriceOptions, type RolePriceOption } from './roleRecord';
import { addRole, editRole, refusalOf } from './userServices';

interface RoleState {
  role_name: string;
  comment: string;
  prices: RolePriceOption[];
  tree: readonly PermissionNode[];
  /** The menu whose parts are shown. */
  currentIndex: number;
  openSecondId?: string;
  isThreeLevel: boolean;
}

const emptyRole: RoleState = {
  role_name: '',
  comment: '',
  prices: [],
  tree: [],
  currentIndex: 0,
  isThreeLevel: false,
};

/** The edited role, from the server's answer on. */
export function useRoleForm(id?: string, initialRoleName?: string) {
  const [role, setRole] = useState(emptyRole);
  const [isLoading, setLoading] = useState(true);
  const [error, setError] = useState<string>();
  const lockVersion = useRef<unknown>(undefined);
  const [latest] = useState(latestOnly);
  const patchRole = (patch: Partial<RoleState>) => setRole(current => ({ ...current, ...patch }));

  async function fill(isCurrent: () => boolean): Promise<void> {
    const answer = await (id ? editRole(id) : addRole());
    if (!isCurrent()) return;
    const record = id && isRecord(answer) ? answer.rs : undefined;
    if (id && !isRecord(record)) throw new Error(refusalOf(answer));
    const edited = isRecord(record) ? record : undefined;
    lockVersion.current = edited?.lock_version;
    const granted = edited ? getSelectedRoleNodeIds(edited) : [];
    const tree = buildPermissionTreeFromRoleNode(getNodeList(answer), granted);
    patchRole({
      ...(edited
        ? { role_name: String(edited.role_name ?? ''), comment: String(edited.comment ?? '') }
        : initialRoleName && { role_name: initialRoleName }),
      prices: normalizeRolePriceOptions(answer, edited, Boolean(id)),
      isThreeLevel: isThirdLevel(answer),
      tree,
      currentIndex: 0,
      openSecondId: getFirstExpandableSecondId(tree[0]),
    });
  }

  const load = useEffectEvent(async () => {
    const isCurrent = latest.next();
    setLoading(true);
    setError(undefined);
    try {
      await fill(isCurrent);
    } catch (failure) {
      if (isCurrent()) setError((failure instanceof Error && failure.message) || 'load failed');
    }
    if (isCurrent()) setLoading(false);
  });
  useEffect(() => {
    void load();
    return latest.cancel;
  }, [id, initialRoleName, latest]);

  return { role, patchRole, isLoading, error, lockVersion };
}
