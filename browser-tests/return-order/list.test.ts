/*
 * Checks the list of return orders: its filters, its loading while scrolling, its totals, and the
 * sheet with actions that belongs to an order. Tests enter through openList, find an order by its
 * number with card and reach its actions with openSheet. The expected orders come from
 * returnOrderStore, which holds what the server has. Some tests slow down or refuse requests with
 * server.behave; without a times option such a setting lasts until the path is set again, so they
 * clear or replace it themselves.
 */
import type { Page } from '@playwright/test';
import { returnOrderStore } from '#standin/server/returnOrderActions';
import { expect, lookAgain, type Phone, placeOf, test } from '../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The accessible name of a card begins with the number and a space. Both ends are needed: without
 * the space, 'TH00004' would match TH000045 as well.
 */
const card = (page: Page, orderNo: string) => page.getByRole('button', { name: new RegExp(`^${orderNo} `) });
const totals = (page: Page) => page.getByTestId('return-order-list-totals');

async function openList(page: Page, phone: Phone) {
  await phone.start({ route: 'ReturnOrderList' });
  await expect(card(page, 'TH000045')).toBeVisible();
}

/** The sheet of one order. */
async function openSheet(page: Page, orderNo: string) {
  // The button lies beside the card and not in it, so the search starts from the parent element.
  // This also keeps it to the one order.
  await card(page, orderNo).locator('..').getByRole('button', { name: 'More' }).click();
  await expect(button(page, 'WeChat')).toBeVisible();
}

test('finds the returns of a customer, of some days and of a number', async ({ page, phone }) => {
  await openList(page, phone);
  // The chosen range is told by its bold type, 700 against 400. The expectation is returned and
  // has to be awaited by the caller.
  const isChosen = (days: string) => expect(page.getByText(days)).toHaveCSS('font-weight', '700');
  await isChosen('180 days');
  await button(page, 'Customer name').click();
  await expect(page.getByPlaceholder('Search')).toBeFocused();
  // Goes to whatever has the focus, which is why the focus of the search field is checked first.
  await page.keyboard.type('herrera');
  await button(page, 'Tienda Herrera').click();
  await expect(card(page, 'TH000045')).toBeHidden();
  await expect(card(page, 'TH000044')).toBeVisible();

  // Lifts both the customer and the range of days, as the reappearing order and the normal weight
  // of '180 days' show.
  await button(page, 'All').click();
  await expect(card(page, 'TH000045')).toBeVisible();
  await expect(page.getByText('180 days')).toHaveCSS('font-weight', '400');

  await button(page, '30 days').click();
  await isChosen('30 days');
  await button(page, 'More').first().click();
  // '0004' occurs in TH000045, TH000044 and TH000040 alike. That the first one disappears is
  // therefore the work of the status chosen next, not of the number.
  await phone.type(page.getByPlaceholder('Return number'), '0004');
  await phone.back();
  await page.getByText('All', { exact: true }).click();
  await page.getByText('Unavailable', { exact: true }).click();
  await button(page, 'Confirm').click();
  await expect(card(page, 'TH000045')).toBeHidden();
  await expect(card(page, 'TH000044')).toBeVisible();
  await expect(card(page, 'TH000040')).toBeVisible();
  await expect(totals(page)).toContainText('Quantity5');
});

test('lists every return once while scrolling to the end', async ({ page, phone, server }) => {
  // The delay makes scrolling overtake the loading, so that the end of the list is reached while
  // pages are still on their way.
  server.behave('/ReturnSaleOrder/index', { delay: 300 });
  await openList(page, phone);
  // Collects numbers across the attempts below, because cards that were scrolled away may no
  // longer be in the document.
  const seen = new Set<string>();
  // Wheel events go to what lies under the pointer, so it has to be over the list.
  await page.mouse.move(180, 400);
  const first = returnOrderStore.ordersOf(server).map(({ order_no }) => order_no);
  // Each attempt scrolls 300 pixels further, adds the visible numbers and compares them with the
  // server's. It is repeated every 50 ms until both sets agree or the time runs out.
  await expect(async () => {
    await page.mouse.wheel(0, 300);
    const labels = await page
      .locator('[role="button"][aria-label^="TH"]')
      .evaluateAll(cards => cards.map(shown => shown.getAttribute('aria-label')?.split(' ')[0] ?? ''));
    for (const label of labels) seen.add(label);
    // Both sides are copied before sorting, since sort changes an array in place, and the order of
    // appearance doesn't matter here.
    expect([...seen].sort()).toEqual([...first].sort());
  }).toPass({ intervals: [50] });
  server.behave('/ReturnSaleOrder/index');
});

