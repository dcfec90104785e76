/*
 * Checks that what a user decides about imported goods is kept apart from the goods and laid over
 * them again whenever they change. Made-up goods become editor rows, the rows are changed, and
 * confirming them yields edits by product key. Those edits go back over the same or later goods,
 * and the result is compared. The later tests do the same for suppliers and purchase prices,
 * including look-ups that fail or answer late.
 */
import { withSampleCompany } from '#standin/jest/host';
import type { AssociationRow } from './AssociationRow';
import { applyAssociationRows, type ImportSurroundings } from './applyAssociationRows';
import { type AssociationEdits, editedProducts, editsOfRemaining, noEdits } from './associationEdits';
import type { AssociationProduct } from './associationRecords';
import { confirmedProducts } from './confirmedProducts';
import {
  fetchBatchPurchasePrices,
  isSupplierSettled,
  lacksSupplier,
  shownPurchasePrice,
  shownSupplier,
  supplierTargets,
  withChosenSupplier,
  withTypedPurchasePrice,
  withTypedSupplier,
} from './importSuppliers';
import {
  applyColorMappingToOthers,
  applyColorMappingToSameProductColor,
  applySizeMappingToSameProductSize,
} from './mappingPropagation';
import { rowsWithLateGoods, storageProductToAssociationRow } from './storageProductToAssociationRow';

withSampleCompany();
// Spied anew for each test, because one of them counts the errors logged; a spy left in place
// would carry its calls over.
beforeEach(() => jest.spyOn(console, 'error').mockImplementation());
afterEach(() => jest.restoreAllMocks());

const rossi = { id: '50', value: 'Rossi', currencyId: '2' };
const red = { id: '1', name: 'Red' };

/** Goods as they come in: one tag for each "product/colour/size". */
function goods(tags: readonly string[], more: Partial<AssociationProduct> = {}): AssociationProduct[] {
  // Sets keep the order in which names first appear, so products, colours and sizes follow the
  // tags. The expected lists below rely on that order.
  const partsOf = (tag: string) => tag.split('/');
  const distinct = (names: (string | undefined)[]) => [...new Set(names)].map(name => name ?? '');
  const withPrefix = (prefix: string) => tags.filter(tag => tag.startsWith(prefix));
  return distinct(tags.map(tag => partsOf(tag)[0])).map(productNo => ({
    associationKey: `key-${productNo}`,
    productNo,
    quantity: withPrefix(`${productNo}/`).length,
    ...more,
    colors: distinct(withPrefix(`${productNo}/`).map(tag => partsOf(tag)[1])).map(colorName => ({
      associationKey: `${productNo}/${colorName}`,
      colorName,
      quantity: withPrefix(`${productNo}/${colorName}/`).length,
      sizes: distinct(withPrefix(`${productNo}/${colorName}/`).map(tag => partsOf(tag)[2])).map(sizeName => {
        // The tag's position makes each EPC unique: a second 'A/rosso/S' at position 3 gives
        // 'A/rosso/S#3' beside 'A/rosso/S#0'. Without it a lost duplicate could not be told from a
        // kept one.
        const epcList = tags.flatMap((tag, at) =>
          tag === `${productNo}/${colorName}/${sizeName}` ? `${tag}#${at}` : [],
        );
        return {
          associationKey: `${productNo}/${colorName}/${sizeName}`,
          sizeName,
          epcList,
          quantity: epcList.length,
        };
      }),
    })),
  }));
}

/**
 * Sorted, so that two lists can be compared whatever order the products, colours and sizes are in.
 */
function epcsOf(products: readonly AssociationProduct[]): string[] {
  const sizes = products.flatMap(({ colors }) => colors.flatMap(color => color.sizes));
  return sizes.flatMap(({ epcList = [] }) => epcList).sort();
}

/** Each SKU as "product colour size", with what it is here. */
function linksOf(products: readonly AssociationProduct[]): string[] {
  return products.flatMap(product =>
    product.colors.flatMap(color =>
      color.sizes.map(
        size =>
          `${product.linkedProductNo ?? '-'} ${color.linkedColorName ?? '-'} ${size.linkedSizeName ?? '-'}`,
      ),
    ),
  );
}

const rowsOf = (products: readonly AssociationProduct[]) =>
  products.map((product, at) => storageProductToAssociationRow(product, at));

