import type { Page } from '@playwright/test';
import { rowsOf } from '#standin/server/saleOrderStock';
import { stockInStore } from '#standin/server/stockInActions';
import { expect, lookAgain, placeOf, test } from '../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('stock-ins are listed by day, found by what came in, and deleted by a long press', async ({
  page,
  phone,
  server,
}) => {
  const orders = stockInStore.ordersOf(server);
  // The failing reply has to be in place before the start, because the screen asks for its list on
  // opening. Tapping the message is what asks again, and that second request gets the real list.
  server.behave('/Instock/index', { status: 0, info: 'The books are closed.', times: 1 });
  await phone.start({ route: 'StorageList' });
  await page.getByText('The books are closed.').tap();
  await expect(button(page, 'RK000045')).toBeVisible();

  // Some servers tell no status with a list.
  server.behave('/Instock/index', { delay: 300, change: ({ status, ...answer }) => answer });
  // Wheel events go to whatever lies under the pointer, so it must rest on the list first.
  await page.mouse.move(180, 400);
  // One turn of the wheel doesn't reach the oldest stock-in while answers take 300 ms. Each
  // attempt scrolls on by 600 and looks for only 50 ms, so a failed look soon leads to the next
  // scroll.
  await expect(async () => {
    await page.mouse.wheel(0, 600);
    await expect(button(page, 'RK000001')).toBeVisible({ timeout: 50 });
  }).toPass({ intervals: [50] });
  server.behave('/Instock/index');

  await button(page, '筛选').tap();
  // A part of the number is enough: '400' finds the stock-in with C-4008.
  await phone.type(page.getByPlaceholder('收货单号'), '400');
  // This press only puts the keyboard away, and the filter stays open for its Confirm button.
  await phone.back();
  await button(page, 'Confirm').tap();
  await expect(button(page, 'RK000008')).toContainText('C-4008');
  await expect(button(page, 'RK000001')).toBeHidden();
  await expect(page.getByRole('button', { name: /^RK/ })).toHaveCount(4);

  server.behave('/Instock/delete', { status: 0, info: 'It is paid.', times: 1 });
  // The first round is refused with a message, the second has none to expect and goes through. The
  // row must outlive the refusal, since the second round presses it again.
  for (const answer of ['It is paid.', undefined]) {
    // Holding the button down for 700 ms makes this a long press, which brings up the question
    // instead of opening the stock-in.
    await button(page, 'RK000008').click({ delay: 700 });
    await expect(page.getByText('确定删除 RK000008？')).toBeVisible();
    await button(page, '删除').tap();
    if (answer) await expect(page.getByText(answer)).toBeVisible();
  }
  await expect(button(page, 'RK000008')).toBeHidden();
  await expect(button(page, 'RK000006')).toBeVisible();
  // The screen alone could hide a row that still exists, so the server's own orders are checked
  // too.
  expect(orders.map(({ id }) => id)).not.toContain('8');

  await page.getByLabel('Reset').tap();
  await phone.type(page.getByPlaceholder('产品名称/产品号'), 'C26003');
  await page.keyboard.press('Enter');
  // The expected number is worked out from the orders left after the deletion, not written down.
  // `String` lets an id match whether it is kept as a number or as text.
  const found = orders.filter(({ document }) =>
    rowsOf(document.detail).some(({ product_id }) => String(product_id) === '3'),
  );
  await expect(page.getByRole('button', { name: /^RK/ })).toHaveCount(found.length);
});

/** Opens a product of the sheet and puts one more piece of its first colour and size into the order. */
async function addPiece(page: Page, productNo: string) {
  await button(page, '添加产品').tap();
  await button(page, productNo).tap();
  // Names such as "Camel XS +" end in a plus sign, and the first match is the first size of the
  // first colour.
  await page.getByRole('button', { name: /\+$/ }).first().tap();
  await button(page, '确定添加').tap();
}

