/*
 * Checks how the selected-products model is built and how it travels on to a list that the host
 * draws. Models pass through the list items, the native snapshot and the transaction, and updates
 * made step by step are compared with a result made from nothing. A random test looks for equal
 * content, the next one for object identity and for how little is sent; the others fix texts,
 * sections and headings for given lines.
 */
import fc from 'fast-check';
import type { OrderItem } from '#/order/lines/OrderItem';
import { collectOrderItemChanges } from '#/order/lines/orderItemChanges';
import type { ProductConfigType } from '#/order/lines/productConfig';
import type { OrderType } from '#/order/lines/saleInfo';
import { createHeldList } from '#standin/jest/hostList';
import {
  buildOrderSelectedProducts,
  type OrderSelectedProductsBuildOptions,
} from './buildOrderSelectedProducts';
import {
  buildNativeProductsSnapshot,
  type NativeListRow,
  type NativeProductsSnapshot,
} from './nativeListRows';
import { createNativeListTransaction, type NativeListTransactionState } from './nativeListTransaction';
import { selectedListItems } from './selectedListItems';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

/**
 * Everything is shown, money and prices with two decimals; a test that needs less spreads this
 * object and changes a field.
 */
const permission = {
  price: true,
  money: true,
  discount: true,
  mantissa: true,
  showComparePrice: true,
  multiStorage: true,
  moneyLength: 2,
  priceLength: 2,
};

/**
 * The given fields are spread last and win over the defaults. Nothing is multiplied here: a test
 * that changes the quantity alone keeps the amount of 10.
 */
function line(fields: Partial<OrderItem> & { id: string }): OrderItem {
  return {
    productId: '1',
    productNo: 'A1',
    priceText: '',
    price: 10,
    discount: 0,
    quantity: 1,
    amount: 10,
    ...fields,
  };
}

/**
 * The options are spread last, so they can replace the configuration and the permission, and they
 * also carry the previous model and the item changes.
 */
function build(items: readonly OrderItem[], options: Partial<OrderSelectedProductsBuildOptions> = {}) {
  return buildOrderSelectedProducts({
    items,
    displayConfig: { configType: 'QUANTITY_COLOR_SIZE', capabilityEnabled: false },
    permission,
    ...options,
  });
}

/**
 * The same object goes into each snapshot, so two snapshots can differ through their models alone.
 */
const actions = {
  productPress: true,
  productItemPress: true,
  productDelete: true,
  returnChange: true,
  colorPress: false,
  colorDelete: true,
  colorToggle: true,
  skuPress: true,
  skuDelete: true,
  preview: true,
};

