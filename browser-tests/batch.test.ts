/*
 * Checks the batch operation on order lines from both of its entrances: from an order built in the
 * app, and opened directly by the host with lines of its own. The first test follows a new price
 * and a deletion back into the order's sums; the second reads the calls that the host received.
 * The helpers build the order and work the number pad, and leave the page where the next step goes
 * on.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, test } from './app';

/**
 * Exact, because a name otherwise matches as a part: the digit 5 would also find any button with a
 * 5 in its name.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const row = (page: Page, text: string | RegExp) => page.getByRole('checkbox').filter({ hasText: text });

/** Two pieces of each product. */
async function openOrder(page: Page, phone: Phone) {
  await phone.start({ route: 'PreOrder' });
  for (const productNo of ['C26003', 'C26024']) {
    await button(page, 'Add product').click();
    await button(page, `product-list-item-${productNo}`).click();
    // The first one adds to the whole colour.
    const plus = page.getByLabel('product-selection-cart-plus').nth(1);
    await plus.click();
    await plus.click();
    await page.getByLabel('product-selection-close').click();
  }
}

async function openBatch(page: Page) {
  await page.getByLabel('sales-order-toggle-operation-menu').click();
  await page.getByLabel('sales-order-operation-batch-operation').click();
}

async function typeAmount(page: Page, field: string, digits: string) {
  // The action below may have the same name.
  await button(page, field).first().click();
  // The amount is entered on the page's own buttons: "7.5" is three taps, on 7, the point and 5.
  for (const digit of digits) await button(page, digit).click();
  await button(page, 'Confirm').click();
}

test('an order has the price that a product was given and lacks the line that was deleted', async ({
  page,
  phone,
}) => {
  await openOrder(page, phone);
  // Two levels above its label stands the block that holds the quantity as well.
  const pieces = page.getByText('Receivable').locator('../..');
  // Two products with two pieces each.
  await expect(pieces).toContainText('Quantity4');
  await openBatch(page);
  await row(page, 'C26003').click();
  await button(page, 'Unit price').click();
  await expect(page.getByText('Selected: 1 Products')).toBeVisible();
  await typeAmount(page, 'Unit price', '7.5');
  // A locator looks again at each use, so after the deletion this counts the lines that are left
  // then.
  const priced = page.getByLabel(/^order-selected-product-color-/).filter({ hasText: '7.5' });
  await expect(priced).toHaveCount(1);
  // 2 pieces at 7.5.
  await expect(priced).toContainText('15.00');

  await openBatch(page);
  await page.getByRole('tab', { name: 'By SKU' }).click();
  // Its product, its colour and itself.
  await page.getByRole('checkbox').last().click();
  await expect(page.getByRole('checkbox', { checked: true })).toHaveCount(3);
  await button(page, 'Delete').click();
  await expect(page.getByText('Selected: 1 SKU')).toBeVisible();
  await button(page, 'Confirm').click();
  await expect(pieces).toContainText('Quantity2');
  // The line with the new price is still there, so the deleted one was the other product's.
  await expect(priced).toHaveCount(1);
});

test('the host takes back the lines that it opened the page with', async ({ page, phone }) => {
  const line = {
    product_no: 'A1',
    color_name: 'Red',
    price: '10',
    discount: '0',
    quantity: '3',
    capability: '12',
  };
  // Has fields that the first line lacks, to show that they come back untouched.
  const blue = { ...line, color_id: '2', color_name: 'Blue', remark: 'kept' };
  await phone.start({ route: 'BatchOperation', params: { products: [line, blue] } });
  await page.getByRole('tab', { name: 'By SKU' }).click();
  await row(page, 'Blue').click();
  await button(page, 'Discount').click();
  await typeAmount(page, 'Discount', '15');
  // Waits for the way back; by then the lines must have been handed over, as the next check
  // doesn't wait.
  await expect.poll(() => phone.calls('AppRouter.goBack')).toHaveLength(1);
  // 3 pieces at 10 less 15% make 25.50. The line that wasn't selected returns as it came, without
  // `money`.
  expect(await phone.calls('AppRouter.productBatchOperationFinish')).toEqual([
    [{ products: [line, { ...blue, discount: '15', price: '10', money: '25.50' }] }],
  ]);

  await page.getByRole('tab', { name: 'By product' }).click();
  await page.getByRole('checkbox', { name: 'Select all' }).click();
  await button(page, 'Delete').click();
  await button(page, 'Confirm').click();
  // The first hand-over is still on record, so the empty list is looked for among all calls.
  await expect
    .poll(() => phone.calls('AppRouter.productBatchOperationFinish'))
    .toContainEqual([{ products: [] }]);
});
