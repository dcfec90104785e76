/*
 * Tests the rules that decide what of an imported product is still to be associated, how a chosen
 * colour or size spreads to other rows, and which prices a user sees. `rowOf` builds rows from
 * short "colour/size" texts, and `mapped` turns their mappings back into short texts, so that
 * expectations can be read at a glance. The spreading tests run in the order of use: first the
 * chosen row's own product, then the others.
 */
import { getInstockModeConfig } from '#/instock-lookups/instockModes';
import type { AssociationRow, SkuMapping } from './AssociationRow';
import {
  defaultPurchaseFromUpstream,
  resolveAssociationPricePermissions,
  resolveNativeProductCreation,
  shouldShowAssociationPriceField,
  visibleAssociationProductKeys,
} from './associationRules';
import {
  applyColorMappingToOthers,
  applyColorMappingToSameProductColor,
  applySizeMappingToOthers,
  applySizeMappingToSameProductSize,
} from './mappingPropagation';
import { getUniqueColorSkus, getUniqueSizeSkus, skuMappingKey } from './skuMapping';

const noMapping: SkuMapping = { localColorId: '', localColorName: '', localSizeId: '', localSizeName: '' };
const red = { localColorId: '1', localColorName: 'Red' };
const small = { localSizeId: '2', localSizeName: 'S' };

/** SKUs are written as "colour/size". */
function rowOf(
  key: string,
  skus: string[],
  {
    mappings = {},
    ...given
  }: {
    supplierProductNo?: string;
    localProductNo?: string;
    isRelated?: boolean;
    label?: string;
    prices?: string[];
    mappings?: Record<string, Partial<SkuMapping>>;
  } = {},
): AssociationRow {
  // `supplierProductNo` falls back to the key, so rows are separate products unless a test gives
  // them the same number, as a1 and a2 get "A". Prices match the SKUs by position; a missing one
  // is empty.
  return {
    upstream: {
      key,
      lineIndex: 1,
      supplierProductNo: given.supplierProductNo ?? key,
      factory_pic: null,
      imageUrl: null,
      skus: skus.map((sku, at) => ({ ...namesOf(sku), saleUnitPrice: given.prices?.[at] ?? '' })),
      saleUnitPriceLabel: given.label ?? '',
    },
    local: {
      localProductId: '',
      localProductNo: given.localProductNo ?? '',
      product_pic: null,
      imageUrl: null,
      priceFields: [],
      skuMappings: Object.fromEntries(
        Object.entries(mappings).map(([sku, mapping]) => [keyOf(sku), { ...noMapping, ...mapping }]),
      ),
    },
    isRelated: given.isRelated ?? false,
  };
}

function namesOf(sku: string) {
  // "rosso/" has an empty size and "/S" an empty colour.
  const [colorName = '', sizeName = ''] = sku.split('/');
  return { colorName, sizeName };
}

function keyOf(sku: string): string {
  const { colorName, sizeName } = namesOf(sku);
  return skuMappingKey(colorName, sizeName);
}

/** Each row's mappings, such as "rosso/S 1 2!": the local colour and size, "!" where it was chosen for the product. */
function mapped(rows: readonly AssociationRow[]): string[][] {
  return rows.map(({ upstream, local }) =>
    upstream.skus.map(({ colorName, sizeName }) => {
      const mapping = local.skuMappings[skuMappingKey(colorName, sizeName)];
      // "-" means that the SKU has no mapping at all, while an empty id shows as nothing: "1! " is
      // a chosen colour 1 with the size still open.
      const color = `${mapping?.localColorId ?? '-'}${mapping?.colorTouched ? '!' : ''}`;
      return `${color} ${mapping?.localSizeId ?? '-'}${mapping?.sizeTouched ? '!' : ''}`;
    }),
  );
}

