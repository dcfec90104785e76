/*
 * Lays out the scrolling body of the payment popup: discount, earlier records, change and arrears
 * on top, then one row per payment method. The controller holds all values and decides what is
 * shown, while usePaymentForm supplies scrolling and brings a focused row into view. The two meet
 * in focusRow, which folds the records before it reveals a row. Touch handlers note in which half
 * a gesture began, and the scroll view reads this when dragging starts. Tax payments leave the
 * upper half out.
 */
import { useRef } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { FieldErrorTip } from '#/order/form/FieldErrorTip';
import { resolveSalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatMoney } from './moneyTexts';
import { DeletablePaymentRecord } from './OrderPaymentRecordRow';
import { PaymentChangeRow } from './PaymentChangeRow';
import { PaymentCollectionMethodRow } from './PaymentCollectionMethodRow';
import type { PaymentMode } from './paymentPopupState';
import { type PaymentOption, paymentRecordKey } from './paymentRecords';
import {
  type FocusRow,
  PaymentRecordsSummaryLabel,
  PaymentSummaryInput,
  PaymentSummaryRow,
} from './paymentRows';
import { paymentValidationField } from './paymentValidation';
import { useDeleteQuestion } from './useDeleteQuestion';
import { usePaymentForm } from './usePaymentForm';
import type { PaymentPopupController } from './useSalesOrderPaymentPopup';

/**
 * The option comes first so that each row can be given a function with its own option already
 * bound and needs to pass just the query. It is undefined for change whose type has not been
 * determined.
 */
export type FetchBanks = (option: PaymentOption | undefined, query: { term?: unknown }) => Promise<unknown>;

interface Props {
  controller: PaymentPopupController;
  fetchBanks: FetchBanks;
}

/**
 * Gives the account fields other form keys in each mode: method 3 has "sales-order-payment-bank-3"
 * for an order and "return-refund-bank-3" for a refund.
 */
const formKeyPrefixes: Record<PaymentMode, string> = {
  order: 'sales-order-payment',
  tax: 'sales-order-tax-payment',
  refund: 'return-refund',
};

