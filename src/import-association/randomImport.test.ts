/*
 * Plays random sessions of supplier edits against the import's pure functions, with no screen, and
 * compares the outcome with a simple record of what was shown. Each seeded run grows a flat list
 * of tags and one `edits` value. From these two, `shown` derives the products afresh each time, so
 * nothing else carries state into the import. The steps write what they made visible into `seen`.
 * After each step the confirmed products must agree with `seen`, and their tags with the whole
 * list.
 */
import { createRandom } from '#standin/company/random';
import { withSampleCompany } from '#standin/jest/host';
import type { AssociationRow } from './AssociationRow';
import { applyAssociationRows } from './applyAssociationRows';
import { editedProducts, editsOfRemaining, noEdits } from './associationEdits';
import type { AssociationProduct } from './associationRecords';
import { confirmedProducts } from './confirmedProducts';
import { withChosenSupplier, withTypedPurchasePrice, withTypedSupplier } from './importSuppliers';
import { withLocalItem } from './localItemChoice';
import { spreadColorChoice, spreadSizeChoice } from './mappingPropagation';
import { getUniqueColorSkus, getUniqueSizeSkus, skuMappingKey } from './skuMapping';
import { rowsWithLateGoods, storageProductToAssociationRow } from './storageProductToAssociationRow';

withSampleCompany();
beforeEach(() => jest.spyOn(console, 'error').mockImplementation());
afterEach(() => jest.restoreAllMocks());

interface Tag {
  product: string;
  color: string;
  size: string;
  epc: string;
}

/**
 * An item or specification with an id was chosen, one with a name but no id was typed, and the
 * last one empties the field. As items, '1' gets the price 10, while the request for '2' fails.
 */
const choices = [
  { id: '1', name: 'One' },
  { id: '2', name: 'Two' },
  { id: '', name: 'typed' },
  { id: '', name: '' },
];

/** The second item's price can't be had. */
async function requestPrice({ productId }: { productId: string }): Promise<number> {
  if (productId === '2') throw new Error('Network Error');
  return 10;
}

/**
 * Nests the flat tags as product, colour and size, in the order in which each name first came.
 * Quantities are counted from the tags, so they agree with the EPC lists at each level.
 */
function productsOf(tags: readonly Tag[]): AssociationProduct[] {
  const distinct = (names: string[]) => [...new Set(names)];
  return distinct(tags.map(({ product }) => product)).map(productNo => {
    const own = tags.filter(({ product }) => product === productNo);
    const colors = distinct(own.map(({ color }) => color)).map(colorName => {
      const ofColor = own.filter(({ color }) => color === colorName);
      const sizes = distinct(ofColor.map(({ size }) => size)).map(sizeName => {
        const epcList = ofColor.filter(({ size }) => size === sizeName).map(({ epc }) => epc);
        return { sizeName, epcList, quantity: epcList.length };
      });
      return { colorName, sizes, quantity: ofColor.length };
    });
    return { productNo, colors, quantity: own.length };
  });
}

