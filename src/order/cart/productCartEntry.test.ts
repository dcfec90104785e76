/*
 * Opens a cart on a sample company and checks what adding a product does to the order's lines,
 * prices, stock notices and warehouse. Two ways of adding are played through: picking a product
 * with quantity 0 and then filling its rows, and `scan`, which puts a quantity on a line at once.
 * Tests read the cart anew through `cart()`, and `lines()` gives the filled lines as short texts
 * such as 'Black S 7 at 99'. Where prices come from the server, `settled()` waits for them, and
 * `company.server.behave` makes a route fail until it is called again without an answer.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderType } from '#/order/lines/saleInfo';
import { sampleProduct } from '#standin/jest/cart';
import { openCompanyCart } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import type { OrderProductCartContext } from './cartSettings';
import type { CartAddProductOptions, OrderProductCart } from './OrderProductCart';
import { OrderProductCartQueryInvalidatedError } from './orderProductCartErrors';

/** In Prato 60, 12 and 46 black ones, 30, 19 and 32 pink ones; packs hold 1, 2, 2 and 1 of their sizes. */
const shirt = '10';
const black = '1';
const pink = '17';
const small = '2';
const xxl = '6';

/**
 * Five at 99 make the amount of 495. The price differs from the 151 that the server quotes, so a
 * line shows which of the two was used.
 */
const line: OrderItem = {
  id: 'line-1',
  productId: shirt,
  productNo: 'N26010',
  warehouseId: '1',
  colorId: black,
  colorName: 'Black',
  sizeId: small,
  sizeName: 'S',
  quantity: 5,
  price: 99,
  priceText: '',
  discount: 0,
  amount: 495,
};

const company = withSampleCompany();

/** As the barcode scanner adds. */
function scan(cart: OrderProductCart, options: CartAddProductOptions) {
  // The options are spread last, so a test can override any of these defaults, as the pack scan
  // does with `quantity: 10`. Stock limits a scan in a sales order alone, unless the options say
  // otherwise.
  return cart.addProductById(shirt, undefined, {
    quantity: 1,
    incrementExistingSku: true,
    requireExactSkuMatch: true,
    skipNetworkRefresh: true,
    limitByStock: cart.orderType === 'sales-order',
    ...options,
  });
}

test('a picked product shows its rows, and is sold at the price of the server', async () => {
  const { cart, settled, lines } = await openCompanyCart(company, { clientId: '1' });
  const picked = await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
  // Picking with quantity 0 opens the product but does not change the order, so `changeVersion` is
  // still 0.
  expect([picked?.productNo, cart().changeVersion]).toEqual(['N26010', 0]);
  expect(cart().activeProduct?.skuRows).toHaveLength(12);
  // The price has to be there first: a quantity entered without one stays out of the lines, as a
  // later test shows.
  await settled();
  for (const { key } of cart().activeProduct?.skuRows.slice(0, 2) ?? []) cart().addSkuQuantity(shirt, key);
  expect(lines()).toEqual(['Black XS 1 at 151', 'Black S 1 at 151']);
  expect(cart().getProductSaleHistory(shirt)?.items).not.toHaveLength(0);
});

