/*
 * Exercises the list of products chosen for an order on a phone-sized page: deleting a line by
 * swipe, the layers that stay on top during scrolling, and whether texts fit a narrow screen. The
 * first two tests go through open, which starts the UiKit route and presses the named choices in
 * turn. The third fills in a return order step by step, since a product has to be added there
 * before its header row can be measured.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, placeOf, test } from '../app';

async function open(page: Page, phone: Phone, ...choices: string[]) {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Selected products', { exact: true }).click();
  for (const name of choices) await page.getByRole('button', { name, exact: true }).click();
}

test('a swipe and a press on what it uncovers delete one line', async ({ page, phone }) => {
  await open(page, phone, 'QUANTITY_COLOR_SIZE', 'edit');
  const second = 'order-selected-product-sku-line-1';
  const totals = page.getByLabel('order-selected-product-header-metrics-sale|||1|', { exact: true }).first();
  // The deleted line holds 2 pieces worth 25.00: the count goes from 10 to 8 and the amount from
  // 125.00 to 100.00.
  await expect(totals).toHaveText(/10.*125\.00/);
  await phone.swipe(page.getByLabel(second, { exact: true }).first());
  await page.getByLabel('order-selected-product-sku-delete-line-1', { exact: true }).click();
  await expect(page.getByLabel(second, { exact: true })).toHaveCount(0);
  await expect(totals).toHaveText(/8.*100\.00/);
});

test('the supplier and the product being read stay at the top, where a press folds the product', async ({
  page,
  phone,
}) => {
  await open(page, phone, 'QUANTITY_COLOR', 'stock-in-order', 'fast');
  const supplier = page.getByTestId('order-selected-products-sticky-supplier-layer');
  const product = page.getByTestId('order-selected-products-sticky-product-layer');
  await expect(product).toContainText('PV26001');
  // The place is measured before scrolling, so that the exact comparison below shows the layer has
  // not moved.
  const { y: top } = await placeOf(supplier);
  // A wheel event goes to whatever lies under the mouse, so the pointer has to be over the list
  // first.
  await page.mouse.move(180, 500);
  await page.mouse.wheel(0, 500);
  await expect(product).toContainText('PV26002');
  await expect(supplier).toContainText('Tessitura Bisenzio');
  expect((await placeOf(supplier)).y).toBe(top);
  await product.getByRole('button').first().click();
  await expect(product.getByRole('button').first()).toHaveAttribute('aria-expanded', 'false');
  // Its lines were what filled the screen.
  await expect(product).toContainText('PV26002');
  await page.mouse.move(180, 500);
  await page.mouse.wheel(0, 5000);
  await expect(supplier).not.toContainText('Tessitura Bisenzio');
});

test('on a small phone neither the number of returned goods nor the switch for sold ones is cut', async ({
  page,
  phone,
}) => {
  await phone.start({ route: 'ReturnOrder', hasReader: true, company: { sale: { return_deduction: '0' } } });
  await phone.type(page.getByLabel('Select a customer'), 'García Moda');
  await page.getByText('García Modas', { exact: true }).tap();
  await page.getByRole('tab', { name: 'More' }).tap();
  await page.getByRole('combobox', { name: 'Company name' }).tap();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).tap();
  await page.getByLabel('Add product', { exact: true }).tap();
  await page.getByLabel('product-list-item-C26003').tap();
  await page.getByLabel('product-selection-cart-plus').nth(1).tap();
  await page.getByLabel('product-selection-close').tap();

  const number = page
    .getByTestId(/^order-selected-product-header-row-/)
    .getByText('C26003', { exact: true })
    .first();
  await expect(number).toBeVisible();
  // In one line.
  expect((await placeOf(number)).height).toBeLessThan(30);
  // This runs inside the page and can use nothing from the test around it. Content larger than its
  // box in either direction counts as cut.
  const isCut = (element: HTMLElement) =>
    element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight;
  expect(await page.getByText('Only sold items').evaluate(isCut)).toBe(false);
});
