/*
 * Turns the server's answer for a stock-in into the draft that the app edits. The answer is
 * unwrapped to its order record and the detail rows become items; then both fill each other's
 * gaps: lines inherit supplier and currency, while the order can take warehouse and currency from
 * its lines. The amounts are worked out last, on the assembled draft. Many fields are read under
 * several names in turn, so the sequence of the names decides which value wins.
 */
import { firstNumber, named, recordOf, type ServerFields, serverNumber } from '#/data/serverValues';
import type { OrderDraft, StockInCurrencyTotal } from '#/order/draft/OrderDraft';
import { buildBasicOrderAmountPatch, createBasicOrderDraft } from '#/order/form/basicOrder';
import { currencySymbolForIdOrNo, firstCurrencyText, isUsableCurrencyId } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal, orderLineAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { firstTextValue, formatSummaryQuantity } from '#/order/lines/orderTexts';
import { clamp } from '#/utils/clamp';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { exchangeRatesOf } from './stockInExchangeRates';
import { stockInOrderDateOnly } from './stockInOrderDates';

/** The server's stock-in as a draft. */
export function mapStockInOrderEditResponseToDraft(answer: unknown): OrderDraft {
  const order = orderRecordOf(answer);
  const text = textReader(order);
  const rows = detailRows(order.detail);
  // Orders without freight name no currency of their own.
  const { currency_id, currency_no, currency_name } =
    [order, ...rows].find(record => isUsableCurrencyId(record.currency_id)) ?? {};
  // Without a usable currency on the order or a row this is empty, and the lines below then keep
  // their own values.
  const currencyId = trimmedText(currency_id);
  // The order's own name goes first, even where the id came from a row. Next comes the record that
  // gave the id, and the bare id is the last resort.
  const currencyName =
    text('currency_no', 'currency_name') || firstTextValue(currency_no, currency_name, currencyId);
  const currency = { currencyId, currencyName, currencySymbol: currencySymbolForIdOrNo(currencyId) };
  const items = rows.map((row, position) => {
    const item = stockInDraftItem(row, position);
    // The spread has to come first, because the values after it replace those of the item. The
    // supplier is filled in only where the line has none, and becomes `undefined` if the order has
    // none either.
    return {
      ...item,
      supplierId: item.supplierId || text('factory_id') || undefined,
      supplierName: item.supplierName || text('factory_name') || undefined,
      // Where the order has none either, the line keeps what the server wrote.
      ...(currencyId !== '' && !isUsableCurrencyId(item.currencyId) && currency),
    };
  });

  const createdAt = text('fmd_create_time', 'create_time');
  const createdByName = text('add_real_name', 'add_user_name');
  const currencyTotals = currencyTotalsOf(recordOf(order.detail_total).currency_id_sum);
  // A product total of 0 is replaced with the sum of the lines, but only if the server sent no
  // totals by currency, since amounts in different currencies can't be added up. The warehouse
  // falls back to the first line that names one.
  const draft: OrderDraft = {
    ...createBasicOrderDraft({
      documentKind: 'stock-in-order',
      currencyId,
      currencySymbol: currencySymbolForIdOrNo(currencyId),
      saleDate: stockInOrderDateOnly(order.real_arrive_date),
    }),
    document: {
      kind: 'stock-in-order',
      meta: {
        id: text('id', 'instock_id'),
        lockVersion: text('lock_version'),
        status: text('status', 'instock_status'),
        createdAt,
        createdByName,
      },
      modules: {
        stockIn: {
          warehouseId: text('warehouse_id') || firstTextValue(...items.map(item => item.warehouseId)),
          warehouseName:
            text('w_name', 'warehouse_name') || firstTextValue(...items.map(item => item.warehouseName)),
          receiptNo: text('container_no'),
          loadContainerId: text('load_container_id', 'loadContainerId'),
          instockType: text('instock_type', 'instockType'),
          relationId: text('relation_id', 'relationId'),
          upstreamSaleOrderId: text('sale_order_id'),
          upstreamSystemId: text('sys_id'),
          freightAmount: trimmedText(order.dml_delivery_fee ?? order.delivery_fee),
          // The server keeps no other currency of the order than that of its freight.
          freightCurrencyId: currencyId,
          freightCurrencyName: currencyName,
          exchangeRates: exchangeRatesOf(
            order.flow_rate ?? order.flowRate,
            'new_rate',
            'rate',
            'exchange_rate',
            'exchangeRate',
          ),
        },
      },
      extensions: {},
    },
    currencyId,
    currencyName,
    logisticsId: text('logistics_id'),
    logisticsName: text('logistics_name'),
    orderNo: text('instock_no'),
    createdAt,
    createdByName,
    remark: text('edit_comments', 'comments'),
    items,
    totalQuantityText: formatSummaryQuantity(items),
    currencyTotals,
    productAmount:
      firstNumber(...named(order, 'dml_total_price', 'total_price')) ||
      (currencyTotals.length === 0 ? sumOrderAmounts(items.map(item => item.amount)) : 0),
    extraFeeAmount: firstNumber(...named(order, 'dml_delivery_fee', 'delivery_fee')),
  };
  // The amounts are computed from the assembled draft with an empty patch and laid over it, so
  // they win over the values set above.
  return { ...draft, ...buildBasicOrderAmountPatch(draft, {}) };
}

