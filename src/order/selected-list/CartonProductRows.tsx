/*
 * Joins the lines of all colours of a product into one block beside the first colour's picture. A
 * press belongs either to the block as a whole or to its single lines, depending on which handlers
 * the owner gave, while deletion by swipe is left to each line's own row.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { LineRow } from './LineRow';
import { PressableRow } from './PressableRow';
import { ProductImageButton } from './ProductImageButton';
import { ProductPromotionBadge } from './ProductPromotionBadge';
import { productHeaderPressPayload } from './pressPayloads';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductGroup } from './selectedProductsModel';
import { orderSelectedProductsStyles as shared } from './selectedProductsStyles';

/** All lines of a product that is counted in cartons, beside its one picture. */
export const CartonProductRows = memo(function CartonProductRows({
  group,
}: {
  group: OrderSelectedProductGroup;
}) {
  // The product press takes precedence: when it is there, the lines get no press of their own, so
  // a tap on a line counts for the whole product.
  const { onProductItemPress, onSkuPress, onPreview } = useSelectedProductsRow().actions;
  // Undefined for a group without colours; the picture button is then drawn without a picture
  // address.
  const [first] = group.colors;
  // Flattened first so that the last line is counted over the whole product: colours with 2 and 1
  // lines give places 0 to 2, and just place 2 goes without a divider.
  const lines = group.colors.flatMap(color => color.lines);
  return (
    <View style={[shared.separatorContainer, shared.pictureRow]}>
      <ProductPromotionBadge
        isPromotion={group.colors.some(color => color.isPromotion)}
        promotionKey={group.key}
      />
      <ProductImageButton picUrl={first?.picUrl} isReturn={first?.isReturn} onPreview={onPreview} />
      <PressableRow
        accessibilityLabel={`order-selected-product-carton-${group.key}`}
        onPress={onProductItemPress && (() => onProductItemPress(productHeaderPressPayload(group)))}
        style={[shared.info, shared.centered]}
      >
        {lines.map((line, at) => (
          <LineRow
            key={line.renderKey}
            line={line}
            isLast={at === lines.length - 1}
            onPress={onProductItemPress || !onSkuPress ? undefined : () => onSkuPress(line.sourceItem)}
          />
        ))}
      </PressableRow>
      <SelectedProductsDivider />
    </View>
  );
});
