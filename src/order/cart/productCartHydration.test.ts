/*
 * Restores order lines through `addOrderItems` and checks that the cart stands where the order
 * did, with its quantities, prices, discounts, remarks, currencies and split cartons. With
 * `restoreFromDraft` the products are made from the lines themselves; without it they are read
 * from the database. Several tests then go on as a user would, opening the product or entering a
 * quantity, to see that restored prices hold against what the server offers. The mocked
 * `executeSql` shows whether a restore queries the database, and lets one be cancelled in the
 * middle.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import { openCompanyCart, shirtLine } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';

const company = withSampleCompany();
const shirt = '10';

/**
 * A line that the server knows: `serverLineId` is what sets it apart from one that was just typed.
 */
const savedLine = (change: Partial<OrderItem> = {}) =>
  shirtLine({ id: '70', lineKey: '70', serverLineId: '70', ...change });

test('the lines of an order come back as they are, and count as no change', async () => {
  const { cart, lines } = await openCompanyCart(company, { clientDiscount: 3 });
  // The second line has the id of the saved one but no `serverLineId`, so it counts as its copy
  // and is dropped. Two lines are left of three.
  const products = await cart().addOrderItems(
    [savedLine(), shirtLine({ id: '70' }), shirtLine({ colorId: '17', colorName: 'Pink', warehouseId: '2' })],
    { restoreFromDraft: true },
  );
  expect(products.map(({ id }) => id)).toEqual([shirt, shirt]);
  expect(lines()).toEqual(['Black S 5 at 99', 'Pink S 5 at 99']);
  // The line's own discount of 10 stands, not the 3 of the client.
  expect(cart().selectedLines).toMatchObject([
    { lineKey: '70', serverLineId: '70', discount: 10, originalQuantity: 5 },
    { lineKey: 'line-1', warehouseId: '2' },
  ]);
  // Warehouse 2 gets selected because the last line outside the selected warehouse lies there.
  expect([cart().changeVersion, cart().selectedWarehouseId]).toEqual([0, '2']);
  // The server isn't asked until the product is opened.
  expect(cart().hasPendingStorageRequest).toBe(false);
});

test('a saved line that was deleted can be filled again, with the stock that it gives back', async () => {
  // Just the first of these can come back: 71 lies in a warehouse that the user may not sell from,
  // 72 has a size without a stock row, and 73 belongs to another product.
  const originalItems = [
    savedLine(),
    savedLine({ id: '71', serverLineId: '71', warehouseId: '4' }),
    savedLine({ id: '72', serverLineId: '72', sizeId: '3' }),
    savedLine({ id: '73', serverLineId: '73', productId: '11' }),
  ];
  const { cart, lines } = await openCompanyCart(company, {
    editableSalesOrderItems: originalItems.slice(0, 1),
  });
  const products = await cart().addOrderItems([], {
    originalItems,
    restoreFromDraft: true,
    restoreProductId: shirt,
  });
  // The product is restored, but its line has quantity 0 and so isn't among the filled ones.
  expect([products.length, lines()]).toEqual([1, []]);
  await cart().addProductById(shirt, undefined, { quantity: 0 });
  const [row] = cart().activeProduct?.skuRows.filter(({ orderItemKey }) => orderItemKey) ?? [];
  expect(row).toMatchObject({ sizeName: 'S', stock: 12, originalQuantity: 5 });
  // The stock of 12 and the 5 that the saved line gives back allow 17.
  cart().setSkuQuantity(shirt, row?.key ?? '', 17);
  expect(cart().selectedLines).toMatchObject([{ serverLineId: '70', quantity: 17, price: 99 }]);
});

test('a line that names its product by number alone joins it; one that names none stays away', async () => {
  const unnamed = { productId: undefined, productNo: ' N26010 ' };
  const ofSupplier = { productId: undefined, productNo: undefined, orderProductId: '5' };
  const items = [
    shirtLine(unnamed),
    shirtLine({ id: 'line-2', ...ofSupplier }),
    shirtLine({ productId: '11' }),
  ];
  // The two types take different ways to the same result: the draft looks up ids by number before
  // anything else, the purchase reads the product of each line. The number is trimmed in both.
  for (const orderType of ['sales-order', 'stock-in-order'] as const) {
    const { cart } = await openCompanyCart(company, { orderType });
    const restoreFromDraft = orderType === 'sales-order';
    const products = await cart().addOrderItems(items, { restoreFromDraft });
    expect(products.map(({ id }) => id)).toEqual([shirt, '11']);
  }

  const { cart, executeSql } = await openCompanyCart(company);
  // Opening the cart has run queries of its own, which must not count below.
  executeSql.mockClear();
  // Given together, id and number already answer what the database would be asked for.
  const options = { restoreFromDraft: true, restoreProductId: shirt, restoreProductNo: 'N26010' };
  expect(await cart().addOrderItems(items, options)).toMatchObject([{ id: shirt }]);
  expect(executeSql).not.toHaveBeenCalled();
  expect(await cart().addOrderItems([], options)).toEqual([]);
});

