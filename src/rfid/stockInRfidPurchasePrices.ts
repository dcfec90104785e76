/*
 * Fills in the currencies of stock-in lines, asks the server for purchase prices, and puts prices
 * on goods that are taken over into an order. Currencies come from the phone's database, with the
 * order's own lines to fall back on; prices come from the server, singly or as a list. The list's
 * product-to-price map has the form that applyStockInRfidImportedPrices takes as its overrides.
 * Lines are never changed in place: where something differs, a copy is returned.
 */
import { executeSql } from '#/bridge/nativeHelpers';
import { rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import { namedSqlList } from '#/data/namedSqlList';
import { Network } from '#/network/Network';
import { currencySymbolForIdOrNo, firstCurrencyText, isUsableCurrencyId } from '#/order/lines/currencies';
import { frequentValue } from '#/order/lines/frequentValue';
import type { OrderItem } from '#/order/lines/OrderItem';
import { orderLineAmount } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { presentNumberValue } from '#/order/lines/orderValueHelpers';
import { fetchStockInProductPrice } from '#/order/lines/stockInProductPrice';
import { groupedBy } from '#/utils/groupedBy';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { hasCurrency } from './StockInRfidMergeIndex';

/** What goods cost in a stock-in order, and in which currency: each supplier has its own. */

type Currency = Pick<OrderItem, 'currencyId' | 'currencyName' | 'currencySymbol'>;

/**
 * Lines that name no currency get their supplier's own, since prices come in that one; where it has none, that of its
 * other lines. The very list when nothing was missing.
 */
export async function hydrateStockInRfidItemCurrencies(
  lines: readonly OrderItem[],
): Promise<readonly OrderItem[]> {
  // First what the lines themselves tell: for each supplier, the first line with a currency
  // counts.
  const currencies = new Map<string, Currency>();
  for (const line of lines) {
    const supplier = trimmedText(line.supplierId);
    if (supplier !== '' && hasCurrency(line) && !currencies.has(supplier)) currencies.set(supplier, line);
  }
  // Only suppliers of lines that lack a currency are looked up, so a complete order causes no
  // query.
  const incomplete = lines
    .filter(line => !hasCurrency(line))
    .map(({ supplierId }) => trimmedText(supplierId));
  try {
    // Set after those of the lines, so the supplier's own currency replaces what another line
    // said. If the query fails, the entries from the lines are still there.
    for (const [supplier, currency] of await fetchStockInSupplierCurrencies(incomplete)) {
      currencies.set(supplier, currency);
    }
  } catch (error) {
    console.warn('[stockInRfidImportedPrice] fetch supplier currency failed:', error);
  }
  const filled = lines.map(line => withCurrency(line, currencies.get(trimmedText(line.supplierId))));
  // Comparing by identity works because withCurrency hands back the same object when it has
  // nothing to add.
  return filled.some((line, at) => line !== lines[at]) ? filled : lines;
}

/**
 * Adds what is missing and keeps what the line has. A line with id 9 whose supplier uses id 1 is
 * returned untouched, while a line with id 1 and no name gets the name and symbol.
 */
function withCurrency(line: OrderItem, currency: Currency | undefined): OrderItem {
  if (!currency) return line;
  const currencyId = firstCurrencyText(line.currencyId, currency.currencyId);
  // The name of one currency must not stand by the id of another.
  if (currencyId !== trimmedText(currency.currencyId)) return line;
  const currencyName = firstCurrencyText(line.currencyName, currency.currencyName);
  const currencySymbol = firstTextValue(line.currencySymbol, currency.currencySymbol);
  const isSame =
    line.currencyId === currencyId &&
    line.currencyName === currencyName &&
    line.currencySymbol === currencySymbol;
  return isSame ? line : { ...line, currencyId, currencyName, currencySymbol };
}

async function fetchStockInSupplierCurrencies(suppliers: readonly string[]): Promise<Map<string, Currency>> {
  // Blank ids and '0' mean no supplier, and repeated ones are asked for once.
  const ids = [...new Set(suppliers.map(trimmedText))].filter(id => id !== '' && id !== '0');
  // An empty list would leave nothing to put between the brackets of IN.
  if (ids.length === 0) return new Map();
  const { placeholders, params } = namedSqlList('supplierId', ids);
  const answer = await executeSql(
    `SELECT supplier.id AS supplier_id, supplier.currency_id AS currency_id,
       currency.currency_no AS currency_name, currency.currency_symbol AS currency_symbol
     FROM company AS supplier LEFT JOIN currency ON currency.id = supplier.currency_id
     WHERE supplier.id IN (${placeholders})`,
    params,
  );
  return new Map(
    rowsOfAnswer(answer).flatMap((row): [string, Currency][] => {
      const supplier = trimmedText(row.supplier_id);
      const currencyId = trimmedText(row.currency_id);
      // Suppliers without a usable currency are left out of the map, so the currency of their
      // other lines can stand.
      if (supplier === '' || !isUsableCurrencyId(currencyId)) return [];
      // The LEFT JOIN also returns suppliers whose currency has no row of its own; the id then
      // serves as the name, and the symbol is looked up by name first, then by id.
      const currencyName = trimmedText(row.currency_name) || currencyId;
      const currencySymbol =
        trimmedText(row.currency_symbol) ||
        currencySymbolForIdOrNo(currencyName) ||
        currencySymbolForIdOrNo(currencyId);
      return [[supplier, { currencyId, currencyName, currencySymbol }]];
    }),
  );
}

/** What the supplier takes for a product, in the supplier's currency. */
export async function fetchStockInRfidAssociationPurchasePrice({
  productId,
  supplierId,
}: {
  productId: string;
  supplierId?: string;
}): Promise<number | undefined> {
  // Stays empty when the supplier has no currency or the look-up fails; the price is asked for all
  // the same.
  let currencyId = '';
  try {
    // One supplier was asked for, so the map holds one entry at most.
    const [currency] = (await fetchStockInSupplierCurrencies([trimmedText(supplierId)])).values();
    currencyId = currency?.currencyId ?? '';
  } catch (error) {
    console.warn('[stockInRfidImportedPrice] fetch association supplier currency failed:', error);
  }
  const { ok, price } = await fetchStockInProductPrice({ productId, supplierId, currencyId });
  return ok ? price : undefined;
}

/** By product id; those without a price are missing. */
export async function fetchStockInRfidAssociationPurchasePriceList(wanted: {
  productIds: readonly string[];
  supplierId: string;
  currencyId: string;
}): Promise<{ requestSucceeded: boolean; prices: Map<string, number> }> {
  // The ids travel as one comma-separated text, so blanks and repeats are taken out first.
  const productIds = [...new Set(wanted.productIds.map(trimmedText))].filter(id => id !== '');
  // Nothing to ask is a success with no prices, which callers can tell from a failed request.
  if (productIds.length === 0) return { requestSucceeded: true, prices: new Map() };
  const { ok, body } = await Network.session.post('/App/getInsockPriceList', {
    body: {
      product_id: productIds.join(','),
      factory_id: trimmedText(wanted.supplierId),
      currency_id: trimmedText(wanted.currencyId),
    },
    bodyFormat: 'formUrlEncoded',
    logError: false,
    showLoading: false,
    showToast: false,
  });
  if (!ok || !body) return { requestSucceeded: false, prices: new Map() };
  const prices = new Map<string, number>();
  for (const row of firstRows([body.rs, body.list, body.rows, body.data])) {
    const productId = trimmedText(row.product_id);
    const price = purchasePriceOf(row);
    // If a product comes twice, its later row counts.
    if (productId !== '' && price !== undefined) prices.set(productId, price);
  }
  return { requestSucceeded: true, prices };
}

type PriceRow = Record<string, unknown>;

/** Servers differ in where they put the list, and in its form. */
function firstRows(places: readonly unknown[]): PriceRow[] {
  // The first place that yields rows wins; places are not merged. Together with rowsAt this goes
  // down through nested wrappers until rows turn up.
  return places.map(rowsAt).find(rows => rows.length > 0) ?? [];
}

function rowsAt(place: unknown): PriceRow[] {
  if (Array.isArray(place)) return place.filter(isRecord);
  if (!isRecord(place)) return [];
  // The wrappers' names are tried before keys are read as product ids. { rows: [{ product_id: 12
  // }] } gives that inner row, whereas { 12: '25.5' } has no such wrapper and becomes a row for
  // product 12.
  const inner = firstRows([place.list, place.rows, place.data]);
  return inner.length > 0
    ? inner
    : Object.entries(place).flatMap(([productId, value]) => mappedRow(productId, value));
}

/** One entry of a map from product to price, or to a row. */
function mappedRow(productId: string, value: unknown): PriceRow[] {
  // The row's own product_id goes before the key it stood under.
  if (isRecord(value)) return [{ ...value, product_id: value.product_id ?? productId }];
  // The check of the type keeps flags and nested lists from being read as prices.
  const isPrice = (typeof value === 'number' || typeof value === 'string') && numberOf(value) !== undefined;
  return isPrice ? [{ product_id: productId, dml_instock_price: value }] : [];
}

function purchasePriceOf(row: PriceRow): number | undefined {
  // Only null or undefined passes on to the next field. A blank text ends the search, and the row
  // then has no price.
  return numberOf(row.edml_instock_price ?? row.dml_instock_price ?? row.instock_price ?? row.price);
}

/** Blanks are no price. */
function numberOf(value: unknown): number | undefined {
  return presentNumberValue(trimmedText(value));
}

/** Goods that are taken over cost what the server says, else what the same goods mostly cost on this order. */
export function applyStockInRfidImportedPrices(
  orderLines: readonly OrderItem[],
  imported: readonly OrderItem[],
  { priceOverrides }: { priceOverrides?: ReadonlyMap<string, number> } = {},
): OrderItem[] {
  // Lines without a full key all land under ''. That group is removed, or goods with missing ids
  // would take each other's prices.
  const ownLines = groupedBy(orderLines, itemMatchKey);
  ownLines.delete('');
  return imported.map(line => {
    // In order: the server's price, the order's usual price, the line's own, else 0. A server
    // price of 0 counts, since ?? skips only what is absent.
    const price =
      priceOverrides?.get(trimmedText(line.productId)) ??
      mostFrequentHighestPrice(ownLines.get(itemMatchKey(line)) ?? []) ??
      (Number(line.price) || 0);
    const quantity = Number(line.quantity) || 0;
    // Missing, zero or negative counts as 1, so that it leaves the amount as it is.
    const capability = Number(line.capability) > 0 ? Number(line.capability) : 1;
    // Kept between 0 and 100: 150 becomes 100, so an amount can't turn negative through its
    // discount, and a negative discount becomes 0.
    const discount = Number(line.discount) > 0 ? Math.min(100, Number(line.discount)) : 0;
    return {
      ...line,
      price,
      priceText: `${price}×${quantity}`,
      amount: orderLineAmount(quantity, capability, price, discount),
    };
  });
}

/** Of equally frequent prices the highest. */
export function mostFrequentHighestPrice(rows: readonly { price?: unknown }[]): number | undefined {
  // Unreadable prices go before the counting, so they can't be the most frequent. For 10, 12, 12,
  // 10 the tie is settled as 12; with nothing left the result is undefined.
  const prices = rows.map(({ price }) => numberOf(price)).filter(price => price !== undefined);
  return frequentValue(prices, (a, b) => Math.max(a, b));
}

/** Empty for goods that match no others. */
function itemMatchKey(line: OrderItem): string {
  const { productId, colorId, sizeId, supplierId, currencyId } = line;
  // Colour and size may be blank: product 12 of supplier 7 in currency 1 then has the key
  // 12###7#1, and matches only goods that lack both as well.
  if ([productId, supplierId, currencyId].some(id => trimmedText(id) === '')) return '';
  return [productId, colorId, sizeId, supplierId, currencyId]
    .map(id => trimmedText(id).toUpperCase())
    .join('#');
}
