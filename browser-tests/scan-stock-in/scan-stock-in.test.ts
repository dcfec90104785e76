import type { Page } from '@playwright/test';
import { codeOfOrder, supplierOrders } from '#standin/company/supplierOrders';
import { rowsOf } from '#standin/server/saleOrderStock';
import { accessoryStore } from '#standin/server/scannedStockIn';
import { stockInStore } from '#standin/server/stockInActions';
import { expect, type Phone, test } from '../app';
import { choose, create } from './associationFields';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string) => page.getByRole('combobox', { name }).last();

async function hold(phone: Phone, title: string) {
  const order = supplierOrders.find(known => known.title === title);
  if (!order) throw new Error(`No order ${title}`);
  await phone.holdCode(codeOfOrder(order), 'qr-code');
}

async function openScanner(phone: Phone) {
  // The setting is given both on the company and under instock. With it, the tests save without
  // filling in a carrier or freight.
  const withoutFreight = { instock_logistics_funds: '0' };
  await phone.start({ route: 'CodeScanner', company: { ...withoutFreight, instock: withoutFreight } });
}

test("a supplier's products are scanned, linked, corrected and booked; then the next order is", async ({
  page,
  phone,
  server,
}) => {
  test.slow();
  await openScanner(phone);
  await hold(phone, 'Products, supplier unknown');
  await phone.type(page.getByPlaceholder('Supplier'), 'hughes');
  await button(page, 'Hughes Tex 15').tap();

  await choose(page, field(page, 'Product no. S700921'), 'V26022');
  await choose(page, field(page, 'Colour C1903').first(), 'Black');
  await create(page, field(page, 'Product no. S700922'), 'NEW-22', '+ New product');
  await button(page, 'Next').tap();

  await expect(page.getByText('S700921 → V26022')).toBeVisible();
  await button(page, 'Edit S700922').tap();
  // Changes the colour on this product alone: C1903 ends up as Black on V26022 and as Green on
  // NEW-22, as the stored lines show.
  await choose(page, field(page, 'Colour C1903'), 'Green');
  await page.getByText('Confirm', { exact: true }).tap();
  await expect(page.getByText('C1903 → Green')).toBeVisible();
  await button(page, 'Save').tap();
  await expect(page.getByText('RK000046')).toBeVisible();
  expect(rowsOf(stockInStore.ordersOf(server).at(-1)?.document.detail)).toMatchObject([
    { product_no: 'G26005' },
    { product_no: 'V26022', color_name: 'Black' },
    { product_no: 'NEW-22', color_name: 'Green' },
  ]);

  await button(page, 'Scan another').tap();
  // Everything in this order is linked, so the goods appear at once, without the linking step in
  // between.
  await hold(phone, 'Products, all linked');
  await expect(page.getByText('S700001 → ')).toBeVisible();
});

test('so are accessories, and the scanner stays with them', async ({ page, phone, server }) => {
  test.slow();
  await openScanner(phone);
  await page.getByText('Accessories in', { exact: true }).tap();
  await hold(phone, 'Accessories, partly linked');
  await choose(page, field(page, 'Colour C1901'), 'Black');
  await create(page, field(page, 'Accessory S800011'), 'Shell button', '+ New accessory');
  await button(page, 'Next').tap();

  await button(page, 'Edit S800011').tap();
  await choose(page, field(page, 'Colour C1902'), 'Green');
  await page.getByText('Confirm', { exact: true }).tap();
  await button(page, 'Save').tap();
  await expect(page.getByText('FL000001')).toBeVisible();
  // One accessory of the supplier fills two lines here, so the link made once for S800011 has to
  // reach both, each with its own colour.
  expect(rowsOf(accessoryStore.ordersOf(server).at(-1)?.document.detail)).toMatchObject([
    {},
    { accessory_name: 'Shell button', color_name: 'Black' },
    { accessory_name: 'Shell button', color_name: 'Green' },
  ]);

  await button(page, 'Scan another').tap();
  // Accessories in is not tapped again; that this order opens shows that the scanner kept the kind
  // chosen before.
  await hold(phone, 'Accessories, all linked');
  await expect(page.getByText('New accessory stock-in')).toBeVisible();
});