test.each<[OrderType, CartAddProductOptions['barcodeTarget']]>([
  ['sales-order', 'sku'],
  ['sales-order', 'single'],
  ['return-order', 'sku'],
  ['return-order', undefined],
  ['pre-order', 'sku'],
  ['pre-order', undefined],
  ['stock-in-order', 'sku'],
  ['stock-in-order', undefined],
])(
  '%s: a scan (%s) adds to the line that the order has, and the same code again',
  async (orderType, barcodeTarget) => {
    // Goes into both the order and its line, so that the purchase and what it restores name the
    // same supplier and currency.
    const supplier = { supplierId: '100003', currencyId: '2' };
    const { cart, lines } = await openCompanyCart(company, {
      orderType,
      ...(orderType === 'stock-in-order' && supplier),
    });
    const isStockIn = orderType === 'stock-in-order';
    // A purchase is restored without `restoreFromDraft`, so its product is read from the database;
    // for the other types the line itself supplies the product.
    await cart().addOrderItems([isStockIn ? { ...line, ...supplier } : line], {
      restoreFromDraft: !isStockIn,
    });
    cart().showAllSkuRows();
    const code = { barcodeTarget, colorId: black, sizeId: small, confirmedPrice: 99 };
    await scan(cart(), code);
    await scan(cart(), code);
    // The five of the line and one for each of two scans make 7. The key `line-1` proves that the
    // scans went to the restored line and opened no second one.
    expect(lines()).toEqual(['Black S 7 at 99']);
    expect(cart().selectedLines).toMatchObject([{ lineKey: 'line-1' }]);
  },
);

test('a purchase takes the price of its supplier, named by the order or by the product itself', async () => {
  // Opens a cart of its own for each purchase, waits for the price and then enters one piece in
  // the first row. The result is the cart as it stood at that moment.
  const purchase = async (context: OrderProductCartContext, product = shirt) => {
    const opened = await openCompanyCart(company, { orderType: 'stock-in-order', ...context });
    await opened.cart().addProductById(product, undefined, { quantity: 0, refreshNetwork: true });
    await opened.settled();
    const [row] = opened.cart().activeProduct?.skuRows ?? [];
    opened.cart().addSkuQuantity(product, row?.key ?? '');
    return opened.cart();
  };
  const named = await purchase({ supplierId: '100003', currencyId: '1', currencySymbol: '￥' });
  expect(named.selectedLines).toMatchObject([{ price: 294.45, currencyId: '1', currencySymbol: '￥' }]);
  // Where supplier 100009 leads to no price, the piece is still entered, at 0, and the line keeps
  // the supplier that the order names.
  const unknown = await purchase({ supplierId: '100009', currencyId: '3' });
  expect(unknown.selectedLines).toMatchObject([{ price: 0, supplierId: '100009' }]);

  // Its supplier has no currency.
  const [{ id: blouse } = {}] = company.server.rows("SELECT id FROM product WHERE product_no = 'K26041'");
  // The query may give the id as a number, while the cart takes product ids as text.
  const openly = await purchase({ currencyId: '2', currencySymbol: '€' }, String(blouse));
  expect(openly.selectedLines).toMatchObject([{ currencyId: '2', currencySymbol: '€' }]);
  expect(openly.selectedLines[0]?.price).toBeGreaterThan(0);

  // The order's own currency is another than the supplier's.
  const own = await purchase({ currencyId: '3' });
  const [bought] = own.selectedLines;
  expect(bought).toMatchObject({ supplierId: '100003', quantity: 1 });
  // The bought line goes back into the emptied cart under another id and is then scanned with a
  // confirmed price of 0. The scan must raise the quantity from 1 to 2 and leave key, currency and
  // price of the line alone.
  own.clear();
  await own.addOrderItems([{ ...line, ...bought, id: 'line-1', priceText: '' }]);
  await scan(own, { barcodeTarget: 'sku', colorId: black, sizeId: '1', confirmedPrice: 0 });
  // `own` was taken before the cart was cleared, so what came after is read through `latest()`.
  expect(own.latest().selectedLines).toMatchObject([
    { lineKey: bought?.lineKey, currencyId: bought?.currencyId, price: bought?.price, quantity: 2 },
  ]);
});

