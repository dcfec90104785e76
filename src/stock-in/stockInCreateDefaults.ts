/*
 * Prepares a new stock-in in two steps. First a draft is made from the configuration alone,
 * without waiting; then the default warehouse, the freight currency and the day's rates are looked
 * up side by side and returned as a patch for that draft. A lookup that fails adds nothing to the
 * patch, and a warehouse or freight currency already in the draft is kept.
 */
import { fetchDefaultInstockWarehouse, fetchInstockCurrenciesByIds } from '#/instock-lookups/instockLookups';
import type { StockInDocumentModule } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderCreateDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { type ConfigReader, firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import {
  currencySymbolForIdOrNo,
  resolveSalesOrderDefaultCurrencyId,
  splitSalesOrderCurrencyIds,
} from '#/order/lines/currencies';
import { inventoryUserIdFromConfig } from '#/order/lines/inventoryUser';
import {
  stockInExchangeRateEnabled,
  stockInLogisticsCurrencyIds,
  stockInLogisticsFundsEnabled,
} from '#/order/lines/stockInOrderSwitches';
import { trimmedText } from '#/utils/textOf';
import { fetchStockInExchangeRates } from './stockInExchangeRates';
import { stockInOf, withStockIn } from './stockInModule';
import { stockInOrderDateOnly } from './stockInOrderDates';
import { defaultStockInWarehouseId, stockInWarehouseEnabled } from './stockInWarehouses';

/** Of today, in the currency in which the company pays its suppliers. */
export function createStockInDraft(read: ConfigReader = readFixedConfig): OrderDraft {
  // A setting is looked for under `config.` first and then by its bare name.
  const setting = (name: string) => firstConfigText(read, [`config.${name}`, name]);
  const currencyId = resolveSalesOrderDefaultCurrencyId({
    clientCurrencyIds: splitSalesOrderCurrencyIds(setting('factory_currency')),
    clientCurrencyCount: setting('factory_currency_count'),
    standardCurrencyId: setting('currency'),
  });
  const draft = createBasicOrderDraft(
    { documentKind: 'stock-in-order', currencyId, currencySymbol: currencySymbolForIdOrNo(currencyId) },
    read,
  );
  return { ...draft, saleDate: stockInOrderDateOnly(draft.saleDate) };
}

/** What has to be looked up for a new stock-in. Whatever can't be found is left to the user. */
export async function loadStockInOrderCreateDraftWithFormDefaults({
  draft,
  routeParams,
}: Pick<OrderCreateDraftLoadArgs, 'draft' | 'routeParams'>): Promise<OrderDraftPatch> {
  const saleDate = stockInOrderDateOnly(draft.saleDate);
  // Promise.all fails as soon as one of its promises does, so each lookup catches its own failure;
  // otherwise a missing warehouse would also cost the currency and the rates.
  const [warehouse, freightCurrency, exchangeRates] = await Promise.all([
    defaultWarehouse(stockInOf(draft)),
    defaultFreightCurrency(stockInOf(draft)),
    stockInExchangeRateEnabled() ? fetchStockInExchangeRates(saleDate) : undefined,
  ]);
  // Fields that weren't found are left out and not set to undefined, which would overwrite what
  // the draft holds. The receipt number is taken only if it is text.
  return {
    saleDate,
    ...withStockIn(draft, {
      ...(typeof routeParams.receiptNo === 'string' && { receiptNo: routeParams.receiptNo }),
      ...warehouse,
      ...freightCurrency,
      ...(exchangeRates && { exchangeRates }),
    }),
  };
}

async function defaultWarehouse({ warehouseId }: StockInDocumentModule): Promise<StockInDocumentModule> {
  // An empty patch leaves the warehouse as it is, be it chosen already or not in use.
  if (!stockInWarehouseEnabled() || trimmedText(warehouseId) !== '') return {};
  const userId = inventoryUserIdFromConfig(readFixedConfig);
  const warehouse = await fetchDefaultInstockWarehouse(defaultStockInWarehouseId(), userId).catch(() => null);
  return warehouse ? { warehouseId: warehouse.id, warehouseName: warehouse.value } : {};
}

/** The company's own currency where freight is paid in it, else the one with the lowest id. */
async function defaultFreightCurrency({
  freightCurrencyId,
}: StockInDocumentModule): Promise<StockInDocumentModule> {
  const ids = stockInLogisticsCurrencyIds();
  if (!stockInLogisticsFundsEnabled() || trimmedText(freightCurrencyId) !== '') return {};
  const own = firstConfigText(readFixedConfig, ['config.currency', 'currency']);
  // The ids are copied because sort works in place, and the list is still needed in its own order
  // for the request.
  const chosen = ids.includes(own) ? own : [...ids].sort(byId)[0];
  const currencies = await fetchInstockCurrenciesByIds(ids).catch(() => []);
  // A currency that the server doesn't return can't be proposed, as its name would be missing.
  const currency = currencies.find(({ id }) => id === chosen);
  return currency ? { freightCurrencyId: currency.id, freightCurrencyName: currency.value } : {};
}

function byId(a: string, b: string): number {
  const [first, second] = [Number(a), Number(b)];
  // Ids that are numbers go by value, so 3 comes before 12; if either is no number, both are
  // compared as text.
  if (Number.isFinite(first) && Number.isFinite(second)) return first - second;
  return a < b ? -1 : Number(a > b);
}
