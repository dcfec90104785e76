import type { Locator, Page } from '@playwright/test';
import { findYarnOrder } from '#standin/server/yarnOrders';
import { expect, type Phone, placeOf, test } from '../../app';

const ACTION = '/YarnProduction/processOrder';
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const openDetail = (phone: Phone, id: string) =>
  phone.start({ route: 'ProductionDetail', params: { id }, lang: 'zh' });

/**
 * Looks the process up anew at each call, so the result reflects what is stored at that moment. It
 * is undefined when the order or the process does not exist.
 */
const processOf = (server: Parameters<typeof findYarnOrder>[0], id: number, type: string) =>
  findYarnOrder(server, id)?.processes.find(process => process.type === type);

test('sends waiting goods out once, whatever the server does', async ({ page, phone, server }) => {
  // One inner list for each send-out, with the quantities of its parts; being a function, it can
  // be asked again after each step.
  const sent = () =>
    processOf(server, 2, '3')?.sendOuts.map(({ parts }) => parts.map(({ quantity }) => quantity));
  await openDetail(phone, '2');
  server.behave(ACTION, { delay: 600, times: 1 });
  await button(page, '染洗').tap();
  await expect(page.getByText('染洗外发')).toBeVisible();
  await phone.type(page.getByLabel('1 Orange'), '200');

  server.behave(ACTION, { status: 0, info: '工厂放假', delay: 600, times: 1 });
  await button(page, '确定').tap();
  // The second press falls into the 600 ms in which the first is unanswered; force skips the wait
  // for the button to be ready. The refusal holds for one request, so a second request would be
  // stored and appear in sent().
  await button(page, '确定').tap({ force: true });
  await expect(page.getByText('工厂放假')).toBeVisible();
  expect(sent()).toEqual([]);

  // The server stores the goods and then drops the connection, so the page reports a failure
  // although the 200 are in.
  server.behave(ACTION, { disconnect: 'after' });
  await button(page, '确定').tap();
  await expect(page.getByText('保存失败')).toBeVisible();
  server.behave(ACTION);
  await phone.type(page.getByLabel('1 Orange'), '300');
  await button(page, '确定').tap();
  // Pressing again must recognise the earlier submission: the page says that it was saved and that
  // the later change to 300 was not.
  await expect(page.getByText('之前的提交已保存，此后的修改未保存，请核对')).toBeVisible();
  await expect(button(page, '染洗 295')).toBeVisible();
  // 200 and 95 make up the 295 on the button; the 300 typed after the lost answer is found
  // nowhere.
  expect(sent()).toEqual([[200], [95]]);
});

test('takes a part of the goods back, and proposes the rest', async ({ page, phone, server }) => {
  await openDetail(phone, '20');
  const quantity = page.getByLabel('1 White');
  await button(page, '取回').tap();
  // The proposed quantity is read from the field, so the checks below compare with it and need no
  // fixed number.
  const open = Number(await quantity.inputValue());
  await phone.type(quantity, '50');
  server.behave(ACTION, { status: 0, info: '仓库已关', delay: 600, times: 1 });
  await button(page, '确定').tap();
  await expect(page.getByText('仓库已关')).toBeVisible();
  // The refused form stays open with its 50, and the same press now goes through.
  await button(page, '确定').tap();
  await expect(page.getByText('保存成功')).toBeVisible();
  // The first retrieval was there before and may hold anything; the list must have exactly one
  // more, with the 50.
  expect(processOf(server, 20, '2')?.sendOuts).toMatchObject([
    { isFinished: false, retrieves: [{}, { quantities: [50] }] },
  ]);
  await button(page, '取回').tap();
  await expect(quantity).toHaveValue(String(open - 50));
});

