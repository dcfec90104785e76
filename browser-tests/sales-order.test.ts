import type { Page } from '@playwright/test';
import { expect, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a sales order is typed, saved and shown as the server has it', async ({ page, phone }) => {
  await phone.start({ route: 'SalesOrder' });
  await expect(button(page, 'Edit')).toBeVisible();

  // Prices depend on the company that sells: the page asks for it first.
  await button(page, 'Add product').click();
  await page.getByText('Company name', { exact: true }).click();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).click();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  const plus = page.getByLabel('product-selection-cart-plus').nth(1);
  await plus.click();
  await plus.click();
  await page.getByLabel('product-selection-close').click();
  await expect(page.getByText('Receivable').locator('../..')).toContainText('Quantity2');

  await button(page, 'Save').click();
  await expect(page.getByText('Sales details')).toBeVisible();
  await expect(page.getByText('C26003')).toBeVisible();
});
