/*
 * Checks how the cart behaves with a very large product: what a press redraws, which colour
 * heading stays at the top, and whether a scanned size or a new colour comes into view. Most of it
 * starts from openLargeProduct, which returns once stock is shown. The last two tests go their own
 * way, one with lost answers in the order page, the other on a slowed browser that changes
 * warehouses in quick turns.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, placeOf, test } from '../app';

/** The product of sixty colours by twenty sizes, where it has stock. */
async function openLargeProduct(page: Page, phone: Phone) {
  await phone.start({ route: 'UiKit' });
  for (const name of ['Product cart', 'sales-order', 'Product 1']) {
    await page.getByText(name, { exact: true }).first().tap();
  }
  await page.getByLabel('product-selection-cart-warehouse-dropdown').tap();
  await page.getByLabel('product-selection-cart-warehouse-option-Milano showroom').tap();
  await page.getByText('Product 421', { exact: true }).tap();
  // A digit here means that the stock of the sizes has arrived, so the tests can press right away.
  await expect(stockOf(page, '4A')).toHaveText(/\d/);
}

/**
 * Matches a part of the row's text: "4A" fits "14A" as well, and the first such row on the page is
 * taken.
 */
const sizeRow = (page: Page, size: string) =>
  page.locator('[aria-label^="product-selection-cart-sku-row-"]').filter({ hasText: size }).first();
const stockOf = (page: Page, size: string) =>
  sizeRow(page, size).getByTestId(/^product-selection-cart-sku-stock-action-/);

test('a press draws its size, its colour and the total, whatever else stands in the list', async ({
  page,
  phone,
}) => {
  await openLargeProduct(page, phone);
  await page.evaluate(() => {
    const drawn = new Set<string>();
    // Kept on the window, because code run in the page shares no variables with the test and the
    // set is read in a later call.
    Object.assign(window, { drawn });
    new MutationObserver(changes => {
      for (const { target } of changes) {
        // When a text changes, the target is a text node, which has no closest, so its parent is
        // asked.
        const element = target instanceof Element ? target : target.parentElement;
        // Changes outside the size rows are noted as an empty text and filtered out later. A row
        // drawn with two different texts would appear twice and fail the comparison.
        drawn.add(element?.closest('[aria-label^="product-selection-cart-sku-row-"]')?.textContent ?? '');
      }
    }).observe(document.body, { subtree: true, childList: true, characterData: true });
  });
  await sizeRow(page, '12A').tap({ position: { x: 20, y: 20 } });
  await expect(sizeRow(page, '12A')).toContainText('1');
  // A set doesn't come through evaluate as a list, hence the array.
  const drawn = await page.evaluate(() => [...(window as unknown as { drawn: Set<string> }).drawn]);
  // The size below offers to take the quantity over.
  expect(drawn.filter(Boolean)).toEqual([expect.stringMatching(/^12A/), expect.stringMatching(/^XSSame/)]);
  await expect(page.getByTestId('product-selection-cart-total')).toHaveText('1');
});

test('the colour being read stays at the top, where it fills its sizes; the menu goes to another', async ({
  page,
  phone,
}) => {
  await openLargeProduct(page, phone);
  const color = (name: string) => page.getByLabel(`product-selection-cart-color-group-${name}`);
  // The resting place of the first heading is the mark that "Dye 30" has to reach and keep.
  const { y: top } = await placeOf(color('Dye 01').first());
  await page.getByLabel('product-selection-cart-color-dropdown').tap();
  await page.getByLabel('product-selection-cart-color-option-Dye 30').tap();
  await expect(color('Dye 30').last()).toBeInViewport();
  await expect.poll(async () => (await color('Dye 30').last().boundingBox())?.y).toBe(top);
  await page.mouse.move(100, 550);
  // Moves on within the sizes of "Dye 30"; its heading must not move with them.
  await page.mouse.wheel(0, 300);
  await expect.poll(async () => (await color('Dye 30').last().boundingBox())?.y).toBe(top);
  await color('Dye 30')
    .last()
    .tap({ position: { x: 20, y: 20 } });
  // Two digits show that the sizes were filled, as a single added piece would read 1.
  await expect(color('Dye 30').last()).toContainText(/\d\d/);
  await expect(page.getByTestId('product-selection-cart-total')).toHaveText(/\d\d/);

  await page.getByLabel('product-selection-cart-color-dropdown').tap();
  // Back closes the menu alone, and the list stays where it was.
  await phone.back();
  await expect(page.getByLabel('product-selection-cart-color-option-Dye 30')).toHaveCount(0);
  await expect(color('Dye 30').last()).toBeInViewport();
});

