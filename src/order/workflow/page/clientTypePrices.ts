/*
 * Finds the prices of a customer's type and notes on each line how its own price compares. A
 * refresh first lets takeUp work out which lines differ from the last order seen, then lookUp gets
 * their prices from the cache or the database, and the results are laid over the draft as it is by
 * then. Each instance keeps the cache, the last order and the keys of waiting lines between calls.
 * Waiting keys are cleared only after success, so a failed or overtaken refresh is made up for by
 * the next one.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { namedSqlList, type SqlRunner } from '#/order/lines/currencies';
import { type OrderItem, orderItemKey } from '#/order/lines/OrderItem';
import { cartPriceCompareResult } from '#/order/lines/saleInfo';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';

/** By product; undefined for a product without a price for the customer's type. */
export type ClientTypePrices = ReadonlyMap<string, number | undefined>;

/** For whom and in which currency prices are compared. */
export interface ClientTypePriceScope {
  clientTypeId: string;
  currencyId: string;
}

/** What decides whether lines must be compared anew. */
export interface ComparedOrder {
  mode: OrderMode;
  scope: ClientTypePriceScope;
  draft: OrderDraft;
  /** Restored: what its lines say was worked out before. */
  isPreserved: boolean;
}

const LARGEST_QUERY = 400;

interface Cache {
  key: string;
  /**
   * Promises rather than values, so a lookup that starts while a product is being read waits for
   * the same query.
   */
  prices: Map<string, Promise<number | undefined>>;
}

/** Compares the lines of sales and return orders with the prices of the customer's type. */
export function createClientTypePrices() {
  let cache: Cache | undefined;
  let last: { order: ComparedOrder; key: string } | undefined;
  let pending = new Set<string>();
  const refreshes = latestOnly();

  function cacheFor(key: string): Cache {
    // Only one scope is held at a time; another customer type or currency discards all prices.
    if (cache?.key !== key) cache = { key, prices: new Map() };
    return cache;
  }

  /** Null when the prices can't be read. */
  async function lookUp(
    lines: readonly OrderItem[],
    scope: ClientTypePriceScope,
    executeSql: SqlRunner,
  ): Promise<ClientTypePrices | null> {
    const key = keyOf(scope);
    // Must be asked before cacheFor, after which the key always matches. Under a new scope the
    // lines may still carry prices of the former type, and those must not fill the new cache.
    const isKnown = cache?.key === key;
    const used = cacheFor(key);
    const { prices } = used;
    for (const { productId, clientTypePrice } of lines) {
      if (!isKnown || !productId || prices.has(productId) || !Number.isFinite(clientTypePrice)) continue;
      prices.set(productId, Promise.resolve(clientTypePrice));
    }
    const productIds = [...new Set(lines.map(line => line.productId ?? ''))].filter(Boolean);
    const missing = productIds.filter(id => !prices.has(id));
    // 401 missing products make two queries, of 400 and of 1.
    for (let start = 0; start < missing.length; start += LARGEST_QUERY) {
      const chunk = missing.slice(start, start + LARGEST_QUERY);
      const answer = readPrices(chunk, scope, executeSql);
      // The promises are stored before anything is awaited, which keeps overlapping lookups from
      // reading a product twice.
      for (const id of chunk) {
        prices.set(
          id,
          answer.then(found => found.get(id)),
        );
      }
    }
    try {
      const found = await Promise.all(productIds.map(async id => [id, await prices.get(id)] as const));
      return new Map(found);
    } catch (error) {
      console.warn('[OrderPage] client type prices', error);
      // A rejected promise left in the cache would fail every later lookup of its product. The
      // check spares a newer cache that another scope has put in place meanwhile.
      if (cache === used) cache = undefined;
      return null;
    }
  }

  /** Marks the lines that wait for a comparison; what a loaded or restored order says stands until it changes. */
  function takeUp(order: ComparedOrder): boolean {
    const { draft, mode } = order;
    const key = keyOf(order.scope);
    // A change of mode counts as opening another order.
    const former = last?.order.mode === mode ? last : undefined;
    last = { order, key };
    if (!draft.customerId) {
      pending = new Set();
      return false;
    }
    const isPreserved =
      mode === 'edit' || order.isPreserved || Boolean(draft.document.modules.sales?.sourceOrderType);
    // On first sight such an order only becomes the baseline. The empty cache under its key lets
    // later lookups take over the prices its lines already carry.
    if (isPreserved && !former) {
      cache = { key, prices: new Map() };
      pending = new Set();
      return false;
    }
    // With another customer or scope there are no former lines to match, so all of them wait for a
    // comparison, even those of a loaded order.
    const isSameCustomer = former?.key === key && former.order.draft.customerId === draft.customerId;
    const before = isSameCustomer ? former.order.draft.items : [];
    if (before === draft.items) return pending.size > 0;
    const known = new Map(before.map(line => [orderItemKey(line), line]));
    for (const line of draft.items) {
      const old = known.get(orderItemKey(line));
      // In a loaded or restored order only a different price counts, say 5 becoming 3. In a new
      // one any replaced line object does.
      const isSame = isPreserved ? old?.price === line.price : old === line;
      if (!isSame) pending.add(orderItemKey(line));
    }
    return pending.size > 0;
  }

  return {
    lookUp,

    /** The lines with their new comparisons; undefined when there is nothing to change, or a later call has taken over. */
    async refresh(
      order: ComparedOrder,
      executeSql: SqlRunner,
      getDraft: () => OrderDraft,
    ): Promise<OrderItem[] | undefined> {
      // Taken before the first wait, and even when nothing turns out to be pending, so an older
      // refresh can't write its result over a newer state.
      const isLatest = refreshes.next();
      if (!takeUp(order)) return undefined;
      const isPending = (line: OrderItem) => pending.has(orderItemKey(line));
      const targets = order.draft.items.filter(isPending);
      const prices = await lookUp(targets, order.scope, executeSql);
      if (!prices || !isLatest()) return undefined;
      const compared = new Set(targets.map(orderItemKey));
      pending = new Set();
      // The draft may have changed during the query, so its present lines are used and matched by
      // key. A line's present price is what gets compared.
      return getDraft().items.map(line =>
        compared.has(orderItemKey(line)) && line.productId
          ? comparedLine(line, prices.get(line.productId))
          : line,
      );
    },

    /** Drops a refresh that is under way. */
    cancel: refreshes.cancel,

    /** The order isn't ready: the next one counts as just opened. */
    reset() {
      refreshes.cancel();
      last = undefined;
      pending = new Set();
    },
  };
}

