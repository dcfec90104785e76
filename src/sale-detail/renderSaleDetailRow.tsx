/*
 * Picks the component that draws one row of the sale detail list by the row's `type`. Only the
 * headings of products and colours are told whether they are folded; the other rows are handed no
 * such state. The row that counts pieces gets nothing but its quantity and is drawn here, as it
 * needs only a divider and one labelled value.
 */
import { OrderDetailDivider, OrderDetailRow, OrderDetailSection } from '#/order/saved/orderDetailPieces';
import { useTranslate } from '#/ui/language/useTranslate';
import type { SaleDetailRow } from './buildSaleDetailRows';
import { SaleDetailColorGroupRow } from './SaleDetailColorGroupRow';
import { SaleDetailInfoRow } from './SaleDetailInfoRow';
import { SaleDetailLineGroupRow } from './SaleDetailLineGroupRow';
import { SaleDetailProductHeader } from './SaleDetailProductHeader';
import { SaleDetailTotalRow } from './SaleDetailTotalRow';

/** `collapsed`: what lies under the product or the colour is folded away. */
export function renderSaleDetailRow(item: SaleDetailRow, collapsed: boolean) {
  switch (item.type) {
    case 'sale_info':
      return <SaleDetailInfoRow item={item} />;
    case 'product_header':
      return <SaleDetailProductHeader item={item} collapsed={collapsed} />;
    case 'color_group':
      return <SaleDetailColorGroupRow item={item} collapsed={collapsed} />;
    case 'total_box_row':
      return <SaleDetailTotalBoxRow quantity={item.quantity} />;
    case 'total_row':
      return <SaleDetailTotalRow item={item} />;
    // Takes the types without a case, so a new type ends up here unless it gets one.
    default:
      return <SaleDetailLineGroupRow item={item} />;
  }
}

/** How many pieces are in all cartons. */
function SaleDetailTotalBoxRow({ quantity }: { quantity: string }) {
  const t = useTranslate();
  return (
    <>
      <OrderDetailDivider />
      <OrderDetailSection>
        <OrderDetailRow label={t('total quantity')} value={quantity} />
      </OrderDetailSection>
    </>
  );
}
