/*
 * Draws the row that opens the payment popup, then the payments, then the change entries under a
 * heading of their own. The rows are built from the whole list before it is split into the two
 * groups, so each delete handler holds the index in the full list. A deletion uses that index to
 * filter the newest draft's list, while the drawing follows the draft prop.
 */
import { StyleSheet, View } from 'react-native';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { buildSummaryPatch } from './buildSummaryPatch';
import { DeletablePaymentRecord } from './OrderPaymentRecordRow';
import { paymentRecordKey } from './paymentRecords';
import { SalesOrderPaymentPopupTrigger } from './SalesOrderPaymentPopup';
import { useDeleteQuestion } from './useDeleteQuestion';

interface Props {
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  /** The received amount as money text. */
  amountText: string;
  onDraftChange?: ChangeDraft;
}

/** The way to the payment popup, and what was paid, change apart. */
export function SalesOrderPaymentAction({ draft, getDraft, amountText, onDraftChange }: Props) {
  const t = useTranslate();
  // A draft without a list counts as one with no payments, which leaves just the row that opens
  // the popup.
  const payments = draft.paymentDetails ?? [];
  const { askToDelete, deleteQuestion } = useDeleteQuestion(deleted => {
    const latest = getDraft();
    // Filtering by position removes exactly one entry, even if two payments look the same.
    const paymentDetails = latest.paymentDetails.filter((_, index) => index !== deleted);
    // The summary is built from the same newest draft that the list was taken from, so both
    // describe one state.
    onDraftChange?.(buildSummaryPatch(latest, { paymentDetails }));
  });
  /** Deleting counts in the whole list. */
  const rows = payments.map((payment, index) => ({
    isChange: payment.isChange === true,
    row: (
      <DeletablePaymentRecord
        key={paymentRecordKey(payment, index)}
        item={payment}
        onDelete={() => askToDelete(index)}
        style={styles.record}
      />
    ),
  }));
  // The split must come after the indexes are bound: in [payment, change, payment] the change row
  // is the first under its heading, yet deleting it has to pass 1, not 0.
  const change = rows.filter(({ isChange }) => isChange);
  return (
    <View style={styles.group}>
      <SalesOrderPaymentPopupTrigger
        draft={draft}
        getDraft={getDraft}
        onDraftChange={onDraftChange}
        renderTrigger={open => (
          <Pressable accessibilityRole="button" onPress={open}>
            <OrderMoreAmountActionRow
              label={t('Pay')}
              amount={<OrderMoreValueText>{amountText}</OrderMoreValueText>}
            />
          </Pressable>
        )}
      />
      {rows.filter(({ isChange }) => !isChange).map(({ row }) => row)}
      {change.length > 0 && (
        <View style={styles.changeHeader}>
          <Text style={styles.changeTitle}>{t('change')}</Text>
        </View>
      )}
      {change.map(({ row }) => row)}
      {deleteQuestion}
    </View>
  );
}

const styles = StyleSheet.create({
  group: { flex: 1 },
  record: { paddingLeft: 28 },
  changeHeader: {
    minHeight: 45,
    justifyContent: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  changeTitle: { fontSize: 16, color: '#ff7f27' },
});