/** What is owed and collected, above the ways of paying. */
export function PaymentPopupBody({ controller, fetchBanks }: Props) {
  // With isTaxPayment the whole summary is left out, so discount, records, change and arrears are
  // all missing, and only the methods remain.
  const { isTaxPayment, messageFor } = controller;
  const { scrollViewRef, contentRef, ...form } = usePaymentForm();
  // True until a touch begins in the summary. A ref is enough, because just the drag handler reads
  // it and nothing drawn depends on it.
  const beganAtMethods = useRef(true);

  const focusRow: FocusRow = (row, options) => {
    // Folding comes first because the records lie above the rows to be revealed: an open list
    // takes the room they need and shifts them when it closes.
    controller.foldRecords();
    form.revealRow(row, options);
  };

  return (
    <ScrollView
      ref={scrollViewRef}
      testID="payment-methods-scroll"
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={form.onScroll}
      onContentSizeChange={form.onContentSizeChange}
      onLayout={form.onLayout}
      onScrollBeginDrag={() => {
        // Happens on every drag, wherever it began; an opened delete action would otherwise stay
        // open while its row scrolls away.
        controller.closeAllSwipeActions();
        // Whoever scrolls through the records wants to read them.
        if (beganAtMethods.current) controller.foldRecords();
      }}
      style={styles.scroll}
    >
      <View ref={contentRef} collapsable={false}>
        {!isTaxPayment && (
          <View
            onTouchStart={() => {
              // A touch starts before the scroll view recognises a drag, so the mark is up to date
              // when onScrollBeginDrag reads it.
              beganAtMethods.current = false;
            }}
          >
            <PaymentSummary
              controller={controller}
              fetchBanks={fetchBanks}
              onFocusRow={focusRow}
              onRevealRow={form.revealRow}
              onLeaveRow={form.leaveRow}
              repositionSignal={form.revealVersion}
            />
            <View style={styles.band} />
          </View>
        )}
        <View
          testID="payment-methods-group"
          onTouchStart={() => {
            // Switches folding on again after an earlier touch in the summary had switched it off.
            beganAtMethods.current = true;
          }}
        >
          {controller.paidTypes.map(option => {
            // Amounts, accounts, numbers and dates are kept in separate maps under this id. A
            // method without an entry is drawn with empty text, so the maps need not be filled
            // beforehand.
            const { id } = option;
            return (
              <PaymentCollectionMethodRow
                key={id}
                option={option}
                amount={controller.amountByType[id] ?? ''}
                showMinusAction={controller.allowNegativeAmount}
                bank={controller.bankByType[id]}
                billNo={controller.billNoByType[id] ?? ''}
                billDate={controller.billDateByType[id] ?? ''}
                formKeyPrefix={formKeyPrefixes[controller.activeMode]}
                fetchBankOptions={query => fetchBanks(option, query)}
                selectAmountOnNextChange={controller.autoSelectedAmountTypeId === id}
                onAmountSelectionApplied={controller.clearAutoSelectedAmountType}
                onAmountChange={text => controller.handleOrderAmountChange(id, text)}
                onAmountFocus={(row, options) => {
                  // The row is revealed first, then the controller learns which amount has the
                  // focus. The row reports just a focus that the user caused, so a restored one
                  // neither folds the records nor reaches the controller.
                  focusRow(row, options);
                  controller.handleOrderAmountFocus(id);
                }}
                onBankInputChange={text => controller.handleOrderBankInputChange(id, text)}
                onBankSelect={bank => controller.handleOrderBankSelect(id, bank)}
                onBillNoChange={text => controller.handleOrderBillNoChange(id, text)}
                onOpenBillDate={() => controller.openOrderBillDatePicker(id)}
                onFieldFocus={focusRow}
                onFieldBlur={form.leaveRow}
                bankRepositionSignal={form.revealVersion}
                amountMessage={messageFor(paymentValidationField.orderAmount(id))}
                bankMessage={messageFor(paymentValidationField.orderBank(id))}
                billNoMessage={messageFor(paymentValidationField.orderBillNo(id))}
                billDateMessage={messageFor(paymentValidationField.orderBillDate(id))}
              />
            );
          })}
        </View>
        <FieldErrorTip message={messageFor(paymentValidationField.orderMethods)} />
        <View style={{ height: form.spacerHeight }} />
      </View>
    </ScrollView>
  );
}

interface SummaryProps extends Props {
  /**
   * Folds the records as well as revealing the row; used by the fields of the change.
   */
  onFocusRow: FocusRow;
  /**
   * Reveals the row and leaves the records as they are. The discount uses it: it stands above the
   * records, so an open list does not push it down.
   */
  onRevealRow: FocusRow;
  onLeaveRow: () => void;
  /**
   * Takes form.revealVersion down to the dropdowns of the change, the same value that the method
   * rows receive directly.
   */
  repositionSignal: unknown;
}

