import type { Phone } from '#standin/phone/Phone';
import { screen } from '#standin/phone/screen';
import { expect, test } from './app';

// Else a minus at 0 takes goods back.
test.use({ company: { sale: { sale_with_return: '0' } } });

test('a sale is typed, paid by bank transfer and stored', async ({ phone }) => {
  phone.open('SalesOrder');
  // The company's usual customer comes first.
  await phone.settled();
  await phone.tap('Add product');
  await phone.tap('Company name');
  await phone.tap('Tessile Aurora S.r.l.');
  await phone.tap('Add product');
  await phone.tap('product-list-item-C26003');

  await phone.tap('product-selection-cart-edit-price');
  await phone.tap('Unit price');
  await phone.type('90.5');
  await phone.tap('Confirm');

  // The whole row is a "+1", also where nothing can be taken away.
  const pieces = () => phone.views().find(({ testID }) => testID === 'product-selection-cart-total')?.text;
  for (const row of [0, 1]) await tapInRow(phone, 'product-selection-cart-minus', row);
  // Had the rows taken the two taps on minus, the total would be 2; had the count gone below zero,
  // -2.
  expect(pieces()).toBe('0');
  await tapInRow(phone, 'product-selection-cart-plus', 1);
  expect(pieces()).toBe('1');
  await phone.tap('product-selection-close');

  await phone.tap('+Payment');
  await phone.tap('Bank transfer');
  await phone.type('50');
  await phone.tap('Account');
  await phone.tap('ICBC Milano');
  await phone.tap('Confirm');
  await phone.tap('Save');
  const lowest = phone.views().find(({ text }) => text === 'Invoice');
  // A missing button fails here too, because `undefined` can't be compared.
  expect(lowest && lowest.y + lowest.height).toBeLessThan(screen.height - screen.navigationBar);
  // Its list opens above it, and above the window in which it stands.
  const language = phone.views().find(({ text }) => text === 'English');
  await phone.tap('English');
  // With "English" at y 600, "Español" must lie above 580.
  expect(phone.views().find(({ text }) => text === 'Español')?.y).toBeLessThan((language?.y ?? 0) - 20);
  await phone.tap('Deutsch');
  await phone.tap('Details');

  // Form fields arrive as texts, hence '90.5' and not a number. Without a request the body is
  // empty and the match fails; fields not listed here are free to differ.
  const request = phone.requests.find(({ url }) => url.includes('/SaleOrder/insert'));
  expect(Object.fromEntries(new URLSearchParams(request?.body))).toMatchObject({
    basic_id: '1',
    'detail[1][product_id]': '3',
    'detail[1][price]': '90.5',
    'detail[1][quantity]': '1',
    'pay[1][paid_type]': '3',
    'pay[1][money]': '50',
    'pay[1][bank_id]': '2',
  });
});

test('the number pad opens, though the page before was left with its keyboard open', async ({ phone }) => {
  phone.open('SalesOrder');
  await phone.settled();
  await phone.tap('Add product');
  await phone.tap('Company name');

  // The next page is opened with no step back or confirmation in between, so nothing here closes
  // the keyboard first.
  phone.open('SalesOrder', { params: { mode: 'edit', id: '1' } });
  await phone.tap('N26010');
  await phone.tap('product-selection-cart-color-quantity-Black');
  await phone.tap('number-pad-key-7');
});

/** Of several with one name, that in this row from the top. */
async function tapInRow(phone: Phone, name: string, row: number): Promise<void> {
  const found = phone.views().filter(({ label }) => label === name);
  // A pinned heading covers its like.
  const places = new Map(found.sort((one, other) => one.y - other.y).map(view => [view.y, view]));
  // Views at one height share an entry, and the later one replaces the earlier: heights 100, 100
  // and 148 make two rows, and row 1 is the one at 148.
  const view = [...places.values()][row];
  // There may be fewer rows than asked for, or a view without any width.
  if (!view || view.width < 1) throw new Error(`"${name}" can't be touched`);
  await phone.tapAt(view.x + view.width / 2, view.y + view.height / 2);
}
