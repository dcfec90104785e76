/*
 * Turns the draft of a sales order into the fields that the server takes, and works out what its
 * goods cost for the check of the least purchase. Both start from `submittedLines`, so the amount
 * that is checked belongs to the lines that are sent. Whether the draft has an id decides between
 * insert and update, and that choice also steers the tax, the order's number and the id field.
 * Groups of fields that depend on a condition are spread into the body by small helpers.
 */
import type Decimal from 'decimal.js';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import { distinctTexts } from '#/order/lines/orderTexts';
import { numberValue, whenSet } from '#/order/lines/orderValueHelpers';
import {
  resolveSaleProductConfigFromAccessor,
  saleProductQuantityMultiplier,
} from '#/order/lines/productConfig';
import type { OrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import type { ShippingAddress } from '#/order/lines/shippingAddress';
import { shouldSubmitOrderDocumentNumber } from '#/order/workflow/orderDocumentNumber';
import { trimmedText } from '#/utils/textOf';
import { submittedLines } from './submittedLines';

/** A sales order as the server takes it. */
export interface SalesOrderSubmitCommand {
  kind: 'sales-order';
  operation: 'insert' | 'update';
  /** The form's fields; their order is that of the requests. */
  body: Record<string, unknown>;
  transport: 'form';
}

interface SubmitOptions {
  apiToken: string;
  /**
   * Decides together with the operation whether the draft's number is sent or left to the server.
   */
  documentNumberPolicy: OrderDocumentNumberPolicy;
}

/** Fails when there is nothing to sell. */
export function buildSalesOrderSubmitCommand(
  draft: OrderDraft,
  { apiToken, documentNumberPolicy }: SubmitOptions,
): SalesOrderSubmitCommand {
  const { meta, modules } = draft.document;
  const { sales = {} } = modules;
  const id = trimmedText(meta.id);
  const operation = id === '' ? 'insert' : 'update';
  const epc = savedEpcs(draft);
  // Filtered before the rows are numbered, so that a free charge leaves no gap in the numbers.
  const charges = draft.extraCharges.filter(({ amount }) => numberValue(amount) > 0);
  // Change is sent in fields of its own by `submittedChange`; left in here it would go out a
  // second time as a payment.
  const payments = draft.paymentDetails.filter(({ isChange }) => !isChange);
  // A condition that fails spreads `false`, which adds nothing: the key is then missing
  // altogether, which for the server is not the same as an empty value.
  const body = {
    lock_version: trimmedText(meta.lockVersion) || '0',
    return_sale_order_id: trimmedText(sales.returnSaleOrderId) || '0',
    client_id: draft.customerId,
    basic_id: trimmedText(draft.basicId),
    currency_id: trimmedText(draft.currencyId),
    logistics_id: trimmedText(draft.logisticsId) || '0',
    employee_id: trimmedText(draft.salesmanId),
    order_date: draft.saleDate,
    expect_shipping_date: draft.deliveryDate,
    product_quality_id: trimmedText(draft.salesOrderTypeId),
    pr_money: numberValue(draft.discountAmount),
    detail: submittedDetail(draft.items),
    ...(payments.length > 0 && { pay: numbered(payments.map(submittedPayment)) }),
    ...(charges.length > 0 && {
      extra_charge: numbered(
        charges.map(charge => ({
          extra_charge_id: charge.id,
          extra_charge_name: charge.name,
          extra_charge_money: numberValue(charge.amount),
        })),
      ),
    }),
    addition: submittedAddress(draft.shippingAddress),
    comments: draft.remark,
    api_token: apiToken,
    ...submittedTax(draft, operation),
    ...submittedChange(draft.paymentDetails),
    ...(operation === 'update' && { id }),
    ...whenSet({
      relation_id: sales.relationId,
      relation_no: sales.relationNo,
      order_type: sales.sourceOrderType,
      // The server's own spelling.
      tocken: sales.sourceFileToken,
    }),
    ...(shouldSubmitOrderDocumentNumber(documentNumberPolicy, operation) && { sale_order_no: draft.orderNo }),
    ...(epc.length > 0 && { epc }),
  };
  return { kind: 'sales-order', operation, body, transport: 'form' };
}

/** The tags that belong to the order once it is saved. An order that has a list of its own doesn't ask its lines. */
export function savedEpcs({ rfidCurrentEpcs, items }: OrderDraft): string[] {
  // Only a missing list falls back to the lines. An empty one means that the order has no tags
  // left, and must not bring back those that its lines still name.
  return distinctTexts(rfidCurrentEpcs ?? items.flatMap(({ epcTags }) => epcTags ?? []));
}

/** What the goods cost as the server works it out, to be held against the least that a customer has to buy. */
export function salesOrderProductAmountForMinimum(
  items: readonly OrderItem[],
  decimalPlaces: number,
): Decimal {
  // The discount is a factor here: 10 percent off arrives as 0.9, so two pieces at 10 give 18.
  // Returned goods have a negative quantity and lower the sum. Rounding comes once, at the end:
  // three lines of 0.335 make 1.005 and so 1.01, while rounding each of them first would give
  // 1.02.
  return submittedLines(items)
    .reduce(
      (sum, { quantity, capability, price, discount }) =>
        sum.plus(
          new ExactDecimal(quantity)
            .times(saleProductQuantityMultiplier(capability))
            .times(price)
            .times(discount),
        ),
      new ExactDecimal(0),
    )
    .toDecimalPlaces(decimalPlaces, ExactDecimal.ROUND_HALF_UP);
}

function submittedDetail(items: readonly OrderItem[]): Record<string, object> {
  const lines = submittedLines(items);
  // Looks at the lines to be sent and not at the draft's, as a line without a product doesn't get
  // this far.
  if (lines.length === 0) throw new Error(t('Please add product first'));
  const { colorEnabled, sizeEnabled } = resolveSaleProductConfigFromAccessor();
  // Has to come after the lines are joined. Two colours of one product stay two rows this way,
  // even where the company shows no colours.
  for (const line of lines) {
    if (!colorEnabled) delete line.color_id;
    if (!sizeEnabled) delete line.size_id;
  }
  return numbered(lines);
}

/** From "1", as the server counts its rows. */
function numbered<Row extends object>(rows: readonly Row[]): Record<string, Row> {
  return Object.fromEntries(rows.map((row, at) => [String(at + 1), row]));
}

/**
 * Bank, bill number and bill date go along only where they are set; type and money are sent with
 * each payment.
 */
function submittedPayment({ paidTypeId, amount, bankId, billNo, billDate }: PaymentDetail): object {
  return {
    paid_type: paidTypeId,
    money: numberValue(amount),
    ...whenSet({ bank_id: bankId, bill_no: billNo, bill_date: billDate }),
  };
}

function submittedAddress(address: ShippingAddress): object {
  return {
    contact: address.receiverName,
    street1: address.street1,
    street2: address.street2,
    city: address.cityName,
    provinces: address.provinceName,
    country_id: address.countryId ?? '',
    post_code: address.postalCode,
    phone: address.phone,
    mobile: address.mobile,
    email: address.email,
    default_courier: address.defaultCourier,
    client_number: address.clientNumber,
  };
}

/**
 * A new order without tax sends no tax field at all. With tax switched on the fields go out even
 * if the amount is 0.
 */
function submittedTax(draft: OrderDraft, operation: SalesOrderSubmitCommand['operation']): object {
  // An update without these would leave the order's tax as it was.
  if (!draft.taxEnabled)
    return operation === 'update' ? { iva: '0', tax_money: 0, tax_arrears_money: 0 } : {};
  const iva = trimmedText(draft.taxRate);
  const tax = numberValue(draft.taxAmount);
  // At an amount of 0 the payment is ignored, since the draft may still hold one from before.
  // Change among the tax payments is passed over.
  const payment = tax === 0 ? undefined : draft.taxPaymentDetails.find(({ isChange }) => !isChange);
  // The type is that of the payment, then the draft's own, then "1". A tax of 5 paid with type 3
  // sends "3"; a tax of 0 sends "1" with nothing paid and nothing owed, whatever the draft says. A
  // blank rate leaves `iva` out.
  return {
    ...(iva !== '' && { iva }),
    tax_money: tax,
    tax_arrears_money: numberValue(draft.taxableAmount),
    tax_paid_money: tax === 0 ? 0 : numberValue(draft.taxPaidAmount),
    tax_owed_money: tax === 0 ? 0 : numberValue(draft.taxOwedAmount),
    tax_type: (tax !== 0 && (trimmedText(payment?.paidTypeId) || trimmedText(draft.taxType))) || '1',
    ...whenSet({
      tax_transfer_bank_id: payment?.bankId,
      tax_bill_bill_no: payment?.billNo,
      tax_bill_bill_date: payment?.billDate,
    }),
  };
}

function submittedChange(payments: readonly PaymentDetail[]): object {
  // Only the first change with an amount counts; one of 0 is treated as none.
  const change = payments.find(({ isChange, amount }) => isChange && numberValue(amount) !== 0);
  if (!change) return {};
  // The draft keeps change as a negative payment, while the server is told the bare amount: -20
  // goes out as 20.
  return {
    change_money: Math.abs(numberValue(change.amount)),
    change_paid_type: change.paidTypeId,
    ...whenSet({
      change_bill_bill_no: change.billNo,
      change_bill_bill_date: change.billDate,
      change_transfer_bank_id: change.bankId,
      change_paid_type_name: change.paidTypeName,
      change_transfer_bank_name: change.accountName,
    }),
  };
}