/**
 * Builds one item from a detail row, accepting snake_case and camelCase names for many fields.
 * `position` is used only in the id of a row that brings none.
 */
export function stockInDraftItem(row: ServerFields, position: number): OrderItem {
  const text = textReader(row);
  // For fields that are left `undefined` instead of empty when the row has no value.
  const set = (...names: string[]) => text(...names) || undefined;
  const pictures = recordOf(row.pics);
  // `imageFileUrl` below is looked up only if none of these addresses is found.
  const imageUrl = firstTextValue(
    ...named(pictures, 'cross_url', 'crossUrl'),
    ...named(row, 'picUrl', 'pic_url', 'product_pic_url'),
  );
  const serverLineId = text('id', 'detail_id', 'instock_detail_id');
  const productId = text('product_id', 'productId');
  const colorId = text('color_id', 'colorId');
  const sizeId = text('size_id', 'sizeId');
  const currencyId = text('currency_id', 'currencyId');
  const currencyName =
    text('currency_no', 'currency_name', 'currencyNo', 'currencyName') || firstCurrencyText(currencyId);
  const quantity = firstNumber(...named(row, 'fdml_quantity', 'dml_quantity', 'quantity'));
  const price = firstNumber(...named(row, 'fdml_price', 'dml_price', 'price'));
  // Without a server id, product 12 with no colour and size 3 at position 0 gets `12-color-3-0`.
  // The position keeps equal rows apart, but it also means that such an id changes when the rows
  // come in another order. A price of 0 leaves `priceText` empty.
  return {
    id: serverLineId || [productId || 'product', colorId || 'color', sizeId || 'size', position].join('-'),
    serverLineId,
    productId,
    productNo: text('product_no', 'product_name', 'productNo'),
    productName: text('product_name', 'product_no', 'productNo'),
    colorId,
    colorName: text('color_name', 'color_no', 'colorName'),
    sizeId,
    sizeName: text('size_name', 'size_no', 'sizeName'),
    orderProductId: text('order_product_id', 'orderProductId'),
    orderProductNo: text('order_product_no', 'orderProductNo'),
    orderColorId: text('order_color_id', 'orderColorId'),
    orderColorName: text('order_color_name', 'orderColorName'),
    orderSizeId: text('order_size_id', 'orderSizeId'),
    orderSizeName: text('order_size_name', 'orderSizeName'),
    warehouseId: text('warehouse_id', 'warehouseId'),
    warehouseNo: text('w_no', 'warehouse_no', 'warehouseNo'),
    warehouseName: text('w_name', 'warehouse_name', 'warehouseName'),
    supplierId: text('factory_id', 'supplierId'),
    supplierName: text('factory_name', 'comp_name', 'supplierName'),
    fundState: set('fund_state', 'fundState'),
    currencyId,
    currencyName,
    currencySymbol:
      text('currency_symbol', 'currencySymbol') ||
      currencySymbolForIdOrNo(currencyName) ||
      currencySymbolForIdOrNo(currencyId),
    quantity,
    price,
    priceText: price === 0 ? '' : String(price),
    discount: discountPercentOf(row),
    amount: amountOf(row, orderLineAmount(quantity, 1, price, 0)),
    capability: firstNumber(...named(row, 'dml_capability', 'capability')),
    dozen: firstNumber(...named(row, 'dml_dozen', 'dozen')),
    mantissa: text('mantissa'),
    deliveryFeeDetail: text('delivery_fee_detail', 'edml_delivery_fee_detail'),
    perSize: text('dml_per_size', 'per_size', 'edml_per_size'),
    perCapability: text('dml_per_capability', 'per_capability', 'edml_per_capability'),
    compareResult: set('compare_result', 'compareResult'),
    upstreamOrderImageUrl: upstreamPicture(row.order_product_pic) || undefined,
    imageUrl: imageUrl || undefined,
    imageFileUrl:
      imageUrl === ''
        ? firstTextValue(
            ...named(row, 'image_file_url', 'file_url'),
            ...named(pictures, 'file_url', 'fileUrl'),
          ) || undefined
        : undefined,
    epcTags: normalizeEpcTags(row.epc_list ?? row.epcList),
  };
}

