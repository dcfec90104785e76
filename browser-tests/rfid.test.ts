/*
 * Drives the sales order form in a browser while the phone fixture plays an RFID reader, then
 * compares the sums on screen with the orders that the server holds. A company is chosen on one
 * tab and scanning is switched on in another before tags are read. A read ends when the phone has
 * taken the tags, which can be earlier than the form counting them, and several steps press Save
 * in that gap on purpose. The server's order list is shared state: two tests empty it first, the
 * other looks at its last entry.
 */
import type { Page } from '@playwright/test';
import { epcOf } from '#standin/company/tags';
import { rowsOf } from '#standin/server/saleOrderStock';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { expect, type Phone, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * Climbs two parents from the label to the block that also holds the quantity, so it depends on
 * how deeply the label is nested.
 */
const sums = (page: Page) => page.getByText('Receivable').locator('../..');

/** Until each was passed on: the host keeps back what was read a moment ago. */
async function read(phone: Phone, epcs: readonly string[]) {
  // Each round offers only the tags that were not taken yet, so an accepted tag isn't sent twice
  // by one call. The answers line up with the copied list, which is why deleting from the set
  // doesn't shift the positions.
  const left = new Set(epcs);
  await expect
    .poll(async () => {
      const tags = [...left];
      const isHeard = await phone.readTags(...tags);
      for (const [at, epc] of tags.entries()) if (isHeard[at]) left.delete(epc);
      return left.size;
    })
    .toBe(0);
}

async function scan(page: Page) {
  await button(page, 'Scan RFID').click();
  // The changed button shows that scanning is on; without this wait a first read could come too
  // early.
  await expect(button(page, 'Stop scanning')).toBeVisible();
}

/** A new order of a company, ready to read. */
async function beginOrder(page: Page) {
  await choose(page, 'Tessile Aurora S.r.l.');
  await scan(page);
}

async function choose(page: Page, company: string) {
  await page.getByRole('tab', { name: 'More' }).click();
  await page.getByRole('combobox', { name: 'Company name' }).click();
  await page.getByText(company, { exact: true }).click();
  await page.getByRole('tab', { name: 'Selected' }).click();
}

async function save(page: Page) {
  await button(page, 'Save').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
}

test('each tag is on a sales order once, whatever the reader repeats', async ({ page, phone, server }) => {
  // The numbers 10, 1 and 2 return in the name of the delete button further down, which removes
  // this whole group.
  const small = [1, 2, 3].map(piece => epcOf(10, 1, 2, piece));
  const large = [1, 2].map(piece => epcOf(10, 1, 3, piece));
  // Looked up again at each call, because every save adds an order or changes the last one.
  const stored = () => saleOrderStore.ordersOf(server).at(-1)?.document ?? {};
  const storedTags = () => Object.values(stored().epc ?? {}).sort();
  await phone.start({ route: 'SalesOrder', hasReader: true });
  await beginOrder(page);
  const [sold = ''] = small;
  await read(phone, [sold]);
  await expect(sums(page)).toContainText('Quantity1');
  // Not counted yet when the button is pressed.
  await read(phone, large);
  await save(page);
  expect(storedTags()).toEqual([sold, ...large]);
  await button(page, 'Next customer').click();

  const others = [11, 12].map(piece => epcOf(10, 1, 3, piece));
  await beginOrder(page);
  await read(phone, [...small, ...others]);
  // Five tags were read but four count: the first small one was sold with the order before and is
  // held back.
  await expect(sums(page)).toContainText('Quantity4');
  await read(phone, [...others, ...small]);
  await phone.swipe(page.getByText('S', { exact: true }));
  await button(page, 'order-selected-product-sku-delete-0#10#1#2').click();
  // Nothing is read under a question.
  await expect(button(page, 'Scan RFID')).toBeVisible();
  await button(page, 'Confirm').click();
  // The repeated read added nothing: without the two small pieces, 4 - 2 leaves the two others.
  await expect(sums(page)).toContainText('Quantity2');
  await expect(button(page, 'Stop scanning')).toBeVisible();
  // Deleted tags may be read again, so the two small pieces return and the sum is 4 once more.
  await read(phone, [...small, ...others]);
  await expect(sums(page)).toContainText('Quantity4');

  await button(page, 'rfid-sold-epc-exceptions').click();
  // The tag that was held back is now added by hand, which makes 4 + 1 = 5.
  await button(page, 'Add N26010').click();
  await expect(sums(page)).toContainText('Quantity5');
  await save(page);
  expect(storedTags()).toEqual([...small, ...others].sort());
  const pieces = rowsOf(stored().detail).map(({ quantity }) => Number(quantity));
  // Three small and two large pieces, on two lines.
  expect(pieces.sort()).toEqual([2, 3]);
});

test('an order of tags that were read just before the press on save is sent once', async ({
  page,
  phone,
  server,
}) => {
  // Emptied in place, since the server works with this same array; the count at the end then
  // covers this test alone.
  saleOrderStore.ordersOf(server).length = 0;
  await phone.start({ route: 'SalesOrder', hasReader: true });
  await scan(page);
  // Nothing to be sold yet.
  await button(page, 'Save').click();
  await expect(page.getByText('Add a product first')).toBeVisible();
  await choose(page, 'Tessile Aurora S.r.l.');
  // The reader went on.
  const tags = [1, 2].map(piece => epcOf(10, 1, 2, piece));
  await read(phone, tags);
  // The sums aren't awaited here, so the tags may still be uncounted when Save is pressed.
  await save(page);
  const [order, ...others] = saleOrderStore.ordersOf(server);
  expect(others).toEqual([]);
  expect(order).toMatchObject({ lock_version: '1', document: { epc: tags } });
});

test('an order stays open while its tags can’t be looked up', async ({ page, phone, server }) => {
  saleOrderStore.ordersOf(server).length = 0;
  await phone.start({ route: 'SalesOrder', hasReader: true });
  await beginOrder(page);
  const tags = [1, 2].map(piece => epcOf(10, 1, 2, piece));
  await read(phone, tags.slice(0, 1));
  await expect(sums(page)).toContainText('Quantity1');
  // The lookup fails only after 300 ms, so Save is pressed while it is still under way. The first
  // tag was counted before and doesn't depend on it.
  server.behave('/App/getPriceByProductIds', { status: 0, delay: 300 });
  await read(phone, tags.slice(1));
  await button(page, 'Save').click();
  await expect(page.getByRole('dialog')).toContainText('The tags could not be read');
  expect(saleOrderStore.ordersOf(server)).toHaveLength(0);

  // Without settings the route answers normally again.
  server.behave('/App/getPriceByProductIds');
  await button(page, 'Confirm').click();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  await read(phone, tags);
  await save(page);
  // An array must match in length too, so this also proves that there is exactly one order, saved
  // once.
  expect(saleOrderStore.ordersOf(server)).toMatchObject([{ lock_version: '1', document: { epc: tags } }]);
});
