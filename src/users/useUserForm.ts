import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { isAcceptedWith, isUnreadable } from '#/network/answers';
import { showToast } from '#/store/showToast';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { endsWithin } from '#/utils/endsWithin';
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import {
  accepted,
  type RecordContent,
  type SaveProgress,
  type StoredRecord,
  saveRecord,
} from './recordSaving';
import { useRecordLoad } from './useRecordLoad';
import {
  allowedWeekdays,
  buildUserPayload,
  type ClientTypeAccess,
  COMPANY_USER,
  type Company,
  createInitialState,
  SUPPLIER_ACCOUNT,
  type UserFormState,
  userFromRecord,
  validateUserForm,
} from './userRecord';
import { useUserConfiguration } from './userRights';
import {
  addUser,
  editUser,
  getClientTypeByRoleId,
  getDistrict,
  getFactoriesByMobile,
  insertUser,
  refusalOf,
  updateUser,
} from './userServices';

/** A host may never tell that it has copied the suppliers; the user can pick one all the same. */
const COPY_PATIENCE = 10_000;

export interface UserFormParams {
  /** Of the edited user. */
  id?: string;
  refreshList?: () => Promise<void>;
  /** A supplier's application for an account. */
  factoryChainApply?: { mobile: string; area_code: string };
}

/** The edited record, from the server's answer on. */
export function useUserForm({ id, factoryChainApply: application }: UserFormParams) {
  const configuration = useUserConfiguration();
  const isEdit = Boolean(id);
  const hasAccountTypes = isFlagSet(configuration.is_open_factory_chain_module);
  const [user, changeUser, latestUser] = useDraftStateWithRef<UserFormState>(() => ({
    ...createInitialState(),
    ...(!isEdit &&
      application && {
        user_type: SUPPLIER_ACCOUNT,
        area_code: application.area_code,
        user_name: application.mobile,
      }),
  }));
  const [companies, changeCompanies, latestCompanies] = useDraftStateWithRef<readonly Company[]>([]);
  const [supplierClasses, setSupplierClasses] = useState('');
  const [areLimitsShown, showLimits] = useState(false);
  const [clientTypeLoads] = useState(latestOnly);
  const clientTypesLoad = useRef<Promise<boolean>>(undefined);
  const progress = useRef<SaveProgress>({});

  const patchUserForm = (patch: Partial<UserFormState>) =>
    changeUser(draft => {
      Object.assign(draft, patch);
    });

  /** Whether the server has told them. */
  async function fetchClientTypeAccess(roleId: string, userId?: string): Promise<boolean> {
    const isCurrent = clientTypeLoads.next();
    const answer = roleId
      ? await getClientTypeByRoleId({ roleId, id: userId, action: userId ? 'edit' : 'add' }).catch(() => null)
      : null;
    if (isCurrent()) patchUserForm({ client_type_access: clientTypesOf(answer) });
    const isTold = isAcceptedWith('client_type', answer);
    // Of all other failures the client tells.
    if (!isTold && isUnreadable(answer)) showToast(t('request_failed'));
    return !roleId || isTold;
  }

  const loadClientTypeAccess = (roleId: string, userId?: string) => {
    clientTypesLoad.current = fetchClientTypeAccess(roleId, userId);
    return clientTypesLoad.current;
  };

  /** For a save: without the client types of their role users would lose their prices. */
  async function hasClientTypes(): Promise<boolean> {
    if ((await clientTypesLoad.current) === false) {
      void loadClientTypeAccess(latestUser.current.role_id, latestUser.current.id);
    }
    let load: Promise<boolean> | undefined;
    let isLoaded = true;
    // Another role may be picked meanwhile.
    while (load !== clientTypesLoad.current) {
      load = clientTypesLoad.current;
      isLoaded = (await load) !== false;
    }
    return isLoaded;
  }

  const fillEdited = (record: Record<string, unknown>) => {
    const edited = userFromRecord(record);
    progress.current = { held: { id: String(id), lockVersion: record.lock_version } };
    changeUser(edited.user);
    changeCompanies(edited.companies);
    showLimits(edited.user.weekly_limit.some(({ week, day }) => week !== '' || day !== ''));
    void loadClientTypeAccess(edited.user.role_id, edited.user.id);
  };

  const fillNew = async (record: unknown, isCurrent: () => boolean) => {
    patchUserForm({ weekly_allowed_date: allowedWeekdays(record) });
    const { sys_country_id: home } = configuration;
    if (!application && home) {
      const country = (await getDistrict()).find(row => row.id === String(home));
      if (country && isCurrent()) patchUserForm({ area_code: country.area_code });
    }
    if (!application) return;
    const command = await applicantsSupplier(application.mobile);
    if (command && isCurrent()) patchUserForm({ command });
  };

  async function fill(isCurrent: () => boolean): Promise<void> {
    const answer = await (id ? editUser(id) : addUser());
    if (!isCurrent()) return;
    const record = isRecord(answer) ? answer.rs : undefined;
    setSupplierClasses(String(answer.factory_chain_class_id ?? ''));
    if (!id) await fillNew(record, isCurrent);
    else if (isRecord(record)) fillEdited(record);
    else throw new Error(refusalOf(answer));
  }

  const { isLoading, error } = useRecordLoad([id, application, configuration.sys_country_id], fill);

  const context = () => ({ isEdit, companies: latestCompanies.current, configuration });
  /** The key of what has to be mended first. */
  const findMistake = () => validateUserForm(latestUser.current, context());
  const save = () =>
    saveRecord(progress.current, buildUserPayload(latestUser.current, context()), {
      insert: insertUser,
      update: updateUser,
      read: storedId => readUser(storedId, configuration),
      compared: comparedUser,
    });

  const presetType = useEffectEvent(() => {
    // Opened first of all, the form is there before the configuration that asks the user to choose.
    if (!isEdit && !application) patchUserForm({ user_type: hasAccountTypes ? '' : COMPANY_USER });
  });
  useEffect(() => presetType(), [hasAccountTypes]);

  return {
    findMistake,
    save,
    isEdit,
    isLoading,
    error,
    hasAccountTypes,
    configuration,
    user,
    latestUser,
    patchUserForm,
    companies,
    changeCompanies,
    supplierClasses,
    areLimitsShown,
    showLimits,
    loadClientTypeAccess,
    hasClientTypes,
  };
}