// Two chains run side by side: one hands its model, snapshot and transaction state on from step to
// step, the other starts from nothing each time. An object that was wrongly reused shows as a
// difference right after the edit that caused it.
test('after any edits the model, the rows and what the host holds are those of a list made anew', () => {
  // The ranges are small so that random lines often share a product, colour or size and form real
  // groups: id(3) gives '0' to '3'.
  const id = (most: number) => fc.integer({ min: 0, max: most }).map(String);
  // No key is required, so a record may lack fields: an added line then keeps the defaults of
  // `line`, a changed one its former values.
  const fields = fc.record(
    {
      productId: id(3),
      supplierId: fc.constantFrom('', 'S1', 'S2'),
      currencyId: id(1),
      warehouseId: id(1),
      colorId: id(2),
      sizeId: id(2),
      price: fc.constantFrom(10, 12.345),
      discount: fc.constantFrom(0, 10),
      quantity: fc.integer({ min: -3, max: 2000 }),
      is_use: fc.constantFrom('', '1', '2'),
      epcTags: fc.constantFrom<string[]>([], ['E1']),
      productRemark: fc.constantFrom('', 'torn'),
    },
    { requiredKeys: [] },
  );
  // 'change' is listed three times among six entries to be drawn about half of the time. `at` may
  // exceed the list's length, as the loop folds it into range.
  const edit = fc.record({
    kind: fc.constantFrom('change', 'change', 'change', 'add', 'remove', 'move'),
    at: fc.nat(30),
    fields,
  });
  // Drawn once for a whole run, because reusing a previous model presumes that these options stay
  // the same.
  const kinds = fc.record({
    orderType: fc.constantFrom<OrderType>('sales-order', 'pre-order', 'return-order', 'stock-in-order'),
    configType: fc.constantFrom<ProductConfigType>(
      'QUANTITY',
      'QUANTITY_COLOR',
      'QUANTITY_COLOR_SIZE',
      'CARTON',
      'CARTON_COLOR',
    ),
    preserveSourceOrder: fc.constantFrom(false, false, true),
  });
  fc.assert(
    fc.property(
      kinds,
      fc.array(fields, { maxLength: 12 }),
      fc.array(edit, { maxLength: 12 }),
      (kind, first, edits) => {
        const { configType, ...options } = kind;
        const make = (items: readonly OrderItem[], former?: Partial<OrderSelectedProductsBuildOptions>) =>
          build(items, {
            ...options,
            displayConfig: { configType, capabilityEnabled: configType.startsWith('CARTON') },
            returnAvailabilityEnabled: true,
            ...former,
          });
        // Counts on from the first lines, so an added line never takes the id of an earlier one,
        // even after removals.
        let next = first.length;
        let items: readonly OrderItem[] = first.map((own, at) => line({ id: `l${at}`, ...own }));
        let model: OrderSelectedProductsModel | undefined;
        let snapshot: NativeProductsSnapshot | undefined;
        let state: NativeListTransactionState | null = null;
        const view = createHeldList();
        // The leading 'none' edit leaves the lines alone, so the first build and its transaction
        // are checked before anything changes.
        for (const { kind: what, at, fields: own } of [{ kind: 'none', at: 0, fields: {} }, ...edits]) {
          // One place more than there are lines: with 3 lines, 7 gives 7 % 4 = 3, just past the
          // end. There 'add' appends, 'change' and 'move' find no line and do nothing, and
          // 'remove' gives a copy with the same lines.
          const place = at % (items.length + 1);
          const present = items[place];
          const rest = items.filter(other => other !== present);
          const before = items;
          if (what === 'add') items = items.toSpliced(place, 0, line({ id: `l${next++}`, ...own }));
          else if (what === 'change' && present) items = items.with(place, { ...present, ...own });
          else if (what === 'remove') items = rest;
          else if (what === 'move' && present) items = [...rest, present];
          // The change set must run between the very arrays of this step, since the builder checks
          // both by identity and otherwise groups all lines again.
          model = make(items, { previousModel: model, itemChanges: collectOrderItemChanges(before, items) });
          const fresh = make(items);
          expect(model).toEqual(fresh);
          const folded = new Set(fresh.groups.slice(0, 1).map(group => group.key));
          expect(selectedListItems(model, folded, true)).toEqual(selectedListItems(fresh, folded, true));

          snapshot = buildNativeProductsSnapshot(model, actions, snapshot);
          const sent = createNativeListTransaction(snapshot.rows, '{}', state);
          // Taken over even when there is nothing to send, so that the next transaction starts
          // from the latest state.
          state = sent.state;
          if (sent.transaction !== null) view.apply(sent.transaction);
          const anew = buildNativeProductsSnapshot(fresh, actions);
          // The host gets its rows as JSON text, where undefined fields vanish; the expected rows
          // make the same round trip to be comparable.
          expect(view.shown()).toEqual(JSON.parse(JSON.stringify(anew.rows)));
          expect(snapshot.targets).toEqual(anew.targets);
        }
      },
    ),
    { numRuns: 300 },
  );
});

// Two products, each with two colours of two sizes, leave a sibling at each level that must come
// back as the same object.
test('one changed line makes its own line, colour and product anew and nothing else', () => {
  const items = ['A', 'B'].flatMap(productId =>
    ['red', 'blue'].flatMap(colorId =>
      ['S', 'M'].map(sizeId => line({ id: productId + colorId + sizeId, productId, colorId, sizeId })),
    ),
  );
  const model = build(items);
  // The old line overrides all defaults, so just the quantity (1 to 5) and the amount (10 to 50)
  // differ.
  const changed = items.with(0, { ...line({ id: 'AredS' }), ...items[0], quantity: 5, amount: 50 });
  const next = build(changed, { previousModel: model, itemChanges: collectOrderItemChanges(items, changed) });
  const [a, b] = next.groups;
  expect(a).not.toBe(model.groups[0]);
  expect(b).toBe(model.groups[1]);
  expect(a?.colors[1]).toBe(model.groups[0]?.colors[1]);
  expect(a?.colors[0]?.lines[1]).toBe(model.groups[0]?.colors[0]?.lines[1]);
  // Product A now has 5 + 1 + 1 + 1 pieces for 50 + 10 + 10 + 10.
  expect(a).toMatchObject({ totalQuantityText: '8', totalAmountText: '80.00' });

  const snapshot = buildNativeProductsSnapshot(model, actions);
  const first = createNativeListTransaction(snapshot.rows, '{"a":1}', null);
  const second = buildNativeProductsSnapshot(next, actions, snapshot);
  const sent = createNativeListTransaction(second.rows, '{"a":1}', first.state);
  const { upserts, ...rest } = JSON.parse(sent.transaction ?? '');
  // The changed size alters the totals of its colour and product too, so these three rows are sent
  // and the other rows stay with the host.
  expect(upserts.map((row: NativeListRow) => row.type)).toEqual(['product', 'color', 'size']);
  expect(rest).toEqual({ reset: false, removed: [] });
  expect(createNativeListTransaction(second.rows, '{"a":1}', sent.state).transaction).toBeNull();
  expect(createNativeListTransaction(second.rows, '{"a":2}', sent.state).transaction).toBe(
    '{"reset":false,"upserts":[],"removed":[],"settings":{"a":2}}',
  );
});

