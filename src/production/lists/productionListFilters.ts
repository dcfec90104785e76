/*
 * Keeps the filter values of the yarn and the production order list and turns them into request
 * parameters. A list opens with a default table, over which the host's seeds are laid for
 * production orders; the cleared filters are the other baseline, against which the drawer is
 * judged. The two builders read each field by its form, as a chosen id, a typed text, a range or
 * plain text, and drop what filters nothing. No state is held here, but the yarn table itself is
 * handed out, so filters must be copied and not changed in place.
 */
import { recordOf } from '#/data/serverValues';
import {
  chosenId,
  completionText,
  emptyRange,
  type FilterValue,
  type FilterValues,
  noEntry,
} from '#/ui/filter/filterValues';
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { ProductionListParams } from '../yarn/productionRoutes';

/** In the forms of the drawer's fields, with the text of the search box as `key_value`. */
export type ProductionListFilters = FilterValues;

/** Of a dropdown that filters nothing; the server doesn't know it. */
export const EVERYTHING = 'dropdown_all';
/** Of the production state, which the server does know. */
export const ALL_STATES = '-2';
export const UNFINISHED = '1';
/**
 * A text like the other states: the builder compares strictly, so a number 2 in the filter
 * wouldn't count as finished.
 */
export const FINISHED = '2';

/**
 * The keys are the server's own names, which the yarn builder wraps in `query[...]`. Opening and
 * resetting both give this table, so a yarn list starts out with nothing filtered.
 */
export const YARN_LIST_DEFAULT_FILTERS: ProductionListFilters = {
  'yp.production_order_id': noEntry,
  'yp.product_id': noEntry,
  'po.client_id': noEntry,
  'po.brand_name': noEntry,
  factory_id: noEntry,
  'yp.yarn_production_state': ALL_STATES,
  'yp.is_urgent': '',
  key_value: '',
  date: emptyRange,
};

/**
 * These keys are the list's own and get the server's names in the builder. A new field needs an
 * entry here, or it never counts as active, and one in the builder, or it never reaches the
 * request.
 */
export const PRODUCTION_LIST_DEFAULT_FILTERS: ProductionListFilters = {
  productionOrderNo: noEntry,
  internalNo: '',
  client: noEntry,
  relationNo: noEntry,
  product: noEntry,
  cloth: noEntry,
  productClass1: noEntry,
  productClass2: noEntry,
  productClass3: noEntry,
  productClass4: noEntry,
  processingFactory: noEntry,
  employee: noEntry,
  productionState: UNFINISHED,
  warningType: EVERYTHING,
  recentProcess: EVERYTHING,
  processFactory: noEntry,
  relationType: EVERYTHING,
  stayRetrieveProcess: '',
  isStaySale: '',
  productionDate: emptyRange,
  expectShippingDate: emptyRange,
  key_value: '',
};

/** `seeds` are what the host opens the list with; of yarn it shows all. */
export function createProductionListInitialFilters(
  isYarn: boolean,
  seeds: ProductionListParams = {},
): ProductionListFilters {
  if (isYarn) return YARN_LIST_DEFAULT_FILTERS;
  const { productionDateStart, productionDateEnd, productionOrderNo, productId, productNo } = seeds;
  // Later spreads win: an order number or product given directly replaces that of a notice, while
  // the notice's state stays. A seed that is missing or empty spreads nothing, so the default
  // remains. One end of the date range is enough to set it.
  return {
    ...PRODUCTION_LIST_DEFAULT_FILTERS,
    ...noticeFilters(seeds),
    ...((productionDateStart || productionDateEnd) && {
      productionDate: { start: textOf(productionDateStart), end: textOf(productionDateEnd) },
    }),
    ...(productionOrderNo && { productionOrderNo: picked(productionOrderNo, productionOrderNo) }),
    ...(productId && { product: picked(productId, productNo) }),
  };
}

/** A notice names one product of one order, whatever has become of it. */
function noticeFilters(seeds: ProductionListParams): ProductionListFilters {
  const { notificationProductionOrderId: orderId, notificationProductionOrderNo: orderNo } = seeds;
  const { notificationProductId: productId, notificationProductNo: productNo } = seeds;
  // All four or nothing: a notice with a part missing adds no filter, and the state stays at
  // unfinished.
  if (!orderId || !orderNo || !productId || !productNo) return {};
  return {
    productionOrderNo: picked(orderId, orderNo),
    product: picked(productId, productNo),
    productionState: ALL_STATES,
  };
}

/** What the reset button leaves, and against which a filter counts as one. */
export function clearedFilters(isYarn: boolean): ProductionListFilters {
  if (isYarn) return YARN_LIST_DEFAULT_FILTERS;
  // This differs from how the list opens, which is with unfinished orders. A list just opened
  // therefore already has a drawer filter, '1' against '-2', and a reset shows more than the
  // opening did.
  return { ...PRODUCTION_LIST_DEFAULT_FILTERS, productionState: ALL_STATES };
}

/** What the request of yarn production orders carries. */
export function buildYarnInitFilter(filters: ProductionListFilters): Record<string, string> {
  const date = rangeOf(filters.date);
  // All states go out as '-2', since only empty texts and `EVERYTHING` are dropped.
  return withoutEmpty({
    'query[yp.production_order_id]': chosenId(filters['yp.production_order_id']),
    'query[yp.product_id]': chosenId(filters['yp.product_id']),
    'query[po.client_id]': chosenId(filters['po.client_id']),
    'query[po.brand_name]': completionText(filters['po.brand_name']),
    factory_id: chosenId(filters.factory_id),
    'query[yp.yarn_production_state]': textOf(filters['yp.yarn_production_state']),
    'query[yp.is_urgent]': textOf(filters['yp.is_urgent']),
    key_value: textOf(filters.key_value),
    'date[from_production_order_date]': date.start,
    'date[to_production_order_date]': date.end,
  });
}

