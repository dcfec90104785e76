/*
 * Checks how a supplier's order becomes a draft and how the draft becomes the body of a save,
 * without a server. Small detail objects are spread together into an order payload, parsed by the
 * same builder as a real scan, and turned into association rows directly from the parsed products.
 * The expectations then cover the derived values: currency, date, amounts, missing links, pictures
 * and the three kinds of body.
 */
import { installPlatformGlobals } from '#/bridge/platform';
import { saleOrderProductToAssociationRow } from '../scanInstock';
import { buildSaleOrderFromScanPayload } from '../scannedSaleOrder';
import { buildInstockDraft, buildInstockGroups } from './instockDraft';
import {
  buildSaveAccessoryInstockBySaleOrderPayload,
  buildSaveClothInstockBySaleOrderPayload,
  buildSaveInstockBySaleOrderPayload,
} from './saveInstockDraft';

beforeAll(installPlatformGlobals);

const supplier = { id: '7', comp_name: 'Ricci Knit', currency_id: '5' };
const black = { order_product_id: '71', order_color_id: '3', order_color_name: 'Nero', price: '2.5' };
/**
 * Spread over a supplier's detail, these fields make it linked to a local product and colour. They
 * hold no size, so a detail with a size name stays unlinked in that respect.
 */
const known = { product_id: '9', product_no: 'K9', color_id: '1', color_name: 'Black' };

function orderOf(details: object[], head: object = {}) {
  return buildSaleOrderFromScanPayload({ sale_order_no: 'SO-1', mapped_detail: details, ...head });
}

/**
 * Each product gets its own association row, as if the association had just been fetched; the
 * lines come back flat, in the order of the products.
 */
function linesOf(...details: object[]) {
  const saleOrder = orderOf(details);
  const associationRows = saleOrder.products.map(saleOrderProductToAssociationRow);
  return buildInstockGroups({ saleOrder, associationRows }).flatMap(({ skuLines }) => skuLines);
}

// The first usable id wins, supplier before order. Both '' and '0' count as unusable, and if
// neither side has a usable one the draft's currency stays empty.
test.each([
  [supplier, { factory_currency_id: '2' }, '5'],
  [{ ...supplier, currency_id: '' }, { factory_currency_id: '2' }, '2'],
  // Suppliers without a currency have the id 0.
  [{ ...supplier, currency_id: '0' }, { factory_currency_id: '2' }, '2'],
  [{ ...supplier, currency_id: '0' }, { factory_currency_id: '0' }, ''],
])('a stock-in is in the currency of the supplier, else of the order: %#', (supplier, head, currencyId) => {
  const saleOrder = orderOf([black], head);
  expect(buildInstockDraft({ supplier, saleOrder }).currencyId).toBe(currencyId);
});

test('a stock-in begins with the receipt, the day and the warehouse of the order', () => {
  const saleOrder = orderOf([black], { warehouse_id: '4', w_name: 'Prato' });
  expect(buildInstockDraft({ supplier, saleOrder }, 'EUROPEAN_SLASH')).toMatchObject({
    receiptNo: 'SO-1',
    instockDate: expect.stringMatching(/^\d\d\/\d\d\/\d\d$/),
    warehouseId: '4',
    warehouseName: 'Prato',
  });
});

// At a price of 2.5, 3 pieces cost 7.5. Where sum_quantity is given it counts instead of quantity:
// 24 × 2.5 = 60, not 2 × 2.5. A discount is the share that remains, so 7.5 × 0.8 = 6, and one that
// isn't a number counts as 1.
test.each([
  [{ quantity: '3' }, 7.5],
  [{ quantity: '2', sum_quantity: '24' }, 60],
  [{ quantity: '3', discount: '0.8' }, 6],
  [{ quantity: '3', discount: 'none' }, 7.5],
  // 3 × 1.115 has a remainder in binary numbers.
  [{ quantity: '3', price: '1.115' }, 3.345],
])('a line costs what the supplier takes for all its pieces: %j', (sku, amount) => {
  expect(linesOf({ ...black, ...sku })[0]?.amount).toBe(amount);
});

test('a line tells what of it is not linked yet', () => {
  const lines = linesOf(
    { ...black, ...known },
    { ...black, ...known, order_size_name: 'S' },
    { ...black, order_product_id: '72' },
  );
  // A size is missing only if the supplier names one: the first line has none and is complete, the
  // second has S without a local size. The third has no local fields, so its product and colour
  // are missing.
  expect(lines.map(line => [line.missingProduct, line.missingColor, line.missingSize])).toEqual([
    [false, false, false],
    [false, false, true],
    [true, true, false],
  ]);
});

