import { rowToProduct } from '#/order/lines/cartProduct';
import { type ConfigReader, firstSetValue } from '#/order/lines/configReading';
import { configEnabledByNonZero, numberValue } from '#/order/lines/orderValueHelpers';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';
import type { ProductPriceField } from './productListSql';
import type { ProductListItem, ProductStockInPrice } from './productTypes';

type Row = Record<string, unknown>;

export function rowToProductListItem(row: Row, stockInPrices?: ProductStockInPrice[]): ProductListItem {
  const product = rowToProduct(row);
  return {
    ...product,
    imageFileUrl: product.imageFileUrl ?? '',
    ...(stockInPrices && { stockInPrices }),
  };
}

/** Each page row with what was asked for it afterwards. */
export function enrichedRows(pageRows: readonly Row[], enrichment: readonly Row[]): Row[] {
  const further = new Map(enrichment.map(row => [trimmedText(row.id), row]));
  return pageRows.map(row => ({ ...row, ...further.get(trimmedText(row.id)) }));
}

/** The column of the list price; prices of several kinds of customers begin with the retail price. */
export function productPriceField(read: ConfigReader, isConfigLoaded: boolean): ProductPriceField {
  if (!isConfigLoaded) return 'retail_price';
  const severalClients = firstSetValue(read, ['config.multi_client', 'multi_client']);
  return configEnabledByNonZero(severalClients) ? 'retail_price' : 'sale_price';
}

/** The currencies in which suppliers' prices are shown: a list, its JSON text, or ids between commas. */
export function stockInCurrencyIds(read: ConfigReader): string[] {
  const value = firstSetValue(read, [
    'config.multi_product_instock_currency',
    'multi_product_instock_currency',
  ]);
  const ids = Array.isArray(value) ? value : (jsonList(trimmedText(value)) ?? trimmedText(value).split(','));
  return [...new Set(ids.map(trimmedText))].filter(id => id !== '');
}

function jsonList(text: string): unknown[] | undefined {
  if (!text.startsWith('[')) return undefined;
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

/** The prices of each product, its currencies in the order of the configuration. */
export function stockInPricesByProductId(
  rows: readonly Row[],
  currencyIds: readonly string[],
): Map<string, ProductStockInPrice[]> {
  const rowsOfProducts = groupedBy(rows, row => trimmedText(row.product_id));
  return new Map(
    [...rowsOfProducts].map(([productId, ofProduct]) => [
      productId,
      currencyIds.flatMap(currencyId => {
        const row = ofProduct.find(({ currency_id }) => trimmedText(currency_id) === currencyId);
        if (!row) return [];
        const currencySymbol = trimmedText(row.currency_symbol) || trimmedText(row.currency_no);
        return [{ currencyId, currencySymbol, price: numberValue(row.price) }];
      }),
    ]),
  );
}

/** Unchanged products keep their identity, and an unchanged list its own: then nothing is drawn anew. */
export function reuseItems(shown: readonly ProductListItem[], loaded: ProductListItem[]): ProductListItem[] {
  const known = new Map(shown.map(item => [item.id, item]));
  const items = loaded.map(item => {
    const earlier = known.get(item.id);
    return earlier && JSON.stringify(earlier) === JSON.stringify(item) ? earlier : item;
  });
  const isSame = items.length === shown.length && items.every((item, at) => item === shown[at]);
  return isSame ? (shown as ProductListItem[]) : items;
}