// The price 12.345 is cut to 12.34, while the same number as a discount becomes 12.35. A discount
// of 150 lies beyond 100 and gives no text. The totals are 1234.5 - 1 = 1233.5 pieces and 1234.5 -
// 10 = 1,224.50 in money.
test('figures are written for the eye', () => {
  const model = build(
    [
      line({
        id: '1',
        price: 12.345,
        discount: 12.345,
        quantity: 1234.5,
        amount: 1234.5,
        is_promotion: 'TRUE',
      }),
      line({ id: '2', price: 10, discount: 150, quantity: -1, amount: -10, capability: 0, mantissa: '2' }),
    ],
    {
      displayConfig: { configType: 'CARTON_COLOR', capabilityEnabled: true },
      currencySymbol: '€',
      returnAvailabilityEnabled: true,
      defaultReturnAvailability: '2',
    },
  );
  expect(model).toMatchObject({
    layout: 'cartonColor',
    quantityLabelKey: 'number of package',
    totalQuantityText: '1233.5',
    totalAmountText: '1,224.50',
  });
  // One colour whatever it costs, and each price compared with the customer type's once.
  expect(model.groups).toMatchObject([
    {
      key: 'sale|||1|',
      returnAvailability: '2',
      colors: [
        {
          isReturn: true,
          isPromotion: true,
          lines: [
            {
              priceText: '12.34 €',
              discountText: '-12.35%',
              displayQuantityText: '1234.5 × 1',
              showComparePrice: true,
            },
            { priceText: '10 €', discountText: '', showMantissa: true, showComparePrice: true },
          ],
        },
      ],
    },
  ]);
  // A colour of this name counts as having none, so the product's name takes its place.
  const colorless = line({ id: '1', colorName: '默认', productName: 'Pullover' });
  expect(build([colorless]).groups[0]?.colors[0]?.colorName).toBe('Pullover');
  expect(build([], { orderType: 'stock-in-order' })).toMatchObject({
    groups: [],
    totalQuantityText: '0',
    totalAmountText: '0.00',
    sectionSummaries: {},
  });
});

test('a stock-in order stands by supplier and currency, each with its totals', () => {
  const from = (id: string, supplierId: string, currencyName: string) =>
    line({ id, productId: id, supplierId, supplierName: supplierId, currencyName, quantity: 600, amount: 5 });
  const { groups, sectionSummaries } = build(
    [
      from('1', 'S1', 'EUR'),
      from('2', 'S2', 'EUR'),
      from('3', 'S1', 'CNY'),
      from('4', 'S1', 'EUR'),
      from('5', '', 'EUR'),
    ],
    { orderType: 'stock-in-order', permission: { ...permission, multiStorage: false } },
  );
  expect(groups.map(group => [group.sourceItems[0]?.id, group.startsSection, group.sectionKey])).toEqual([
    ['1', true, 'default|S1_EUR'],
    ['4', false, 'default|S1_EUR'],
    ['3', true, 'default|S1_CNY'],
    ['2', true, 'default|S2_EUR'],
    ['5', false, 'default|'],
  ]);
  expect(sectionSummaries?.['S1|EUR']).toEqual({
    key: 'S1|EUR',
    headerText: 'S1 (EUR)',
    totalQuantityText: '1200',
    totalAmountText: '10.00',
  });
});

test('goods that were stored without a currency stand together, and name none', () => {
  const stored = (id: string, currencyId?: string) =>
    line({
      id,
      productId: id,
      supplierId: '9',
      supplierName: 'Zieliński',
      currencyId,
      currencyName: currencyId,
    });
  // The currency id '0' and a missing one must lead to the same summary key, else two headings
  // would appear.
  const { sectionSummaries } = build([stored('1', '0'), stored('2')], { orderType: 'stock-in-order' });
  expect(Object.values(sectionSummaries ?? {}).map(({ headerText }) => headerText)).toEqual(['Zieliński']);
});
