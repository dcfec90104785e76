/*
 * Opens the refund popup of a return order and lists the refunds made so far, with the open rest
 * below them. What is drawn comes from draft, while opening and deleting read getDraft, as the
 * draft may have moved on since the last drawing. An owner that passes renderTrigger gets the
 * guarded opening alone, without the records and the rest. A deletion runs from the record through
 * the question to a patch, which goes up through onDraftChange.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import {
  resolveSalesOrderDetailPolicy,
  salesOrderUsesMultipleCurrencies,
} from '#/order/lines/salesOrderPolicies';
import { formatMoney } from '#/payments/moneyTexts';
import { DeletablePaymentRecord } from '#/payments/OrderPaymentRecordRow';
import { paymentRecordKey } from '#/payments/paymentRecords';
import { buildReturnOrderAmountPatch } from '#/payments/returnOrderAmounts';
import { SalesOrderPaymentPopupTrigger } from '#/payments/SalesOrderPaymentPopup';
import { useDeleteQuestion } from '#/payments/useDeleteQuestion';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';

interface Props {
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  /** The refunded amount as money text. */
  amountText: string;
  /**
   * Without it a confirmed deletion changes nothing.
   */
  onDraftChange?: ChangeDraft;
  /** The owner draws what opens the popup; without it, the whole group of refunds is drawn. */
  renderTrigger?: (open: () => void) => ReactNode;
}

/** The way to the refund popup, and what was refunded. */
export function ReturnOrderRefundAction({ amountText, renderTrigger, ...order }: Props) {
  const { draft, getDraft } = order;
  const t = useTranslate();

  // Reads the draft at the press, so that a currency chosen just before counts. The popup opens
  // for a saved order, where orders don't use several currencies, or with a usable currency. A new
  // order that lacks one while several are in use gets the toast instead.
  function openOnceCurrencyIsKnown(open: () => void) {
    const { document, currencyId } = getDraft();
    const isSaved = trimmedText(document.meta.id) !== '';
    if (isSaved || !salesOrderUsesMultipleCurrencies() || isUsableCurrencyId(currencyId)) open();
    else showToast(t('please_select_currency_first'));
  }

  // Puts the currency check between the popup's own open and whatever draws the button, so that
  // both ways of drawing pass through it.
  const trigger = (draw: (open: () => void) => ReactNode) => (
    <SalesOrderPaymentPopupTrigger
      {...order}
      mode="refund"
      renderTrigger={open => draw(() => openOnceCurrencyIsKnown(open))}
    />
  );
  if (renderTrigger) return trigger(renderTrigger);
  return (
    <View style={styles.group}>
      {trigger(open => (
        <Pressable testID="return-refund-trigger" accessibilityRole="button" onPress={open}>
          <OrderMoreAmountActionRow
            label={t('refund')}
            amount={<OrderMoreValueText>{amountText}</OrderMoreValueText>}
          />
        </Pressable>
      ))}
      <RefundRecords {...order} />
      <UnrefundedRow amount={draft.unreceivedAmount} />
    </View>
  );
}

function RefundRecords({
  draft,
  getDraft,
  onDraftChange,
}: Pick<Props, 'draft' | 'getDraft' | 'onDraftChange'>) {
  const { askToDelete, deleteQuestion } = useDeleteQuestion(deleted => {
    // Builds on the newest draft, since a change made while the question stood open would be
    // undone by the drawn one.
    const latest = getDraft();
    const paymentDetails = latest.paymentDetails.filter((_, index) => index !== deleted);
    onDraftChange?.(buildReturnOrderAmountPatch(latest, { paymentDetails }));
  });
  // The index counts in the whole of paymentDetails, hidden change records included: in [change,
  // A, B] deleting B asks for 2. Filtering before mapping would shift the index, and the deletion
  // would remove another record.
  return (
    <>
      {draft.paymentDetails.map(
        (record, index) =>
          !record.isChange && (
            <DeletablePaymentRecord
              key={paymentRecordKey(record, index)}
              item={record}
              onDelete={() => askToDelete(index)}
              style={styles.record}
            />
          ),
      )}
      {deleteQuestion}
    </>
  );
}

function UnrefundedRow({ amount }: { amount: number }) {
  const t = useTranslate();
  // Only the policy hides the row; an amount of 0 is still drawn. The hook stands before the early
  // return, so it runs on each drawing, as React needs.
  if (!resolveSalesOrderDetailPolicy(useAppFixedConfig()).showMoney) return null;
  return (
    <View testID="return-unrefunded-summary" style={styles.summary}>
      <Text style={styles.label}>{t('not_refunded')}</Text>
      <Text style={styles.amount}>{formatMoney(amount)}</Text>
    </View>
  );
}

/** What the more form leaves free beside its rows. */
const ROW_INSET = 15;

const styles = StyleSheet.create({
  group: { flex: 1 },
  record: {
    paddingLeft: 28,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  summary: {
    minHeight: 45,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    // On the line of the last refund.
    marginTop: -StyleSheet.hairlineWidth,
    marginHorizontal: -ROW_INSET,
    paddingHorizontal: ROW_INSET,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  label: { fontSize: 16, color: normalColors.grayText },
  amount: { fontSize: 16, color: normalColors.ink },
});
