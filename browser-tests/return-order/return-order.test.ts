/*
 * Follows a single return order from the empty form to the stored record: goods added by hand and
 * by tag, a refund, later changes, and failed saves. beginReturn fills in the customer and the
 * company, addTypedGoods adds one piece, and the tests press Save themselves. Results are read
 * twice, from the sums on the page and from returnOrderStore. The store is read after the page has
 * confirmed the save, or by polling, because a request may still be under way when the press
 * returns.
 */
import type { Page } from '@playwright/test';
import { epcOf } from '#standin/company/tags';
import { returnOrderStore } from '#standin/server/returnOrderActions';
import { rowsOf } from '#standin/server/saleOrderStock';
import { moveTags } from '#standin/server/tagPlaces';
import { expect, lookAgain, type Phone, test } from '../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The caption alone has no figures; two elements up is the block that holds all the sums.
 */
const sums = (page: Page) => page.getByText('To refund', { exact: true }).locator('../..');
const figures = (page: Page) => page.getByTestId('return-order-detail-footer');
/** Sales can be linked where a return isn't offset against the next one. */
const company = { sale: { return_deduction: '0' } };

/**
 * The page is told that there is a reader, without which nothing could be scanned. The company
 * comes from the tab 'More' and is chosen before goods are added.
 */
async function beginReturn(page: Page, phone: Phone) {
  await phone.start({ route: 'ReturnOrder', hasReader: true, company });
  await phone.type(page.getByLabel('Select a customer'), 'García Moda');
  await page.getByText('García Modas', { exact: true }).click();
  await page.getByRole('tab', { name: 'More' }).click();
  await page.getByRole('combobox', { name: 'Company name' }).click();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).click();
}

/**
 * Adds one piece of C26003 with the second plus button, so each call raises the quantity by 1.
 */
async function addTypedGoods(page: Page) {
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  await page.getByLabel('product-selection-cart-plus').nth(1).click();
  await page.getByLabel('product-selection-close').click();
  await lookAgain(page);
}

test('goods of a linked sale come back by hand and by tag, are refunded, changed and deleted', async ({
  page,
  phone,
  server,
}) => {
  // Three tags of the same article that differ in the piece number. The cast turns the array from
  // map into a tuple, so that the three names are strings and not possibly undefined.
  const [sold, returned, unknown] = [21, 22, 23].map(piece => epcOf(10, 1, 2, piece)) as [
    string,
    string,
    string,
  ];
  const sale = { id: '901', lock_version: '1', order_no: 'XS901', document: { epc: [sold, returned] } };
  const earlier = { id: '902', lock_version: '1', order_no: 'TH902', document: { epc: [returned] } };
  // The order of the two moves matters: the sale takes out both tags, then the earlier return
  // brings one back. Just the first tag is left as sold and not returned.
  moveTags(server, { controller: '/SaleOrder', order: sale }, undefined);
  moveTags(server, { controller: '/ReturnSaleOrder', order: earlier }, undefined);
  // Reads the order stored last, which is the new one only after the save.
  const stored = () => returnOrderStore.ordersOf(server).at(-1)?.document ?? {};

  await beginReturn(page, phone);
  await button(page, 'Linked sales').click();
  await page.getByRole('checkbox', { name: /^XS/ }).first().click();
  await button(page, 'Confirm').click();
  await addTypedGoods(page);
  await expect(sums(page)).toContainText('Quantity1');
  await button(page, 'Scan RFID').click();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  // One typed piece and three tags make 2 and not 4: the tag that is still sold counts at once,
  // the other two become exceptions.
  await phone.readTags(sold, returned, unknown);
  await expect(sums(page)).toContainText('Quantity2');
  await button(page, 'rfid-sold-epc-exceptions').click();
  // Takes one exception into the return by hand and brings the quantity to 3. The stored tags
  // below show that it is the one returned before; the unknown one stays out.
  await button(page, 'Add N26010').click();
  await expect(sums(page)).toContainText('Quantity3');

  await page.getByText('+Refund').click();
  await phone.type(page.getByRole('textbox', { name: 'Card' }), '50');
  await button(page, 'Confirm').click();
  // The money came from an account in euros.
  await expect(button(page, 'Currency')).toBeDisabled();
  await button(page, 'Save').click();
  await button(page, 'Details').click();
  await expect(figures(page)).toContainText('Quantity3');
  await expect(figures(page)).toContainText('Refunded50.00');
  // Sorted, because the order of reading isn't fixed; the expected pair is already in ascending
  // order by its piece numbers, 21 and 22. Object.values copes with a list as well as with a keyed
  // object.
  expect(Object.values(stored().epc ?? {}).sort()).toEqual([sold, returned]);
  expect(rowsOf(stored().sale_order_ids)).toHaveLength(1);

  await button(page, 'More').click();
  await button(page, 'Edit').click();
  // One more piece makes 4, while the refund of 50 must come through the edit unchanged.
  await addTypedGoods(page);
  await button(page, 'Save').click();
  await expect(figures(page)).toContainText('Quantity4');
  await expect(figures(page)).toContainText('Refunded50.00');

  // Counted after both saves, so that the deletion is expected to lower it by exactly one.
  const count = returnOrderStore.ordersOf(server).length;
  await lookAgain(page);
  await button(page, 'More').click();
  await button(page, 'Delete').click();
  await button(page, 'Confirm').click();
  await expect.poll(() => returnOrderStore.ordersOf(server).length).toBe(count - 1);
});