test('a scanned product or colour adds its packs, as far as the stock goes', async () => {
  const { cart, lines } = await openCompanyCart(company);
  await scan(cart(), { barcodeTarget: 'color', colorId: pink });
  // One pack is 1 XS, 2 S, 2 L and 1 XXL. Pink has no XXL in stock, so that size is left out, and
  // this alone raises no notice.
  expect(lines()).toEqual(['Pink XS 1 at 151', 'Pink S 2 at 151', 'Pink L 2 at 151']);
  expect(cart().stockAdjustmentNotice).toBeNull();
  // Ten packs want 10 XS, 20 S, 20 L and 10 XXL of a colour. Black S stops at its stock of 12.
  // Pink S would come to 2 + 20 = 22 and stops at 19, while pink L does reach 22, since 32 are
  // there.
  await scan(cart(), { barcodeTarget: 'product', quantity: 10 });
  expect(lines()).toEqual([
    'Black XS 10 at 151',
    'Black S 12 at 151',
    'Black XXL 10 at 151',
    'Pink XS 11 at 151',
    'Pink S 19 at 151',
    'Pink L 22 at 151',
    'Old rose XS 10 at 151',
    'Old rose S 14 at 151',
    'Old rose L 20 at 151',
    'Old rose XXL 10 at 151',
  ]);
  // Size S was cut short in three colours, so the notice speaks of several sizes at once.
  expect(cart().stockAdjustmentNotice).toMatchObject({ productNo: 'N26010', isManySizeInfo: true });
});

test('a scan that finds nothing to sell says why, and leaves the order as it is', async () => {
  const { cart, lines } = await openCompanyCart(company);
  const onBarcodeQuantityUnavailable = jest.fn();
  const sku = { barcodeTarget: 'sku', colorId: black, sizeId: small, onBarcodeQuantityUnavailable } as const;
  // Takes the whole stock of 12 and reports nothing. The next scan of the same code finds none
  // left and reports the maximum of 12.
  await scan(cart(), { ...sku, quantity: 12 });
  await scan(cart(), sku);
  // Neither pink XXL nor black in size 3 has stock to begin with, so these two report that they
  // are out of stock instead of naming a maximum.
  await scan(cart(), { ...sku, colorId: pink, sizeId: xxl });
  await scan(cart(), { ...sku, barcodeTarget: 'single', sizeId: '3' });
  expect(onBarcodeQuantityUnavailable.mock.calls).toEqual([
    [`${t('max.')}12${t('pice')}`],
    [t('scanned_barcodes_are_out_of_stock')],
    [t('scanned_barcodes_are_out_of_stock')],
  ]);
  expect(lines()).toEqual(['Black S 12 at 151']);

  // `scan` sets no stock limit for a purchase, so the missing size isn't a matter of stock here:
  // the code matches no row, and the add rejects instead of calling back.
  const purchase = await openCompanyCart(company, { orderType: 'stock-in-order' });
  const unknown = scan(purchase.cart(), { barcodeTarget: 'sku', colorId: black, sizeId: '3' });
  await expect(unknown).rejects.toThrow('ORDER_BARCODE_SKU_MISMATCH');
  expect(purchase.cart().selectedProducts).toEqual([]);
});

test('what was entered while its price was on the way gets that of the scan', async () => {
  const { cart, lines } = await openCompanyCart(company, { clientId: '1' });
  // From here on the pick brings rows but no price. With quantity 0 that is no error.
  company.server.behave('/App/saleStorage', { status: 0 });
  await cart().addProductById(shirt, undefined, { quantity: 0 });
  cart().addSkuQuantity(shirt, cart().activeProduct?.skuRows[0]?.key ?? '');
  // The piece is remembered, but it is no line yet, because a line needs a price.
  expect([lines(), cart().hasUnpricedQuantities]).toEqual([[], true]);
  await scan(cart(), { barcodeTarget: 'sku', colorId: pink, sizeId: small, confirmedPrice: 140 });
  company.server.behave('/App/saleStorage');
  // The confirmed 140 counts for the product, not just for the scanned row, so the waiting black
  // piece becomes a line at 140 too.
  expect([lines(), cart().hasUnpricedQuantities]).toEqual([['Black XS 1 at 140', 'Pink S 1 at 140'], false]);
});

