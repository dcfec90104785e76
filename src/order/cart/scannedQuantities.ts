/*
 * Works out what a cart holds of a product after a barcode scan. The rows are narrowed to
 * candidates, the code is turned into entries with the pieces that one scan adds, entries without
 * room in the stock are dropped, and the rest is added to what is held. No state is kept and
 * `held` is not altered: the caller gets new quantities, or the old ones with a message or flag.
 * Some refusals are thrown instead, depending on `pricesBySku`, so a caller must be ready for
 * both.
 */
import { saleTotalQuantity, sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { SkuKey } from '#/order/lines/skuKeys';
import { createSkuStockLimits, type SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';
import { findExactSkuRow, visibleSkuRowsForStockConfig } from '#/order/lines/skuRows';
import type { BarcodeTarget } from './barcodeLookup';
import type { CartSettings } from './cartSettings';
import { skuRowsByKey } from './cartState';
import type { CartAddProductOptions } from './OrderProductCart';
import { ORDER_BARCODE_OUT_OF_STOCK_ERROR, ORDER_BARCODE_SKU_MISMATCH_ERROR } from './orderProductCartErrors';
import {
  buildProductFitOperationEntries,
  matchProductFitSkuEntries,
  type ProductFit,
  type ProductFitEntry,
  resolveProductFitQuantityUpdates,
} from './productFit';

export interface QuantityChoice {
  quantities: SkuQuantities;
  /** Why nothing was added. */
  message?: string;
  /**
   * Set when a code for a single piece fits several rows and the choice can't be made here; the
   * quantities are then the held ones.
   */
  needsManualQuantity?: boolean;
  /** Some got less than a whole pack. */
  stockLimited?: boolean;
}

interface Scan {
  quantity: number;
  options: CartAddProductOptions;
  fit: ProductFit | undefined;
}

/** The stock of the product's rows together, as what the cart holds of them draws on it. */
export interface Stock {
  rows: readonly SkuRow[];
  /** Whether the add has to keep to it. */
  isLimit: boolean;
  /** The most that the row may hold beside the given quantities. */
  limitOf(key: SkuKey, quantities: SkuQuantities): number;
}

export function stockOf(
  settings: CartSettings,
  rows: readonly SkuRow[],
  options: CartAddProductOptions,
): Stock {
  const { includeOriginalQuantityInStockLimit, productConfig } = settings;
  return {
    rows,
    isLimit: options.limitByStock === true && !settings.allowOversell,
    // A key that isn't among the rows gives 0, and so does a limit below zero. Asked with `{}`, it
    // tells the room with nothing in the cart.
    limitOf(key, quantities) {
      const row = skuRowsByKey(rows).get(key);
      const limits = createSkuStockLimits(rows, includeOriginalQuantityInStockLimit, productConfig);
      return row ? Math.max(0, limits(row, quantities)) : 0;
    },
  };
}

/** The quantities after a scan of `rows`; those that were `held` with a word why where nothing could be added. */
export function quantitiesOfScan(
  settings: CartSettings,
  held: SkuQuantities,
  { quantity, options, fit }: Scan,
  target: BarcodeTarget,
  rows: SkuRow[],
  stock: Stock,
): QuantityChoice {
  const candidates = visibleSkuRowsForStockConfig(rows, held, settings.allowOversell);
  // A row that is already held counts as sellable even when its stock is used up, so that a
  // repeated scan gets the milder answer with a message further down.
  const isSellable = ({ key }: SkuRow) => stock.limitOf(key, {}) > 0 || (held[key] ?? 0) !== 0;
  if (settings.pricesBySku && !settings.allowOversell && !candidates.some(isSellable)) {
    throw new Error(ORDER_BARCODE_OUT_OF_STOCK_ERROR);
  }

  const entries = scannedEntries(settings, target, candidates, options, fit, stock);
  const isSinglePiece = target === 'single';
  // With `capabilityEnabled` rows may agree in colour and size and still differ, so taking the
  // first would be a guess.
  if (isSinglePiece && settings.productConfig.capabilityEnabled && entries.length > 1) {
    return { quantities: held, needsManualQuantity: true };
  }
  const chosen = isSinglePiece ? entries.slice(0, 1) : entries;
  // A single-piece code without a match passes by here and is refused at the check of `addable`;
  // with `pricesBySku` an empty result gets a message there instead of an error.
  if (!settings.pricesBySku && !isSinglePiece && chosen.length === 0) {
    // What is sold out is no candidate, but the product has it.
    const isKnown = scannedEntries(settings, target, rows, options, fit, stock).length > 0;
    throw new Error(isKnown ? ORDER_BARCODE_OUT_OF_STOCK_ERROR : ORDER_BARCODE_SKU_MISMATCH_ERROR);
  }
  // Codes for a product or a colour are not dropped row by row: the stock limit is applied to them
  // when the updates are resolved, and `stockLimited` reports it.
  const isWholePack = target === 'product' || target === 'color';
  // With a limit of 5, a row that holds 5 is dropped, as 5 > 5 fails, and one that holds 4 stays.
  // A negative quantity counts as 0 in this comparison.
  const addable = chosen.filter(
    ({ skuKey }) =>
      !stock.isLimit || isWholePack || stock.limitOf(skuKey, held) > Math.max(0, held[skuKey] ?? 0),
  );
  if (addable.length === 0) {
    if (!settings.pricesBySku) throw new Error(ORDER_BARCODE_OUT_OF_STOCK_ERROR);
    return { quantities: held, message: soldOutMessage(settings, chosen, held, stock) };
  }
  // Placed after the checks: a scan with quantity 0 adds nothing, but can still be refused as
  // unknown or sold out.
  if (quantity <= 0) return { quantities: held };

  // The callback gives the new total of a row, what it holds plus what the scan adds, and not the
  // increase alone.
  const { updates, stockLimited } = resolveProductFitQuantityUpdates(
    addable,
    entry => sumOrderQuantities([held[entry.skuKey] ?? 0, saleTotalQuantity(quantity, entry.quantity)]),
    {
      allowNegativeQuantity: settings.allowNegativeQuantity,
      enforceStockLimit: stock.isLimit,
      includeOriginalQuantityInStockLimit: settings.includeOriginalQuantityInStockLimit,
      stockRows: stock.rows,
      stockGroupConfig: settings.productConfig,
      skuQuantities: held,
    },
  );
  // The updates are totals and therefore replace the held figures; rows without an update keep
  // theirs.
  const changed = Object.fromEntries(updates.map(update => [update.skuKey, update.quantity]));
  return { quantities: { ...held, ...changed }, stockLimited };
}

/** What the code stands for, with the pieces that one scan adds of each. */
function scannedEntries(
  { productConfig }: CartSettings,
  target: BarcodeTarget,
  candidates: readonly SkuRow[],
  options: CartAddProductOptions,
  fit: ProductFit | undefined,
  stock: Stock,
): ProductFitEntry[] {
  const each = (rows: readonly SkuRow[]) =>
    rows.flatMap(row => buildProductFitOperationEntries([], [row], { includeWithoutConfiguredFit: true }));
  // An exact match gives one row or none, never a choice.
  if (target === 'sku') {
    const row = findExactSkuRow(candidates, options);
    return each(row ? [row] : []);
  }
  if (target === 'single') {
    // A missing id, an empty one and "0" all mean the same here: "" against `undefined` becomes
    // "0" against "0" and matches.
    const isSame = (id: string, scanned: string | undefined) => (id || '0') === (scanned || '0');
    return each(
      candidates.filter(
        ({ key, colorId, sizeId }) =>
          (!productConfig.colorEnabled || isSame(colorId, options.colorId)) &&
          (!productConfig.sizeEnabled || isSame(sizeId, options.sizeId)) &&
          (!stock.isLimit || stock.limitOf(key, {}) > 0),
      ),
    );
  }
  const pack = buildProductFitOperationEntries(matchProductFitSkuEntries(fit, candidates), candidates, {
    includeWithoutConfiguredFit: true,
  });
  // The pack is built from the candidates of all colours first and cut to the scanned colour
  // afterwards. Unlike `isSame`, this comparison doesn't treat an empty id as "0".
  return target === 'color' ? pack.filter(({ colorId }) => colorId === options.colorId) : pack;
}

function soldOutMessage(
  { productConfig }: CartSettings,
  entries: readonly ProductFitEntry[],
  held: SkuQuantities,
  stock: Stock,
): string {
  const [entry] = entries;
  // A maximum can be named just for one entry that has stock when nothing is held. For several
  // entries, none, or one without stock, the general text is used.
  if (!entry || entries.length > 1 || stock.limitOf(entry.skuKey, {}) === 0) {
    return t('scanned_barcodes_are_out_of_stock');
  }
  const unit = t(productConfig.capabilityEnabled ? 'boxs' : 'pice');
  return `${t('max.')}${stock.limitOf(entry.skuKey, held)}${unit}`;
}
