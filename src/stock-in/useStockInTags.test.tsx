/*
 * Drives the useStockInTags hook together with an order document and a simulated host that has a
 * tag reader. openOrder connects the two: changes of the order are passed to the hook, and tags
 * that the hook books appear in the order's draft. The tests then press, scan and choose
 * suppliers, and judge the result by the order's lines, the sounds the host was asked to play and
 * the state of the controls.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { useAppStore } from '#/store/useAppStore';
import { epcOf } from '#standin/company/tags';
import { withDocumentPhone } from '#standin/jest/documentPhone';
import { withSampleCompany } from '#standin/jest/host';
import { stockInOf } from './stockInModule';
import { stockInOrderConfig } from './stockInOrderConfig';
import { useStockInTags } from './useStockInTags';

const company = withSampleCompany({ product_factory: '0' });
const { createDocumentPhone } = withDocumentPhone(company, '/Instock');
const supplierOf = (id: string) => ({ id, comp_name: `Supplier ${id}`, currency_id: '1' });
/**
 * Taken from the host's log of calls, so it covers all sounds since the log was last emptied.
 */
const sounds = () =>
  company.host.calls
    .filter(({ module, method }) => module === 'StockInRfidSound' && method === 'play')
    .map(({ args }) => args[0]);
const toast = () => useAppStore.getState().ui.toast?.message;

/** The stock-in of a screen, and its tags. */
async function openOrder() {
  company.host.rfid.connect();
  // Emptied before the hook is rendered, so that the sounds of a test start at none.
  company.host.calls.length = 0;
  const { result } = renderHook(() => useStockInTags('create', {}), { wrapper: AppFixedConfigProvider });
  const order = createDocumentPhone(stockInOrderConfig).open();
  // The hook learns of the order only through onOrderChange, so the test has to report each state,
  // as a screen would.
  const tell = () => {
    const { mode, getDraft, handleDraftChange: onDraftChange } = order.see();
    act(() => result.current.controls.onOrderChange({ mode, getDraft, onDraftChange }));
  };
  await act(() => order.ready());
  // Put off with setImmediate so that the hook is told after the page's notification has run, not
  // in the middle of it.
  order.page.subscribe(() => setImmediate(tell));
  tell();
  const tags = () => result.current;
  await waitFor(() => expect(tags().controls.isReaderShown).toBe(true));
  return {
    ...order,
    tags,
    // The reader must be at rest when this is called: a press while it runs stops it and opens no
    // supplier choice.
    async scanFrom(supplier: string) {
      await act(async () => tags().controls.onScanPress());
      expect(tags().supplierPopup.visible).toBe(true);
      await act(async () => tags().supplierPopup.onSelect(supplierOf(supplier)));
      await waitFor(() => expect(tags().controls.isScanning).toBe(true));
    },
    read: (...epcs: string[]) => act(async () => void company.host.rfid.read(...epcs)),
    // One entry for each line: the supplier's id, followed by the line's tags.
    lines: () => order.see().draft.items.map(({ supplierId, epcTags }) => [supplierId, ...(epcTags ?? [])]),
  };
}

test('tags belong to the supplier who was chosen when they were read, also if they are booked later', async () => {
  // Two pieces of the same goods: the tags differ in the last number alone.
  const [first = '', second = ''] = [1, 2].map(piece => epcOf(10, 1, 2, piece));
  const { scanFrom, read, tags, lines } = await openOrder();
  await scanFrom('100010');
  await read(first, first);
  // Before the batch has gone out.
  await act(async () => tags().controls.onScanPress());
  await scanFrom('100015');
  // The first tag is already booked to 100010 and stays there, so only the second goes to 100015.
  // That makes two sounds for four reads.
  await read(first, second);
  await waitFor(() =>
    expect(lines()).toEqual([
      ['100010', first],
      ['100015', second],
    ]),
  );
  expect(sounds()).toEqual(['add', 'add']);

  // From here on, reading takes goods out.
  await act(async () => tags().controls.onSubtractionChange(true));
  await waitFor(() => expect(tags().controls.isSubtracting).toBe(true));
  await waitFor(() => expect(company.host.rfid.state().scanning).toBe(true));
  // Piece 3 was never in the order, so it changes nothing and is silent. The second tag is removed
  // once, though it is read twice, and reading it again later gives no further sound.
  await read(epcOf(10, 1, 2, 3), second, second);
  await waitFor(() => expect(lines()).toEqual([['100010', first]]));
  await read(second);
  expect(sounds()).toEqual(['add', 'add', 'subtract']);
});

test('a tag that the server doesn’t know may be read again once the reader is started anew', async () => {
  const { scanFrom, read, tags, lines } = await openOrder();
  const known = epcOf(10, 1, 2, 1);
  // In the first round both tags are new and sound, while the repeated FOREIGN is silent. In the
  // second the known tag is already in the order, so the one sound comes from FOREIGN, which the
  // restart has made readable again.
  for (const sounding of [['add', 'add'], ['add']]) {
    company.host.calls.length = 0;
    await scanFrom('100010');
    await read(known, 'FOREIGN');
    await waitFor(() => expect(lines()).toEqual([['100010', known]]));
    await read('FOREIGN');
    expect(sounds()).toEqual(sounding);
    // Stops the reader, so that the next round starts it anew.
    await act(async () => tags().controls.onScanPress());
  }
});

