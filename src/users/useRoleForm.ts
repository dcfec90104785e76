import { useRef, useState } from 'react';
import { hasRight } from '#/config/hasRight';
import type { ApiEnvelope } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { getFirstExpandableSecondId } from './permissionTree';
import {
  accepted,
  type RecordContent,
  type SaveProgress,
  type StoredRecord,
  saveRecord,
} from './recordSaving';
import { type EditedRole, roleContent, roleFromAnswer } from './roleRecord';
import { useRecordLoad } from './useRecordLoad';
import { useUserConfiguration } from './userRights';
import { addRole, editRole, getRolesNamed, insertRole, refusalOf, updateRole } from './userServices';

interface RoleState extends EditedRole {
  /** The menu whose parts are shown. */
  currentIndex: number;
  openSecondId?: string;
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
  const { rights_level: rightsLevel, purview } = useUserConfiguration();
  const [role, setRole] = useState(emptyRole);
  const progress = useRef<SaveProgress>({});
  const patchRole = (patch: Partial<RoleState>) => setRole(current => ({ ...current, ...patch }));

  async function fill(isCurrent: () => boolean): Promise<void> {
    const answer = await (id ? editRole(id) : addRole());
    if (!isCurrent()) return;
    const record = id && isRecord(answer) ? answer.rs : undefined;
    if (id && !isRecord(record)) throw new Error(refusalOf(answer));
    progress.current = id ? { held: storedRole(id, answer, rightsLevel) } : {};
    const loaded = roleFromAnswer(answer, isRecord(record) ? record : undefined);
    patchRole({
      ...loaded,
      role_name: (id ? loaded.role_name : initialRoleName) ?? '',
      currentIndex: 0,
      openSecondId: getFirstExpandableSecondId(loaded.tree[0]),
    });
  }

  const { isLoading, error } = useRecordLoad([id, initialRoleName], fill);

  const save = () =>
    saveRecord(progress.current, roleContent(role, rightsLevel), {
      insert: insertRole,
      update: updateRole,
      read: async storedId => storedRole(storedId, accepted('rs', await editRole(storedId)), rightsLevel),
      ...(hasRight(purview, 'Role', 'index') && { namesakes: roleNamesakes }),
    });

  return { role, patchRole, isLoading, error, save };
}

async function roleNamesakes({ role_name }: RecordContent): Promise<string[]> {
  return (await getRolesNamed(textOf(role_name))).map(({ id }) => String(id));
}

function storedRole(id: string, answer: ApiEnvelope, rightsLevel: unknown): StoredRecord {
  const record = isRecord(answer.rs) ? answer.rs : {};
  const content = roleContent(roleFromAnswer(answer, record), rightsLevel);
  return { id, lockVersion: record.lock_version, content };
}
