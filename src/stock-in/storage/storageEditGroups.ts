/*
 * Turns the flat lines of a stock-in into the rows of a nested list: supplier, product, colour,
 * then one size row for each line, flattened into a single array in display order. storageEditRows
 * splits the lines level by level through grouped, and each heading carries totals that totalsOf
 * works out from the lines below it. storageEditSummary filters the whole form in the same way, so
 * its figures cover the same lines as the rows. Nothing is kept between calls.
 */
import { serverNumber } from '#/data/serverValues';
import {
  orderLineAmount,
  roundOrderAmount,
  sumOrderAmounts,
  sumOrderQuantities,
} from '#/order/lines/orderArithmetic';
import { hasProductContent, type StorageEditLine } from './storageEditLine';

/** As they are shown. */
export interface StorageTotals {
  quantity: string;
  amount: string;
}

export interface StorageEditSupplierGroup extends StorageTotals {
  type: 'supplier';
  key: string;
  supplierName: string;
  /** With the currency, which comes with the supplier. */
  hasSupplier: boolean;
}

export interface StorageEditProductGroup extends StorageTotals {
  type: 'product';
  key: string;
  productNo: string;
}

/** One colour at one price, by cartons of one size. */
export interface StorageEditColorGroup extends StorageTotals {
  type: 'color';
  key: string;
  colorName: string;
  price: string;
  compareResult: string;
  picLine: StorageEditLine;
}

export interface StorageEditSize extends StorageTotals {
  type: 'size';
  key: string;
  sizeName: string;
}

export type StorageEditRow =
  StorageEditSupplierGroup | StorageEditProductGroup | StorageEditColorGroup | StorageEditSize;

/** The lines under their suppliers, products and colours, each where its first line stands. */
export function storageEditRows(lines: readonly StorageEditLine[]): StorageEditRow[] {
  // Lines without product content are dropped before grouping, so a blank line makes no heading.
  // The inner keys include the outer ones, because one product may stand under two suppliers and
  // its rows still need different keys.
  return grouped(lines.filter(hasProductContent), supplierKey).flatMap(([supplier, ofSupplier]) => [
    supplierGroup(supplier, ofSupplier),
    ...grouped(ofSupplier, productKey).flatMap(([product, ofProduct]): StorageEditRow[] => [
      {
        type: 'product',
        key: `${product}#${supplier}`,
        productNo: ofProduct[0].product.value || '-',
        ...totalsOf(ofProduct),
      },
      ...grouped(ofProduct, colorKey).flatMap(([color, ofColor]): StorageEditRow[] => [
        colorGroup(`${color}#${product}#${supplier}`, ofColor),
        ...ofColor.map(sizeRow),
      ]),
    ]),
  ]);
}

/** The same for all lines of one supplier in one currency. */
export function supplierKey({ factory, currency }: StorageEditLine): string {
  // An option that was only typed has no id, so its text stands in. Supplier 7 in currency 2 gives
  // "7#2". The supplier prices are also filed under this key.
  return `${factory.id || factory.value}#${currency.id || currency.value}`;
}

export function storageEditSummary(lines: readonly StorageEditLine[]): StorageTotals & { products: number } {
  const shown = lines.filter(hasProductContent);
  // A product that stands under two suppliers has two rows but counts once here. Lines with
  // neither id nor name for the product count together as one.
  return { products: new Set(shown.map(productKey)).size, ...totalsOf(shown) };
}

/** Without zeros at its end. */
export function roundedText(value: number): string {
  return String(roundOrderAmount(value, 2));
}

function productKey({ product }: StorageEditLine): string {
  return product.id || product.value || 'empty_product';
}

function colorKey({ color, price, capability }: StorageEditLine): string {
  return [color.id || color.value || 'empty_color', price || 'empty_price', capability].join('#');
}

function supplierGroup(key: string, lines: Lines): StorageEditSupplierGroup {
  // All lines of the group share the supplier key, so the first one can speak for them. Names that
  // were only typed don't make hasSupplier true; it takes both ids.
  const [{ factory, currency }] = lines;
  const name = factory.value || '请选择供应商';
  return {
    type: 'supplier',
    key,
    supplierName: currency.value === '' ? name : `${name} (${currency.value})`,
    hasSupplier: factory.id !== '' && currency.id !== '',
    ...totalsOf(lines),
  };
}

function colorGroup(key: string, lines: Lines): StorageEditColorGroup {
  // The price is part of the colour key and so the same in the whole group, but compareResult is
  // not: the first line's is shown. An empty price stays empty instead of turning into 0.
  const [picLine] = lines;
  const { color, price, compareResult } = picLine;
  return {
    type: 'color',
    key,
    colorName: color.value || '-',
    price: price === '' ? '' : roundedText(serverNumber(price)),
    compareResult,
    picLine,
    ...totalsOf(lines),
  };
}

function sizeRow(line: StorageEditLine): StorageEditSize {
  return { type: 'size', key: line.key, sizeName: line.size.value || '-', ...totalsOf([line]) };
}

function totalsOf(lines: readonly StorageEditLine[]): StorageTotals {
  const quantity = sumOrderQuantities(lines.map(line => serverNumber(line.quantity)));
  const amount = sumOrderAmounts(
    lines.map(({ quantity, price }) => orderLineAmount(serverNumber(quantity), 1, serverNumber(price), 0)),
    2,
  );
  // The amount keeps two decimals, the quantity loses its end zeros: a value of 12 is "12" as a
  // quantity and "12.00" as an amount.
  return { quantity: roundedText(quantity), amount: amount.toFixed(2) };
}

/** A group has at least one line. */
type Lines = [StorageEditLine, ...StorageEditLine[]];

function grouped(
  lines: readonly StorageEditLine[],
  keyOf: (line: StorageEditLine) => string,
): [string, Lines][] {
  // A Map keeps its keys in the order of their first insertion, so lines of A, B, A come out as A
  // with two lines, then B. Each group is created with its first line, which is why callers may
  // read index 0 without a check.
  const groups = new Map<string, Lines>();
  for (const line of lines) {
    const key = keyOf(line);
    const group = groups.get(key);
    if (group) group.push(line);
    else groups.set(key, [line]);
  }
  return [...groups];
}
