/*
 * Drives the yarn order form in a browser and then compares what the page says with what the
 * server has stored. The tests fill the form through startOrder, lookUp and typeNew, press save,
 * wait for a visible result and then read the record with findYarnOrder. Waiting on the page comes
 * first because the store is read once, without retries. New orders are expected under id 41,
 * shown as SZ000041, so a test needs a server on which 41 is the next free id; the absence of 42
 * then shows that nothing was stored twice.
 */
import type { Locator, Page } from '@playwright/test';
import { findYarnOrder } from '#standin/server/yarnOrders';
import { expect, lookAgain, type Phone, placeOf, test } from '../app';

/**
 * 24 × 60 × 60 × 1000 milliseconds.
 */
const DAY = 86_400_000;

/**
 * The match has to be exact: getByLabel otherwise accepts parts of a label, and '纱线 1' would also
 * find '纱线 10'.
 */
const field = (page: Page, label: string) => page.getByLabel(label, { exact: true });

/**
 * Types a term into the last field with this label and taps the suggestion. The option differs
 * from the term where just the beginning of a name is typed, as with 'Filati' for 'Filati 36'.
 */
async function lookUp(page: Page, phone: Phone, label: string, term: string, option = term) {
  await phone.type(field(page, label).last(), term);
  await page.getByRole('menuitem', { name: option }).tap();
}

/** In two yarns, one of them coloured, and three colours. */
async function startOrder(page: Page, phone: Phone, quantities: string[]) {
  // The customer is chosen first, then the product. The wait for the first yarn's name makes sure
  // that the product's data has arrived before quantities are typed into its rows.
  await phone.start({ route: 'newProduct' });
  await lookUp(page, phone, '客户', 'Kowalski Od', 'Kowalski Odzież');
  await lookUp(page, phone, '产品号', 'C26024');
  await expect(field(page, '纱线 1')).toHaveText('Merino yarn');
  // Entries count from 0 and the labels from 1, so ['30', '20', '10'] fills '数量 1' to '数量 3'. An
  // empty list leaves the quantities untouched.
  for (const [at, quantity] of quantities.entries()) {
    await phone.type(field(page, `数量 ${at + 1}`), quantity);
  }
}

/**
 * Presses the button and does not wait for an outcome; the caller has to expect a message or a
 * number afterwards.
 */
const save = (page: Page) => page.getByRole('button', { name: '保存' }).tap();

test('a new yarn order in three colours goes to two factories', async ({ page, phone, server }) => {
  await startOrder(page, phone, ['30', '20', '10']);
  await page.getByText('待针织').tap();
  // Two elements up from the heading is the whole sheet. Searching inside it keeps the form behind
  // it out of the matches.
  const sheet = page.getByText('针织外发').locator('xpath=../..');
  const confirm = sheet.getByRole('button', { name: '确定' });
  // Matches text boxes whose name begins with one digit and a space. A locator is resolved anew at
  // each use, so this one stands for three boxes before the split and six after it.
  const quantities = sheet.getByRole('textbox', { name: /^\d / });
  // 25 of the 30 stay with the first factory. After the split the remaining 5 are expected in the
  // fourth box, index 3, which is the first one of the second factory.
  await phone.type(quantities.first(), '25');
  await sheet.getByRole('button', { name: '分货' }).tap();
  await expect(quantities).toHaveCount(6);
  await expect(quantities.nth(3)).toHaveValue('5');
  await expect(quantities.nth(3)).toBeInViewport();
  // This first attempt is refused because a company is missing, and the sheet stays open. Once
  // lookUp has filled the last company field, the same button closes it.
  await confirm.tap();
  await expect(page.getByText('工序公司必填')).toBeVisible();
  await lookUp(page, phone, '针织公司', 'Filati', 'Filati 36');
  await confirm.tap();
  await expect(sheet).toBeHidden();
  await save(page);

  await expect(page.getByText('SZ000041')).toBeVisible();
  const first = findYarnOrder(server, '41');
  expect(first).toMatchObject({ client_id: '1', product_id: '24', quantities: [30, 20, 10] });
  // Reduces the send-outs to bare quantities. The first colour is split into 25 and 5; the other
  // two went out whole, so the second send-out has a single part and no zeros.
  const sent = first?.processes[0]?.sendOuts.map(({ parts }) => parts.map(({ quantity }) => quantity));
  expect(sent).toEqual([[25, 20, 10], [5]]);

  // As long as nothing has changed, it is the order that is stored already, also on the next day.
  await phone.back();
  // The number of the first save has to be gone, or the check after the second save would be met
  // by the old text.
  await expect(page.getByText('SZ000041')).toBeHidden();
  // Changes the date that the page sees while its timers keep running.
  await page.clock.setFixedTime(Date.now() + DAY);
  await save(page);
  await expect(page.getByText('SZ000041')).toBeVisible();
  expect(findYarnOrder(server, '42')).toBeUndefined();
  await page.getByRole('button', { name: '继续新增' }).tap();
  await expect(field(page, '客户')).toHaveValue('');
  // With no yarn chosen the cell shows its bare caption, so the form has really been emptied.
  await expect(field(page, '纱线 1')).toHaveText('纱线');
});

