/*
 * Draws the heading of a product: its number and warehouse on one side, its totals on the other,
 * inside a row that can be swiped to delete. Settings, handlers and the fold toggle come from the
 * row context, while the group and its fold state come as props. Both pressable parts share one
 * handler, which either reports the product to the owner or folds it. The heading holds no state,
 * so it shows a fold only after the list passes it back.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { HeaderFigures } from './HeaderFigures';
import { ProductPromotionBadge } from './ProductPromotionBadge';
import { productHeaderPressPayload } from './pressPayloads';
import { ReturnAvailabilityMark } from './ReturnAvailabilityMark';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { SwipeDeleteAction } from './SwipeDeleteAction';
import type { OrderSelectedProductGroup } from './selectedProductsModel';
import { headingWidthOf, orderSelectedProductsStyles as shared } from './selectedProductsStyles';

interface Props {
  group: OrderSelectedProductGroup;
  /**
   * Only announced to assistive technology here; leaving out the folded rows is done where the
   * items are made.
   */
  collapsed: boolean;
}

/** Number, warehouse and totals of a product, over its lines. */
export const ProductHeader = memo(function ProductHeader({ group, collapsed }: Props) {
  // Read from context, so a change of these shared values draws the heading again despite memo.
  const { model, colors, infoWidth, actions, onToggle } = useSelectedProductsRow();
  const { onProductHeaderPress, onProductDelete } = actions;
  const { key, productNo } = group;
  // An empty string stands for no warehouse to show, so the checks below cover both a missing
  // permission and a product without a name for it.
  const warehouseName = model.permission.multiStorage ? group.warehouseName : '';
  const backgroundColor = colors.productHeaderBackgroundColor;
  // Spread into both buttons, so that a press on the names and one on the figures can't come to
  // differ.
  const button = {
    // Folded, it may lie under the finger in the list instead of being pinned over it.
    kind: `order product ${key}`,
    accessibilityRole: 'button',
    'aria-expanded': !collapsed,
    // A handler of the owner replaces folding: with it the key is not toggled, and the owner gets
    // the product with its lines instead.
    onPress: () =>
      onProductHeaderPress ? onProductHeaderPress(productHeaderPressPayload(group)) : onToggle(key),
  } as const;
  // Deletion is passed on only if the owner handles it, otherwise onDelete stays undefined. Next
  // to a warehouse name the product number may fill at most half of the heading's width, 100 of
  // 200 for example, and doesn't shrink below what it needs within that. The dot appears only
  // between two names that are both there.
  return (
    <SwipeDeleteAction
      accessibilityLabel={`order-selected-product-header-delete-${key}`}
      onDelete={onProductDelete && (() => onProductDelete(productHeaderPressPayload(group)))}
    >
      <View
        testID={`order-selected-product-header-row-${key}`}
        style={[shared.header, backgroundColor !== undefined && { backgroundColor }]}
      >
        <ProductPromotionBadge
          isPromotion={model.layout === 'quantityColorSize' && group.colors.some(color => color.isPromotion)}
          promotionKey={key}
          style={styles.badge}
        />
        <Pressable
          {...button}
          accessibilityLabel={`order-selected-product-header-${key}`}
          style={[
            shared.headerTitle,
            styles.identity,
            actions.onProductReturnAvailabilityChange && styles.wrapping,
          ]}
        >
          <View style={styles.names}>
            {productNo !== '' && (
              <Text
                style={[
                  shared.productNo,
                  warehouseName !== '' && {
                    flexShrink: 0,
                    maxWidth: headingWidthOf(infoWidth, model.showMoney) / 2,
                  },
                  colors.productNoColor !== undefined && { color: colors.productNoColor },
                ]}
              >
                {productNo}
              </Text>
            )}
            {productNo !== '' && warehouseName !== '' && <Text style={styles.dot}>·</Text>}
            {warehouseName !== '' && (
              <Text numberOfLines={2} style={shared.warehouseName}>
                {warehouseName}
              </Text>
            )}
          </View>
          <ReturnAvailabilityMark group={group} />
        </Pressable>
        <Pressable {...button} accessibilityLabel={`order-selected-product-header-metrics-${key}`}>
          <HeaderFigures totals={group} />
        </Pressable>
        <SelectedProductsDivider />
      </View>
    </SwipeDeleteAction>
  );
});

/**
 * The badge's offset here wins over the badge's own left of 1, because the passed style is applied
 * last.
 */
const styles = StyleSheet.create({
  badge: { left: 0.2 },
  identity: { alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', gap: 5 },
  /** On narrow screens the switch stands under the names. */
  wrapping: { flexWrap: 'wrap', alignContent: 'center' },
  names: { flexShrink: 1, maxWidth: '100%', flexDirection: 'row', alignItems: 'baseline' },
  dot: { marginHorizontal: 4, fontSize: 16, fontWeight: 'bold', color: normalColors.grayText },
});
