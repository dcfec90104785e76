/*
 * Exercises the lists of production orders, for yarn and for cut goods: sending out, filtering,
 * completing, deleting and editing from a card. openList chooses the list and waits for its newest
 * order; openSheet opens the menu of one card, and answer replies to the question that follows an
 * action there. Troubles set with server.behave, and changes made directly in the server's data,
 * check that the list ends up showing what is stored, even when an answer was late, lost or
 * overtaken by a colleague.
 */
import type { Page, Request } from '@playwright/test';
import { productionOrdersOf } from '#standin/server/productionOrderActions';
import { findYarnOrder } from '#standin/server/yarnOrders';
import { expect, lookAgain, type Phone, test } from '../../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
/**
 * The trailing space ends the number, and first() is needed because an order with several products
 * has a button for each.
 */
const order = (page: Page, orderNo: string) =>
  page.getByRole('button', { name: new RegExp(`^${orderNo} `) }).first();
/**
 * Two levels above the button lies the card, within which the More button belongs to this order
 * alone.
 */
const card = (page: Page, orderNo: string) => order(page, orderNo).locator('../..');

async function openList(page: Page, phone: Phone, isYarn: boolean) {
  await phone.start({ route: 'ProductList', params: isYarn ? { isYarn: '1' } : {} });
  await expect(order(page, isYarn ? 'SZ000040' : 'SC000040')).toBeVisible();
}

async function openSheet(page: Page, orderNo: string) {
  await card(page, orderNo).getByRole('button', { name: 'More' }).click();
  // Waiting for an entry of the sheet matters to the checks that another entry is hidden: these
  // would also pass while the sheet is not open yet.
  await expect(button(page, 'WeChat')).toBeVisible();
}

/**
 * Kept to the dialog, so that the same word elsewhere on the page is not pressed.
 */
const answer = (page: Page, text: string) =>
  page.getByRole('dialog').getByText(text, { exact: true }).click();

/** Chooses a suggestion of the drawer's field. */
async function pick(page: Page, phone: Phone, field: string, typed: string, suggestion: string) {
  await phone.type(page.getByPlaceholder(field), typed);
  await page.getByRole('menuitem', { name: suggestion, exact: true }).click();
}

test('sends out what waits for a process, to two factories', async ({ page, phone, server }) => {
  await openList(page, phone, true);
  server.behave('/YarnProduction/processOrder', { delay: 500 });
  // The list draws an order's processes in a row of their own; the nearest below are its.
  const ironing = page.locator('button:has-text("Ironing"):below([aria-label^="SZ000039 "])').first();
  await ironing.click();
  await expect(page.getByText('整烫外发')).toBeVisible();

  // Matches the first colour in each share. There is one such field now, and two once the goods
  // are divided, where nth(1) is that of the second factory.
  const firstColor = page.getByRole('textbox', { name: /^1 / });
  const waiting = Number(await firstColor.inputValue());
  await phone.type(firstColor, '50');
  await button(page, '分货').click();
  // Dividing gives the second share what the first leaves over: with 50 typed, waiting - 50.
  await expect(firstColor.nth(1)).toHaveValue(String(waiting - 50));
  await expect(firstColor.nth(1)).toBeInViewport();
  await button(page, '确定').click();
  // The second share has no company yet, and nothing is sent until one is chosen.
  await expect(page.getByText('工序公司必填')).toBeVisible();
  await phone.type(page.getByLabel('整烫公司').nth(1), 'e');
  await page.getByRole('menuitem').first().click();

  server.behave('/YarnProduction/processOrder', { status: 0, info: 'The factory is closed.', times: 1 });
  await button(page, '确定').click();
  await expect(page.getByText('The factory is closed.')).toBeVisible();
  // The refusal counted for one request and left the form as it was, so the same press succeeds
  // now.
  await button(page, '确定').click();
  await expect(page.getByText('整烫外发')).toBeHidden();
  await expect(ironing).toContainText('1,020');
  // An order that is not found gives an empty list, which makes the comparison fail with a
  // readable difference.
  const sendOuts = findYarnOrder(server, '39')?.processes.at(-1)?.sendOuts ?? [];
  expect(sendOuts.map(({ parts }) => parts[0]?.quantity)).toEqual([50, waiting - 50]);
});