test('without a price of the server nothing is sold', async () => {
  const { cart } = await openCompanyCart(company, { clientId: '1' });
  company.server.behave('/App/saleStorage', { status: 0, info: 'Busy' });
  const add = () => cart().addProductById(shirt, undefined, { quantity: 1 });
  // With a quantity the add can't do without a price and rejects, unlike a pick with quantity 0.
  // It must leave neither product nor change behind, so that the same call can simply be repeated.
  await expect(add()).rejects.toThrow(t('data_acquisition_failed_please_check_the_network'));
  expect([cart().selectedProducts, cart().changeVersion]).toEqual([[], 0]);
  company.server.behave('/App/saleStorage');
  await add();
  expect(cart().selectedLines).toMatchObject([{ price: 151, quantity: 1 }]);
});

test('an add that nobody wants any more changes nothing', async () => {
  const { cart, configure, executeSql } = await openCompanyCart(company);
  const closing = new AbortController();
  // Replaces the next query alone and lets something happen while the add is waiting for it, so
  // that the change falls in the middle of the add.
  const whileReading = (happens: () => void) =>
    executeSql.mockImplementationOnce(async () => {
      happens();
      return [];
    });
  whileReading(() => closing.abort());
  const closed = cart().addProductById(shirt, undefined, { quantity: 0, signal: closing.signal });
  await expect(closed).rejects.toThrow('ORDER_PRODUCT_CART_REQUEST_CANCELLED');

  // Another client and another inventory scope arrive during the read. What the add has read
  // belongs to the order before, so it must not reach this one.
  whileReading(() => configure({ clientId: '2' }, { inventoryScopeKey: 'other' }));
  const ofOtherOrder = cart().addProductById(shirt, undefined, { quantity: 0 });
  await expect(ofOtherOrder).rejects.toThrow(OrderProductCartQueryInvalidatedError);
  expect(cart().selectedProducts).toEqual([]);

  // The configuration was only loaded anew.
  whileReading(() => configure({ clientId: '2' }, { inventoryScopeKey: 'newer' }));
  // The client is the same as before and just the scope key differs. The add goes through,
  // although its first query was answered without rows.
  expect(await cart().addProductById(shirt, undefined, { quantity: 0 })).toMatchObject({ id: shirt });
});

test('warehouses that could not be read are asked for again with the next refresh', async () => {
  // So that nothing but the cart waits.
  await company.host.sql('SELECT 1');
  jest.useFakeTimers();
  const bridge = company.host.modules.AppHostBridge as { call(...args: unknown[]): Promise<unknown> };
  // Taken before the spy is set; read from the bridge later, it would be the mock calling itself.
  const { call } = bridge;
  let isLocked = true;
  // Runs on the fake clock, which is already in place.
  setTimeout(() => {
    isLocked = false;
  }, 2000);
  jest
    .spyOn(bridge, 'call')
    .mockImplementation((...args) => (isLocked ? Promise.reject(new Error('locked')) : call(...args)));
  try {
    const { cart } = await openCompanyCart(company);
    expect(cart().selectedWarehouseId).toBe('1');
  } finally {
    // Undone even when the test fails, so that later tests get the real clock and the real bridge
    // back.
    jest.useRealTimers();
    jest.restoreAllMocks();
  }
});

test('users sell from their own warehouses, and an add selects its warehouse', async () => {
  const { cart } = await openCompanyCart(company);
  const elsewhere = cart().addProductById(shirt, undefined, { warehouseId: '4' });
  await expect(elsewhere).rejects.toThrow(t('no_warehouse_permission'));
  await scan(cart(), { barcodeTarget: 'sku', colorId: black, sizeId: '4', warehouseId: '2' });
  // The cart starts in warehouse 1. The add moves the selection to 2, and the stock of 23 is the
  // one kept there.
  expect(cart().selectedWarehouseId).toBe('2');
  expect(cart().selectedLines).toMatchObject([{ warehouseName: 'Milano showroom', stock: 23 }]);
});

