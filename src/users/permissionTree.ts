/*
 * Turns the server's menu nodes into a uniform tree of permissions, changes its ticks and reads
 * from it what to store or list. Building normalizes each node first and then derives the ticks of
 * menus from their children. The toggles return a new tree and keep that rule: a change goes down
 * to everything below and is then reflected in the menus above. `buildRoleFlowMap` and
 * `buildSelectedPermissionRows` rely on these ticks being up to date.
 */
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';

/** What a role may do: menus, their parts and, in some companies, the rights within them. */
export interface PermissionNode {
  id: string;
  name: string;
  /** Of a node with children: at least one below it is. */
  checked: boolean;
  children: readonly PermissionNode[];
}

type Tree = readonly PermissionNode[];

/** With a list of granted ids the server's own ticks don't count. */
export function buildPermissionTreeFromRoleNode(nodes: unknown, selectedIds?: readonly string[]): Tree {
  // An empty list still makes a set, and then nothing is ticked; only a missing list leaves the
  // server's ticks in force.
  const granted = selectedIds && new Set(selectedIds);
  return recomputed(entriesOf(nodes).map((node, at) => normalizeNode(node, `node-${at}`, granted)));
}

function normalizeNode(node: unknown, fallbackId: string, granted?: ReadonlySet<string>): PermissionNode {
  const fields = isRecord(node) ? node : {};
  // Takes the first of the names that the node has at all; a null counts as found and ends the
  // search.
  const first = (...names: string[]) => names.map(name => fields[name]).find(value => value !== undefined);
  // An id that is missing, null or empty is replaced by one made from the position, such as
  // `node-0` at the top or `1-2` for the third child of node 1.
  const id = String(first('node_id', 'id') ?? '') || fallbackId;
  const tick = first('node_checked', 'checked', 'status');
  return {
    id,
    name: String(first('node_name', 'menu_title', 'title', 'name') ?? ''),
    checked: granted ? granted.has(id) : isFlagSet(tick),
    children: entriesOf(first('node', 'children', 'sub', 'rights')).map((child, at) =>
      normalizeNode(child, `${id}-${at}`, granted),
    ),
  };
}

/** The ids that the role holds; none at all when the record says nothing of them. */
export function getSelectedRoleNodeIds(record: Record<string, unknown>): string[] | undefined {
  const { access } = record;
  if (access === null) return [];
  // Undefined differs from an empty list: given to `buildPermissionTreeFromRoleNode`, it lets the
  // server's own ticks count.
  if (!Array.isArray(access)) return undefined;
  return access.map(entry => String(isRecord(entry) ? (entry.node_id ?? entry.id) : entry));
}

export function toggleFirstPermissionLevel(tree: Tree, firstId: string, checked: boolean): Tree {
  return tree.map(node => (node.id === firstId ? withAllBelow(node, checked) : node));
}

export function toggleSecondPermissionLevel(
  tree: Tree,
  firstId: string,
  secondId: string,
  checked: boolean,
): Tree {
  return withChildren(tree, firstId, children =>
    children.map(node => (node.id === secondId ? withAllBelow(node, checked) : node)),
  );
}

export function toggleThirdPermissionLevel(
  tree: Tree,
  firstId: string,
  secondId: string,
  thirdId: string,
  checked: boolean,
): Tree {
  // Works from the inside out: the second level follows its changed children, then the first level
  // follows the second. Clearing the last ticked right therefore clears both menus.
  return withChildren(tree, firstId, seconds =>
    withChildren(seconds, secondId, thirds =>
      thirds.map(node => (node.id === thirdId ? { ...node, checked } : node)),
    ),
  );
}

/** What is stored for the role: each recorded id with 1. */
export function buildRoleFlowMap(tree: Tree, threeLevel: boolean, rightsLevel: unknown): Record<string, 1> {
  // At this level only nodes without children are recorded. With 111 and 112 ticked under 11 and
  // 1, the result holds 111 and 112 but neither menu.
  const onlyEnds = String(rightsLevel ?? '') === '2';
  const recorded = tree.flatMap(first => {
    if (!onlyEnds) {
      // Without a third level its rights are left out, though they still decide whether their menu
      // is ticked.
      const below = first.children.flatMap(second => [second, ...(threeLevel ? second.children : [])]);
      return [first, ...below];
    }
    if (first.children.length === 0) return [first];
    return first.children.flatMap(second => (second.children.length === 0 ? [second] : second.children));
  });
  return Object.fromEntries(recorded.filter(({ checked }) => checked).map(({ id }) => [id, 1]));
}

export function hasThirdLevel(tree: Tree): boolean {
  return tree.some(first => first.children.some(second => second.children.length > 0));
}

export function getFirstExpandableSecondId(first: PermissionNode | undefined): string | undefined {
  return first?.children.find(({ children }) => children.length > 0)?.id;
}

/**
 * A permission row carries the ids of its whole path, as the toggles need them. For an end on the
 * second level `nodeId` equals `secondId`.
 */
export type SelectedPermissionRow =
  | { type: 'section'; id: string; name: string }
  | {
      type: 'permission';
      id: string;
      name: string;
      checked: boolean;
      firstId: string;
      secondId: string;
      nodeId: string;
      isThirdLevel: boolean;
    };

/** The ticked ends of the tree under their menus. */
export function buildSelectedPermissionRows(tree: Tree): SelectedPermissionRow[] {
  return tree.flatMap(first => {
    const rows = first.children.flatMap(second => {
      const isThirdLevel = second.children.length > 0;
      // A part with rights of its own is represented by those rights and gets no row itself.
      const ends = isThirdLevel ? second.children : [second];
      return ends
        .filter(({ checked }) => checked)
        .map(node => ({
          type: 'permission' as const,
          id: [first.id, second.id, ...(isThirdLevel ? [node.id] : [])].join('-'),
          name: node.name,
          checked: true,
          firstId: first.id,
          secondId: second.id,
          nodeId: node.id,
          isThirdLevel,
        }));
    });
    // The heading depends on the rows found, so a ticked menu without children doesn't appear.
    return rows.length === 0
      ? []
      : [{ type: 'section' as const, id: `section-${first.id}`, name: first.name }, ...rows];
  });
}

function entriesOf(nodes: unknown): unknown[] {
  if (Array.isArray(nodes)) return nodes;
  // Children may also come as an object, whose keys are dropped; anything else counts as no
  // children.
  return isRecord(nodes) ? Object.values(nodes) : [];
}

function withAllBelow(node: PermissionNode, checked: boolean): PermissionNode {
  return { ...node, checked, children: node.children.map(child => withAllBelow(child, checked)) };
}

/** Changes the children of one node, which then follows them. */
function withChildren(tree: Tree, id: string, change: (children: Tree) => Tree): Tree {
  return tree.map(node => (node.id === id ? following({ ...node, children: change(node.children) }) : node));
}

function recomputed(tree: Tree): Tree {
  return tree.map(following);
}

function following(node: PermissionNode): PermissionNode {
  // An end keeps its own tick. Without this line `some` on an empty list would give false and
  // clear every end.
  if (node.children.length === 0) return node;
  // The children are brought up to date first, since the tick of this node is read from theirs.
  const children = recomputed(node.children);
  return { ...node, children, checked: children.some(({ checked }) => checked) };
}
