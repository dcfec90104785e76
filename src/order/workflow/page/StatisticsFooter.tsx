/*
 * Renders the bar under an order: the operations menu if lines may be deleted, the total quantity,
 * and then one of two sets of amounts picked by the page's footerSummary. One set shows the
 * ready-made amountLines, the other the payable amount of the draft together with the payment
 * cell. Amounts formatted here appear only with the money permission.
 */
import { View } from 'react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { formatAmount, formatSummaryQuantity } from '#/order/lines/orderTexts';
import { useTranslate } from '#/ui/language/useTranslate';
import { StatisticCell } from '#/ui/StatisticCell';
import type { OrderFooterPaymentAction } from '../OrderPageSettings';
import { OrderOperations, type OrderOperationsProps } from './OrderOperations';
import { orderPayableAmount } from './orderFooterTexts';
import { orderPageStyles } from './orderPageStyles';
import { PaymentCell } from './PaymentCell';

interface Props extends OrderOperationsProps {
  draft: OrderDraft;
  /** One for each currency. */
  amountLines: readonly string[];
  /**
   * Reaches the payment cell only while the order is editable, and has no effect with the
   * 'quantity-and-total-amount' summary, which has no such cell.
   */
  paymentAction?: OrderFooterPaymentAction;
}

/** What the order comes to, with the menu of all that can be done to its lines at once. */
export function StatisticsFooter({ draft, amountLines, paymentAction, ...operations }: Props) {
  // The same props are read here and handed on whole to OrderOperations, so a prop added for the
  // menu needs no change in this component.
  const { page, rules, products, height } = operations;
  const { orderType, footerSummary } = page.config;
  const { permission, productConfig } = products;
  const t = useTranslate();
  // Both are needed: an editable order whose lines can't be deleted gets no menu, and its figures
  // then take the full width.
  const hasOperations = rules.isEditable && rules.canDeleteLines;
  // Only the label depends on the capability setting; the figure comes from formatSummaryQuantity
  // either way, with its commas taken out, so "1,200" is shown as "1200".
  const quantityLabel = productConfig.capabilityEnabled ? 'Total box quantity' : 'total quantity';
  return (
    <View
      style={[orderPageStyles.footer, hasOperations && orderPageStyles.footerWithOperationMenu, { height }]}
    >
      <View style={orderPageStyles.footerTopSeparator} />
      <View style={orderPageStyles.statisticRow}>
        {hasOperations && <OrderOperations {...operations} />}
        <View
          style={[orderPageStyles.statisticContent, !hasOperations && orderPageStyles.statisticContentFull]}
        >
          <StatisticCell
            label={t(quantityLabel)}
            value={formatSummaryQuantity(draft.items).replaceAll(',', '')}
          />
          {footerSummary === 'quantity-and-total-amount' ? (
            permission.money && (
              <StatisticCell
                separator="divider"
                label={t('aggregate amount')}
                value={amountLines.join('\n')}
              />
            )
          ) : (
            <>
              {permission.money && (
                <StatisticCell
                  separator={orderType === 'sales-order' ? 'divider' : 'border'}
                  label={t(orderType === 'return-order' ? 'refundable' : 'receivable2')}
                  value={formatAmount(orderPayableAmount(draft), permission.moneyLength)}
                />
              )}
              <PaymentCell
                orderType={orderType}
                draft={draft}
                getDraft={page.getDraft}
                onDraftChange={page.onDraftChange}
                moneyLength={permission.moneyLength}
                action={rules.isEditable ? paymentAction : undefined}
              />
            </>
          )}
        </View>
      </View>
    </View>
  );
}
