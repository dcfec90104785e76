/*
 * Runs the payment popup on a state of its own, with one section of entries per mode, and writes
 * to the order through `onDraftChange` when a save succeeds. Rendering reads `popup` and `draft`,
 * while the handlers mostly start from `latest.current` and `getDraft()`, which may be newer.
 * Edits to a section go through `editSection` and `set`, which brings the change in step with the
 * order; `enter` also clears the shown message. Both confirming and adding a payment go through
 * `save`, and differ in whether the popup then closes or carries on with the collected payments.
 */
import { useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { fromUnits } from '#/order/lines/decimalUnits';
import { hasSalesOrderTax, moneyDecimalPlaces } from '#/order/lines/orderTotals';
import { salePaymentAmountAllowsNegative } from '#/order/lines/salePaymentConfig';
import { useTranslate } from '#/ui/language/useTranslate';
import type { SingleOpenSwipeController } from '#/ui/swipe/SingleOpenSwipe';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { decimalText, formatMoney, paymentAmountText } from './moneyTexts';
import type { PaymentMethods } from './paymentOptions';
import {
  activeSection,
  buildPaymentPatch,
  canSwitchPaymentMode,
  openPaymentPopup,
  type PaymentMode,
  type PaymentPopupState,
  type PaymentSectionState,
  resolveChangePaymentType,
  sectionAmounts,
  showSection,
  withAccount,
  withChangeInStep,
  withCollectedPayments,
  withZeroWiped,
} from './paymentPopupState';
import {
  type BankOption,
  defaultChangeType,
  type PaymentOption,
  paymentFromForm,
  withShowTitle,
} from './paymentRecords';
import { paymentBillDateLabel, validatePaymentMethodForms } from './paymentValidation';

export interface PaymentPopupOptions {
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  /** Where the popup opens; tabs may lead elsewhere. */
  mode: PaymentMode;
  methods: PaymentMethods;
  swipeRows: SingleOpenSwipeController;
  onClose: () => void;
  onDraftChange?: ChangeDraft;
}

/** Whose date the picker is open for: a way of paying, or the change. */
type DateTarget = { typeId: string } | 'change';

/**
 * In milliseconds, as it is compared with a difference of `Date.now()` values.
 */
const DOUBLE_TAP = 400;

export type PaymentPopupController = ReturnType<typeof useSalesOrderPaymentPopup>;

/** The state of an open payment popup. The order changes only when it is saved. */
export function useSalesOrderPaymentPopup(options: PaymentPopupOptions) {
  const { draft, getDraft, methods, swipeRows } = options;
  const { paidTypes, singleBanksByType } = methods;
  const t = useTranslate();
  // Read anew by each handler: a second quick tap must not take the same amounts again.
  const [popup, update, latest] = useDraftStateWithRef(() =>
    openPaymentPopup(getDraft(), options.mode, methods),
  );
  const [dateTarget, setDateTarget] = useState<DateTarget>();
  // A ref, because the time of the last collection must be readable by the next tap at once and
  // draws nothing.
  const collectedAt = useRef(0);

  const { activeMode, validationError } = popup;
  const section = activeSection(popup);
  const { changeDetail } = section;
  const amounts = sectionAmounts(draft, popup, activeMode, section);
  const isRefund = activeMode === 'refund';
  const isTaxPayment = activeMode === 'tax';
  // Refunds refuse negative amounts whatever the configuration says.
  const allowNegativeAmount = !isRefund && salePaymentAmountAllowsNegative();
  const changeType = resolveChangePaymentType(changeDetail, paidTypes);
  const dateType =
    dateTarget && dateTarget !== 'change'
      ? paidTypes.find(({ id }) => id === dateTarget.typeId)
      : dateTarget && changeType;

  /** As they are at a press: the order may have changed since it was drawn. */
  function latestAmounts() {
    const current = latest.current;
    return sectionAmounts(getDraft(), current, current.activeMode, activeSection(current));
  }

  // Amounts, discount and records all bear on the change that is due, so edits to them pass
  // through here rather than straight to `update`.
  function set(next: PaymentPopupState) {
    update(withChangeInStep(getDraft(), next));
  }

  // The callback returns only the fields it alters; the rest of the active section and the other
  // modes' sections are kept.
  function editSection(change: (current: PaymentSectionState) => Partial<PaymentSectionState>) {
    const current = latest.current;
    const own = activeSection(current);
    set({
      ...current,
      sections: { ...current.sections, [current.activeMode]: { ...own, ...change(own) } },
    });
  }

  /** An entry answers the message that is shown. */
  function enter(change: (current: PaymentSectionState) => Partial<PaymentSectionState>) {
    // The edit goes first, as `set` writes a whole state built from `latest.current`, which would
    // still carry the old message.
    editSection(change);
    update(current => {
      current.validationError = undefined;
    });
  }

  // Without a change record the edit is not run and the detail stays `undefined`, so a late input
  // cannot create one.
  function editChange(edit: (change: PaymentDetail) => PaymentDetail) {
    enter(current => ({ changeDetail: current.changeDetail && withShowTitle(edit(current.changeDetail)) }));
  }

  function setAmount(id: string, text: string) {
    enter(({ amountByType }) => {
      // Tax is paid in one way. The others stay as emptied: what was paid before counts as taken back.
      const isOnlyOne = isTaxPayment && text.trim() !== '';
      // For tax, typing `20` for B while A holds `50` leaves A empty and B at `20`. Clearing a
      // field leaves the others alone, and `[id]` is spread last so that it survives the emptying.
      const others = isOnlyOne ? Object.keys(amountByType).map(other => [other, '']) : [];
      return { amountByType: { ...amountByType, ...Object.fromEntries(others), [id]: text } };
    });
  }

  // Does nothing when already folded, which spares a state update.
  function foldRecords() {
    if (activeSection(latest.current).paymentRecordsExpanded) {
      editSection(() => ({ paymentRecordsExpanded: false }));
    }
  }

  // Starts with no number or date, and with the bank that `singleBanksByType` holds for this way
  // of paying, if there is one.
  function changeOf(type: PaymentOption, amount: number): PaymentDetail {
    return paymentFromForm(type, amount, singleBanksByType[type.id], '', '', true);
  }

  // Returns the state to go on with, or `undefined` when a check failed and the order was left as
  // it was. The caller must apply the returned state if the popup stays open.
  function save(): PaymentPopupState | undefined {
    const current = latest.current;
    const latestDraft = getDraft();
    const result = buildPaymentPatch(latestDraft, current, methods);
    if (!result.ok) {
      const shown =
        result.mode === current.activeMode
          ? current
          : showSection(latestDraft, current, result.mode, methods);
      // The failure may lie in a mode that is not on display, so its section is shown first;
      // otherwise the message would have no visible input.
      update({ ...shown, validationError: result.failure });
      return undefined;
    }
    options.onDraftChange?.(result.patch);
    return withCollectedPayments(current, result.patch, methods);
  }

  // Clears the mark only if it still belongs to this id, so a field left late does not take it
  // from the one focused since.
  function clearAutoSelection(id: string) {
    update(current => {
      if (current.autoSelectedAmountTypeId === id) current.autoSelectedAmountTypeId = '';
    });
  }

  function arrearsLabel(): string {
    if (isRefund) return t('not_refunded');
    const label = t('Arrears');
    return hasSalesOrderTax(draft) ? `${label}(${t('tax_included')})` : label;
  }

  return {
    activeMode,
    isRefund,
    isTaxPayment,
    canSwitchPaymentMode: canSwitchPaymentMode(draft, activeMode),
    allowNegativeAmount,
    paidTypes,
    ...section,
    ...amounts,
    discountAmount: popup.discountAmount,
    autoSelectedAmountTypeId: popup.autoSelectedAmountTypeId,
    changeType,
    arrearsLabel: arrearsLabel(),
    datePickerVisible: dateTarget !== undefined,
    paymentDateTitle: dateType
      ? `${dateTarget === 'change' ? t('change') : ''}${paymentBillDateLabel(dateType)}`
      : '',
    paymentDateInitialValue:
      dateTarget === 'change'
        ? changeDetail?.billDate
        : dateTarget && section.billDateByType[dateTarget.typeId],

    // One failure is held at a time, so at most one field key gets a message.
    messageFor: (fieldKey: string) =>
      validationError?.fieldKey === fieldKey ? validationError.message : undefined,

    // A failed save keeps the popup open with its message.
    handleConfirm() {
      if (save()) options.onClose();
    },
    handleAddPayment() {
      // A second quick tap would complain of the amounts that the first one took.
      if (Date.now() - collectedAt.current < DOUBLE_TAP) return;
      Keyboard.dismiss();
      const current = latest.current;
      // Checked here with an amount required, before anything is saved: adding with no amounts
      // entered is an error and leaves the order untouched.
      const entered = validatePaymentMethodForms(paidTypes, activeSection(current), true);
      if (!entered.ok) {
        update({ ...current, validationError: entered });
        return;
      }
      const collected = save();
      if (!collected) return;
      // Replaces the entries with the state after collecting, so the amounts just taken are not
      // offered again.
      update(collected);
      // Set only after success, so a tap that failed can be repeated at once.
      collectedAt.current = Date.now();
    },
    handleChangePaymentMode(mode: PaymentMode) {
      // A refund has no other mode to go to, and choosing the current mode keeps its entries as
      // they are.
      if (isRefund || mode === activeMode) return;
      Keyboard.dismiss();
      swipeRows.closeAll();
      update(showSection(getDraft(), latest.current, mode, methods));
    },

    handleDiscountAmountChange(text: string) {
      set({ ...latest.current, discountAmount: decimalText(text) });
    },
    handleWipeZero() {
      // Worked out again at the press, as the button may have been drawn for amounts that no
      // longer hold.
      const { showWipeZero, arrearsUnits } = latestAmounts();
      if (showWipeZero) set(withZeroWiped(latest.current, arrearsUnits));
    },

    handleTogglePaymentRecords() {
      editSection(({ paymentRecordsExpanded }) => ({ paymentRecordsExpanded: !paymentRecordsExpanded }));
    },
    foldRecords,
    deletePayment(deleted: number) {
      editSection(current => ({
        pendingPayments: current.pendingPayments.filter((_, index) => index !== deleted),
      }));
    },
    closeAllSwipeActions: swipeRows.closeAll,

    // The mark goes once the user types, since the amount is then no longer the one filled in.
    handleOrderAmountChange(id: string, text: string) {
      setAmount(id, paymentAmountText(text, allowNegativeAmount));
      clearAutoSelection(id);
    },
    /** An empty amount is filled with what is still to pay. */
    handleOrderAmountFocus(id: string) {
      // The sum is in whole money units and is turned back to a decimal amount only for the text.
      const units = latestAmounts().paymentAutoFillUnits;
      const isBlank = (section.amountByType[id] ?? '').trim() === '';
      // Nothing is filled over an existing entry, for a zero remainder, or for a negative one
      // where negatives are refused.
      if (!isBlank || units === 0 || (units < 0 && !allowNegativeAmount)) return;
      setAmount(id, formatMoney(fromUnits(units, moneyDecimalPlaces())));
      update(current => {
        current.autoSelectedAmountTypeId = id;
      });
    },
    clearAutoSelectedAmountType: () => clearAutoSelection(popup.autoSelectedAmountTypeId),
    handleOrderBankInputChange(id: string, name: string) {
      // Typed text gets an empty id, which validation reports as an unknown account if the way of
      // paying needs one; an emptied field removes the bank altogether.
      enter(({ bankByType }) => ({
        bankByType: { ...bankByType, [id]: name === '' ? undefined : { id: '', name } },
      }));
    },
    handleOrderBankSelect(id: string, bank: BankOption) {
      enter(({ bankByType }) => ({ bankByType: { ...bankByType, [id]: { id: bank.id, name: bank.name } } }));
    },
    handleOrderBillNoChange(id: string, text: string) {
      enter(({ billNoByType }) => ({ billNoByType: { ...billNoByType, [id]: text } }));
    },

    handleShowChange() {
      const type = defaultChangeType(paidTypes);
      const { changeAmount } = latestAmounts();
      // No change record is made when no way of paying suits or nothing is due back.
      if (type && changeAmount > 0) enter(() => ({ changeDetail: changeOf(type, changeAmount) }));
    },
    handleSelectChangeType(type: PaymentOption) {
      // The larger of the two amounts is kept: with 5 due now and a record of -8, the new record
      // is made for 8. The bank, number and date of the old record are not carried over.
      const { changeAmount } = latestAmounts();
      enter(current => ({
        changeDetail: changeOf(type, Math.max(changeAmount, Math.abs(current.changeDetail?.amount ?? 0))),
      }));
    },
    handleSelectChangeBank: (bank: BankOption) => editChange(change => withAccount(change, bank)),
    handleChangeBankInput: (name: string) => editChange(change => withAccount(change, { id: '', name })),
    handleChangeBillNo: (billNo: string) => editChange(change => ({ ...change, billNo })),
    handleDeleteChange: () => enter(() => ({ changeDetail: undefined })),

    // The keyboard is put away before the picker opens.
    openOrderBillDatePicker(typeId: string) {
      Keyboard.dismiss();
      setDateTarget({ typeId });
    },
    openChangeBillDatePicker() {
      Keyboard.dismiss();
      setDateTarget('change');
    },
    // The target tells where the date goes, the change or one way of paying, and is cleared last
    // because both branches depend on it.
    handleConfirmPaymentDate(billDate: string) {
      if (dateTarget === 'change') editChange(change => ({ ...change, billDate }));
      else if (dateTarget) {
        enter(({ billDateByType }) => ({
          billDateByType: { ...billDateByType, [dateTarget.typeId]: billDate },
        }));
      }
      setDateTarget(undefined);
    },
    handleCloseDatePicker: () => setDateTarget(undefined),
  };
}
