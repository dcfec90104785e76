/*
 * Plays through linking imported goods to products, colours and sizes, up to the JSON that a
 * confirmed import leaves on the page. The tests all begin with openPanel. A value is picked by
 * opening a field's list, typing into it and tapping a row; a new colour or size is made from the
 * text of the search just before, so that search has to come first. The other tests cover a lost
 * answer and an import that lacks a supplier.
 */
import type { Locator, Page } from '@playwright/test';
import type { AssociationProduct } from '#/import-association/associationRecords';
import { expect, lookAgain, type Phone, test, write } from './app';

/**
 * Without exact, "Confirm" would match "Confirm import" as well. Playwright ignores exact when the
 * name is a pattern.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true });
const field = (page: Page, name: string | RegExp) => page.getByRole('combobox', { name }).first();

async function openPanel(page: Page, phone: Phone) {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Import association', { exact: true }).tap();
  // Asked for before the panel opens, so that the carton arrives while the user is already
  // linking.
  await button(page, 'Another carton in 4 seconds').tap();
  await button(page, 'Import goods').tap();
}

/** A user sees what there is before he types. */
async function search(page: Page, into: Locator, text: string) {
  await lookAgain(page);
  await into.tap();
  // The text is written to the page, not to a field, so the tap must have opened the list first.
  await expect(page.getByRole('menu')).toBeVisible();
  await lookAgain(page);
  await write(page, text);
}

async function choose(page: Page, from: Locator, text: string) {
  await search(page, from, text);
  // The name matches as a part and in either case: "M" fits any row with an m in it, and the first
  // one is taken.
  await page.getByRole('menuitem', { name: text }).first().tap();
}

async function create(page: Page, what: string) {
  await button(page, what).tap();
  await expect(button(page, 'Cancel')).toBeVisible();
  // The panel underneath has a "Confirm" too; the dialog's is the last on the page.
  await button(page, 'Confirm').last().tap();
  // A save that fails leaves the dialog open with its "Cancel", so the helper stops here and the
  // next step doesn't press into it.
  await expect(button(page, 'Cancel')).toBeHidden();
}

async function confirmed(page: Page): Promise<AssociationProduct[]> {
  await button(page, 'Confirm import').tap();
  const told = page.getByTestId('told');
  // The expectation waits until the result is there; textContent reads once and would hand an
  // unfinished text to JSON.parse.
  await expect(told).toContainText('productNo');
  return JSON.parse((await told.textContent()) ?? '');
}

test("a supplier's goods are linked to products, colours and sizes, old and new ones", async ({
  page,
  phone,
}) => {
  // Triples the timeout for this long walk through the panel.
  test.slow();
  await openPanel(page, phone);

  await page.getByRole('switch').tap();
  // Chosen at XH-4712, but the result below expects this supplier at XH-4714 too.
  await choose(page, field(page, 'Suppliers XH-4712'), 'Ricci Knit 10');
  await button(page, 'Change links').tap();

  await search(page, field(page, 'Product no. OM-4711'), 'RF-1');
  await button(page, '+ New product').tap();
  await page.getByText('Store', { exact: true }).tap();
  await expect(field(page, 'Product no. OM-4711')).toHaveText('RF-1');
  await search(page, field(page, 'Colour Rosso fuoco'), 'Fire red');
  await create(page, '+ New colour');
  await choose(page, field(page, 'Colour Nero'), 'Black');
  await search(page, field(page, 'Size S'), 'Tiny');
  await create(page, '+ New size');
  await choose(page, field(page, 'Size M'), 'M');
  await button(page, 'Confirm').tap();

  await expect(page.getByText('Link products', { exact: true })).toBeHidden();
  // The wheel scrolls what lies under the pointer, so the pointer goes over the list first.
  await page.mouse.move(180, 400);
  await page.mouse.wheel(0, -5000);
  await button(page, 'Purchase price OM-4711').tap();
  await expect(page.getByLabel('Purchase price OM-4711')).toBeFocused();
  // Selects the old price, so that typing replaces it. The comma is taken as a decimal sign:
  // "12,5" is imported as "12.5".
  await page.keyboard.press('Control+A');
  await page.keyboard.type('12,5');
  await page.keyboard.press('Enter');
  // The carton that came in meanwhile.
  await expect(page.getByText('Unlinked（5）')).toBeVisible();

  const products = await confirmed(page);
  // Length and order of the list must match, while further fields of a product may differ.
  expect(products).toMatchObject([
    {
      productNo: 'OM-4711',
      linkedProductNo: 'RF-1',
      purchaseUnitPrice: '12.5',
      supplierName: 'Maglificio Ombrone e Figli',
    },
    { productNo: 'XH-4712', supplierName: 'Ricci Knit 10' },
    { productNo: 'OM-4713', supplierName: 'Maglificio Ombrone e Figli' },
    { productNo: 'XH-4714', supplierName: 'Ricci Knit 10' },
    { productNo: 'OM-4715', supplierName: 'Maglificio Ombrone e Figli' },
  ]);
  // Makes one row for each colour and size, such as "Rosso fuoco S", "Fire red", "Tiny". A linked
  // name counts only together with its id, so a name that was merely typed would fail.
  const links = products.flatMap(({ colors }) =>
    colors.flatMap(({ colorName, linkedColorId, linkedColorName, sizes }) =>
      sizes.map(size => [
        `${colorName} ${size.sizeName}`,
        linkedColorId && linkedColorName,
        size.linkedSizeId && size.linkedSizeName,
      ]),
    ),
  );
  // Keyed by colour and size, so that the goods without links need not be listed.
  expect(Object.fromEntries(links.map(([sku, ...own]) => [sku, own]))).toMatchObject({
    'Rosso fuoco S': ['Fire red', 'Tiny'],
    'Nero M': ['Black', 'M'],
  });
});

test('a new colour whose answer was lost is found by the next search', async ({ page, phone, server }) => {
  await openPanel(page, phone);
  await button(page, 'Change links').tap();
  const colour = field(page, 'Colour Rosso fuoco');
  await search(page, colour, 'Fire red');
  // The colour doesn't exist yet, so the hit at the end must come from the insert whose answer was
  // lost.
  await expect(page.getByText('No data')).toBeVisible();
  await button(page, '+ New colour').tap();
  // Cuts the connection once, after the server has done its work; it must be set before "Confirm"
  // sends the request.
  server.behave('/Color/insert', { disconnect: 'after', times: 1 });
  // Else "Confirm" is still that of the panel below.
  await expect(button(page, 'Cancel')).toBeVisible();
  await button(page, 'Confirm').last().tap();
  await expect(page.getByText('Could not be saved')).toBeVisible();
  await button(page, 'Cancel').tap();
  await choose(page, colour, 'Fire red');
  await expect(colour).toHaveText('Fire red');
});

test('goods are linked one after the other, and what was typed last counts', async ({ page, phone }) => {
  await openPanel(page, phone);
  await button(page, 'OM-4711').tap();
  await button(page, 'Next').tap();
  await expect(field(page, 'Product no. XH-4712')).toBeVisible();
  await choose(page, field(page, 'Product no. XH-4712'), 'C26003');
  // No row is picked for this text; "Confirm" is pressed with it still standing in the field.
  await search(page, field(page, 'Colour Nero'), 'typed last');
  await button(page, 'Confirm').tap();

  await expect(page.getByText('C26003', { exact: true })).toBeVisible();
  await button(page, 'Confirm import').tap();
  // No supplier was chosen here, so the import asks for one instead of giving a result.
  await expect(page.getByText('请选择供应商')).toBeVisible();
});
