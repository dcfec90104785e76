/*
 * Answers calls about user accounts, roles and staff names from records held in memory, with
 * client types and supplier names read from the database. Users and roles sit in one object that
 * accounts fetches for the call's server, and the actions change its arrays in place, so that a
 * later call sees what an earlier one did. A user points to a role by role_id, and the role's name
 * is joined on when users are read. Form bodies go through withoutPasswords and supplierColumns,
 * or through roleColumns, before they are stored.
 */
import type { Action, ActionCall } from './businessServer';
import {
  changeRecord,
  findRecord,
  keptBeside,
  nextId,
  now,
  pageOf,
  refusal,
  removeRecord,
  type StoredRecord,
} from './records';

const NEVER = '0000-00-00 00:00:00';
const WEEKDAYS = ['1', '2', '3', '4', '5'];
const PRICES = { 1: 'Wholesale', 2: 'Retail', 3: 'VIP', 4: 'Purchase', 5: 'Promotion', 6: 'Cost' };

/**
 * The same two arrays have to come back at each call for one server, since the actions alter them
 * with unshift and by assigning to a found record.
 */
const accountsOf = keptBeside(() => ({ users: firstUsers(), roles: firstRoles() }));
const accounts = ({ server }: ActionCall) => accountsOf(server);

export const userActions: Record<string, Action> = {
  '/User/index': call => {
    const { users, roles } = accounts(call);
    const wanted = users.filter(user => user.user_type === call.query.show_type);
    // The role's name is looked up at reading and not stored, so a renamed role shows at once. A
    // supplier without a role_id gets an empty name.
    return pageOf(call, wanted, user => ({
      ...user,
      role_name: roles.find(role => role.id === user.role_id)?.role_name ?? '',
    }));
  },
  '/User/add': () => ({
    rs: { login_rule: { weekly_allowed_date: WEEKDAYS } },
    factory_chain_class_id: '1,2,3',
  }),
  '/User/edit': call => {
    const { users, roles } = accounts(call);
    const user = findRecord(users, call.query.id);
    if (!user) return refusal('There is no such user.');
    const role_name = roles.find(role => role.id === user.role_id)?.role_name ?? '';
    return { rs: { ...user, role_name }, factory_chain_class_id: '1,2,3' };
  },
  '/User/insert': call => {
    const { users } = accounts(call);
    // Staff and suppliers are searched alike, so a user_name can be used once whatever the
    // user_type.
    const taken = users.some(user => user.user_name === call.body.user_name);
    if (taken) return refusal('This phone number has an account already.');
    const created = now();
    // Order matters here: id, lock_version and the columns after them win over fields of the same
    // name in the body. The new user goes to the front of the list.
    users.unshift({
      ...withoutPasswords(call.body),
      ...supplierColumns(call),
      id: nextId(users),
      lock_version: '1',
      is_lock: '0',
      last_login_time: NEVER,
      fmd_create_time: created,
    });
    return {};
  },
  '/User/update': call =>
    changeRecord(accounts(call).users, call.body, {
      ...withoutPasswords(call.body),
      ...supplierColumns(call),
    }),
  '/User/delete': call => removeRecord(accounts(call).users, call.query.id),
  '/User/unlock': call => {
    const user = findRecord(accounts(call).users, call.query.id);
    if (!user) return refusal('There is no such user.');
    user.is_lock = '0';
    return {};
  },
  '/User/resetPasswd': ({ body }) =>
    body.user_password === body.user_password_confirm ? {} : refusal('The two passwords differ.'),

  '/Role/index': call => pageOf(call, accounts(call).roles, role => role),
  '/Role/add': () => ({ data: { config_role_price: PRICES, node: menus } }),
  '/Role/edit': call => {
    const role = findRecord(accounts(call).roles, call.query.id);
    return role
      ? { data: { config_role_price: PRICES, node: menus }, rs: role }
      : refusal('There is no such role.');
  },
  '/Role/insert': call => {
    const { roles } = accounts(call);
    const id = nextId(roles);
    // The fixed columns follow the form's, so a new role starts with is_admin '0' whatever was
    // sent.
    roles.unshift({ ...roleColumns(call), id, is_admin: '0', lock_version: '1', create_time: now() });
    return { rs: { id } };
  },
  '/Role/update': call => changeRecord(accounts(call).roles, call.body, roleColumns(call)),
  '/Role/delete': call => {
    const { users, roles } = accounts(call);
    // Users keep role_id as a string, hence the conversion. Refusing while a user has the role
    // keeps a role_id from pointing to nothing.
    const isHeld = users.some(user => user.role_id === String(call.query.id));
    return isHeld ? refusal('Some users still have this role.') : removeRecord(roles, call.query.id);
  },
  '/AutoComplete/userRealName': call => {
    const term = String(call.body.term ?? '').toLowerCase();
    const staff = accounts(call).users.filter(({ user_type }) => user_type === '1');
    // An empty term is contained in any name, so it lists the whole staff.
    const named = staff.filter(({ real_name }) => String(real_name).toLowerCase().includes(term));
    return { list: named.map(({ id, real_name }) => ({ id, value: real_name })) };
  },
  '/Ajax/getClientTypeByRoleId': call => ({
    client_type: call.server.rows('SELECT id, client_type_name FROM client_type ORDER BY id'),
    user_client_type_access: Object.fromEntries(
      [findRecord(accounts(call).users, call.query.id)?.client_type_access ?? []].flat().map(id => [id, 1]),
    ),
  }),
};

