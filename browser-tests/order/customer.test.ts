/*
 * Changes the customer of an order, once by searching the list and once through the host's form,
 * whose result comes back as a notification. Both tests wait for the customer filled in at the
 * start before they type.
 */
import { bottomOf, expect, KEYBOARD_TOP, test } from '../app';

test('a customer is found by a part of the name; the back button closes the list alone', async ({
  page,
  phone,
}) => {
  // Set before the start, so that the page is laid out for the small screen from the beginning.
  await page.setViewportSize({ width: 360, height: 560 });
  await phone.start({ route: 'PreOrder' });
  const field = page.getByLabel('Select a customer');
  const rows = page.getByRole('menuitem');
  await expect(field).toHaveValue('Kowalski Odzież');
  await phone.type(field, 'conti');
  await expect(rows.filter({ hasText: 'Moda Conti 2' })).toBeVisible();
  // This phone is 80 shorter than the usual one.
  await expect.poll(() => bottomOf(page.getByText('+ New customer'))).toBeLessThan(KEYBOARD_TOP - 80);
  await rows.filter({ hasText: 'Moda Conti 2' }).tap();
  await expect(field).toHaveValue('Moda Conti 2');
  await expect(rows).toHaveCount(0);
  await expect(page.getByText('VIP', { exact: true })).toBeVisible();

  await field.tap();
  // With a customer chosen, the list opens with a single row.
  await expect(rows).toHaveCount(1);
  await phone.back();
  await expect(rows).toHaveCount(0);
  // Closing the list must not clear the choice.
  await expect(field).toHaveValue('Moda Conti 2');
});

test('a customer created in the host’s form becomes the order’s', async ({ page, phone }) => {
  await phone.start({ route: 'PreOrder' });
  const field = page.getByLabel('Select a customer');
  await expect(field).toHaveValue('Kowalski Odzież');
  await phone.type(field, 'New shop');
  await page.getByRole('button', { name: '+ New customer' }).tap();
  await expect(page.getByText('clientName: New shop')).toBeVisible();
  await page.getByRole('button', { name: 'Close' }).tap();
  // The name differs from the typed "New shop", so the field can show it only by taking it from
  // the notification.
  await phone.notify('NativeNotNewClient', { clientID: '99999', clientName: 'New shop S.r.l.' });
  await expect(field).toHaveValue('New shop S.r.l.');
  await expect(page.getByRole('button', { name: 'Edit', exact: true })).toBeVisible();
});
