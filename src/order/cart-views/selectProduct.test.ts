/*
 * Tests how a pressed or newly created product gets from the selection list into the cart, and
 * which warehouse it opens in. Most tests start with openList, which enters an order of the sample
 * company, opens the product selection and builds the selection object from what the flow and the
 * cart offer. Single members of that object are then replaced to force a refusal or an outdated
 * configuration, or the sheet is closed to end its signal. The warehouse cases need no flow: they
 * hand a plain object to warehouseToOpen.
 */
import { useAppStore } from '#/store/useAppStore';
import { shirtLine } from '#standin/jest/companyCart';
import { withSampleCompany } from '#standin/jest/host';
import { openProductEntry } from '#standin/jest/productEntry';
import { addCreatedProduct, addPressedProduct, warehouseToOpen } from './selectProduct';

const company = withSampleCompany();
const shirt = '10';

async function openList(order: Parameters<typeof openProductEntry>[1] = {}) {
  const { flow, see, cart } = await openProductEntry(company, order);
  flow.openProductSelection();
  // Read after the selection has opened: this is the signal that closing the sheet aborts, as the
  // tests further down rely on.
  const signal = see().productSelectionSignal;
  return {
    cart,
    flow,
    selection: {
      live: cart().live,
      signal,
      onBeforeCartOpen: flow.prepareProductSelectionCart,
      getProductSelectionBlockedMessage: flow.getProductSelectionBlockedMessage,
    },
  };
}

test('a product that was just created comes into the cart, unless nobody knows it yet', async () => {
  const { cart, selection } = await openList();
  expect(await addCreatedProduct(selection, 'unheard of')).toBeUndefined();
  expect(await addCreatedProduct(selection, shirt)).toBe(true);
  // Quantity 0 is enough to be held by the cart, which is why the same product gives false the
  // second time.
  expect(cart().activeProduct).toMatchObject({ product: { id: shirt }, quantity: 0 });
  expect(await addCreatedProduct(selection, shirt)).toBe(false);

  // The row is written to the server after the list was opened, so the add has to fetch the record
  // by itself.
  company.server.run("INSERT INTO product (id, product_no, to_hide) VALUES (9999, 'N9999', 1)");
  expect(await addCreatedProduct(selection, '9999')).toBe(true);
});

test('a new product of a supplier whose funds lock the purchase stays out of it, though the phone has yet to hear of it', async () => {
  const { cart, selection } = await openList({
    orderType: 'stock-in-order',
    items: [shirtLine({ fundState: '1' })],
    configuration: { product_factory: 1 },
  });
  // One product shares its supplier with the shirt in the order, the other is given a different
  // one: the lock must stop the first without stopping the second.
  for (const [id, factory] of [
    ['9001', `(SELECT factory_id FROM product WHERE id = ${shirt})`],
    ['9002', '100001'],
  ]) {
    company.server.run(
      `INSERT INTO product (id, product_no, factory_id, to_hide) VALUES (${id}, 'N${id}', ${factory}, 1)`,
    );
  }
  expect(await addCreatedProduct(selection, '9001')).toBeUndefined();
  expect(useAppStore.getState().ui.toast?.message).toBe(t('supplier_product_locked'));
  // Empty although the order has a shirt line: a refused product returns before onBeforeCartOpen,
  // which would bring lines in.
  expect(cart().selectedProducts).toEqual([]);
  expect(await addCreatedProduct(selection, '9002')).toBe(true);
});

test('the configuration may change with a new product: it is read once more', async () => {
  const { cart, selection } = await openList();
  const { addProductById, latest } = cart();
  // The text matters: an error counts as outdated by its translated message, not by its class.
  const outdated = new Error(t('Data error'));
  const add = jest.fn(addProductById).mockRejectedValueOnce(outdated);
  const getProductSelectionBlockedMessage = jest
    .fn(selection.getProductSelectionBlockedMessage)
    .mockRejectedValueOnce(outdated);
  // The add takes addProductById from latest() at each attempt, so the mock has to be put in
  // there; the rest of the cart stays current.
  const live = { ...selection.live, latest: () => ({ ...latest(), addProductById: add }) };
  expect(await addCreatedProduct({ ...selection, live, getProductSelectionBlockedMessage }, shirt)).toBe(
    true,
  );
  // One failed call and one repeat for each of the two questions.
  expect(getProductSelectionBlockedMessage).toHaveBeenCalledTimes(2);
  expect(add).toHaveBeenCalledTimes(2);

  // Fails each time: after the one repeat the second error reaches the caller.
  const failing = { ...selection, getProductSelectionBlockedMessage: () => Promise.reject(outdated) };
  await expect(addCreatedProduct(failing, shirt)).rejects.toBe(outdated);
});

test('nobody is told of a product whose sheet has closed', async () => {
  const { flow, selection } = await openList();
  flow.closeProductSelection();
  const locked = { ...selection, getProductSelectionBlockedMessage: async () => 'locked' };
  expect(await addCreatedProduct(locked, shirt)).toBeUndefined();
  expect(useAppStore.getState().ui.toast?.message).not.toBe('locked');
});

test('a press whose sheet has closed adds nothing', async () => {
  const { cart, flow, selection } = await openList();
  const { getProductById } = cart();
  const item = { ...(await getProductById(shirt)), imageFileUrl: '' } as Parameters<
    typeof addPressedProduct
  >[1];
  // Not awaited, so that the sheet closes while the press is still under way.
  const press = addPressedProduct(selection, item);
  flow.closeProductSelection();
  await expect(press).rejects.toThrow('ORDER_PRODUCT_CART_REQUEST_CANCELLED');
  expect(cart().selectedProducts).toEqual([]);
});

// Columns: the case, the warehouses of the order's lines, changes to the cart, the expected
// warehouse. With lines in 3 and 2 the answer is 2, since the order of the cart's list 1, 2, 3
// decides and not that of the lines.
test.each<[string, string[], Partial<Parameters<typeof warehouseToOpen>[0]>, string]>([
  ['the default one for a new product', [], {}, '1'],
  ["the first of the cart's list that has the product", ['3', '2'], {}, '2'],
  ["a saved sale's first, though it isn't listed", ['9', '2'], { editingSalesOrder: true }, '9'],
  ['the default one where the order has it only elsewhere', ['9'], {}, '1'],
])('a product opens in %s', (_name, used, changes, expected) => {
  // Quantity 1, because lines with 0 don't count as having the product anywhere.
  const cart = {
    selectedLines: used.map(warehouseId => ({
      lineKey: warehouseId,
      warehouseId,
      productId: '5',
      quantity: 1,
      price: 1,
      discount: 0,
      amount: 1,
    })),
    getProductWarehousesWithQuantity: () => [],
    editingSalesOrder: false,
    warehouses: ['1', '2', '3'].map(id => ({
      id,
      warehouseNo: id,
      warehouseName: id,
      isDefault: id === '1',
    })),
    defaultWarehouseId: '1',
    ...changes,
  };
  expect(warehouseToOpen(cart, '5')).toBe(expected);
});
