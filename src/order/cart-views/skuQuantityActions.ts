/*
 * Carries out the presses and entries on a product's quantities, by size, colour, pack or carton.
 * Each action asks for the latest cart, works out the quantity wanted, holds it against digits or
 * stock where that applies, and then lets the cart make the change. Single sizes end in takeOver,
 * which compares the outcome with what was held and marks the next row for taking the quantity
 * over; packs end in setFitQuantities, which changes several sizes in one call. Most refusals are
 * told by toast here, so callers need only the boolean.
 */
import type { CartonSplitFailure, LiveCart } from '#/order/cart/OrderProductCart';
import { type ProductFitEntry, resolveProductFitQuantityUpdates } from '#/order/cart/productFit';
import { maxPurchaseMessage } from '#/order/form/selectedItemEditor';
import {
  type QuantityValidationMode,
  saleQuantityError,
  sumOrderQuantities,
} from '#/order/lines/orderArithmetic';
import { type ProductConfig, saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuRow } from '#/order/lines/skuRow';
import { showToast } from '#/store/showToast';
import { skuQuantityExceedsMaxDigits, skuQuantityMaxDigitsMessage } from '#/ui/numberpad/skuQuantityRules';
import {
  colorFitEntries,
  colorQuantity,
  countsSavedQuantity,
  skuQuantity,
  skuStockLimitOf,
} from './cartFigures';
import { type CartSkuSection, nextSkuRow } from './cartLayout';
import type { CartSkuDynamicStore } from './cartSkuDynamicStore';

/** The product whose quantities are being entered, and what holds for them. */
export interface CartQuantityScope {
  /** Asked anew with every press: the last one may not have been drawn yet. */
  live: LiveCart;
  productId: string;
  displayConfig: ProductConfig;
  /** As listed. */
  rows: readonly SkuRow[];
  /** The sizes of the product's pack; empty where it is sold without. */
  fitEntries: readonly ProductFitEntry[];
  /**
   * When off, quantities pass withinStock as they are and packs are filled without regard to
   * stock.
   */
  stockLimitEnabled: boolean;
  /**
   * Receives the row to which the last quantity is offered.
   */
  marks: CartSkuDynamicStore;
}

// What a press does. False: nothing came of it.

export function addSku(scope: CartQuantityScope, row: SkuRow): boolean {
  const cart = scope.live.latest();
  const held = skuQuantity(cart, row.key);
  const wanted = sumOrderQuantities([held, 1]);
  const allowed = withinStock(scope, row, wanted);
  // Held 3 with a limit of 3: 4 is wanted, 3 allowed, and the message names the maximum. Held 5
  // with a limit of 3: the quantity itself drops to 3, so it is told as an adjustment.
  if (allowed !== wanted) tellStockLimit(scope, allowed, held > allowed);
  if (allowed === held || hasTooManyDigits(allowed)) return false;
  // A full step goes through the cart's own add; a step cut short by stock, say from 2.5 to a
  // limit of 3, has to be set as a calculated quantity.
  return takeOver(scope, row, allowed, () =>
    allowed === wanted
      ? cart.addSkuQuantity(scope.productId, row.key)
      : cart.setSkuQuantity(scope.productId, row.key, allowed, 'calculated'),
  );
}

export function subtractSku(scope: CartQuantityScope, row: SkuRow): boolean {
  const cart = scope.live.latest();
  const less = sumOrderQuantities([skuQuantity(cart, row.key), -1]);
  // Stops at 0 unless negatives are allowed: 0.5 less 1 gives 0, not -0.5. Stock isn't asked, as
  // the quantity doesn't rise.
  const wanted = cart.allowNegativeQuantity ? less : Math.max(0, less);
  if (hasTooManyDigits(wanted)) return false;
  return takeOver(scope, row, wanted, () => cart.subtractSkuQuantity(scope.productId, row.key));
}

/** A typed quantity, or one taken over from the row above. */
export function enterSku(scope: CartQuantityScope, row: SkuRow, quantity: number): boolean {
  const cart = scope.live.latest();
  const allowed = withinStock(scope, row, quantity);
  if (allowed !== quantity) tellStockLimit(scope, allowed, true);
  return takeOver(scope, row, allowed, () =>
    cart.setSkuQuantity(scope.productId, row.key, allowed, 'calculated'),
  );
}