test('a return keeps remark and availability of each line; a purchase each currency', async () => {
  const returned = await openCompanyCart(company, {
    orderType: 'return-order',
    returnAvailabilityEnabled: true,
  });
  const torn = { is_use: '2', productRemark: 'torn' };
  // Both lines are the same shirt, and one is saved. Availability and remark keep the second from
  // being taken for a copy of the first.
  await returned.cart().addOrderItems([savedLine({ is_use: '1', productRemark: '' }), shirtLine(torn)], {
    restoreFromDraft: true,
  });
  expect(returned.cart().selectedLines).toMatchObject([{ is_use: '1', productRemark: '' }, torn]);

  const supplier = { supplierId: '100003', supplierName: 'Tex' };
  const euros = { ...supplier, currencyId: '2', currencySymbol: '€' };
  const renminbi = { ...supplier, currencyId: '1', currencySymbol: '￥' };
  const purchase = await openCompanyCart(company, { orderType: 'stock-in-order', ...euros });
  // Here the currency alone tells the typed line from the saved one.
  await purchase.cart().addOrderItems([savedLine(renminbi), shirtLine(euros)], { restoreFromDraft: true });
  expect(purchase.cart().selectedLines).toMatchObject([renminbi, euros]);
});

test('both halves of a carton come back, the one without a line at the price of the other', async () => {
  const cartonSplit = {
    groupKey: 'carton::carton-split::4+8',
    parentSkuKey: 'carton',
    parentOrderItemKey: '60',
    parentCapability: 12,
    siblingCapability: 8,
  };
  // A carton of 12 split into 4 and 8. Restored alone, this half brings the row of 8 along at its
  // own price of 99; with `other` in the order the row of 8 costs 90.
  const half = shirtLine({ capability: 4, cartonSplit });
  const other = shirtLine({
    id: 'line-2',
    capability: 8,
    price: 90,
    cartonSplit: { ...cartonSplit, siblingCapability: 4 },
  });
  for (const [items, prices] of [
    [[half], [99, 99]],
    [
      [half, other],
      [99, 90],
    ],
  ] as const) {
    const { cart } = await openCompanyCart(company);
    await cart().addOrderItems(items, { restoreFromDraft: true });
    const [product] = cart().selectedProducts;
    expect(product?.skuRows.map(({ capability }) => capability)).toEqual([4, 8]);
    expect(product?.skuRows.map(({ key }) => product.skuPrices[key])).toEqual(prices);
  }
});

test('what the server has told is used again, but the prices of the order stand', async () => {
  const { cart, settled } = await openCompanyCart(company, { clientId: '1' });
  await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
  await settled();
  // Clearing empties the cart but not what the server has told, which the restore below picks up.
  cart().clear();
  await cart().addOrderItems([shirtLine()], { restoreFromDraft: true, useCachedNetworkData: true });
  const { skuRows = [], saleInfo } = cart().activeProduct ?? {};
  // Twelve rows and four price options come from the server's earlier answer, the price of 99 from
  // the line.
  expect([skuRows.length, saleInfo?.price, saleInfo?.priceOptions.length]).toEqual([12, 99, 4]);
  await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
  await settled();
  expect(cart().selectedLines).toMatchObject([{ price: 99, discount: 10, stock: 12 }]);
  expect(cart().activeProduct?.skuRows).toHaveLength(12);
});

test('a restore that nobody wants any more changes nothing', async () => {
  const { cart, executeSql } = await openCompanyCart(company, { orderType: 'stock-in-order' });
  const closing = new AbortController();
  // Without `restoreFromDraft` the product is read from the database, and the signal is aborted
  // during that read.
  executeSql.mockImplementationOnce(async () => {
    closing.abort();
    return [];
  });
  const restore = () => cart().addOrderItems([shirtLine()], { signal: closing.signal });
  await expect(restore()).rejects.toThrow('ORDER_PRODUCT_CART_REQUEST_CANCELLED');
  // The signal is aborted already, so this one ends before it reads anything.
  await expect(restore()).rejects.toThrow('ORDER_PRODUCT_CART_REQUEST_CANCELLED');
  expect(cart().selectedProducts).toEqual([]);
});

test.each(['pre-order', 'stock-in-order'] as const)(
  'in a %s further sizes cost what the lines of the product do',
  async orderType => {
    // False for a pre-order, and spreading false adds nothing.
    const supplier = orderType === 'stock-in-order' && { supplierId: '100003', currencyId: '2' };
    const { cart, settled, lines } = await openCompanyCart(company, { orderType, ...supplier });
    await cart().addOrderItems([shirtLine({ ...supplier })], { restoreFromDraft: true });
    cart().showAllSkuRows();
    await cart().addProductById(shirt, undefined, { quantity: 0, refreshNetwork: true });
    await settled();
    const other = cart().activeProduct?.skuRows.find(({ sizeName }) => sizeName === 'XS');
    cart().addSkuQuantity(shirt, other?.key ?? '');
    // The refresh has brought the server's offer by now, yet the new size follows the restored
    // line in price and discount.
    expect(lines()).toEqual(['Black S 5 at 99', 'Black XS 1 at 99']);
    expect(cart().selectedLines.map(({ discount }) => discount)).toEqual([10, 10]);
  },
);