test('shows what was stored unheard, or by a colleague, so that nobody takes it back twice', async ({
  page,
  phone,
  server,
}) => {
  await openDetail(phone, '20');
  const quantity = page.getByLabel('1 White');
  await button(page, '取回').tap();
  const open = Number(await quantity.inputValue());
  await phone.type(quantity, '50');
  server.behave(ACTION, { disconnect: 'after' });
  await button(page, '确定').tap();
  await expect(page.getByText('保存失败')).toBeVisible();
  server.behave(ACTION);
  // Leaving the form and opening it again has to bring up the stored state: the 50 are already
  // taken off, although their answer was lost.
  await phone.back();
  await button(page, '取回').tap();
  await expect(quantity).toHaveValue(String(open - 50));

  const [, retrieve] = processOf(server, 20, '2')?.sendOuts[0]?.retrieves ?? [];
  // Changing the server's data directly plays the colleague. The open form still proposes open -
  // 50, which is now 20 more than the open - 70 that is left, so the page must refuse it.
  if (retrieve) retrieve.quantities = [70];
  await button(page, '确定').tap();
  await expect(page.getByText(/^Only/)).toBeVisible();
  await phone.back();
  await button(page, '取回').tap();
  await expect(quantity).toHaveValue(String(open - 70));
});

test('cancels what waits, and sends it out after all', async ({ page, phone, server }) => {
  await openDetail(phone, '1');
  await button(page, '取消待加工').tap();
  await expect(page.getByText(/^待加工\d+件$/)).toBeVisible();
  server.behave(ACTION, { status: 0, info: '请先核对', times: 1 });
  await button(page, '确定').tap();
  await expect(page.getByText('请先核对')).toBeVisible();
  // The refusal has closed the question, so cancelling starts over from its button.
  await button(page, '取消待加工').tap();
  await button(page, '确定').tap();
  await button(page, '取消加工').tap();
  await expect(page.getByText('Tot')).toBeVisible();

  await button(page, '外发').tap();
  await expect(page.getByText('加工外发', { exact: true })).toBeVisible();
  await button(page, '确定').tap();
  await expect(page.getByText('保存成功')).toBeVisible();
  // Sending the goods out after all uses up the cancelled quantity: one send-out exists and 0
  // stays cancelled.
  expect(processOf(server, 1, '2')).toMatchObject({ sendOuts: [{ isFinished: false }], cancelled: [0] });
});

test('finishes a send-out, and takes that back', async ({ page, phone, server }) => {
  // Polls the server after confirming, because the press returns before the change is stored.
  const press = async (action: string, isFinished: boolean) => {
    await button(page, '更多').tap();
    await button(page, action).tap();
    await button(page, '确定').tap();
    await expect.poll(() => processOf(server, 2, '2')?.sendOuts).toMatchObject([{ isFinished }]);
  };
  await openDetail(phone, '2');
  await press('加工完成', true);
  // First the next process opens by itself.
  await expect(page.getByText('待染洗')).toBeVisible();
  // Back to the process that was finished, whose menu now offers the opposite action.
  await button(page, /^加工/).tap();
  await press('加工未完成', false);
});

test('changes and deletes what came back', async ({ page, phone, server }) => {
  const retrieves = () => processOf(server, 2, '2')?.sendOuts[0]?.retrieves;
  await openDetail(phone, '2');
  await button(page, '更多').tap();
  await button(page, '编辑').tap();
  await expect(page.getByText('编辑加工取回')).toBeVisible();
  await expect(page.getByLabel('1 White')).toHaveValue('605');
  await phone.type(page.getByLabel('1 White'), '600');
  await button(page, '确定').tap();
  await expect(page.getByText('600', { exact: true }).first()).toBeVisible();
  // Editing replaces the quantity of the one retrieval, 605 by 600, and adds none.
  expect(retrieves()).toMatchObject([{ quantities: [600] }]);

  await button(page, '更多').tap();
  // The same menu deletes the latest entry: first the retrieval, and once that is gone, the
  // send-out it belonged to.
  await button(page, '删除').tap();
  await button(page, '确定').tap();
  await expect(page.getByText('取回', { exact: true })).toHaveCount(1);
  expect(retrieves()).toEqual([]);

  // The send-out itself, of which the answer is lost.
  server.behave(ACTION, { disconnect: 'after', times: 1 });
  await button(page, '更多').tap();
  await button(page, '删除').tap();
  await button(page, '确定').tap();
  // The answer is lost but the deletion is stored, so the page has to find out by itself that the
  // send-out is gone.
  await expect(page.getByText('取回', { exact: true })).toHaveCount(0);
  expect(processOf(server, 2, '2')?.sendOuts).toEqual([]);
});

