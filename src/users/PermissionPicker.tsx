/*
 * Lets the user tick permissions in a tree of three levels. It holds no state: the tree, the
 * current menu and the open part come from the caller, and each press reports a patch through
 * `onChange`. Ticks build a new tree with the functions of permissionTree, which decide what a
 * tick means for the nodes above and below. In the menus at the left the box and the name are
 * separate targets: the box changes the tree, the name changes what is shown at the right.
 */
import { View } from 'react-native';
import { Collapse } from '#/ui/collapse/Collapse';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import {
  getFirstExpandableSecondId,
  type PermissionNode,
  toggleFirstPermissionLevel,
  toggleSecondPermissionLevel,
  toggleThirdPermissionLevel,
} from './permissionTree';
import { userPermissionStyles as styles } from './userPermissionStyles';

interface Props {
  tree: readonly PermissionNode[];
  /**
   * Need not fit the tree: an index without a menu falls back to the first one.
   */
  currentIndex: number;
  /**
   * The part whose children are unfolded; undefined folds them all.
   */
  openSecondId?: string;
  /**
   * Carries just what has changed. A tick sends `tree` alone, whereas folding a part sends
   * `openSecondId` with the value undefined. Whoever merges the patch must therefore go by the
   * presence of the key: skipping undefined values would leave the part open.
   */
  onChange: (patch: {
    tree?: readonly PermissionNode[];
    currentIndex?: number;
    openSecondId?: string | undefined;
  }) => void;
}

/** Menus at the left, the parts of the current one at the right. */
export function PermissionPicker({ tree, currentIndex, openSecondId, onChange }: Props) {
  // An empty tree has no first menu either, so nothing is drawn.
  const current = tree[currentIndex] ?? tree[0];
  if (!current) return null;
  // Asks for the opposite of what the node shows now. It serves parts with and without children,
  // since both sit on the second level of the current menu.
  const toggleSecond = ({ id, checked }: PermissionNode) =>
    onChange({ tree: toggleSecondPermissionLevel(tree, current.id, id, !checked) });

  // Each part with children gets a Collapse of its own, but all of them compare themselves with
  // the one `openSecondId`, so opening one folds the one before. Choosing a menu sends its index
  // and its first expandable part in a single patch; sent apart, the new menu could be drawn with
  // the old part's id.
  return (
    <View style={styles.picker}>
      <View style={styles.firstLevel}>
        {tree.map((menu, index) => {
          // Compares the menus and not the indexes, so the fallback is marked as well: with an
          // index of 9 among three menus, the first is highlighted and its parts are shown.
          const isCurrent = menu === current;
          return (
            <View key={menu.id} style={[styles.menu, isCurrent && styles.currentMenu]}>
              <NodeTick
                node={menu}
                onPress={() => onChange({ tree: toggleFirstPermissionLevel(tree, menu.id, !menu.checked) })}
              />
              <Pressable
                accessibilityRole="tab"
                accessibilityState={{ selected: isCurrent }}
                onPress={() =>
                  onChange({ currentIndex: index, openSecondId: getFirstExpandableSecondId(menu) })
                }
                style={styles.menuName}
              >
                <Text numberOfLines={1} style={[styles.menuText, isCurrent && styles.currentMenuText]}>
                  {menu.name}
                </Text>
              </Pressable>
            </View>
          );
        })}
      </View>
      <View style={styles.secondLevel}>
        {current.children.map(part =>
          part.children.length === 0 ? (
            <PermissionRow key={part.id} node={part} onPress={() => toggleSecond(part)} />
          ) : (
            <Collapse
              key={part.id}
              accordion={true}
              activeKey={part.id === openSecondId ? part.id : null}
              onChange={key => onChange({ openSecondId: key === null ? undefined : part.id })}
              arrow={renderCollapseArrow}
              styles={{
                Body: styles.collapseBody,
                Item: styles.collapseItem,
                Line: styles.collapseLine,
              }}
            >
              <Collapse.Panel
                key={part.id}
                title={
                  <View style={styles.panelTitle}>
                    <NodeTick node={part} onPress={() => toggleSecond(part)} />
                    <Text numberOfLines={1} style={styles.menuText}>
                      {part.name}
                    </Text>
                  </View>
                }
                styles={{ Item: styles.panelItem, Line: styles.panelLine }}
              >
                <View style={styles.thirdLevel}>
                  {part.children.map(node => (
                    <PermissionRow
                      key={node.id}
                      node={node}
                      onPress={() =>
                        onChange({
                          tree: toggleThirdPermissionLevel(tree, current.id, part.id, node.id, !node.checked),
                        })
                      }
                    />
                  ))}
                </View>
              </Collapse.Panel>
            </Collapse>
          ),
        )}
      </View>
    </View>
  );
}

interface NodeProps {
  /**
   * Name and state suffice for drawing; which node of the tree is meant is known to `onPress`.
   */
  node: Pick<PermissionNode, 'name' | 'checked'>;
  onPress: () => void;
}

/**
 * The whole row is one checkbox, name included. That suits nodes without anything to unfold, where
 * a press on the name can have no other meaning.
 */
export function PermissionRow({ node, onPress }: NodeProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={node.name}
      accessibilityState={{ checked: node.checked }}
      onPress={onPress}
      style={styles.permission}
    >
      <TickBox checked={node.checked} />
      <Text numberOfLines={1} style={styles.menuText}>
        {node.name}
      </Text>
    </Pressable>
  );
}

/**
 * Just the box, for places where the name beside it does something else or belongs to a panel's
 * title. A screen reader still gets the name through the label, and the 12 around it make the
 * small box easier to hit.
 */
function NodeTick({ node, onPress }: NodeProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={node.name}
      accessibilityState={{ checked: node.checked }}
      hitSlop={12}
      onPress={onPress}
    >
      <TickBox checked={node.checked} />
    </Pressable>
  );
}

/** The group turns the arrow's place while a panel moves. */
function renderCollapseArrow() {
  return (
    <View style={styles.arrow}>
      <ChevronDownIcon />
    </View>
  );
}
