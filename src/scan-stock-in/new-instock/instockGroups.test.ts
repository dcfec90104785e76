/*
 * Checks how the scanned lines of one product are grouped for display and how quantities, prices
 * and discounts become text. Products are made by sending a small scan payload through the order
 * builder and buildInstockGroups, so grouping works on lines as the draft holds them. The badge
 * and price cases pass plain objects instead.
 */
import { buildSaleOrderFromScanPayload } from '../scannedSaleOrder';
import { buildInstockGroups } from './instockDraft';
import { discountBadge, formatLineQuantityText, groupSkuLines, priceText } from './instockGroups';

const line = (color: string, size: string, price: string, fields: object = {}) => ({
  order_product_id: '1',
  order_color_name: color,
  order_size_name: size,
  quantity: '2',
  price,
  ...fields,
});

function productOf(...details: object[]) {
  const [product] = buildInstockGroups({
    saleOrder: buildSaleOrderFromScanPayload({ mapped_detail: details }),
  });
  if (!product) throw new Error('No product');
  return product;
}

/**
 * Each line has quantity 2. Nero S and L share the price 10, though M at 12 stands between them,
 * so by colour and price they form one group of 4 beside M with 2. Blu also costs 10, but its
 * discount keeps it apart even when colours are hidden.
 */
const twoPrices = productOf(
  line('Nero', 'S', '10'),
  line('Nero', 'M', '12'),
  line('Blu', 'S', '10', { discount: '0.5' }),
  line('Nero', 'L', '10'),
);

test.each([
  ['quantity', { color: true, size: true }, ['Nero 4', 'Nero 2', 'Blu 2']],
  ['quantity', { color: false, size: true }, [' 4', ' 2', ' 2']],
  ['box', { color: true, size: true }, ['Nero 4', 'Nero 2', 'Blu 2']],
  ['box', { color: true, size: false }, ['Nero 6', 'Blu 2']],
  ['box', { color: false, size: true }, [' 8']],
] as const)('lines counted by %s are shown together with %j', (storageFormat, permissions, groups) => {
  const shown = groupSkuLines(twoPrices, storageFormat, permissions);
  expect(shown.map(group => `${group.supplierColorName} ${group.totalQuantity}`)).toEqual(groups);
});

test.each([
  [{ discountShow: '20' }, '-20%'],
  [{ discountShow: '-5' }, '-5%'],
  [{ discountShow: '20%' }, '-20%'],
  [{ discountShow: '0%' }, ''],
  [{ discountShow: ' ' }, ''],
  [{}, ''],
  // The order has no text for it and repeats what remains to be paid.
  [{ discount: '0.85', discountShow: '0.85' }, '-15%'],
  [{ discount: '1', discountShow: '1' }, ''],
])('the discount of %j shows as "%s"', (discount, badge) => {
  expect(discountBadge(discount)).toBe(badge);
});

test.each([
  [{ quantity: '2.50', capability: '12' }, 'box', '2.5 × 12'],
  [{ quantity: '2', capability: '' }, 'box', '2'],
  [{ quantity: '2', capability: '12' }, 'quantity', '2'],
  [{ quantity: '' }, 'quantity', ''],
] as const)('a line with %j, counted by %s, shows "%s"', (fields, storageFormat, text) => {
  const [sku] = productOf(line('Nero', 'S', '10', fields)).skuLines;
  expect(sku && formatLineQuantityText(sku, storageFormat)).toBe(text);
});

// The price text is filled in each case, so the unitPrice of 0 is not what gets shown.
test.each([
  ['16.00', '€', '16 €'],
  ['16.50', '', '16.5'],
  ['on request', '€', ''],
])('a price of %s in %s shows as "%s"', (unitPriceText, symbol, text) => {
  expect(priceText({ unitPriceText, unitPrice: 0 }, symbol)).toBe(text);
});
