import type { Page } from '@playwright/test';
import { stockInStore } from '#standin/server/stockInActions';
import { expect, lookAgain, type Phone, test } from '../app';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * The label has to match in full. Where several elements bear it, the last in the document is
 * taken, since Playwright refuses to act on a locator that matches more than one.
 */
const field = (page: Page, name: string) => page.getByLabel(name, { exact: true }).last();

/**
 * What a test may change about the scanned order. Whatever is left out falls back to the order,
 * class and supplier that openOrder names.
 */
interface Scanned {
  code?: string;
  factoryClassId?: number;
  supplier?: string;
  company?: object;
  lang?: 'zh';
}

/** Goes on with a scanned order of this supplier, as after the scanner. */
async function openOrder(page: Page, phone: Phone, { code = 'tk=SO9001', ...options }: Scanned = {}) {
  const { factoryClassId = 1, supplier = 'Ricci Knit 10', company, lang } = options;
  // The company of the test is spread last and only one level deep, so an instock given there
  // replaces the whole default instock. The first test relies on this: with instock {} and
  // instock_logistics_funds '1' no '0' is left, and the freight fields appear.
  await phone.start({
    route: 'SelectSupplier',
    params: { scanTk: code, factoryClassId },
    company: { instock_logistics_funds: '0', instock: { instock_logistics_funds: '0' }, ...company },
    lang,
  });
  await button(page, supplier).tap();
}

async function choose(page: Page, name: string, text: string) {
  await field(page, name).tap();
  // A user sees what there is before he types.
  await expect(page.getByRole('menuitem').first()).toBeVisible();
  // Selects what the field already holds, so that the typed text replaces it instead of being
  // added to it.
  await page.keyboard.press('Control+A');
  await page.keyboard.type(text, { delay: 20 });
  await page.getByRole('menuitem', { name: text }).first().tap();
}

test('the goods of an order are corrected and booked once, although an answer gets lost', async ({
  page,
  phone,
  server,
}) => {
  test.slow();
  const stored = stockInStore.ordersOf(server);
  // Taken as a number before anything is saved, because stored itself is expected to grow with the
  // booking.
  const before = stored.length;
  await openOrder(page, phone, {
    company: { product_factory: '0', instock: {}, instock_logistics_funds: '1' },
  });
  await expect(page.getByText('S700001 → ')).toBeVisible();

  await button(page, 'Save').tap();
  await expect(page.getByText('Freight：')).toBeVisible();
  await choose(page, 'Carrier', 'UPS');
  await phone.type(field(page, 'Freight'), '25,5');
  await phone.type(field(page, 'Receipt no.'), 'LS-77');

  // Under the keyboard, the heading would be scrolled to the top, and another one drawn in its place during the tap.
  await phone.back();
  await button(page, 'Edit S700001').tap();
  await choose(page, 'Colour C1001', 'Green');
  await button(page, 'Next').tap();
  // The product found under N26001 is listed, and later booked, as V26002.
  await choose(page, 'Product no. S700002', 'N26001');
  await page.getByText('Close', { exact: true }).tap();
  await expect(page.getByText('C1001 → Green')).toBeVisible();
  await expect(page.getByText('S700002 → V26002')).toBeAttached();

  // Only the first insert is answered with 502. The second Save below goes through, and the list
  // may still have grown by just one order.
  server.behave('/Instock/insert', { httpStatus: 502, times: 1 });
  await button(page, 'Save').tap();
  await expect(page.getByText("The stock-in couldn't be saved. Try again.")).toBeVisible();
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await expect(page.getByText('RK000046')).toBeVisible();
  expect(stored).toHaveLength(before + 1);
  // An array has to match in length here, so the order must have exactly five lines. An empty
  // object accepts any line, and the comma typed in 25,5 is stored as a point.
  expect(stored.at(-1)?.document).toMatchObject({
    container_no: 'LS-77',
    delivery_fee: '25.5',
    detail: [{ color_name: 'Green' }, { color_name: 'Green' }, {}, { product_no: 'V26002' }, {}],
  });

  await button(page, 'Scan another').tap();
  await expect(page.getByText("Scan the QR code on the supplier's sales order")).toBeVisible();
});

test('a stock-in that is stored is not sent again, nor taken in a second time', async ({
  page,
  phone,
  server,
}) => {
  const stored = stockInStore.ordersOf(server);
  const before = stored.length;
  await openOrder(page, phone);
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  await phone.back();
  await expect(page.getByText('Saved', { exact: true })).toBeHidden();

  // Even with a changed receipt number, the next Save leads to the details of RK000046 instead of
  // booking again.
  await phone.type(field(page, 'Receipt no.'), 'LS-78');
  await button(page, 'Save').tap();
  await expect(page.getByText('NativeInstockOrderDetail/detailAction')).toBeVisible();
  await expect(page.getByText('instockNo: RK000046')).toBeVisible();

  // Starts afresh with the same default code, so the server meets an order it has already taken
  // in.
  await openOrder(page, phone);
  await button(page, 'Save').tap();
  await expect(page.getByText('This order is in already: RK000046')).toBeVisible();
  await expect(page.getByText("Scan the QR code on the supplier's sales order")).toBeVisible();
  expect(stored).toHaveLength(before + 1);
});

test('the default warehouse takes the place of none, and never of a name that was typed', async ({
  page,
  phone,
  server,
}) => {
  await openOrder(page, phone);
  const warehouse = field(page, 'Warehouse');
  await expect(warehouse).toHaveValue('Prato');
  await warehouse.tap();
  await button(page, 'Clear').tap();
  await expect(warehouse).toHaveValue('');
  // Leaving the emptied field is what brings the default back; until then it stays empty.
  await field(page, 'Receipt no.').tap();
  await expect(warehouse).toHaveValue('Prato');

  // Milano alone is not accepted as a warehouse: saving stops with a message and the field is
  // emptied, not filled with Prato. Milano showroom, the full name, is accepted below and stored
  // as warehouse 2.
  await phone.type(warehouse, 'Milano');
  await button(page, 'Save').tap();
  await expect(page.getByText(/^Warehouse：/)).toBeVisible();
  await expect(warehouse).toHaveValue('');
  // Nor is it left out for good once the field was emptied again.
  await phone.type(warehouse, 'M');
  await page.keyboard.press('Backspace');
  await field(page, 'Receipt no.').tap();
  await expect(warehouse).toHaveValue('Prato');

  await phone.type(field(page, 'Carrier'), 'ups');
  await phone.type(warehouse, 'Milano showroom');
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  expect(stockInStore.ordersOf(server).at(-1)?.document).toMatchObject({
    warehouse_id: '2',
    logistics_id: '200005',
  });
});

test('cloth goes to a warehouse of its own and asks for no freight', async ({ page, phone }) => {
  await openOrder(page, phone, {
    code: '{"id":"9201"}',
    factoryClassId: 2,
    supplier: 'Ricci Knit 31',
    lang: 'zh',
  });
  await button(page, '跳过').tap();
  await expect(page.getByText('新建布料入库')).toBeVisible();
  // A missing element counts as hidden too, so this means something only after the heading above
  // has appeared.
  await expect(page.getByText('物流公司')).toBeHidden();
  // Any value will do, as long as the field is not empty.
  await expect(field(page, '仓库')).toHaveValue(/./);
  await lookAgain(page);
  await button(page, '保存').tap();
  await expect(page.getByText('BL000001')).toBeVisible();
  await button(page, '详情').tap();
  await expect(page.getByText('NativeClothInstockOrderDetail/detailAction')).toBeVisible();
});
