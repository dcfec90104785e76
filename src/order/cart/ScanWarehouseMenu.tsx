/*
 * Draws a button with the current warehouse and, below it, a dropdown of all the warehouses it is
 * given. The choice itself isn't kept here: a press on an option goes out through `onChoose`, and
 * the button and the tick change only once the parent passes a new `selectedId`. Its own state is
 * whether the list is open, and the last seen `isCartShown`, by which it notices the moment the
 * cart appears.
 */
import { useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Path } from 'react-native-svg';
import type { WarehouseOption } from '#/order/lines/warehouseOption';
import { PortalAnchoredDropdown } from '#/ui/anchored/PortalAnchoredDropdown';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { Icon } from '#/ui/icons/Icon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  warehouses: readonly WarehouseOption[];
  selectedId: string;
  /**
   * Also called when the option that is already selected is pressed.
   */
  onChoose: (warehouseId: string) => void;
  /** The menu makes room for it. */
  isCartShown: boolean;
}

/** The warehouse into which scanned products go. */
export function ScanWarehouseMenu({ warehouses, selectedId, onChoose, isCartShown }: Props) {
  const t = useTranslate();
  // The dropdown takes its position from this button, so both need the same ref.
  const button = useRef<View>(null);
  const [isOpen, setOpen] = useState(false);
  const [wasCartShown, setWasCartShown] = useState(isCartShown);
  // Set while rendering, so that React starts over before an open list is drawn over the cart.
  // Recording the new value first ends the loop: the next pass finds both equal. From false to
  // true closes the list, from true to false only records it, and the user may open the list again
  // while the cart stays.
  if (isCartShown !== wasCartShown) {
    setWasCartShown(isCartShown);
    if (isCartShown) setOpen(false);
  }
  const close = () => setOpen(false);

  // `||` passes over empty texts too: with the name '' and the number 'W2' it shows 'W2'.
  const nameOf = ({ id, warehouseName, warehouseNo }: WarehouseOption) =>
    warehouseName || warehouseNo || id || t('Warehouse');
  // Undefined when the id isn't in the list; the button then shows the bare id, or the general
  // word if that is empty.
  const selected = warehouses.find(({ id }) => id === selectedId);
  return (
    <>
      <Pressable
        ref={button}
        accessibilityRole="button"
        accessibilityLabel="order-barcode-warehouse-selector"
        onPress={() => setOpen(!isOpen)}
        style={styles.button}
      >
        <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.82} style={styles.label}>
          {t('warehouse')}
        </Text>
        <View style={styles.divider} />
        <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.72} style={styles.name}>
          {selected ? nameOf(selected) : selectedId || t('Warehouse')}
        </Text>
        <ChevronDownIcon color={normalColors.themePrimary} />
      </Pressable>
      <PortalAnchoredDropdown
        visible={isOpen}
        anchorRef={button}
        align="center"
        maxHeight={280}
        onRequestClose={close}
      >
        {warehouses.map(warehouse => {
          const isSelected = warehouse.id === selectedId;
          return (
            <Pressable
              key={warehouse.id}
              accessibilityRole="menuitem"
              accessibilityLabel={`order-barcode-warehouse-option-${nameOf(warehouse)}`}
              aria-selected={isSelected}
              onPress={() => {
                // The list closes whatever the parent does with the choice.
                close();
                onChoose(warehouse.id);
              }}
              style={styles.option}
            >
              <Text numberOfLines={2} style={[styles.optionName, isSelected && styles.selected]}>
                {nameOf(warehouse)}
              </Text>
              {isSelected && (
                <Icon width={16} height={16} color={normalColors.themePrimary} viewBox="0 0 24 24">
                  <Path d="m5 12.5 5 5 9-11" />
                </Icon>
              )}
            </Pressable>
          );
        })}
      </PortalAnchoredDropdown>
    </>
  );
}

/**
 * The label keeps its width and the name gives way: of 252, padding takes 24, gaps 30 and the
 * label up to 90, which leaves the name less than 108 beside the divider and icon.
 */
const styles = StyleSheet.create({
  button: {
    maxWidth: 252,
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 8,
    backgroundColor: normalColors.white,
  },
  label: { flexShrink: 0, maxWidth: 90, fontSize: 14, color: normalColors.grayText },
  divider: { width: StyleSheet.hairlineWidth, height: 22, backgroundColor: '#c8c8c8' },
  name: { flexShrink: 1, fontSize: 16, lineHeight: 19, color: normalColors.themePrimary },
  option: {
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  optionName: { flexShrink: 1, fontSize: 16, color: normalColors.emphasis },
  selected: { fontWeight: '600', color: normalColors.themePrimary },
});
