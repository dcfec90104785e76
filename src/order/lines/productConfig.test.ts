/*
 * These tests pin down how settings become rules for counting products, switches, numeric limits
 * and stock-in permissions. Pure resolvers get a small stand-alone reader, while functions called
 * without one take their values from the shared test configuration. That configuration is set
 * again before each test, so a test that needs other values sets them itself first. Many
 * expectations name only the fields that matter for the case.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import {
  allowOversellEnabled,
  configEnabledByNonZero,
  discountPercentValue,
  firstNonZeroNumberValue,
  firstNumberValue,
  multiClientEnabled,
  multiWarehouseEnabled,
  normalizeQuantity,
  productEditEnabled,
  productListPriceSqlField,
} from './orderValueHelpers';
import {
  resolveOrderPriceDecimalPlaces,
  resolveOrderProductConfig,
  resolveSaleProductConfig,
  saleProductQuantityMultiplier,
  saleProductSupportsCartonSplitting,
} from './productConfig';
import {
  stockInDeliveryFeeDetailEnabled,
  stockInExchangeRateEnabled,
  stockInProductEditPolicy,
} from './stockInOrderSwitches';

/**
 * The whole path is one key and its dots are not walked, so 'config.sale' and 'config.sale.color'
 * are separate entries that a case can set independently.
 */
const reader = (settings: Record<string, unknown>) => (path: string) => settings[path];

// The configuration is shared state, and some tests below replace it; without this reset their
// values would reach the next test.
beforeEach(() => setTestConfig());

test.each([
  [
    { 'config.sale.color': '1', 'config.sale.size': '1' },
    { configType: 'QUANTITY_COLOR_SIZE', storageFormat: 1 },
  ],
  [{ 'config.sale': { storage_format: '' }, 'config.storage_format': 2 }, { storageFormat: 1 }],
  [
    { 'config.sale': {}, 'config.storage_format': 2 },
    { storageFormat: 2, configType: 'CARTON', capabilityEnabled: true },
  ],
  [{ 'config.sale': { storage_format: 2, color: ' 1 ', size: 'yes' } }, { configType: 'CARTON_COLOR' }],
  [{ 'config.sale': { storage_format: 0 } }, { configType: 'OTHER' }],
  [
    { quantity_length: '3.9' },
    { quantityDecimalPlaces: 3, capabilityDecimalPlaces: 0, cartonSplitDecimalPlaces: 3 },
  ],
  [{ quantity_length: '12', quantity_format: 1 }, { quantityDecimalPlaces: 0 }],
  [
    { quantity_length: 3, capability_format: 2 },
    { capabilityDecimalPlaces: 3, requiresWholeSkuQuantity: true },
  ],
  [{ capability_format: 2, quantity_format: 1 }, { requiresWholeSkuQuantity: false }],
  [{}, { configType: 'QUANTITY', quantityDecimalPlaces: 2, requiresWholeSkuQuantity: true }],
])('sales with %j count products as %j', (settings, expected) => {
  // Only the listed fields are compared. In the second case the section's own empty storage_format
  // wins over the general 2 and then falls back to 1; in the third the section lacks the key, so
  // the 2 applies.
  expect(resolveSaleProductConfig(reader(settings))).toMatchObject(expected);
});

test('each kind of document has its own settings', () => {
  // Colour is set only for sales and size only for stock-in, so a mix-up of the two sections would
  // show in either result.
  const read = reader({ 'config.sale': { color: 1 }, 'config.instock': { storage_format: 2, size: 1 } });
  expect(resolveOrderProductConfig('return-order', read).configType).toBe('QUANTITY_COLOR');
  const stockIn = resolveOrderProductConfig('stock-in-order', read);
  expect(stockIn.configType).toBe('CARTON_SIZE');
  expect(saleProductSupportsCartonSplitting(stockIn)).toBe(true);
  // Only 'config.price_length' is read, so the bare key is ignored and the default of 2 places
  // comes out instead of 4.
  expect(resolveOrderPriceDecimalPlaces(reader({ price_length: 4 }))).toBe(2);
  // A fraction such as '0.5' is kept because it is positive; zero, negatives and unreadable values
  // become 1, which leaves a multiplied quantity unchanged.
  expect([12, '12', 0, -3, '', null, 'x', '0.5'].map(saleProductQuantityMultiplier)).toEqual([
    12, 12, 1, 1, 1, 1, 1, 0.5,
  ]);
});