/** A list, a record or a text with commas. Upper and lower case stay as they are. */
export function normalizeEpcTags(value: unknown): string[] {
  // Of a record only the values count; its keys are dropped.
  const list = Array.isArray(value)
    ? value
    : isRecord(value)
      ? Object.values(value)
      : trimmedText(value).split(',');
  // Trimming comes before the duplicates are removed, so a tag with a blank in front is the same
  // tag. `A1, b2,,A1` gives A1 and b2, in the order of their first appearance.
  return [...new Set(list.map(trimmedText).filter(epc => epc !== ''))];
}

/** A list, or a record by line. */
export function detailRows(value: unknown): ServerFields[] {
  // Entries that aren't records are dropped, and a value that is neither list nor record gives no
  // rows. Whole-number keys of a record come in ascending order, 2 before 10, whatever order the
  // server wrote them in.
  return isRecord(value) || Array.isArray(value) ? Object.values(value).filter(isRecord) : [];
}

function orderRecordOf(answer: unknown): ServerFields {
  const { rs, data, body } = recordOf(answer);
  // The first record found wins, so wrapped places come before their wrappers. `answer` has to
  // stay last: it is a record itself whenever it wraps an order, and further ahead it would hide
  // that order. If nothing fits, an empty record leads to a draft without server values.
  const places = [rs, recordOf(data).rs, data, recordOf(body).rs, recordOf(body).data, answer];
  return places.find(isRecord) ?? {};
}

function textReader(record: ServerFields): (...names: string[]) => string {
  // Reads from `record` at each call and returns the first name's text that isn't empty.
  return (...names) => firstTextValue(...named(record, ...names));
}

/** `fdml_discount` tells the percent off; in `discount` a value up to 1 is the rate that remains. */
function discountPercentOf(row: ServerFields): number {
  const percent = serverNumber(row.fdml_discount);
  // A positive `fdml_discount` settles the matter, and `discount` isn't looked at; 15 means 15
  // percent off.
  if (percent > 0) return clamp(percent, 0, 100);
  const told = serverNumber(firstTextValue(row.discount));
  // A rate of 0.85 gives 15 percent, and a rate of 1 gives 0. `ExactDecimal` is needed because 1 -
  // 0.85 in floating point is 0.15000000000000002.
  if (told > 0 && told <= 1) return new ExactDecimal(1).minus(told).times(100).toNumber();
  // Here `discount` is a percentage: 20 stays 20 and 130 is cut to 100. If it is empty, the other
  // two fields are tried, and their values count as percent even when they are 1 or less.
  return clamp(serverNumber(firstTextValue(row.discount, row.dml_discount, row.edml_discount)), 0, 100);
}

function amountOf(row: ServerFields, product: number): number {
  // Tested for an empty text and not with `||`, so that a discounted amount of 0 is kept.
  const discounted = trimmedText(row.dml_discount_money);
  if (discounted !== '') return serverNumber(discounted);
  // Here 0 counts as missing, unlike above, and the product of quantity and price takes its place:
  // 3 pieces at 4 give 12.
  return firstNumber(...named(row, 'amount', 'dml_money', 'fdml_money')) || product;
}

function upstreamPicture(picture: unknown): string {
  // A list gives an empty text, which the caller turns into `undefined`.
  if (Array.isArray(picture)) return '';
  return isRecord(picture)
    ? firstTextValue(...named(picture, 'cross_url', 'crossUrl', 'file_url', 'fileUrl'))
    : trimmedText(picture);
}

function currencyTotalsOf(sums: unknown): StockInCurrencyTotal[] {
  // Anything but a list or a record gives no totals, and the order's product amount may then be
  // summed from its lines.
  const entries = isRecord(sums) || Array.isArray(sums) ? Object.entries(sums) : [];
  return entries
    .filter((entry): entry is [string, ServerFields] => isRecord(entry[1]))
    .map(([key, row]) => {
      const text = textReader(row);
      // In a record the key stands in for a missing currency id, so a row under '2' gets the id 2.
      // In a list the key is merely the index, which must not pass for a currency.
      const currencyId = text('currency_id', 'currencyId') || (Array.isArray(sums) ? '' : key);
      const currencyName =
        text('currency_no', 'currency_name', 'currencyNo', 'currencyName') || firstCurrencyText(currencyId);
      // Entries with neither id nor name are dropped afterwards, as their amount couldn't be
      // assigned to a currency.
      return {
        currencyId,
        currencyName,
        currencySymbol:
          text('currency_symbol', 'currencySymbol') ||
          currencySymbolForIdOrNo(currencyName) ||
          currencySymbolForIdOrNo(currencyId),
        amount: serverNumber(row.dml_discount_money),
      };
    })
    .filter(({ currencyId, currencyName }) => currencyId !== '' || currencyName !== '');
}
