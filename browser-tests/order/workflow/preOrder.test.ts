import type { Page } from '@playwright/test';
import { expect, lookAgain, type Phone, test } from '../../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const openPreOrder = (page: Page) => page.getByText('预订单新增').click();

async function chooseCustomer(page: Page, phone: Phone, name: string) {
  // The company's default customer comes first.
  await expect(button(page, 'Edit')).toBeVisible();
  await phone.type(page.getByLabel('Select a customer'), name.slice(0, -1));
  await page.getByText(name, { exact: true }).click();
}

/** Adds one piece of the product's first size for each tap. */
async function addProduct(page: Page, productNo: string, taps: number) {
  await button(page, 'Add product').click();
  await button(page, `product-list-item-${productNo}`).click();
  // The first one adds to the whole colour.
  const plus = page.getByLabel('product-selection-cart-plus').nth(1);
  for (let tap = 0; tap < taps; tap += 1) await plus.click();
  await page.getByLabel('product-selection-close').click();
  await lookAgain(page);
}

test('a pre-order outlives the back button and the end of the app, until it is discarded', async ({
  page,
  phone,
}) => {
  const pieces = page.getByText('Receivable').locator('../..');
  await phone.start({ route: 'DevScreen' });
  await openPreOrder(page);
  await chooseCustomer(page, phone, 'Abbigliamento Conti');
  await addProduct(page, 'C26003', 2);
  await expect(pieces).toContainText('Quantity2');
  await phone.back();
  await page.reload();

  await openPreOrder(page);
  await button(page, 'Restore').click();
  await expect(page.getByLabel('Select a customer')).toHaveValue('Abbigliamento Conti');
  await expect(pieces).toContainText('Quantity2');
  await addProduct(page, 'C26024', 3);
  await expect(pieces).toContainText('Quantity5');

  // Pushed up, the lines take the customer's place, and the name goes up into the header.
  const nameInHeader = page.getByTestId('sales-order-navigation-customer');
  await expect(nameInHeader).not.toBeInViewport();
  await phone.drag([180, 450], [180, 350]);
  await expect(nameInHeader).toBeInViewport({ ratio: 0.9 });
  await phone.drag([180, 350], [180, 450]);
  await expect(nameInHeader).not.toBeInViewport();

  // Nothing is sent: it stays on the phone.
  await button(page, 'Save').click();

  await openPreOrder(page);
  await button(page, 'Cancel').click();
  await expect(page.getByText('No products yet')).toBeVisible();
  await phone.back();
  // The default customer alone is nothing to ask about.
  await openPreOrder(page);
  await expect(button(page, 'Edit')).toBeVisible();
  await expect(button(page, 'Restore')).toHaveCount(0);
});
