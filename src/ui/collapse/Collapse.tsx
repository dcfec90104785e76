/*
 * Shows a list of headers, each with content that folds out on a press. `Collapse` reads keys and
 * properties off its child elements, holds the open keys itself unless the owner passes them, and
 * draws a header and a content for each panel. A press works out the next keys, stores them if
 * they are its own, reports them and then calls the panel's handler. The same open flag drives the
 * arrow's turn and the content's height.
 */
import { Children, isValidElement, type ReactElement, type ReactNode, useEffect, useState } from 'react';
import {
  type GestureResponderEvent,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Pressable } from '../Pressable';
import { CollapsibleContent } from './CollapsibleContent';
import { ListItemSlot } from './ListItemSlot';

type Arrow = ReactNode | ((isOpen: boolean) => ReactNode);
type Keys = string | readonly string[] | null;

interface CollapseStyles {
  Body?: StyleProp<ViewStyle>;
  Item?: StyleProp<ViewStyle>;
  Line?: StyleProp<ViewStyle>;
  Content?: StyleProp<TextStyle>;
  Extra?: StyleProp<TextStyle>;
}

export interface CollapseProps {
  /** At most one panel is open. */
  accordion?: boolean;
  /** Given, null included, the owner alone says what is open. */
  activeKey?: Keys;
  defaultActiveKey?: Keys;
  /** With `accordion` the open key or null, else all open keys. */
  onChange?: (keys: Keys) => void;
  styles?: CollapseStyles;
  arrow?: Arrow;
  children?: ReactNode;
}

export interface CollapsePanelProps {
  title?: ReactNode;
  children?: ReactNode;
  disabled?: boolean;
  onPress?: (event: GestureResponderEvent) => void;
  arrow?: Arrow;
  /** The content starts anew at each opening. */
  destroyOnClose?: boolean;
  /** The content is there before the first opening. */
  forceRender?: boolean;
  /**
   * These reach the folded content, while the group's `styles` reach the body and the headers.
   */
  styles?: Pick<CollapseStyles, 'Item' | 'Line' | 'Content'>;
}

/** Draws nothing itself: the group reads its properties. */
export function CollapsePanel(_props: CollapsePanelProps): ReactNode {
  return null;
}

/** Panels that fold out below their headers. A panel without a `key` isn't shown. */
export function Collapse({
  accordion = false,
  activeKey,
  defaultActiveKey = null,
  onChange,
  styles = {},
  arrow,
  children,
}: CollapseProps) {
  // Read once at mounting: a later change of `defaultActiveKey` opens or closes nothing.
  const [ownKeys, setOwnKeys] = useState(() => keyList(defaultActiveKey));
  const openKeys = activeKey === undefined ? ownKeys : keyList(activeKey);
  const panels = keyedPanels(children);

  const press = (key: string, panel: CollapsePanelProps, event: GestureResponderEvent) => {
    // With a and b open, a press on a gives [b] and a press on c gives [a, b, c]. With `accordion`
    // the others go first: a press on c gives [c], a press on the open panel gives [].
    const others = accordion ? [] : openKeys.filter(open => open !== key);
    const next = openKeys.includes(key) ? others : [...others, key];
    // With `activeKey` given nothing moves here until the owner passes the new keys back.
    if (activeKey === undefined) setOwnKeys(next);
    // With `accordion` the list holds one key at most, so its first entry, or null after closing,
    // says it all.
    onChange?.(accordion ? (next[0] ?? null) : next);
    panel.onPress?.(event);
  };

  return (
    <View style={looks.group}>
      <View style={[looks.body, styles.Body]}>
        {panels.map(([key, panel]) => {
          const isOpen = openKeys.includes(key);
          // A panel's own arrow wins, but null counts as none and falls back to the group's.
          const sign = panel.arrow ?? arrow;
          return (
            <View key={key}>
              <Pressable
                accessibilityRole="button"
                accessibilityState={{ expanded: isOpen, disabled: panel.disabled === true }}
                onPress={event => {
                  // A disabled panel only ignores the press: it can still be open, as the keys
                  // say.
                  if (!panel.disabled) press(key, panel, event);
                }}
                style={({ pressed }) => pressed && !panel.disabled && looks.pressed}
              >
                <View style={[looks.item, styles.Item]}>
                  <View style={[looks.line, styles.Line]}>
                    <ListItemSlot style={[looks.title, styles.Content]}>{panel.title}</ListItemSlot>
                    <ListItemSlot style={[looks.extra, styles.Extra]}>
                      <ArrowAnimated active={isOpen}>
                        {typeof sign === 'function' ? sign(isOpen) : sign}
                      </ArrowAnimated>
                    </ListItemSlot>
                  </View>
                </View>
              </Pressable>
              <CollapsibleContent
                active={isOpen}
                destroyOnClose={panel.destroyOnClose}
                forceRender={panel.forceRender}
              >
                <View style={[looks.item, panel.styles?.Item]}>
                  <View style={[looks.line, panel.styles?.Line]}>
                    <ListItemSlot style={[looks.content, panel.styles?.Content]}>
                      {panel.children}
                    </ListItemSlot>
                  </View>
                </View>
              </CollapsibleContent>
            </View>
          );
        })}
      </View>
      <View style={looks.bottomLine} />
    </View>
  );
}