/**
 * Sets the item's id and number directly and leaves the colour and size mappings of the row alone.
 * Indexing an array may give undefined, so a wrong index stops here with a clear error.
 */
function withItem(
  row: AssociationRow | undefined,
  localProductId: string,
  localProductNo: string,
): AssociationRow {
  if (!row) throw new Error('There is no such row.');
  return { ...row, local: { ...row.local, localProductId, localProductNo } };
}

async function confirmedRows(
  products: readonly AssociationProduct[],
  rows: readonly AssociationRow[],
  surroundings: ImportSurroundings = {},
  edits: AssociationEdits = noEdits,
): Promise<AssociationEdits> {
  // Confirming resolves to a function from edits to edits. The look-ups are over by then, so it
  // can be applied to whatever edits exist at that moment.
  return (await applyAssociationRows(products, rows, surroundings))(edits);
}

test('what was said of goods holds for those that come in later, and no tag is lost', async () => {
  const first = ['A/rosso/S', 'A/rosso/M', 'B/rosso/S'];
  const products = editedProducts(goods(first), noEdits);
  let rows: readonly AssociationRow[] = [
    withItem(rowsOf(products)[0], '1', 'Shirt'),
    ...rowsOf(products).slice(1),
  ];
  // Product keys are compared in capitals, so the goods' 'key-A' is addressed as 'KEY-A'.
  rows = applyColorMappingToSameProductColor(rows, 'KEY-A', 'rosso', red);
  rows = applySizeMappingToSameProductSize(rows, 'KEY-A', 'S', { id: '2', name: 'Small' });
  const edits = await confirmedRows(products, rows);

  // The later goods hold a second tag of a known size, a new size L, a new colour blu and a new
  // product C. Choices are stored by name, so L in rosso becomes Red and S in blu becomes Small,
  // while blu itself stays unlinked. B and C have nothing chosen and show only dashes.
  const later = goods([...first, 'A/rosso/S', 'A/rosso/L', 'A/blu/S', 'C/rosso/S']);
  const shown = editedProducts(later, editsOfRemaining(edits, later));
  expect(linksOf(shown)).toEqual([
    'Shirt Red Small',
    'Shirt Red -',
    'Shirt Red -',
    'Shirt - Small',
    '- - -',
    '- - -',
  ]);
  // Both tags of A/rosso/S must come through, not just one for each size.
  expect(epcsOf(confirmedProducts(shown, {}))).toEqual(epcsOf(later));
  // Only what changed is drawn again.
  expect(editedProducts(later, edits)[0]).toBe(shown[0]);
  // Once no goods of A remain, its edit goes too.
  expect(editsOfRemaining(edits, goods(['B/rosso/S'])).has('KEY-A')).toBe(false);
});

test('a colour chosen for one product is still its own when the editor opens again', async () => {
  const products = editedProducts(goods(['A/rosso/S', 'B/rosso/S']), noEdits);
  const chosen = applyColorMappingToSameProductColor(rowsOf(products), 'KEY-A', 'rosso', red);
  const edits = await confirmedRows(products, chosen);
  // The size L was not there when the colour was chosen. It gets Red from the stored choice, and
  // the mark that the user touched the colour comes with it.
  const again = rowsOf(editedProducts(goods(['A/rosso/S', 'B/rosso/S', 'A/rosso/L']), edits));
  // Spreading Wine from B to the others must pass over A's two sizes, because their colour is
  // marked as touched.
  const spread = applyColorMappingToOthers(again, 'KEY-B', 'rosso', { id: '9', name: 'Wine' });
  expect(
    Object.values(spread[0]?.local.skuMappings ?? {}).map(({ localColorName }) => localColorName),
  ).toEqual(['Red', 'Red']);
});

test('goods that come in while the editor is open join its rows', () => {
  const opened = rowsOf(goods(['A/rosso/S']));
  const edited = applyColorMappingToSameProductColor(
    [withItem(opened[0], '1', 'Shirt')],
    'KEY-A',
    'rosso',
    red,
  );
  // Three cases meet here: a known size, a new size in a colour already mapped, and a new colour.
  // The second takes over Red with its mark but has no size yet; the third starts empty. B joins
  // as a row of its own, without an item.
  const rows = rowsWithLateGoods(edited, rowsOf(goods(['A/rosso/S', 'A/rosso/L', 'A/blu/L', 'B/blu/L'])));
  expect(rows.map(({ local }) => local.localProductNo)).toEqual(['Shirt', '']);
  expect(Object.values(rows[0]?.local.skuMappings ?? {})).toMatchObject([
    { localColorName: 'Red', colorTouched: true },
    { localColorName: 'Red', localSizeName: '', colorTouched: true },
    { localColorName: '', localSizeName: '' },
  ]);
});

