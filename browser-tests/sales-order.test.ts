/*
 * Takes the sales order form from the first product to the stored order and on to what can follow:
 * viewing, editing, paying, printing, copying and deleting. Most tests begin with the same order
 * of two pieces, either still in the form or just saved with the sheet of next steps open. They
 * act as a user would and then check the sums on screen, the calls that the phone recorded, or the
 * document on the server. Discounts, taxes, payments and pictures are followed through a change of
 * customer or a second save, where values entered earlier could get lost.
 */
import type { Page } from '@playwright/test';
import { attachmentsOf } from '#standin/server/attachmentActions';
import { rowsOf } from '#standin/server/saleOrderStock';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { expect, lookAgain, type Phone, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const figures = (page: Page) => page.getByTestId('order-detail-footer');

/** A new order of two pieces. */
async function typeOrder(page: Page, phone: Phone, company?: Record<string, unknown>) {
  await phone.start({ route: 'SalesOrder', company });
  await expect(button(page, 'Edit')).toBeVisible();
  // The first press leads to the choice of a company, which an order needs before goods; the
  // second one opens the product list.
  await button(page, 'Add product').click();
  await page.getByRole('combobox', { name: 'Company name' }).click();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).click();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  const plus = page.getByLabel('product-selection-cart-plus').nth(1);
  // Two presses make two pieces, together 235.60, so one piece costs 117.80. Later sums build on
  // this.
  await plus.click();
  await plus.click();
  await page.getByLabel('product-selection-close').click();
  await lookAgain(page);
}

/** Leaves the sheet open that follows a save. */
async function saveOrder(page: Page, phone: Phone) {
  await typeOrder(page, phone);
  await button(page, 'Save').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
}

test('the goods take the discount of a chosen customer, and the currency that the user picks', async ({
  page,
  phone,
}) => {
  await typeOrder(page, phone);
  const sums = page.getByText('Receivable').locator('../..');
  await expect(sums).toContainText('235.60');
  const customer = page.getByLabel('Select a customer');
  await phone.type(customer, 'García Moda');
  await page.getByText('García Modas', { exact: true }).click();
  await expect(page.getByText('-10%')).toBeVisible();
  // Ten percent of 235.60 is 23.56, which leaves 212.04. The goods were entered before the
  // customer, so the discount reaches lines that already exist.
  await expect(sums).toContainText('212.04');

  await button(page, 'Currency').click();
  await button(page, 'USD').click();
  await expect(button(page, 'Currency')).toContainText('USD');
  await page.getByText('+Payment').click();
  await phone.type(page.getByRole('textbox', { name: 'Bank transfer' }), '50');
  await button(page, 'Confirm').click();
  // The money went to an account in dollars.
  await expect(button(page, 'Currency')).toBeDisabled();
  await button(page, 'Save').click();
  // The customer and the currency are checked again on the saved order, not just in the form.
  await button(page, 'Details').click();
  await expect(page.getByText('García Modas')).toBeVisible();
  await expect(page.getByText('USD', { exact: true })).toBeVisible();
});

test('a customer who is created during a sale brings a discount, though the phone hears of it late', async ({
  page,
  phone,
  server,
}) => {
  await typeOrder(page, phone);
  await phone.type(page.getByLabel('Select a customer'), 'New shop');
  await button(page, '+ New customer').tap();
  await button(page, 'Store').tap();
  // Save is tapped without waiting for the discount to appear, so the order itself has to wait for
  // it.
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  const { document } = saleOrderStore.ordersOf(server).at(-1) ?? {};
  // Stored as the factor to be paid: 0.9 is ten percent off. The array also has to match in
  // length, so there is one line.
  expect(rowsOf(document?.detail)).toMatchObject([{ discount: '0.9' }]);
});

