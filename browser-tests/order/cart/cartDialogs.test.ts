/*
 * Covers the dialogs opened from the cart: price and discount, splitting a carton, and making a
 * colour. Each test enters through openProduct, and the first two compare the sum on the order
 * page with what was typed, so a wrong figure in the cart shows up there.
 */
import type { Page } from '@playwright/test';
import { expect, type Phone, test } from '../../app';

const label = (page: Page, name: string) => page.getByLabel(name, { exact: true });
const cart = (page: Page, name: string) => label(page, `product-selection-cart-${name}`);
const sizes = (page: Page) => page.locator('[aria-label^="product-selection-cart-sku-row-"]');
/**
 * Other layers can have a "Confirm" of their own; the last on the page is that of the top one.
 */
const confirm = (page: Page) => label(page, 'Confirm').last();

async function openProduct(page: Page, phone: Phone, company?: Record<string, unknown>) {
  await phone.start({ route: 'PreOrder', company });
  await label(page, 'Add product').tap();
  await label(page, 'product-list-item-C26003').tap();
  // Waits for the product's price, which the tests are about to replace or count with.
  await expect(cart(page, 'edit-price')).toContainText('117.8');
}

test('a price and a discount typed in the cart are what the order counts with', async ({ page, phone }) => {
  await openProduct(page, phone);
  await cart(page, 'edit-price').tap();
  await phone.type(label(page, 'Unit price'), '100');
  await confirm(page).tap();
  await cart(page, 'edit-discount').tap();
  await phone.type(label(page, 'Discount'), '15');
  // 100 less 15 percent.
  await expect(page.getByText('85.00 €')).toBeVisible();
  await confirm(page).tap();
  await sizes(page).first().getByLabel('product-selection-cart-plus').tap();
  await label(page, 'product-selection-close').tap();
  // Two levels up is the box that holds the label together with its amount.
  await expect(page.getByText('Receivable').locator('../..')).toContainText('85.00');

  // The number pad opens only once the keyboard has gone.
  await page.getByText('XS', { exact: true }).tap();
  await expect(label(page, 'Unit price')).toBeFocused();
  await cart(page, 'quantity-input').tap();
  // The digit may stand elsewhere on the page too, so the last match is pressed.
  for (const key of ['2', 'OK']) await page.getByText(key, { exact: true }).last().tap();
  await confirm(page).tap();
  // Two pieces at 85.00 each: the typed price and discount have outlived the change of quantity.
  await expect(page.getByText('Receivable').locator('../..')).toContainText('170.00');
});

test('a carton is split into two that can be sold by themselves', async ({ page, phone }) => {
  await openProduct(page, phone, { sale: { storage_format: '2' } });
  // Size and packing run together in the row's text: "XS" and two cartons of three.
  const part = sizes(page).filter({ hasText: 'XS2×3' });
  await expect(page.getByText('9×6', { exact: true }).first()).toBeVisible();
  await expect(part).toHaveCount(0);
  await page.getByText('9×6', { exact: true }).first().tap();
  await phone.type(label(page, 'carton-split-capability-input'), '3');
  await confirm(page).tap();
  // One of the nine cartons of six was opened, which leaves eight and makes two of three; the 54
  // pieces stay the same.
  await expect(sizes(page).filter({ hasText: 'XS8×6' })).toBeVisible();
  await part.getByLabel('product-selection-cart-plus').tap();
  await label(page, 'product-selection-close').tap();
  // Three pieces at 117.8.
  await expect(page.getByText('Receivable').locator('../..')).toContainText('353.40');
});

test('a colour that is made in the cart comes into view there', async ({ page, phone }) => {
  await openProduct(page, phone, { allow_oversell: '1' });
  await cart(page, 'color-size-action').tap();
  await phone.type(page.getByPlaceholder('Colour').first(), 'Zinc');
  await label(page, 'color-size-add-color').tap();
  await label(page, 'Save').last().tap();
  await expect(label(page, 'Zinc')).toBeVisible();
  await label(page, 'color-size-picker-confirm').tap();
  // Made in the picker, the colour must also be scrolled to in the cart.
  await expect(cart(page, 'color-group-Zinc').last()).toBeInViewport();
});
