/*
 * Checks how a company's configuration decides which head fields are shown or required, which
 * currencies the freight may use and how lines are counted, and which missing fields are reported.
 * The configurations are small plain objects, combined with an order built from an empty payload.
 */
import { buildSaleOrderFromScanPayload } from '../scannedSaleOrder';
import { buildInstockDraft } from './instockDraft';
import { instockIssues } from './instockIssues';
import { currencyIds, headerFlags, resolveStorageFormat } from './newInstockSettings';

const saleOrder = buildSaleOrderFromScanPayload({});
/**
 * The empty currency matters: with a usable one, two ids in factory_currency would no longer show
 * the currency field, and only a factory_currency_count above 1 would.
 */
const supplier = { id: '7', comp_name: 'Ricci Knit', currency_id: '' };
/**
 * Merged into the settings of each case, so that the classes 1, 2 and 3 there mean garment, cloth
 * and accessory.
 */
const classes = { garment_factory_class_id: 1, cloth_factory_class_id: 2, accessory_factory_class_id: 3 };

test.each([
  [1, { is_show_warehouse: '1', multi_storage: '0' }, ['requireWarehouse', 'showLogistics']],
  [1, { is_show_warehouse: 'true' }, ['requireWarehouse', 'showLogistics']],
  [1, { is_show_warehouse: '2', multi_storage: '1' }, ['showLogistics']],
  [1, { instock: { instock_logistics_funds: 1 } }, ['showLogistics', 'requireLogistics']],
  [1, { factory_currency_count: '2' }, ['showCurrency', 'showLogistics']],
  // Nothing else tells which of the two it is.
  [1, { factory_currency: '1,2', factory_currency_count: '1' }, ['showCurrency', 'showLogistics']],
  [
    1,
    { instock_logistics_funds: '1', logistics_currency: '1,2', logistics_currency_count: '1' },
    ['showLogistics', 'requireLogistics', 'showCurrencySelect'],
  ],
  [2, { instock_logistics_funds: '1', is_show_warehouse: '0' }, ['requireWarehouse']],
  [3, { instock_logistics_funds: '1', is_show_warehouse: '1', multi_storage: '1' }, []],
])('the head of a stock-in of class %s with %j asks for %j', (factoryClassId, settings, wanted) => {
  const flags = headerFlags({ ...classes, ...settings }, factoryClassId, { supplier, saleOrder });
  // The names come in the order in which headerFlags writes its properties, so the expected arrays
  // have to follow it.
  expect(Object.entries(flags).flatMap(([name, isSet]) => (isSet ? name : []))).toEqual(wanted);
});

test.each([
  ['', ['2']],
  ['0', ['2']],
  ['1,3', ['1', '3']],
])('with %j named for the freight, it is paid in one of %j', (logistics_currency, ids) => {
  expect(currencyIds({ logistics_currency, currency: '2' }, 'logistics_currency')).toEqual(ids);
});

test('the user is told of everything that is missing, in the order of the page', () => {
  const draft = { ...buildInstockDraft({ supplier, saleOrder }), supplier: { ...supplier, comp_name: ' ' } };
  // Both are switched on by hand, so that all seven fields are required whatever the empty
  // configuration gives.
  const flags = { ...headerFlags({}, 1, draft), requireWarehouse: true, requireLogistics: true };
  expect(instockIssues({ ...draft, instockDate: '', freightAmount: '.' }, flags, key => key)).toEqual(
    [
      'supplier2',
      'Currency',
      'Date of storage',
      'warehouse',
      'Logistics company',
      'Freight',
      'Freight currency',
    ].map(label => `${label}：Can not be empty`),
  );
});

// An own setting of 0 counts as none, just like undefined, and leaves the choice to the order.
test.each([
  ['3', 'quantity', 'box'],
  ['1', 'box', 'quantity'],
  ['BOX', 'quantity', 'box'],
  [0, 'box', 'box'],
  [undefined, 'box', 'box'],
] as const)('with %s for the company and %s for the order, lines count by %s', (own, ofOrder, format) => {
  expect(resolveStorageFormat(own, ofOrder)).toBe(format);
});
