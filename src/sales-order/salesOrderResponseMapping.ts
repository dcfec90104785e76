/*
 * Builds order drafts from a server's sales order, for editing, viewing and copying. The edit
 * mapping does the main work: it unwraps the answer, maps the lines, and then derives the amounts
 * from the order and those lines. The other two call it first and build on its draft: the copy
 * puts in returned goods and reckons the tax anew, the view attaches the returns and the summary
 * figures. Whether options are passed matters as much as what they hold, because it decides how a
 * total of 0 is read.
 */
import {
  firstNumber,
  firstPresentNumber,
  firstText,
  named,
  recordOf,
  recordsOf,
  type ServerFields,
  serverNumber,
} from '#/data/serverValues';
import { SALES_ORDER_PICTURE } from '#/order/attachments/orderAttachmentUrl';
import type { OrderAttachment, ServerOrderAttachment } from '#/order/draft/OrderAttachment';
import type { OrderDocumentDescriptor } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderDraft, SalesOrderViewDetail } from '#/order/draft/OrderDraft';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import type { CustomerProfile } from '#/order/lines/customerPatches';
import { moneyUnits } from '#/order/lines/decimalUnits';
import type { OrderItem } from '#/order/lines/OrderItem';
import { roundOrderAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { salesOrderTaxAmountUnits } from '#/order/lines/orderTotals';
import type { CustomerAddressEntry, ShippingAddress } from '#/order/lines/shippingAddress';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { mapDetailItem, mapReturnLines, mapSoldLines } from './salesOrderResponseLines';
import { mapExtraCharges, mapPayments, mapTaxPayments, paymentShowTitle } from './salesOrderResponsePayments';

export { mapDetailItem, paymentShowTitle };

export interface SalesOrderMappingOptions {
  /**
   * Edit puts returned goods among the items, and view adds their total to the product amount.
   * Without a mode neither happens.
   */
  mode?: 'edit' | 'view';
  /** Tax that was paid counts among the order's funds. */
  taxCreatesFund?: boolean;
}

/**
 * The server's sales order as a draft. Without options the totals that are 0 are taken for missing ones; such answers
 * are made for a new order.
 */
export function mapSalesOrderEditResponseToDraft(
  answer: unknown,
  options?: SalesOrderMappingOptions,
): OrderDraft {
  const order = normalizeSaleOrderPayload(answer);
  const soldLines = mapSoldLines(order);
  // Returns stand before the goods sold. The view carries them in a list of its own, and the copy
  // adds them afterwards by its own rule, so both get only the sold lines here.
  const items =
    options?.mode === 'edit' ? [...returnLinesMissingFrom(soldLines, order), ...soldLines] : soldLines;
  const text = (...names: string[]) => firstText(...named(order, ...names));
  const currencyId = text('currency_id', 'currencyId');
  const customerProfile = mapCustomerProfile(order);
  // The draft holds these tags twice, the second time as a copy, so that a change to the current
  // ones leaves the original list as it was.
  const epcs = tagsOf(order.epc);
  // The empty entry among the languages stands for the name without an ending, which is tried
  // first. Pictures without a file come back as null, and flatMap turns these into nothing.
  return {
    document: mapDocument(order),
    customerId: textOf(order.client_id),
    customerName: textOf(order.client_name),
    customerTypeId: customerProfile?.typeId ?? '',
    customerTypeName: customerProfile?.typeName ?? '',
    customerProfile,
    currencyId,
    currencyName: text('currency_no', 'currency_symbol'),
    currencySymbol: text('currency_symbol') || currencySymbolForIdOrNo(currencyId),
    basicId: textOf(order.basic_id),
    basicName: textOf(order.basic_name),
    logisticsId: textOf(order.logistics_id),
    logisticsName: textOf(order.logistics_name),
    orderNo: textOf(order.sale_order_no),
    salesmanId: textOf(order.employee_id),
    salesmanName: textOf(order.employee_name),
    saleDate: text('fmd_order_date', 'order_date'),
    deliveryDate: text('fmd_expect_shipping_date', 'expect_shipping_date'),
    salesOrderTypeId: textOf(order.product_quality_id),
    salesOrderTypeName: text(
      ...['', '_cn', '_en', '_it', '_de', '_es'].map(language => `product_quality_name${language}`),
    ),
    createdAt: text('fmd_create_time', 'create_time'),
    createdByName: text('add_real_name', 'add_user_name'),
    totalQuantityText: firstText(...named(recordOf(order.detail_total), 'dml_quantity', 'edml_quantity')),
    ...mapAmounts(order, items, options),
    shippingAddress: mapShippingAddress(order.addition),
    items,
    remark: text('edit_comments', 'comments'),
    attachments: recordsOf(order.pics).flatMap(row => mapSalesOrderAttachment(row) ?? []),
    rfidDeductionEnabled: false,
    rfidOriginalEpcs: epcs,
    rfidCurrentEpcs: [...epcs],
    rfidAcceptedSoldEpcs: [],
    rfidExceptions: [],
  };
}

/**
 * Maps without options and then changes that draft in place. The returned goods have to come
 * first, because the net amount that may be taxed is worked out from the product amount they
 * alter.
 */
export function mapSalesOrderCopyResponseToDraft(
  answer: unknown,
  {
    showTax,
    taxCreatesFund,
    moneyPrecision,
  }: { showTax: boolean; taxCreatesFund: boolean; moneyPrecision: number },
): OrderDraft {
  const order = normalizeSaleOrderPayload(answer);
  const draft = mapSalesOrderEditResponseToDraft(answer);
  // Returns are added only where the goods stand in a true list and the delivery has none. Even an
  // empty delivery list rules it out, and so does a detail that is a record of keys.
  const isListedApart = !Array.isArray(recordOf(order.delivery).list) && Array.isArray(order.detail);
  const returned = isListedApart ? returnLinesMissingFrom(draft.items, order) : [];
  if (returned.length > 0) {
    // The total of the returns is added as it comes, so it has to be negative to lower the amount:
    // 30 and -10 give 20.
    const { discount_money, edml_discount_money } = recordOf(order.return_detail_total);
    draft.items = [...returned, ...draft.items];
    draft.productAmount = sumOrderAmounts([
      draft.productAmount,
      firstNumber(discount_money, edml_discount_money),
    ]);
  }
  // Tax needs both the caller's wish and a tax on the order that is copied. When it is off the
  // function ends below, and the other tax figures stay as the edit mapping left them.
  draft.taxEnabled = showTax && serverNumber(order.edml_tax_money) !== 0;
  draft.taxType = '1';
  if (!draft.taxEnabled) return draft;

  const { productAmount, extraFeeAmount, discountAmount } = draft;
  // The discount is held as a positive figure, hence the minus.
  const net = sumOrderAmounts([productAmount, extraFeeAmount, -discountAmount]);
  // One function turns an amount into the units the tax is reckoned in and the other turns the
  // result back, so both must come from the same precision.
  const { units, money } = moneyUnits(moneyPrecision);
  // Rounded before the tax is reckoned, so that the tax fits the base that the draft shows.
  draft.taxableAmount = roundOrderAmount(
    taxCreatesFund ? serverNumber(order.real_money) : net,
    moneyPrecision,
  );
  // Stays a text with its comma, and the next step gets that same text: 100 at 7,5 gives 7.5.
  draft.taxRate = textOf(order.iva);
  draft.taxAmount = money(salesOrderTaxAmountUnits(units(draft.taxableAmount), draft.taxRate));
  return draft;
}

export function mapSalesOrderViewResponse(
  answer: unknown,
  taxCreatesFund: boolean,
): { document: OrderDraft & { detailView: SalesOrderViewDetail } } {
  const order = normalizeSaleOrderPayload(answer);
  // The view mode makes the product amount include the returns, although the items hold only what
  // mapSoldLines gave.
  const draft = mapSalesOrderEditResponseToDraft(answer, { mode: 'view', taxCreatesFund });
  const sold = recordOf(order.detail_total);
  const returned = recordOf(order.return_detail_total);
  const cartons = ['fdml_quantity', 'dml_quantity', 'edml_quantity'];
  // The cartons' names come last, so an order without any sum of pieces shows the same quantity as
  // pieces and as boxes.
  const pieces = ['fdml_sum_quantity', 'dml_sum_quantity', 'edml_sum_quantity', ...cartons];
  const fund = recordOf(order.fund);
  const paid = recordOf(fund.advance_have_paid);
  const detailView: SalesOrderViewDetail = {
    returnItems: mapReturnLines(order),
    summary: {
      productCount: firstText(sold.total_product, sold.product_count),
      saleQuantityText: firstText(...named(sold, ...pieces)),
      returnQuantityText: firstText(...named(returned, ...pieces)),
      saleBoxQuantityText: firstText(...named(sold, ...cartons)),
      returnBoxQuantityText: firstText(...named(returned, ...cartons)),
      // A 0 is an answer: the last field may hold the tax, too.
      receivedAmount: firstPresentNumber(paid.money, paid.edml_money, fund.edml_have_receive) ?? 0,
    },
  };
  return { document: { ...draft, detailView } };
}

/** Nothing for a row without a file. */
export function mapSalesOrderAttachment(row: ServerFields): ServerOrderAttachment | null {
  const fileUrl = textOf(row.file_url ?? row.fileUrl);
  if (fileUrl === '') return null;
  // The odd cpation_name is a field name like the others and is read first. Correcting its
  // spelling here would stop that field from being read.
  return {
    kind: 'server',
    galleryId: firstText(row.gallery_id, row.id),
    fileUrl,
    relationId: textOf(row.relation_id),
    relationType: textOf(row.relation_type) || SALES_ORDER_PICTURE,
    targetId: textOf(row.target_id),
    captionName: firstText(row.cpation_name, row.caption_name),
    uploadDate: textOf(row.upload_date),
  } satisfies OrderAttachment;
}

/** The order itself, wherever in the answer it stands. */
export function normalizeSaleOrderPayload(answer: unknown): ServerFields {
  const whole = recordOf(answer);
  const data = recordOf(whole.data);
  // The rs places come before data, because data may be just another wrapping: in { data: { rs:
  // order } } it would otherwise be taken for the order. If none of them is a record, the answer
  // itself is the order.
  const order = [whole.rs, data.rs, whole.data].find(isRecord) ?? whole;
  // The token may stand at any of these levels, while mapDocument looks only in the order. It is
  // put into a copy, so the answer stays unchanged.
  const file_tocken = firstText(whole.file_tocken, data.file_tocken, order.file_tocken);
  return file_tocken === '' ? order : { ...order, file_tocken };
}

/**
 * Deliveries list all goods, and some servers list returns among the goods sold, too. Others count the two apart: a
 * return with the id of goods that were sold keeps its mark, or the cart would take both for one line.
 */
function returnLinesMissingFrom(soldLines: readonly OrderItem[], order: ServerFields): OrderItem[] {
  // A delivery that has rows counts as complete, so no return can be missing from it.
  if (recordsOf(recordOf(order.delivery).list).length > 0) return [];
  // The quantity tells the two apart: above 0 a row is a sale, and at 0 or below it is a return
  // that the server listed among the goods sold.
  const isSold = ({ quantity }: OrderItem) => quantity > 0;
  // Lines without a server id are left out, so an empty id is in neither set and a return without
  // one is kept.
  const ids = (lines: readonly OrderItem[]) => new Set(lines.flatMap(line => line.serverLineId || []));
  const sold = ids(soldLines.filter(isSold));
  const listed = ids(soldLines.filter(line => !isSold(line)));
  // With a sale 9 and a return 9, the return's serverLineId becomes return:9, the same as its id.
  // Had the list held a 9 with quantity -1, the return would be dropped as already there.
  return mapReturnLines(order)
    .filter(({ serverLineId = '' }) => !listed.has(serverLineId))
    .map(line => (sold.has(line.serverLineId ?? '') ? { ...line, serverLineId: line.id } : line));
}

/**
 * Needs the order as normalizeSaleOrderPayload gives it, since only there has the file token been
 * brought in from the outer levels.
 */
function mapDocument(order: ServerFields): OrderDocumentDescriptor {
  return {
    kind: 'sales-order',
    meta: {
      id: firstText(order.sale_order_id, order.id),
      lockVersion: textOf(order.lock_version),
      status: firstText(order.status, order.sale_order_status),
      createdAt: firstText(order.fmd_create_time, order.create_time),
      createdByName: firstText(order.add_real_name, order.add_user_name),
    },
    modules: {
      sales: {
        returnSaleOrderId: textOf(order.return_sale_order_id),
        offsetReturnSaleOrderNo: textOf(order.offset_return_sale_order_no),
        offsetReturnAmount: firstText(order.offset_return_money, order.dml_offset_return_money),
        relationId: textOf(order.relation_id),
        relationNo: textOf(order.relation_no),
        sourceOrderType: textOf(order.order_type),
        sourceFileToken: textOf(order.file_tocken),
        invoiceId: textOf(order.invoice_id),
        markId: textOf(order.mark_id),
      },
    },
    extensions: {},
  };
}

/**
 * Figures from the server go first, and sums worked out here stand last as a fallback. As
 * firstNumber passes over 0, a server's 0 gives way to such a sum. The discount and the unreceived
 * amount have no sum to fall back on.
 */
function mapAmounts(order: ServerFields, items: readonly OrderItem[], options?: SalesOrderMappingOptions) {
  const extraCharges = mapExtraCharges(order);
  const paymentDetails = mapPayments(order);
  const tax = mapTax(order, options);
  const total = recordOf(order.detail_total);
  const fund = recordOf(order.fund);
  const funds = recordOf(fund.sale_order_funds);

  const productAmount = productAmountOf(order, items, options);
  const extraFeeAmount = firstNumber(
    ...[total, order].flatMap(place => named(place, 'edml_extra_excharge', 'dml_extra_excharge')),
    sumOrderAmounts(extraCharges.map(({ amount }) => amount)),
  );
  const discountAmount = firstNumber(order.edml_pr_money, order.dml_pr_money, order.pr_money);
  // Change is a negative payment and is kept out of the fallback for the received amount: 50 paid
  // with 20 handed back counts as 50.
  const payments = paymentDetails.filter(({ isChange }) => !isChange);
  // The payable amount falls back on goods plus charges less discount plus tax: 100, 10, 5 and 7.5
  // give 112.5.
  return {
    extraCharges,
    paymentDetails,
    ...tax,
    productAmount,
    extraFeeAmount,
    discountAmount,
    actualPayableAmount: firstNumber(
      order.edml_total_money,
      order.dml_total_money,
      sumOrderAmounts([productAmount, extraFeeAmount, -discountAmount, tax.taxAmount]),
    ),
    receivedAmount: firstNumber(
      fund.edml_have_receive,
      recordOf(fund.advance_have_paid).money,
      funds.edml_have_paid,
      sumOrderAmounts(payments.map(({ amount }) => amount)),
    ),
    unreceivedAmount: firstNumber(
      order.edml_need_paid,
      funds.edml_need_paid,
      order.dml_need_paid,
      funds.dml_need_paid,
    ),
  };
}

function productAmountOf(
  order: ServerFields,
  items: readonly OrderItem[],
  options?: SalesOrderMappingOptions,
): number {
  const { edml_discount_money, dml_discount_money } = recordOf(order.detail_total);
  const lineSum = sumOrderAmounts(items.map(({ amount }) => amount));
  // Without options this stays undefined even if a total is there. The search at the end then
  // decides, and it takes a 0 for a missing figure.
  const sold = options && firstPresentNumber(edml_discount_money, dml_discount_money);
  // A present 0 counts here too. The figure is added with its own sign, to the server's total for
  // the goods or, without one, to the sum of the lines: 30 and -10 give 20.
  const returned =
    options?.mode === 'view'
      ? firstPresentNumber(
          ...named(
            recordOf(order.return_detail_total),
            'edml_discount_money',
            'discount_money',
            'dml_discount_money',
          ),
        )
      : undefined;
  if (returned !== undefined) return sumOrderAmounts([sold ?? lineSum, returned]);
  if (sold !== undefined) return sold;
  return firstNumber(
    edml_discount_money,
    dml_discount_money,
    ...named(order, 'edml_orderTotalmoney', 'dml_orderTotalmoney', 'edml_total_money', 'dml_total_money'),
    lineSum,
  );
}

function mapTax(order: ServerFields, options?: SalesOrderMappingOptions) {
  const tax = recordOf(recordOf(order.fund).tax);
  // The fund's tax record is asked before the order, and a 0 in one lets the next answer.
  const either = (...names: string[]) => firstNumber(...named(tax, ...names), ...named(order, ...names));
  const taxNames = ['edml_tax_money', 'dml_tax_money'];
  const baseNames = ['tax_arrears_money', 'edml_tax_arrears_money'];

  // With options the order's own figure goes first and holds even if it is 0. Only when it is
  // missing does the tax record get its turn.
  const taxAmount = (options && firstPresentNumber(...named(order, ...taxNames))) ?? either(...taxNames);
  // Leaving taxCreatesFund out is a third state. False puts the order's own base first, true lets
  // real_money replace the base once the tax is on, and undefined does neither.
  const isOutsideFunds = options?.taxCreatesFund === false;
  const taxBase =
    (isOutsideFunds ? firstPresentNumber(...named(order, ...baseNames)) : undefined) ?? either(...baseNames);
  const taxRate = firstText(order.iva, tax.iva);
  const taxPaidAmount = either('edml_tax_paid_money', 'dml_tax_paid_money');
  const taxOwedAmount = either('edml_tax_owed_money', 'dml_tax_owed_money');
  const taxType = firstText(tax.tax_type, order.tax_type, '1');
  // One figure other than 0 is enough, and so is a rate alone. An empty rate becomes 0. A rate
  // such as 7,5 becomes NaN, which also differs from 0 and so turns the tax on.
  const taxEnabled =
    [taxAmount, taxBase, taxPaidAmount, taxOwedAmount].some(amount => amount !== 0) || Number(taxRate) !== 0;
  const taxedMoney =
    taxEnabled && options?.taxCreatesFund === true ? firstPresentNumber(order.real_money) : undefined;
  return {
    taxEnabled,
    taxableAmount: taxedMoney ?? taxBase,
    taxRate,
    taxAmount,
    taxPaidAmount,
    taxOwedAmount,
    taxType,
    taxPaymentDetails: mapTaxPayments(tax, taxType, taxPaidAmount),
  };
}

/** Each field of an address with the names that servers have for it. */
const addressFields = {
  contact: ['contact'],
  street1: ['street1', 'address_street1', 'treet1'],
  street2: ['street2', 'address_street2'],
  city: ['city', 'address_city'],
  provinces: ['provinces', 'address_provinces'],
  country_id: ['country_name'],
  post_code: ['post_code'],
  phone: ['phone'],
  mobile: ['mobile'],
  email: ['email'],
  default_courier: ['default_courier'],
  client_number: ['client_number'],
};

function mapCustomerProfile(order: ServerFields): CustomerProfile | null {
  const [id, name] = [textOf(order.client_id), textOf(order.client_name)];
  // An order that names no customer has no profile, and the draft then gets empty type fields.
  if (id === '' && name === '') return null;
  const addition = recordOf(order.addition);
  const countryId = textOf(addition.country_id);
  // The entry country_id shows the country's name and holds the id as its value. The other entries
  // have an empty value and only their text.
  const address = Object.entries(addressFields).map(
    ([key, names]): CustomerAddressEntry => ({
      key,
      show: firstText(...named(addition, ...names)),
      value: key === 'country_id' ? countryId : '',
    }),
  );
  return {
    id,
    name,
    typeId: firstText(order.client_type, order.client_type_id, order.detail_type),
    typeName: firstText(order.client_type_name, order.client_type_show_name),
    currencyId: firstText(order.client_currency_id, order.currency_id),
    employeeId: textOf(order.employee_id),
    employeeName: textOf(order.employee_name),
    discount: textOf(order.client_discount),
    iva: firstText(order.iva, order.client_default_iva),
    comments: firstText(order.edit_comments, order.comments),
    countryId,
    countryName: textOf(addition.country_name),
    address,
  };
}

function mapShippingAddress(value: unknown): ShippingAddress {
  const addition = recordOf(value);
  // Takes the field's key, not the server's name, so country_id yields the name of the country
  // here. The id is read from the addition directly.
  const text = (field: keyof typeof addressFields) => firstText(...named(addition, ...addressFields[field]));
  // An address that is missing or empty gets no countryId key at all, which sets it apart from an
  // address whose country is blank.
  return {
    receiverName: text('contact'),
    street1: text('street1'),
    street2: text('street2'),
    cityName: text('city'),
    provinceName: text('provinces'),
    ...(Object.keys(addition).length > 0 && { countryId: textOf(addition.country_id) }),
    countryName: text('country_id'),
    postalCode: text('post_code'),
    phone: text('phone'),
    mobile: text('mobile'),
    email: text('email'),
    defaultCourier: text('default_courier'),
    clientNumber: text('client_number'),
  };
}

/**
 * Empty tags are dropped and repeated ones kept once, in the order they first appear. Anything but
 * a list gives no tags.
 */
function tagsOf(list: unknown): string[] {
  const tags = Array.isArray(list) ? list.map(textOf).filter(tag => tag !== '') : [];
  return [...new Set(tags)];
}
