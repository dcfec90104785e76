/*
 * Exercises the product list, the picker for colours and sizes, and the separate colour list, from
 * the search field to the database rows behind them. openProducts and openPicker bring a product
 * order to the needed state, while the other tests start from the UiKit page. Failures are
 * arranged with server.behave just before the press that meets them, and the press is then
 * repeated to show that the form has kept its content. What was stored is read with SQL after the
 * page has shown the result, since those queries are mostly made once.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, type Phone, placeOf, test } from './app';

/**
 * Accepts a locator as well as a page, so that a search can be confined to one part, such as the
 * colours of the picker.
 */
const label = (page: Page | Locator, name: string) => page.getByLabel(name, { exact: true });
const product = (page: Page, no: string) => label(page, `product-list-item-${no}`);
const searchField = (page: Page) => page.getByPlaceholder('Product number or name');
/**
 * The first card in the document, whichever product that is; it serves to see what a search or a
 * sort has put at the top.
 */
const firstCard = (page: Page) => page.locator('[aria-label^="product-list-item-"]').first();
const kind = (page: Page, name: 'color' | 'size') => label(page, `color-size-kind-${name}`);

/** Only who may sell what isn't there gives a product new colours. */
const company = { allow_oversell: '1' };

/**
 * Returns once a card is visible. Searching or sorting before that would act on a list that hasn't
 * loaded.
 */
async function openProducts(page: Page, phone: Phone) {
  await phone.start({ route: 'PreOrder', company });
  await label(page, 'Add product').tap();
  await expect(firstCard(page)).toBeVisible();
}

/** The colours and sizes of a product that is in the order. */
async function openPicker(page: Page, phone: Phone, productNo: string) {
  // The product has to be tapped first: the button for colours and sizes belongs to its entry in
  // the selection. Waiting for Black shows that the colours are there.
  await openProducts(page, phone);
  await product(page, productNo).tap();
  await label(page, 'product-selection-cart-color-size-action').first().tap();
  await expect(label(kind(page, 'color'), 'Black')).toBeVisible();
}

test('a product is found by its number and by its name, and its whole number opens it', async ({
  page,
  phone,
}) => {
  await openProducts(page, phone);
  await phone.type(searchField(page), 'cardigan');
  await expect(firstCard(page)).toHaveAttribute('aria-label', 'product-list-item-C26003');
  // The new text has to replace 'cardigan', not to follow it. The card from the first search must
  // be gone before the first card is looked at, or an old result could be judged.
  await phone.type(searchField(page), 'T26');
  await expect(product(page, 'C26003')).toHaveCount(0);
  await expect(firstCard(page)).toHaveAttribute('aria-label', /item-T26/);
  await label(page, 'product-list-search-clear').tap();
  await expect(product(page, 'C26003')).toBeVisible();

  // Lower case is enough, and no card is tapped: the complete number alone opens the selection.
  await phone.type(searchField(page), 'c26024');
  await expect(label(page, 'product-selection-cart-product-name')).toContainText('C26024');
});

test('the last search that found something is offered again', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Product list', { exact: true }).tap();
  // One search with a result and one without, in this order, so that the later, fruitless one
  // would displace the first if it were remembered.
  for (const [keyword, found] of [
    ['C2600', true],
    ['nothing like it', false],
  ] as const) {
    await phone.type(searchField(page), keyword);
    // C26014 contains neither keyword, so its absence shows that the list has been filtered.
    // C26003 contains 'C2600' and remains in the first round, but not in the second.
    await expect(product(page, 'C26014')).toHaveCount(0);
    await page.getByTestId('product-search-keyboard-done').tap();
    await expect(product(page, 'C26003')).toHaveCount(found ? 1 : 0);
  }
  await label(page, 'product-list-search-clear').tap();
  await searchField(page).tap();
  await expect(label(page, 'product-search-history-nothing like it')).toHaveCount(0);
  // A tap on the remembered keyword both fills the field and runs the search, hence the checks of
  // the value and of the list.
  await label(page, 'product-search-history-C2600').tap();
  await expect(searchField(page)).toHaveValue('C2600');
  await expect(product(page, 'C26014')).toHaveCount(0);
  await expect(product(page, 'C26003')).toBeVisible();
});

