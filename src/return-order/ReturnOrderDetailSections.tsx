/*
 * Provides the two blocks around a saved return's lines: the details above, and the sums, refunds
 * and notes below. Both take the same draft, policy and currency symbol and only display them;
 * nothing here changes the order. The policy decides which rows appear, and empty values remove
 * further rows, or the whole notes section.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { ConfigReader } from '#/order/lines/configReading';
import { firstCurrencyText } from '#/order/lines/currencies';
import { formatAmount } from '#/order/lines/orderTexts';
import type { SalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { OrderDetailDivider, OrderDetailRow, OrderDetailSection } from '#/order/saved/orderDetailPieces';
import {
  isDetailAmount,
  OrderCustomerDetailRow,
  OrderNoteDetailRows,
  OrderTaxDetailRow,
} from '#/order/saved/orderDetailRows';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';

/**
 * The symbol is worked out by the caller and is put before the amounts as it is.
 */
interface SectionProps {
  draft: OrderDraft;
  policy: SalesOrderDetailPolicy;
  currencySymbol: string;
}

interface HeaderProps extends SectionProps {
  /**
   * Used only by the customer's row, which reads the configuration itself.
   */
  read: ConfigReader;
  navigation?: AppNavigation;
}

/** Above the lines: who brought goods back, when, and from which sales. */
export function ReturnOrderDetailHeader({ draft, policy, currencySymbol, read, navigation }: HeaderProps) {
  const t = useTranslate();
  // The list may be missing from a draft, and orders may lack a number. Blank numbers are dropped
  // before the row is decided on, so no stray commas appear and the row vanishes when none is
  // left.
  const salesOrders = (draft.relatedSalesOrders ?? [])
    .map(({ orderNo }) => trimmedText(orderNo))
    .filter(Boolean);
  // The company needs both the policy's consent and a name. Number, customer and date are shown
  // under every policy.
  return (
    <OrderDetailSection>
      <OrderDetailRow label={t('return_order_no')} value={draft.orderNo} multiline={true} />
      <OrderCustomerDetailRow draft={draft} read={read} navigation={navigation} />
      {policy.showCompany && draft.basicName !== '' && (
        <OrderDetailRow label={t('Corporate name')} value={draft.basicName} />
      )}
      {policy.showCurrency && (
        <OrderDetailRow
          label={t('Currency')}
          value={firstCurrencyText(draft.currencyName, draft.currencyId, currencySymbol)}
        />
      )}
      <OrderDetailRow label={t('return_date')} value={draft.saleDate} />
      {policy.showSalesman && <OrderDetailRow label={t('Salesman')} value={draft.salesmanName} />}
      {salesOrders.length > 0 && (
        <OrderDetailRow label={t('Sales order No.')} value={salesOrders.join(',')} multiline={true} />
      )}
    </OrderDetailSection>
  );
}

/** Below the lines: what the goods come to, and what was paid back. */
export function ReturnOrderDetailSums({ draft, policy, currencySymbol }: SectionProps) {
  const t = useTranslate();
  const { paymentDetails, taxAmount } = draft;
  // Puts the symbol directly before the formatted number: € and 1500 with two decimals give
  // €1,500.00.
  const money = (amount: number) => currencySymbol + formatAmount(amount, policy.moneyLength);
  // One filled field is enough to draw the notes section. Without this check an empty section
  // would stand below the last divider.
  const hasNotes = [draft.remark, draft.createdAt, draft.createdByName].some(text => text !== '');
  // Hiding money removes the goods' total and the unrefunded rest and blanks the taxable amount,
  // but the tax and each refund keep their figures. A refund's label falls back from showTitle to
  // paidTypeName to a general word, passing over empty strings. The unrefunded rest also needs
  // showAdvance and at least one refund, so an order with no refunds doesn't show it.
  return (
    <>
      <OrderDetailDivider />
      <OrderDetailSection>
        {policy.showMoney && (
          <OrderDetailRow
            label={t('product_money')}
            value={money(draft.productAmount)}
            flexibleAmount={true}
          />
        )}
        {policy.showTax && isDetailAmount(taxAmount) && (
          <OrderTaxDetailRow
            taxRate={draft.taxRate}
            taxableAmount={policy.showMoney ? formatAmount(draft.taxableAmount, policy.moneyLength) : ''}
            amount={money(taxAmount)}
          />
        )}
        {paymentDetails.map(({ id, showTitle, paidTypeName, amount }, index) => (
          <OrderDetailRow
            // biome-ignore lint/suspicious/noArrayIndexKey: two refunds may be equal, and none moves
            key={`${id}-${index}`}
            label={showTitle || paidTypeName || t('Pay')}
            value={money(amount)}
          />
        ))}
        {policy.showAdvance && policy.showMoney && paymentDetails.length > 0 && (
          <OrderDetailRow label={t('not_refunded')} value={money(draft.unreceivedAmount)} />
        )}
      </OrderDetailSection>
      <OrderDetailDivider />
      {hasNotes && (
        <OrderDetailSection>
          <OrderNoteDetailRows draft={draft} />
        </OrderDetailSection>
      )}
    </>
  );
}
