/*
 * Follows a sale that is already stored through its detail page: finding it, folding its goods,
 * printing, copying and deleting. Printing and deleting open a page of the host, so the tests read
 * the address that was handed to the phone and check which order it names. Requests for the sale
 * are listened for before the step that sends them. Server answers are delayed or refused a set
 * number of times, to show that the page stays with the right order and recovers.
 */
import type { Page, Request } from '@playwright/test';
import { savedConfiguration } from '#standin/server/configurationActions';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { expect, type Phone, test } from './app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const label = (page: Page, text: string) => page.getByLabel(text, { exact: true });
/**
 * Sees only requests sent after the call, so it has to be called before the tap or start that
 * causes one.
 */
const viewRequest = (page: Page) => page.waitForRequest(/\/SaleOrder\/view/);
const idOf = (request: Request) => new URL(request.url()).searchParams.get('id') ?? '';

/** The host's page that was opened last, with its parameters; closes it. */
async function hostPage(page: Page, phone: Phone): Promise<string> {
  await page.getByRole('dialog').getByText('Close', { exact: true }).tap();
  // Each recorded call is a list of arguments, and the address is the first of the last call. With
  // no call the result is the text "undefined", which fails the caller's comparison.
  const [url] = (await phone.calls('AppRouter.openUrl')).at(-1) ?? [];
  // The tag number is cut out so that callers can compare the rest of the address literally.
  return String(url).replace(/&?rnTag=\d+/, '');
}

test('an earlier sale opens at its product, is folded, printed with other copies and deleted', async ({
  page,
  phone,
  server,
}) => {
  await phone.start({ route: 'SalesOrder' });
  await page.getByRole('tab', { name: 'More' }).tap();
  await page.keyboard.press('F2');
  await button(page, 'Older view of sales orders on or off').tap();
  await page.keyboard.press('F2');
  await page.getByRole('combobox', { name: 'Company name' }).tap();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).tap();
  await label(page, 'Add product').tap();
  await label(page, 'product-list-item-C26003').tap();
  await label(page, 'product-selection-cart-sale-history-toggle').tap();
  // Left unawaited until after the tap; awaiting it here would block for ever, as nothing has
  // asked for the sale yet.
  const asked = viewRequest(page);
  await label(page, 'product-selection-sale-history-item-0').tap();
  const id = idOf(await asked);

  const orders = saleOrderStore.ordersOf(server);
  const [sample] = orders;
  if (!sample) throw new Error('The server has no order to begin with.');
  const refusal = page.getByText('It was deleted meanwhile.');
  await expect(refusal).toBeVisible();
  // The id is known only from the request, so the first answer has to be a refusal. A copy of the
  // sample under that id makes the second try succeed, which a tap on the message starts.
  orders.push({ ...sample, id });
  await refusal.tap();

  // The heading is pinned there, over the one in the list.
  const tapProduct = () => page.touchscreen.tap(60, 90);
  const color = button(page, 'Camel').last();
  // A position near the top shows that the page opened scrolled to the product, not at its
  // beginning.
  await expect.poll(async () => (await color.boundingBox())?.y).toBeLessThan(130);
  // The first tap folds the product and takes its colours away, the second brings them back.
  await tapProduct();
  await expect(color).toHaveCount(0);
  await tapProduct();
  await expect(color).toBeInViewport();

  await button(page, 'More').tap();
  await button(page, 'Copies').tap();
  await label(page, 'Order copies +').tap();
  await button(page, 'Sales order').tap();
  expect(await hostPage(page, phone)).toBe(
    `qxapp://NativeSaleOrderDetail/moreButtonTapAction?menuType=10&orderID=${id}&lang=en&printCopies=3`,
  );
  // Polled because the new number of copies is saved apart from the print. It is kept as text.
  await expect.poll(() => savedConfiguration(server).app_config.sale_print_copies).toBe('3');

  await button(page, 'More').tap();
  await button(page, 'Delete').tap();
  await button(page, 'Confirm').tap();
  expect(await hostPage(page, phone)).toContain(`menuType=2&orderID=${id}&clientID=40`);
  await expect(label(page, 'product-selection-sale-history-item-0')).toBeInViewport();
  // The list is the server's own, so the copy that was pushed in has really been deleted and the
  // sample left alone.
  expect(orders).toEqual([sample]);
});

