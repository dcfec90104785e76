/*
 * Draws one colour of a product beside its picture, in one of two shapes: a summary with totals
 * when the sizes follow as rows of their own, or the name with all lines beneath it. Both shapes
 * share one swipe wrapper, whose deletion concerns the colour, its single line or nothing. In the
 * last case the line rows bring their own swipes. Handlers and the folding callback come from the
 * row context, and presses on a colour build the same payload as its deletion.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { LineFigures } from './LineFigures';
import { LineRow } from './LineRow';
import { PressableRow } from './PressableRow';
import { ProductImageButton } from './ProductImageButton';
import { ProductPromotionBadge } from './ProductPromotionBadge';
import { colorGroupPressPayload } from './pressPayloads';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { SwipeDeleteAction } from './SwipeDeleteAction';
import type { OrderSelectedProductColor, OrderSelectedProductGroup } from './selectedProductsModel';
import { nameSize, orderSelectedProductsStyles as shared } from './selectedProductsStyles';

interface Props extends Pick<OrderSelectedProductGroup, 'productNo' | 'productName'> {
  color: OrderSelectedProductColor;
  /** Its lines follow as rows of their own. */
  withSizeRows: boolean;
  /**
   * Matters to the summary alone, which announces it; the size rows themselves are not drawn here.
   */
  sizesExpanded: boolean;
  /**
   * When false, the divider starts under the text and leaves the picture's column free.
   */
  fullWidthBottomDivider: boolean;
}

export const ColorGroupRow = memo(function ColorGroupRow(props: Props) {
  const { color, withSizeRows, fullWidthBottomDivider } = props;
  const { model, actions } = useSelectedProductsRow();
  const { onColorDelete, onSkuDelete, onPreview } = actions;
  // Set when the colour has exactly one line and no size rows. The whole row is then swiped to
  // delete that line, and the line row inside leaves out its own swipe. With two lines it is
  // undefined, the outer swipe gets no handler, and each line is deleted by itself.
  const [onlyLine] = color.lines.length === 1 && !withSizeRows ? color.lines : [];
  const deletion = withSizeRows
    ? {
        accessibilityLabel: `order-selected-product-color-delete-${color.key}`,
        onDelete: onColorDelete && (() => onColorDelete(payloadOf(props))),
      }
    : {
        accessibilityLabel: `order-selected-product-sku-delete-${onlyLine?.key}`,
        onDelete: onlyLine && onSkuDelete && (() => onSkuDelete(onlyLine.sourceItem)),
      };
  return (
    <SwipeDeleteAction {...deletion}>
      <View style={[shared.separatorContainer, shared.pictureRow]}>
        <ProductPromotionBadge
          isPromotion={color.isPromotion && model.layout !== 'quantityColorSize'}
          promotionKey={color.key}
        />
        <ProductImageButton picUrl={color.picUrl} isReturn={color.isReturn} onPreview={onPreview} />
        {withSizeRows ? <ColorSummary {...props} /> : <ColorLines {...props} />}
        <SelectedProductsDivider style={fullWidthBottomDivider ? null : shared.dividerUnderText} />
      </View>
    </SwipeDeleteAction>
  );
});

/** The colour's totals; a press on them folds its sizes, unless the owner wants it. */
function ColorSummary({ color, sizesExpanded, ...product }: Props) {
  const { actions, allowColorGroupToggle, onToggle } = useSelectedProductsRow();
  const { onColorGroupPress } = actions;
  // The summary shows the first line's price and discount and falls back to the colour's texts
  // when they are empty: '' on the line and '12.50' on the colour shows 12.50. The comparison
  // result is the colour's own in either case.
  const [first] = color.lines;
  // A colour without lines has nothing to fold, whatever the owner allows.
  const canFold = allowColorGroupToggle && first !== undefined;
  // The owner's handler replaces folding rather than adding to it. With no handler and nothing to
  // fold, the press has no effect.
  const press = () => {
    if (onColorGroupPress)
      onColorGroupPress(colorGroupPressPayload(product.productNo, product.productName, color));
    else if (canFold) onToggle(color.renderKey);
  };
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`order-selected-product-color-${color.key}`}
      aria-expanded={first ? sizesExpanded : undefined}
      onPress={press}
      style={[shared.twoLineInfo, styles.summary]}
    >
      <ColorName name={color.colorName} />
      <LineFigures
        price={{
          priceText: first?.priceText || color.priceText,
          discountText: first?.discountText || color.discountText,
          compareResult: color.compareResult,
          showComparePrice: color.showComparePrice,
        }}
        quantity={<Text style={styles.quantity}>{color.totalQuantityText}</Text>}
        amountText={color.totalAmountText}
      />
    </Pressable>
  );
}

/** The colour's name over its lines. */
function ColorLines(props: Props) {
  const { color } = props;
  const { onColorGroupPress, onSkuPress } = useSelectedProductsRow().actions;
  // A single line shares the fixed two-line block with the name, so it goes without extra padding
  // and its own swipe. Several lines each have a padding of 9 above and below, and the name gets 9
  // above to match.
  const isSingle = color.lines.length === 1;
  return (
    <View style={isSingle ? shared.twoLineInfo : shared.info}>
      <PressableRow
        accessibilityLabel={`order-selected-product-color-${color.key}`}
        onPress={onColorGroupPress && (() => onColorGroupPress(payloadOf(props)))}
      >
        <ColorName name={color.colorName} isPadded={!isSingle} />
      </PressableRow>
      {color.lines.map((line, at) => (
        <LineRow
          key={line.renderKey}
          line={line}
          isSingle={isSingle}
          isLast={at === color.lines.length - 1}
          onPress={onSkuPress && (() => onSkuPress(line.sourceItem))}
        />
      ))}
    </View>
  );
}

function ColorName({ name, isPadded = false }: { name: string; isPadded?: boolean }) {
  return (
    <Text numberOfLines={1} style={[shared.name, nameSize(name), isPadded && styles.paddedName]}>
      {name}
    </Text>
  );
}

/**
 * Used for both press and deletion, so the owner can identify the colour in the same way in either
 * handler.
 */
function payloadOf({ productNo, productName, color }: Props) {
  return colorGroupPressPayload(productNo, productName, color);
}

const styles = StyleSheet.create({
  summary: { height: 65 },
  quantity: { fontSize: 15, lineHeight: 18, textAlign: 'right', color: normalColors.emphasis },
  paddedName: { paddingTop: 9 },
});
