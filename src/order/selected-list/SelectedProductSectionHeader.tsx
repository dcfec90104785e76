/*
 * Draws a section's heading with its totals and a divider; the texts come from the summary, the
 * background from the shared row context, whose hook throws outside a list.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { Text } from '#/ui/Text';
import { HeaderFigures } from './HeaderFigures';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductSectionSummary } from './selectedProductsModel';
import { orderSelectedProductsStyles as shared } from './selectedProductsStyles';

/** The supplier and currency of the products below it. */
export const SelectedProductSectionHeader = memo(function SelectedProductSectionHeader({
  summary,
}: {
  summary: OrderSelectedProductSectionSummary;
}) {
  // With no colour set, the style array gets false, which React Native skips, so the background of
  // the shared header style isn't overwritten by undefined.
  const backgroundColor = useSelectedProductsRow().colors.sectionHeaderBackgroundColor;
  return (
    <View
      testID={`order-selected-product-section-header-${summary.key}`}
      style={[shared.header, backgroundColor !== undefined && { backgroundColor }]}
    >
      <Text numberOfLines={2} style={[shared.headerTitle, shared.sectionTitle]}>
        {summary.headerText}
      </Text>
      <HeaderFigures totals={summary} />
      <SelectedProductsDivider />
    </View>
  );
});