test('a size that a scan found comes into view under its colour', async ({ page, phone }) => {
  await openLargeProduct(page, phone);
  await page.getByText('Focus', { exact: true }).tap();
  // Splits at the last space, since a colour's name may hold spaces itself: "Dye 30 XXL" gives
  // "Dye 30" and "XXL".
  const [color = '', size = ''] = ((await page.getByTestId('told').textContent()) ?? '').split(/ (?=\S+$)/);
  const heading = page.getByLabel(`product-selection-cart-color-group-${color}`).last();
  await expect(heading).toBeInViewport();
  // True when a row with that size begins where the heading ends, give or take 2 pixels. With a
  // heading at 100 that is 40 high, a row at 141 is 1 off and counts. Being in view would not be
  // enough, as the same size exists under other colours.
  const below = async () => {
    const rows = page.locator('[aria-label^="product-selection-cart-sku-row-"]').filter({ hasText: size });
    const tops = await rows.evaluateAll(found => found.map(row => row.getBoundingClientRect().top));
    const { y = 0, height = 0 } = (await heading.boundingBox()) ?? {};
    return tops.some(top => Math.abs(top - y - height) < 2);
  };
  await expect.poll(below).toBe(true);
});

test('a new colour whose answers are lost is stored once, and its product gets it', async ({
  page,
  phone,
  server,
}) => {
  const label = (name: string) => page.getByLabel(name, { exact: true });
  await phone.start({ route: 'PreOrder', company: { allow_oversell: '1' } });
  await label('Add product').tap();
  await label('product-list-item-C26003').tap();
  await label('product-selection-cart-color-size-action').tap();
  await phone.type(page.getByPlaceholder('Colour').first(), 'Petrol');
  await label('color-size-add-color').tap();
  // Set before "Save", so that both the new colour and its link to the product go unanswered.
  for (const path of ['/Color/insert', '/Product/update']) server.behave(path, { disconnect: 'after' });
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).tap();
  await expect(label('Petrol')).toBeChecked();
  await label('color-size-picker-confirm').tap();
  await expect(label('product-selection-cart-color-group-Petrol').first()).toBeInViewport();
  // The left join keeps a colour without a product, with null as its id, and a colour stored twice
  // gives two rows. A single row with the product's id therefore rules out both.
  const stored = server.rows(
    "SELECT product_id FROM color LEFT JOIN product_color ON color_id = id WHERE color_name = 'Petrol'",
  );
  expect(stored).toEqual([{ product_id: 3 }]);
});

test('warehouses can be changed faster than their sizes are drawn', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  for (const name of ['Product cart', 'sales-order', 'Product 1']) {
    await page.getByText(name, { exact: true }).first().tap();
  }
  // As on a weak phone, which draws in several goes.
  const browser = await page.context().newCDPSession(page);
  // Makes the processor six times slower. This goes through the DevTools protocol, which needs a
  // Chromium browser.
  await browser.send('Emulation.setCPUThrottlingRate', { rate: 6 });
  // Pressed from within the page, because Playwright's own taps wait for an element to settle and
  // would be too slow.
  await page.evaluate(async () => {
    const press = async (label: string) => {
      const found = () =>
        document.querySelector<HTMLElement>(`[aria-label="product-selection-cart-${label}"]`);
      // Looks again at each frame until the element has been drawn.
      while (!found()) await new Promise(requestAnimationFrame);
      const { x: clientX, y: clientY } = found()?.getBoundingClientRect() ?? {};
      found()?.dispatchEvent(new MouseEvent('click', { bubbles: true, clientX, clientY }));
    };
    // The pauses grow from 0 to 75 ms, to hit different moments of the drawing. The last turn, 15,
    // is odd, so "Prato" must be the one that remains.
    for (let turn = 0; turn < 16; turn += 1) {
      await press('warehouse-dropdown');
      await press(`warehouse-option-${turn % 2 ? 'Prato' : 'Milano showroom'}`);
      await new Promise(resolve => setTimeout(resolve, 5 * turn));
    }
  });
  await expect(page.getByText('Prato').first()).toBeVisible();
  await expect(sizeRow(page, 'XXL')).toBeVisible();
});