test('an order is copied, and the copy edited', async ({ page, phone, server }) => {
  await phone.start({ route: 'newProduct', params: { type: 'copy', id: '24' } });
  await expect(field(page, '产品号')).toHaveValue('C26024');
  await phone.type(field(page, '数量 2'), '7');
  await save(page);
  await expect(page.getByText('SZ000041')).toBeVisible();
  // The fallback to an empty object is there for the types: the lookup may return undefined, which
  // can't be destructured.
  const { yarns } = findYarnOrder(server, '24') ?? {};
  // The copy takes over the yarns but not the quantities: just the second colour has the 7 typed
  // here, the others are 0.
  expect(findYarnOrder(server, '41')).toMatchObject({ quantities: [0, 7, 0], yarns });

  // Edits the order that the copy has just created, so the first half of the test must have
  // succeeded.
  await phone.start({ route: 'newProduct', params: { type: 'edit', id: '41' } });
  await phone.type(field(page, '数量 3'), '12');
  await page.getByRole('switch', { name: '加急' }).tap();
  await save(page);
  await expect(page.getByText('保存成功')).toBeVisible();
  expect(findYarnOrder(server, '41')).toMatchObject({ is_urgent: '1', quantities: [0, 7, 12] });
  // Polled because the call to the host may come later than the message on the page.
  await expect.poll(() => phone.calls('AppRouter.goBack')).toHaveLength(1);
});

test('with goods outside, an order keeps its customer, product and colours; else a colour can be deleted', async ({
  page,
  phone,
}) => {
  const question = page.getByText('确定要删除这一行吗？');
  // A press of 800 ms counts as holding the row. With force, Playwright skips its checks of
  // whether the element can be clicked.
  const holdFirstRow = () =>
    page.getByRole('button', { name: '第1行' }).first().click({ delay: 800, force: true });
  await phone.start({ route: 'newProduct', params: { type: 'edit', id: '24' } });
  await expect(field(page, '产品号')).toHaveValue('C26024');
  await holdFirstRow();
  await expect(question).toBeVisible();

  await phone.start({ route: 'newProduct', params: { type: 'edit', id: '2' } });
  // Waits for the second order, so that the press lands on its rows and not on those of order 24,
  // which may be deleted.
  await expect(field(page, '产品号')).toHaveValue('V26002');
  await holdFirstRow();
  await expect(question).toBeHidden();
  // Created on a page of the host that another one has opened.
  await phone.notify('AppNotification.NativeNotNewProduct', { productID: '3', productNo: 'C26003' });
  await phone.notify('AppNotification.NativeNotNewClient', { clientID: '3', clientName: 'Kiki' });
  // The fields are compared after lookAgain, when both notices have been sent, and must still hold
  // the order's own product and customer.
  await lookAgain(page);
  await expect(field(page, '产品号')).toHaveValue('V26002');
  await expect(field(page, '客户')).toHaveValue('Dziewiarstwo Wiśniewska');
});

test('an order that was stored unheard is not stored twice, and later changes are named', async ({
  page,
  phone,
  server,
}) => {
  await startOrder(page, phone, ['30']);
  // With times set to 1 the next insert alone is refused; the setting for the following attempt
  // can then be made without clearing this one.
  server.behave('/YarnProduction/insert', { status: 0, info: 'The books are closed.', times: 1 });
  await save(page);
  await expect(page.getByText('The books are closed.')).toBeVisible();

  // The answer is held back for 8 seconds and the page gives up waiting before that. The
  // expectation below gets 10 seconds for the same reason.
  server.behave('/YarnProduction/insert', { delay: 8000, times: 1 });
  await save(page);
  await expect(page.getByText('网络超时，请稍后重试')).toBeVisible({ timeout: 10_000 });
  await page.getByRole('button', { name: 'OK' }).tap();

  // The connection breaks after the server has handled the request. The order exists, as the check
  // for 41 shows, but the page has heard of no success.
  server.behave('/YarnProduction/insert', { disconnect: 'after', times: 1 });
  await save(page);
  await expect(page.getByText('Please check the network')).toBeVisible();
  expect(findYarnOrder(server, '41')).toBeDefined();
  // Typed after the stored attempt, so the server has 30 and the page 40. The next save must
  // report this difference instead of inserting a second order.
  await phone.type(field(page, '数量 1'), '40');
  await save(page);
  await expect(page.getByText('之前的提交已保存，此后的修改未保存，请核对')).toBeVisible();
  await page.getByRole('button', { name: 'OK' }).tap();
  await expect(page.getByText('SZ000041')).toBeVisible();
  expect(findYarnOrder(server, '42')).toBeUndefined();
});

