/*
 * Tries the app's own building blocks on the UiKit screen, one part at a time: drawer,
 * autocomplete, lists, swipe rows, pictures, date picker and number pad. Each test begins with
 * `open`, which starts the app anew and taps the part's name. Gestures are given in screen
 * coordinates, so most of them start from a place measured just before. Several parts write their
 * result into the element that `told` finds, which shows what a component handed on and not just
 * what it displays.
 */
import type { Page } from '@playwright/test';
import { bottomOf, expect, KEYBOARD_TOP, type Phone, placeOf, test } from '../app';

const told = (page: Page) => page.getByTestId('told');

async function open(page: Page, phone: Phone, part: string) {
  await phone.start({ route: 'UiKit' });
  await page.getByText(part, { exact: true }).click();
}

const placeOfText = (page: Page, text: string) => placeOf(page.getByText(text, { exact: true }).first());

test('the drawer keeps a field and its rows above the keyboard, and back closes the topmost thing', async ({
  page,
  phone,
}) => {
  await open(page, phone, 'Filter drawer');
  await page.getByText('Open the filter drawer').click();
  const country = page.getByPlaceholder('Country');
  await country.click();
  // Places are polled because the drawer is still moving while the keyboard comes in.
  await expect.poll(() => bottomOf(country)).toBeLessThanOrEqual(KEYBOARD_TOP);
  await phone.type(country, 'port');
  const row = page.getByRole('menuitem', { name: 'Portugal' });
  await expect(row).toBeVisible();
  await expect.poll(() => bottomOf(row)).toBeLessThanOrEqual(KEYBOARD_TOP);
  await row.click();
  await expect(country).toHaveValue('Portugal');

  await page.getByText('Order date').click();
  await expect(page.getByText('Start', { exact: true })).toBeVisible();
  // Back closes the date picker and leaves the drawer open. The next press closes the drawer.
  await phone.back();
  await expect(page.getByText('Start', { exact: true })).toBeHidden();
  await expect(country).toBeInViewport();
  await phone.back();
  await expect(country).not.toBeInViewport();
  // Leaving the drawer with back doesn't hand on the country chosen in it: Portugal is missing
  // from the result.
  await expect(told(page)).toHaveText('{"state":"1"}');
});

test('typing asks once for the last term, and leaving after a choice keeps it', async ({ page, phone }) => {
  await open(page, phone, 'Fields and autocomplete');
  const field = page.getByPlaceholder('Customer');
  await field.click();
  await expect(page.getByRole('menuitem').first()).toBeVisible();
  // Opening the field has already run queries, so only those added by typing are counted.
  const before = (await phone.calls('AppDataRepository.executeSql')).length;
  // Seven characters arrive about 40 ms apart, yet only one more query may run: the search has to
  // wait until the typing pauses.
  await field.pressSequentially('conti b', { delay: 40 });
  await page.getByRole('menuitem', { name: 'Conti Boutique' }).waitFor();
  await expect(page.getByRole('menuitem')).toHaveCount(1);
  expect((await phone.calls('AppDataRepository.executeSql')).length).toBe(before + 1);
  await page.getByRole('menuitem', { name: 'Conti Boutique' }).click();
  // Gives a late search or the loss of focus time to do harm. The chosen name must still be in the
  // field afterwards.
  await page.waitForTimeout(500);
  await expect(field).toHaveValue('Conti Boutique');
  await expect(told(page)).toHaveText(/^\d+: Conti Boutique$/);
});

test('the last row that a search finds can be scrolled clear of the keyboard', async ({ page, phone }) => {
  await open(page, phone, 'Paged list');
  await phone.type(page.getByPlaceholder('Product'), 'jac');
  await page.mouse.move(150, 250);
  await page.mouse.wheel(0, 5000);
  await expect.poll(async () => (await placeOfText(page, 'Jacket 12')).y).toBeLessThan(KEYBOARD_TOP - 20);
});

test.describe('a swipe row', () => {
  // `from` is where the row rests, 0 when closed and -180 when open, and `by` is the drag. From
  // closed, 38 is too little to open it and 42 is enough; from open, 18 leaves it open and 22
  // closes it. Dragging an open row further left leaves it at -180.
  const cases = [
    { from: 0, by: -42, open: true },
    { from: 0, by: -38, open: false },
    { from: -180, by: 22, open: false },
    { from: -180, by: 18, open: true },
    { from: -180, by: -40, open: true },
  ];
  for (const { from, by, open: isOpen } of cases) {
    const state = from === 0 ? 'closed' : 'open';
    test(`${state}, dragged by ${by}, ends ${isOpen ? 'open' : 'closed'}`, async ({ page, phone }) => {
      await open(page, phone, 'Swipe list');
      const row = await placeOfText(page, 'Row 3');
      const y = row.y + 5;
      const offset = async (name: string) => (await placeOfText(page, name)).x - row.x;
      // Dragged left by 150, the row settles at its full -180, which is where the open cases
      // begin.
      if (from < 0) await phone.drag([330, y], [180, y]);
      await expect.poll(() => offset('Row 3')).toBeCloseTo(from, 0);
      await phone.drag([110, y], [110 + by, y]);
      await expect.poll(() => offset('Row 3')).toBeCloseTo(isOpen ? -180 : 0, 0);
      // Another row takes over, and the first shuts at once.
      await phone.drag([330, y + 56], [200, y + 56]);
      await expect.poll(() => offset('Row 4')).toBeCloseTo(-180, 0);
      // Not polled: by the time Row 4 is fully open, Row 3 must already be shut.
      expect(await offset('Row 3')).toBeCloseTo(0, 0);
    });
  }
});