test('the host’s test tag stands for many', async () => {
  // The host may send the switch as a text and the trigger with spaces and in small letters; T1
  // still matches. It counts as three tags, and reading it twice doesn't make six.
  const settings = { enabled: '1', quantity: 3, triggerEpc: ' t1 ' };
  company.host.answer('AppRfidBulkScanTest', 'getSettings', () => settings);
  const { scanFrom, read, tags } = await openOrder();
  await scanFrom('100010');
  await read('T1', 'T1');
  await waitFor(() => expect(tags().controls.exceptionCount).toBe(3));
  expect(sounds()).toHaveLength(3);

  const single = { singleScanEnabled: 1, singleScanEpc: epcOf(10, 1, 2, 4) };
  // With the batch switched off and a single tag set, T1 and T2 together add only one sound.
  act(() => company.host.emit('AppRfidBulkScanTestChanged', { ...settings, enabled: 0, ...single }));
  await read('T1', 'T2');
  expect(sounds()).toHaveLength(4);
  act(() => company.host.emit('AppRfidBulkScanTestChanged', { ...settings, quantity: 2001, ...single }));
  await read('T1');
  expect(sounds()).toHaveLength(5);
});

test('goods of a supplier who has been paid are settled', async () => {
  const { change, see, tags } = await openOrder();
  // A fundState of '1' marks the line's supplier as paid, which blocks further goods from 100010.
  const line = { id: '1', supplierId: '100010', fundState: '1', price: 1, priceText: '', quantity: 1 };
  act(() => change({ items: [{ ...line, discount: 0, amount: 1 }] }));
  await waitFor(() => expect(see().draft.items).toHaveLength(1));
  await act(async () => tags().controls.onScanPress());
  expect(toast()).toBe(t('supplier_product_locked'));
  expect(tags().supplierPopup.visible).toBe(false);

  const enterProducts = jest.fn();
  // Not awaited, as the supplier is chosen only in the next steps. Choosing the paid supplier
  // leaves the choice open; another one closes it and lets the products be entered.
  act(() => void tags().controls.onBeforeProductSelection(enterProducts));
  await act(async () => tags().supplierPopup.onSelect(supplierOf('100010')));
  expect(tags().supplierPopup.visible).toBe(true);
  await act(async () => tags().supplierPopup.onSelect(supplierOf('100015')));
  expect(tags().supplierPopup.visible).toBe(false);
  await waitFor(() =>
    expect(enterProducts.mock.calls).toEqual([
      [{ supplierId: '100015', supplierName: 'Supplier 100015', currencyId: '1' }],
    ]),
  );
});

test('the trigger does nothing until the order is there', async () => {
  company.host.rfid.connect();
  // Rendered without openOrder, so onOrderChange is never called and the hook has no order,
  // although the reader is shown.
  const { result } = renderHook(() => useStockInTags('edit', {}), { wrapper: AppFixedConfigProvider });
  await waitFor(() => expect(result.current.controls.isReaderShown).toBe(true));
  await act(async () => company.host.rfid.pressTrigger());
  expect(result.current.supplierPopup.visible).toBe(false);
});

test('tags change nothing in a production order, also if the reader runs already', async () => {
  const { scanFrom, read, see, change, tags, lines } = await openOrder();
  const { rfid } = company.host;
  // Both calls set the same relationId, so it is the instockType alone that locks the tags with
  // '3' and frees them with '0'.
  const become = (instockType: string) => {
    const { document } = see().draft;
    const stockIn = { ...stockInOf(see().draft), instockType, relationId: '7' };
    act(() => change({ document: { ...document, modules: { ...document.modules, stockIn } } }));
  };
  await scanFrom('100010');
  become('3');
  await waitFor(() => expect(rfid.state().scanning).toBe(false));
  await read(epcOf(10, 1, 2, 1));
  // The reader's own trigger and the button on the screen are separate ways to start, and both
  // have to be refused.
  for (const press of [rfid.pressTrigger, tags().controls.onScanPress]) await act(async () => press());
  expect(tags().supplierPopup.visible).toBe(false);
  expect(lines()).toEqual([]);

  become('0');
  await waitFor(() => expect(tags().controls.isReaderShown).toBe(true));
  await act(async () => rfid.pressTrigger());
  expect(tags().supplierPopup.visible).toBe(true);
});

test('a save waits for goods that are being taken over, and stops when they can’t be had', async () => {
  const { tags, lines } = await openOrder();
  const sources = [{ epcList: ['A1'], quantity: 1 }];
  const sizes = [{ sizeName: 'S', linkedSizeId: '2', quantity: 1, sources }];
  const colors = [{ colorName: 'Black', linkedColorId: '1', quantity: 1, sizes }];
  const goods = [{ productNo: 'S7', linkedProductNo: 'C26003', quantity: 1, colors }];
  // Stands for the save button: beforeSave has to settle before an order may be sent.
  const save = async () => void (await act(() => tags().beforeSave()));

  company.host.answer('AppDataRepository', 'executeSql', async () => {
    throw new Error('Locked');
  });
  // Left running on purpose, so that the save meets goods still on their way. As the database
  // refuses the query, the save is rejected and the order stays empty.
  void tags().takeOver(goods);
  await expect(save()).rejects.toThrow(t('request_failed'));
  expect(lines()).toEqual([]);

  company.host.answer('AppDataRepository', 'executeSql', async sql => ({
    success: true,
    rows: await company.host.sql(String(sql)),
  }));
  void tags().takeOver(goods);
  // The earlier failure doesn't stick: with the database answering again, the save waits until the
  // line with tag A1 is there. The goods name no supplier, so the line has none.
  await save();
  expect(lines()).toEqual([[undefined, 'A1']]);
});
