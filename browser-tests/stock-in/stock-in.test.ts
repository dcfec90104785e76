/*
 * Takes goods into stock by typing, by reading RFID tags and by way of a newly made product, and
 * checks the order on the screen and in stockInStore. The tag tests feed chosen tags to the reader
 * with phone.readTags and follow the sum on the screen, which must count a tag once however often
 * it is read. Saved orders are then viewed, edited or deleted, and the host must be told of each
 * change. Numbers such as RK000046 and id 46 depend on which stock-in is the first one saved in a
 * test.
 */
import type { Page } from '@playwright/test';
import { epcOf } from '#standin/company/tags';
import { rowsOf } from '#standin/server/saleOrderStock';
import { stockInStore } from '#standin/server/stockInActions';
import { expect, lookAgain, test } from '../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/**
 * Takes one piece of the product with the second plus button, then closes the selection so that
 * the order is in front again for the next step.
 */
async function addTypedGoods(page: Page, productNo: string) {
  await button(page, 'Add product').tap();
  await button(page, `product-list-item-${productNo}`).tap();
  await page.getByLabel('product-selection-cart-plus').nth(1).tap();
  await page.getByLabel('product-selection-close').tap();
  await lookAgain(page);
}

test('goods of two suppliers come in once, whatever the server does, and are changed later', async ({
  page,
  phone,
  server,
}) => {
  const orders = stockInStore.ordersOf(server);
  const count = orders.length;
  const stock = () =>
    server.rows(
      `SELECT SUM(quantity) AS pieces FROM storage WHERE warehouse_id = 2 AND product_id IN (
         SELECT id FROM product WHERE product_no IN ('C26003', 'C26007'))`,
    )[0]?.pieces;
  // Made a number so that it can be added to; stock asks the database again each time it is
  // called.
  const before = Number(stock());

  await phone.start({ route: 'StockInOrder', params: { receiptNo: 'R-77' } });
  await addTypedGoods(page, 'C26003');
  await addTypedGoods(page, 'C26007');
  await phone.type(page.getByLabel('Warehouse'), 'Milano showroom');
  // A name in full is chosen, and the field left, as soon as the options are there.
  await expect(page.getByLabel('Warehouse')).not.toBeFocused();
  // Saved without a carrier on purpose: the message must come first, and only then are carrier and
  // freight filled in.
  await button(page, 'Save').tap();
  await expect(page.getByText(/^Carrier：/)).toBeVisible();
  await phone.type(page.getByRole('combobox', { name: 'Carrier' }), 'DH');
  await page.getByText('DHL', { exact: true }).tap();
  await phone.type(page.getByLabel('Freight *'), '12,5');

  server.behave('/Instock/insert', { status: 0, info: 'The books are closed.', times: 1 });
  await button(page, 'Save').tap();
  await expect(page.getByText('The books are closed.')).toBeVisible();
  await button(page, '好').tap();
  server.behave('/Instock/insert', { delay: 500, httpStatus: 502, times: 1 });
  await button(page, 'Save').tap();
  await button(page, '好').tap();
  await button(page, 'Save').tap();
  await expect(page.getByText('RK000046')).toBeVisible();

  // Three inserts were tried, of which one was refused and one answered with 502, and a single
  // order may come of them.
  expect(orders).toHaveLength(count + 1);
  const { document } = orders.at(-1) ?? {};
  expect(document).toMatchObject({
    container_no: 'R-77',
    warehouse_id: '2',
    logistics_id: '200001',
    delivery_fee: 12.5,
  });
  const lines = rowsOf(document?.detail);
  expect(new Set(lines.map(({ factory_id }) => factory_id)).size).toBe(2);
  expect(lines.every(({ price }) => Number(price) > 0)).toBe(true);
  expect(stock()).toBe(before + 2);

  await phone.start({ route: 'StockInOrder', params: { mode: 'edit', id: '46' } });
  await addTypedGoods(page, 'C26003');
  await button(page, 'Save').tap();
  // Polled, since no message is awaited after this Save and the stock may change a little later.
  // Two pieces came in before, and the edit adds the third.
  await expect.poll(stock).toBe(before + 3);
  expect(rowsOf(orders.at(-1)?.document.detail).map(({ id }) => id)).toEqual(lines.map(({ id }) => id));
});

