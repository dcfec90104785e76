/*
 * Checks how a confirmed edit is applied to selected lines and how a line's stock is read anew.
 * The edit tests build lines, a target and a scope from the small makers at the top, run them
 * through `editedLines` and compare price, discount and quantity. The stock tests read first from
 * the sample company's local database and then from a made-up answer.
 */
import { executeSqlWithContext } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { orderItemToProduct } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import { resolveProductConfig } from '#/order/lines/productConfig';
import { fallbackSkuRowsForOrderItem } from '#/order/lines/skuRows';
import { withSampleCompany } from '#standin/jest/host';
import {
  type ConfirmedEdit,
  colorGroupTarget,
  editedLines,
  editorSaleInfo,
  type LineEditingScope,
  lineTarget,
  readFreshStock,
} from './selectedLineEditing';

const configOf = (sale: object) =>
  resolveProductConfig(path => (path === 'config.sale' ? sale : undefined), 'sale');
const pieces = configOf({ color: '1', size: '1', storage_format: '1' });
const cartons = configOf({ color: '1', size: '1', storage_format: '2' });

const scopeOf = (fields: Partial<LineEditingScope> = {}): LineEditingScope => ({
  ...{ orderType: 'sales-order', productConfig: pieces, canEditPrice: true, canEditDiscount: true },
  ...{ canEditQuantity: true, allowNegativeQuantity: false, isStockUnlimited: false },
  ...{ multiWarehouse: false, isProductionStockIn: false },
  ...fields,
});
/**
 * The id doubles as the size, so lines made without `fields` are sizes of one red product, 2
 * pieces at 10 each.
 */
const line = (id: string, fields: Partial<OrderItem> = {}): OrderItem => ({
  ...{ id, productId: '10', productNo: 'A1', colorId: '1', colorName: 'Red', sizeId: id, sizeName: id },
  ...{ price: 10, priceText: '10×2', discount: 0, quantity: 2, amount: 20 },
  ...fields,
});
const edit = (fields: Partial<ConfirmedEdit>): ConfirmedEdit => ({
  ...{ price: 10, discountPercent: 0, wholeDiscount: false },
  ...fields,
});
const colour = (items: OrderItem[]) => ({ items, productNo: 'A1', productName: '', colorName: 'Red' });

/**
 * Gives the refusal's text, or for each line [price, discount, quantity] in the order of the
 * lines.
 */
function change(
  lines: OrderItem[],
  target: ReturnType<typeof lineTarget>,
  confirmed: Partial<ConfirmedEdit>,
  scope = scopeOf(),
) {
  const result = editedLines(lines, target, edit(confirmed), scope);
  return 'refusal' in result
    ? result.refusal
    : result.lines.map(({ price, discount, quantity }) => [price, discount, quantity]);
}

test('of a colour, values that its sizes do not share stay as they are unless they are typed', () => {
  const lines = [line('S'), line('M', { price: 12, discount: 5 }), line('L', { colorName: 'Blue' })];
  const target = colorGroupTarget(colour(lines.slice(0, 2)), scopeOf());
  expect(target.partialEditValues).toEqual({ price: undefined, discountPercent: undefined });
  // The discount was typed and the price was not: 20 goes to both red lines, while their prices
  // stay 10 and 12 and the blue line is left alone.
  const discounted = { discountPercent: 20, preservePrice: true, preserveDiscount: false };
  expect(change(lines, target, discounted)).toEqual([
    [10, 20, 2],
    [12, 20, 2],
    [10, 0, 2],
  ]);
  // A whole discount also reaches the blue line, which isn't in the target.
  expect(change(lines, target, { ...discounted, wholeDiscount: true })).toEqual([
    [10, 20, 2],
    [12, 20, 2],
    [10, 20, 2],
  ]);
  const untouched = editedLines(
    lines,
    target,
    edit({ preservePrice: true, preserveDiscount: true }),
    scopeOf(),
  );
  expect(untouched).toEqual({ lines });
});