/** Why this can't be typed for the row, if so. */
export function typedSkuError(scope: CartQuantityScope, row: SkuRow, quantity: number): string | undefined {
  const cart = scope.live.latest();
  const { displayConfig } = scope;
  // Stock-in orders and products without capability take any typed quantity as far as this check
  // goes.
  if (cart.orderType === 'stock-in-order' || !displayConfig.capabilityEnabled) return undefined;
  const errorOf = (value: number, mode: QuantityValidationMode) =>
    saleQuantityError(value, saleProductQuantityMultiplier(row.capability), displayConfig, mode);
  const allowed = withinStock(scope, row, quantity);
  // The typed quantity is judged first, then what stock would make of it. The second check is
  // skipped where nothing was cut or the row's present quantity was typed again.
  const error =
    errorOf(quantity, 'quantity-input') ??
    (allowed === quantity || quantity === skuQuantity(cart, row.key)
      ? undefined
      : errorOf(allowed, 'calculated'));
  return error && t(error);
}

export function addColor(scope: CartQuantityScope, section: CartSkuSection): boolean {
  return changeColor(scope, section, 1);
}

export function subtractColor(scope: CartQuantityScope, section: CartSkuSection): boolean {
  return changeColor(scope, section, -1);
}

/** Each size gets the quantity, or the colour as many packs. */
export function enterColor(scope: CartQuantityScope, section: CartSkuSection, quantity: number): void {
  const packed = colorFitEntries(scope.fitEntries, section);
  if (packed.length > 0) {
    enterPacks(scope, packed, quantity);
    return;
  }
  const cart = scope.live.latest();
  // Nothing to do when each size has it already, which also holds for a section without rows.
  if (section.rows.every(({ key }) => skuQuantity(cart, key) === quantity)) return;
  cart.setColorQuantity(scope.productId, section.colorName, quantity, keysOf(section));
}

/** One pack more or less. */
export function changePacks(
  scope: CartQuantityScope,
  entries: readonly ProductFitEntry[],
  packs: 1 | -1,
): boolean {
  // Read once, so all sizes count from the same state. With 2 of a size in the pack and 5 held, a
  // pack more gives 7 and a pack less 3.
  const cart = scope.live.latest();
  return setFitQuantities(scope, entries, ({ skuKey, quantity }) =>
    sumOrderQuantities([skuQuantity(cart, skuKey), packs * quantity]),
  );
}

/**
 * Replaces what is held instead of adding to it: 3 packs with 2 of a size make 6, whatever was
 * there.
 */
export function enterPacks(
  scope: CartQuantityScope,
  entries: readonly ProductFitEntry[],
  packs: number,
): boolean {
  return setFitQuantities(scope, entries, ({ quantity }) => packs * quantity);
}

/** Whether there is a carton to open; says so where there isn't. */
export function hasCartonToSplit(scope: CartQuantityScope, row: SkuRow): boolean {
  // Less than one whole carton, such as 0.5, isn't enough.
  const isThere = skuStockLimitOf(scope.live.latest(), scope.displayConfig, row) >= 1;
  if (!isThere) showToast(t('cannot_be_unboxed'));
  return isThere;
}

export function splitCarton(
  { live, productId }: CartQuantityScope,
  row: SkuRow,
  capability: number,
): boolean {
  // The cart returns the reason rather than throwing it; a reason without its own text below is
  // told as 'request_failed'.
  const failure = live.latest().splitSkuCarton(productId, row.key, capability);
  if (failure) showToast(t(splitFailures[failure] ?? 'request_failed'));
  return !failure;
}

const splitFailures: Partial<Record<CartonSplitFailure, string>> = {
  'invalid-capability': 'the_size_box_cannot_be_greater_than_the_original_s',
  'out-of-stock': 'cannot_be_unboxed',
};

