/*
 * Checks how the lines of an order are read from differently shaped input, and which price rights
 * follow from the user's settings. Input that can't be read as lines is expected to give an empty
 * list, not an error.
 */
import { buildBatchPricePermission } from './batchPermissions';
import { normalizeCartProducts } from './batchProducts';

const shirt = { product_no: 'A1' };

// An entry has to name a product, so `{ quantity: 1 }` is dropped. JavaScript lists integer keys
// first, which puts `1` ahead of `b`. A `value` that is no record, like 'red', leaves the entry
// itself as the line.
test.each([
  ['a list', [shirt, null, ['A1'], { quantity: 1 }], [shirt]],
  ['its text', JSON.stringify([shirt]), [shirt]],
  ['the text of a record', JSON.stringify({ a: shirt }), []],
  ['no JSON', '[', []],
  ['a record of lines', { b: shirt, 1: { color_id: 2 } }, [{ color_id: 2 }, shirt]],
  ['a record that holds more', { a: shirt, count: 1 }, []],
  [
    'wrapped lines',
    [
      { key: '', value: shirt },
      { value: 'red', product_no: 'B' },
    ],
    [shirt, { value: 'red', product_no: 'B' }],
  ],
])('reads lines from %s', (_, input, lines) => {
  expect(normalizeCartProducts(input)).toEqual(lines);
});

// The expected pair is price, then discount. The sale setting is on throughout, so a role with '2'
// is enough for discounts.
test.each([
  ['both rights', { role_price: '12', user_client_type: ['1'] }, {}, [true, true]],
  ['no customer type', { role_price: ['1', '2'], user_client_type: [] }, {}, [false, true]],
  ['neither', { role_price: '' }, {}, [false, false]],
  [
    'the order page says no',
    { role_price: '12', user_client_type: 'x' },
    { pricePermission: false },
    [false, true],
  ],
  ['the order page says yes', {}, { discountPermission: true }, [false, true]],
])('prices and discounts may be changed: %s', (_, login_user, given, rights) => {
  const { price, discount, length } = buildBatchPricePermission(
    { login_user, sale: { sale_client_count_money: '1' }, price_length: '3' },
    given,
  );
  expect([price, discount, length]).toEqual([...rights, 3]);
});