test.each(Array.from({ length: 40 }, (_, at) => at + 1))(
  'what the panel and its editor showed is imported, and every tag once (run %i)',
  async seed => {
    const random = createRandom(seed);
    const tags: Tag[] = [];
    let edits = noEdits;
    /** What was last seen of each product, of its colours and of its sizes. */
    const seen = new Map<string, string>();
    // The item each product had when its row was last looked at. Without it, a mere second look at
    // the same item would wipe a typed price from the expectation.
    const itemIds = new Map<string, string>();

    function comeIn() {
      for (let left = random.integer(1, 4); left > 0; left -= 1) {
        const [product, color, size] = [
          random.pick(['A', 'B', 'C']),
          random.pick(['rosso', 'blu']),
          random.pick(['S', 'M']),
        ];
        // Tags are never removed, so the length of the list gives each one an EPC of its own.
        tags.push({ product, color, size, epc: `E${tags.length}` });
      }
      edits = editsOfRemaining(edits, productsOf(tags));
    }
    const shown = () => editedProducts(productsOf(tags), edits);
    const editorRows = () => shown().map((product, at) => storageProductToAssociationRow(product, at));

    function choose(rows: readonly AssociationRow[]): readonly AssociationRow[] {
      const { key, skus } = random.pick(rows).upstream;
      const { colorName, sizeName } = random.pick(skus);
      const choice = random.pick(choices);
      const step = random.integer(1, 4);
      if (step === 1) return withLocalItem(rows, key, choice);
      if (step === 2) return spreadColorChoice(rows, key, colorName, choice);
      if (step === 3) return spreadSizeChoice(rows, key, sizeName, choice);
      // The fourth step lets goods arrive while the editor is open: the edited rows are merged
      // with rows built from the grown list, as the editor would do.
      comeIn();
      return rowsWithLateGoods(rows, editorRows());
    }

    /** The editor shows the first SKU of each colour and of each size. */
    function look({ upstream, local }: AssociationRow) {
      const no = upstream.supplierProductNo;
      const mappingOf = (sku: { colorName: string; sizeName: string }) =>
        local.skuMappings[skuMappingKey(sku.colorName, sku.sizeName)];
      // One map serves all kinds of entry, as the product number alone, or followed by a colour, a
      // size, "price" or "supplier", never gives the same key twice.
      seen.set(no, local.localProductNo);
      for (const sku of getUniqueColorSkus(upstream.skus)) {
        seen.set(`${no} ${sku.colorName}`, mappingOf(sku)?.localColorName ?? '');
      }
      for (const sku of getUniqueSizeSkus(upstream.skus)) {
        seen.set(`${no} ${sku.sizeName}`, mappingOf(sku)?.localSizeName ?? '');
      }
      // The expected price changes only with the item: to 10 for item '1', and to nothing for item
      // '2' or a name without an id. If the item stays, a price typed earlier must survive.
      if (local.localProductId !== (itemIds.get(no) ?? '')) {
        seen.set(`${no} price`, local.localProductId === '1' ? '10' : '');
        itemIds.set(no, local.localProductId);
      }
    }

    async function edit() {
      let rows: readonly AssociationRow[] = editorRows();
      for (let left = random.integer(1, 6); left > 0; left -= 1) rows = choose(rows);
      // Applying starts from the products as they are now, but its result is a function that is
      // run on the edits as they are once the prices have come. Tags that arrive in between must
      // therefore not be lost.
      const applied = applyAssociationRows(shown(), rows, { onRequestPurchaseUnitPrice: requestPrice });
      if (random.chance(0.5)) comeIn();
      edits = (await applied)(edits);
      rows.forEach(look);
    }

    function type() {
      const product = random.pick(shown());
      const text = random.pick(['12,5', '3', '']);
      edits = withTypedPurchasePrice(edits, product, text, 2);
      // The price is typed with a comma and compared as the text of a number: '12,5' is expected
      // as '12.5', and an emptied field as ''.
      seen.set(`${product.productNo} price`, text.replace(',', '.'));
      const name = random.pick(['Rossi', 'Verdi']);
      const isChosen = random.chance(0.5);
      edits = isChosen
        ? withChosenSupplier(edits, [product], { id: `id of ${name}`, value: name })
        : withTypedSupplier(edits, product, name, {});
      // Typing the name of the supplier that is already there keeps its id. After 'id of Rossi
      // Rossi', typing Rossi changes nothing, while typing Verdi leaves ' Verdi', an empty id
      // before the blank.
      const isSame = seen.get(`${product.productNo} supplier`)?.endsWith(name);
      if (isChosen) seen.set(`${product.productNo} supplier`, `id of ${name} ${name}`);
      else if (!isSame) seen.set(`${product.productNo} supplier`, ` ${name}`);
    }

    comeIn();
    for (let left = 8; left > 0; left -= 1) {
      // Editing has two of the four places, since most of the links come from it.
      await random.pick([comeIn, edit, edit, type])();
      const confirmed = confirmedProducts(shown(), {});
      for (const product of confirmed) {
        const { productNo, linkedProductNo = '', purchaseUnitPrice = '', supplierId, supplierName } = product;
        const saw = (what: string) => seen.get(`${productNo} ${what}`) ?? '';
        expect(linkedProductNo).toBe(seen.get(productNo) ?? '');
        // A product without a supplier has an empty id and an empty name, which join to a single
        // blank; hence the fallback for `saw`.
        expect([String(purchaseUnitPrice), `${supplierId} ${supplierName}`]).toEqual([
          saw('price'),
          saw('supplier') || ' ',
        ]);
        for (const { colorName, linkedColorName = '', sizes } of product.colors) {
          expect(linkedColorName).toBe(saw(colorName));
          for (const size of sizes) expect(size.linkedSizeName ?? '').toBe(saw(size.sizeName));
        }
      }
      const epcs = confirmed.flatMap(({ colors }) =>
        colors.flatMap(({ sizes }) => sizes.flatMap(size => size.epcList)),
      );
      // Both lists are sorted because grouping changes the order. A tag that is missing, doubled
      // or foreign makes them differ.
      expect(epcs.sort()).toEqual(tags.map(({ epc }) => epc).sort());
    }
  },
);
