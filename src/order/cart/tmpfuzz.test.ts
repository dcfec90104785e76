/*
 * Drives a live cart through random actions while its queries are slow and sometimes fail, and
 * checks after each step that rows, quantities and lines still agree. A case sets up a cart from
 * its seed, takes 120 steps, lets the open work finish and compares the totals at the end. The
 * seed fixes the settings, but the queries draw from the same random source as the steps and real
 * timers run between them, so a repeated seed may take another course. The log of steps is
 * therefore part of the error messages.
 */
import { withSampleCompany } from '#standin/jest/host';
import { testCartSettings } from '#standin/jest/cart';
import { setStock } from '#standin/server/cartActions';
import { createRandom } from '#standin/company/random';
import { createOrderProductCart } from './createOrderProductCart';
import type { SqlRequest } from '#/bridge/platform';
import { httpClient } from '#/network/HttpClient';

const company = withSampleCompany();
const types = ['sales-order', 'return-order', 'pre-order', 'stock-in-order'] as const;
test.each(Array.from({ length: 60 }, (_, i) => i))('fuzz %i', async seed => {
  const random = createRandom(seed + 1);
  // The settings hang on different divisors, so that they mix. Seed 35 gives a stock-in order (35
  // % 4 = 3) with several warehouses, cartons, negative quantities and overselling all on.
  const orderType = types[seed % 4]!;
  const several = seed % 3 !== 0;
  const cartons = seed % 5 === 0;
  const settings = (client: string) => testCartSettings({ orderType, clientId: client, currencyId: '2', orderDate: '2026-12-23', allowNegativeQuantity: seed % 7 === 0 }, {
    multi_storage: several ? '1' : '0', default_warehouse_id: '1', allow_oversell: seed % 2 ? '1' : '0',
    sale: { color: '1', size: '1', storage_format: cartons ? '2' : '1' } });
  const wait = (ms: number) => new Promise(r => setTimeout(r, ms));
  const host = {
    executeSql: async (sql: string, params?: Record<string, unknown> | null) => {
      // The varying delay lets a later query be answered before an earlier one.
      await wait(random.integer(0, 3));
      if (random.integer(0, 15) === 0) throw new Error('sql');
      return { success: true, rows: company.server.rows(sql, (params ?? {}) as never) };
    },
    syncDataWithServer: async () => true, onProductOptionsChanged: () => {} };
  const live = createOrderProductCart(settings('12'), host);
  const stop = live.start();
  const cart = () => live.latest();
  await wait(20);
  const products = ['1', '2', '3', '17'];
  // Adds are collected and not awaited, so later steps run into them. A rejected one becomes its
  // message and doesn't fail the test.
  const running: Promise<unknown>[] = [];
  const log: string[] = [];
  for (let step = 0; step < 120; step++) {
    const c = cart();
    const id = random.pick(products);
    const active = c.selectedProducts.find(p => p.product.id === id);
    // A product that isn't in the cart has no rows, and actions that need a row are then passed
    // over.
    const rows = active?.skuRows ?? [];
    const row = rows.length ? random.pick(rows) : undefined;
    // 1 to 3 all add a piece, which makes that the commonest action. 12 splits a carton where
    // there is a row and cartons are on, and otherwise changes the stock on the server. A draw
    // whose conditions fail does nothing, such as 13 without cartons.
    const n = random.integer(0, 13);
    log.push(`${n} ${id} ${row?.key}`);
    if (n === 0) running.push(c.addProductById(id, undefined, { quantity: random.integer(0, 1), refreshNetwork: true }).catch(e => e.message));
    else if (n < 4 && row) { const q = c.addSkuQuantity(id, row.key); expect(cart().selectedProducts.find(p => p.product.id === id)?.skuQuantities[row.key] ?? 0).toBe(q); }
    else if (n === 4 && row) c.subtractSkuQuantity(id, row.key);
    else if (n === 5 && row) c.setColorQuantity(id, row.colorName, random.integer(0, 60));
    else if (n === 6 && row) c.addColorQuantity(id, row.colorName);
    else if (n === 7 && row) c.setProductPriceAndDiscount(id, random.integer(0, 1) ? random.integer(1, 90) : undefined, random.integer(0, 20));
    else if (n === 8 && several) c.selectWarehouse(random.pick(['1', '2', '3']));
    else if (n === 9 && row) c.clearProductQuantities(id, random.integer(0, 1) ? [row.key] : undefined);
    else if (n === 10 && random.integer(0, 5) === 0) live.configure(settings(random.pick(['12', '13'])), host);
    else if (n === 11 && random.integer(0, 8) === 0) c.clear();
    else if (n === 12 && row && cartons) { const r = c.splitSkuCarton(id, row.key, 4); log.push(String(r)); }
    else if (n === 13 && row && cartons) c.addCartonSpecification(id, { colorId: row.colorId, colorName: row.colorName, sizeId: row.sizeId, sizeName: row.sizeName, capability: random.integer(2, 12), quantity: random.integer(0, 4) });
    else if (n === 12) setStock(company.server, id, random.integer(0, 50), { warehouse_id: random.integer(1, 3) });
    // Most steps follow at once, so that several actions fall between a query and its answer.
    if (random.integer(0, 3) === 0) await wait(random.integer(0, 12));
    // invariants
    const after = cart();
    for (const p of after.selectedProducts) {
      // A key that occurs twice would make the set smaller than the list of rows.
      const keys = new Set(p.skuRows.map(r => r.key));
      expect(keys.size).toBe(p.skuRows.length);
      // Rows of an order line and split cartons may repeat a specification, so they are left out
      // of the comparison.
      const specs = p.skuRows.filter(r => !r.orderItemKey && !r.cartonSplit).map(r => [r.warehouseId, r.colorId, r.sizeId, r.capability, r.dozen, r.mantissa].join());
      if (new Set(specs).size !== specs.length) throw new Error(`double spec ${specs} ${log.slice(-12).join('; ')}`);
      // A quantity without a row would be held but not shown. A leftover 0 does no harm and is
      // allowed.
      for (const [k, q] of Object.entries(p.skuQuantities)) if (q !== 0 && !keys.has(k)) throw new Error(`orphan ${k}=${q} rows ${[...keys]} after ${log.slice(-12).join('; ')}`);
    }
    expect(new Set(after.selectedLines.map(l => l.lineKey)).size).toBe(after.selectedLines.length);
  }
  // The adds must be through before the totals are compared, as they can still change them.
  await Promise.all(running);
  const end = Date.now();
  // Prices may take several tries because queries fail; the wait ends after 12 seconds, well
  // within the test's 40.
  while (cart().hasUnpricedQuantities && Date.now() - end < 12000) await wait(50);
  const c = cart();
  if (c.hasUnpricedQuantities) throw new Error(`unpriced for ever ${log.join('; ')}`);
  // Pieces counted by product and by line must agree, or something would be lost or doubled on its
  // way into the order.
  const shown = c.selectedProducts.reduce((s, p) => s + p.quantity, 0);
  expect(c.selectedLines.reduce((s, l) => s + l.quantity, 0)).toBe(shown);
  stop();
}, 40000);
