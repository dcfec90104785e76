/*
 * Plays a stock count with an RFID reader: tags are read, shown on the screen and saved as the new
 * stock of one warehouse. The lock records of the server go to the screen as it opens, so a test
 * that needs older locks has to leave them before `openStocktaking`. Tags then arrive through
 * `phone.readTags` or straight through the reader in the page. At the end the tests look at the
 * stock and at the locks that user '7' still holds.
 */
import type { Page } from '@playwright/test';
import { epcOf } from '#standin/company/tags';
import { adjustmentsOf, leaveLocked, lockRecords, stockOf } from '#standin/server/stocktakingActions';
import { expect, type Phone, test } from './app';

type Server = Parameters<typeof lockRecords>[0];

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Pieces are numbered from 1, so two calls for the same product and size overlap: the 3 tags of
 * `tagsOf(10, 2, 3)` are among the 5 of `tagsOf(10, 2, 5)`.
 */
const tagsOf = (product: number, size: number, pieces: number) =>
  Array.from({ length: pieces }, (_, piece) => epcOf(product, 1, size, piece + 1));

const WAREHOUSE = { id: '1', value: 'Main' };

/**
 * Both the warehouse and the locks travel as JSON text in the route's parameters, and the locks
 * are those of this very moment.
 */
function openStocktaking(phone: Phone, server: Server) {
  return phone.start({
    route: 'Stocktaking',
    hasReader: true,
    params: {
      defaultWarehouseJson: JSON.stringify(WAREHOUSE),
      lockedProductListJson: JSON.stringify(lockRecords(server)),
    },
  });
}

async function pressTrigger(page: Page) {
  await page.evaluate(() => {
    (window as unknown as { standin: { rfid: { pressTrigger(): void } } }).standin.rfid.pressTrigger();
  });
}

interface Reader {
  carton(specifications: number, pieces: number): Promise<string[]>;
  layTags(epcs: string[], reading: { readsPerSecond: number; repeats: number }): Promise<unknown>;
}

const ownLocks = (server: Server) =>
  lockRecords(server)
    .filter(({ user_id }) => user_id === '7')
    .map(({ product_id }) => product_id);

test('what was counted with trigger and button becomes the stock', async ({ page, phone, server }) => {
  const stock = (product_id: number, size_id: number) =>
    stockOf(server, { product_id, color_id: 1, size_id, warehouse_id: WAREHOUSE.id });
  // A colleague is counting product 12, so its stock is noted here and must be unchanged after the
  // save, although 4 of its tags are read.
  const colleagues = stock(12, 2);
  await openStocktaking(phone, server);
  await expect(button(page, 'Scan RFID')).toBeVisible();
  await pressTrigger(page);
  await expect(button(page, 'Stop scanning')).toBeVisible();
  await phone.readTags(...tagsOf(10, 2, 3), ...tagsOf(12, 2, 4));
  await expect(page.getByText('Marco Bruni counts').first()).toBeVisible();
  await expect(page.getByText('N26010').first()).toBeVisible();
  await button(page, 'Stop scanning').click();

  await button(page, 'One product only').click();
  await phone.type(page.getByPlaceholder('Product no.'), '26010');
  await button(page, 'N26010').click();
  await button(page, 'Scan RFID').click();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  // With the count limited to N26010, the tags of product 11 must not count. What remains is two
  // sizes, hence 2 beside SKU.
  await phone.readTags(...tagsOf(11, 2, 2), ...tagsOf(10, 2, 5), ...tagsOf(10, 3, 1));
  await expect(page.getByText('SKU').locator('..')).toContainText('2');

  await button(page, 'Save').click();
  await button(page, 'Confirm').click();
  await expect(page.getByText('The stock is saved')).toBeVisible();
  await expect(page.getByText('暂无产品')).toBeVisible();
  // Size 2 ends at 5 and not at 3 + 5 = 8, as the same three tags were read in both rounds.
  expect([stock(10, 2), stock(10, 3), stock(12, 2)]).toEqual([5, 1, colleagues]);
  expect(adjustmentsOf(server)).toHaveLength(1);
  expect(ownLocks(server)).toEqual([]);
});

test('a slow phone goes on counting while the user scrolls', async ({ page, phone, server }) => {
  await openStocktaking(phone, server);
  const devtools = await page.context().newCDPSession(page);
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: 12 });
  await pressTrigger(page);
  await expect(button(page, 'Stop scanning')).toBeVisible();
  // Not awaited here, so that the tags keep coming in while the loop below scrolls.
  const isRead = page.evaluate(async () => {
    const { rfid } = (window as unknown as { standin: { rfid: Reader } }).standin;
    await rfid.layTags(await rfid.carton(80, 4), { readsPerSecond: 80, repeats: 0 });
    return true;
  });
  await page.mouse.move(180, 400);
  // The race gives `undefined` after 16 ms as long as tags are still being read, and `true` ends
  // the loop. Six turns down and six up bring the list back to where it was.
  for (let turn = 0; !(await Promise.race([isRead, page.waitForTimeout(16)])); turn += 1) {
    await page.mouse.wheel(0, turn % 12 < 6 ? 110 : -110);
  }
  await expect(page.getByText('SKU').locator('..')).toContainText('80');
});

test('locks of an earlier count are given back first', async ({ page, phone, server }) => {
  leaveLocked(server, '5', '6');
  await openStocktaking(phone, server);
  const question = page.getByText('From an earlier count you still hold 2 products');
  await expect(question).toBeVisible();
  // The question can't be passed over with the back key: its Confirm button is still there
  // afterwards.
  await phone.back();
  // A refused release must leave both locks and the question in place, so that confirming again
  // can give them back.
  server.behave('/App/appProductLock', { status: 0, info: 'Too busy', times: 1 });
  await button(page, 'Confirm').click();
  await expect(page.getByText('Too busy')).toBeVisible();
  expect(ownLocks(server)).toEqual(['5', '6']);
  await button(page, 'Confirm').click();
  await expect(question).toBeHidden();
  expect(ownLocks(server)).toEqual([]);
});
