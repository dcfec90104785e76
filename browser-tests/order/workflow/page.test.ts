/*
 * Exercises the whole order page, opened from the UiKit route: removing a size, the menu for the
 * whole order, and the tabs that give way to the keyboard. openOrder comes first in each test and
 * returns once a product's colour is on screen, so the steps after it work on a filled order.
 */
import type { Page } from '@playwright/test';
import { bottomOf, expect, KEYBOARD_TOP, type Phone, test } from '../../app';

async function openOrder(page: Page, phone: Phone, orderType = 'sales-order') {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Order page', { exact: true }).tap();
  await page.getByText(orderType, { exact: true }).tap();
  await expect(page.getByText('Nero', { exact: true }).first()).toBeVisible();
}

test('a size swiped away leaves the order once the user has confirmed it', async ({ page, phone }) => {
  await openOrder(page, phone);
  const row = page.getByLabel('order-selected-product-sku-line-1', { exact: true });
  await phone.swipe(row);
  await page.getByLabel('order-selected-product-sku-delete-line-1', { exact: true }).tap();
  // Unlike a bare swipe and press, deleting here asks first; the row goes after Confirm.
  await expect(page.getByText('Remove the size "M" ?')).toBeVisible();
  await page.getByText('Confirm', { exact: true }).tap();
  await expect(row).toBeHidden();
});

test('all that can be done to the whole order fits beside each other on a small phone', async ({
  page,
  phone,
}) => {
  await openOrder(page, phone);
  await page.getByLabel('sales-order-toggle-operation-menu').tap();
  await page.waitForTimeout(400);
  for (const name of ['whole-discount', 'batch-operation', 'clear']) {
    // A ratio of 1 demands that the whole button be in view, so one that is partly pushed off the
    // edge fails.
    await expect(page.getByLabel(`sales-order-operation-${name}`)).toBeInViewport({ ratio: 1 });
  }
  await page.getByLabel('sales-order-operation-batch-operation').tap();
  await expect(page.getByText('6.25 €').first()).toBeVisible();
});

test('where room is scarce, the tabs make way for the field that is typed in', async ({ page, phone }) => {
  await openOrder(page, phone);
  const tabs = page.getByRole('tablist');
  await page.getByRole('tab', { name: 'More' }).tap();
  const discount = page.getByRole('textbox', { name: 'Discount' });
  await phone.type(discount, '5');
  await expect(tabs).toBeHidden();
  // The field may still be moving while the keyboard opens, so its lower edge is measured
  // repeatedly until it lies above the keyboard.
  await expect.poll(() => bottomOf(discount)).toBeLessThan(KEYBOARD_TOP);
  // Losing the focus brings the tabs back and writes the typed 5 out as 5.00.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await expect(tabs).toBeVisible();
  await expect(discount).toHaveValue('5.00');
});
