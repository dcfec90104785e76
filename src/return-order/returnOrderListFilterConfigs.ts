/*
 * Describes the fields of the filter drawer in the order they appear. Their keys are the member
 * names that `buildReturnOrderListParams` reads, so a key changed on one side alone would silently
 * stop filtering.
 */
import {
  getClientNameComplete,
  getEmployeeNameComplete,
  getProductComplete,
} from '#/data/autoCompleteSources';
import type { FilterPopupConfig } from '#/ui/filter/filterValues';
import { getReturnOrderNoComplete, getSaleOrderNoComplete } from './returnOrderListData';
import { returnedGoods } from './returnOrderListFilters';

interface Options {
  /**
   * False leaves the salesman field out altogether.
   */
  hasSalesmen: boolean;
  /** That of product numbers and codes. */
  productKeyboard: FilterPopupConfig['autoCompleteKeyboard'];
}

/** The fields of the filter drawer. */
export function returnOrderListFilterConfigs(
  { hasSalesmen, productKeyboard }: Options,
  translate: (key: string) => string,
): FilterPopupConfig[] {
  // Translates at once, so a change of language needs a new call.
  const complete = (key: string, placeholder: string, api: FilterPopupConfig['api']): FilterPopupConfig => ({
    type: 'complete',
    key,
    placeholder: translate(placeholder),
    api,
  });
  // In the dropdown, the names in `returnedGoods` serve as translation keys and their codes become
  // the chosen value: "available" sends "1".
  return [
    complete('orderNo', 'return_order_no', getReturnOrderNoComplete),
    complete('customer', 'Customer name', getClientNameComplete),
    { type: 'textInput', key: 'taxNo', placeholder: translate('duty paragraph') },
    ...(hasSalesmen ? [complete('salesman', 'Salesman', getEmployeeNameComplete)] : []),
    {
      ...complete('product', 'Product No.', getProductComplete),
      autoCompleteKeyboard: productKeyboard,
    },
    complete('salesOrder', 'Sales order No.', getSaleOrderNoComplete),
    {
      type: 'dropdown',
      key: 'status',
      label: translate('is_available'),
      actions: Object.entries(returnedGoods).map(([label, key]) => ({ key, label: translate(label) })),
    },
    { type: 'dateRange', key: 'date', label: translate('return_date') },
  ];
}
