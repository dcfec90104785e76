/*
 * Works out which colour and size rows a product has once options are added or removed. Rows that
 * survive the removals are kept, new colours are crossed with the kept sizes, then new sizes with
 * the colours; only when no row survives are rows built from the options alone. The order matters,
 * since the size step reads the colours that the colour step has just added. Last, rows are
 * regrouped so that new options lead. The list passed in is left as it was.
 */
import type { SkuRow } from '#/order/lines/skuRow';
import { groupedBy } from '#/utils/groupedBy';
import { uniqueIds, uniqueOptions } from './colorSizeOptions';
import type { NewSkuRow, ProductOptionChanges } from './productTypes';

/** What rows are named by where a product has no colours or no sizes. */
const NO_NAME = '默认';

/** A colour or a size as rows carry it. */
interface RowOption {
  id: string;
  name: string;
}

const noOption: RowOption = { id: '', name: NO_NAME };

/**
 * A product's rows after its colours and sizes have changed, new ones first. A new row knows nothing but its names;
 * `keyPrefix` is the product's id.
 */
export function applyColorSizeChangesToSkuRows<Row extends SkuRow | NewSkuRow>(
  keyPrefix: string,
  rows: readonly Row[],
  changes: ProductOptionChanges,
): (Row | NewSkuRow)[] {
  const newColors: RowOption[] = uniqueOptions(changes.colors, 'color');
  const newSizes: RowOption[] = uniqueOptions(changes.sizes, 'size');
  const removedColorIds = uniqueIds(changes.removeColorIds);
  const removedSizeIds = uniqueIds(changes.removeSizeIds);
  // Read from all rows before any is dropped, so a colour whose rows all go with a removed size is
  // still known for rebuilding.
  const remainingColors = distinctOptions(rows, colorOf).filter(({ id }) => !removedColorIds.includes(id));
  const remainingSizes = distinctOptions(rows, sizeOf).filter(({ id }) => !removedSizeIds.includes(id));

  const isAdding = newColors.length > 0 || newSizes.length > 0;
  const stayingRows = rows.filter(
    row => !removedColorIds.includes(colorOf(row).id) && !removedSizeIds.includes(sizeOf(row).id),
  );
  // When only colours are added, a row with neither colour nor size goes: it stood for a product
  // without options.
  const keptRows = stayingRows.filter(row => {
    const hasSize = hasId(sizeOf(row));
    // Rows without a size stood for the whole colour.
    if (newSizes.length > 0) return hasSize;
    return !isAdding || hasSize || hasId(colorOf(row));
  });

  const result: (Row | NewSkuRow)[] = [...keptRows];
  function append(color: RowOption, size: RowOption): void {
    // An option that is already there gives no second row, and the existing row stays as it is.
    const isThere = result.some(row => isSame(colorOf(row), color) && isSame(sizeOf(row), size));
    if (!isThere) result.push(newRow(keyPrefix, color, size));
  }

  if (stayingRows.length > 0) {
    const sizes = distinctOptions(keptRows, sizeOf);
    // With new sizes but no kept ones this is empty, and the new colours get their rows from the
    // size step below.
    const sizesOfNewColors = sizes.length > 0 || newSizes.length > 0 ? sizes : [noOption];
    for (const color of newColors) for (const size of sizesOfNewColors) append(color, size);

    if (newSizes.length > 0) {
      const colors = distinctOptions(result, colorOf);
      // A product that gets its first colours is no longer to be had without one.
      const earlier = newColors.length > 0 ? remainingColors.filter(hasId) : remainingColors;
      const isMissing = ({ id }: RowOption) => !colors.some(color => color.id === id);
      // Brings back colours whose rows were dropped for want of a size: red without a size, plus
      // new size M, becomes red in M.
      const all = [...colors, ...[...earlier, ...newColors].filter(isMissing)];
      for (const color of all.length > 0 ? all : [noOption]) for (const size of newSizes) append(color, size);
    }
  }
  // Reached when no row stays: red in S, with S removed and M added, gives red in M. With no
  // options left it gives one row without colour and size.
  if (result.length === 0) {
    for (const color of allOptions(remainingColors, newColors)) {
      for (const size of allOptions(remainingSizes, newSizes)) append(color, size);
    }
  }
  return newOptionsFirst(result, newColors, newSizes);
}

export const applyProductOptionChangesToSkuRows = applyColorSizeChangesToSkuRows;

function colorOf({ colorId, colorName }: SkuRow | NewSkuRow): RowOption {
  return { id: colorId, name: colorName || NO_NAME };
}

function sizeOf({ sizeId, sizeName }: SkuRow | NewSkuRow): RowOption {
  return { id: sizeId, name: sizeName || NO_NAME };
}

function hasId({ id }: RowOption): boolean {
  return !['', '0'].includes(id.trim());
}

/**
 * An empty id and "0" both mean no option; names are not compared.
 */
function isSame(a: RowOption, b: RowOption): boolean {
  return (a.id || '0') === (b.id || '0');
}

function distinctOptions<Row>(rows: readonly Row[], optionOf: (row: Row) => RowOption): RowOption[] {
  const options = rows.map(optionOf);
  return options.filter(
    (option, at) => options.findIndex(({ id, name }) => id === option.id && name === option.name) === at,
  );
}

/**
 * Never empty, so crossing two of these lists gives at least one row.
 */
function allOptions(remaining: readonly RowOption[], added: readonly RowOption[]): RowOption[] {
  const options = [...remaining, ...added].filter(hasId);
  const unique = options.filter((option, at) => options.findIndex(({ id }) => id === option.id) === at);
  return unique.length > 0 ? unique : [noOption];
}

function newRow(keyPrefix: string, color: RowOption, size: RowOption): NewSkuRow {
  // Product 12 with colour 3 and no size gets the key "12-3-0".
  return {
    key: [keyPrefix, color.id || '0', size.id || '0'].join('-'),
    colorId: color.id,
    colorName: color.name,
    sizeId: size.id,
    sizeName: size.name,
    stock: 0,
  };
}

/** The user looks for what was just added. */
function newOptionsFirst<Row extends SkuRow | NewSkuRow>(
  rows: readonly Row[],
  newColors: readonly RowOption[],
  newSizes: readonly RowOption[],
): Row[] {
  const colors = [...groupedBy(rows, ({ colorId, colorName }) => colorId || colorName || 'default').values()];
  return newFirst(colors, ([first]) => first?.colorId, newColors).flatMap(ofColor =>
    newFirst(ofColor, ({ sizeId }) => sizeId, newSizes),
  );
}

/**
 * Entries keep their order within both halves.
 */
function newFirst<Entry>(
  entries: readonly Entry[],
  idOf: (entry: Entry) => string | undefined,
  added: readonly RowOption[],
): Entry[] {
  const isNew = (entry: Entry) => added.some(({ id }) => id === idOf(entry));
  return [...entries.filter(isNew), ...entries.filter(entry => !isNew(entry))];
}