/** Without freight a saved order needs nothing but its goods. */
const withoutFreight = { instock: { instock_logistics_funds: '0' } };
/**
 * Finds the last Quantity label and goes up two elements, to the block that holds the label
 * together with its figure.
 */
const sums = (page: Page) => page.getByText('Quantity', { exact: true }).last().locator('../..');
const figures = (page: Page) => page.getByTestId('order-detail-footer');

/**
 * Fits a company with product_factory '0', where a supplier is chosen before reading begins. The
 * test for unknown goods leaves that setting out, and there scanning starts at once. Waiting for
 * Stop scanning keeps tags from being read too early.
 */
async function scanFrom(page: Page, supplier: string) {
  await button(page, 'Scan RFID').tap();
  await button(page, supplier).tap();
  await expect(button(page, 'Stop scanning')).toBeVisible();
}

test('tags are booked on the supplier who was chosen for them, and the saved order is viewed, edited and deleted', async ({
  page,
  phone,
  server,
}) => {
  const company = { ...withoutFreight, product_factory: '0' };
  // Searches anew at each call, so it follows the edits and gives undefined once the order is
  // deleted.
  const stored = () => stockInStore.ordersOf(server).find(({ id }) => id === '46');
  const pieces = () =>
    rowsOf(stored()?.document.detail).map(({ factory_id, quantity }) => [factory_id, quantity]);
  // Three tags that differ only in the piece, so they stand for the same goods.
  const [first = '', second = '', third = ''] = [1, 2, 3].map(piece => epcOf(10, 1, 2, piece));
  await phone.start({ route: 'StockInOrder', hasReader: true, company });
  await scanFrom(page, 'Ricci Knit 10');
  await phone.readTags(first, second, first);
  await button(page, 'Stop scanning').tap();
  await scanFrom(page, 'Hughes Tex 15');
  // The second tag already belongs to Ricci Knit 10 and stays there; only the third is new. That
  // makes 2 + 1 = 3.
  await phone.readTags(second, third);
  await expect(sums(page)).toContainText('3');
  await page.getByRole('checkbox', { name: 'order-rfid-deduction' }).tap();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  // With deduction on, a tag that is read is taken off, and reading it twice takes off one piece:
  // 3 - 1 = 2. The second tag is left for 100010 and the third for 100015.
  await phone.readTags(first, first);
  await expect(sums(page)).toContainText('2');

  await button(page, 'Save').tap();
  await button(page, 'Details').tap();
  await expect(figures(page)).toContainText('Quantity2');
  expect(pieces()).toEqual([
    ['100010', '1'],
    ['100015', '1'],
  ]);

  await button(page, 'More').tap();
  await button(page, 'Edit').tap();
  await scanFrom(page, 'Hughes Tex 15');
  // The second and third tags are in the order already and keep their suppliers. The first was
  // deducted before, so it now comes in under Hughes Tex 15, whose quantity goes from 1 to 2.
  await phone.readTags(first, second, third);
  await button(page, 'Save').tap();
  await expect(figures(page)).toContainText('Quantity3');
  expect(pieces()).toEqual([
    ['100010', '1'],
    ['100015', '2'],
  ]);

  await lookAgain(page);
  await button(page, 'More').tap();
  await button(page, 'Delete').tap();
  await expect(page.getByText('RK000046？')).toBeVisible();
  await button(page, 'Confirm').tap();
  await expect.poll(stored).toBeUndefined();
  // Each call is recorded as a list of its arguments, so flat turns the calls into a plain list of
  // changes.
  const changes = async () => (await phone.calls('AppStockInOrder.notifyChanged')).flat();
  await expect
    .poll(async () => (await changes()).map(change => (change as { action: string }).action))
    .toEqual(['created', 'updated', 'deleted']);
});

