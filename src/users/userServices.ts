/*
 * Reads and changes users and roles over HTTP, and looks up companies, employees, suppliers and
 * country codes by SQL. The index reads pass through `readPage`, which gives the server's paging
 * one shape; the screens ask for single pages, while `readAll` collects them for searches by name
 * or id. Writes return the server's envelope unread, leaving its judgement to the caller. The
 * lookups send a query together with a function that turns the answer into rows.
 */
import type { CompleteRow } from '#/data/autoCompleteSources';
import { executeSqlWithProcessor } from '#/data/executeSqlWithProcessor';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { buildCompleteSql, escapeSqlString } from '#/data/sqlBuilders';
import { isAccepted, isAnswered, messageText } from '#/network/answers';
import { type ApiEnvelope, type HttpRequestOptions, httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';
import { FailedReadError, type RecordContent } from './recordSaving';

/**
 * Posted to the server as it stands, so the field names are those of the request.
 */
export interface RemotePageRequest {
  /** From 1. */
  nextPage: number;
  listRows: number;
}

/**
 * Check `isMissing` before trusting an empty `list`: a refused read looks like an index without
 * rows otherwise.
 */
export interface RemotePage<Row> {
  list: Row[];
  total: number;
  hasMore: boolean;
  /** The server refused it, or gave no answer that could be read. */
  isMissing?: boolean;
}

export interface UserIndexItem {
  /**
   * May be a number or a text, so compare it as text, as `isListed` does.
   */
  id: string | number;
  /** "6" for a supplier account, "1" for a company user. */
  user_type?: string | number;
  real_name?: string;
  factory_name?: string;
  role_name?: string;
  dd_user_type?: string;
  /** The phone number. */
  user_name?: string;
  area_code?: string;
  /** "6" while the account is locked. */
  is_lock?: string | number;
  last_login_time?: string;
  fmd_last_login_time?: string;
  fmd_create_time?: string;
  comments?: string;
}

export interface RoleIndexItem {
  id: string | number;
  role_name?: string;
  dd_role_type?: string;
  is_admin?: string | number;
  comment?: string;
  comments?: string;
  create_time?: string;
}

export interface CountryCodeRow {
  id: string;
  country_name: string;
  district_name: string;
  district_name_en: string;
  area_code: string;
}

/**
 * Shared by inserting and updating, for users and roles alike; a change here reaches all four
 * calls.
 */
const saving: HttpRequestOptions = {
  usePostHeader: true,
  showToast: true,
  showLoading: true,
  networkToast: true,
};
const deleting: HttpRequestOptions = { showToast: true, showLoading: true };

export function getUserIndex({
  type,
  ...page
}: RemotePageRequest & { type: '1' | '6' }): Promise<RemotePage<UserIndexItem>> {
  // The type goes into the address, and only the paging fields into the body.
  return readIndex(`/User/index?show_type=${type}`, page);
}

export function getRoleIndex(page: RemotePageRequest): Promise<RemotePage<RoleIndexItem>> {
  return readIndex('/Role/index', page);
}

async function readIndex<Row>(list: string, page: RemotePageRequest): Promise<RemotePage<Row>> {
  const answer = await httpClient.post(list, page);
  // Of a refusal or a lost connection the client has told, but not of the web page of a network's login.
  if (!isRecord(answer)) throw new Error(t('request_failed'));
  // A refusal isn't thrown here but returned with `isMissing` set, unlike in `readAll`.
  return readPage(answer, page.nextPage);
}

/** Fails when the server doesn't tell them. */
export async function getRolesNamed(name: string): Promise<RoleIndexItem[]> {
  const roles = await readAll<RoleIndexItem>('/Role/index');
  // The whole name must match, including upper and lower case; only outer spaces are forgiven.
  return roles.filter(role => trimmedText(role.role_name) === name.trim());
}

/** Whether the server still has the user, or the role. Fails when it doesn't say. */
export const isUserListed = ({ id, user_type }: UserIndexItem) =>
  isListed(`/User/index?show_type=${user_type ?? '1'}`, id);
export const isRoleListed = ({ id }: RoleIndexItem) => isListed('/Role/index', id);

async function isListed(list: string, id: string | number): Promise<boolean> {
  // Reads the entire index before looking. A failed page throws, so false does mean that a
  // complete read didn't contain the id.
  const rows = await readAll<Pick<RoleIndexItem, 'id'>>(list);
  return rows.some(row => String(row.id) === String(id));
}

async function readAll<Row>(list: string): Promise<Row[]> {
  const rows: Row[] = [];
  let hasMore = true;
  // With three pages in all, it asks for 1, 2 and 3 and then stops. Each request waits for the one
  // before, because only that answer tells whether another page follows.
  for (let nextPage = 1; hasMore; nextPage += 1) {
    const answer = await httpClient.post(list, { nextPage, listRows: 500 });
    const page = readPage<Row>(answer, nextPage);
    // Stopping with the rows so far would make an existing user or role look deleted. The error
    // carries the answer, so the caller can still see what the server said.
    if (page.isMissing) throw new FailedReadError(answer);
    rows.push(...page.list);
    hasMore = page.hasMore;
  }
  return rows;
}

export const addUser = (): Promise<ApiEnvelope> => httpClient.post('/User/add');
export const editUser = (id: string): Promise<ApiEnvelope> => httpClient.get('/User/edit', { id });
export const insertUser = (user: RecordContent): Promise<ApiEnvelope> =>
  httpClient.post('/User/insert', user, saving);
export const updateUser = (user: RecordContent): Promise<ApiEnvelope> =>
  httpClient.post('/User/update', user, saving);
/**
 * The id is encoded because it is written into the address by hand; the parameters are therefore
 * left undefined.
 */
export const deleteUser = (id: string): Promise<ApiEnvelope> =>
  httpClient.get(`/User/delete?id=${encodeURIComponent(id)}`, undefined, deleting);

interface NewPassword {
  id: string;
  user_name: string;
  user_password: string;
  user_password_confirm: string;
}

/** This and the next call leave every message to the screen. */
export function resetUserPassword(password: NewPassword): Promise<ApiEnvelope> {
  return httpClient.post('/User/resetPasswd', password, { usePostHeader: true, showToast: false });
}

/**
 * `sys_id` is passed on as it was given, hence the open type.
 */
export function unlockUser(id: string, sys_id: unknown): Promise<ApiEnvelope> {
  return httpClient.get('/User/unlock', { id, sys_id }, { showToast: false, showLoading: true });
}

export const addRole = (): Promise<ApiEnvelope> => httpClient.post('/Role/add');
export const editRole = (id: string): Promise<ApiEnvelope> => httpClient.get('/Role/edit', { id });
export const insertRole = (role: RecordContent): Promise<ApiEnvelope> =>
  httpClient.post('/Role/insert', role, saving);
export const updateRole = (role: RecordContent): Promise<ApiEnvelope> =>
  httpClient.post('/Role/update', role, saving);
export const deleteRole = (id: string): Promise<ApiEnvelope> =>
  httpClient.get(`/Role/delete?id=${encodeURIComponent(id)}`, undefined, deleting);

/** The client types whose prices a role may see, and which of them this user does. */
export function getClientTypeByRoleId({
  roleId,
  id = '',
  action = '',
}: {
  roleId: string;
  id?: string;
  action?: string;
}): Promise<ApiEnvelope> {
  // Without a user, `id` and `action` are sent as blank texts rather than left out.
  return httpClient.get('/Ajax/getClientTypeByRoleId', { role_id: roleId, id, action });
}

interface PickerQuery {
  term?: string;
}

/**
 * Searches companies by name; a non-empty `ids` narrows the result to those companies.
 */
export function getCompanyNameAutoComplete({
  term,
  ids = [],
}: PickerQuery & { ids?: readonly unknown[] }): Promise<CompleteRow[]> {
  // The ids travel as named parameters, not as part of the query: 4 and 9 give `id0` = 4 and `id1`
  // = 9.
  const params = Object.fromEntries(ids.map((id, at) => [`id${at}`, id]));
  // Must number the names just as `params` does, here ":id0, :id1", or a placeholder would have no
  // value.
  const names = ids.map((_, at) => `:id${at}`).join(', ');
  // Without ids the second condition is blank, because many databases refuse an empty `IN ()`.
  const sql = buildCompleteSql(
    {
      table: 'basic',
      searchField: 'basic_name',
      selectFields: ['id AS id', 'basic_name AS value'],
      fixedConditions: ['to_hide = 1', ids.length > 0 ? `id IN (${names})` : ''],
      orderDirection: 'DESC',
    },
    term,
  );
  return executeSqlWithProcessor(sql, normalizeOptions, params);
}

export function getEmployeeAutoComplete({ term }: PickerQuery): Promise<CompleteRow[]> {
  const sql = buildCompleteSql(
    {
      table: 'employee',
      searchField: 'employee_name',
      selectFields: ['id AS id', 'employee_name AS value'],
      fixedConditions: ['to_hide = 1'],
      orderDirection: 'DESC',
    },
    term,
  );
  return executeSqlWithProcessor(sql, normalizeOptions);
}

/** Suppliers of these classes; a text that is no list of ids finds none. */
export async function getFactoryAutoComplete({
  term = '',
  classId,
}: PickerQuery & { classId: string }): Promise<CompleteRow[]> {
  // `classId` is written straight into the query below, so this test must stay ahead of it. "3,12"
  // passes; a blank text, "3," or "3, 12" gives no suppliers and sends no query.
  if (!/^\d+(,\d+)*$/.test(classId)) return [];
  // The join yields a row for each matching class, so without `DISTINCT` a supplier in classes 3
  // and 12 would be listed twice. At most 40 are returned, so a longer list has to be narrowed by
  // `term`.
  return executeSqlWithProcessor(
    `SELECT DISTINCT company.id AS id, company.comp_name AS value FROM company
     INNER JOIN factory_class_info ON company.id = factory_class_info.factory_id
     WHERE company.comp_type = 2 AND company.to_hide = 1 AND factory_class_info.factory_class_id IN (${classId})
     AND company.comp_name LIKE '%${escapeSqlString(term)}%'
     ORDER BY company.comp_name DESC LIMIT 40`,
    normalizeOptions,
  );
}

/** Two are enough to know that the number names no one supplier. */
export async function getFactoriesByMobile(mobile: string): Promise<CompleteRow[]> {
  // The number must equal the stored one exactly; spaces or a country's code in front make it a
  // different text.
  return executeSqlWithProcessor(
    `SELECT id, comp_name AS value FROM company
     WHERE comp_type = 2 AND to_hide = 1 AND mobile = '${escapeSqlString(mobile)}' LIMIT 2`,
    normalizeOptions,
  );
}

/**
 * Finds countries by dialling code or by either name. There is no limit on the rows, so a blank
 * term brings the whole list.
 */
export async function getDistrict(term = ''): Promise<CountryCodeRow[]> {
  const like = `LIKE '%${escapeSqlString(term.trim())}%'`;
  // The brackets keep the three alternatives together; without them `AND` would bind first and the
  // conditions on `parent_id` and `to_hide` would apply to the last one only. `country_name` takes
  // the English name and falls back to the other when that is blank.
  return executeSqlWithProcessor(
    `SELECT id, area_code, district_name_en, district_name FROM district
     WHERE (area_code ${like} OR district_name_en ${like} OR district_name ${like})
     AND parent_id = 0 AND to_hide = 1 ORDER BY district_name_en ASC`,
    answer =>
      normalizeSqlRows(answer).map(({ id, area_code, district_name, district_name_en }) => ({
        id: textOf(id),
        country_name: textOf(district_name_en) || textOf(district_name),
        district_name: textOf(district_name),
        district_name_en: textOf(district_name_en),
        area_code: textOf(area_code),
      })),
  );
}

/** `page` is the one that was asked for: some servers don't repeat it, and would have more for ever. */
function readPage<Row>(answer: ApiEnvelope, page: number): RemotePage<Row> {
  // The rows lie one level deeper than the name suggests, in `answer.list.list`, with the paging
  // beside the outer `list`.
  const { list: listed, pageInfo } = answer;
  const list = isRecord(listed) && Array.isArray(listed.list) ? listed.list.filter(isRecord) : [];
  // Without a `totalRows` the rows of this page are counted, and without `totalPages` there is no
  // further page.
  const { nowPage, totalPages = 0, totalRows = list.length } = isRecord(pageInfo) ? pageInfo : {};
  // With three pages and no `nowPage`, asking for page 3 compares 3 > 3 and ends the reading. An
  // answer without a status counts as read when it has a `list` object; with one, the status alone
  // decides.
  return {
    list: list as Row[],
    total: Number(totalRows),
    hasMore: Number(totalPages) > (Number(nowPage) || page),
    isMissing: answer.status === undefined ? !isRecord(listed) : !isAccepted(answer),
  };
}

/** Hosts wrap their rows in several ways. */
function normalizeOptions(answer: unknown): CompleteRow[] {
  const given = isRecord(answer) ? answer : {};
  const source = given.data ?? answer ?? {};
  const wrapped = isRecord(source) ? source : {};
  const rows = wrapped.list ?? wrapped.rows ?? wrapped.results ?? wrapped.data ?? answer;
  if (!Array.isArray(rows)) return [];
  // The row's other fields are kept, but `id` and `value` are always set as text. A row without an
  // id uses its value as one, and `value` takes the first of the listed names that isn't null or
  // undefined.
  return rows.filter(isRecord).map(row => ({
    ...row,
    id: textOf(row.id ?? row.value),
    value: textOf(row.value ?? row.label ?? row.comp_name ?? row.role_name ?? row.name),
  }));
}

/** What the server said; nothing when no answer of its came. */
export function refusalOf(answer: unknown): string | undefined {
  // A blank message becomes undefined too, so the caller can put its own text in place with `??`.
  return isAnswered(answer) ? messageText(answer.info) || undefined : undefined;
}