/** A row's quantity as far as its stock goes. */
function withinStock(scope: CartQuantityScope, row: SkuRow, quantity: number): number {
  const cart = scope.live.latest();
  // A negative quantity is left alone where negatives are allowed; the floor of 0 below would
  // otherwise turn -1 into 0 at a limit of -3.
  if (!scope.stockLimitEnabled || (quantity < 0 && cart.allowNegativeQuantity)) return quantity;
  const limit = skuStockLimitOf(cart, scope.displayConfig, row);
  // With a limit of 3, 5 becomes 3 and 2 stays. A limit below zero gives 0, and one that isn't
  // finite sets no bound.
  return Number.isFinite(limit) && quantity > limit ? Math.max(0, limit) : quantity;
}

function tellStockLimit({ displayConfig }: CartQuantityScope, limit: number, isAdjusted: boolean): void {
  showToast(
    isAdjusted
      ? t('automatically_adjusted_to_maximum_stock')
      : maxPurchaseMessage(limit, displayConfig.capabilityEnabled),
  );
}

/**
 * Shows the message itself, so a caller has only to stop.
 */
function hasTooManyDigits(quantity: number): boolean {
  const isTooLong = skuQuantityExceedsMaxDigits(quantity);
  if (isTooLong) showToast(skuQuantityMaxDigitsMessage());
  return isTooLong;
}

/** The cart has the last word. What the row got is offered to the next one. */
function takeOver(scope: CartQuantityScope, row: SkuRow, wanted: number, change: () => number): boolean {
  // Has to be read before the change, or there would be nothing to compare the result with.
  const held = skuQuantity(scope.live.latest(), row.key);
  const quantity = change();
  // An unchanged quantity is a refusal only if another was wanted: entering 4 where 4 is held
  // still counts and moves the mark on.
  if (quantity === held && quantity !== wanted) return false;
  const next = nextSkuRow(scope.rows, row.key);
  // After the last row there is no next one, and the mark is cleared.
  scope.marks.setState({ dittoTarget: next ? { skuKey: next.key, quantity } : null });
  return true;
}

function changeColor(scope: CartQuantityScope, section: CartSkuSection, sign: 1 | -1): boolean {
  const { live, productId } = scope;
  const cart = live.latest();
  const packed = colorFitEntries(scope.fitEntries, section);
  // What one press changes in total: 4 for a pack of 1, 2 and 1, or one for each size where there
  // is no pack.
  const step =
    packed.length > 0 ? sumOrderQuantities(packed.map(({ quantity }) => quantity)) : section.rows.length;
  const held = colorQuantity(cart, section);
  // Judges the colour's total; the packs' sizes are checked one by one again in setFitQuantities.
  if (hasTooManyDigits(held + sign * step)) return false;
  if (packed.length > 0) return changePacks(scope, packed, sign);
  const change = sign > 0 ? cart.addColorQuantity : cart.subtractColorQuantity;
  change(productId, section.colorName, keysOf(section));
  return true;
}

function setFitQuantities(
  { live, productId, displayConfig, stockLimitEnabled }: CartQuantityScope,
  entries: readonly ProductFitEntry[],
  quantityOf: (entry: ProductFitEntry) => number,
): boolean {
  const cart = live.latest();
  const { skuRows = [], skuQuantities = {} } = cart.activeProduct ?? {};
  // The entries' quantities are resolved together rather than row by row, with the stock rules of
  // the cart as it is now.
  const { updates, stockLimited } = resolveProductFitQuantityUpdates(entries, quantityOf, {
    allowNegativeQuantity: cart.allowNegativeQuantity,
    enforceStockLimit: stockLimitEnabled,
    includeOriginalQuantityInStockLimit: countsSavedQuantity(cart),
    stockRows: skuRows,
    stockGroupConfig: displayConfig,
    skuQuantities,
  });
  // One size with too many digits stops the whole change before the cart is touched; the search
  // ends there, so a single toast appears.
  if (updates.some(({ quantity }) => hasTooManyDigits(quantity))) return false;
  const isLess = ({ skuKey, quantity }: (typeof updates)[number]) => quantity < (skuQuantities[skuKey] ?? 0);
  // What one size gives up may be what another needs.
  cart.setSkuQuantities(productId, [...updates.filter(isLess), ...updates.filter(update => !isLess(update))]);
  // Told after the change, which still counts as done: the sizes got what the stock rules left of
  // it.
  if (stockLimited) showToast(t('auto_fill_size_storage'));
  return true;
}

function keysOf({ rows }: CartSkuSection): SkuKey[] {
  return rows.map(({ key }) => key);
}
