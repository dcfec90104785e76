/*
 * Checks how menus and suggestion lists behave above forms and popups: what the back key closes,
 * whether a list stays with its field while the form scrolls, and how an open list pauses the
 * reader. Back closes the topmost thing, so the order of presses matters in each test. An open
 * keyboard would use up a press, which is why `hideKeyboard` comes before `phone.back` wherever a
 * field was typed in or tapped last. `scrollForm` does the measuring for the scrolling test and
 * needs a list that is already open.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Phone, placeOf, test } from '../app';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const label = (page: Page, name: string) => page.getByLabel(name, { exact: true });

/** As the phone's first press on "back" does; the field keeps its focus, which the browser's stand-in can't play. */
const hideKeyboard = (page: Page) =>
  page.evaluate(() => {
    (window as unknown as { standin: { keyboard(height: number): void } }).standin.keyboard(0);
  });

/**
 * Leaves the form open with an account typed in and the keyboard gone, so the next press on back
 * meets a menu or the form itself. The typed account later shows whether the form was left as it
 * was.
 */
async function openNewUser(page: Page, phone: Phone) {
  await phone.start({ route: 'UserPermissionList' });
  await button(page, 'New user').tap();
  await phone.type(label(page, 'Account'), '3401234567');
  await hideKeyboard(page);
}

/**
 * The company is chosen under another tab, so this returns to "Selected", where the tests go on
 * with scanning or adding products.
 */
async function chooseCompany(page: Page) {
  await page.getByRole('tab', { name: 'More' }).tap();
  await page.getByRole('combobox', { name: 'Company name' }).tap();
  await page.getByText('Tessile Aurora S.r.l.', { exact: true }).tap();
  await page.getByRole('tab', { name: 'Selected' }).tap();
}

test('the back key closes a menu or a list, and leaves the form as it was', async ({ page, phone }) => {
  await openNewUser(page, phone);
  await button(page, 'Account type').tap();
  await expect(page.getByRole('menuitem', { name: 'Suppliers' })).toBeVisible();
  // This press may close only the menu. The account still in its field shows that the form wasn't
  // left along with it.
  await phone.back();
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(label(page, 'Account')).toHaveValue('3401234567');

  await button(page, 'Account type').tap();
  await page.getByRole('menuitem', { name: 'Suppliers' }).tap();
  const supplier = page.getByPlaceholder('Choose a supplier');
  await supplier.tap();
  await expect(page.getByRole('menuitem').first()).toBeVisible();
  await hideKeyboard(page);
  await phone.back();
  await expect(page.getByRole('menu')).toHaveCount(0);
  await expect(label(page, 'Account')).toHaveValue('3401234567');
  // With no list open any more, the same key now leaves the form, and the button that opened it is
  // back.
  await phone.back();
  await expect(button(page, 'New user')).toBeVisible();
});

/**
 * By how much the field moved while its form scrolled by steps, and how far its open list stayed behind. The browser
 * measures in timers, which a busy machine delays: at each step the list has some frames to catch up.
 */
async function scrollForm(field: Locator) {
  // The form itself brings the field and its list into sight first.
  for (const element of [field, field.page().getByRole('menu')]) await placeOf(element);
  // The whole measurement runs inside the page, so no round trip to the test comes between a
  // scroll step and the frames after it.
  return field.evaluate(async input => {
    let form: Element | null = input;
    // Climbs to the nearest ancestor whose content is higher than itself. If there is none, `form`
    // ends as null, nothing scrolls and `moved` stays 0, which the callers' check for more than 20
    // turns into a failure.
    while (form && form.scrollHeight <= form.clientHeight) form = form.parentElement;
    const list = document.querySelector('[role=menu]');
    const topOf = (element: Element | null) => element?.getBoundingClientRect().top ?? 0;
    const [fieldStart, listStart] = [topOf(input), topOf(list)];
    const result = { moved: 0, behind: 0 };
    // Six steps of 7 one way can move the field by up to 42, and six steps back return it to its
    // start.
    for (let step = 0; step < 12; step += 1) {
      form?.scrollBy(0, step < 6 ? -7 : 7);
      let behind = Number.POSITIVE_INFINITY;
      // Waits frame by frame until the list is less than 1 away, for at most 60 frames. A list
      // that never catches up leaves its last distance in `behind`.
      for (let frame = 0; frame < 60 && behind >= 1; frame += 1) {
        await new Promise(requestAnimationFrame);
        // Compares the two movements, not the two places. If the field went from 100 to 107 and
        // the list from 300 to 305, the list is |5 - 7| = 2 behind.
        behind = Math.abs(topOf(list) - listStart - (topOf(input) - fieldStart));
      }
      result.moved = Math.max(result.moved, Math.abs(topOf(input) - fieldStart));
      result.behind = Math.max(result.behind, behind);
    }
    return result;
  });
}