test('a chosen colour reaches all lines of its product, and of the others those where nobody chose', () => {
  const rows = [
    rowOf('a1', ['rosso/S', 'rosso/M', 'blu/S'], { supplierProductNo: 'A' }),
    rowOf('a2', ['rosso/S'], { supplierProductNo: 'A' }),
    rowOf('b', ['rosso/S', 'Rosso/S'], {
      mappings: { 'rosso/S': { localColorId: '9', colorTouched: true } },
    }),
    rowOf('c', ['rosso/S'], { mappings: { 'rosso/S': { localColorId: '9' } } }),
  ];
  // a2 takes the colour along with a1 because both carry the number "A"; b and c are other
  // products and keep their 9.
  const own = applyColorMappingToSameProductColor(rows, 'a1', 'rosso', { id: '1', name: 'Red' });
  expect(mapped(own)).toEqual([['1! ', '1! ', '- -'], ['1! '], ['9! ', '- -'], ['9 ']]);
  // Only c changes from 9 to 1. In b the colour was chosen for the product itself, and "Rosso" is
  // another colour than "rosso".
  const all = applyColorMappingToOthers(own, 'a1', 'rosso', { id: '1', name: 'Red' });
  expect(mapped(all)).toEqual([['1! ', '1! ', '- -'], ['1! '], ['9! ', '- -'], ['1 ']]);
  // What stays is drawn no second time.
  expect(all[0]).toBe(own[0]);
  expect(all[2]).toBe(rows[2]);

  // Emptying the colour of b also takes away its mark, so the next choice made elsewhere may fill
  // it: it becomes 5, without "!".
  const cleared = applyColorMappingToSameProductColor(all, 'b', 'rosso', { id: '', name: '' });
  const later = applyColorMappingToOthers(cleared, 'c', 'rosso', { id: '5', name: 'Wine' });
  // c keeps its 1, since spreading to others leaves out the row that it starts from.
  expect(mapped(later)).toEqual([['1! ', '1! ', '- -'], ['1! '], ['5 ', '- -'], ['1 ']]);
  // An unknown key changes nothing.
  expect(applyColorMappingToSameProductColor(rows, 'gone', 'rosso', { id: '1', name: 'Red' })).toEqual(rows);
});

test('sizes spread in the same way, and leave the colours alone', () => {
  const rows = [
    rowOf('a', ['rosso/S', 'blu/S'], { mappings: { 'blu/S': red } }),
    rowOf('b', ['blu/S', 'blu/M']),
  ];
  const own = applySizeMappingToSameProductSize(rows, 'a', 'S', { id: '2', name: 'S' });
  // In b the size arrives without "!", in a mapping whose colour is still empty, and "blu/M" gets
  // none. The colour 1 of "blu/S" in a survives.
  expect(mapped(applySizeMappingToOthers(own, 'a', 'S', { id: '2', name: 'S' }))).toEqual([
    [' 2!', '1 2!'],
    [' 2', '- -'],
  ]);
});

test('sizes that differ in blanks alone share one field, and what is chosen there', () => {
  const rows = [rowOf('a', ['rosso/M', 'blu/M ']), rowOf('b', [' rosso/ M'])];
  const own = applySizeMappingToSameProductSize(rows, 'a', 'M', { id: '3', name: 'M' });
  // "M ", " M" and "M" are one size here. The blank before "rosso" in b plays no part, as sizes
  // spread whatever the colour.
  expect(mapped(applySizeMappingToOthers(own, 'a', 'M', { id: '3', name: 'M' }))).toEqual([
    [' 3!', ' 3!'],
    [' 3'],
  ]);
});

test('colours count as written, sizes without the blanks around them', () => {
  const { skus } = rowOf('a', ['/ S', '/S', 'rosso/', 'Rosso/ ']).upstream;
  expect(getUniqueColorSkus(skus).map(({ colorName }) => colorName)).toEqual(['', 'rosso', 'Rosso']);
  // The first spelling, " S", stands for both. Blank sizes are left out, though an empty colour is
  // listed above.
  expect(getUniqueSizeSkus(skus).map(({ sizeName }) => sizeName)).toEqual([' S']);
});

