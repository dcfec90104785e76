/*
 * Describes the filters of the stock-in list and turns what was entered into the criteria of a
 * list request. The blank values, the drawer's fields and storageListCriteria are tied together by
 * the same keys, so a key has to be changed in all three. hasStorageFilters judges by the finished
 * criteria, so an entry that the request would leave out doesn't count as a filter.
 */
import { getProductComplete } from '#/data/autoCompleteSources';
import {
  chosenId,
  completionText,
  emptyRange,
  type FilterPopupConfig,
  type FilterValue,
  type FilterValues,
  isFilterRange,
  noEntry,
} from '#/ui/filter/filterValues';
import { textOf } from '#/utils/textOf';
import { getInstockContainerNoComplete, getInstockNoComplete, type StorageListQuery } from '../storageApi';
import { getStorageFactoryComplete, getStorageWarehouseComplete } from '../storageLookups';

/**
 * A text, because it is also a key of the dropdown; the criteria carry it as a number.
 */
const ALL_TYPES = '-2';

export const noStorageFilters: FilterValues = {
  instock_no: noEntry,
  container_no: noEntry,
  factory_id: noEntry,
  product_id: noEntry,
  warehouse_id: noEntry,
  instock_type: ALL_TYPES,
  date: emptyRange,
};

/** The fields of the filter drawer. */
export function storageFilterConfigs(
  productKeyboard: FilterPopupConfig['autoCompleteKeyboard'],
): FilterPopupConfig[] {
  return [
    { type: 'complete', key: 'instock_no', placeholder: '入库单号', api: getInstockNoComplete },
    { type: 'complete', key: 'container_no', placeholder: '收货单号', api: getInstockContainerNoComplete },
    { type: 'complete', key: 'factory_id', placeholder: '供应商名称', api: getStorageFactoryComplete },
    {
      type: 'complete',
      key: 'product_id',
      placeholder: '产品号',
      api: getProductComplete,
      autoCompleteKeyboard: productKeyboard,
    },
    { type: 'complete', key: 'warehouse_id', placeholder: '仓库', api: getStorageWarehouseComplete },
    {
      type: 'dropdown',
      key: 'instock_type',
      label: '入库类型',
      actions: [
        { key: ALL_TYPES, label: '所有' },
        { key: '1', label: '直接入库' },
        { key: '2', label: '装柜入库' },
        { key: '3', label: '生产入库' },
      ],
    },
    { type: 'dateRange', key: 'date', label: '入库日期' },
  ];
}

/** Numbers may be typed in part. Of suppliers, products and warehouses only chosen ones count. */
export function storageListCriteria(
  filters: FilterValues,
): Pick<StorageListQuery, 'instock_type' | 'query' | 'date'> {
  // A date value that isn't a range is read as no dates at all.
  const { start, end } = isFilterRange(filters.date) ? filters.date : emptyRange;
  return {
    instock_type: Number(filters.instock_type || ALL_TYPES),
    query: filled({
      container_no: typedText(filters.container_no),
      instock_no: typedText(filters.instock_no),
      factory_id: numericId(filters.factory_id),
      product_id: numericId(filters.product_id),
      warehouse_id: numericId(filters.warehouse_id),
    }),
    date: filled({ from_real_arrive_date: textOf(start), to_real_arrive_date: textOf(end) }),
  };
}

export function hasStorageFilters(filters: FilterValues): boolean {
  const { instock_type, query, date } = storageListCriteria(filters);
  return instock_type !== Number(ALL_TYPES) || Object.keys({ ...query, ...date }).length > 0;
}

function typedText(value: FilterValue): string {
  // Plain text is taken as it stands, and an entry of the completion field gives its text, so a
  // number needs no choice from the list.
  return typeof value === 'string' ? value : completionText(value);
}

function numericId(value: FilterValue): number {
  // A missing id or one that isn't a number becomes 0, which filled then drops from the query.
  return Number(chosenId(value)) || 0;
}

function filled<Value>(fields: Record<string, Value>): Record<string, Value> {
  // Empty texts and the number 0 are dropped alike: { factory_id: 0, instock_no: 'A1' } becomes {
  // instock_no: 'A1' }. A text "0" would stay.
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => Boolean(value)));
}
