/*
 * Draws a row with the fee total and, below it, one row for each charge in the draft; with a
 * change handler, those rows open the popup for editing and can be swiped to delete. What is drawn
 * comes from the draft prop, while a deletion starts from getDraft, so that it builds on changes
 * not yet rendered. Charges are addressed by their position in the array, both here and in the
 * popup, so the rows must keep the array's order.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { SwipeDeleteAction } from '#/order/selected-list/SwipeDeleteAction';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { buildSummaryPatch } from './buildSummaryPatch';
import { formatMoney } from './moneyTexts';
import { RecordRow } from './OrderPaymentRecordRow';
import { SalesOrderExtraChargePopup } from './SalesOrderExtraChargePopup';
import { useDeleteQuestion } from './useDeleteQuestion';

interface Props {
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  /** The extra fee as money text. */
  amountText: string;
  onDraftChange?: ChangeDraft;
}

/** An order's fees beside its goods. */
export function SalesOrderExtraChargeAction({ draft, getDraft, amountText, onDraftChange }: Props) {
  const t = useTranslate();
  const [isOpen, setOpen] = useState(false);
  // Undefined stands for adding a new charge. Closing leaves the value as it is; the next open
  // overwrites it.
  const [editingIndex, setEditingIndex] = useState<number>();
  const charges = draft.extraCharges ?? [];
  const { askToDelete, deleteQuestion } = useDeleteQuestion(deleted => {
    const latest = getDraft();
    // Matched by position, not by id, because two charges may share an id: deleting index 1 of
    // three keeps 0 and 2.
    const extraCharges = latest.extraCharges.filter((_, index) => index !== deleted);
    onDraftChange?.(buildSummaryPatch(latest, { extraCharges }));
  });

  // The total row calls this without an index, which clears the one left from an earlier edit.
  function open(index?: number) {
    setEditingIndex(index);
    setOpen(true);
  }

  return (
    <View style={styles.group}>
      <Pressable accessibilityRole="button" onPress={() => open()}>
        <OrderMoreAmountActionRow
          label={t('additional_fee')}
          amount={Number(draft.extraFeeAmount) !== 0 && <OrderMoreValueText>{amountText}</OrderMoreValueText>}
        />
      </Pressable>
      {charges.map(({ id, name, amount }, index) => {
        const row = (
          <RecordRow title={name} amount={formatMoney(amount)} numberOfLines={1} style={styles.row} />
        );
        // biome-ignore lint/suspicious/noArrayIndexKey: an order may hold two fees of a kind
        if (!onDraftChange) return <View key={`${id}-${index}`}>{row}</View>;
        // Without a change handler the plain row has been returned already, so everything from
        // here on may offer changes.
        return (
          <SwipeDeleteAction
            // biome-ignore lint/suspicious/noArrayIndexKey: an order may hold two fees of a kind
            key={`${id}-${index}`}
            accessibilityLabel={`${t('delete')} ${name}`}
            onDelete={() => askToDelete(index)}
          >
            <Pressable accessibilityRole="button" onPress={() => open(index)}>
              {row}
            </Pressable>
          </SwipeDeleteAction>
        );
      })}
      <SalesOrderExtraChargePopup
        visible={isOpen}
        getDraft={getDraft}
        editingIndex={editingIndex}
        onClose={() => setOpen(false)}
        onDraftChange={onDraftChange}
      />
      {deleteQuestion}
    </View>
  );
}

const styles = StyleSheet.create({
  group: { flex: 1 },
  row: { paddingLeft: 28 },
});