/** What the request of production orders carries; the state's name depends on the company's settings. */
export function buildProductionOrderInitFilter(
  filters: ProductionListFilters,
  stateKey: string,
): Record<string, string> {
  const { productionOrderNo, relationNo, warningType } = filters;
  const productionDate = rangeOf(filters.productionDate);
  const expectShippingDate = rangeOf(filters.expectShippingDate);
  // Warnings are asked for unless the list shows finished orders: 'overdue' with state '1' or '-2'
  // sends `is_overdue` as '1', with state '2' it sends neither flag.
  const warns = filters.productionState !== FINISHED;
  // For the order and relation numbers the text goes before the id, which only fills in where
  // there is no text. The dropdowns may pass `EVERYTHING` here, because it is taken out at the
  // end.
  return withoutEmpty({
    show_type: 'by_product',
    search_form: '1',
    group_by_date: '1',
    date_key: '2',
    production_order_show_no: completionText(productionOrderNo) || chosenId(productionOrderNo),
    key_value: textOf(filters.key_value),
    'like[internal_no]': textOf(filters.internalNo),
    'like[relation_no]': completionText(relationNo) || chosenId(relationNo),
    'query[client_id]': chosenId(filters.client),
    'query[b.product_id]': chosenId(filters.product),
    'query[employee_id]': chosenId(filters.employee),
    'query[a.processing_factory_id]': chosenId(filters.processingFactory),
    'query[relation_type]': textOf(filters.relationType),
    [`query[${stateKey}]`]: textOf(filters.productionState),
    'product_class[query][class_1]': chosenId(filters.productClass1),
    'product_class[query][class_2]': chosenId(filters.productClass2),
    'product_class[query][class_3]': chosenId(filters.productClass3),
    'product_class[query][class_4]': chosenId(filters.productClass4),
    cloth_id: chosenId(filters.cloth),
    production_order_process: textOf(filters.recentProcess),
    'process_order[factory_id]': chosenId(filters.processFactory),
    stay_retrieve_process: textOf(filters.stayRetrieveProcess),
    is_stay_sale: textOf(filters.isStaySale),
    'date[from_production_order_date]': productionDate.start,
    'date[to_production_order_date]': productionDate.end,
    'date2[from_expect_shipping_date]': expectShippingDate.start,
    'date2[to_expect_shipping_date]': expectShippingDate.end,
    is_surplus: warns && warningType === 'surplus' ? '1' : '',
    is_overdue: warns && warningType === 'overdue' ? '1' : '',
  });
}

/** Whether any field differs from those of `base`. */
export function hasActiveProductionListFilters(
  values: ProductionListFilters,
  isYarn: boolean,
  base = createProductionListInitialFilters(isYarn),
): boolean {
  // Only the keys of `base` are compared, so a key left out of it can't make the filters active.
  return Object.entries(base).some(([key, unfiltered]) => !isSameFilter(values[key], unfiltered));
}

/** Search box and reminders show by themselves that they filter. */
export function hasDrawerFilters(filters: ProductionListFilters, isYarn: boolean): boolean {
  // Taking these three out of the base is what exempts them. The yarn table lacks two of them,
  // which does no harm here.
  const { key_value, isStaySale, stayRetrieveProcess, ...base } = clearedFilters(isYarn);
  return hasActiveProductionListFilters(filters, isYarn, base);
}

/** Under which name orders have their state: some companies go by what has been stocked in. */
export function getProductionOrderStateKey(fixConfiguration: Record<string, unknown>) {
  const { state_mode } = recordOf(fixConfiguration.productionorder);
  // Anything but '2', a missing setting included, means the order's own state. The name is used in
  // the request and, with `_app` behind it, to read each row's `appState`.
  return textOf(state_mode) === '2' ? 'production_order_instock_state' : 'production_order_state';
}

/** The host writes flags as it likes. */
export function isYarnList(params: ProductionListParams = {}): boolean {
  return isFlagSet(params.isYarn);
}

function isSameFilter(value: FilterValue, other: FilterValue): boolean {
  if (isEmptyFilter(value) && isEmptyFilter(other)) return true;
  // Missing values compare as the empty text. Records compare by their JSON, so the order of keys
  // matters: the same id and value written the other way round would count as a difference.
  return JSON.stringify(value ?? '') === JSON.stringify(other ?? '');
}

function isEmptyFilter(value: FilterValue): boolean {
  // Plain texts, the empty one too, are left to the comparison of texts.
  if (!isRecord(value)) return false;
  const { start, end } = rangeOf(value);
  // A record may be a choice or a range, so it is read as both. One reading with content is
  // enough: a range with just a start is a filter.
  return [chosenId(value), completionText(value), start, end].every(text => text === '');
}

function picked(id: unknown, value: unknown) {
  return { id: textOf(id), value: textOf(value) };
}

/**
 * Each end stands for itself: with only a start, the request carries the from-date and no to-date.
 */
function rangeOf(value: FilterValue): { start: string; end: string } {
  const { start, end } = recordOf(value);
  return { start: textOf(start), end: textOf(end) };
}

/**
 * Drops by exact text, so '0' and '-2' still go out: a `cloth_id` of '' and a `factory_id` of '7'
 * leave the factory alone.
 */
function withoutEmpty(fields: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(fields).filter(([, value]) => value !== '' && value !== EVERYTHING),
  );
}