test('a newly linked product brings its supplier, price and pictures; the others keep theirs', async () => {
  const products = editedProducts(
    goods(['A/rosso/S', 'B/rosso/S', 'C/rosso/S'], { purchaseUnitPrice: '5' }),
    noEdits,
  );
  // A supplier typed before the link was made: the one that belongs to the new item has to replace
  // it.
  const typed = withTypedSupplier(noEdits, products[0] as AssociationProduct, 'Verdi', {});
  const surroundings = {
    productFactoryEnabled: true,
    // The spaces around the id are deliberate: both the stored supplier and the price request must
    // have '50'.
    onRequestProductSupplier: async () => ({ supplierId: ' 50 ', supplierName: 'Rossi' }),
    onRequestPurchaseUnitPrice: jest.fn(async () => 12.5),
  };
  // A gets an item, B has a row without a change, and C has no row at all. Neither B nor C may
  // lose its price of '5'.
  const rows = [withItem(rowsOf(products)[0], '1', 'Shirt'), rowsOf(products)[1] as AssociationRow];
  const edits = await confirmedRows(products, rows, surroundings, typed);
  const [linked, unchanged, withoutRow] = editedProducts(products, edits);
  expect(linked).toMatchObject({ supplierId: '50', supplierName: 'Rossi', purchaseUnitPrice: 12.5 });
  expect(linked?.linkedImageUrl).toMatch(/p1_\d+_\w+\.svg$/);
  expect(isSupplierSettled(linked as AssociationProduct, true)).toBe(true);
  expect([unchanged, withoutRow].map(product => product?.purchaseUnitPrice)).toEqual(['5', '5']);
  // One call means that only the newly linked product was looked up. Its arguments show that the
  // supplier must be known before the price is requested.
  expect(surroundings.onRequestPurchaseUnitPrice).toHaveBeenCalledTimes(1);
  expect(surroundings.onRequestPurchaseUnitPrice).toHaveBeenCalledWith({ productId: '1', supplierId: '50' });
});

test('look-ups that fail leave the link, without the former product’s price and supplier', async () => {
  // The goods start out linked to another product, whose price of 90 must not pass to the new one.
  const products = goods(['A/rosso/S'], {
    linkedProductId: 7,
    linkedProductNo: 'Coat',
    linkedImageUrl: 'coat.jpg',
    purchaseUnitPrice: 90,
  });
  const fail = async () => {
    throw new Error('Network Error');
  };
  const edits = await confirmedRows(products, [withItem(rowsOf(products)[0], '1', 'Shirt')], {
    productFactoryEnabled: true,
    onRequestProductSupplier: fail,
    onRequestPurchaseUnitPrice: fail,
  });
  const [product] = editedProducts(products, edits) as [AssociationProduct];
  // The price is an empty text rather than undefined, since an edit with an undefined price would
  // let the former 90 show through.
  expect(product).toMatchObject({ linkedProductId: '1', linkedProductNo: 'Shirt', purchaseUnitPrice: '' });
  expect(product.linkedImageUrl).toMatch(/p1_/);
  expect(isSupplierSettled(product, true)).toBe(false);
  // One logged error for each of the two failed look-ups; neither makes the confirmation itself
  // fail.
  expect(console.error).toHaveBeenCalledTimes(2);
});

test('a typed name stands for no supplier until it is chosen', () => {
  const products = goods(['A/rosso/S'], { supplierId: 50, supplierName: 'Rossi', purchaseUnitPrice: '5' });
  const after = (text: string) => {
    const edits = withTypedSupplier(noEdits, products[0] as AssociationProduct, text, {});
    const [product] = editedProducts(products, edits) as [AssociationProduct];
    return [shownSupplier(product, {}), lacksSupplier(product, {}), shownPurchasePrice(product, '')];
  };
  // Spaces around the same name change nothing, so id 50 stays. One letter less and the id is
  // dropped, though the price remains. An emptied field also leaves no price to show.
  expect(after(' Rossi ')).toEqual([{ supplierId: '50', supplierName: 'Rossi' }, false, '5']);
  expect(after('Ross')).toEqual([{ supplierId: '', supplierName: 'Ross' }, true, '5']);
  expect(after(' ')).toEqual([{ supplierId: '', supplierName: '' }, true, '']);
});

