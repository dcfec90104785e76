/*
 * Checks how one typed price spreads to an item's other prices by the rules between client types.
 * The helper typed first settles whether the purchase price takes part, then applies the rules and
 * gives the values in the order of the fields. Sale prices start as "old", so that one left alone
 * differs from one that was emptied or worked out.
 */
import type { AssociationPriceField } from '#/import-association/AssociationRow';
import {
  applyClientTypePriceRule,
  type ClientTypePriceRule,
  resolvePurchaseClientTypeForCascade,
} from './clientTypePriceCascade';

const purchase: AssociationPriceField = {
  key: 'p',
  label: '',
  value: '1',
  kind: 'purchase',
  currencyId: '1',
};
/**
 * The key joins type and currency: sale('3') has the key "3_1".
 */
const sale = (clientType: string, currencyId = '1'): AssociationPriceField => ({
  key: `${clientType}_${currencyId}`,
  label: '',
  value: 'old',
  kind: 'sale',
  clientType,
  currencyId,
});
const rule = (id: string, basicClientType: string, operationalSymbol = '', computedValue = '') => ({
  id,
  basicClientType,
  operationalSymbol,
  computedValue,
});

function typed(
  changedKey: string,
  value: string,
  priceFields: AssociationPriceField[],
  rules: ClientTypePriceRule[],
  priceLength?: number,
): string[] {
  const purchaseClientType = resolvePurchaseClientTypeForCascade(priceFields);
  return applyClientTypePriceRule({
    priceFields,
    changedKey,
    value,
    rules,
    purchaseClientType,
    priceLength,
  }).map(field => field.value);
}

/**
 * Type 2 is 150 % of the purchase price, type 3 is 5 more than type 2, type 4 is 1.5 less than
 * type 3.
 */
const chain = [rule('2', '-1', 'x', '150'), rule('3', '2', '+', '5'), rule('4', '3', '-', '1.5')];
const all = [purchase, sale('2'), sale('3'), sale('4')];

// A purchase price of 10 gives 10 × 150 / 100 = 15, then 15 + 5 = 20, then 20 − 1.5 = 18.5. A 7
// typed for type 3 reaches only type 4: 5.5, written as 6 without decimals.
test.each([
  ['all that follow, in steps', 'p', '10', 2, ['10', '15.00', '20.00', '18.50']],
  ['from a comma too', 'p', '10,1', 2, ['10,1', '15.15', '20.15', '18.65']],
  ['unrounded without decimals of their own', 'p', '1.11', undefined, ['1.11', '1.665', '6.665', '5.165']],
  ['only what follows the typed price', '3_1', '7', 0, ['1', 'old', '7', '6']],
  ['nothing from a 0', 'p', '0', 2, ['', '', '', '']],
  ['nothing from what is no number', 'p', '.', 2, ['', '', '', '']],
  ['nothing for a price that is not there', 'x', '7', 2, ['1', 'old', 'old', 'old']],
])('a typed price changes %s', (_what, key, value, decimals, expected) => {
  expect(typed(key, value, all, chain, decimals)).toEqual(expected);
});

test('prices follow from what was worked out, not from what was rounded', () => {
  // 1 + 0.4 = 1.4 is written as 1, but type 3 goes on from 1.4 to 1.6 and is written as 2; from
  // the rounded 1 it would be 1.2, written as 1.
  const rules = [rule('2', '-1', '+', '0.4'), rule('3', '2', '+', '0.2')];
  expect(typed('p', '1', [purchase, sale('2'), sale('3')], rules, 0)).toEqual(['1', '1', '2']);
  // Type 2 has no price here, but hands on what would be its own.
  expect(typed('p', '1', [purchase, sale('3')], rules, 1)).toEqual(['1', '1.6']);
  // Type 2 comes to 0 and is written as 0.00, yet nothing follows from a 0, so type 3 is emptied.
  const loss = [rule('2', '-1', '-', '1'), rule('3', '2', '+', '1')];
  expect(typed('p', '1', [purchase, sale('2'), sale('3')], loss, 2)).toEqual(['1', '0.00', '']);
});

test('types that follow one another end where they began', () => {
  // Type 3 takes over the 4. Its way back to type 2 would make that 5, but a type that has its
  // price already is passed over.
  expect(typed('2_1', '4', [sale('2'), sale('3')], [rule('2', '3', '+', '1'), rule('3', '2')], 0)).toEqual([
    '4',
    '4',
  ]);
});

test('a price in one currency leaves those in others alone', () => {
  const rules = [rule('3', '2', '+', '1')];
  const fields = [sale('2', 'eur'), sale('2', 'usd'), sale('3', 'eur'), sale('3', 'usd')];
  expect(typed('2_eur', '5', fields, rules, 0)).toEqual(['5', 'old', '6', 'old']);
  // Type 3 has no price in eur here, so the last of its fields takes the 6 and gbp stays.
  expect(typed('2_eur', '5', [sale('2', 'eur'), sale('3', 'gbp'), sale('3', 'usd')], rules, 0)).toEqual([
    '5',
    'old',
    '6',
  ]);
});

test('where nothing follows, the price is written as it was typed', () => {
  // Without rules even a 0 stays as typed, whereas with them it would be emptied.
  expect(typed('p', '0', all, [])).toEqual(['0', 'old', 'old', 'old']);
  // Two purchase prices: neither is the one that the rules start from, so only the typed one
  // changes.
  const twice = [purchase, { ...purchase, key: 'q' }, sale('2')];
  expect(typed('q', '5', twice, chain)).toEqual(['1', '5', 'old']);
});
