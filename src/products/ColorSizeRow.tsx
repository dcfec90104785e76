/*
 * Draws one colour or size as a tickable row of fixed height, with edit and delete buttons behind
 * a swipe. The row holds no state: whether it is ticked, locked, bound or restorable comes in as
 * props, and presses go out as callbacks with its id. Since the callbacks take the id, one
 * function can serve all rows, which lets memo skip those whose props are the same.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '#/ui/icons/Icon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { ListSwipeActionRow } from '#/ui/swipe/ListSwipeActionRow';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import type { ColorSizeListItem } from './colorSizeList';
import { DisabledMarkIcon } from './DisabledMarkIcon';

/**
 * Fixed whatever the name: a long one gets two lines and shrinks to 0.7 of its size, from 15 down
 * to 10.5, and doesn't make the row grow.
 */
export const COLOR_SIZE_ROW_HEIGHT = 48;
/**
 * Rows beside the letters leave exactly this much free on the right, so the rail has to be as
 * wide.
 */
export const LETTER_RAIL_WIDTH = 36;

interface Props extends Omit<ColorSizeListItem, 'code'> {
  onToggle: (id: string) => void;
  onEdit?: (id: string) => void;
  /**
   * Offered only if the option is removable too.
   */
  onDelete?: (id: string) => void;
  /**
   * The button needs a restorable option as well and is left out while rows can be reordered, when
   * the drag mark takes the right end.
   */
  onRestore?: (id: string) => void;
  /** Clear of the letters, with its buttons. */
  hasRail?: boolean;
  /** A long press picks it up. */
  isReorderable?: boolean;
}

export const ColorSizeRow = memo(function ColorSizeRow(props: Props) {
  const { id, name, selected, locked, hasRail = false, isReorderable = false } = props;
  const { onToggle, onEdit, onDelete, onRestore } = props;
  const t = useTranslate();
  // The order here is the order of the buttons: edit, then delete. With neither the list is empty.
  const actions = [
    ...(onEdit
      ? [{ text: t('Edit'), backgroundColor: normalColors.warning, onPress: () => onEdit(id) }]
      : []),
    ...(onDelete && props.removable
      ? [{ text: t('delete'), backgroundColor: '#ff0000', onPress: () => onDelete(id) }]
      : []),
  ];
  return (
    <ListSwipeActionRow
      id={id}
      right={actions}
      buttonWidth={60}
      containerStyle={hasRail && styles.besideRail}
      styles={swipeStyles}
    >
      <Pressable
        accessibilityRole="checkbox"
        accessibilityLabel={isReorderable ? `color-size-sort-${id}` : name}
        aria-checked={selected}
        aria-disabled={locked}
        onPress={() => {
          // The lock stops only the ticking. The row isn't disabled as a whole, so its swipe
          // buttons and its restore button still work.
          if (!locked) onToggle(id);
        }}
        // Else it would be ticked when it is put down.
        onLongPress={isReorderable ? () => {} : undefined}
        style={styles.row}
      >
        <TickBox
          checked={selected}
          filled={true}
          color={locked ? normalColors.placeholderGray : normalColors.themePrimary}
        />
        <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.7} style={styles.name}>
          {name}
        </Text>
        {props.bound && <Text style={styles.tag}>{t('bound')}</Text>}
        {props.invalid && <DisabledMarkIcon />}
        {props.restorable && onRestore && !isReorderable && (
          <Pressable
            accessibilityRole="button"
            hitSlop={8}
            onPress={() => onRestore(id)}
            style={({ pressed }) => [styles.restore, pressed && styles.pressed]}
          >
            <Text style={styles.restoreText}>{t('Restore')}</Text>
          </Pressable>
        )}
        {isReorderable && (
          <Icon width={18} height={18} color={normalColors.placeholderGray} viewBox="0 0 18 18">
            <Path d="M2 5h14M2 9h14M2 13h14" />
          </Icon>
        )}
      </Pressable>
    </ListSwipeActionRow>
  );
});

/**
 * The row needs its own white background, as the swipe buttons lie behind it.
 */
const styles = StyleSheet.create({
  row: {
    height: COLOR_SIZE_ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  besideRail: { marginRight: LETTER_RAIL_WIDTH },
  name: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  tag: {
    paddingHorizontal: 5,
    paddingVertical: 1,
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 3,
    fontSize: 11,
    color: normalColors.themePrimary,
  },
  restore: {
    paddingHorizontal: 8,
    paddingVertical: 5,
    borderRadius: 4,
    backgroundColor: normalColors.themePrimary,
  },
  restoreText: { fontSize: 12, color: normalColors.white },
  pressed: { opacity: 0.7 },
});

/**
 * Outside the component, so that the swipe row is given the same object at each render.
 */
const swipeStyles = { actionButton: { paddingHorizontal: 2 }, actionText: { fontSize: 14 } };
