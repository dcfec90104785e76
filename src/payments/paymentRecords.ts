/*
 * Turns database rows into ways of paying and accounts, and a filled-in form into the payment
 * record that an order stores. Flags are booleans in a `PaymentOption` but '1' or '0' in a
 * `PaymentDetail`. Change lies in the same list as the other payments, marked by `isChange`, and
 * the helpers here pick the two apart.
 */
import type { PaymentDetail } from '#/order/draft/orderPayments';
import { trimmedText } from '#/utils/textOf';

/** A way of paying, with what it asks for. */
export interface PaymentOption {
  id: string;
  name: string;
  multipleAccounts: boolean;
  serialNumber: boolean;
  serialNumberName: string;
  serialNumberRequired: boolean;
  arrivalDate: boolean;
  arrivalDateName: string;
  arrivalDateRequired: boolean;
}

/** Without an id while its name is only typed. */
export interface BankOption {
  id: string;
  name: string;
}

type Row = Record<string, unknown>;

/** Nothing for a row without an id or a name. */
export function paymentOptionFromRow(row: Row): PaymentOption | undefined {
  const id = trimmedText(row.id);
  // The first name that is not blank wins. A row with neither is dropped below, so no nameless
  // entry gets into a list of choices.
  const name = trimmedText(row.title) || trimmedText(row.paid_type_name);
  if (id === '' || name === '') return undefined;
  const isOn = (value: unknown) => trimmedText(value) === '1';
  return {
    id,
    name,
    multipleAccounts: isOn(row.multiple_account ?? row.multiple_accounts),
    serialNumber: isOn(row.serial_number),
    serialNumberName: trimmedText(row.serial_number_lang),
    serialNumberRequired: isOn(row.serial_number_require),
    arrivalDate: isOn(row.arrival_date),
    arrivalDateName: trimmedText(row.arrival_date_lang),
    arrivalDateRequired: isOn(row.arrival_date_require),
  };
}

export function bankOptionFromRow(row: Row): BankOption | undefined {
  const id = trimmedText(row.id);
  const name = trimmedText(row.title) || trimmedText(row.account_name);
  return id === '' || name === '' ? undefined : { id, name };
}

export function paymentFromForm(
  option: PaymentOption,
  amount: number,
  bank: BankOption | undefined,
  billNo: string,
  billDate: string,
  isChange = false,
): PaymentDetail {
  const flag = (isOn: boolean) => (isOn ? '1' : '0');
  // Change is stored below zero whichever sign comes in: 5 and -5 both give -5. Without a bank the
  // spread adds nothing, so the account keys are absent. The empty `showTitle` is only a start, as
  // `withShowTitle` replaces it.
  return withShowTitle({
    paidTypeId: option.id,
    paidTypeName: option.name,
    amount: isChange ? -Math.abs(amount) : amount,
    ...(bank && { bankId: bank.id, accountName: bank.name }),
    billNo,
    billNoName: option.serialNumberName,
    billDate,
    billDateName: option.arrivalDateName,
    multipleAccounts: flag(option.multipleAccounts),
    serialNumber: flag(option.serialNumber),
    arrivalDate: flag(option.arrivalDate),
    showTitle: '',
    isChange,
    // The server tells change by this text, in every language.
    ...(isChange && { remark: '找零' }),
  });
}

export function withShowTitle(payment: PaymentDetail): PaymentDetail {
  return { ...payment, showTitle: paymentShowTitle(payment) };
}

/** The date stands on a second line. */
export function paymentShowTitle(payment: PaymentDetail): string {
  const { accountName, billNo, billDate, billDateName } = payment;
  // Each part needs both a value and its flag. 'Card' with account 'Main' and number '77' gives
  // 'Card-Main-77' with both flags on, but 'Card-77' if `multipleAccounts` is '0'.
  let title = payment.paidTypeName;
  if (accountName && payment.multipleAccounts === '1') title += `-${accountName}`;
  if (billNo && payment.serialNumber === '1') title += `-${billNo}`;
  if (billDate && payment.arrivalDate === '1') title += `\n${billDateName ?? ''}:${billDate}`;
  return title;
}

export function regularPayments(payments: readonly PaymentDetail[] | undefined): PaymentDetail[] {
  return (payments ?? []).filter(({ isChange }) => !isChange);
}

export function changePayment(payments: readonly PaymentDetail[] | undefined): PaymentDetail | undefined {
  return payments?.find(({ isChange }) => isChange);
}

/** Change is mostly handed back in cash. */
export function defaultChangeType(options: readonly PaymentOption[]): PaymentOption | undefined {
  // The exact Chinese name for cash is tried first, then 'cash' in any case, then the first way on
  // offer. An empty list gives undefined.
  return (
    options.find(({ name }) => name === '现金') ??
    options.find(({ name }) => name.toLowerCase() === 'cash') ??
    options[0]
  );
}

/** Two payments may be equal but for their place. */
export function paymentRecordKey(payment: PaymentDetail, index: number): string {
  // The index keeps equal payments apart, but it also means that removing a record changes the
  // keys of those after it.
  const { paidTypeId, bankId, billNo, billDate, amount } = payment;
  return [paidTypeId, bankId, billNo, billDate, amount, index].map(trimmedText).join('-');
}