test('a slip in the customer’s name changes no discount, and goods entered meanwhile have theirs', async ({
  page,
  phone,
  server,
}) => {
  const customer = page.getByLabel('Select a customer');
  const chooseCustomer = async () => {
    await phone.type(customer, 'García Moda');
    await page.getByRole('menuitem', { name: 'García Modas', exact: true }).tap();
    await expect(button(page, 'Edit')).toBeVisible();
  };
  // Adds one piece and leaves the product open, so that a caller can still change its discount
  // before closing it.
  const openGoods = async (productNo: string) => {
    await button(page, 'Add product').tap();
    await button(page, `product-list-item-${productNo}`).tap();
    await page.getByLabel('product-selection-cart-plus').nth(1).tap();
  };
  const closeGoods = async () => {
    await page.getByLabel('product-selection-close').tap();
    await lookAgain(page);
  };
  await typeOrder(page, phone);
  await chooseCustomer();
  await openGoods('C26029');
  await page.getByLabel('product-selection-cart-edit-discount').tap();
  // Seven percent off for this product alone, which is stored as 0.93 and must outlast the
  // customer being chosen again.
  await phone.type(page.getByRole('textbox', { name: 'Discount' }), '7');
  await button(page, 'Confirm').tap();
  await closeGoods();

  // The extra letter matches no customer, but the discounts given so far must stay.
  await phone.type(customer, 'García Modasx');
  // The order may wait on the phone meanwhile.
  await expect(page.getByText('No data')).toBeVisible();
  // Starting the route again drops the page, and Restore brings back the unsaved order with the
  // mistyped name.
  await phone.start({ route: 'SalesOrder' });
  await button(page, 'Restore').tap();
  // Entered while the name fits nobody; it must still end with the customer's ten percent.
  await openGoods('C26067');
  await closeGoods();
  await chooseCustomer();
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  const lines = rowsOf(saleOrderStore.ordersOf(server).at(-1)?.document.detail);
  const paid = Object.fromEntries(lines.map(({ product_id, discount }) => [product_id, Number(discount)]));
  // Products 3 and 67 pay the customer's 0.9, product 29 keeps the 0.93 that was typed for it.
  expect(paid).toEqual({ 3: 0.9, 29: 0.93, 67: 0.9 });
});

test('a saved sale keeps its address, salesperson and tax, though its customer was typed over', async ({
  page,
  phone,
  server,
}) => {
  // Searched anew at each call, so that the state after the save is seen and not an object from
  // before it.
  const stored = () => saleOrderStore.ordersOf(server).find(({ id }) => id === '1');
  // Written to the server before the page starts, so the form loads these values. Tax and paid tax
  // are equal, which leaves nothing owed.
  Object.assign(stored()?.document ?? {}, { tax_money: '1000', tax_paid_money: '1000', employee_id: '3' });
  await phone.start({ route: 'SalesOrder', params: { mode: 'edit', id: '1' } });
  const customer = page.getByLabel('Select a customer');
  await expect(customer).toHaveValue('Böhm Mode am Markt');
  // The name is typed over and the same customer picked again. That must not put the customer's
  // defaults in place of what the sale holds.
  await phone.type(customer, 'Böhm Mode');
  await page.getByRole('menuitem', { name: 'Böhm Mode am Markt', exact: true }).tap();
  await expect(button(page, 'Edit')).toBeVisible();
  await button(page, 'Save').tap();
  // The version rises from 1 to 2 with the save; reading the document earlier could show the old
  // one.
  await expect.poll(() => stored()?.lock_version).toBe('2');
  const { document } = stored() ?? {};
  expect(document).toMatchObject({
    client_id: '40',
    employee_id: '3',
    addition: { contact: 'Marta Bianchi' },
  });
  // Compared as numbers, whatever form the server keeps them in. A missing value becomes NaN and
  // fails.
  expect([document?.iva, document?.tax_money, document?.tax_owed_money].map(Number)).toEqual([22, 1000, 0]);
});

