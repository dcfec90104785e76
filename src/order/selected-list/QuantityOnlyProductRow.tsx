/*
 * Draws one product as a single row with a picture, its number and the lines of all its colours
 * beneath each other. The colours are flattened, as this layout has no colour headings, and the
 * number of lines decides the spacing. One handler serves the number and each line, and it reports
 * the whole product. Deletion works the same way: the row is swiped as one, and its lines can't be
 * deleted separately.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { LineRow } from './LineRow';
import { PressableRow } from './PressableRow';
import { ProductImageButton } from './ProductImageButton';
import { ProductPromotionBadge } from './ProductPromotionBadge';
import { productHeaderPressPayload } from './pressPayloads';
import { ReturnAvailabilityMark } from './ReturnAvailabilityMark';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { SwipeDeleteAction } from './SwipeDeleteAction';
import type { OrderSelectedProductGroup } from './selectedProductsModel';
import { H_PADDING, nameSize, orderSelectedProductsStyles as shared } from './selectedProductsStyles';

/** A product that is entered by quantity alone. A press on any of its lines opens the product. */
export const QuantityOnlyProductRow = memo(function QuantityOnlyProductRow({
  group,
}: {
  group: OrderSelectedProductGroup;
}) {
  const { colors, actions } = useSelectedProductsRow();
  const { onProductHeaderPress, onProductDelete, onPreview } = actions;
  const { key, productNo } = group;
  // Picture and return tag come from the first colour alone. It is undefined for a group without
  // colours, hence the optional access below.
  const [first] = group.colors;
  // Keeps the order of colours and of lines within them: colours with 2 and 1 lines give 3, and
  // the one at index 2 is drawn as the last.
  const lines = group.colors.flatMap(color => color.lines);
  // A lone line shares a two-line block with the number; several lines use the general block, and
  // the title gets padding of its own.
  const isSingle = lines.length === 1;
  // Stays undefined without a handler, which makes the number a plain view. Unlike the product
  // heading of the other layouts, this row doesn't fold instead.
  const press = onProductHeaderPress && (() => onProductHeaderPress(productHeaderPressPayload(group)));
  // The whole row is the swipe target and the payload is the same as for a press, so the owner can
  // treat both as the same product. Each line is told not to offer deletion, or a swipe could mean
  // either the line or the product.
  return (
    <SwipeDeleteAction
      accessibilityLabel={`order-selected-product-header-delete-${key}`}
      onDelete={onProductDelete && (() => onProductDelete(productHeaderPressPayload(group)))}
    >
      <View style={[shared.separatorContainer, shared.pictureRow, styles.row]}>
        <ProductPromotionBadge
          isPromotion={group.colors.some(color => color.isPromotion)}
          promotionKey={key}
        />
        <ProductImageButton picUrl={first?.picUrl} isReturn={first?.isReturn} onPreview={onPreview} />
        <View style={isSingle ? shared.twoLineInfo : shared.info}>
          <View style={[styles.title, !isSingle && styles.paddedTitle]}>
            <PressableRow
              accessibilityLabel={`order-selected-product-header-${key}`}
              onPress={press}
              style={styles.number}
            >
              <Text
                numberOfLines={1}
                style={[
                  shared.name,
                  nameSize(productNo),
                  colors.productNoColor !== undefined && { color: colors.productNoColor },
                ]}
              >
                {productNo}
              </Text>
            </PressableRow>
            <ReturnAvailabilityMark group={group} iconStyle={styles.icon} />
          </View>
          {lines.map((line, at) => (
            <LineRow
              key={line.renderKey}
              line={line}
              isSingle={isSingle}
              isLast={at === lines.length - 1}
              showMantissa={false}
              onPress={press}
              canDelete={false}
            />
          ))}
        </View>
        <SelectedProductsDivider />
      </View>
    </SwipeDeleteAction>
  );
});

/**
 * The number may shrink to leave room for the return mark, which the automatic margin pushes to
 * the far end when it is an icon.
 */
const styles = StyleSheet.create({
  row: { paddingRight: H_PADDING },
  title: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  paddedTitle: { paddingTop: 9 },
  number: { flexShrink: 1 },
  icon: { marginLeft: 'auto' },
});