// The SKU "blu/ " has a blank size, so its colour alone completes it. A typed product number
// suffices without a product id, but a colour needs both its id and its name.
test.each([
  ['related goods', { isRelated: true }, []],
  ['goods without a product', { mappings: { 'rosso/S': { ...red, ...small }, 'blu/ ': red } }, ['a']],
  [
    'a typed number, all else chosen',
    { localProductNo: 'X', mappings: { 'rosso/S': { ...red, ...small }, 'blu/ ': red } },
    [],
  ],
  ['a size missing', { localProductNo: 'X', mappings: { 'rosso/S': red, 'blu/ ': red } }, ['a']],
  [
    'a colour typed, not chosen',
    { localProductNo: 'X', mappings: { 'rosso/S': { ...small, localColorName: 'Red' }, 'blu/ ': red } },
    ['a'],
  ],
])('%s: %j leaves %j to be done', (_case, given, expected) => {
  const rows = [rowOf('a', ['rosso/S', 'blu/ '], given)];
  expect(visibleAssociationProductKeys(rows)).toEqual(expected);
  // With `includeAssociated` the row is listed in every case, done or not.
  expect(visibleAssociationProductKeys(rows, true)).toEqual(['a']);
});

// The label comes first: "12、15.50、" splits into 12, 15.5 and an empty part that is skipped, and
// the highest wins as "15.5". Only a label without any number lets the SKUs' prices speak, where
// "on request" is passed over.
test.each([
  ['12、15.50、', [], '15.5'],
  ['', ['10', 'on request'], '10'],
  ['', [''], ''],
])('the supplier’s prices %j and %j make %j', (label, prices, expected) => {
  expect(defaultPurchaseFromUpstream(rowOf('a', ['rosso/S', 'blu/S'], { label, prices }))).toBe(expected);
});

// Right 3 opens purchase prices. Right 1 opens sale prices, but only for the client types the user
// has, so the first user, who has none, sees no sale price. Ids may come as text, as numbers or in
// nested lists.
test.each([
  [{ role_price: '1, 3', user_client_type: '' }, true, false],
  [{ role_price: ['3,1', [['2']]], user_client_type: '2, 5' }, true, true],
  [{ role_price: [1], user_client_type: [5] }, false, true],
  [undefined, false, false],
])('a user like %j sees purchase prices: %j, those of client type 5: %j', (user, purchase, sale) => {
  const permissions = resolveAssociationPricePermissions(user);
  const sees = (field: { kind: 'purchase' | 'sale'; clientType?: string }) =>
    shouldShowAssociationPriceField({ key: '', label: '', value: '', ...field }, permissions);
  expect([sees({ kind: 'purchase' }), sees({ kind: 'sale', clientType: '5' })]).toEqual([purchase, sale]);
  // No user here has client type 7, and a sale field without a client type is hidden from
  // everyone.
  expect([sees({ kind: 'sale', clientType: '7' }), sees({ kind: 'sale' })]).toEqual([false, false]);
});

test('what the host created goes to the row that asked for it', () => {
  const pending = { productKey: 'a', productNo: 'typed' };
  // The 0 under `productID` counts as unset, so the search goes on to `id`. The host's name
  // replaces the typed one.
  expect(resolveNativeProductCreation(pending, { productID: 0, id: 12, name: 'X12' })).toEqual({
    productKey: 'a',
    productId: '12',
    productNo: 'X12',
  });
  // Without a name in the notice the typed number stays.
  expect(resolveNativeProductCreation(pending, { productId: '7' })?.productNo).toBe('typed');
  expect(resolveNativeProductCreation(pending, { id: 0 })).toBeNull();
  expect(resolveNativeProductCreation(null, { id: 7 })).toBeNull();
  const { creation } = getInstockModeConfig(3, {
    accessory_factory_class_id: 3,
  }).associationProductAutocomplete;
  // The configured item kind decides which keys are read: `accessoryID` counts here, and
  // `productID` alone gives nothing.
  expect(resolveNativeProductCreation(pending, { accessoryID: 7 }, creation)?.productId).toBe('7');
  expect(resolveNativeProductCreation(pending, { productID: 7 }, creation)).toBeNull();
});
