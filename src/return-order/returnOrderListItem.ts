/*
 * Turns one record of the server into an item of the list, with its product lines. Texts are kept
 * for display, and numbers are parsed only to decide the flags for tax and refunds. The parser is
 * shared with the totals, so both read grouped amounts alike.
 */
import { named, recordOf } from '#/data/serverValues';
import { firstTextValue } from '#/order/lines/orderTexts';
import { htmlToDisplayText } from '#/utils/htmlText';
import { textOf, trimmedText } from '#/utils/textOf';

/** A return order of the list. Its amounts and quantities stay as the server wrote them. */
export interface ReturnOrderListItem {
  id: string;
  customerName: string;
  orderNo: string;
  remark: string;
  /**
   * A missing or unreadable tax counts as none.
   */
  hasTax: boolean;
  hasRelatedSalesOrder: boolean;
  totalAmount: string;
  refundedAmount: string;
  /**
   * Tells only that the two amounts differ, so a refund above the total sets it too.
   */
  hasOutstandingBalance: boolean;
  /** Something has been refunded, but not all. */
  hasPartialRefund: boolean;
  /** The list stands under headings of this text. */
  returnDate: string;
  totalQuantity: string;
  currencySymbol: string;
  /**
   * Empty when the answer carries no lines.
   */
  products: ReturnOrderListProduct[];
  sysId: string;
  /** What the order adds to the totals of the whole list. */
  summary: { currencyId: string; discount: string; tax: string };
}

interface ReturnOrderListProduct {
  /**
   * Falls back to the line's position when the server names nothing to identify it.
   */
  key: string;
  productNo: string;
  quantity: string;
  price: string;
  amount: string;
}

/** The server names one value differently, depending on its age. */
export function mapReturnOrderListItem(value: unknown): ReturnOrderListItem {
  const record = recordOf(value);
  // Earlier names take precedence, so the order of the arguments below matters.
  const first = (...names: string[]) => firstTextValue(...named(record, ...names));
  const totalAmount = first('dml_total_money', 'edml_total_money', 'dml_discount_money', 'dml_money');
  const refundedAmount = first('dml_have_paid', 'edml_have_paid', 'have_paid');
  // Worked out before the item is built because two of its flags need it. With "40" of "100" both
  // are set; with "0" of "100" only the outstanding balance is.
  const hasOutstandingBalance = isOutstandingBalance(refundedAmount, totalAmount);
  return {
    id: first('order_id', 'return_sale_order_id', 'id'),
    customerName: first('client_name', 'customer_name'),
    orderNo: first('return_sale_order_no', 'order_no'),
    remark: htmlToDisplayText(textOf(record.comments)),
    hasTax: (parseMoneyText(first('tax_money')) ?? 0) !== 0,
    hasRelatedSalesOrder: trimmedText(record.relation_sale_order) === '1',
    totalAmount,
    refundedAmount,
    hasOutstandingBalance,
    hasPartialRefund: hasOutstandingBalance && parseMoneyText(refundedAmount) !== 0,
    returnDate: first(
      'fmd_return_order_date_format',
      'return_order_date_format',
      'fmd_return_order_date',
      'return_order_date',
      'order_date',
    ),
    totalQuantity: first('dml_sum_quantity', 'edml_sum_quantity', 'sum_quantity'),
    currencySymbol: first('currency_symbol'),
    products: Array.isArray(record.detail) ? record.detail.map(mapProduct) : [],
    sysId: first('sys_id'),
    summary: {
      currencyId: first('currency_id'),
      discount: first('dml_discount_money', 'edml_discount_money'),
      tax: first('dml_tax_money', 'edml_tax_money', 'tax_money'),
    },
  };
}

function mapProduct(value: unknown, position: number): ReturnOrderListProduct {
  const line = recordOf(value);
  const first = (...names: string[]) => firstTextValue(...named(line, ...names));
  return {
    key: first('id', 'detail_id', 'product_id', 'product_no') || String(position),
    productNo: first('product_no', 'product_name'),
    quantity: first('dml_quantity', 'edml_quantity', 'quantity'),
    price: first('dml_price', 'edml_price', 'price'),
    amount: first('dml_discount_money', 'edml_discount_money', 'dml_money', 'edml_money', 'money'),
  };
}

/** An order that doesn't say what was refunded owes nothing. */
export function isOutstandingBalance(refunded: string, amount: string): boolean {
  // Compares numbers, not texts, so "1,000.00" equals "1000".
  const [paid, whole] = [parseMoneyText(refunded), parseMoneyText(amount)];
  return paid !== undefined && whole !== undefined && paid !== whole;
}

/**
 * Matches "1,000.50" but neither "1,00" nor "1000,000". Those keep their commas, and `Number` then
 * rejects them.
 */
const groupedNumber = /^-?\d{1,3}(?:,\d{3})+(?:\.\d+)?$/;

/** Commas count only between thousands. */
export function parseMoneyText(text: string): number | undefined {
  const written = text.trim();
  // `Number('')` would be 0, and an order that says nothing of refunds would seem to owe its whole
  // amount.
  if (written === '') return undefined;
  const number = Number(groupedNumber.test(written) ? written.replace(/,/g, '') : written);
  // Turns NaN and infinite values into undefined, so callers have one case to check.
  return Number.isFinite(number) ? number : undefined;
}