function keyOf({ clientTypeId, currencyId }: ClientTypePriceScope): string {
  // Quoting keeps the pair apart: '1' with '23' and '12' with '3' give different keys, where plain
  // joining would not.
  return JSON.stringify([clientTypeId, currencyId]);
}

function comparedLine(line: OrderItem, clientTypePrice: number | undefined): OrderItem {
  const compareResult = cartPriceCompareResult(Number(line.price), clientTypePrice);
  // Returning the same object matters: a new one would count as a changed line in the next refresh
  // of a new order.
  const isSame = line.clientTypePrice === clientTypePrice && line.compareResult === compareResult;
  return isSame ? line : { ...line, clientTypePrice, compareResult };
}

async function readPrices(
  productIds: readonly string[],
  { clientTypeId, currencyId }: ClientTypePriceScope,
  executeSql: SqlRunner,
): Promise<Map<string, number | undefined>> {
  const prices = new Map<string, number | undefined>();
  // Without a type or currency there is nothing to ask for, and each product counts as having no
  // price.
  if (!clientTypeId || !currencyId) return prices;
  const { placeholders, params } = namedSqlList('productId', productIds);
  const answer = await executeSql(
    `SELECT product_id, price FROM product_price_extend WHERE type=2 AND client_type=:clientTypeId AND currency_id=:currencyId AND product_id IN (${placeholders}) ORDER BY id ASC`,
    { ...params, clientTypeId, currencyId },
    { scene: 'order-selected-client-type-prices' },
  );
  for (const row of normalizeSqlRows(answer)) {
    const id = trimmedText(row.product_id);
    const price = trimmedText(row.price) === '' ? Number.NaN : Number(row.price);
    // The first row of a product decides, which is the one with the lowest id. If its price is
    // blank, the product has none, even when a later row says 7.
    if (!prices.has(id)) prices.set(id, Number.isFinite(price) ? price : undefined);
  }
  return prices;
}
