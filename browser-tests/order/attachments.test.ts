/*
 * Follows the pictures of an order from the camera and the album through sorting and deleting to
 * the full view, with each step counting on the number left by the one before.
 */
import { expect, test } from '../app';

test('pictures are taken, picked, put in order by a long press, looked at and removed', async ({
  page,
  phone,
}) => {
  await phone.start({ route: 'PreOrder' });
  await page.getByText('More', { exact: true }).tap();
  const add = page.getByLabel('sales-order-attachment-add');
  const pictures = page.getByLabel('sales-order-attachment-image');
  const addressOf = (at: number) => pictures.nth(at).locator('img').first().getAttribute('src');

  await add.tap();
  await page.getByRole('button', { name: 'Take a photo' }).tap();
  await expect(pictures).toHaveCount(1);
  await add.tap();
  await page.getByRole('button', { name: 'Choose from album' }).tap();
  // One photo and three from the album.
  await expect(pictures).toHaveCount(4);
  // The sheet takes touches until it has gone.
  await expect(page.getByRole('button', { name: 'Choose from album' })).toHaveCount(0);

  // Until they are read, another picture stands in their place.
  for (const at of [0, 1]) await expect.poll(() => addressOf(at)).toMatch(/^blob:/);
  // The addresses tell the pictures apart, so they are kept from before the move.
  const [first, second] = [await addressOf(0), await addressOf(1)];
  // Carrying the first picture one place on must swap the two.
  await phone.carry(pictures.nth(0), 90);
  await expect.poll(() => addressOf(0)).toBe(second);
  expect(await addressOf(1)).toBe(first);

  await page.getByLabel('sales-order-attachment-delete').first().tap();
  await expect(pictures).toHaveCount(3);
  await pictures.first().tap();
  // Four less the deleted one.
  await expect(page.getByText('1 / 3')).toBeVisible();
});
