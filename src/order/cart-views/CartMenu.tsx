/*
 * Draws a dropdown of named options at an anchor, one pressable row for each, with the chosen one
 * in another colour and marked as selected for accessibility. It keeps no state of its own: the
 * parent renders it to open it and has to stop rendering it when onClose is called. A press on a
 * row goes back to the parent through onClose and then onChoose.
 */
import { StyleSheet, View } from 'react-native';
import { formatQuantityDisplay } from '#/order/lines/orderTexts';
import { PortalAnchoredDropdown } from '#/ui/anchored/PortalAnchoredDropdown';
import type { AnchorRef } from '#/ui/anchored/useAnchorFrame';
import { Pressable } from '#/ui/Pressable';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { cartStyles } from './cartStyles';

export interface CartMenuOption {
  id: string;
  name: string;
  /** In the order so far. */
  quantity: number;
  /** Said in grey beside the name. */
  note?: string;
  accessibilityLabel: string;
}

interface Props {
  anchorRef: AnchorRef;
  options: readonly CartMenuOption[];
  /**
   * Compared with the id of each option; an id that none of them has leaves the whole list
   * unmarked.
   */
  selectedId: string;
  onChoose: (id: string) => void;
  onClose: () => void;
}

/** Hangs under its button for as long as it is drawn. */
export function CartMenu({ anchorRef, options, selectedId, onChoose, onClose }: Props) {
  // A width of 390 gives a menu at least 230 wide; one of 260 would give 100 and gets the floor of
  // 120 instead.
  const { width } = useActualDimensions();
  // A quantity of zero is left out of its row, but a negative one is shown.
  return (
    <PortalAnchoredDropdown
      visible={true}
      anchorRef={anchorRef}
      align="right"
      width="auto"
      minWidth={Math.max(120, width - 160)}
      maxHeight={280}
      matchAnchorWidth={false}
      onRequestClose={onClose}
    >
      {options.map(({ id, name, quantity, note, accessibilityLabel }) => (
        <Pressable
          key={id}
          accessibilityRole="menuitem"
          accessibilityLabel={accessibilityLabel}
          aria-selected={id === selectedId}
          onPress={() => {
            // Closing comes before the choice is reported, so onChoose runs after the parent's
            // closing code. The option already selected isn't filtered out: pressing it reports
            // its id again.
            onClose();
            onChoose(id);
          }}
          style={({ pressed }) => [styles.option, cartStyles.bottomLine, pressed && cartStyles.pressed]}
        >
          <Text numberOfLines={2} style={[styles.name, id === selectedId && styles.selected]}>
            {name}
          </Text>
          {note !== undefined && (
            <Text numberOfLines={1} style={styles.note}>
              {note}
            </Text>
          )}
          <View style={styles.space} />
          {quantity !== 0 && <Text style={styles.quantity}>{formatQuantityDisplay(quantity)}</Text>}
        </Pressable>
      ))}
    </PortalAnchoredDropdown>
  );
}

const styles = StyleSheet.create({
  option: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 6,
  },
  name: { flexShrink: 1, fontSize: 16, color: normalColors.grayText },
  selected: { color: normalColors.ink },
  note: { flexShrink: 1, maxWidth: '50%', fontSize: 14, color: '#999999' },
  space: { flexGrow: 1 },
  quantity: { fontSize: 16, fontWeight: 'bold', color: normalColors.themePrimary },
});
