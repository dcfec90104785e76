import { fetchInstockCurrenciesByIds } from '#/instock-lookups/instockLookups';
import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { createStockInDraft } from '../stockInCreateDefaults';
import { getStorageProductSupplier } from '../storageLookups';
import { noOption, type StorageEditLine } from './storageEditLine';

export type LineSupplier = Pick<StorageEditLine, 'factory' | 'currency'>;

export const noSupplier: LineSupplier = { factory: noOption, currency: noOption };

/** With the currency in which the supplier is paid, else that of a new stock-in. */
export async function lineSupplierOf({
  id,
  comp_name,
  currency_id,
}: SupplierCandidate): Promise<LineSupplier> {
  const currencyId = isUsableCurrencyId(currency_id) ? currency_id : createStockInDraft().currencyId;
  // Its name is only shown.
  const [currency] = await fetchInstockCurrenciesByIds([currencyId]).catch(() => []);
  return {
    factory: { id, value: comp_name },
    currency: { id: currencyId, value: currency?.value ?? '' },
  };
}

/** A product's price on the phone is in the company's own currency: a supplier who is paid in another one has to be asked. */
export function priceOnPhone(price: string, { currency }: LineSupplier): string {
  const own = firstConfigText(readFixedConfig, ['config.currency', 'currency']);
  return currency.id === '' || currency.id === own ? price : '';
}

/** For companies whose products belong to one supplier each. */
export async function supplierOfProduct(productId: string): Promise<LineSupplier> {
  const supplier = await getStorageProductSupplier(productId);
  return supplier ? lineSupplierOf(supplier) : noSupplier;
}