test("a line has the picture of this company's colour, else that of the order", () => {
  const saleOrder = orderOf([{ ...black, ...known, order_product_pic: 'theirs.jpg' }]);
  const [row] = saleOrder.products.map(saleOrderProductToAssociationRow);
  // The map is keyed by local colour id, here the 1 of the linked colour. Its entry comes first,
  // then default; without a map the order's own picture remains.
  const pictureWith = (autoLinkPicMap?: Record<string, string>) =>
    buildInstockGroups({
      saleOrder,
      associationRows: row && [{ ...row, local: { ...row.local, autoLinkPicMap } }],
    })[0]?.skuLines[0]?.imageUrl;
  expect([pictureWith({ 1: 'black.jpg' }), pictureWith({ default: 'all.jpg' }), pictureWith()]).toEqual([
    'black.jpg',
    'all.jpg',
    'theirs.jpg',
  ]);
});

test('the body of a save names the goods in the terms of both companies, with what they cost here', () => {
  const saleOrder = orderOf(
    [{ ...black, ...known, quantity: '4', order_size_id: '8', order_size_name: 'S', dozen: 0 }],
    { sys_id: '501', sale_order_id: '9', lock_version: 3 },
  );
  const associationRows = saleOrder.products.map(saleOrderProductToAssociationRow);
  const draft = {
    ...buildInstockDraft({ supplier, saleOrder, associationRows }),
    freightAmount: '25',
    freightCurrencyId: '2',
    logisticsId: '30',
  };
  // The round trip drops undefined fields, as sending does, so toEqual sees exactly the keys that
  // go out. A dozen of 0 must not appear among them.
  const body = JSON.parse(JSON.stringify(buildSaveInstockBySaleOrderPayload(draft)));
  // Two currencies meet here: currency_id beside delivery_fee is the freight's 2, the one in each
  // detail is the goods' 5. The supplier's size S is kept while the local size stays empty,
  // because it isn't linked.
  expect(body).toEqual({
    sys_id: '501',
    sale_order_id: '9',
    lock_version: 3,
    factory_id: '7',
    logistics_id: '30',
    delivery_fee: '25',
    currency_id: '2',
    warehouse_id: '',
    real_arrive_date: draft.instockDate,
    comments: '',
    container_no: 'SO-1',
    detail: [
      {
        order_product_id: '71',
        order_color_id: '3',
        order_size_id: '8',
        order_size_name: 'S',
        product_no: 'K9',
        currency_id: '5',
        color_name: 'Black',
        size_name: '',
        product_id: '9',
        color_id: '1',
        size_id: '',
        quantity: 4,
        price: 2.5,
        price_list: [{ type: 1, price: '2.5' }],
      },
    ],
  });

  // The draft does carry freight and a carrier, so the empty list shows that the accessory and
  // cloth bodies leave these four keys out altogether.
  const delivery = ['logistics_id', 'delivery_fee', 'currency_id', 'warehouse_id'];
  for (const [payload, item] of [
    [buildSaveAccessoryInstockBySaleOrderPayload(draft), { accessory_id: '9', accessory_name: 'K9' }],
    [buildSaveClothInstockBySaleOrderPayload(draft), { cloth_id: '9', cloth_name: 'K9' }],
  ] as const) {
    expect(payload.detail[0]).toMatchObject(item);
    expect(Object.keys(payload).filter(key => delivery.includes(key))).toEqual([]);
  }
});

test('a price that was begun with a point alone is none', () => {
  const draft = buildInstockDraft({ supplier, saleOrder: orderOf([{ ...black, ...known }]) });
  const pricesFor = (value: string) => {
    const priceFields = [{ key: 'purchase', label: 'Purchase', kind: 'purchase' as const, value }];
    // Replaces the price fields of every row, so that the typed text alone decides what price_list
    // holds.
    const detailRows = draft.detailRows.map(row => ({ ...row, priceFields }));
    return buildSaveInstockBySaleOrderPayload({ ...draft, detailRows }).detail[0]?.price_list;
  };
  // A lone point becomes an empty price, but .5 goes out as typed, without a leading zero.
  expect(['.', '.5'].map(pricesFor)).toMatchObject([[{ price: '' }], [{ price: '.5' }]]);
});
