/*
 * Makes the empty draft of a new order and recalculates its totals after a change. A draft takes
 * its currency and dates from the caller's options first and from the configuration and clock
 * otherwise. Later edits go through buildBasicOrderAmountPatch, which returns a patch and leaves
 * the draft itself alone. The text helpers for amount fields use the same number of decimals as
 * the totals, so what a field shows and what is counted agree.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { type ConfigReader, firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import { currencySymbolForIdOrNo, resolveSalesOrderDefaultCurrency } from '#/order/lines/currencies';
import { format, moneyUnits, parse, sanitizeInput } from '#/order/lines/decimalUnits';
import { roundOrderAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import {
  type OrderAmountPatch,
  orderProductAmount,
  salesOrderMoneyDecimalPlaces,
} from '#/order/lines/orderTotals';
import type { OrderType } from '#/order/lines/saleInfo';
import { DateFormat, DateFormatter } from '#/utils/DateFormatter';
import { twoDigits } from '#/utils/twoDigits';
import { createOrderDocumentDescriptor } from './orderDocument';

/** New drafts and totals for order types without money rules of their own. */

interface BasicOrderOptions {
  documentKind?: OrderType;
  /** Comes with its symbol. */
  currencyId?: string;
  currencySymbol?: string;
  saleDate?: string;
  deliveryDate?: string;
}

export const basicOrderMoneyDecimalPlaces = salesOrderMoneyDecimalPlaces;

/** Now, as the installation writes it. */
export function currentBasicOrderDates(): { saleDate: string; deliveryDate: string } {
  // The spelling has to be exactly 'eur'; another value, or none at all, leads to the ISO form.
  const isDayFirst =
    firstConfigText(readFixedConfig, [
      'login_user.digital_format',
      'config.login_user.digital_format',
      'config.digital_format',
      'digital_format',
    ]) === 'eur';
  // Read once for both dates, so that they can't fall on different sides of midnight.
  const now = new Date();
  const deliveryDate = DateFormatter.format(now, isDayFirst ? DateFormat.EUROPEAN_SLASH : DateFormat.ISO);
  const time = [now.getHours(), now.getMinutes(), now.getSeconds()].map(twoDigits).join(':');
  return { saleDate: `${deliveryDate} ${time}`, deliveryDate };
}

export function createBasicOrderDraft(
  options: BasicOrderOptions = {},
  read: ConfigReader = readFixedConfig,
): OrderDraft {
  const defaultCurrency = resolveSalesOrderDefaultCurrency(read);
  // Serves as the currency's name as well: with the configured currency '2', both currencyId and
  // currencyName are '2'.
  const currencyId = firstTextValue(options.currencyId, defaultCurrency.id);
  const dates = currentBasicOrderDates();
  // The totals start at 0 and aren't calculated here. A saleDate or deliveryDate of '' is kept,
  // since ?? replaces just null and undefined.
  return {
    document: createOrderDocumentDescriptor(options.documentKind ?? 'sales-order'),
    customerId: '',
    customerName: '',
    customerTypeId: '',
    customerTypeName: '',
    customerProfile: null,
    currencyId,
    currencyName: currencyId,
    currencySymbol: firstTextValue(
      options.currencySymbol,
      defaultCurrency.symbol,
      currencySymbolForIdOrNo(currencyId),
    ),
    basicId: '',
    basicName: '',
    logisticsId: '',
    logisticsName: '',
    orderNo: '',
    salesmanId: '',
    salesmanName: '',
    saleDate: options.saleDate ?? dates.saleDate,
    deliveryDate: options.deliveryDate ?? dates.deliveryDate,
    salesOrderTypeId: '',
    salesOrderTypeName: '',
    createdAt: '',
    createdByName: '',
    totalQuantityText: '0',
    productAmount: 0,
    extraFeeAmount: 0,
    taxEnabled: false,
    taxableAmount: 0,
    taxRate: '',
    taxAmount: 0,
    taxPaidAmount: 0,
    taxOwedAmount: 0,
    taxType: '1',
    taxPaymentDetails: [],
    actualPayableAmount: 0,
    discountAmount: 0,
    receivedAmount: 0,
    unreceivedAmount: 0,
    extraCharges: [],
    paymentDetails: [],
    shippingAddress: {
      receiverName: '',
      street1: '',
      street2: '',
      cityName: '',
      provinceName: '',
      countryName: '',
      postalCode: '',
      phone: '',
      mobile: '',
      email: '',
      defaultCourier: '',
      clientNumber: '',
    },
    items: [],
    remark: '',
    attachments: [],
  };
}

/** The patch with the totals that follow from it. Nothing payable or owed lies below 0. */
export function buildBasicOrderAmountPatch<Draft extends OrderAmountPatch>(
  draft: Draft,
  patch: Partial<Draft>,
): Partial<Draft> {
  const places = basicOrderMoneyDecimalPlaces();
  // units cuts what lies beyond the decimals instead of rounding it: with 2 decimals, a fee of
  // 1.239 becomes 1.23 once it is turned back by money.
  const { units, money } = moneyUnits(places);

  // Lines in the patch or the draft decide this sum, even over a productAmount in the patch;
  // without lines in either, the draft's own amount stays.
  const products = orderProductAmount(draft, patch);
  const extraFeeAmount = money(units(patch.extraFeeAmount ?? draft.extraFeeAmount));
  const discountAmount = money(units(patch.discountAmount ?? draft.discountAmount));
  // The patch's list replaces that of the draft as a whole, so a caller has to pass the full list
  // and not just the new payment.
  const payments = patch.paymentDetails ?? draft.paymentDetails ?? [];
  // Each payment is cut before it is added, so 10 and 2.999 make 12.99. Change is stored as a
  // negative amount and lowers the sum: 20 and -5 make 15.
  const received = payments.reduce((sum, payment) => sum + units(payment.amount), 0);
  const net = sumOrderAmounts([products, extraFeeAmount, -discountAmount], places);
  // A discount of 50 on products of 10 gives -40, which becomes 0.
  const payable = Math.max(0, units(net));
  // The calculated fields come after the patch and so win over the same fields in it. The product
  // sum is rounded before units can cut it: 15.005 becomes 15.01, not 15.00. Receiving 15 for an
  // order of 10 leaves 0 open, not -5.
  return {
    ...patch,
    productAmount: money(units(roundOrderAmount(products, places))),
    extraFeeAmount,
    discountAmount,
    actualPayableAmount: money(payable),
    receivedAmount: money(received),
    unreceivedAmount: money(Math.max(0, payable - received)),
  };
}

/** What an amount's field shows while the user types. */
export function basicOrderAmountInputText(text: string): string {
  // A comma is taken as the decimal point: '12,7' becomes '12.7', or '12' where money has no
  // decimals.
  return sanitizeInput(text, basicOrderMoneyDecimalPlaces());
}

export function basicOrderAmountNumber(text: string): number {
  return parse(text, basicOrderMoneyDecimalPlaces());
}

export function basicOrderFormatAmount(value: number): string {
  // Further decimals are cut here too: 5.1299 shows as '5.12' with 2 decimals.
  return format(value, basicOrderMoneyDecimalPlaces());
}