test('a saved order is shown, changed, paid, printed and deleted', async ({ page, phone }) => {
  await saveOrder(page, phone);
  // Asked over the saved order, not over the form.
  await button(page, 'Delete').click();
  await expect(page.getByText('Delete this order?')).toBeVisible();
  // Cancelling must leave the order in place, which the next lines check.
  await button(page, 'Cancel').click();
  await expect(figures(page)).toContainText('Quantity2');
  await expect(page.getByText('C26003').first()).toBeVisible();

  await button(page, 'More').click();
  await button(page, 'Edit').click();
  await expect(page.getByText(/^Edit sale XS/)).toBeVisible();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  await page.getByLabel('product-selection-cart-plus').nth(1).click();
  await page.getByLabel('product-selection-close').click();
  await page.getByText('+Payment').click();
  await phone.type(page.getByRole('textbox', { name: 'Cash' }), '50');
  await button(page, 'Confirm').click();
  await button(page, 'Save').click();
  // Saving a change leads straight to the order, without the sheet that follows a new one. Two
  // pieces and one more make three.
  await expect(figures(page)).toContainText('Quantity3');
  await expect(figures(page)).toContainText('Received50.00');

  // The server's two copies become three, which the next print takes.
  await lookAgain(page);
  await button(page, 'More').click();
  await button(page, 'Copies').click();
  await button(page, 'Order copies +').click();
  await button(page, 'Sales order').click();
  // The recorded calls add up over the test, so the lengths 1, 2 and 3 show that each step printed
  // once.
  await expect.poll(() => phone.calls('AppPrint.print')).toHaveLength(1);
  expect(JSON.stringify(await phone.calls('AppPrint.print'))).toContain('"printCopies":"3"');
  await button(page, 'Print').click();
  await expect.poll(() => phone.calls('AppPrint.print')).toHaveLength(2);

  await button(page, 'More').click();
  await expect(page.getByText('3×')).toBeVisible();
  await button(page, 'Waybill').click();
  await button(page, '2').click();
  await expect.poll(() => phone.calls('AppPrint.print')).toHaveLength(3);
  await button(page, 'Cancel').click();

  await button(page, 'Delete').click();
  await button(page, 'Confirm').click();
  // After the deletion the page leaves by itself, once, and publishes an event that tells of it.
  await expect.poll(() => phone.calls('RnRouterBridge.goBack')).toHaveLength(1);
  expect(JSON.stringify(await phone.calls('AppEvent.publish'))).toContain('"action":"deleted"');
});

test('after a save the next order begins, or a copy, or the order is changed', async ({ page, phone }) => {
  await saveOrder(page, phone);
  await button(page, 'Next customer').click();
  await expect(page.getByText('No products yet')).toBeVisible();

  // Starts the route afresh, so the emptied form from above has no part in what follows.
  await saveOrder(page, phone);
  await button(page, 'Copy').click();
  await expect(page.getByText('New sale', { exact: true })).toHaveCount(1);
  // The copy brings both pieces along before it is saved.
  await expect(page.getByText('Receivable').locator('../..')).toContainText('Quantity2');
  await button(page, 'Save').click();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  // Limited to the dialog, since the form has an Edit button of its own.
  await page.getByRole('dialog').getByRole('button', { name: 'Edit' }).click();
  await expect(page.getByText(/^Edit sale XS/)).toBeVisible();
});

test('a pre-order becomes a sale of the same goods', async ({ page, phone, server }) => {
  const params = { mode: 'create', source: 'convert-pre-order', sourceId: '3', order_type: '7' };
  await phone.start({ route: 'SalesOrder', params });
  // Hides the helper of the same name: these sums are found by their label, and that works in the
  // form as well as on the saved order.
  const figures = page.getByText('Receivable').locator('../..');
  await expect(figures).toContainText('Quantity21');
  await button(page, 'Save').click();
  await button(page, 'Details').click();
  await expect(page.getByText('Sales order', { exact: true })).toBeVisible();
  await expect(figures).toContainText('Quantity21');
  const stored = saleOrderStore.ordersOf(server).map(({ document }) => document.relation_id);
  // The sale keeps the id of the pre-order it came from.
  expect(stored).toContain('3');
});

