/*
 * Shows the amount received or refunded as a footer cell and, where a usable action is given, lets
 * that action wrap the cell in a button.
 */
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { formatAmount } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { StatisticCell } from '#/ui/StatisticCell';
import type { OrderFooterPaymentAction } from '../OrderPageSettings';
import { orderPageStyles } from './orderPageStyles';

/**
 * Types that are missing here fall back to the general label below.
 */
const labels: Partial<Record<OrderType, string>> = { 'sales-order': 'received2', 'return-order': 'refunded' };

interface Props {
  orderType: OrderType;
  draft: OrderDraft;
  getDraft: () => OrderDraft;
  onDraftChange: ChangeDraft;
  moneyLength: number;
  action?: OrderFooterPaymentAction;
}

/** What has been paid; with an action, the way to pay. */
export function PaymentCell({ orderType, draft, getDraft, onDraftChange, moneyLength, action }: Props) {
  const t = useTranslate();
  const separator = orderType === 'sales-order' ? 'divider' : 'border';
  // An action without `visible` is usable; only an explicit false rules it out.
  const isUsable = action !== undefined && action.visible?.(draft) !== false;
  // At 0 a usable action shows an invitation such as `+` and the word for paying. Without one, the
  // 0 itself is shown as an amount.
  const cell =
    isUsable && draft.receivedAmount === 0 ? (
      <StatisticCell separator={separator} value={`+${t(orderType === 'return-order' ? 'refund' : 'Pay')}`} />
    ) : (
      <StatisticCell
        separator={separator}
        label={t(labels[orderType] ?? 'Received payment')}
        value={formatAmount(draft.receivedAmount, moneyLength)}
      />
    );
  if (!isUsable) return cell;
  // The action decides what surrounds the cell and supplies the `onPress` that opens it.
  return action.render({
    draft,
    getDraft,
    onDraftChange,
    renderTrigger: onPress => (
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [orderPageStyles.footerTrigger, pressed && orderPageStyles.pressed]}
      >
        {cell}
      </Pressable>
    ),
  });
}
