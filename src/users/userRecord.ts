/*
 * Turns a server record into the state of the user form, checks that state and builds the body
 * that saves it. A new user starts from `createInitialState`, an existing one from
 * `userFromRecord`, which lays the record over the same defaults. Chosen companies travel beside
 * the state, in the context that `validateUserForm` and `buildUserPayload` both take. The user
 * type splits both functions: a supplier account needs only its binding, while a company user has
 * a role, login limits and document permissions. Validation is a separate step that building the
 * body doesn't repeat.
 */
import type { CompleteRow } from '#/data/autoCompleteSources';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { isValidNewPassword } from './passwordRules';
import type { RecordContent } from './recordSaving';
import { signedInUser } from './userRights';

/** "1" works for the company, "6" for a supplier. */
export const COMPANY_USER = '1';
export const SUPPLIER_ACCOUNT = '6';

export interface WeeklyLimit {
  week: string;
  day: string;
}

export interface ClientTypeAccess {
  id: string | number;
  client_type_name?: string;
  /** The user may see that client type's prices. */
  checked: boolean;
  [further: string]: unknown;
}

export type SupplierBinding = Record<string, unknown>;

/**
 * The keys follow the order of the list, Monday "1" to Sunday "7", so moving an entry changes what
 * is stored.
 */
export const WEEKDAY_OPTIONS = [
  'Monday',
  'Tuesday',
  'Wednesday',
  'Thursday',
  'Friday',
  'Saturday',
  'Sunday',
].map((label, at) => ({ key: String(at + 1), label }));

export const MONTH_WEEK_OPTIONS = ['first_week', 'second_week', 'third_week', 'fourth_week'].map(
  (label, at) => ({ key: String(at + 1), label }),
);

/** `owner` "1": the user can't see what others wrote; the days say how far back. */
export const DOC_PERMISSION_KINDS = [
  { title: 'preOrder', suffix: '' },
  { title: 'salesOrder', suffix: '_sale' },
  { title: 'productionOrder', suffix: '_production' },
  { title: 'instockOrder', suffix: '_instock' },
].map(({ title, suffix }) => ({
  title,
  owner: `doc_rights_owner${suffix}`,
  view: `doc_viewable_days${suffix}`,
  edit: `doc_editable_days${suffix}`,
}));

/**
 * The string types hold for a fresh form; after `userFromRecord` a field may be undefined or a
 * number, as most values are taken over unconverted.
 */
export interface UserFormState {
  id?: string;
  lock_version?: unknown;
  user_type: string;
  user_name: string;
  area_code: string;
  real_name: string;
  role_id: string;
  role_name: string;
  client_type_access: ClientTypeAccess[];
  user_password: string;
  user_password_confirm: string;
  user_ip: string;
  weekly_allowed_date: string[];
  weekly_limit: WeeklyLimit[];
  daily_start_time: string;
  daily_end_time: string;
  system_timeout: string;
  comments: string;
  command: SupplierBinding;
  doc_permission: Record<string, string>;
}

/**
 * Spread it into a new object for each row, as `createInitialState` does; otherwise editing one
 * row in place would change the others.
 */
export const EMPTY_WEEKLY_LIMIT: WeeklyLimit = { week: '', day: '' };

/**
 * Builds new arrays and objects on every call, so two forms share no state.
 */
export function createInitialState(): UserFormState {
  return {
    user_type: '',
    user_name: '',
    area_code: '',
    real_name: '',
    role_id: '',
    role_name: '',
    client_type_access: [],
    user_password: '',
    user_password_confirm: '',
    user_ip: '',
    weekly_allowed_date: [],
    weekly_limit: [{ ...EMPTY_WEEKLY_LIMIT }],
    daily_start_time: '',
    daily_end_time: '',
    system_timeout: '',
    comments: '',
    command: {},
    doc_permission: Object.fromEntries(
      DOC_PERMISSION_KINDS.flatMap(({ owner, view, edit }) => [
        [owner, '0'],
        [view, ''],
        [edit, ''],
      ]),
    ),
  };
}

export interface Company extends CompleteRow {
  id: string;
}

/** An existing user as the server answers it; some of its texts may be missing and then stay so. */
export function userFromRecord(record: Record<string, unknown>): {
  user: UserFormState;
  companies: Company[];
} {
  // Anything that isn't an object counts as empty, so the reads below give undefined instead of
  // throwing.
  const rule = isRecord(record.login_rule) ? record.login_rule : {};
  const daily = isRecord(rule.daily) ? rule.daily : {};
  // The cast only quiets the compiler. Spread after the defaults, a missing field replaces the
  // initial blank with undefined.
  const same = (name: string) => record[name] as never;
  // Zero, as number or text, is shown as blank. The owner flags pass through here too, and
  // `buildUserPayload` turns their blank back into "0".
  const permission = (name: string) => [name, String(record[name]) === '0' ? '' : same(name)] as const;
  const companies = Array.isArray(record.user_basics) ? record.user_basics.filter(isRecord) : [];
  // The passwords and `client_type_access` aren't read from the record and keep their initial
  // values. Unless the caller fills in the client types before saving, an empty list is sent.
  return {
    user: {
      ...createInitialState(),
      id: same('id'),
      user_type: textOf(record.user_type),
      user_name: same('user_name'),
      area_code: same('area_code'),
      real_name: same('real_name'),
      role_id: same('role_id'),
      role_name: same('role_name'),
      user_ip: same('user_ip'),
      system_timeout: same('system_timeout'),
      comments: same('comments'),
      lock_version: record.lock_version,
      weekly_allowed_date: allowedWeekdays(record),
      weekly_limit: weeklyLimits(rule.weekly_limit),
      daily_start_time: daily.start_time as never,
      daily_end_time: daily.end_time as never,
      command: isRecord(record.command) ? record.command : {},
      doc_permission: Object.fromEntries(
        DOC_PERMISSION_KINDS.flatMap(({ owner, view, edit }) => [owner, view, edit].map(permission)),
      ),
    },
    companies: companies.map(({ basic_id, basic_name }) => ({
      id: String(basic_id),
      value: textOf(basic_name),
    })),
  };
}

