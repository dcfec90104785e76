/*
 * Tries the floating lists of form fields on a page that reports each choice in "told". It checks
 * where a list stands in relation to the keyboard, how it scrolls and closes, and what becomes of
 * text that was typed without picking a row.
 */
import type { Page } from '@playwright/test';
import { bottomOf, expect, KEYBOARD_TOP, type Phone, placeOf, test } from '../app';

const told = (page: Page) => page.getByTestId('told');

async function openFields(page: Page, phone: Phone) {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Floating lists', { exact: true }).click();
}

test('a field low on the form comes up with its list, which can be scrolled and picked from', async ({
  page,
  phone,
}) => {
  await openFields(page, phone);
  const agent = page.getByRole('combobox', { name: 'Agent' });
  await agent.scrollIntoViewIfNeeded();
  await agent.click();
  const rows = page.getByRole('menuitem');
  await expect(rows.first()).toBeVisible();
  await expect.poll(() => bottomOf(page.getByRole('menu'))).toBeLessThanOrEqual(KEYBOARD_TOP);
  // Three rows at least must fit above the keyboard, or the list would be open but of little use.
  await expect.poll(() => bottomOf(rows.nth(2))).toBeLessThanOrEqual(KEYBOARD_TOP);

  const list = await placeOf(page.getByRole('menu'));
  const x = list.x + 40;
  const before = await rows.first().textContent();
  // An upward drag from just inside the lower edge to just inside the upper one, so that the touch
  // never leaves the list.
  await phone.drag([x, list.y + list.height - 10], [x, list.y + 10]);
  await expect(rows.filter({ hasText: before ?? '' }).first()).not.toBeInViewport();
  // Touches the middle of the list, whichever row has come to lie there; the pattern below
  // therefore accepts any agent.
  await page.touchscreen.tap(x, list.y + list.height / 2);
  await expect(told(page)).toHaveText(/^Agent \d+: ./);
  await expect(page.getByRole('menu')).toBeHidden();
});

test('a touch beside the list closes it and judges the text; a name in full is chosen by itself', async ({
  page,
  phone,
}) => {
  await openFields(page, phone);
  const customer = page.getByRole('textbox', { name: 'Customer' });
  await phone.type(page.getByRole('combobox', { name: 'Customer' }), 'conti');
  // The list has to be open, or the touch beside it would have nothing to close.
  await page.getByRole('menuitem').first().waitFor();
  await page.touchscreen.tap(40, 300);
  await expect(page.getByText("Customer：doesn't exist")).toBeVisible();
  await expect(customer).toBeHidden();
  // The refused text is gone, and the field shows its bare label again.
  await expect(page.getByRole('combobox', { name: 'Customer' })).toHaveText('Customer');

  await phone.type(page.getByRole('combobox', { name: 'Customer' }), 'Conti Boutique');
  // No row is tapped here: the full name alone makes the choice.
  await expect(told(page)).toHaveText(/Customer \d+: Conti Boutique$/);
  await expect(page.getByRole('combobox', { name: 'Customer' })).toHaveText('Conti Boutique');
});

test('a list without a keyboard has its room below the field, and the back button closes it alone', async ({
  page,
  phone,
}) => {
  await openFields(page, phone);
  await page.getByRole('combobox', { name: 'Fee' }).click();
  const last = page.getByRole('menuitem').nth(4);
  await expect(last).toBeVisible();
  // The usual screen is 640 high; with no keyboard the fifth row may reach down to its edge.
  await expect.poll(() => bottomOf(last)).toBeLessThanOrEqual(640);
  await phone.back();
  await expect(last).toBeHidden();
  // Back has closed the list and left the form open.
  await expect(page.getByRole('combobox', { name: 'Fee' })).toBeVisible();
});