test('finds yarn production orders by urgency, customer and words', async ({ page, phone, server }) => {
  server.behave('/YarnProduction/index', { delay: 300 });
  await openList(page, phone, true);
  await page.getByRole('switch', { name: 'Urgent' }).click();
  // The disappearance is checked first: SZ000040 was visible from the start, so seeing it proves
  // something only after the list has changed.
  await expect(order(page, 'SZ000039')).toBeHidden();
  await expect(order(page, 'SZ000040')).toBeVisible();

  await button(page, 'Filter').click();
  await pick(page, phone, 'Customer name', 'angelo', "Maglieria D'Angelo");
  await button(page, 'Confirm').click();
  // The switch and the customer apply together, and no urgent order is this customer's. Without
  // the switch, SZ000039 remains.
  await expect(page.getByText('No production orders')).toBeVisible();
  await page.getByRole('switch', { name: 'Urgent' }).click();
  await expect(order(page, 'SZ000039')).toBeVisible();
  await expect(order(page, 'SZ000040')).toBeHidden();

  await button(page, 'Reset').first().click();
  await expect(order(page, 'SZ000040')).toBeVisible();
  server.behave('/YarnProduction/index', { disconnect: 'before' });
  await phone.type(page.getByPlaceholder('Product no. or customer'), 'castillo');
  await expect(page.getByText('Network error. Tap to try again.')).toBeVisible();
  // Without a second argument the server answers normally again. Tapping the message repeats the
  // search for the typed words, not the whole list.
  server.behave('/YarnProduction/index');
  await page.getByText('Network error. Tap to try again.').click();
  await expect(order(page, 'SZ000038')).toBeVisible();
  await expect(order(page, 'SZ000040')).toBeHidden();

  // The login page of a network is no list without orders.
  server.behave('/YarnProduction/index', { change: () => '<html>' });
  await page.getByRole('switch', { name: 'Urgent' }).click();
  await expect(page.getByText('The data could not be loaded').first()).toBeVisible();
});

test('deletes and completes yarn production orders', async ({ page, phone, server }) => {
  await openList(page, phone, true);
  server.behave('/YarnProduction/delete', { status: 0, info: 'Goods are outside already.', times: 1 });
  await openSheet(page, 'SZ000039');
  await button(page, 'Delete').click();
  // Cancel must send nothing. Otherwise it would use up the one refusal, and the next Delete would
  // go through.
  await answer(page, 'Cancel');
  await button(page, 'Delete').click();
  await answer(page, 'Confirm');
  await expect(page.getByText('Goods are outside already.')).toBeVisible();
  // After a refusal the sheet is closed, so it has to be opened again.
  await openSheet(page, 'SZ000039');
  await button(page, 'Delete').click();
  await answer(page, 'Confirm');
  await expect(order(page, 'SZ000039')).toBeHidden();
  expect(findYarnOrder(server, '39')).toBeUndefined();

  await openSheet(page, 'SZ000038');
  await button(page, 'Production completed').click();
  await answer(page, 'Confirm');
  await expect(page.getByText('Done', { exact: true })).toBeVisible();
  await openSheet(page, 'SZ000038');
  // A completed order no longer offers completion.
  await expect(button(page, 'Production completed')).toBeHidden();

  await phone.back();

  // A colleague was quicker.
  const other = findYarnOrder(server, '40');
  // The page is not told about this, so its sheet still offers the completion that the server then
  // refuses.
  if (other) other.isCompleted = true;
  const refusal = { status: 0, info: 'It is completed already.', times: 1 };
  server.behave('/YarnProduction/setFinishDetailState', refusal);
  await openSheet(page, 'SZ000040');
  await button(page, 'Production completed').click();
  await answer(page, 'Confirm');
  await expect(page.getByText(refusal.info)).toBeVisible();
  await openSheet(page, 'SZ000040');
  // The refusal makes the list fetch the order's real state, and the action is gone.
  await expect(button(page, 'Production completed')).toBeHidden();
});

test('shows an order as it was stored, though its form was left before the answer', async ({
  page,
  phone,
  server,
}) => {
  await openList(page, phone, true);
  const quantity = page.getByLabel('数量 1', { exact: true });
  const production = page.locator('button:has-text("Production"):below([aria-label^="SZ000039 "])').first();
  // Edits the first quantity of SZ000039 and saves it while the answer is either late or lost; the
  // trouble holds for that one request.
  const change = async (text: string, trouble: { delay: number } | { disconnect: 'after' }) => {
    await openSheet(page, 'SZ000039');
    await button(page, 'Edit').click();
    await phone.type(quantity, text);
    server.behave('/YarnProduction/update', { ...trouble, times: 1 });
    await button(page, '保存').click();
  };
  await change('9480', { delay: 1500 });
  // The form is left within the 1500 ms before the answer, and the list must still take over the
  // result.
  await phone.back();
  await expect(quantity).toBeHidden();
  // The other quantities of the order come to 520: 9480 + 520 = 10,000, and below 7480 + 520 =
  // 8,000.
  await expect(production).toContainText('10,000');
  await change('7480', { disconnect: 'after' });
  await expect(page.getByText('Please check the network')).toBeVisible();
  await phone.back();
  await expect(production).toContainText('8,000');
});

