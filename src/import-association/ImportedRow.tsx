/*
 * Draws one row of the imported goods by its type: a document's header, a product, a colour or a
 * size. ColorLines already draws the first size of its colour, so a size row for that one would
 * show it twice. Below the last row of a product or document follows a band in the page's colour.
 * Presses go up through onAdd, with the goods narrowed by importedSelection, and through
 * onOrderPress with the whole group.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { FormRow } from '#/ui/form/FormRow';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { AssociationListRow } from './associationListRows';
import type { AssociationColor, AssociationProduct, ImportedGroup } from './associationRecords';
import {
  type AddGoods,
  ColorLines,
  GoodsLine,
  type GoodsProps,
  QuantityHeader,
  SizeLine,
} from './GoodsLines';
import { importedSelection } from './importedSelection';

interface Props {
  row: AssociationListRow;
  isCompact: boolean;
  /** The other document's picture or none. */
  showsOrderPicture: boolean;
  /**
   * Without it the rows have no buttons, and the product row names its supplier instead.
   */
  onAdd?: AddGoods;
  onOrderPress?: (group: ImportedGroup) => void;
}

/**
 * memo compares the props shallowly, so a row is skipped only while its row object and both
 * handlers stay the same ones.
 */
export const ImportedRow = memo(function ImportedRow({
  row,
  isCompact,
  showsOrderPicture,
  onAdd,
  onOrderPress,
}: Props) {
  const bandHeight = heightOfBand(row, isCompact);
  return (
    <>
      {row.type === 'order' && <ImportedOrderHeader group={row.group} onPress={onOrderPress} />}
      {row.type === 'product' && <ProductBlock rowKey={row.key} product={row.product} onAdd={onAdd} />}
      {row.type === 'color' && (
        <ColorLines
          rowKey={row.key}
          product={row.product}
          color={row.color}
          imageId={pictureOf(row.product, row.color, showsOrderPicture)}
          onAdd={onAdd}
        />
      )}
      {row.type === 'size' && (
        <SizeLine
          isIndented={true}
          rowKey={row.key}
          product={row.product}
          color={row.color}
          size={row.size}
          onAdd={onAdd}
        />
      )}
      {bandHeight > 0 && <View style={[styles.band, { height: bandHeight }]} />}
    </>
  );
});

/**
 * The end of a document counts before the compact setting: 10 if a product ends there too, else 5.
 * A product that ends inside its document gets 5, or 0 in the compact list, and 0 draws no view at
 * all.
 */
function heightOfBand({ endProduct, endGroup }: AssociationListRow, isCompact: boolean): number {
  if (endGroup) return endProduct ? 10 : 5;
  return endProduct && !isCompact ? 5 : 0;
}

/**
 * Looks for the linked goods' picture first, the colour's before the product's, and falls back on
 * the document's own. An empty string is passed over like a missing one: with '' on the colour and
 * 'p.jpg' on the product the result is 'p.jpg'.
 */
function pictureOf(
  product: AssociationProduct,
  color: AssociationColor,
  showsOrderPicture: boolean,
): string | undefined {
  // No fallback here: a colour without a picture of its own gives undefined, even where a linked
  // picture exists.
  if (showsOrderPicture) return color.imageUrl;
  return color.linkedImageUrl || product.linkedImageUrl || color.imageUrl;
}

interface OrderHeaderProps {
  group: ImportedGroup;
  onPress?: (group: ImportedGroup) => void;
}

/**
 * Without a handler the number stays readable, but it is disabled and not announced as a button.
 */
function ImportedOrderHeader({ group, onPress }: OrderHeaderProps) {
  return (
    <View style={styles.order}>
      <Pressable
        accessibilityRole={onPress && 'button'}
        disabled={!onPress}
        onPress={() => onPress?.(group)}
        style={({ pressed }) => [styles.orderNo, pressed && styles.pressed]}
      >
        <Text numberOfLines={1} style={styles.orderNoText}>
          {group.orderNo}
        </Text>
      </Pressable>
      <Text numberOfLines={1} style={styles.operator}>
        {group.operatorName}
      </Text>
    </View>
  );
}

/** Goods that can't be taken over say whose they are. */
function ProductBlock({ rowKey, product, onAdd }: GoodsProps) {
  // The quantity is the product's own figure, not a sum made here. The button passes neither
  // colour nor size to importedSelection, unlike those of the lines below.
  const { productNo, quantity, supplierName } = product;
  return (
    <>
      {!onAdd && (
        <FormRow label="supplier2" required={true}>
          <Text numberOfLines={1} style={styles.supplier}>
            {supplierName}
          </Text>
        </FormRow>
      )}
      <GoodsLine
        rowKey={rowKey}
        what={productNo}
        onAdd={onAdd && (() => onAdd(importedSelection(product)))}
        figures={<QuantityHeader quantity={quantity} />}
      >
        <Text numberOfLines={1} style={styles.productNo}>
          {productNo}
        </Text>
      </GoodsLine>
    </>
  );
}

const styles = StyleSheet.create({
  order: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  orderNo: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  orderNoText: { fontSize: 16, color: normalColors.themePrimary },
  pressed: { opacity: 0.6 },
  operator: { maxWidth: '45%', fontSize: 15, color: normalColors.grayText },
  productNo: { flex: 1, fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  supplier: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  band: { backgroundColor: normalColors.pageBg },
});
