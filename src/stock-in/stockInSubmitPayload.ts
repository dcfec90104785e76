/*
 * Builds the payload that the server takes for a stock-in out of an order draft, with texts
 * trimmed and amounts turned into numbers. `buildStockInOrderSubmitPayload` fills the order's own
 * fields, falling back to the route or the lines for some of them, and `submittedLines` makes the
 * detail. Company switches are asked again at each build and decide which optional keys appear.
 * The builder does not check the lines: a caller that must not send unknown goods has to run
 * `assertStockInItemsReadyForSubmit` itself, which throws.
 */
import { serverNumber } from '#/data/serverValues';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { distinctTexts, firstTextValue } from '#/order/lines/orderTexts';
import { salesOrderDiscountForApi } from '#/order/lines/orderTotals';
import {
  stockInDeliveryFeeDetailEnabled,
  stockInExchangeRateEnabled,
  stockInFreightFieldsEnabled,
  stockInLogisticsFundsEnabled,
  stockInPerCartonFieldsEnabled,
} from '#/order/lines/stockInOrderSwitches';
import { trimmedText } from '#/utils/textOf';
import { itemUsesProductNoAsProductId, stockInProductExtraGroupKey } from './stockInLineKeys';
import { stockInOf } from './stockInModule';
import { stockInOrderDateOnly } from './stockInOrderDates';

/** A stock-in as the server takes it, in the order in which it is sent. */
export interface StockInOrderSubmitPayload {
  /** Of an order that the server has. */
  id?: string;
  sys_id: string;
  sale_order_id: string;
  /**
   * "0" where the draft has no version yet, as with a new order.
   */
  lock_version: string;
  api_token: string;
  /**
   * The first supplier found among the lines; lines may still name others in their own
   * `factory_id`.
   */
  factory_id: string;
  logistics_id?: string;
  delivery_fee?: number;
  /** Of the freight. */
  currency_id?: string;
  warehouse_id: string;
  container_no: string;
  real_arrive_date: string;
  comments: string;
  /** Suppliers whose lines are locked. */
  fund_state?: Record<string, 1>;
  /**
   * Rate texts by the key of their exchange rate; absent when the switch is off or no rate was
   * typed.
   */
  flow_rate?: Record<string, string>;
  detail: StockInOrderSubmitDetail[];
}

/**
 * Texts that a line lacks are sent as blanks. The optional keys are left out instead, except that
 * the delivery and carton fields are present, blank if need be, whenever their switch is on.
 */
export interface StockInOrderSubmitDetail {
  /** The goods in the supplier's system. */
  order_product_id: string;
  order_product_no: string;
  order_color_id: string;
  order_color_name: string;
  order_size_id: string;
  order_size_name: string;
  product_no: string;
  currency_id: string;
  color_name: string;
  size_name: string;
  product_id: string;
  color_id: string;
  size_id: string;
  factory_id: string;
  quantity: number;
  capability: number;
  dozen: number;
  price: number;
  price_list: never[];
  /** Of a saved line. */
  id?: string;
  /** The rate that remains: 0.9 with 10 % off. */
  discount: number;
  mantissa?: string;
  delivery_fee_detail?: string;
  per_size?: string;
  per_capability?: string;
  epc_list?: string[];
}

/** Fails for the first line whose goods the server could not find: left out, it would be lost without a word. */
export function assertStockInItemsReadyForSubmit(items: readonly OrderItem[]): void {
  // One id is enough: a line with a blank product id and supplier's product "77" passes, while one
  // with two blanks fails. The product number is used for the message, with the word for "product"
  // in its place if the line has none.
  const unknown = items.find(
    item => itemUsesProductNoAsProductId(item) || firstTextValue(item.productId, item.orderProductId) === '',
  );
  if (unknown) {
    throw new Error(`${t('Data error')}：${trimmedText(unknown.productNo) || t('product')}`);
  }
}

/**
 * Without a mode the order counts as new, and then neither `id` nor `fund_state` is sent, even if
 * the draft holds values for them.
 */
export function buildStockInOrderSubmitPayload(
  draft: OrderDraft,
  submission: Pick<OrderSubmissionContext, 'apiToken'>,
  routeParams: OrderRouteParams = {},
  mode: OrderMode = 'create',
): StockInOrderSubmitPayload {
  const { items, document } = draft;
  const { meta } = document;
  const stockIn = stockInOf(draft);
  const isEdited = mode === 'edit';
  const fundState = isEdited ? lockedSuppliers(items) : {};
  const flowRate = stockInExchangeRateEnabled() ? typedRates(draft) : {};
  // Spreading `false` adds no key, so a field whose condition fails is absent from the payload and
  // not merely undefined. Where several sources are given, the draft's own value comes before
  // those of the route or the lines.
  return {
    ...(isEdited && { id: firstTextValue(meta.id, routeParams.id, routeParams.orderId) }),
    sys_id: firstTextValue(stockIn.upstreamSystemId, routeParams.sys_id),
    sale_order_id: firstTextValue(
      stockIn.upstreamSaleOrderId,
      routeParams.sale_order_id,
      routeParams.saleOrderId,
    ),
    lock_version: trimmedText(meta.lockVersion) || '0',
    api_token: submission.apiToken,
    factory_id: firstTextValue(...items.map(({ supplierId }) => supplierId)),
    ...(stockInLogisticsFundsEnabled() && { logistics_id: trimmedText(draft.logisticsId) }),
    ...(stockInFreightFieldsEnabled(draft) && {
      delivery_fee: serverNumber(stockIn.freightAmount),
      currency_id: trimmedText(stockIn.freightCurrencyId),
    }),
    warehouse_id: firstTextValue(stockIn.warehouseId, ...items.map(({ warehouseId }) => warehouseId)),
    container_no: trimmedText(stockIn.receiptNo),
    real_arrive_date: stockInOrderDateOnly(draft.saleDate),
    comments: trimmedText(draft.remark),
    ...(Object.keys(fundState).length > 0 && { fund_state: fundState }),
    ...(Object.keys(flowRate).length > 0 && { flow_rate: flowRate }),
    detail: submittedLines(draft),
  };
}