test('the document’s supplier fills in where goods have none, never half of another', () => {
  const document = { supplierId: '60', supplierName: 'Verdi', purchaseUnitPrice: 3 };
  const linked = { linkedProductNo: 'Shirt' };
  const suppliers = (more: Partial<AssociationProduct>) => {
    const [product] = goods(['A/rosso/S'], more) as [AssociationProduct];
    const [confirmed] = confirmedProducts([product], document);
    return [
      shownSupplier(product, document).supplierName,
      confirmed?.supplierId,
      confirmed?.purchaseUnitPrice,
    ];
  };
  // In order: linked goods take over the whole supplier; goods without a link show none, yet are
  // confirmed with id 60 and no price; the number 60 matches the text '60' and gets its name;
  // supplier 50 stays nameless, because the document's name belongs to 60, but still gets the
  // price of 3.
  expect(suppliers(linked)).toEqual(['Verdi', '60', 3]);
  expect(suppliers({})).toEqual(['', '60', undefined]);
  expect(suppliers({ ...linked, supplierId: 60 })).toEqual(['Verdi', '60', 3]);
  expect(suppliers({ ...linked, supplierId: 50 })).toEqual(['', '50', 3]);
});

test('a supplier for several products goes to those that show none, with its prices', async () => {
  // A and B are linked to the same item, C has only a supplier's name, and D has neither link nor
  // supplier.
  const products = [
    ...goods(['A/rosso/S', 'B/rosso/S'], {
      linkedProductId: 1,
      linkedProductNo: 'Shirt',
      purchaseUnitPrice: 9,
    }),
    ...goods(['C/rosso/S'], { supplierName: 'Verdi' }),
    ...goods(['D/rosso/S']),
  ];
  const [first] = products as [AssociationProduct];
  expect(supplierTargets(products, first, false, {})).toEqual([first]);
  // Here A, B and D are the targets; C shows a name already and keeps it.
  const targets = supplierTargets(products, first, true, {});
  const edits = withChosenSupplier(noEdits, targets, rossi);
  const request = jest.fn(async () => ({ requestSucceeded: true, prices: new Map([['1', 4]]) }));
  const answer = await fetchBatchPurchasePrices(edits, targets, rossi, request);
  // A and B share item 1, so its id is sent once. D has no item to ask a price for.
  expect(request).toHaveBeenCalledWith({ productIds: ['1'], supplierId: '50', currencyId: '2' });

  // Meanwhile the user has typed a price.
  const latest = withTypedPurchasePrice(edits, products[1] as AssociationProduct, '7', 2);
  // The answer is laid over the latest edits, not those the request began with. A gets 4, while B
  // keeps the '7' typed in between.
  const shown = editedProducts(products, answer(latest));
  expect(shown.map(product => [shownSupplier(product, {}).supplierName, product.purchaseUnitPrice])).toEqual([
    ['Rossi', 4],
    ['Rossi', '7'],
    ['Verdi', undefined],
    ['Rossi', undefined],
  ]);
  const refused = async () => ({ requestSucceeded: false, prices: new Map() });
  // A refused request must give back the very same edits object, so nothing counts as changed.
  expect((await fetchBatchPurchasePrices(edits, targets, rossi, refused))(edits)).toBe(edits);
});

// Half-typed numbers such as '12.' must be accepted, or the user could never get to '12.5'. A
// comma becomes a point. Where undefined is expected, the text is refused: too many decimals, a
// second point, a minus sign, or a point where no decimals are allowed.
test.each([
  ['12,5', 2, '12.5'],
  ['1.234', 2, undefined],
  ['12.', 2, '12.'],
  ['.5', 2, '.5'],
  ['1.2.', 2, undefined],
  ['-1', 2, undefined],
  ['', 0, ''],
  ['12.', 0, undefined],
  ['125', 0, '125'],
])('typing %j with %j decimals makes the price %j', (text, decimals, expected) => {
  // These goods have no price of their own, so undefined afterwards means that no edit was made.
  const products = goods(['A/rosso/S']);
  const edits = withTypedPurchasePrice(noEdits, products[0] as AssociationProduct, text, decimals);
  expect(editedProducts(products, edits)[0]?.purchaseUnitPrice).toBe(expected);
});
