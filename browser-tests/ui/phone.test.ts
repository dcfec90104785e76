/*
 * Tries out the phone's own gestures and devices on the app's screens: the back key, swipes and
 * drags on a row, and the camera with its beep.
 */
import { expect, placeOf, test } from '../app';

test('back closes the keyboard first, then only what lies on top', async ({ page, phone }) => {
  await phone.start({ route: 'AddressList', params: { clientID: 12 } });
  await page.getByText('Add address').click();
  const contact = page.getByLabel('Contact');
  await phone.type(contact, 'Ines');
  await phone.back();
  // The keyboard takes this press. The address form stays open, with the typed name in it.
  await expect(contact).not.toBeFocused();
  await expect(contact).toHaveValue('Ines');
});

test('a drag on an open row is no tap on it, and scrolling closes the row', async ({ page, phone }) => {
  await phone.start({ route: 'ClientList' });
  const row = page.getByRole('button', { name: 'Abbigliamento Conti', exact: true });
  // A row without a box gives NaN, which passes none of the comparisons below, so polling goes on.
  const left = async () => (await row.boundingBox())?.x ?? Number.NaN;
  const { x, y: top } = await placeOf(row);
  const y = top + 20;
  await phone.swipe(row);
  await expect.poll(left).toBeLessThan(x - 50);

  await page.mouse.move(100, y);
  await page.mouse.down();
  // Moves 15 to the left with the button held, starting on the open row. Taken for a tap, it would
  // act on the row; instead the row stays open and in view.
  await page.mouse.move(85, y, { steps: 5 });
  await page.mouse.up();
  expect((await placeOf(row)).x).toBeLessThan(x - 50);
  await expect(row).toBeInViewport();

  await phone.drag([100, 500], [100, 470]);
  await expect.poll(left).toBe(x);
});

test('the camera reads the code held before it, with a beep', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Camera and scan sounds').click();
  await page.getByTestId('camera-torch-button').click();
  // Of the two codes shown, only the second may be taken: `told` holds P26001, and there is a
  // single beep.
  await phone.holdCode('https://orders.example/1', 'qr-code');
  await phone.holdCode('P26001');
  await expect(page.getByTestId('told')).toHaveText('P26001');
  await expect.poll(() => phone.calls('RNSound.play')).toHaveLength(1);
});
