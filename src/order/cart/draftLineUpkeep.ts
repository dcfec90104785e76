/*
 * Keeps an order's lines complete and in step with their products. One part drops lines whose
 * colour or size the product has lost, and returns a patch for the caller to apply. The other
 * fills in missing currency names, symbols and suppliers of stock-in orders: each run picks the
 * lines in need, compares their signature with the last one asked about, reads, and then completes
 * the draft as it is by then. Completing a line returns the very same object when there is nothing
 * to add, and that is how the upkeep knows not to report a change. Without this, a page that calls
 * run after each change would go round in circles.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { type CartProduct, productSupplierData } from '#/order/lines/cartProduct';
import {
  type CurrencyOption,
  currencySymbolForIdOrNo,
  fetchSalesOrderCurrenciesByIds,
  isUsableCurrencyId,
  type SqlRunner,
} from '#/order/lines/currencies';
import { isLockedByFunds, type OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { buildOrderSummaryPatch } from '#/order/lines/orderTotals';
import type { ProductOptionChanges } from '#/products/productTypes';
import { latestOnly } from '#/utils/latestOnly';
import { trimmedText } from '#/utils/textOf';
import type { OrderProductCart } from './OrderProductCart';

/** What an order's lines need while nobody enters products. */

/** A product has lost colours or sizes: so does the order. Undefined when none of its lines is about them. */
export function removedOptionsPatch(
  config: OrderWorkflowConfig,
  draft: OrderDraft,
  product: Pick<CartProduct, 'id' | 'productNo'>,
  { removeColorIds, removeSizeIds }: ProductOptionChanges,
): OrderDraftPatch | undefined {
  // A line without a colour or size has an undefined id, which never counts as removed.
  const isRemoved = (ids: readonly string[], id: string | undefined) => id !== undefined && ids.includes(id);
  // A line stays if any of the three holds: it is locked, it is about another product, or neither
  // its colour nor its size is gone. The product number is compared only where the line has no
  // product id.
  const items = draft.items.filter(
    line =>
      isLockedByFunds(line) ||
      !(line.productId ? line.productId === product.id : line.productNo === product.productNo) ||
      !(isRemoved(removeColorIds, line.colorId) || isRemoved(removeSizeIds, line.sizeId)),
  );
  // Filtering can only shorten the list, so equal lengths mean that no line has left.
  return items.length < draft.items.length ? buildOrderSummaryPatch(config, items, draft) : undefined;
}

export interface StockInUpkeepPage {
  config: OrderWorkflowConfig;
  getDraft(): OrderDraft;
  onDraftChange?(patch: OrderDraftPatch): void;
  executeSql: SqlRunner;
  cart: Pick<OrderProductCart, 'getProductById' | 'getProductByNo'>;
}

/** Stock-in orders: lines come from many sources, and some lack the supplier or the currency's name. */
export interface StockInLineUpkeep {
  /** To be called whenever the order has changed. */
  run(page: StockInUpkeepPage): void;
  stop(): void;
}

/**
 * The signatures live as long as the returned object, so a page has to keep one and call it again,
 * not create one for each change.
 */
export function createStockInLineUpkeep(): StockInLineUpkeep {
  const currencies = latestOnly();
  const suppliers = latestOnly();
  /** The lines that were last asked about: what isn't found isn't asked for again. */
  let askedCurrencies = '';
  let askedSuppliers = '';

  /** Lines may have changed while the answer was on its way. */
  function complete(page: StockInUpkeepPage, completed: (line: OrderItem) => OrderItem): void {
    // The draft is read here, after the answer, and not handed over from before the request: a
    // patch built on the older lines would undo what was entered meanwhile.
    const draft = page.getDraft();
    const items = draft.items.map(completed);
    // Compares by identity, so the function passed in must return an untouched line itself and not
    // a copy.
    if (items.every((line, at) => line === draft.items[at])) return;
    page.onDraftChange?.(buildOrderSummaryPatch(page.config, items, draft));
  }

  async function fillStockInLineCurrencies(page: StockInUpkeepPage): Promise<void> {
    const lines = page.getDraft().items.filter(orderItemNeedsCurrencyMetadata);
    // Name and symbol are part of the signature, quantity and price are not: entering a quantity
    // doesn't cause another look-up.
    const asked = signatureOf(lines, line => [
      line.id,
      line.productId,
      line.currencyId,
      line.currencyName,
      line.currencySymbol,
    ]);
    if (asked === askedCurrencies) return;
    // Set before the request, so that a further run during the wait finds it and doesn't ask
    // twice. It is also set when no line is in need, which lets the same lines be asked about
    // again if they come back.
    askedCurrencies = asked;
    if (lines.length === 0) return;
    const isCurrent = currencies.next();
    // A failed look-up clears the signature only if it is still its own; otherwise it would wipe
    // out the mark of a later one.
    try {
      // Ten lines in one currency ask for one id. The ids are trimmed here and again when the
      // answers are matched, so both sides agree.
      const ids = [...new Set(lines.map(({ currencyId }) => trimmedText(currencyId)))];
      const found = new Map(
        (await fetchSalesOrderCurrenciesByIds(page.executeSql, ids)).map(currency => [currency.id, currency]),
      );
      if (isCurrent()) complete(page, line => withCurrency(line, found.get(trimmedText(line.currencyId))));
    } catch {
      // The next change of the order tries again.
      if (askedCurrencies === asked) askedCurrencies = '';
    }
  }

  async function fillStockInLineSuppliers(page: StockInUpkeepPage): Promise<void> {
    const lines = page.getDraft().items.filter(lacksSupplier);
    // No currency in here: which product is read depends on the id and number alone.
    const asked = signatureOf(lines, line => [line.id, line.productId, line.productNo]);
    // Unlike with currencies, an empty list leaves the earlier signature in place.
    if (lines.length === 0 || asked === askedSuppliers) return;
    askedSuppliers = asked;
    const isCurrent = suppliers.next();
    const productOf = ({ productId, productNo }: OrderItem) => {
      const id = trimmedText(productId);
      return id ? page.cart.getProductById(id) : page.cart.getProductByNo(trimmedText(productNo));
    };
    try {
      // If one read rejects, none of the lines is completed in this round. The signature stays, so
      // the same lines aren't read again until their list changes.
      const found = await Promise.all(lines.map(async line => [line.id, await productOf(line)] as const));
      const products = new Map(found);
      if (isCurrent()) complete(page, line => withSupplier(line, products.get(line.id), page.getDraft()));
    } catch (error) {
      // The order can do without.
      console.warn('[draftLineUpkeep]', error);
    }
  }

  return {
    run(page) {
      if (page.config.orderType !== 'stock-in-order' || !page.onDraftChange) return;
      // Neither is waited for. They may end in either order, as each completes the draft that it
      // finds then and so keeps what the other has filled in.
      void fillStockInLineCurrencies(page);
      void fillStockInLineSuppliers(page);
    },
    stop() {
      currencies.cancel();
      suppliers.cancel();
    },
  };
}