test('a product is found by its id or its number; what the phone has not got yet can not be sold', async () => {
  const { cart } = await openCompanyCart(company);
  const known = await cart().getProductByNo(' N26010 ');
  expect(known).toMatchObject({ id: shirt, price: 151, supplierId: '100003' });
  // '10' is the id of the shirt, not its number, so the search by number doesn't find it. An
  // unknown id gives null as well, not an error.
  expect([await cart().getProductByNo(shirt), await cart().addProductById('9999')]).toEqual([null, null]);
  // Here the caller brings the product along, so it counts as known, and having no rows to sell is
  // a failure.
  const withoutRows = cart().addProductById('9999', { ...sampleProduct, id: '9999' });
  await expect(withoutRows).rejects.toThrow(t('data_acquisition_failed_please_check_the_network'));
});

describe('a company that sells by the carton', () => {
  const cartons = withSampleCompany({ sale: { storage_format: '2' } });
  const configuration = {
    sale: { color: '1', size: '1', storage_format: '2' },
    instock: { color: '1', size: '1', storage_format: '2' },
    quantity_format: '2',
    quantity_length: '2',
  };

  test('asks which one when the code fits several, and keeps to whole pieces', async () => {
    const { cart, lines } = await openCompanyCart(cartons, {}, configuration);
    const onBarcodeManualQuantityRequired = jest.fn();
    const onBarcodeQuantityUnavailable = jest.fn();
    const code = {
      barcodeTarget: 'single',
      colorId: black,
      onBarcodeManualQuantityRequired,
      onBarcodeQuantityUnavailable,
    } as const;
    await scan(cart(), { ...code, sizeId: small });
    // Several cartons fit this size, so the scan calls back once, without arguments, and adds
    // nothing.
    expect([lines(), onBarcodeManualQuantityRequired.mock.calls]).toEqual([[], [[]]]);
    await scan(cart(), { ...code, sizeId: '1' });
    // A carton of this size holds 10 pieces, so a quarter of it would be 2.5. That is refused, and
    // the one carton from the scan before stays.
    await scan(cart(), { ...code, sizeId: '1', quantity: 0.25 });
    expect(onBarcodeQuantityUnavailable.mock.calls).toEqual([[t('Box Amount Specs Error')]]);
    expect(lines()).toEqual(['Black XS 1 at 151']);
    // The price is for a piece: one carton of 10 at 151 makes 1510.
    expect(cart().selectedLines).toMatchObject([{ capability: 10, amount: 1510 }]);
  });

  test('keeps the carton that the user has described when the product is scanned', async () => {
    const { cart, lines } = await openCompanyCart(cartons, { orderType: 'stock-in-order' }, configuration);
    await cart().addProductById(shirt, undefined, { quantity: 0 });
    const [row] = cart().activeProduct?.skuRows ?? [];
    // Describes a carton of 7 by copying a row that the product has, and puts three of them in the
    // order.
    if (row) cart().addCartonSpecification(shirt, { ...row, capability: 7, quantity: 3 });
    await scan(cart(), { barcodeTarget: 'sku', colorId: pink, sizeId: small, confirmedPrice: 5 });
    // Prices are cut off the texts, since this test is about which cartons are left.
    expect(lines().map(text => text.replace(/ at .*/, ''))).toEqual(['Black XS 3', 'Pink S 1']);
    expect(cart().activeProduct?.skuRows.some(({ capability }) => capability === 7)).toBe(true);
  });
});

test('products are the same until they change, also those that only other warehouses have', async () => {
  const { cart } = await openCompanyCart(company);
  await cart().addOrderItems([line], { restoreFromDraft: true, selectedWarehouseId: '2' });
  const { selectedProducts } = cart();
  cart().setOrderLines({});
  // `toBe` asks for the very same object. Setting the order's lines touches no product, so whoever
  // watches the products must not see a change.
  expect(cart().selectedProducts).toBe(selectedProducts);
});
