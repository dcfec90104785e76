/*
 * Plays the choice of a local item for a single row, against the look-ups of a sample company. The
 * tests share `rows`, and `change` applies each update to their latest state, so an answer that
 * comes late meets what was chosen or typed meanwhile. An item is set in the row before its
 * look-up starts, because answers are filled only into a row that holds that id.
 */
import { withSampleCompany } from '#standin/jest/host';
import type { AssociationRow } from './AssociationRow';
import { lookUpLocalItem, withLocalItem } from './localItemChoice';
import { storageProductToAssociationRow } from './storageProductToAssociationRow';

const company = withSampleCompany();
const prices = { currencyId: '2', priceLength: 2 };

let rows: readonly AssociationRow[];
const change = (update: (latest: typeof rows) => typeof rows) => {
  rows = update(rows);
};
const local = () => rows[0]?.local;
/**
 * Sets `isTyped` along with the value: by this mark a price outlives the arrival of the looked-up
 * ones.
 */
const typePrice = (at: number, value: string) =>
  change(latest =>
    latest.map(row => {
      const priceFields = row.local.priceFields.map((field, place) =>
        place === at ? { ...field, value, isTyped: true } : field,
      );
      return { ...row, local: { ...row.local, priceFields } };
    }),
  );

beforeEach(() => {
  const sizes = [{ sizeName: 'S', quantity: 1 }];
  const colors = [{ colorName: 'rosso', quantity: 1, sizes }];
  rows = [
    storageProductToAssociationRow({ productNo: 'A', purchaseUnitPrice: '8.5', quantity: 1, colors }, 0),
  ];
});

test('a chosen item brings its pictures and prices; taken away, the supplier’s price is back', async () => {
  change(latest => withLocalItem(latest, 'A###', { id: '1', name: 'Shirt' }));
  await lookUpLocalItem('A###', '1', { prices }, change);
  expect(local()).toMatchObject({ localProductNo: 'Shirt', product_pic: { file_url: local()?.imageUrl } });
  expect(Object.keys(local()?.autoLinkPicMap ?? {})).not.toHaveLength(0);
  expect(local()?.priceFields[0]).toMatchObject({
    key: '1_0_2',
    value: expect.stringMatching(/^\d+\.\d\d$/),
  });

  // The row still holds item 1 at this point, so its whole price list is replaced by the
  // supplier's purchase price.
  change(latest => withLocalItem(latest, 'A###', { id: '', name: '' }));
  expect(local()).toMatchObject({ localProductNo: '', imageUrl: null, autoLinkPicMap: {} });
  expect(local()?.priceFields[0]?.value).toBe('8.5');
});

test('a typed new item has the supplier’s price alone, and keeps what is typed for it from then on', async () => {
  change(latest => withLocalItem(latest, 'A###', { id: '1', name: 'Shirt' }));
  await lookUpLocalItem('A###', '1', { prices }, change);
  expect(local()?.priceFields.length).toBeGreaterThan(1);
  change(latest => withLocalItem(latest, 'A###', { id: '', name: 'NEW' }));
  expect(local()?.priceFields).toMatchObject([{ kind: 'purchase', value: '8.5' }]);

  typePrice(0, '12');
  // The row has no item id any more, so its fields stay and the 12 survives the change of name.
  change(latest => withLocalItem(latest, 'A###', { id: '', name: 'NEW-7' }));
  expect(local()).toMatchObject({ localProductNo: 'NEW-7', priceFields: [{ value: '12' }] });
});

test('answers for an item that the row no longer holds are dropped', async () => {
  change(latest => withLocalItem(latest, 'A###', { id: '1', name: 'Shirt' }));
  // Not awaited yet, so that the row changes while the answers are under way. They look for id 1
  // and find an empty one.
  const first = lookUpLocalItem('A###', '1', { prices }, change);
  change(latest => withLocalItem(latest, 'A###', { id: '', name: 'typed' }));
  await first;
  expect(local()).toMatchObject({ localProductNo: 'typed', imageUrl: null, priceFields: [] });
});

test('a price that is typed before those of the item arrive stays', async () => {
  change(latest => withLocalItem(latest, 'A###', { id: '1', name: 'Shirt' }));
  await lookUpLocalItem('A###', '1', { prices }, change);
  typePrice(1, '33');
  // Choosing another item takes the typed mark from the 33, while 40 and 60 are typed afterwards
  // and keep theirs.
  change(latest => withLocalItem(latest, 'A###', { id: '2', name: 'Coat' }));
  const own = lookUpLocalItem('A###', '2', { prices }, change);
  const before = local()?.priceFields;
  typePrice(0, '40');
  typePrice(2, '60');
  await own;
  const after = local()?.priceFields ?? [];
  expect([after[0]?.value, after[2]?.value]).toEqual(['40', '60']);
  // This field must show item 2's own price: neither the 33 left from item 1 nor the 60, which was
  // typed into another field.
  expect([before?.[1]?.value, '60']).not.toContain(after[1]?.value);
});

test('when the look-ups fail, no price of the item chosen before stays', async () => {
  jest.spyOn(console, 'error').mockImplementation();
  change(latest => withLocalItem(latest, 'A###', { id: '1', name: 'Shirt' }));
  await lookUpLocalItem('A###', '1', { prices }, change);
  change(latest => withLocalItem(latest, 'A###', { id: '2', name: 'Coat' }));
  // From here on the queries fail. The look-up catches and logs that, so awaiting it doesn't
  // throw, and the price list shrinks to the supplier's 8.5.
  company.host.answer('AppDataRepository', 'executeSql', () =>
    Promise.reject(new Error('The disk is full.')),
  );
  await lookUpLocalItem('A###', '2', { prices }, change);
  expect(local()?.priceFields).toMatchObject([{ key: 'purchase', value: '8.5' }]);
  expect(local()?.imageUrl).toBeNull();
});
