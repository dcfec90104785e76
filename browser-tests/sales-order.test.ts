import type { Page } from '@playwright/test';
import { saleOrderStore } from '../standin/server/salesOrderActions';
import { expect, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

test('a sales order is typed, saved and shown as the server has it', async ({ page, phone }) => {
  await phone.start({ route: 'SalesOrder' });
  await expect(button(page, 'Edit')).toBeVisible();

  // Prices depend on the company that sells: the page asks for it first.
  await button(page, 'Add product').click();
  await page.getByRole('combobox', { name: 'Company name' }).click();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).click();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  const plus = page.getByLabel('product-selection-cart-plus').nth(1);
  await plus.click();
  await plus.click();
  await page.getByLabel('product-selection-close').click();
  await expect(page.getByText('Receivable').locator('../..')).toContainText('Quantity2');

  await button(page, 'Save').click();
  await button(page, 'Details').click();
  await expect(page.getByText('Sales order', { exact: true })).toBeVisible();
  await expect(page.getByText('C26003').first()).toBeVisible();
});

test('a pre-order becomes a sale of the same goods', async ({ page, phone, server }) => {
  const params = { mode: 'create', source: 'convert-pre-order', sourceId: '3', order_type: '7' };
  await phone.start({ route: 'SalesOrder', params });
  const figures = page.getByText('Receivable').locator('../..');
  await expect(figures).toContainText('Quantity21');
  await button(page, 'Save').click();
  await button(page, 'Details').click();
  await expect(page.getByText('Sales order', { exact: true })).toBeVisible();
  await expect(figures).toContainText('Quantity21');
  const stored = saleOrderStore.ordersOf(server).map(({ document }) => document.relation_id);
  expect(stored).toContain('3');
});