test('switches are read in the two ways that the settings are written in', () => {
  expect(allowOversellEnabled(reader({ 'config.allow_oversell': '0', negative_storage: '1' }))).toBe(false);
  expect(allowOversellEnabled(reader({ negative_storage: 'TRUE' }))).toBe(true);
  // This switch is on only for one, so 2 leaves it off, whereas the non-zero reading below takes 2
  // as on.
  expect(multiWarehouseEnabled(reader({ multi_storage: 2 }))).toBe(false);
  expect([true, 2, '2', ' 1 ', 'True', 'yes', '', '0', null].map(configEnabledByNonZero)).toEqual([
    true,
    true,
    true,
    true,
    true,
    false,
    false,
    false,
    false,
  ]);
});

test('before the configuration is there, several price lists and product editing count as on', () => {
  expect([multiClientEnabled(), productListPriceSqlField(), productEditEnabled()]).toEqual([
    true,
    'retail_price',
    true,
  ]);
  // Editing is still allowed here although 'product' grants only viewing: the padded, capitalised
  // ' Edit ' under 'Product' is enough.
  setTestConfig({ config: { multi_client: '0' }, purview: { product: ['view'], Product: [' Edit '] } });
  expect([multiClientEnabled(), productListPriceSqlField(), productEditEnabled()]).toEqual([
    false,
    'sale_price',
    true,
  ]);
  const mayOnlyView = (path: string) => (path === 'purview.Product' ? ['view'] : undefined);
  expect(productEditEnabled(mayOnlyView, false)).toBe(false);
});

test('numbers of servers and databases', () => {
  expect(firstNumberValue('', 'x', '7', 9)).toBe(7);
  expect([firstNonZeroNumberValue(0, '0', '3'), firstNonZeroNumberValue('0', null)]).toEqual([3, 0]);
  // A percentage outside 0 to 100 is dropped to 0 and not clamped to the nearer end, so 100.01
  // gives 0 while 100 stays.
  expect(['12.5', 0, -3, 100.01, 'abc', 100].map(discountPercentValue)).toEqual([12.5, 0, 0, 0, 0, 100]);
  expect(normalizeQuantity(-2.5)).toBe(0);
  // Halves round away from zero; Math.round alone would turn -2.5 into -2.
  expect(normalizeQuantity(-2.5, { allowNegative: true })).toBe(-3);
  expect(normalizeQuantity(2.349, { decimalPlaces: 2 })).toBe(2.35);
});

test('what a stock-in order shows and lets change', () => {
  setTestConfig({ config: { instock: { instock_logistics_funds: '1', instock_price_show: '1' } } });
  expect(stockInDeliveryFeeDetailEnabled()).toBe(true);
  // The two currencies have to differ: 3 against 1 turns the rate on, and 3 against 3 turns it off
  // although the setting is still '1'.
  const rate = { 'config.edit_instock_rate': '1', factory_currency: '3', currency: '1' };
  expect(stockInExchangeRateEnabled(reader(rate))).toBe(true);
  expect(stockInExchangeRateEnabled(reader({ ...rate, currency: '3' }))).toBe(false);
  // With the same type '2', the relation id decides: '0' means no relation, and '15' makes it
  // production, where products cannot be added.
  const policy = (instockType: string, relationId: string) =>
    stockInProductEditPolicy({ document: { modules: { stockIn: { instockType, relationId } } } });
  expect(policy('2', '0')).toMatchObject({ isProduction: false, allowProductDelete: true });
  expect(policy('2', '15')).toMatchObject({ isProduction: true, allowProductAddition: false });
});
