/*
 * Follows one small menu tree through building, toggling and storing, and checks that the menus
 * follow the ticks below them.
 */
import {
  buildPermissionTreeFromRoleNode,
  buildRoleFlowMap,
  buildSelectedPermissionRows,
  toggleFirstPermissionLevel,
  toggleSecondPermissionLevel,
  toggleThirdPermissionLevel,
} from './permissionTree';

/**
 * Mixes the shapes that the builder accepts: children as a list or as an object with keys,
 * different names for the title, and an entry without an id.
 */
const nodes = [
  {
    node_id: 1,
    node_name: 'Sales',
    node: [
      {
        node_id: 11,
        node_name: 'Orders',
        node: { a: { id: 111, name: 'See' }, b: { id: 112, name: 'Change' } },
      },
      { node_id: 12, node_name: 'Customers' },
      { title: 'Without an id', status: '1' },
    ],
  },
  { node_id: 2, menu_title: 'Reports', checked: true },
];

test('menus are ticked exactly when something below them is', () => {
  const byServer = buildPermissionTreeFromRoleNode(nodes);
  expect(byServer.map(({ checked }) => checked)).toEqual([true, true]);
  // The third child has no id, so it gets its parent's id and its own position, counted from 0.
  expect(byServer[0]?.children[2]?.id).toBe('1-2');

  // Only 112 is granted. Its menus 1 and 11 follow it, while the tick that 'Reports' brought along
  // is ignored.
  let tree = buildPermissionTreeFromRoleNode(nodes, ['112']);
  expect(buildRoleFlowMap(tree, true, '')).toEqual({ 1: 1, 11: 1, 112: 1 });
  tree = toggleThirdPermissionLevel(tree, '1', '11', '112', false);
  expect(buildRoleFlowMap(tree, true, '')).toEqual({});
  tree = toggleSecondPermissionLevel(tree, '1', '11', true);
  expect(buildRoleFlowMap(tree, true, '')).toEqual({ 1: 1, 11: 1, 111: 1, 112: 1 });
  expect(buildRoleFlowMap(tree, false, '')).toEqual({ 1: 1, 11: 1 });
  expect(buildRoleFlowMap(tree, true, 2)).toEqual({ 111: 1, 112: 1 });
  tree = toggleFirstPermissionLevel(tree, '1', false);
  expect(buildRoleFlowMap(tree, true, '')).toEqual({});
});

test('the ticked ends stand under their menus; a menu without parts has none', () => {
  // 'Reports' is granted as well, but has no children and so yields neither a heading nor a row.
  const tree = buildPermissionTreeFromRoleNode(nodes, ['12', '111', '2']);
  expect(buildSelectedPermissionRows(tree).map(({ id, name }) => [id, name])).toEqual([
    ['section-1', 'Sales'],
    ['1-11-111', 'See'],
    ['1-12', 'Customers'],
  ]);
});