function submittedLines({ items, currencyId }: OrderDraft): StockInOrderSubmitDetail[] {
  // Prepared once from all lines before the first is mapped, because a line may take a value from
  // one that comes after it.
  const sharedExtras = productExtras(items);
  return items.map(item => {
    // Trimmed, without blanks or repeats; if nothing remains, the key is left out.
    const tags = distinctTexts(item.epcTags ?? []);
    return {
      order_product_id: trimmedText(item.orderProductId),
      order_product_no: trimmedText(item.orderProductNo),
      order_color_id: trimmedText(item.orderColorId),
      order_color_name: trimmedText(item.orderColorName),
      order_size_id: trimmedText(item.orderSizeId),
      order_size_name: trimmedText(item.orderSizeName),
      product_no: trimmedText(item.productNo),
      currency_id: firstTextValue(item.currencyId, currencyId),
      color_name: trimmedText(item.colorName),
      size_name: trimmedText(item.sizeName),
      product_id: trimmedText(item.productId),
      color_id: trimmedText(item.colorId),
      size_id: trimmedText(item.sizeId),
      factory_id: trimmedText(item.supplierId),
      quantity: serverNumber(item.quantity),
      capability: serverNumber(item.capability),
      dozen: serverNumber(item.dozen),
      price: serverNumber(item.price),
      price_list: [],
      ...(trimmedText(item.serverLineId) !== '' && { id: trimmedText(item.serverLineId) }),
      discount: salesOrderDiscountForApi(item.discount),
      ...(item.mantissa && { mantissa: item.mantissa }),
      ...sharedExtras(item),
      ...(tags.length > 0 && { epc_list: tags }),
    };
  });
}

type ProductExtra = 'delivery_fee_detail' | 'per_size' | 'per_capability';

/** What a line says itself, else what another line of its product says. */
function productExtras(
  items: readonly OrderItem[],
): (item: OrderItem) => Partial<Record<ProductExtra, string>> {
  // The fields that the company's switches allow, each with the way to read it from a line. With
  // both switches off the list stays empty and lines get no extra keys.
  const fields: [ProductExtra, (item: OrderItem) => unknown][] = [];
  if (stockInDeliveryFeeDetailEnabled()) fields.push(['delivery_fee_detail', item => item.deliveryFeeDetail]);
  if (stockInPerCartonFieldsEnabled()) {
    fields.push(['per_size', item => item.perSize], ['per_capability', item => item.perCapability]);
  }
  // The field is part of the key, so a delivery fee can't end up as a carton size of the same
  // product.
  const groupKey = (field: ProductExtra, item: OrderItem) => `${field}|${stockInProductExtraGroupKey(item)}`;
  const told = new Map<string, string>();
  for (const item of items) {
    for (const [field, read] of fields) {
      const key = groupKey(field, item);
      // The first text that isn't blank stays. With "", "3" and "4" on three lines of one group,
      // the blank is stored, replaced by "3", and "4" changes nothing.
      if (!told.get(key)) told.set(key, trimmedText(read(item)));
    }
  }
  // In that example the lines are sent with "3", "3" and "4": a line's own text goes first, and a
  // blank remains where the whole group has none.
  return item =>
    Object.fromEntries(
      fields.map(([field, read]) => [
        field,
        trimmedText(read(item)) || told.get(groupKey(field, item)) || '',
      ]),
    );
}

/**
 * Two locked lines of supplier 100002 give one entry, `{ 100002: 1 }`; lines without a supplier
 * give none.
 */
function lockedSuppliers(items: readonly OrderItem[]): Record<string, 1> {
  const locked = items.filter(isLockedByFunds).map(({ supplierId }) => supplierId);
  return Object.fromEntries(distinctTexts(locked).map(supplierId => [supplierId, 1]));
}

function typedRates(draft: OrderDraft): Record<string, string> {
  // A rate counts as typed once it holds more than spaces. If two rates had the same key, the
  // later one would be sent.
  const rates = stockInOf(draft).exchangeRates ?? [];
  return Object.fromEntries(
    rates.filter(({ rate }) => trimmedText(rate) !== '').map(({ key, rate }) => [key, trimmedText(rate)]),
  );
}