test('unknown goods are mapped and received ones taken over, once', async ({ page, phone, server }) => {
  // One tag to be received beforehand, one other of the same goods, and below three tags of goods
  // that are unknown here.
  const [received = '', ...others] = [1, 2].map(piece => epcOf(10, 1, 2, piece));
  const unknown = [1, 2, 3].map(piece => epcOf(900, 1, 2, piece));
  await phone.start({ route: 'StockInOrder', hasReader: true, company: withoutFreight });
  await button(page, 'Scan RFID').tap();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  await phone.readTags(received);
  await expect(sums(page)).toContainText('1');
  await button(page, 'Save').tap();
  await button(page, 'New stock-in').tap();

  await button(page, 'Scan RFID').tap();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  await phone.readTags(received, ...others, ...unknown);
  // Five tags are read, but only the one in others counts at first. The received tag and the three
  // unknown ones wait among the exceptions.
  await expect(sums(page)).toContainText('1');
  await button(page, 'rfid-sold-epc-exceptions').tap();
  await page.getByRole('tab', { name: 'Received（1）' }).tap();
  await expect(page.getByText('RK000046')).toBeVisible();
  await button(page, 'Add N26010').tap();
  // The button goes away once the tag is taken over, so it can't be added twice.
  await expect(button(page, 'Add N26010')).toBeHidden();

  await phone.type(page.getByLabel('Purchase price'), '12,5');
  await phone.back();
  // Tried without a supplier, to see that the import asks for one before it goes on.
  await button(page, 'Confirm import').tap();
  await expect(page.getByText('请选择供应商')).toBeVisible();
  await phone.type(page.getByRole('combobox', { name: 'Suppliers' }), 'Ricci');
  await lookAgain(page);
  await page.getByText('Ricci Knit 10', { exact: true }).tap();
  // Refuses one import. The entered price and supplier must survive it, as the next tap confirms
  // without typing them again.
  server.behave('/App/confirmCrossInstockByEpc', { status: 0, info: 'The books are closed.', times: 1 });
  await button(page, 'Confirm import').tap();
  await expect(page.getByText('The books are closed.')).toBeVisible();
  await button(page, 'Confirm import').tap();
  await expect(button(page, 'Confirm import')).toBeHidden();
  // One counted tag, one taken over and three imported make 5, and with that no exceptions are
  // left.
  await expect(sums(page)).toContainText('5');
  await expect(button(page, 'rfid-sold-epc-exceptions')).toBeHidden();

  await button(page, 'Save').tap();
  await expect(page.getByText('RK000047')).toBeVisible();
  const lines = rowsOf(stockInStore.ordersOf(server).at(-1)?.document.detail);
  // The tags of all lines are gathered and sorted, so it doesn't matter how they are spread over
  // the lines. A tag booked twice would make the list too long.
  expect(lines.flatMap(({ epc_list }) => rowsOf(epc_list)).sort()).toEqual([received, ...others, ...unknown]);
  // The three unknown tags share one line of 3 pieces, with the chosen supplier and the typed 12,5
  // stored as 12.5.
  expect(lines.find(({ product_no }) => product_no === 'S700900')).toMatchObject({
    factory_id: '100010',
    price: '12.5',
    quantity: '3',
  });
});

test('a product that is made on the way is in the cart at once; without one the list goes on', async ({
  page,
  phone,
}) => {
  await phone.start({ route: 'StockInOrder' });
  await button(page, 'Add product').tap();
  const add = page.getByLabel('product-list-add');
  await add.tap();
  // Leaves the new product's page without making one. The list must still be usable, so its add
  // button is tapped once more.
  await page.getByText('Close', { exact: true }).tap();
  await add.tap();
  await button(page, 'Store').tap();
  // The message belongs to the product just stored, which was not picked from the list by hand.
  await expect(page.getByText('This product has no colours or sizes yet')).toBeVisible();
});
