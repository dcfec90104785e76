/*
 * Turns the server's record of an order into the texts of the shared sales order footer. The
 * display flags decide which quantity field is read, whether returns stand beside it and whether
 * tax is added to the money received. A missing order counts as an empty record, so the footer can
 * be drawn before anything has loaded.
 */
import { recordOf, type ServerFields, serverNumber } from '#/data/serverValues';
import { sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { SalesOrderDetailFooter } from '#/order/saved/SalesOrderDetailFooter';
import { useTranslate } from '#/ui/language/useTranslate';
import { formatNumberToEn } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import type { SaleDetailDisplayFlags } from './saleDetailDisplayFlags';

interface Props {
  order?: ServerFields;
  flags: SaleDetailDisplayFlags;
}

export function SaleDetailFooter({ order = {}, flags }: Props) {
  const t = useTranslate();
  return (
    <SalesOrderDetailFooter
      testID="sale-detail-footer"
      productCount={textOf(recordOf(order.detail_total).total_product)}
      quantityLabel={t(flags.storageFormat ? 'total quantity' : 'Total box quantity')}
      quantityText={totalQuantityText(order, flags)}
      showMoney={flags.money}
      actualPayableText={textOf(order.dml_total_money)}
      receivedPaymentText={receivedMoneyText(recordOf(order.fund), flags)}
    />
  );
}

/** What came back before what was sold, such as "-3 +1,200". */
export function totalQuantityText(order: ServerFields, flags: SaleDetailDisplayFlags): string {
  const field = flags.storageFormat ? 'fdml_sum_quantity' : 'fdml_quantity';
  const sold = textOf(recordOf(order.detail_total)[field]);
  // Both conditions must hold for the pair: the flag for returns, and return totals in the order.
  // Otherwise the sold quantity stands alone, without a plus sign.
  if (!flags.return || order.return_detail_total == null) return sold;
  return `${textOf(recordOf(order.return_detail_total)[field])} +${sold}`;
}

/** With the tax, where that is collected by itself. */
export function receivedMoneyText(fund: ServerFields, flags: SaleDetailDisplayFlags): string {
  const paid = recordOf(fund.advance_have_paid);
  const tax = serverNumber(recordOf(fund.tax).tax_paid_money);
  // Without separate tax the server's own text is shown as it came. Otherwise the plain numbers
  // are added, 100 paid and 21 tax making 121, and formatted here.
  if (!flags.taxfunds || tax === 0) return textOf(paid.dml_money);
  return formatNumberToEn(sumOrderAmounts([serverNumber(paid.money), tax]), flags.length);
}