/**
 * Takes the two password fields out by destructuring and hands back the rest, because
 * '/User/index' sends stored users with all their columns.
 */
function withoutPasswords({ user_password, user_password_confirm, ...columns }: ActionCall['body']) {
  return columns;
}

function supplierColumns({ body, server }: ActionCall): object {
  const binding = body.command as Record<string, string> | undefined;
  if (body.user_type !== '6' || !binding) return { dd_user_type: 'Staff' };
  const [supplier] = server.rows('SELECT comp_name FROM company WHERE id = :id', {
    id: String(binding.comp_id),
  });
  const name = supplier?.comp_name ?? '';
  // Callers spread this after the body, so the name found in the database replaces any that the
  // form sent. A binding without an id gets '1'.
  return {
    dd_user_type: 'Supplier',
    factory_name: name,
    command: { ...binding, id: binding.id || '1', comp_name: name },
  };
}

function roleColumns({ body }: ActionCall): Record<string, unknown> {
  const { role_price, flow = {}, ...columns } = body;
  // role_price may be missing, a single value or a list; flat turns each into a list, and empty
  // strings drop out. ['1', '', '5'] is stored as price ['1', '5'] with dd_role_type "Wholesale,
  // Promotion".
  const prices = [role_price ?? []].flat().filter(price => price !== '');
  const names = prices.map(price => PRICES[Number(price) as keyof typeof PRICES]);
  // The keys of flow are what counts, not its values: they become access, which holds node_ids
  // from menus.
  return { ...columns, price: prices, access: Object.keys(flow as object), dd_role_type: names.join(', ') };
}

function firstUsers(): StoredRecord[] {
  const names = ['Anna Rossi', 'Luca Bianchi', 'Wei Zhang', 'Marta Nowak', 'Paul Hughes', 'Mei Lin'];
  // The six get the roles 1, 2, 3, 1, 2, 3, so each of the first roles is held by two users and
  // can't be deleted until they have another.
  const staff = names.map((real_name, at) => ({
    id: String(at + 1),
    user_type: '1',
    dd_user_type: 'Staff',
    real_name,
    role_id: String((at % 3) + 1),
    user_name: `34712${String(38_411 + at * 977)}`,
    area_code: '39',
    is_lock: at === 2 ? '6' : '0',
    last_login_time: at === 4 ? NEVER : '2026-12-21 08:42:00',
    fmd_last_login_time: at === 4 ? '' : '21/12/2026 08:42',
    fmd_create_time: `0${at + 1}/03/2026 09:00`,
    comments: at === 1 ? 'Only in the warehouse' : '',
    lock_version: '1',
    login_rule: { weekly_allowed_date: WEEKDAYS, weekly_limit: [], daily: {} },
    user_basics: [{ basic_id: '1', basic_name: 'Tessile Aurora S.r.l.' }],
  }));
  return [
    ...staff,
    {
      id: '7',
      user_type: '6',
      dd_user_type: 'Supplier',
      factory_name: 'Tessitura Prato',
      user_name: '3398127744',
      area_code: '39',
      is_lock: '0',
      last_login_time: NEVER,
      fmd_create_time: '11/05/2026 10:30',
      lock_version: '1',
      command: { id: '1', comp_id: '1', comp_name: 'Tessitura Prato' },
    },
  ];
}

function firstRoles(): StoredRecord[] {
  // What is passed as more comes last and so overrides the defaults. The id also serves as the
  // month of create_time, which works for ids of one digit.
  const role = (id: string, role_name: string, more: object): StoredRecord => ({
    id,
    role_name,
    is_admin: '0',
    lock_version: '1',
    create_time: `2026-0${id}-01 09:00:00`,
    price: ['1', '2', '5'],
    dd_role_type: 'Wholesale, Retail, Promotion',
    access: ['11', '111'],
    ...more,
  });
  return [
    role('1', 'Administrator', { is_admin: '1', price: Object.keys(PRICES), dd_role_type: 'All' }),
    role('2', 'Sales', { comment: 'Counter and fairs' }),
    role('3', 'Warehouse', { access: ['21', '22'] }),
  ];
}

const node = (node_id: string, node_name: string, children: object[] = []) => ({
  node_id,
  node_name,
  node: children,
});
/**
 * Declared below the actions that use it, which works because they read it when called and not
 * while the module loads. A role's access refers to these node_ids, such as '111' for "See" under
 * '11'.
 */
const menus = [
  node('1', 'Sales', [
    node('11', 'Sales orders', [
      node('111', 'See'),
      node('112', 'Create'),
      node('113', 'Change'),
      node('114', 'Delete'),
    ]),
    node('12', 'Returns', [node('121', 'See'), node('122', 'Create')]),
    node('13', 'Customers'),
  ]),
  node('2', 'Stock', [node('21', 'Stock in'), node('22', 'Stock counting')]),
  node('3', 'Production', [node('31', 'Production orders'), node('32', 'Suppliers')]),
  node('4', 'Reports'),
];
