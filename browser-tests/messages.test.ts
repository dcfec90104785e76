/*
 * Opens a message and checks the call the phone recorded, then filters for unread messages of one
 * type and marks them all read.
 */
import { expect, test } from './app';

test('opens a message, and marks the rest of its kind read', async ({ page, phone }) => {
  await phone.start({ route: 'MessageCenter' });
  await page.getByText('New sales order', { exact: true }).first().click();
  expect(await phone.calls('AppDataRepository.messageCenter')).toContainEqual([
    'open',
    { id: expect.any(String) },
  ]);

  await page.getByText('State', { exact: true }).click();
  await page.getByRole('button', { name: 'Unread', exact: true }).click();
  await page.getByText('Type', { exact: true }).click();
  await page.getByRole('button', { name: 'New sales orders' }).click();
  // Shows that the filter has taken hold before "Read all" is pressed.
  await expect(page.getByText('Yesterday’s business')).toBeHidden();
  await page.getByRole('button', { name: 'Read all' }).click();
  await expect(page.getByText('Done')).toBeVisible();
  // The filter still asks for unread ones, so the list runs empty.
  await expect(page.getByText('No data')).toBeVisible();
  await page.getByRole('button', { name: 'Reset' }).click();
  await expect(page.getByText('Yesterday’s business').first()).toBeVisible();
});
