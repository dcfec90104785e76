/*
 * Books a stock-in of typed goods from two suppliers while the server first refuses and then
 * fails, and later adds goods to the same order. The order is checked in stockInStore and the
 * pieces in the storage table, so that a repeated Save may neither double the order nor the stock.
 */
import type { Page } from '@playwright/test';
import { rowsOf } from '../standin/server/saleOrderStock';
import { stockInStore } from '../standin/server/stockInActions';
import { expect, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/**
 * Adds one piece: nth counts from zero, so the second plus button in the cart is tapped once. Two
 * calls raise the stock by 2 below.
 */
async function addTypedGoods(page: Page, productNo: string) {
  await button(page, 'Add product').tap();
  await button(page, `product-list-item-${productNo}`).tap();
  await page.getByLabel('product-selection-cart-plus').nth(1).tap();
  await page.getByLabel('product-selection-close').tap();
}

test('goods of two suppliers come in once, whatever the server does, and are changed later', async ({
  page,
  phone,
  server,
}) => {
  const orders = stockInStore.ordersOf(server);
  const count = orders.length;
  // A function, so that each call asks the database anew; before keeps the first answer.
  const stock = () =>
    server.rows(
      `SELECT SUM(quantity) AS pieces FROM storage WHERE warehouse_id = 2 AND product_id IN (
         SELECT id FROM product WHERE product_no IN ('C26003', 'C26007'))`,
    )[0]?.pieces;
  const before = Number(stock());

  await phone.start({ route: 'StockInOrder', params: { receiptNo: 'R-77' } });
  await addTypedGoods(page, 'C26003');
  await addTypedGoods(page, 'C26007');
  await phone.type(page.getByLabel('Warehouse'), 'Milano showroom');
  await button(page, 'Save').tap();
  await expect(page.getByText(/^Carrier：/)).toBeVisible();
  await phone.type(page.getByRole('combobox', { name: 'Carrier' }), 'DH');
  await page.getByText('DHL', { exact: true }).tap();
  await phone.type(page.getByLabel('Freight *'), '12,5');

  // Two ways to fail, one after the other: first an answer that refuses with a reason, then a 502
  // after half a second. Each holds for one request, so the third Save gets through.
  server.behave('/Instock/insert', { status: 0, info: 'The books are closed.', times: 1 });
  await button(page, 'Save').tap();
  await expect(page.getByText('The books are closed.')).toBeVisible();
  await button(page, '好').tap();
  server.behave('/Instock/insert', { delay: 500, httpStatus: 502, times: 1 });
  await button(page, 'Save').tap();
  await button(page, '好').tap();
  await button(page, 'Save').tap();
  await expect(page.getByText('RK000046')).toBeVisible();

  expect(orders).toHaveLength(count + 1);
  const { document } = orders.at(-1) ?? {};
  expect(document).toMatchObject({
    container_no: 'R-77',
    warehouse_id: '2',
    logistics_id: '200001',
    delivery_fee: 12.5,
  });
  const lines = rowsOf(document?.detail);
  // Two different factory_id values show that the lines kept their own suppliers within one order.
  expect(new Set(lines.map(({ factory_id }) => factory_id)).size).toBe(2);
  expect(lines.every(({ price }) => Number(price) > 0)).toBe(true);
  expect(stock()).toBe(before + 2);

  await phone.start({ route: 'StockInOrder', params: { mode: 'edit', id: '46' } });
  await addTypedGoods(page, 'C26003');
  await button(page, 'Save').tap();
  await expect.poll(stock).toBe(before + 3);
  // The piece added while editing belongs to goods already in the order, so no line may be added
  // or replaced: the ids stay the same, in the same order.
  expect(rowsOf(orders.at(-1)?.document.detail).map(({ id }) => id)).toEqual(lines.map(({ id }) => id));
});