test('the editor of a return begins with the most frequent discount, the larger one of two', () => {
  const discounts = (values: number[]) => values.map((discount, at) => line(String(at), { discount }));
  // 10 occurs twice and wins; of 10 and 20, once each, a return takes 20, whereas the sales order
  // takes 10.
  expect(editorSaleInfo(discounts([10, 10, 20]), 'return-order').discountPercent).toBe(10);
  expect(editorSaleInfo(discounts([10, 20]), 'return-order').discountPercent).toBe(20);
  expect(editorSaleInfo(discounts([10, 20]), 'sales-order').discountPercent).toBe(10);
});

// Stock 3 holds 9 down to 3 unless stock is unlimited; 2.5 cartons of 3 make 7.5 pieces, which is
// refused with a text instead of lines.
test.each`
  what                         | fields               | scope                         | quantity | expected
  ${'up to the stock'}         | ${{ stock: 3 }}      | ${{}}                         | ${9}     | ${3}
  ${'as typed when oversold'}  | ${{ stock: 3 }}      | ${{ isStockUnlimited: true }} | ${9}     | ${9}
  ${'not by parts of a piece'} | ${{ capability: 3 }} | ${{ productConfig: cartons }} | ${2.5}   | ${'This number of cartons makes no whole pieces'}
`('a quantity is taken $what', ({ fields, scope, quantity, expected }) => {
  const edited = line('S', fields);
  const target = lineTarget(edited, scopeOf(scope), [edited]);
  const changed = change([edited], target, { quantity }, scopeOf(scope));
  expect(typeof changed === 'string' ? changed : changed[0]?.[2]).toBe(expected);
});

test('without the right to prices only the discount is changed', () => {
  // The typed price 1 is dropped and the line keeps 10, while the discount of 5 still goes in.
  const lines = [line('S')];
  const scope = scopeOf({ canEditPrice: false });
  expect(
    change(lines, lineTarget(lines[0] as OrderItem, scope, lines), { price: 1, discountPercent: 5 }, scope),
  ).toEqual([[10, 5, 2]]);
});

describe('the stock of a line', () => {
  withSampleCompany();
  const executeSql = (sql: string, params?: Record<string, unknown> | null) =>
    executeSqlWithContext({ sql, bindings: params ?? null });

  test('is what the local database has of its colour and size', async () => {
    // Takes one group from the sample data itself, so the test needs no fixed colour, size or
    // warehouse.
    const rows = normalizeSqlRows(
      await executeSql(
        'SELECT color_id, size_id, warehouse_id, SUM(quantity) AS stock FROM storage WHERE product_id = 10 GROUP BY 1, 2, 3 LIMIT 1',
      ),
    );
    const { color_id, size_id, warehouse_id, stock } = rows[0] ?? {};
    const known = line('S', {
      ...{ colorId: String(color_id), sizeId: String(size_id), warehouseId: String(warehouse_id) },
    });
    const scope = scopeOf({ multiWarehouse: true });
    const read = (item: OrderItem) => readFreshStock(item, scope, undefined, executeSql, () => [item]);
    expect(await read(known)).toBe(stock);
    // An unknown size or a line without a product id gives undefined, not 0.
    expect(await read({ ...known, sizeId: '999' })).toBeUndefined();
    expect(await read({ ...known, productId: undefined })).toBeUndefined();
  });

  test('is told to the last digit after a carton was opened', async () => {
    const parent = line('S', { colorId: '1', sizeId: '2', warehouseId: '1' });
    const scope = scopeOf({ multiWarehouse: true });
    // Taken from the parent's own SKU row, so that the split line's `parentSkuKey` matches it.
    const [key] = fallbackSkuRowsForOrderItem(orderItemToProduct(parent), parent).map(row => row.key);
    const cartonSplit = {
      ...{ groupKey: 'g', parentSkuKey: key ?? '', parentOrderItemKey: 'S' },
      ...{ parentCapability: 12, siblingCapability: 8 },
    };
    const half = { ...parent, id: 'half', capability: 4, stock: 1, cartonSplit };
    const storage = { color_id: 1, size_id: 2, warehouse_id: 1, capability: 1, dozen: 1, mantissa: 1 };
    const answer = async () => [{ ...storage, sale_storage: 2.3 }];
    // 2.3 stored less the 1 of the split line. In binary numbers 2.3 - 1 comes out just below 1.3,
    // and `toBe` takes only the exact 1.3, so the plain difference would not do.
    expect(await readFreshStock(parent, scope, undefined, answer, () => [parent, half])).toBe(1.3);
  });
});
