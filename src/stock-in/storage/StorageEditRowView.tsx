/*
 * Draws one row of the form's list, in which suppliers, products, colours and sizes follow one
 * another as flat rows. The row's type picks the layout, and each layout ends in a quantity and an
 * amount that arrive worked out; nothing is summed here. A supplier row that lacks its supplier is
 * also the button for choosing one.
 */
import { StyleSheet, View } from 'react-native';
import { ProductImage } from '#/ui/image/ProductImage';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { StorageEditColorGroup, StorageEditRow, StorageTotals } from './storageEditGroups';
import { useStoragePictureUrl } from './storagePictures';

interface Props {
  row: StorageEditRow;
  /**
   * Gets the row's key. The owner compares it with the supplierKey of each line, so both must be
   * formed alike.
   */
  onChooseSupplier: (groupKey: string) => void;
}

export function StorageEditRowView({ row, onChooseSupplier }: Props) {
  // There is no default, so a type added to StorageEditRow needs a case here too.
  switch (row.type) {
    // The row can be pressed only while the supplier is missing, and its name is then in the
    // danger colour. With a supplier it is announced as a header and takes no press, so a supplier
    // once set can't be changed from this row.
    case 'supplier':
      return (
        <Pressable
          accessibilityRole={row.hasSupplier ? 'header' : 'button'}
          disabled={row.hasSupplier}
          onPress={() => onChooseSupplier(row.key)}
          style={({ pressed }) => [styles.row, styles.supplier, pressed && styles.pressed]}
        >
          <Text numberOfLines={1} style={[styles.name, styles.strong, !row.hasSupplier && styles.missing]}>
            {row.supplierName}
          </Text>
          <LabelledTotals totals={row} />
        </Pressable>
      );
    case 'product':
      return (
        <View style={[styles.row, styles.product]}>
          <Text numberOfLines={1} style={[styles.name, styles.strong]}>
            {row.productNo}
          </Text>
          <LabelledTotals totals={row} />
        </View>
      );
    case 'color':
      return <ColorRow group={row} />;
    // The left padding of 89 puts the size's name under the colour's: 16 for the row's padding, 65
    // for the picture and 8 for the gap.
    case 'size':
      return (
        <View style={[styles.row, styles.size]}>
          <Text numberOfLines={1} style={styles.name}>
            {row.sizeName}
          </Text>
          <Totals totals={row} />
        </View>
      );
  }
}

/**
 * A component of its own because it calls a hook, which must not depend on the case taken above.
 * An empty price leaves its line out. A compareResult of '1' puts an upward arrow before the price
 * and '2' a downward one; with other values the price stands alone.
 */
function ColorRow({ group }: { group: StorageEditColorGroup }) {
  const { colorName, price, compareResult, picLine } = group;
  // One line of the group, picLine, lends its picture to the whole colour.
  const url = useStoragePictureUrl(picLine.picUrl, picLine.picRelationType);
  return (
    <View style={styles.row}>
      <ProductImage imageId={url} style={styles.picture} />
      <View style={styles.name}>
        <Text numberOfLines={2} style={styles.strong}>
          {colorName}
        </Text>
        {price !== '' && (
          <Text style={styles.price}>
            {compareResult === '1' && <Text style={styles.dearer}>↑</Text>}
            {compareResult === '2' && <Text style={styles.cheaper}>↓</Text>}
            {price}
          </Text>
        )}
      </View>
      <Totals totals={group} />
    </View>
  );
}

interface TotalsProps {
  totals: StorageTotals;
}

/**
 * For suppliers and products, whose rows name the two figures.
 */
function LabelledTotals({ totals: { quantity, amount } }: TotalsProps) {
  return (
    <>
      <View style={styles.quantity}>
        <Text style={styles.label}>数量</Text>
        <Text style={styles.total}>{quantity}</Text>
      </View>
      <View style={styles.amount}>
        <Text style={styles.label}>金额</Text>
        <Text style={styles.total}>{amount}</Text>
      </View>
    </>
  );
}

/**
 * The bare figures for colours and sizes. They use the same two column styles as the labelled
 * ones, which keeps the figures under each other.
 */
function Totals({ totals: { quantity, amount } }: TotalsProps) {
  return (
    <>
      <Text style={[styles.quantity, styles.total]}>{quantity}</Text>
      <Text style={[styles.amount, styles.total]}>{amount}</Text>
    </>
  );
}

/**
 * The columns have least widths, 48 and 76, and not fixed ones: a long amount widens its column,
 * and the name gives way through its flex of 1.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 48,
    paddingHorizontal: 16,
    paddingVertical: 6,
    backgroundColor: normalColors.white,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  supplier: { marginTop: 8, backgroundColor: '#EAF3FF' },
  product: { backgroundColor: normalColors.pageBgColor },
  size: { minHeight: 40, paddingLeft: 89 },
  pressed: { opacity: 0.6 },
  name: { flex: 1, fontSize: 14, color: normalColors.emphasis },
  strong: { fontSize: 15, fontWeight: 'bold', color: normalColors.emphasis },
  missing: { color: normalColors.danger },
  picture: { width: 65, height: 65, backgroundColor: normalColors.pageBg },
  price: { marginTop: 4, fontSize: 13, color: normalColors.grayText },
  dearer: { color: normalColors.danger },
  cheaper: { color: '#2BA245' },
  label: { fontSize: 11, textAlign: 'right', color: normalColors.grayText },
  total: { fontSize: 14, textAlign: 'right', color: normalColors.emphasis },
  quantity: { minWidth: 48 },
  amount: { minWidth: 76 },
});