test('a field’s list follows it at each step while the form scrolls', async ({ page, phone }) => {
  await openNewUser(page, phone);
  await button(page, 'Account type').tap();
  await page.getByRole('menuitem', { name: 'Suppliers' }).tap();
  const supplier = page.getByPlaceholder('Choose a supplier');
  await supplier.tap();
  await expect(page.getByRole('menuitem').first()).toBeVisible();
  const scrolled = await scrollForm(supplier);
  // Without this a form that never scrolled would pass, since a list can't fall behind a field
  // that stands still.
  expect(scrolled.moved).toBeGreaterThan(20);
  expect(scrolled.behind).toBeLessThan(1);

  await phone.start({ route: 'UiKit' });
  await page.getByText('Floating lists', { exact: true }).tap();
  await page.getByText('Agent', { exact: true }).last().tap();
  await expect(page.getByRole('menuitem').first()).toBeVisible();
  const floating = await scrollForm(page.getByPlaceholder('Agent'));
  expect(floating.moved).toBeGreaterThan(20);
  expect(floating.behind).toBeLessThan(1);
});

test('the reader rests under an open list, and the back key lets it go on', async ({ page, phone }) => {
  await phone.start({ route: 'SalesOrder', hasReader: true });
  await chooseCompany(page);
  await button(page, 'Scan RFID').tap();
  await expect(button(page, 'Stop scanning')).toBeVisible();
  await label(page, 'Select a customer').tap();
  // Opening the customer list stops the scan by itself, and the button offers to start again.
  await expect(button(page, 'Scan RFID')).toBeVisible();
  await hideKeyboard(page);
  await phone.back();
  await expect(page.getByRole('menuitem')).toHaveCount(0);
  // Nobody pressed the scan button again: closing the list is enough for the reader to go on.
  await expect(button(page, 'Stop scanning')).toBeVisible();
});

test('the back key on an earlier sale leaves the cart open from which it was looked up', async ({
  page,
  phone,
  server,
}) => {
  // The sample's earlier sales are no more than these records.
  server.behave('/SaleOrder/view', { delay: 10_000 });
  await phone.start({ route: 'SalesOrder' });
  await chooseCompany(page);
  await label(page, 'Add product').tap();
  await label(page, 'product-list-item-C26003').tap();
  await label(page, 'product-selection-cart-sale-history-toggle').tap();
  await label(page, 'product-selection-sale-history-item-0').tap();
  // Being in the viewport is what counts here, so a screen that stays in the document but out of
  // sight is not taken for an open one.
  await expect(page.getByText('Sales order', { exact: true })).toBeInViewport();
  await phone.back();
  await expect(page.getByText('Sales order', { exact: true })).not.toBeInViewport();
  // The history entry is in view again, so back closed the earlier sale alone and not the cart
  // beneath it.
  await expect(label(page, 'product-selection-sale-history-item-0')).toBeInViewport();
});

test('in a popup, lists open above it, and the back key closes them first', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Popups and sheets', { exact: true }).tap();
  await page.getByText('Popup with a title bar').tap();
  await label(page, 'Language').tap();
  await expect(page.getByRole('menuitem', { name: 'it' })).toBeVisible();
  // Only the menu may go. The popup has to stay, as the next step taps a field inside it.
  await phone.back();
  await expect(page.getByRole('menu')).toHaveCount(0);
  const customer = page.getByPlaceholder('Customer in a popup');
  await customer.tap();
  // A tap reaches only what lies on top.
  await page.getByRole('menuitem', { name: 'Abbigliamento Greco' }).tap();
  await expect(customer).toHaveValue('Abbigliamento Greco');
  await hideKeyboard(page);
  // The choice has already closed the list and the keyboard is away, so this press closes the
  // popup, and its field disappears with it.
  await phone.back();
  await expect(customer).toHaveCount(0);
});