test('an order that was changed or deleted on its own page is so in the list', async ({
  page,
  phone,
  server,
}) => {
  await openList(page, phone);
  await page.mouse.move(180, 400);
  // Leaves the top of the list, because a list that jumps back to its beginning would go unnoticed
  // there.
  await page.mouse.wheel(0, 500);
  const row = card(page, 'TH000036');
  await expect(row).toBeInViewport();
  await expect(row).toContainText('140.32€');
  // The position before editing; after the return to the list the card must be at exactly this
  // height.
  const { y } = await placeOf(row);
  await openSheet(page, 'TH000036');
  await button(page, 'Edit').click();
  await expect(page.getByText('Edit return TH000036')).toBeVisible();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  await page.getByLabel('product-selection-cart-plus').nth(1).click();
  await page.getByLabel('product-selection-close').click();
  await lookAgain(page);
  // Makes the reload slow, so that the list has to keep its place while the fresh data is still
  // missing.
  server.behave('/ReturnSaleOrder/index', { delay: 1000 });
  await button(page, 'Save').click();
  await expect(page.getByTestId('return-order-detail-footer')).toContainText('Quantity2');
  await button(page, 'Back').last().click();
  // Waits for the old amount to go first. The position is compared after that, when the change has
  // reached the card.
  await expect(row).not.toContainText('140.32€');
  expect((await placeOf(row)).y).toBe(y);

  await row.click();
  await button(page, 'More').last().click();
  await button(page, 'Delete').click();
  await page.getByRole('dialog').getByText('Confirm').click();
  await expect(row).toBeHidden();
  // The next older order is in sight, so the deletion did not throw the list back to its top.
  await expect(card(page, 'TH000035')).toBeInViewport();
  server.behave('/ReturnSaleOrder/index');
});

test('a return that was begun at the list’s top is in sight there', async ({ page, phone, server }) => {
  await openList(page, phone);
  await button(page, 'New return').click();
  await phone.type(page.getByLabel('Select a customer'), 'García Moda');
  await page.getByRole('menuitem', { name: 'García Modas', exact: true }).click();
  await page.getByRole('tab', { name: 'More' }).click();
  await page.getByRole('combobox', { name: 'Company name' }).click();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).click();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  await page.getByLabel('product-selection-cart-plus').nth(1).click();
  await page.getByLabel('product-selection-close').click();
  await lookAgain(page);
  await button(page, 'Save').click();
  await button(page, 'List').click();
  // The order stored last is taken to be the new one, so this must be read after the save has
  // finished; the appearance of the 'List' button ensures it.
  const made = String(returnOrderStore.ordersOf(server).at(-1)?.order_no);
  // Whole, but for half a pixel: the heights of the rows above are no whole numbers.
  await expect(card(page, made)).toBeInViewport({ ratio: 0.99 });
  await expect(card(page, 'TH000045')).toBeInViewport();
});

test('prints, shares and deletes a return', async ({ page, phone, server }) => {
  await openList(page, phone);
  await openSheet(page, 'TH000043');
  await button(page, '中文').click();
  await page.getByText('Deutsch').click();
  await button(page, 'Return order').click();
  await expect.poll(() => phone.calls('AppPrint.print')).toHaveLength(1);
  // Searching the serialised calls finds the language at whatever depth the arguments hold it.
  expect(JSON.stringify(await phone.calls('AppPrint.print'))).toContain('"language":"de"');

  const before = await totals(page).textContent();
  // Goes as far as the question and leaves the answer to the caller, who cancels once and confirms
  // twice.
  const remove = async () => {
    await openSheet(page, 'TH000043');
    await button(page, 'Delete').click();
    await expect(page.getByText('Delete this order?')).toBeVisible();
  };
  await remove();
  await button(page, 'Cancel').click();
  // Has no limit on its uses, so it stays in force until the delay below replaces it.
  server.behave('/ReturnSaleOrder/delete', { status: 0, info: 'It has been booked.' });
  await remove();
  await page.getByRole('dialog').getByText('Confirm').click();
  await expect(page.getByText('It has been booked.')).toBeVisible();
  await expect(card(page, 'TH000043')).toBeVisible();
  // The refused deletion must not have touched the sums either; they are compared as the text read
  // before.
  expect(await totals(page).textContent()).toBe(before);

  server.behave('/ReturnSaleOrder/delete', { delay: 500 });
  await remove();
  await page.getByRole('dialog').getByText('Confirm').click();
  await expect(card(page, 'TH000043')).toBeHidden();
  // The fallback is for the types, as textContent may be null.
  await expect(totals(page)).not.toHaveText(before ?? '');
  server.behave('/ReturnSaleOrder/delete');
  expect(JSON.stringify(await phone.calls('AppEvent.publish'))).toContain('"action":"deleted"');
});

test('tells of a failed load, and loads on a tap', async ({ page, phone, server }) => {
  // Set before the page starts, so that its very first request is refused. openList can't be used
  // here: it waits for a card that doesn't come.
  server.behave('/ReturnSaleOrder/index', { status: 0, info: 'No right to see returns.' });
  await phone.start({ route: 'ReturnOrderList' });
  await expect(page.getByText('No right to see returns.')).toBeVisible();
  // The refusal has to be lifted before the tap, which sends the request again.
  server.behave('/ReturnSaleOrder/index');
  await page.getByText('No right to see returns.').click();
  await expect(card(page, 'TH000045')).toBeVisible();
});
