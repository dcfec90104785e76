/*
 * Draws the first row of the list from texts that were prepared with the other rows. The shared
 * view supplies the flags that add optional lines and the handler for a press on the customer.
 */
import { memo } from 'react';
import { OrderDetailRow, OrderDetailSection } from '#/order/saved/orderDetailPieces';
import { useTranslate } from '#/ui/language/useTranslate';
import type { SaleDetailInfo } from './buildSaleDetailRows';
import { useSaleDetailView } from './SaleDetailViewContext';

/** Who sold to whom, and when. */
export const SaleDetailInfoRow = memo(function SaleDetailInfoRow({ item }: { item: SaleDetailInfo }) {
  const t = useTranslate();
  // The handler checks the permission itself, so the row withholds it only when the client's id is
  // empty and there is nobody to open.
  const { flags, onClientPress } = useSaleDetailView();
  // An empty type stays an empty string, so the label gets no empty brackets; "Retail" becomes
  // "(Retail)".
  const clientType = item.client_type_name && `(${item.client_type_name})`;
  return (
    <OrderDetailSection>
      <OrderDetailRow label={t('Sales order No.')} value={item.sale_order_no} />
      <OrderDetailRow
        label={t('Customer name') + clientType}
        value={item.client_name}
        isOneLine={true}
        onValuePress={item.client_id === '' ? undefined : () => onClientPress(item)}
      />
      {flags.basic && <OrderDetailRow label={t('Corporate name')} value={item.basic_name} />}
      {flags.currency_id && <OrderDetailRow label={t('Currency name')} value={item.currency_name} />}
      {flags.employee && <OrderDetailRow label={t('Salesman')} value={item.employee_name} />}
      <OrderDetailRow label={t('Sales Date')} value={item.fmd_order_date} />
      <OrderDetailRow label={t('Estimated delivery date')} value={item.expect_shipping_date} />
      {flags.logistics_id && <OrderDetailRow label={t('Logistics company')} value={item.logistics_name} />}
      {item.product_quality_name !== '' && (
        <OrderDetailRow label={t('sales_order_type')} value={item.product_quality_name} />
      )}
    </OrderDetailSection>
  );
});