Collapse.Panel = CollapsePanel;

interface ArrowProps {
  active: boolean;
  children?: ReactNode;
}

/**
 * Progress starts at 0 even when `active` is true at mounting, so the arrow of a panel that begins
 * open turns once as it appears.
 */
export function ArrowAnimated({ active, children }: ArrowProps) {
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.set(withTiming(active ? 1 : 0));
  }, [active, progress]);
  // Progress 0.5 gives -90deg and 1 gives -180deg, half a turn anticlockwise.
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${progress.get() * -180}deg` }] }));
  return <Animated.View style={turned}>{children}</Animated.View>;
}

/**
 * A lone string is wrapped because `includes` on the string itself would look for parts: 'ab'
 * would then open panel 'a' too.
 */
function keyList(keys: Keys): readonly string[] {
  if (keys === null) return [];
  return typeof keys === 'string' ? [keys] : keys;
}

/**
 * Any element with a key counts as a panel, whatever its type, and two with the same key would
 * open together. Arrays are walked through, but a fragment isn't: panels inside one without a key
 * are dropped.
 */
function keyedPanels(children: ReactNode): [string, CollapsePanelProps][] {
  const panels: [string, CollapsePanelProps][] = [];
  // `toArray` would put marks into the keys.
  Children.forEach(children, child => {
    // Lets a caller write `condition && <Collapse.Panel />`: false, null and plain texts are
    // passed over.
    if (!isValidElement(child)) return;
    const { key, props } = child as ReactElement<CollapsePanelProps>;
    if (key !== null) panels.push([key, props]);
  });
  return panels;
}

const hairline = StyleSheet.hairlineWidth;
const looks = StyleSheet.create({
  group: { width: '100%', backgroundColor: '#f5f5f9' },
  body: { borderTopWidth: hairline, borderTopColor: '#ddd' },
  pressed: { opacity: 0.5 },
  item: { flexDirection: 'row', paddingLeft: 16, backgroundColor: '#ffffff' },
  line: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 44,
    paddingRight: 16,
    paddingVertical: 8,
    borderBottomWidth: hairline,
    borderBottomColor: '#ddd',
  },
  title: { flex: 1, color: '#111' },
  extra: { paddingLeft: 8, alignItems: 'flex-end', textAlign: 'right', color: '#888' },
  content: { flex: 1, fontSize: 13, color: '#999' },
  bottomLine: { height: hairline, backgroundColor: '#ddd' },
});