function PaymentSummary({ controller, fetchBanks, onFocusRow, onRevealRow, ...props }: SummaryProps) {
  // A refund has no discount row, and its records are labelled as refunded; the other parts depend
  // on the data and flags of the controller.
  const { isRefund, pendingPayments, changeDetail, changeType, messageFor } = controller;
  const t = useTranslate();
  // Marks the row that is to be brought into view when the discount input gets the focus.
  const discountRow = useRef<View>(null);
  // A swipe does not delete by itself: it passes the record's index to askToDelete, and
  // deletePayment is left to the hook. The index counts within pendingPayments as drawn, so the
  // list must keep that order and must not be filtered on the way.
  const { askToDelete, deleteQuestion } = useDeleteQuestion(controller.deletePayment);
  // Without records both the total and the list are missing. With them the total is always there,
  // since pressing it is what opens and closes the list.
  const hasRecords = pendingPayments.length > 0;
  return (
    <>
      {!isRefund && (
        <View ref={discountRow} collapsable={false}>
          <PaymentSummaryRow label={t('Discount amount2')}>
            <PaymentSummaryInput
              accessibilityLabel={t('Discount amount2')}
              value={controller.discountAmount}
              onFocus={() => onRevealRow(discountRow)}
              onBlur={props.onLeaveRow}
              onChangeText={controller.handleDiscountAmountChange}
            />
          </PaymentSummaryRow>
        </View>
      )}
      {hasRecords && (
        <PaymentSummaryRow
          label={
            <PaymentRecordsSummaryLabel
              expanded={controller.paymentRecordsExpanded}
              label={isRefund ? t('refunded') : undefined}
            />
          }
          value={controller.collectedText}
          onPress={controller.handleTogglePaymentRecords}
        />
      )}
      {hasRecords && controller.paymentRecordsExpanded && (
        <View testID="payment-received-records-list">
          {pendingPayments.map((payment, index) => (
            <DeletablePaymentRecord
              key={paymentRecordKey(payment, index)}
              item={payment}
              onDelete={() => askToDelete(index)}
              style={styles.record}
            />
          ))}
        </View>
      )}
      {deleteQuestion}
      {changeDetail && (
        <PaymentChangeRow
          payment={changeDetail}
          option={changeType}
          amountText={formatMoney(controller.changeAmount)}
          formKeyPrefix="sales-order-change"
          paidTypes={controller.paidTypes}
          fetchBankOptions={query => fetchBanks(changeType, query)}
          onSelectType={controller.handleSelectChangeType}
          onBankInputChange={controller.handleChangeBankInput}
          onSelectBank={controller.handleSelectChangeBank}
          onBillNoChange={controller.handleChangeBillNo}
          onOpenBillDate={controller.openChangeBillDatePicker}
          onDelete={controller.handleDeleteChange}
          onFieldFocus={onFocusRow}
          onFieldBlur={props.onLeaveRow}
          bankRepositionSignal={props.repositionSignal}
          typeMessage={messageFor(paymentValidationField.changeType)}
          bankMessage={messageFor(paymentValidationField.changeBank)}
          billNoMessage={messageFor(paymentValidationField.changeBillNo)}
          billDateMessage={messageFor(paymentValidationField.changeBillDate)}
        />
      )}
      <Arrears controller={controller} />
    </>
  );
}

/** Who may not see money still gives change. */
function Arrears({ controller }: { controller: PaymentPopupController }) {
  const t = useTranslate();
  // Hiding money affects the label and the sum in this row, not the buttons, which depend on the
  // controller's flags alone.
  const { showMoney } = resolveSalesOrderDetailPolicy(useAppFixedConfig());
  // If both are set, change wins and the button for wiping is not drawn, so there is one action at
  // most.
  const { showChangeAction, showWipeZero } = controller;
  // The row disappears only when it would be empty. With money hidden but change on offer, it
  // stays with a blank label, no sum and the button.
  if (!showMoney && !showChangeAction && !showWipeZero) return null;
  return (
    <PaymentSummaryRow
      label={showMoney ? controller.arrearsLabel : ''}
      value={showMoney ? formatMoney(controller.arrears) : undefined}
      danger={true}
    >
      {showChangeAction && (
        <ArrearsButton text={t('change')} isFilled={true} onPress={controller.handleShowChange} />
      )}
      {!showChangeAction && showWipeZero && (
        <ArrearsButton text={t('wipeZero')} onPress={controller.handleWipeZero} />
      )}
    </PaymentSummaryRow>
  );
}

interface ButtonProps {
  text: string;
  /**
   * Sets the change button apart with a solid background and white text; the one for wiping keeps
   * just its outline.
   */
  isFilled?: boolean;
  onPress: () => void;
}

/**
 * The later styles win, so filled has to follow the plain style in both arrays to replace its
 * colours. The button is 32 high, and hitSlop widens the touchable area by 8 on each side.
 */
function ArrearsButton({ text, isFilled = false, onPress }: ButtonProps) {
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={8}
      onPress={onPress}
      style={({ pressed }) => [styles.button, isFilled && styles.filled, pressed && styles.pressed]}
    >
      <Text numberOfLines={1} style={[styles.buttonText, isFilled && styles.filledText]}>
        {text}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  scroll: { flex: 1 },
  band: { height: 7, backgroundColor: normalColors.pageBg },
  record: {
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  button: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  filled: { backgroundColor: normalColors.themePrimary },
  buttonText: { fontSize: 14, color: normalColors.themePrimary },
  filledText: { color: normalColors.white },
  pressed: { opacity: 0.72 },
});
