/*
 * Holds codes before the phone's camera and checks what reaches the cart and the order.
 * openScanner waits for the camera, since a code can be read only once it runs. The tests cover a
 * repeated code, refused ones, and the warehouse that scanned goods go into.
 */
import type { Page } from '@playwright/test';
import { setStock } from '#standin/server/cartActions';
import { expect, type Phone, test } from '../../app';

const label = (page: Page, name: string) => page.getByLabel(name, { exact: true });
const total = (page: Page) => page.getByTestId('product-selection-cart-total');
const pieces = (page: Page) => page.getByText('Receivable').locator('../..');

async function openScanner(page: Page, phone: Phone) {
  await phone.start({ route: 'PreOrder' });
  await label(page, 'Scan').tap();
  await expect(page.getByTestId('camera')).toBeVisible();
}

test('a code scanned twice counts twice in the order', async ({ page, phone }) => {
  await openScanner(page, phone);
  await phone.holdCode('N26010-017-S4');
  // The code isn't taken away between the two counts; staying in sight is what makes it count
  // again.
  await expect(total(page)).toHaveText('1');
  // It has to leave the camera's sight, or to stay there for a while.
  await expect(total(page)).toHaveText('2');
  // Takes the code away before the cart is closed, so that no third piece is added.
  await phone.holdCode();
  await label(page, 'order-barcode-cart-close').tap();
  await expect(total(page)).toHaveCount(0);
  await phone.back();
  await expect(page.getByTestId('camera')).toHaveCount(0);
  await expect(pieces(page)).toContainText('Quantity2');
});

test('a refused code is named, and the next one counts', async ({ page, phone, server }) => {
  // Empties the stock before the page opens, so that C26067 is known but can't be sold.
  setStock(server, '67', 0);
  await openScanner(page, phone);
  await phone.holdCode('X1');
  await expect(page.getByText('No such product')).toBeVisible();
  await phone.holdCode('C26067');
  await expect(page.getByText('What you scanned is out of stock')).toBeVisible();
  await phone.holdCode('N26010-017-S4');
  // Neither refused code has left a piece behind.
  await expect(total(page)).toHaveText('1');
});

test('scanned products go into the chosen warehouse; back closes its menu first', async ({ page, phone }) => {
  await openScanner(page, phone);
  const selector = label(page, 'order-barcode-warehouse-selector');
  const milano = label(page, 'order-barcode-warehouse-option-Milano showroom');
  await selector.tap();
  await expect(milano).toBeVisible();
  // Back must leave the scanner open, as the selector is tapped again right after.
  await phone.back();
  await expect(milano).toHaveCount(0);
  await selector.tap();
  await milano.tap();
  await phone.holdCode('N26010-017-S4');
  // The choice made in the scanner has to show in the cart that the scan opens.
  await expect(label(page, 'product-selection-cart-warehouse-dropdown')).toHaveText('Milano showroom');
});
