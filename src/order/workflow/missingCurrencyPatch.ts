import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { type ConfigReader, firstConfigText } from '#/order/lines/configReading';
import {
  isUsableCurrencyId,
  resolveSalesOrderDefaultCurrency,
  splitSalesOrderCurrencyIds,
} from '#/order/lines/currencies';
import { isPaidThroughAccount } from '#/order/lines/salesOrderPolicies';

/** A new order in no currency, or in one that the company doesn't sell in, gets the default one. */
export function missingCurrencyPatch(draft: OrderDraft, read: ConfigReader): OrderDraftPatch | undefined {
  const { kind } = draft.document;
  // Goods are bought in the supplier's currency.
  if (kind === 'stock-in-order') return undefined;
  const { id, symbol } = resolveSalesOrderDefaultCurrency(read);
  if (!isUsableCurrencyId(id) || isCurrencyInUse(draft, read)) return undefined;
  return {
    currencyId: id,
    currencyName: id,
    currencySymbol: symbol,
    ...(kind === 'return-order' && { relatedSalesOrders: [] }),
  };
}

function isCurrencyInUse(draft: OrderDraft, read: ConfigReader): boolean {
  const { currencyId, document } = draft;
  if (!isUsableCurrencyId(currencyId)) return false;
  const { extensions } = document;
  // The amounts were taken over in that currency, and nobody converts them.
  const isTakenOver =
    extensions['sales.sourceWarehouseAssigned'] === true || extensions['sales.isAppOrderTransform'] === true;
  if (isTakenOver || isPaidThroughAccount(draft)) return true;
  const sold = splitSalesOrderCurrencyIds(
    firstConfigText(read, ['config.client_currency', 'client_currency']),
  );
  return sold.length === 0 || sold.includes(currencyId.trim());
}
