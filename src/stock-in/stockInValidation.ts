/*
 * Checks a stock-in draft in a fixed order and returns at the first gap, so one issue is told at a
 * time. Products come first, then the warehouse, the freight fields and the exchange rates, these
 * last three only where their switch is on. Undefined means that nothing was found missing.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderValidationIssue } from '#/order/draft/OrderWorkflowConfig';
import { requiredIssue } from '#/order/form/requiredIssue';
import { stockInExchangeRateEnabled, stockInFreightFieldsEnabled } from '#/order/lines/stockInOrderSwitches';
import { hasDigit } from '#/utils/numberText';
import { trimmedText } from '#/utils/textOf';
import { stockInOf } from './stockInModule';
import { exchangeRateFieldKey } from './stockInMoreForm';
import { stockInWarehouseEnabled } from './stockInWarehouses';

/** The first thing that is missing. */
export function stockInOrderIssue(draft: OrderDraft): OrderValidationIssue | undefined {
  const stockIn = stockInOf(draft);
  const isBlank = (value: unknown) => trimmedText(value) === '';
  if (draft.items.length === 0) return { message: t('Please add product first') };
  if (stockInWarehouseEnabled() && isBlank(stockIn.warehouseId)) return requiredIssue('warehouse');
  if (stockInFreightFieldsEnabled(draft)) {
    if (isBlank(draft.logisticsId)) return requiredIssue('Logistics company', 'logisticsName');
    // One digit is enough, so a freight of '0' passes and an empty one does not.
    if (!hasDigit(stockIn.freightAmount)) return requiredIssue('Freight', 'freightAmount');
    // It is chosen in the row of the freight.
    if (isBlank(stockIn.freightCurrencyId)) return requiredIssue('Freight currency', 'freightAmount');
  }
  // False where the switch is off, undefined where no rate lacks a digit; both lead to undefined
  // below.
  const untold = stockInExchangeRateEnabled() && stockIn.exchangeRates?.find(({ rate }) => !hasDigit(rate));
  return untold ? requiredIssue('Exchange rate', exchangeRateFieldKey(untold)) : undefined;
}
