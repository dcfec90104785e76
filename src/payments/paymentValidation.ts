/*
 * Checks what the user has entered for the ways of paying and for the change, and turns it into
 * payment records only when nothing is missing. Both validators stop at the first failure and
 * return it as a value, with the key of the input to mark, so callers branch on `ok`. The label
 * helpers take an option's own wording first, and the message helpers wrap that label, so a
 * message names the field as its option does.
 */
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { numberValue } from './moneyTexts';
import { type BankOption, type PaymentOption, paymentFromForm } from './paymentRecords';

/** Tells by its key which input shows the message. */
export interface PaymentFailure {
  ok: false;
  fieldKey: string;
  message: string;
}

export type PaymentValidationResult<Value> = { ok: true; value: Value } | PaymentFailure;

export const paymentValidationField = {
  changeType: 'change-type',
  changeBank: 'change-bank',
  changeBillNo: 'change-bill-no',
  changeBillDate: 'change-bill-date',
  // The id is part of the key, so two ways of paying keep their messages apart: id `7` gives
  // `order-amount-7`.
  orderAmount: (id: string) => `order-amount-${id}`,
  orderBank: (id: string) => `order-bank-${id}`,
  orderBillNo: (id: string) => `order-bill-no-${id}`,
  orderBillDate: (id: string) => `order-bill-date-${id}`,
  orderMethods: 'order-methods',
};

/** What the user has entered for each way of paying, by its id. */
export interface PaymentForms {
  amountByType: Readonly<Record<string, string>>;
  bankByType: Readonly<Record<string, BankOption | undefined>>;
  billNoByType: Readonly<Record<string, string>>;
  billDateByType: Readonly<Record<string, string>>;
}

/**
 * `||` rather than `??`: an empty name falls back to the general label too.
 */
export function paymentBillNoLabel({ serialNumberName }: PaymentOption): string {
  return serialNumberName || t('bill_no');
}

export function paymentBillDateLabel({ arrivalDateName }: PaymentOption): string {
  return arrivalDateName || t('due_date');
}

export function paymentRequiredMessage(label: string): string {
  return `${label}：${t('Can not be empty')}`;
}

export function paymentNotFoundMessage(label: string): string {
  return `${label}：${t('not_exist')}`;
}

/** The first thing that is wrong with the entered payments, else the payments. */
export function validatePaymentMethodForms(
  options: readonly PaymentOption[],
  forms: PaymentForms,
  requireAmount: boolean,
): PaymentValidationResult<PaymentDetail[]> {
  const payments: PaymentDetail[] = [];
  for (const option of options) {
    const { id } = option;
    const amount = numberValue(forms.amountByType[id]);
    // A way of paying whose amount reads as zero counts as unused: its bank, number and date go
    // unchecked and it yields no record. Negative amounts go on.
    if (amount === 0) continue;
    const bank = forms.bankByType[id];
    const billNo = forms.billNoByType[id] ?? '';
    const billDate = forms.billDateByType[id] ?? '';
    // The id decides, not the name: a bank typed by hand has a name but still fails here.
    if (option.multipleAccounts && !bank?.id) {
      return failure(paymentValidationField.orderBank(id), missingAccount(t('Account2'), bank?.name));
    }
    if (asksForBillNo(option) && billNo === '') {
      const message = paymentRequiredMessage(paymentBillNoLabel(option));
      return failure(paymentValidationField.orderBillNo(id), message);
    }
    if (option.arrivalDate && billDate === '') {
      const message = paymentRequiredMessage(paymentBillDateLabel(option));
      return failure(paymentValidationField.orderBillDate(id), message);
    }
    payments.push(paymentFromForm(option, amount, bank, billNo, billDate));
  }
  // Without `requireAmount` an empty list is a valid result; with it, the failure belongs to the
  // whole group rather than to one input.
  if (payments.length > 0 || !requireAmount) return { ok: true, value: payments };
  return failure(paymentValidationField.orderMethods, paymentRequiredMessage(t('Sum')));
}

/** The change to hand back, made anew from its way of paying; nothing where none is due. */
export function validateChangePaymentForm(
  change: PaymentDetail | undefined,
  amount: number,
  type: PaymentOption | undefined,
): PaymentValidationResult<PaymentDetail | undefined> {
  // Comes before the check of the type, so an order without change never complains of a missing
  // way of paying.
  if (!change || amount <= 0) return { ok: true, value: undefined };
  const { changeType, changeBank, changeBillNo, changeBillDate } = paymentValidationField;
  const label = (name: string) => `${t('change')}${name}`;
  const { bankId, accountName = '', billNo = '', billDate = '' } = change;
  if (!type) return failure(changeType, paymentRequiredMessage(label(t('Payment way'))));
  if (type.multipleAccounts && !bankId) {
    return failure(changeBank, missingAccount(label(t('Account2')), accountName));
  }
  if (asksForBillNo(type) && billNo === '') {
    return failure(changeBillNo, paymentRequiredMessage(label(paymentBillNoLabel(type))));
  }
  if (type.arrivalDate && billDate === '') {
    return failure(changeBillDate, paymentRequiredMessage(label(paymentBillDateLabel(type))));
  }
  // The record is built afresh from the current `amount`; the amount stored in `change` is not
  // read.
  const bank = bankId ? { id: bankId, name: accountName } : undefined;
  return { ok: true, value: paymentFromForm(type, amount, bank, billNo, billDate, true) };
}

function asksForBillNo({ serialNumber, serialNumberRequired }: PaymentOption): boolean {
  // Both flags must be set: a number that may be entered but is not required can stay empty.
  return serialNumber && serialNumberRequired;
}

/** A name without an id was typed, not chosen. */
function missingAccount(label: string, name = ''): string {
  // Blank text gives the "empty" message, while a name such as `Main` without an id gives "does
  // not exist".
  return name.trim() === '' ? paymentRequiredMessage(label) : paymentNotFoundMessage(label);
}

export function failure(fieldKey: string, message: string): PaymentFailure {
  return { ok: false, fieldKey, message };
}