test('products are sorted by stock, most first, and the other way at the next press', async ({
  page,
  phone,
}) => {
  await openProducts(page, phone);
  // Takes the digits at the start of the card's text: '1250 pcs' would give 1250. Without leading
  // digits the result is NaN, which fails both comparisons, so the poll goes on reading.
  const stock = async () => Number(/^\d+/.exec((await firstCard(page).innerText()).trim())?.[0]);
  await label(page, 'product-sort-inventory').tap();
  await expect.poll(stock).toBeGreaterThan(1000);
  // The same button reverses the order. The two limits lie far apart, so a list that has not been
  // rearranged yet can't satisfy the second poll.
  await label(page, 'product-sort-inventory').tap();
  await expect.poll(stock).toBeLessThan(100);
  await label(page, 'product-sort-productNo').tap();
  await expect(product(page, 'C26003')).toBeVisible();
});

test('a new colour is made and bound to the product, whatever the server does first', async ({
  page,
  phone,
  server,
}) => {
  await openPicker(page, phone, 'C26003');
  const colors = kind(page, 'color');
  await phone.type(colors.getByPlaceholder('Colour'), 'Petrol');
  await label(colors, 'color-size-add-color').tap();
  // The last match is taken because the word may occur more than once on the page. The locator is
  // resolved at each press, so it serves for the repeated attempts too.
  const save = page.getByText('Save', { exact: true }).last();

  server.behave('/Color/insert', { status: 0, info: 'No more colours this year.', times: 1 });
  await save.tap();
  await expect(page.getByText('No more colours this year.').last()).toBeVisible();
  // The connection breaks before the server handles the request, so no colour comes of this
  // attempt. The count of one Petrol at the end relies on that.
  server.behave('/Color/insert', { disconnect: 'before', times: 1 });
  await save.tap();
  // The earlier message disappears with the new attempt; after that the third press is the one
  // that succeeds.
  await expect(page.getByText('No more colours this year.')).toHaveCount(0);
  await save.tap();
  await expect(label(colors, 'Petrol')).toHaveAttribute('aria-checked', 'true');

  // The colour exists by now, but binding it to the product is a request of its own and can fail
  // separately. The picker must stay open with Petrol ticked, so that a second confirmation is
  // enough.
  server.behave('/Product/update', { status: 0, info: 'Someone else changed it.', times: 1 });
  await label(page, 'color-size-picker-confirm').tap();
  await expect(page.getByText('Someone else changed it.').last()).toBeVisible();
  await label(page, 'color-size-picker-confirm').tap();
  await expect(label(page, 'product-selection-cart-color-group-Petrol').first()).toBeVisible();
  // A function, because the count is needed twice: 1 after binding and 0 after the colour has been
  // taken away. The product with id 3 is C26003.
  const bound = () =>
    server.rows(
      "SELECT color_name FROM color JOIN product_color ON color_id = color.id WHERE product_id = 3 AND color_name = 'Petrol'",
    ).length;
  expect(bound()).toBe(1);
  // Of three attempts to save, two failed; a single row shows that the repetitions left no
  // duplicates.
  expect(server.rows("SELECT id FROM color WHERE color_name = 'Petrol'")).toHaveLength(1);

  // Nothing of it is in stock: it can be taken away again.
  await label(page, 'product-selection-cart-color-size-action').first().tap();
  // The group of selected colours brings Petrol up without a search; tapping it there removes the
  // tick.
  await label(colors, 'color-size-group-selected').tap();
  await label(colors, 'Petrol').tap();
  await label(page, 'color-size-picker-confirm').tap();
  await expect(label(page, 'product-selection-cart-color-group-Petrol')).toHaveCount(0);
  expect(bound()).toBe(0);
});