export type UserForm = ReturnType<typeof useUserForm>;

function clientTypesOf(answer: unknown): ClientTypeAccess[] {
  if (!isRecord(answer) || !Array.isArray(answer.client_type)) return [];
  const { user_client_type_access: granted } = answer;
  return answer.client_type.filter(isRecord).map(type => ({
    ...(type as unknown as ClientTypeAccess),
    checked: isRecord(granted) && Boolean(granted[String(type.id)]),
  }));
}

/** As the server holds it now, with the client types that it tells apart. */
async function readUser(id: string, configuration: Record<string, unknown>): Promise<StoredRecord> {
  const { rs } = accepted('rs', await editUser(id));
  const record = isRecord(rs) ? rs : {};
  const { user, companies } = userFromRecord(record);
  const types =
    user.role_id &&
    accepted('client_type', await getClientTypeByRoleId({ roleId: user.role_id, id, action: 'edit' }));
  const stored = { ...user, client_type_access: clientTypesOf(types) };
  return {
    id,
    lockVersion: record.lock_version,
    content: buildUserPayload(stored, { isEdit: true, companies, configuration }),
  };
}

/** The form has further columns of the supplier than the server, and not all that identifies the user. */
function comparedUser({ id, lock_version, command, ...content }: RecordContent): RecordContent {
  return { ...content, supplier: isRecord(command) && command.comp_id };
}

/** The one supplier with the applicant's number, once the phone's copy of the suppliers is up to date. */
async function applicantsSupplier(mobile: string): Promise<Record<string, string> | undefined> {
  try {
    const copied = syncDataWithServer(['company']);
    const answer = (await endsWithin(COPY_PATIENCE, copied)) && (await copied);
    if (answer !== 'sync_success' && !(isRecord(answer) && answer.success === true)) return undefined;
    const [supplier, second] = await getFactoriesByMobile(mobile);
    if (!supplier || second) return undefined;
    return { comp_id: String(supplier.id), comp_name: supplier.value, value: supplier.value };
  } catch (failure) {
    console.warn('同步或匹配申请供应商失败', failure);
    return undefined;
  }
}