test('a sale is paid in two ways with change, and what is added later is paid off', async ({
  page,
  phone,
  server,
}) => {
  // Change is given where sales carry no returns.
  await typeOrder(page, phone, { sale: { sale_with_return: '0' } });
  const field = (name: string) => page.getByRole('textbox', { name, exact: true });
  await page.getByText('+Payment').tap();
  // Cash of 200 and a cheque of 50 make 250 for goods of 235.60, so 14.40 is given back.
  await phone.type(field('Cash'), '200');
  await phone.back();
  await button(page, 'take-another-charge').tap();
  await phone.type(field('Cheque'), '50');
  await phone.type(field('Cheque number'), 'A12');
  await button(page, 'Due date').tap();
  await button(page, 'Today').tap();
  await button(page, 'Change').tap();
  await button(page, 'Confirm').tap();
  await button(page, 'Save').click();
  await button(page, 'Details').click();
  // What was received is counted after the change: 250 - 14.40 = 235.60.
  await expect(figures(page)).toContainText('Received235.60');
  // Only has to exist on the page; it may lie outside the visible part.
  await expect(page.getByText('Change:Cash')).toBeAttached();

  await button(page, 'More').click();
  await button(page, 'Edit').click();
  await button(page, 'Add product').click();
  await button(page, 'product-list-item-C26003').click();
  await page.getByLabel('product-selection-cart-plus').nth(1).click();
  await page.getByLabel('product-selection-close').click();
  // What was change before now pays for the third piece.
  await page.getByText('250.00').click();
  await field('Cash').tap();
  // Three pieces cost 353.40. The full 250 now counts, so a tap on the empty field offers the
  // remaining 103.40; had the change still been deducted, it would be 117.80.
  await expect(field('Cash')).toHaveValue('103.40');
  await button(page, 'Confirm').tap();
  await button(page, 'Save').click();
  await expect(figures(page)).toContainText('Received353.40');
  const { pay, change_money } = saleOrderStore.ordersOf(server).at(-1)?.document ?? {};
  // The later payment comes first, and amounts are stored without trailing zeros.
  expect(rowsOf(pay).map(({ money }) => money)).toEqual(['103.4', '50', '200']);
  // Nothing is overpaid any more, so the earlier change must be gone from the document and not
  // just be zero.
  expect(change_money).toBeUndefined();
});

test('pictures are added to a sale, put in order before the save, and removed after it', async ({
  page,
  phone,
  server,
}) => {
  const pictures = page.getByLabel('sales-order-attachment-image');
  await typeOrder(page, phone);
  await phone.layInAlbum({ type: 'image/heic' });
  await page.getByRole('tab', { name: 'More' }).tap();
  await page.getByLabel('sales-order-attachment-add').tap();
  await button(page, 'Choose from album').tap();
  await expect(pictures).toHaveCount(3);
  await expect(button(page, 'Choose from album')).toHaveCount(0);
  // Reads the address of the picture at a position, which is how the test tells pictures apart
  // while they are moved.
  const addressOf = (at: number) => pictures.nth(at).locator('img').first().getAttribute('src');
  // Until they are read, another picture stands in their place.
  for (const at of [0, 1]) await expect.poll(() => addressOf(at)).toMatch(/^blob:/);
  const [first, second] = [await addressOf(0), await addressOf(1)];
  // Carries the first picture far enough to change places with the second.
  await phone.carry(pictures.nth(0), 76);
  await expect.poll(() => addressOf(0)).toBe(second);
  expect(await addressOf(1)).toBe(first);
  await button(page, 'Save').click();
  await button(page, 'Details').click();
  await expect(figures(page)).toBeVisible();
  await expect(pictures).toHaveCount(3);
  // Picked together, they are numbered in the order of the album.
  const stored = () => {
    const captions = attachmentsOf(server, '3', saleOrderStore.ordersOf(server).at(-1)?.id ?? '');
    // Keeps only the digit after the second number: "sale-order-8-1-x" becomes "1".
    return captions.map(({ cpation_name }) => cpation_name.replace(/^sale-order-\d+-(\d)-.*/, '$1'));
  };
  // The first two were swapped before the save, so number 1 leads; the third stayed where it was.
  expect(stored()).toEqual(['1', '0', '2']);

  await button(page, 'More').click();
  await button(page, 'Edit').click();
  await page.getByRole('tab', { name: 'More' }).tap();
  // The first picture is number 1 since the swap, so 0 and 2 are left, in that order.
  await page.getByLabel('sales-order-attachment-delete').first().tap();
  await button(page, 'Save').click();
  await expect(figures(page)).toBeVisible();
  await expect(pictures).toHaveCount(2);
  expect(stored()).toEqual(['0', '2']);
});
