/*
 * Links what a supplier sells to the company's own products or accessories, starting from a
 * scanned order code. Each test chooses the supplier by hand, fills the fields, goes on to the
 * summary and then steps back. Both move on before everything has settled, to show that text just
 * typed or a price still being looked up isn't lost.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, test } from '../app';
import { choose, create, search } from './associationFields';

const codeOf = (id: string) => `https://orders.example/s?a=1&tk=SO${id}`;
/**
 * Playwright applies the exact match to strings only; a pattern is matched as it is written.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
/**
 * Several products can carry a field of the same name, and the first one belongs to the topmost
 * product.
 */
const field = (page: Page, name: string) => page.getByRole('combobox', { name }).first();

/** The order's system has told no supplier, or another one is to be tried. */
async function chooseSupplier(page: Page, phone: Phone, params: object, name: string) {
  await phone.start({ route: 'SelectSupplier', params: { ...params } });
  await button(page, name).tap();
  await expect(page.getByText('This system')).toBeVisible();
}

async function typePrice(page: Page, name: string, price: string) {
  await button(page, name).first().tap();
  // The keys go to whatever has the focus, so typing must wait until the button has become a text
  // field.
  await expect(page.getByRole('textbox', { name })).toBeFocused();
  // Selects the old price, so that the new one replaces it.
  await page.keyboard.press('Control+A');
  await page.keyboard.type(price, { delay: 20 });
}

test("a supplier's products are linked, and what was typed last goes on", async ({ page, phone }) => {
  test.slow();
  await chooseSupplier(page, phone, { scanTk: codeOf('9003') }, 'Hughes Tex 15');
  await choose(page, field(page, 'Product no. S700911'), 'V26022');
  await choose(page, field(page, 'Colour C1901'), 'Black');
  await choose(page, field(page, 'Size Z81'), 'M');
  await typePrice(page, 'Wholesale', '10');
  // Two prices follow from it.
  await button(page, 'VIP').first().tap();
  await expect(page.getByRole('textbox', { name: 'VIP' })).toHaveValue('9.00');
  await create(page, field(page, 'Product no. S700912'), 'NEW-12', '+ New product');
  // Chosen for the first product.
  await expect(field(page, 'Colour C1901')).toHaveText('Black');
  // Only what is near is drawn.
  await page.mouse.move(180, 400);
  await page.mouse.wheel(0, 400);
  // The text is only typed and never picked from the list, yet it has to reach the summary.
  await search(page, field(page, 'Product no. S700913'), 'typed last');
  await button(page, 'Done').tap();
  await button(page, 'Next').tap();

  await expect(page.getByText('S700911 → V26022')).toBeVisible();
  await expect(page.getByText(/Wholesale\(10\)\s.*\sVIP\(9\)/)).toBeVisible();
  await page.mouse.move(180, 500);
  await page.mouse.wheel(0, 5000);
  await expect(page.getByText('S700913 → typed last')).toBeVisible();
  await phone.back();
  // Going back from the summary keeps what was entered.
  await expect(field(page, 'Product no. S700912')).toHaveText('NEW-12');
});

test("a supplier's accessories are linked to the company's own", async ({ page, phone }) => {
  test.slow();
  const params = { scanTk: codeOf('9102'), factoryClassId: 3 };
  await chooseSupplier(page, phone, params, 'Hughes Tex 15');
  await create(page, field(page, 'Accessory S800011'), 'Shell button', '+ New accessory');
  // What the new one costs is still being looked up.
  await button(page, 'Next').tap();
  await expect(page.getByText('S800011 → Shell button')).toBeVisible();
  // Next was tapped before the price was known, and the summary still shows it.
  await expect(page.getByText('Purchase(1)')).toBeVisible();
  await phone.back();
  // The first step back returns to the fields, the second to the choice of a supplier.
  await phone.back();
  await expect(page.getByPlaceholder('Supplier')).toBeVisible();
});