test('a product that is finished leaves the unfinished ones, and stays among all', async ({
  page,
  phone,
  server,
}) => {
  await openList(page, phone, false);
  const product = (productNo: string) =>
    page.getByRole('button', { name: `SC000040 ${productNo}`, exact: true });
  const press = async (productNo: string, action: string) => {
    await product(productNo).locator('../..').getByRole('button', { name: 'More' }).click();
    await button(page, action).click();
    await answer(page, 'Confirm');
  };
  await press('K26040', 'Production completed');
  // The list starts with unfinished products only, so this one leaves while its neighbour in the
  // same order stays.
  await expect(product('K26040')).toBeHidden();
  await expect(product('K26041')).toBeVisible();

  // Reset also drops the limit to unfinished ones, which brings the finished product back and lets
  // it stay when it is completed again.
  await button(page, 'Reset').first().click();
  await press('K26040', 'Take back completion');
  await expect(page.getByText('Done', { exact: true })).toBeVisible();
  await press('K26040', 'Production completed');
  await expect(product('K26040')).toBeVisible();
  await press('K26040', 'Delete');
  await expect(product('K26040')).toBeHidden();
  // Deleting concerns the whole order, so the other product goes with it.
  await expect(product('K26041')).toBeHidden();

  server.behave('/ProductionOrder/delete', { disconnect: 'after', times: 1 });
  await openSheet(page, 'SC000039');
  await button(page, 'Delete').click();
  await answer(page, 'Confirm');
  // The deletion is stored and only its answer is lost, so the order must leave the list all the
  // same.
  await expect(order(page, 'SC000039')).toBeHidden();
  await expect(order(page, 'SC000038')).toBeVisible();
});

test('an open sheet offers what can be done by now, after a colleague has finished the order', async ({
  page,
  phone,
  server,
}) => {
  await openList(page, phone, false);
  await button(page, 'Reset').first().click();
  await openSheet(page, 'SC000040');
  await expect(button(page, 'Production completed')).toBeVisible();
  const finished = productionOrdersOf(server).find(({ id }) => id === '40');
  // The products are finished in the server's data alone; the page learns of it through the
  // notification that follows.
  for (const goods of finished?.products ?? []) goods.isFinished = true;
  await phone.notify('NativeNotProductionOrderList', { orderID: 40 });
  // The sheet stays open all the while and exchanges its action in place.
  await expect(button(page, 'Take back completion')).toBeVisible();
});

test('reminders and filters narrow the production orders down', async ({ page, phone }) => {
  await openList(page, phone, false);
  await page.getByRole('button', { name: /^At Ironing/ }).click();
  await expect(order(page, 'SC000040')).toBeHidden();
  // A second press on the reminder lifts its filter.
  await page.getByRole('button', { name: /^At Ironing/ }).click();
  await expect(order(page, 'SC000040')).toBeVisible();
  await lookAgain(page);
  await page.getByRole('button', { name: /^To cut/ }).click();
  await expect(page.getByText('NativeStayProcess/index')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).click();

  await button(page, 'Filter').click();
  // Part of a number is enough: SC000039 begins with SC00003, and SC000040 does not.
  await phone.type(page.getByPlaceholder('Production order no.'), 'SC00003');
  await phone.back();
  await button(page, 'Confirm').click();
  await expect(order(page, 'SC000040')).toBeHidden();
  await expect(order(page, 'SC000039')).toBeVisible();
});

test('shows an order that the host has changed amid all that was loaded', async ({ page, phone }) => {
  const asked: string[] = [];
  page.on('request', (request: Request) => {
    const body = request.url().includes('/ProductionOrder/index') ? (request.postData() ?? '') : '';
    // Reads a number from the form data of a request, where the value follows its name after an
    // empty line: nextPage followed by 3 gives "3".
    const fieldOf = (name: string) => body.match(new RegExp(`name="${name}"\\s+(\\d+)`))?.[1];
    if (body !== '') asked.push(`${fieldOf('nextPage')} of ${fieldOf('listRows')}`);
  });
  await openList(page, phone, false);
  await page.mouse.move(180, 400);
  // More orders load as the list nears its end, so the wheel is turned every 200 ms until the
  // third page of 10 has been asked for.
  await expect(async () => {
    await page.mouse.wheel(0, 1500);
    expect(asked).toContain('3 of 10');
  }).toPass({ intervals: [200] });
  await page.mouse.wheel(0, -20_000);
  await expect(order(page, 'SC000040')).toBeInViewport();
  // The list stands at its top when the host names an order further down, which must then come
  // into view.
  await phone.notify('NativeNotProductionOrderList', { orderID: 22, productId: 22 });
  await expect(order(page, 'SC000022')).toBeInViewport();
  // All that was loaded is asked for again at once, as one page of 30 in place of three of 10, so
  // no loaded order drops out.
  expect(asked.at(-1)).toBe('1 of 30');
});