/**
 * No lines give the empty text, which is also the starting value, so an order with nothing to fill
 * returns at once.
 */
function signatureOf(lines: readonly OrderItem[], fields: (line: OrderItem) => unknown[]): string {
  return lines.length > 0 ? JSON.stringify(lines.map(fields)) : '';
}

/** A line that was read elsewhere may carry the currency's id in place of its name. */
export function orderItemNeedsCurrencyMetadata(line: OrderItem): boolean {
  return (
    isUsableCurrencyId(line.currencyId) &&
    (lacksCurrencyName(line) || trimmedText(line.currencySymbol) === '')
  );
}

/**
 * Digits alone count as no name: with currency id "3", the names "", "3" and "12" are all
 * replaced, while "US-Dollar" stays.
 */
function lacksCurrencyName({ currencyId, currencyName }: OrderItem): boolean {
  const name = trimmedText(currencyName);
  return name === '' || name === trimmedText(currencyId) || /^\d+$/.test(name);
}

function withCurrency(line: OrderItem, currency: CurrencyOption | undefined): OrderItem {
  // Asked once more because the line may have got its name and symbol, or another currency, during
  // the look-up.
  if (!currency || !orderItemNeedsCurrencyMetadata(line)) return line;
  const currencyName = lacksCurrencyName(line) ? currency.value : line.currencyName;
  // The line's own symbol goes first, then the one found, and last the one that belongs to the
  // name.
  const currencySymbol = firstTextValue(
    line.currencySymbol,
    currency.symbol,
    currencySymbolForIdOrNo(currencyName),
  );
  // A currency found without anything new to tell must not yield a copy, or the order would count
  // as changed.
  const isComplete = currencyName === line.currencyName && currencySymbol === line.currencySymbol;
  return isComplete ? line : { ...line, currencyName, currencySymbol };
}

/**
 * A supplier's name without an id is enough for the line to be left alone.
 */
function lacksSupplier({ supplierId, supplierName }: OrderItem): boolean {
  return firstTextValue(supplierId, supplierName) === '';
}

function withSupplier(
  line: OrderItem,
  product: CartProduct | null | undefined,
  draft: OrderDraft,
): OrderItem {
  const supplier = product && productSupplierData(product);
  if (!supplier || !lacksSupplier(line) || !(supplier.supplierId || supplier.supplierName)) return line;
  // Of one source alone: the name of one currency must not stand by the symbol of another.
  const currency = [
    line,
    {
      currencyId: supplier.supplierCurrencyId,
      currencyName: supplier.supplierCurrencyName,
      currencySymbol: supplier.supplierCurrencySymbol,
    },
    draft,
  ].find(({ currencyId }) => trimmedText(currencyId) !== '');
  // All three currency fields come from the first source that has an id: line, product, then
  // order. With nothing on the line, "3"/"USD" from the product and "2"/"EUR"/"€" on the order,
  // the line gets "3", "USD" and no symbol.
  return {
    ...line,
    supplierId: supplier.supplierId,
    supplierName: supplier.supplierName,
    currencyId: currency?.currencyId,
    currencyName: currency?.currencyName,
    currencySymbol: currency?.currencySymbol,
  };
}