for (const width of [360, 412]) {
  test(`keeps its tables level and its numbers whole at ${width} points`, async ({ page, phone }) => {
    await page.setViewportSize({ width, height: 740 });
    await openDetail(phone, '2');
    const heading = page.getByText('取回', { exact: true }).last();
    const quantity = page.getByText('605', { exact: true }).first();
    const money = page.getByText(/^€[\d,.]+$/).last();
    // Rounded to whole points, so that fractions of a pixel do not make equal edges differ.
    const right = async (locator: Locator) => {
      const { x, width: own } = await placeOf(locator);
      return Math.round(x + own);
    };
    const edge = await right(heading);
    const { y } = await placeOf(quantity);
    // Drags the table 140 points to the left at the height of the quantity, which brings a wide
    // column into view.
    await phone.drag([200, y], [60, y]);
    await expect(page.getByText('Viscose twill').first()).toBeInViewport({ ratio: 1 });
    for (const cell of [heading, quantity, money]) {
      // The last column must keep its right edge through the drag, in heading, quantity and money
      // alike; a height under 25 means that the number is not broken over two lines.
      expect(await right(cell)).toBe(edge);
      expect((await placeOf(cell)).height).toBeLessThan(25);
    }
    expect((await placeOf(page.getByText('N.', { exact: true }).first())).x).toBeLessThan(40);
  });
}

test('is edited, copied and completed from its detail, in European dates', async ({
  page,
  phone,
  server,
}) => {
  await phone.start({
    route: 'ProductList',
    params: { isYarn: '1' },
    lang: 'zh',
    company: { login_user: { digital_format: 'eur' } },
  });
  await button(page, /^SZ000038/).tap();
  // Locators are resolved at each use, so this one also finds the production on the copy's detail
  // further down.
  const production = button(page, /^生产/).last();
  const act = async (action: string) => {
    await production.tap();
    await button(page, '更多').tap();
    await button(page, action).tap();
  };
  await act('编辑');
  await phone.type(page.getByLabel('数量 1', { exact: true }), '4321');
  await button(page, '保存').tap();
  await expect(page.getByText('编辑生产')).toBeHidden();
  // 4321 is written with a thousands separator, so it begins with "4,".
  await expect(production).toContainText('4,');

  await act('复制');
  await phone.type(page.getByLabel('数量 1', { exact: true }), '77');
  const date = button(page, /^针织日期 \d\d\/\d\d\/\d\d$/);
  const today = await date.getAttribute('aria-label');
  await date.tap();
  await button(page, '确定').tap();
  // Confirming the calendar without choosing a day must keep the date. String() is there because
  // getAttribute can return null.
  await expect(date).toHaveAttribute('aria-label', String(today));
  await button(page, '保存').tap();
  await expect(page.getByText('SZ000041')).toBeVisible();
  // The copy keeps the other quantities of the order it came from, so 77 only has to be among
  // them.
  expect(findYarnOrder(server, '41')).toMatchObject({ quantities: expect.arrayContaining([77]) });
  await button(page, '列表').tap();
  await button(page, /^SZ000041/).tap();

  await act('生产完成');
  await button(page, '确定').tap();
  await expect(page.getByText('操作成功')).toBeVisible();
});

test('tells the list what has become of its orders', async ({ page, phone }) => {
  await phone.start({ route: 'ProductList', params: { isYarn: '1' }, lang: 'zh' });
  const card = button(page, /^SZ000040/);
  await card.tap();
  await expect(page.getByText('查看生产')).toBeVisible();
  await button(page, /^生产/).last().tap();
  await button(page, '更多').tap();
  await button(page, '删除').tap();
  await button(page, '确定').tap();
  await expect(page.getByText('查看生产')).toBeHidden();
  // The neighbour is awaited first; otherwise a list that is still empty would pass for one
  // without the deleted order.
  await expect(button(page, /^SZ000039/)).toBeVisible();
  await expect(card).toBeHidden();
});