test('ticked colours move into a group, and a refusal leaves them ticked', async ({
  page,
  phone,
  server,
}) => {
  await openPicker(page, phone, 'C26007');
  const colors = kind(page, 'color');
  // The same label serves two purposes below: after the grouping button it names the target,
  // otherwise it opens the group.
  const group = (name: string) => label(colors, `color-size-group-${name}`);
  await label(colors, 'Beige').tap();
  server.behave('/Color/update', { status: 0, info: 'Groups are being counted.', times: 1 });
  await label(colors, 'color-size-grouping-color').tap();
  await group('Pastel').tap();
  await expect(page.getByText('Groups are being counted.').last()).toBeVisible();
  // The tick has to survive the refusal, since the second attempt moves what is ticked without
  // choosing it again.
  await expect(label(colors, 'Beige')).toHaveAttribute('aria-checked', 'true');
  await label(colors, 'color-size-grouping-color').tap();
  await group('Pastel').tap();
  await expect(label(colors, 'Beige')).toHaveAttribute('aria-checked', 'false');
  // Without the grouping button before it, this tap opens Pastel, where Beige must now be found.
  await group('Pastel').tap();
  await expect(label(colors, 'Beige')).toBeVisible();
  expect(server.rows("SELECT group_name FROM color WHERE color_name = 'Beige'")).toEqual([
    { group_name: 'Pastel' },
  ]);
});

test('a size is held, dragged to another place and stays there', async ({ page, phone, server }) => {
  await openPicker(page, phone, 'C26003');
  await label(page, 'color-size-tab-size').tap();
  const sizes = kind(page, 'size');
  await label(sizes, 'color-size-group-Numbers').tap();
  const rows = sizes.locator('[aria-label^="color-size-sort-"]');
  // Reads the first four sizes as they appear from top to bottom. Rows are sorted by their
  // position on the screen, because their order in the document need not follow a drag. Two
  // characters of the text are enough for names such as '36'.
  const names = async () => {
    // Position and text are read in one call inside the page, so they belong to the same moment
    // even while rows are moving.
    const places = await rows.evaluateAll(all =>
      all.map(row => [row.getBoundingClientRect().top, row.textContent] as const),
    );
    return places
      .sort(([a], [b]) => a - b)
      .slice(0, 4)
      .map(([, name]) => name?.slice(0, 2));
  };
  await expect.poll(names).toEqual(['36', '38', '40', '42']);
  // Both places are measured before the pointer goes down, because the rows shift during the drag.
  const [from, to] = [
    await placeOf(rows.filter({ hasText: '42' })),
    await placeOf(rows.filter({ hasText: '38' })),
  ];
  await page.mouse.move(from.x + 80, from.y + 20);
  await page.mouse.down();
  // The pointer rests for half a second so that the press counts as holding; moving at once would
  // not pick the row up.
  await page.waitForTimeout(500);
  // Eight intermediate moves give the list a path to follow instead of one jump. Dropped on the
  // place of 38, size 42 pushes 38 and 40 down by one.
  await page.mouse.move(to.x + 80, to.y + 20, { steps: 8 });
  await page.mouse.up();
  await expect.poll(names).toEqual(['36', '42', '38', '40']);
  // Polled, because the new order may reach the server later than it shows on the page.
  await expect
    .poll(() =>
      server
        .rows("SELECT size_name FROM size WHERE group_name = 'Numbers' ORDER BY sort LIMIT 4")
        .map(({ size_name }) => size_name),
    )
    .toEqual(['36', '42', '38', '40']);
});

test('the letters lead through the colours', async ({ page, phone }) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Colour list', { exact: true }).tap();
  await expect(label(page, 'Black')).toBeInViewport();
  const letter = await placeOf(label(page, 'color-size-index-S'));
  // Taps 10 pixels inside the right edge at half the height: for a letter at x 300 with a width of
  // 40 that is x 330.
  await page.touchscreen.tap(letter.x + letter.width - 10, letter.y + letter.height / 2);
  await expect(label(page, 'Sky')).toBeInViewport();
  await expect(label(page, 'Black')).not.toBeInViewport();
});