test('a stock-in is stored once, as it was last typed, whatever becomes of the answers', async ({
  page,
  phone,
  server,
}) => {
  const orders = stockInStore.ordersOf(server);
  // Counted before the form opens, so that each later check can ask for exactly one order more.
  const count = orders.length;
  await phone.start({ route: 'StorageEdit', company: { product_factory: '0' } });
  await phone.type(page.getByLabel('收货单号'), 'R-5');
  await phone.type(page.getByLabel('仓库'), 'Mil');
  await page.getByText('Milano showroom').tap();
  await phone.type(page.getByLabel('物流公司'), 'ups');
  // Saving without a product is refused with a message, and what was typed before has to survive
  // it: the same values are looked for in the stored order below.
  await button(page, '保存').tap();
  await expect(page.getByText('请先添加产品')).toBeVisible();
  await button(page, 'OK').tap();
  await addPiece(page, 'C26003');
  await page.getByText('请选择供应商').tap();
  await button(page, 'Taylor Knit 7').tap();
  await expect(page.getByText(/^Taylor Knit 7 \(/)).toBeVisible();

  // The server stores the order but answers with an error, so the form can't know that its first
  // save succeeded.
  server.behave('/Instock/insert', { httpStatus: 502, delay: 300, times: 1 });
  await button(page, '保存').tap();
  await expect.poll(() => orders.length).toBe(count + 1);
  // The button is free again once the failed answer has arrived. Only then does the test change
  // the form, so the two saves don't overlap.
  await expect(button(page, '保存')).toBeEnabled();
  // The form now holds 1 + 1 = 2 pieces. The second save must bring the stored order up to
  // quantity 2, and not add a second order with the same goods.
  await addPiece(page, 'C26003');
  await button(page, '保存').tap();
  await expect(page.getByText('保存成功')).toBeVisible();
  expect(orders).toHaveLength(count + 1);
  const { order_no, document } = orders.at(-1) ?? {};
  await expect(page.getByText(String(order_no))).toBeVisible();
  expect(document).toMatchObject({ container_no: 'R-5', warehouse_id: '2', logistics_id: '200005' });
  expect(rowsOf(document?.detail)).toMatchObject([{ product_id: '3', quantity: '2' }]);
  // What came in is for sale on this phone.
  expect(await phone.calls('AppDataRepository.syncDataWithServer')).toEqual([[{ data: ['storage'] }]]);

  await button(page, '继续新增').tap();
  await expect(page.getByText('暂无产品')).toBeVisible();
  await expect(page.getByLabel('收货单号')).toHaveValue('');
});

test('a size stays under the finger when the keyboard goes', async ({ page, phone }) => {
  // All that is touched has room above the keyboard, without any scrolling.
  await page.setViewportSize({ width: 360, height: 850 });
  await phone.start({ route: 'StorageEdit', company: { product_factory: '0' } });
  await button(page, '添加产品').tap();
  await button(page, 'C26003').tap();
  // A button without a box counts as 0, which can't pass for the footer's place at the bottom.
  const top = async (name: string) => (await button(page, name).boundingBox())?.y ?? 0;
  const footer = await top('确定添加');
  await phone.type(page.getByLabel('Camel XS', { exact: true }), '10');
  // The footer moves up when the keyboard opens. Waiting for that makes sure the next place is
  // measured with the keyboard in view.
  await expect.poll(() => top('确定添加')).toBeLessThan(footer);
  const place = await top('Camel S +');
  await button(page, 'Camel S +').tap();
  // The tap on the plus button sends the keyboard away, and the footer returns to where it began.
  // The size must not have moved meanwhile, and the tap must have counted: 10 typed and 1 added
  // make 11.
  await expect.poll(() => top('确定添加')).toBe(footer);
  expect(await top('Camel S +')).toBe(place);
  await expect(page.getByText('数量 11')).toBeVisible();
});

test('so does it at the list’s end, where the typed size stays in sight on a short screen', async ({
  page,
  phone,
}) => {
  await phone.start({ route: 'StorageEdit', company: { product_factory: '0' } });
  await button(page, '添加产品').tap();
  await button(page, 'C26003').tap();
  const pieces = (size: string) => page.getByLabel(`Lurex gold ${size}`, { exact: true });
  await page.mouse.move(180, 400);
  await expect(async () => {
    await page.mouse.wheel(0, 600);
    await expect(pieces('M')).toBeVisible({ timeout: 50 });
  }).toPass({ intervals: [50] });
  await phone.type(pieces('M'), '7');
  await expect(page.getByText('数量 7')).toBeVisible();
  // The typed field has to start below the pinned colour row. With the colour's text at 100 and 20
  // high, its middle is 110, so the field may begin at 130 or lower.
  const [typed, color] = [await placeOf(pieces('M')), await placeOf(page.getByText('Lurex gold').last())];
  // The pinned row of the colour ends 20 below the middle of its text.
  expect(typed.y).toBeGreaterThanOrEqual(color.y + color.height / 2 + 20);

  // The place is measured once and all three taps go to the same point. Should the list shift
  // after one of them, the next would miss the button and the count would fall short of 3.
  const { x, y } = await placeOf(button(page, 'Lurex gold XXL +'));
  for (let press = 0; press < 3; press += 1) {
    await page.touchscreen.tap(x + 20, y + 10);
    await lookAgain(page);
  }
  await expect(pieces('M')).toHaveValue('7');
  await expect(pieces('XXL')).toHaveValue('3');
});

test('a saved stock-in is changed without losing what the form doesn’t show', async ({
  page,
  phone,
  server,
}) => {
  const order = stockInStore.ordersOf(server).find(({ id }) => id === '42');
  if (!order) throw new Error('No order 42');
  // These values are put into the stored order before the form loads it. A save that sent only the
  // visible fields would lose them.
  Object.assign(order.document, { sys_id: '77', sale_order_id: '5', fund_state: {} });
  const [line = {}] = rowsOf(order.document.detail);
  order.document.fund_state = { [String(line.factory_id)]: '1' };
  Object.assign(line, { order_product_id: '31', order_color_name: 'Sand', epc_list: ['E1', 'E2'] });
  // A deep copy, so that nothing the update does to the order can reach the values it is compared
  // with.
  const before = structuredClone(order.document);

  // The delay leaves time to see that saving is disabled while no order is loaded. Tapping the
  // message loads it again.
  server.behave('/Instock/edit', { status: 0, info: 'Try again.', delay: 300, times: 1 });
  await phone.start({ route: 'StorageEdit', params: { id: '42' } });
  await expect(button(page, '保存')).toBeDisabled();
  await page.getByText('Try again.').tap();
  await expect(page.getByText('RK000042')).toBeVisible();
  await phone.type(page.getByLabel('注意事项'), 'One carton was wet');
  await addPiece(page, 'C26003');
  // The first save is refused and the second is sent from the same form, so the comment and the
  // added piece must still be there after the refusal.
  server.behave('/Instock/update', { status: 0, info: 'The books are closed.', times: 1 });
  await button(page, '保存').tap();
  await expect(page.getByText('The books are closed.')).toBeVisible();
  await button(page, '保存').tap();
  await expect(page.getByText('保存成功')).toBeVisible();

  const { comments, sys_id, sale_order_id, fund_state, detail } = order.document;
  expect(comments).toBe('One carton was wet');
  expect({ sys_id, sale_order_id, fund_state }).toEqual({
    sys_id: '77',
    sale_order_id: '5',
    fund_state: before.fund_state,
  });
  const kept = [
    'id',
    'quantity',
    'discount',
    'factory_id',
    'order_product_id',
    'order_color_name',
    'epc_list',
  ];
  // Values are compared as text, with a missing one as an empty string: 5 equals '5', and the list
  // of E1 and E2 becomes 'E1,E2'.
  const keptOf = (lines: unknown) => rowsOf(lines).map(row => kept.map(name => String(row[name] ?? '')));
  // The new line comes last and is left out here. The earlier lines must be the same as before and
  // in the same order.
  expect(keptOf(detail).slice(0, -1)).toEqual(keptOf(before.detail));
  // The ids are looked up by product number, so the check doesn't depend on how the sample data
  // are numbered.
  const [product = {}] = server.rows('SELECT id, factory_id FROM product WHERE product_no = :no', {
    no: 'C26003',
  });
  expect(rowsOf(detail).at(-1)).toMatchObject({
    product_id: String(product.id),
    factory_id: String(product.factory_id),
    quantity: '1',
  });
});
