/*
 * Draws the band above a section of products entered by quantity, with a name on one side and the
 * section's totals on the other. The kind of order and the permissions decide whether the name is
 * a supplier, a warehouse or nothing, and the band is drawn in each case.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { HeaderFigures } from './HeaderFigures';
import { type QuantityOnlySection, sectionTotalText } from './quantityOnlySections';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import type { OrderSelectedProductSectionSummary } from './selectedProductsModel';
import { H_PADDING, orderSelectedProductsStyles as shared } from './selectedProductsStyles';

interface Props {
  section: QuantityOnlySection;
  /**
   * When given, its totals are shown as they are; otherwise they are added up from the section.
   */
  summary?: OrderSelectedProductSectionSummary;
}

/** Names the warehouse or supplier and heads the columns. It stands over every section, also without a name. */
export const QuantityOnlySharedHeader = memo(function QuantityOnlySharedHeader({ section, summary }: Props) {
  const { model, colors } = useSelectedProductsRow();
  const { multiStorage, moneyLength } = model.permission;
  // Suppliers appear only in stock-in orders. An empty heading text counts as none, so the name
  // falls back to the warehouse and the band takes the product heading's colour.
  const supplier = model.orderType === 'stock-in-order' ? summary?.headerText : undefined;
  const backgroundColor = supplier
    ? colors.sectionHeaderBackgroundColor
    : colors.productHeaderBackgroundColor;
  // Without a supplier and without multiStorage the name is an empty string, but the element
  // stays. Only a text that is not a supplier's may shrink to fit, down to three quarters of its
  // size.
  return (
    <View style={[shared.header, styles.band, backgroundColor !== undefined && { backgroundColor }]}>
      <Text
        numberOfLines={2}
        adjustsFontSizeToFit={!supplier}
        minimumFontScale={0.75}
        style={[shared.headerTitle, supplier ? shared.sectionTitle : shared.warehouseName]}
      >
        {supplier || (multiStorage ? section.warehouseName : '')}
      </Text>
      <HeaderFigures
        totals={
          summary ?? {
            totalQuantityText: sectionTotalText(section, 'quantity', 0),
            totalAmountText: sectionTotalText(section, 'amount', moneyLength),
          }
        }
        fillsAmount={true}
      />
      <SelectedProductsDivider />
    </View>
  );
});

const styles = StyleSheet.create({ band: { paddingLeft: H_PADDING, paddingRight: 15 } });