/**
 * Takes the whole record, not its `login_rule`. Days become text before the `Set` sees them, since
 * 1 and "1" would otherwise count as two; a missing or malformed rule gives no days.
 */
export function allowedWeekdays(record: unknown): string[] {
  const rule = isRecord(record) && isRecord(record.login_rule) ? record.login_rule : {};
  return Array.isArray(rule.weekly_allowed_date) ? [...new Set(rule.weekly_allowed_date.map(String))] : [];
}

function weeklyLimits(limits: unknown): WeeklyLimit[] {
  // The rows may come as an array or as an object with numbered keys, whose values JavaScript
  // lists in ascending order of those keys.
  const rows = Array.isArray(limits) ? limits : isRecord(limits) ? Object.values(limits) : [];
  return rows.map(row => {
    // `day` wins over `date`, the name used in some records. A row that isn't an object stays as a
    // blank one, so the later rows keep their positions.
    const { week, day, date } = isRecord(row) ? row : {};
    return { week: String(week ?? ''), day: String(day ?? date ?? '') };
  });
}

export interface UserFormContext {
  isEdit: boolean;
  companies: readonly Company[];
  configuration: Record<string, unknown>;
}

/** The company runs several companies, and the signed-in user may say which of them another one works for. */
export function choosesCompanies(user: UserFormState, configuration: Record<string, unknown>): boolean {
  // The signed-in user's type is made text first, so 1 and "1" count alike.
  return (
    user.user_type !== SUPPLIER_ACCOUNT &&
    configuration.show_many_basic === '1' &&
    String(signedInUser(configuration).user_type) === COMPANY_USER
  );
}

/** The key of what has to be mended first; empty when the user may be saved. */
export function validateUserForm(
  user: UserFormState,
  { isEdit, companies, configuration }: UserFormContext,
): string {
  // The order of the checks decides which message appears, since only the first failure is
  // returned.
  if (!user.user_type) return 'Please select user type';
  // At least seven digits and nothing else: a plus sign or a space is refused, as the country's
  // code has its own field.
  if (!/^[0-9]{7,}$/.test(user.user_name)) return 'Please enter valid phone';
  if (!user.area_code) return 'Please enter area code';
  // Ends the check for suppliers, so name, role, password and companies are never asked of them.
  if (user.user_type === SUPPLIER_ACCOUNT) return user.command.comp_id ? '' : 'Please select supplier';
  if (!user.real_name) return 'Please enter name';
  if (!user.role_id) return 'Please select role';
  // Passwords are checked only for a new user, matching the body, which leaves them out of an
  // edit.
  if (!isEdit) {
    if (!isValidNewPassword(user.user_password)) return 'Please enter password';
    if (user.user_password !== user.user_password_confirm) return 'Password not same';
  }
  return choosesCompanies(user, configuration) && companies.length === 0 ? 'Please select company' : '';
}

/** The body that stores a user. */
export function buildUserPayload(
  user: UserFormState,
  { isEdit, companies, configuration }: UserFormContext,
): RecordContent {
  const { id, lock_version, user_type, user_name, area_code, comments } = user;
  if (user_type === SUPPLIER_ACCOUNT) {
    // A new account has no stored binding yet, so an id that came along with the chosen supplier
    // is dropped.
    const bindingId = isEdit ? user.command.id : '';
    const { sys_id } = signedInUser(configuration);
    // In `command` the spread comes first, so `id` and `sys_id` here override those of the
    // binding.
    return {
      id,
      lock_version,
      user_type,
      user_name,
      area_code,
      comments,
      command: { ...user.command, id: bindingId, sys_id },
    };
  }
  // Only the ids of ticked client types are sent, and an owner flag other than 1 goes out as "0".
  // When editing, the last spread is of `false`, which adds no keys.
  return {
    id,
    lock_version,
    user_type,
    basic_ids: companies.map(company => company.id),
    user_name,
    area_code,
    real_name: user.real_name,
    role_id: user.role_id,
    client_type_access: user.client_type_access.filter(({ checked }) => checked).map(type => type.id),
    user_ip: user.user_ip,
    login_rule: {
      weekly_allowed_date: user.weekly_allowed_date,
      weekly_limit: user.weekly_limit,
      daily: { start_time: user.daily_start_time, end_time: user.daily_end_time },
    },
    system_timeout: user.system_timeout,
    ...Object.fromEntries(
      DOC_PERMISSION_KINDS.flatMap(({ owner, view, edit }) => [
        [owner, String(user.doc_permission[owner]) === '1' ? '1' : '0'],
        [view, user.doc_permission[view]],
        [edit, user.doc_permission[edit]],
      ]),
    ),
    comments,
    ...(!isEdit && {
      user_password: user.user_password,
      user_password_confirm: user.user_password_confirm,
    }),
  };
}
