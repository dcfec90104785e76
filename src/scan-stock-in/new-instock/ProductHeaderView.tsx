/*
 * Draws the heading of a product: its number at the supplier, the local one where it differs, a
 * line of prices and a button to edit its link. It holds no state; a press hands the product's key
 * to `onEdit`.
 */
import { StyleSheet, View } from 'react-native';
import { EditIcon } from '#/ui/icons/EditIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { InstockDetailRow } from './instockDraft';
import { MappedName } from './MappedName';
import { WarningMark } from './WarningMark';

interface Props {
  product: InstockDetailRow;
  /**
   * Ready to show. When empty, its line is left out and the header is less high.
   */
  priceLine: string;
  /**
   * Already translated. Read out together with the supplier's number, as the icon has no text and
   * the buttons would sound alike: 'Edit' and 'A100' give 'Edit A100'.
   */
  editLabel: string;
  /** Absent for a product whose link can't be changed. */
  onEdit?: (productKey: string) => void;
}

/** Stays at the top while the product's colours scroll. */
export function ProductHeaderView({ product, priceLine, editLabel, onEdit }: Props) {
  // A single line with `missingProduct` is enough for the warning mark, even when the others are
  // linked.
  const { key, supplierProductNo, localProductNo, skuLines } = product;
  return (
    <View style={styles.header}>
      <View style={styles.texts}>
        <View style={styles.title}>
          <MappedName supplierName={supplierProductNo} localName={localProductNo} style={styles.name} />
          {skuLines.some(({ missingProduct }) => missingProduct) && <WarningMark />}
        </View>
        {priceLine !== '' && (
          <Text numberOfLines={2} style={styles.prices}>
            {priceLine}
          </Text>
        )}
      </View>
      {onEdit && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${editLabel} ${supplierProductNo}`}
          hitSlop={12}
          onPress={() => onEdit(key)}
          style={({ pressed }) => pressed && styles.pressed}
        >
          <EditIcon color={normalColors.themePrimary} />
        </Pressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 6,
    backgroundColor: normalColors.pageBgColor,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  texts: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', alignItems: 'center' },
  name: { fontSize: 16, fontWeight: 'bold' },
  prices: { fontSize: 13, color: normalColors.grayText },
  pressed: { opacity: 0.6 },
});
