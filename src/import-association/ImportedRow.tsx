import { memo, type ReactNode } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { ProductImage } from '#/ui/image/ProductImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { AddButton } from './AddButton';
import { AssociationMappingText } from './AssociationMappingText';
import type { AssociationListRow } from './associationListRows';
import type {
  AssociationColor,
  AssociationProduct,
  AssociationSize,
  ImportedGroup,
} from './associationRecords';
import { importedSelection } from './importedSelection';

type AddGoods = (product: AssociationProduct) => unknown;

interface Props {
  row: AssociationListRow;
  isCompact: boolean;
  /** The other document's picture or none. */
  showsOrderPicture: boolean;
  onAdd?: AddGoods;
  onOrderPress?: (group: ImportedGroup) => void;
}

export const ImportedRow = memo(function ImportedRow({
  row,
  isCompact,
  showsOrderPicture,
  onAdd,
  onOrderPress,
}: Props) {
  return (
    <View>
      {row.type === 'order' && <ImportedOrderHeader group={row.group} onPress={onOrderPress} />}
      {row.type === 'product' && <ProductBlock rowKey={row.key} product={row.product} onAdd={onAdd} />}
      {row.type === 'color' && (
        <View style={styles.color}>
          <ProductImage
            imageId={pictureOf(row.product, row.color, showsOrderPicture)}
            containerStyle={styles.pictureFrame}
            style={styles.picture}
          />
          <SkuRows rowKey={row.key} product={row.product} color={row.color} onAdd={onAdd} />
        </View>
      )}
      {row.type === 'size' && (
        <View style={styles.underColor}>
          <AssociationSizeRow
            rowKey={row.key}
            product={row.product}
            color={row.color}
            size={row.size}
            onAdd={onAdd}
          />
        </View>
      )}
      <View style={[styles.band, { height: bandHeight(row, isCompact) }]} />
    </View>
  );
});

function bandHeight({ endProduct, endGroup }: AssociationListRow, isCompact: boolean): number {
  if (endGroup) return endProduct ? 10 : 5;
  return endProduct && !isCompact ? 5 : 0;
}

function pictureOf(
  product: AssociationProduct,
  color: AssociationColor,
  showsOrderPicture: boolean,
): string | undefined {
  if (showsOrderPicture) return color.imageUrl;
  return color.linkedImageUrl || product.linkedImageUrl || color.imageUrl;
}

interface OrderHeaderProps {
  group: ImportedGroup;
  onPress?: (group: ImportedGroup) => void;
}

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

interface GoodsProps {
  rowKey: string;
  product: AssociationProduct;
  onAdd?: AddGoods;
}

function ProductBlock({ rowKey, product, onAdd }: GoodsProps) {
  const { productNo, quantity } = product;
  return (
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
  );
}

function QuantityHeader({ quantity }: { quantity: number }) {
  const t = useTranslate();
  return (
    <View>
      <Text numberOfLines={1} style={styles.quantityLabel}>
        {t('Quantity')}
      </Text>
      <Text style={styles.quantity}>{quantity}</Text>
    </View>
  );
}

interface ColorProps extends GoodsProps {
  color: AssociationColor;
}

/** The colour and, beside the same picture, the first of its sizes. */
function SkuRows({ color, onAdd, ...goods }: ColorProps) {
  const [firstSize] = color.sizes;
  const { rowKey, product } = goods;
  return (
    <View style={styles.skus}>
      <GoodsLine
        rowKey={rowKey}
        what={`${product.productNo} ${color.colorName}`}
        onAdd={onAdd && (() => onAdd(importedSelection(product, color)))}
        figures={<Text style={styles.quantity}>{color.quantity}</Text>}
      >
        <AssociationMappingText source={color.colorName} target={color.linkedColorName} />
      </GoodsLine>
      {firstSize && <AssociationSizeRow {...goods} color={color} size={firstSize} onAdd={onAdd} />}
    </View>
  );
}

function AssociationSizeRow({ rowKey, product, color, size, onAdd }: ColorProps & { size: AssociationSize }) {
  const { sizeName, linkedSizeName, quantity } = size;
  return (
    <GoodsLine
      rowKey={rowKey}
      what={`${product.productNo} ${color.colorName} ${sizeName}`}
      onAdd={onAdd && (() => onAdd(importedSelection(product, color, size)))}
      figures={<Text style={styles.quantity}>{quantity}</Text>}
    >
      <Text numberOfLines={1} style={styles.size}>
        {linkedSizeName ? `${sizeName} → ${linkedSizeName}` : sizeName}
      </Text>
    </GoodsLine>
  );
}

interface LineProps {
  rowKey: string;
  what: string;
  figures: ReactNode;
  children: ReactNode;
  onAdd?: () => unknown;
}

function GoodsLine({ rowKey, what, figures, children, onAdd }: LineProps) {
  return (
    <View style={[styles.line, !onAdd && styles.withoutButton]}>
      <View style={styles.name}>{children}</View>
      {figures}
      {/* The list hands its views on to other rows, and a running press belongs to this one. */}
      {onAdd && <AddButton key={rowKey} what={what} onPress={onAdd} />}
    </View>
  );
}

const PICTURE = 65;
const PADDING = 12;
/** Where the texts beside a picture begin. */
const INDENT = 90;

const styles = StyleSheet.create({
  order: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: PADDING,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  orderNo: { flex: 1, alignSelf: 'stretch', justifyContent: 'center' },
  orderNoText: { fontSize: 16, color: normalColors.themePrimary },
  pressed: { opacity: 0.6 },
  operator: { maxWidth: '45%', fontSize: 15, color: normalColors.grayText },

  line: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: PADDING,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  withoutButton: { paddingRight: PADDING },
  name: { flex: 1, flexDirection: 'row', paddingRight: 8 },
  productNo: { flex: 1, fontSize: 16, fontWeight: 'bold', color: normalColors.emphasis },
  size: { flex: 1, fontSize: 15, color: normalColors.grayText },
  quantityLabel: { fontSize: 12, textAlign: 'right', color: normalColors.grayText },
  quantity: { fontSize: 16, textAlign: 'right', color: normalColors.emphasis },

  color: { flexDirection: 'row', alignItems: 'flex-start' },
  pictureFrame: { paddingLeft: PADDING, paddingTop: 11 },
  picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
  skus: { flex: 1, minHeight: 88, marginLeft: INDENT - PADDING - PICTURE - PADDING },
  underColor: { marginLeft: INDENT - PADDING },
  band: { backgroundColor: normalColors.pageBg },
});