test('what is shown, printed and deleted is one order, however slowly the server answers', async ({
  page,
  phone,
  server,
}) => {
  const orders = saleOrderStore.ordersOf(server);
  orders.push({ ...orders[0], id: '2', order_no: 'XS000002' } as (typeof orders)[0]);
  // Only the first answer is slow: order 1 comes back after order 2 has been asked for and shown.
  server.behave('/SaleOrder/view', { delay: 1500, times: 1 });
  // Both begin together, since the page asks for the sale while it starts.
  const [first] = await Promise.all([
    viewRequest(page),
    phone.start({ route: 'SaleDetail', params: { saleOrderId: '1' } }),
  ]);
  expect(idOf(first)).toBe('1');
  await phone.notify('NativeNotReloadSaleOrder', { saleOrderID: 2 });
  await expect(page.getByText('XS000002')).toBeVisible();
  // Waits for the late answer to order 1. The checks after it show that it doesn't replace order
  // 2.
  await first.response();
  await phone.notify('NativeNotClientDetail', { reason: 'client_update', clientID: 40, clientName: 'Böhm' });
  await expect(page.getByText('Böhm', { exact: true })).toBeVisible();
  await expect(page.getByText('XS000002')).toBeVisible();
  await button(page, 'Print').tap();
  expect(await hostPage(page, phone)).toContain('menuType=10&orderID=2&lang=cn');

  await button(page, 'More').tap();
  await button(page, 'Waybill').tap();
  // The choice of sheets stays open after each print, so the second sheet is tapped without going
  // through the menu again. Cancel then closes it.
  for (const sheet of ['1', '2']) {
    await button(page, sheet).tap();
    expect(await hostPage(page, phone)).toMatch(new RegExp(`menuType=7&orderID=2&page_no=${sheet}$`));
  }
  await button(page, 'Cancel').tap();

  server.behave('/SaleOrder/delete', { status: 0, info: 'It has been booked.', times: 1 });
  await button(page, 'Delete').tap();
  // Is it gone all the same?
  const [look] = await Promise.all([viewRequest(page), button(page, 'Confirm').tap()]);
  await look.response();
  await expect(page.getByText('It has been booked.')).toBeVisible();
  expect(orders).toHaveLength(2);

  // With an empty message from the server the page shows its own text. The failure holds for one
  // request, so the tap on it succeeds.
  server.behave('/SaleOrder/view', { status: 0, info: '', times: 1 });
  // Without an id the order on show is loaded again, which is still number 2.
  await phone.notify('NativeNotReloadSaleOrder', {});
  const retry = page.getByText('Network error. Tap to try again.');
  await retry.tap();
  await expect(page.getByText('XS000002')).toBeVisible();
});

test('a copied sale has pictures of its own', async ({ page, phone, server }) => {
  await phone.start({ route: 'SalesOrder', params: { mode: 'view', id: '1' } });
  await button(page, 'More').tap();
  await button(page, 'Copy').tap();
  await button(page, 'Confirm').tap();
  await button(page, 'Save').tap();
  await expect(page.getByText('Saved', { exact: true })).toBeVisible();
  const ids = server.rows('SELECT relation_id FROM gallery WHERE relation_type = 3 ORDER BY id');
  // Two pictures belong to order 1, and saving the copy adds two rows for order 2. Shared pictures
  // would leave only two rows, moved ones would no longer name order 1.
  expect(ids.map(({ relation_id }) => relation_id)).toEqual([1, 1, 2, 2]);
});