test('what is missing is created on the way', async ({ page, phone }) => {
  await startOrder(page, phone, []);
  // Types a name that the suggestions don't have and presses the button that offers to create it.
  // What opens then differs from case to case and is left to the caller.
  const typeNew = async (label: string, text: string, button: string) => {
    // Out from under the table's fixed heading.
    const cell = field(page, label).first();
    await cell.evaluate(element => element.scrollIntoView({ block: 'center' }));
    await phone.type(cell, text);
    await page.getByRole('button', { name: button }).tap();
  };
  const store = page.getByRole('button', { name: 'Store' });

  await typeNew('颜色 3-2', 'Petrol night', '+新颜色');
  await phone.type(field(page, '新色号'), '777');
  await phone.type(field(page, '分组'), 'Nobody knows it');
  // No group matches the typed text, yet the colour can be confirmed with it.
  await expect(page.getByText('No data')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).tap();
  await expect(field(page, '色号 3-2')).toHaveText('777');
  // The last row has a colour now.
  await expect(field(page, '数量 4')).toBeVisible();

  await typeNew('纱线 2', 'Alpaca', '+新纱线');
  await store.tap();
  await expect(field(page, '纱线 2')).toHaveText('Alpaca');

  await typeNew('针织公司', 'Lana Nuova', '+新针织公司');
  await expect(page.getByText('processID: 7')).toBeVisible();
  await store.tap();
  await expect(field(page, '针织公司')).toHaveValue('Lana Nuova');

  await typeNew('品牌', 'Zeta', '+新品牌');
  await page.getByRole('button', { name: '选择图片' }).tap();
  await page.getByRole('button', { name: '从相册选择' }).tap();
  await expect(field(page, '删除图片 1')).toBeVisible();
  await page.getByRole('button', { name: '确定' }).tap();
  await expect(field(page, '删除图片 1')).toBeHidden();
  await expect(field(page, '品牌')).toHaveValue('Zeta');
  await expect(field(page, '图片 2')).toBeVisible();
});

for (const width of [360, 412]) {
  test(`at ${width} points header and columns stay in line, and the header stays in sight`, async ({
    page,
    phone,
  }) => {
    await page.setViewportSize({ width, height: 640 });
    await startOrder(page, phone, ['12000']);
    const cell = (label: string) => field(page, label).first();
    const edges = async (locator: Locator) => {
      // Left and right edge in whole pixels; rounding keeps fractions from the layout out of the
      // comparison.
      const { x, width: own } = await placeOf(locator);
      return [Math.round(x), Math.round(x + own)];
    };
    // Centres the second yarn's column sideways and puts its row at the lower edge, which leaves
    // room for the heading above.
    await cell('色号 1-2').evaluate(element => element.scrollIntoView({ inline: 'center', block: 'end' }));
    const [left, right] = await edges(cell('纱线 2'));
    // Two cells, code and colour, lie under one yarn heading: the left edge of the first and the
    // right edge of the second must meet the heading's edges.
    expect([(await edges(cell('色号 1-2')))[0], (await edges(cell('颜色 1-2')))[1]]).toEqual([left, right]);
    await expect(cell('数量 1')).toBeInViewport({ ratio: 1 });
    // A scroll width above the client width would mean that the five digits of 12000 are cut off.
    expect(await cell('数量 1').evaluate(input => input.scrollWidth <= input.clientWidth)).toBe(true);

    // Now the row is scrolled to the upper edge, where a heading that moved along with the rows
    // would be out of sight.
    await cell('数量 1').evaluate(element => element.scrollIntoView({ block: 'start' }));
    await expect(cell('纱线 2')).toBeInViewport({ ratio: 1 });
    await expect(page.getByRole('button', { name: '+ 颜色行' })).toBeInViewport({ ratio: 1 });
  });
}