test('a deleted colour of the same name comes back in place of a new one', async ({
  page,
  phone,
  server,
}) => {
  await phone.start({ route: 'UiKit' });
  await page.getByText('Colour list', { exact: true }).tap();
  // Differs from the stored 'Old rose' in case alone, so the comparison of names must ignore case.
  await phone.type(page.getByPlaceholder('Colour'), 'OLD ROSE');
  await label(page, 'color-size-add-color').tap();
  const save = page.getByText('Save', { exact: true }).last();
  await save.tap();
  // Cancelling leaves the form open with its text, which lets the next press ask the same question
  // again.
  await page.getByRole('button', { name: 'Cancel' }).tap();
  await save.tap();
  await page.getByRole('button', { name: 'Confirm' }).tap();
  await expect(label(page, 'Old rose')).toHaveAttribute('aria-checked', 'true');
  // Comparing in upper case finds both spellings. Exactly one row means that the old colour was
  // used and no second one inserted.
  expect(server.rows("SELECT to_hide FROM color WHERE UPPER(color_name) = 'OLD ROSE'")).toEqual([
    { to_hide: 1 },
  ]);
});

test('a colour and its group are made, renamed and dissolved, and a refusal loses nothing typed', async ({
  page,
  phone,
  server,
}) => {
  const group = (name: string) => label(page, `color-size-group-${name}`);
  // Queries anew at each call, as the group changes three times in this test.
  const groupOfMarsala = () => server.rows("SELECT group_name FROM color WHERE color_name = 'Marsala'");
  await phone.start({ route: 'UiKit' });
  await page.getByText('Colour list', { exact: true }).tap();
  await phone.type(page.getByPlaceholder('Colour'), 'Marsala');
  await label(page, 'color-size-add-color').tap();
  await phone.type(label(page, 'Group'), 'Autumn');
  const save = page.getByText('Save', { exact: true }).last();
  server.behave('/Color/insert', { status: 0, info: 'No more colours this year.', times: 1 });
  await save.tap();
  await expect(page.getByText('No more colours this year.').last()).toBeVisible();
  // The refusal must leave the form as it was; the next press sends the same colour and group
  // again.
  await expect(label(page, 'Group')).toHaveValue('Autumn');
  await save.tap();
  await expect(label(page, 'Marsala')).toHaveAttribute('aria-checked', 'true');
  expect(groupOfMarsala()).toEqual([{ group_name: 'Autumn' }]);
  // The button goes away with its form, so the count of zero tells that the form has closed.
  await expect(save).toHaveCount(0);

  await label(page, 'color-size-group-manage').tap();
  await phone.type(label(page, 'Autumn'), 'Harvest');
  const confirm = page.getByText('Confirm', { exact: true }).last();
  server.behave('/Color/update', { status: 0, info: 'Groups are being counted.', times: 1 });
  await confirm.tap();
  await expect(page.getByText('Groups are being counted.').last()).toBeVisible();
  // The field keeps the old name as its label while its value is the new one. That is how the
  // typed text is recognised after the refusal.
  await expect(label(page, 'Autumn')).toHaveValue('Harvest');
  await confirm.tap();
  await expect(group('Harvest')).toBeVisible();
  await expect(group('Autumn')).toHaveCount(0);
  expect(groupOfMarsala()).toEqual([{ group_name: 'Harvest' }]);
  await expect(confirm).toHaveCount(0);

  await label(page, 'color-size-group-manage').tap();
  await label(page, 'Delete Harvest').tap();
  await page.getByRole('button', { name: 'Confirm' }).last().tap();
  await expect(group('Harvest')).toHaveCount(0);
  // Deleting a group dissolves it without deleting its colours: the row of Marsala is still found.
  expect(groupOfMarsala()).toEqual([{ group_name: '' }]);
});