test('a saved return keeps its discounts, though its customer was typed over', async ({
  page,
  phone,
  server,
}) => {
  const stored = () => returnOrderStore.ordersOf(server).find(({ id }) => id === '1');
  // Looks the order up anew at each call and turns the discounts into numbers, so that '0.95' and
  // 0.95 compare as equal.
  const discounts = () => rowsOf(stored()?.document.detail).map(({ discount }) => Number(discount));
  // Has to be read before the page starts, as the stored order is changed later.
  const before = discounts();
  await phone.start({ route: 'ReturnOrder', params: { mode: 'edit', id: '1' } });
  const customer = page.getByLabel('Select a customer');
  await expect(customer).toHaveValue('Dziewiarstwo Wiśniewska');
  // An incomplete name stands in the field while goods are added, so at that moment no customer is
  // chosen by it.
  await phone.type(customer, 'Dziewiarstwo Wi');
  await phone.back();
  await addTypedGoods(page);
  await phone.type(customer, 'Dziewiarstwo Wi');
  // Choosing the same customer again must not recalculate the rows that were there before.
  await page.getByRole('menuitem', { name: 'Dziewiarstwo Wiśniewska', exact: true }).tap();
  await expect(button(page, 'Edit')).toBeVisible();
  await button(page, 'Save').tap();
  // The raised version tells that the save has arrived; comparing discounts earlier would read the
  // old order.
  await expect.poll(() => stored()?.lock_version).toBe('2');
  // What was added while the name was typed has the customer's own.
  expect(discounts()).toEqual([...before, 0.95]);
});

test('a return stays on the page until a slow or refusing server has taken it', async ({
  page,
  phone,
  server,
}) => {
  const count = returnOrderStore.ordersOf(server).length;
  await beginReturn(page, phone);
  await addTypedGoods(page);
  server.behave('/ReturnSaleOrder/insert', { status: 0, info: 'The books are closed.', times: 1 });
  await button(page, 'Save').click();
  await expect(page.getByText('The books are closed.')).toBeVisible();
  await button(page, 'Confirm').click();
  // The second failure comes from the HTTP layer after 800 ms and not as an answer with a reason,
  // so the page shows a general message.
  server.behave('/ReturnSaleOrder/insert', { delay: 800, httpStatus: 502, times: 1 });
  await button(page, 'Save').click();
  await expect(page.getByText('Something went wrong. Please wait.')).toBeVisible();
  await button(page, 'Confirm').click();
  await button(page, 'Save').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // Three presses of Save, two of them failed, add one order. The goods were typed once, so the
  // form kept them through both failures.
  expect(returnOrderStore.ordersOf(server)).toHaveLength(count + 1);
});
