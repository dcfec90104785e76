/*
 * Takes products from the list through the cart into the order and back, and checks the quantity
 * that the order shows. Pieces entered in the cart reach the order when the sheet is closed, so
 * the tests close it before they count. Stock that shrinks meanwhile and a page left early are
 * tried as well.
 */
import type { Page } from '@playwright/test';
import { setStock } from '#standin/server/cartActions';
import { expect, type Phone, test } from '../../app';

const label = (page: Page, name: string) => page.getByLabel(name, { exact: true });
/**
 * The label must match in full, so that no longer product number is taken for this one.
 */
const product = (page: Page, no: string) => label(page, `product-list-item-${no}`);
const cart = (page: Page, name: string) => label(page, `product-selection-cart-${name}`);

/** Of the product's first size. */
const plus = (page: Page) =>
  page
    .locator('[aria-label^="product-selection-cart-sku-row-"]')
    .first()
    .getByLabel('product-selection-cart-plus');
const pieces = (page: Page) => page.getByText('Receivable').locator('../..');

async function openPreOrder(page: Page, phone: Phone) {
  await phone.start({ route: 'PreOrder' });
  await label(page, 'Add product').tap();
}

test('products go from the list into the order, and from the order back into the cart', async ({
  page,
  phone,
}) => {
  await openPreOrder(page, phone);
  await phone.type(page.getByPlaceholder('Product number or name'), 'C26067');
  // A whole number opens its product.
  await plus(page).tap();
  await cart(page, 'product-name').tap();
  // The name leads back to the list, which is still narrowed to the typed number.
  await expect(product(page, 'C26067')).toBeVisible();
  await expect(product(page, 'C26003')).toHaveCount(0);
  // The first press hides the keyboard.
  await phone.back();
  await phone.back();
  await expect(pieces(page)).toContainText('Quantity1');

  await label(page, 'Add product').tap();
  // Opened anew, the list has forgotten the search.
  await expect(product(page, 'C26003')).toBeVisible();
  await label(page, 'product-selection-close').tap();

  await page.getByText('C26067').last().tap();
  // The cart takes up the piece that the order already holds, and the next press makes it two.
  await expect(page.getByTestId('product-selection-cart-total')).toHaveText('1');
  await plus(page).tap();
  await label(page, 'product-selection-close').tap();
  await expect(pieces(page)).toContainText('Quantity2');
});

test('each warehouse keeps what was entered in it', async ({ page, phone }) => {
  await openPreOrder(page, phone);
  await product(page, 'C26003').tap();
  await plus(page).tap();
  await cart(page, 'warehouse-dropdown').tap();
  await cart(page, 'warehouse-option-Milano showroom').tap();
  // Nothing is taken before its sizes are there.
  await expect(page.getByLabel(/^product-selection-cart-sku-row-3-2-/).first()).toContainText('XS');
  await plus(page).tap();
  await plus(page).tap();
  await label(page, 'product-selection-close').tap();
  // One piece from the first warehouse and two from the second: changing over must not drop or
  // overwrite the first.
  await expect(pieces(page)).toContainText('Quantity3');
});

test('goods that were sold elsewhere meanwhile leave the order', async ({ page, phone, server }) => {
  await openPreOrder(page, phone);
  // Lowered after the page has started and before the product is opened.
  setStock(server, '67', 1, {});
  await product(page, 'C26067').tap();
  // Pressed four times, with one piece in stock; the order must end with that one.
  for (let tap = 0; tap < 4; tap += 1) await plus(page).tap();
  await label(page, 'product-selection-close').tap();
  await expect(pieces(page)).toContainText('Quantity1');
});

test('whoever leaves the page right after the sheet finds the products again', async ({ page, phone }) => {
  // Started one page earlier, so that there is somewhere to go back to and enter the order again.
  await phone.start({ route: 'DevScreen' });
  await page.getByText('预订单新增').tap();
  await label(page, 'Add product').tap();
  await product(page, 'C26003').tap();
  await plus(page).tap();
  await label(page, 'product-selection-close').tap();
  // Nothing is awaited after closing the sheet, because leaving at once is the case in question.
  await phone.back();
  await page.getByText('预订单新增').tap();
  // The new visit offers the earlier order, and its piece must still be in it.
  await label(page, 'Restore').tap();
  await expect(pieces(page)).toContainText('Quantity1');
});
