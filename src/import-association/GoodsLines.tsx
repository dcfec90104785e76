import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { ProductImage } from '#/ui/image/ProductImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { AddButton } from './AddButton';
import { AssociationMappingText } from './AssociationMappingText';
import type { AssociationColor, AssociationProduct, AssociationSize } from './associationRecords';
import { importedSelection } from './importedSelection';

/** The lines of the panel's lists: both tabs draw a product's colours and sizes alike. */

export type AddGoods = (product: AssociationProduct) => unknown;

export interface GoodsProps {
  rowKey: string;
  product: AssociationProduct;
  /** Takes the goods over; without it there is no button. */
  onAdd?: AddGoods;
  /** For a press on a name. */
  onPress?: (product: AssociationProduct) => void;
}

interface ColorProps extends GoodsProps {
  color: AssociationColor;
  /** Without a line below the last of them. */
  isLast?: boolean;
}

/**
 * The colour and, beside the same picture, the first of its sizes. All lie in the list's cell itself: each view more
 * would be laid out and painted for every colour that flies by.
 */
export function ColorLines({ imageId, isLast, ...goods }: ColorProps & { imageId: string | undefined }) {
  const { rowKey, product, color, onAdd, onPress } = goods;
  const [firstSize] = color.sizes;
  return (
    <>
      <ProductImage imageId={imageId} containerStyle={styles.pictureFrame} style={styles.picture} />
      <GoodsLine
        rowKey={rowKey}
        what={`${product.productNo} ${color.colorName}`}
        isIndented={true}
        onAdd={onAdd && (() => onAdd(importedSelection(product, color)))}
        onPress={onPress && (() => onPress(product))}
        figures={<Text style={styles.quantity}>{color.quantity}</Text>}
      >
        <AssociationMappingText source={color.colorName} target={color.linkedColorName} />
      </GoodsLine>
      {firstSize ? (
        <SizeLine {...goods} size={firstSize} isLast={isLast} isIndented={true} />
      ) : (
        <View style={styles.besidePicture} />
      )}
    </>
  );
}

interface SizeProps extends ColorProps {
  size: AssociationSize;
  /** It stands by itself, below its colour's texts. */
  isIndented?: boolean;
}

export function SizeLine({ rowKey, product, color, size, isLast, isIndented, onAdd }: SizeProps) {
  const { sizeName, linkedSizeName, quantity } = size;
  return (
    <GoodsLine
      rowKey={rowKey}
      what={`${product.productNo} ${color.colorName} ${sizeName}`}
      isLast={isLast}
      isIndented={isIndented}
      onAdd={onAdd && (() => onAdd(importedSelection(product, color, size)))}
      figures={<Text style={styles.quantity}>{quantity}</Text>}
    >
      <Text numberOfLines={1} style={styles.size}>
        {linkedSizeName ? `${sizeName} → ${linkedSizeName}` : sizeName}
      </Text>
    </GoodsLine>
  );
}

export function QuantityHeader({ quantity }: { quantity: number }) {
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

interface LineProps {
  rowKey: string;
  what: string;
  figures: ReactNode;
  children: ReactNode;
  isLast?: boolean;
  isIndented?: boolean;
  onAdd?: () => unknown;
  onPress?: () => void;
}

/** As few views as can be: a flying list draws several of these in each frame. */
export function GoodsLine({ rowKey, what, figures, children, onAdd, onPress, ...place }: LineProps) {
  return (
    <View
      style={[
        styles.line,
        !onAdd && styles.withoutButton,
        !place.isLast && styles.divided,
        place.isIndented && styles.underColor,
      ]}
    >
      {onPress ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={what}
          onPress={onPress}
          style={({ pressed }) => [styles.name, pressed && styles.pressed]}
        >
          {children}
        </Pressable>
      ) : (
        children
      )}
      {figures}
      {/* The list hands its views on to other rows, and a running press belongs to this one. */}
      {onAdd && <AddButton key={rowKey} what={what} onPress={onAdd} />}
    </View>
  );
}

const HEIGHT = 44;
const PICTURE = 65;
const PADDING = 12;
/** Where the texts beside a picture begin. */
const INDENT = 90;

const styles = StyleSheet.create({
  line: { minHeight: HEIGHT, flexDirection: 'row', alignItems: 'center', paddingLeft: PADDING },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  withoutButton: { paddingRight: PADDING },
  name: { flex: 1, alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center' },
  pressed: { opacity: 0.6 },
  size: { flex: 1, fontSize: 15, color: normalColors.grayText },
  quantityLabel: { fontSize: 12, textAlign: 'right', color: normalColors.grayText },
  quantity: { marginLeft: 8, fontSize: 16, textAlign: 'right', color: normalColors.emphasis },

  pictureFrame: { position: 'absolute', left: PADDING, top: 11 },
  picture: { width: PICTURE, height: PICTURE, borderRadius: 4 },
  besidePicture: { height: HEIGHT },
  underColor: { marginLeft: INDENT - PADDING },
});