test('a slow action closes its own row and no other', async ({ page, phone }) => {
  await open(page, phone, 'Swipe list');
  // Measured before anything is swiped, as the rest positions to compare with later.
  const [third, fifth] = [await placeOfText(page, 'Row 3'), await placeOfText(page, 'Row 5')];
  await phone.swipe(page.getByText('Row 3', { exact: true }));
  await page.getByRole('button', { name: 'Delete' }).click();
  const busy = page.locator('[aria-busy=true]');
  await expect(busy).toHaveCount(1);
  // Row 5 is opened while the action of Row 3 is still busy. When that action ends it must close
  // Row 3 and leave Row 5 at -180.
  await phone.swipe(page.getByText('Row 5', { exact: true }));
  await expect(busy).toHaveCount(0);
  await expect.poll(async () => (await placeOfText(page, 'Row 3')).x).toBeCloseTo(third.x, 0);
  expect((await placeOfText(page, 'Row 5')).x - fifth.x).toBeCloseTo(-180, 0);
});

test('of the rows of one scope one is open', async ({ page, phone }) => {
  await open(page, phone, 'Swipe rows');
  const row = (name: string) => page.getByText(`${name} of three, of which one is open`);
  const left = async (name: string) => (await placeOf(row(name))).x;
  // The rows' places at rest. A row counts as open when it lies more than 50 to the left of its
  // own.
  const [first, second] = [await left('First'), await left('Second')];
  await phone.swipe(row('First'));
  await expect.poll(() => left('First')).toBeLessThan(first - 50);
  await phone.swipe(row('Second'));
  await expect.poll(() => left('First')).toBeCloseTo(first, 0);
  expect(await left('Second')).toBeLessThan(second - 50);
  await page.getByText('Close the open one').click();
  await expect.poll(() => left('Second')).toBeCloseTo(second, 0);
});

test('a picture zooms about the tapped point, pages on, and a tap closes', async ({ page, phone }) => {
  await open(page, phone, 'Pictures');
  await page.getByText('Three pictures, a tap closes').click();
  const indicator = page.getByText('2 / 3');
  await expect(indicator).toBeVisible();
  const picture = page.locator('img[src*="big_p2"]');
  // Two taps on the same point switch between the fitted width of 360 and the double, 720. Waiting
  // for the width keeps the next gesture from starting in the middle of the zoom.
  const zoom = async (width: number) => {
    await page.touchscreen.tap(90, 300);
    await page.touchscreen.tap(90, 300);
    await expect.poll(async () => (await placeOf(picture)).width).toBeCloseTo(width, 0);
  };
  // A small pinch, too: else the page could take the fingers first.
  await phone.pinch([180, 300], 60, 100);
  await expect.poll(async () => (await placeOf(picture)).width).toBeGreaterThan(365);
  // The pinch has left the picture slightly enlarged, so the first double tap brings it back to
  // 360 and the second one zooms in.
  await zoom(360);
  await zoom(720);
  // The tapped point stays under the finger: 90 from the left edge becomes 180 at double size, so
  // the edge moves to 90 - 180 = -90.
  expect((await placeOf(picture)).x).toBeCloseTo(-90, 0);
  // Zoomed in, a drag moves the picture and not the pages.
  await phone.drag([300, 300], [60, 300]);
  await expect(indicator).toBeVisible();
  // Back at its fitted width, the picture lets a drag through to the pages, and the indicator goes
  // from 2 to 3.
  await zoom(360);
  await phone.drag([330, 300], [30, 300], { hold: false });
  await expect(page.getByText('3 / 3')).toBeVisible();
  await page.touchscreen.tap(200, 300);
  await expect(page.getByText('3 / 3')).toBeHidden();
});

test('the day follows the month and the year', async ({ page, phone }) => {
  await open(page, phone, 'Date and time');
  await page.getByText('Date range from 31 March 2028').click();
  const march = await placeOfText(page, '03');
  // Pulling the month column down by 42 goes from March to February. 2028 is a leap year, so the
  // start day falls from 31 to 29, and 30 is no longer offered.
  await phone.drag([march.x + 5, march.y + 10], [march.x + 5, march.y + 52]);
  await expect(page.getByText('30', { exact: true })).toHaveCount(0);
  await page.getByText('Confirm').click();
  await expect(told(page)).toHaveText('2028-02-29 – 2028-03-31');
});

test('the number pad calculates, keeps to its limits and loses nothing on a tap outside', async ({
  page,
  phone,
}) => {
  await open(page, phone, 'Number pads');
  const press = async (keys: string[]) => {
    for (const key of keys) await page.getByText(key, { exact: true }).last().click();
  };
  await page.getByText('Quantity: 12').click();
  // Multiplication goes first: 10 + 5 × 3 = 25. Worked from left to right it would be 45.
  await press(['1', '0', '+', '5', '×', '3', 'OK']);
  await expect(page.getByText('Quantity: 25')).toBeVisible();
  await page.getByText('Quantity: 25').click();
  // The first key replaces the old 25 instead of adding to it. The click outside the pad then
  // keeps the 7, just as OK would.
  await press(['7']);
  await page.mouse.click(5, 600);
  await expect(page.getByText('Quantity: 7')).toBeVisible();
  await page.getByText('Price: 19.9').click();
  // 600 is over the limit, so OK shows the message and the pad stays open for another try.
  await press(['6', '0', '0', 'OK']);
  await expect(page.getByText('At most 500')).toBeVisible();
  await press(['Clear', '1', '2', '.', '3', '4', '5', 'OK']);
  await expect(page.getByText(/^Price: 12\.3/)).toBeVisible();
});
