import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { refreshBaseURL } from '#/network/HttpClient';
import type { CartSelectedProduct } from '#/order/cart/OrderProductCart';
import type { ColorSizePickerSheetProps } from '#/products/ColorSizePickerSheet';
import { buildColorSizeChangeSet } from '#/products/colorSizeOptions';
import type { ColorSizeOption } from '#/products/productTypes';
import { useAppStore } from '#/store/useAppStore';
import { sampleProduct, testSkuRow } from '#standin/jest/cart';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import { actions } from '#standin/server/actions';
import type { Action } from '#standin/server/businessServer';
import { CartColorSizePicker } from './CartColorSizePicker';

// What the sheet is given counts here, and what it asks for.
const mockSheet = { props: {} as ColorSizePickerSheetProps };
// Jest lifts this call above the imports, and lets its factory refer to outer variables whose
// names begin with `mock`. The props are stored at every render.
jest.mock('#/products/ColorSizePickerSheet', () => ({
  ColorSizePickerSheet(props: ColorSizePickerSheetProps) {
    mockSheet.props = props;
    return null;
  },
}));

const company = withSampleCompany();
const applyProductOptionChanges = jest.fn();
const onApplied = jest.fn();
/**
 * A function, since every render replaces the props. A callback kept from an earlier render would
 * still see the lists of that time.
 */
const sheet = () => mockSheet.props;
const listed = (kind: 'colorItems' | 'sizeItems' = 'colorItems') => sheet()[kind] ?? [];
const toast = () => useAppStore.getState().ui.toast?.message;

function picker(visible = true) {
  // One option pair has stock 3 and the other 0, so the cart by itself locks colour 1 and size 1,
  // but not colour 2 and size 2.
  const row = testSkuRow({ colorId: '1', sizeId: '1', stock: 3 });
  const activeProduct = {
    product: sampleProduct,
    skuRows: [row, { ...row, colorId: '2', sizeId: '2', stock: 0 }],
  } as CartSelectedProduct;
  return (
    <CartColorSizePicker
      visible={visible}
      cart={{ orderType: 'sales-order', activeProduct, applyProductOptionChanges }}
      displayConfig={{ colorEnabled: true, sizeEnabled: true }}
      onRequestClose={() => {}}
      onApplied={onApplied}
    />
  );
}

/**
 * The mock has no animation, so its end is announced by hand. That starts the first reading, and
 * initialLoading falls when it has ended, even if it failed.
 */
async function open() {
  const view = render(
    <AppFixedConfigProvider>
      <TestScreen>{picker()}</TestScreen>
    </AppFixedConfigProvider>,
  );
  await act(async () => sheet().onOpenAnimationEnd?.());
  await waitFor(() => expect(sheet().initialLoading).toBe(false));
  return view;
}

async function typeNew(name: string) {
  // Tells a promise that is still open from one that was answered with undefined. It isn't awaited
  // here, because it settles only after the editor has been closed.
  let created: ColorSizeOption | undefined | 'owed' = 'owed';
  await act(async () => {
    void Promise.resolve(sheet().onCreatePress?.('color', name)).then(option => {
      created = option;
    });
  });
  return () => created;
}
/** From here on nothing can be read but the names that are taken. */
function lockDatabase() {
  company.host.answer('AppDataRepository', 'executeNativeSql', ({ sql }: { sql: string }) => {
    // The search for a name that is taken finds nothing, so saving gets as far as the server; any
    // other query throws.
    if (sql.includes('UPPER(')) return [];
    throw new Error('The database is locked');
  });
}
const save = () => act(async () => fireEvent.press(screen.getByText(t('Preservation'))));

beforeAll(() => {
  const { apiUrl } = company.server;
  useAppStore.getState().actions.updateSettings({ apiUrl, baseQuery: company.baseQuery });
  refreshBaseURL(apiUrl);
});
beforeEach(() => {
  // mockReset drops the implementation as well, so the promise is set up anew: `busy` calls
  // `finally` on what applyProductOptionChanges returns. The toast lives in the app's store and
  // would otherwise last into the next test.
  onApplied.mockReset();
  applyProductOptionChanges.mockReset().mockResolvedValue(undefined);
  useAppStore.getState().actions.hideToast();
});

test('lists what is in use and what the product still has, and keeps what any warehouse has', async () => {
  // Colours 3 and 4 are treated alike here, but only 3 is then bound to the product. That is why 3
  // is expected in the list and 4 isn't.
  company.server.run('UPDATE color SET to_hide = 2 WHERE id IN (3, 4)');
  await company.host.sql('UPDATE color SET to_hide = 2 WHERE id IN (3, 4)');
  await company.host.sql('DELETE FROM product_color WHERE product_id = 5');
  await company.host.sql('INSERT INTO product_color (product_id, color_id) VALUES (5, 1), (5, 3)');
  await company.host.sql('DELETE FROM storage WHERE product_id = 5');
  await company.host.sql(
    'INSERT INTO storage (product_id, warehouse_id, color_id, size_id, quantity) VALUES (5, 3, 3, 2, 6), (5, 3, 1, 4, 0)',
  );
  await open();
  const ids = listed().map(({ id }) => id);
  expect([ids.includes('3'), ids.includes('4')]).toEqual([true, false]);
  // Colour 1 and size 1 are locked by the cart's row with stock 3, colour 3 and size 2 by the 6
  // pieces in storage. Size 4 has 0 there and stays free.
  expect(sheet()).toMatchObject({
    selectedColorIds: ['1', '3'],
    lockedColorIds: ['1', '3'],
    lockedSizeIds: ['1', '2'],
    kinds: ['color', 'size'],
  });
  // Opening reads the colours alone, the first of the offered kinds. Sizes come when the sheet
  // asks for them.
  expect(listed('sizeItems')).toEqual([]);
  await act(async () => sheet().onKindRequest?.('size'));
  await waitFor(() => expect(listed('sizeItems').length).toBeGreaterThan(0));
});

test('a name that was deleted can be had back, one in use stays single', async () => {
  const [deleted] = await company.host.sql('SELECT color_name FROM color WHERE id = 4');
  await open();
  const created = await typeNew('Petrol');
  // Written in lower case, a listed name must still count as a duplicate.
  fireEvent.changeText(screen.getByDisplayValue('Petrol'), String(listed()[0]?.name).toLowerCase());
  await save();
  expect(toast()).toBe(t('Duplicate records exist'));

  fireEvent.changeText(screen.getByLabelText(t('Colour')), String(deleted?.color_name));
  await save();
  await act(async () => fireEvent.press(screen.getByText(t('Cancel'))));
  // A no to the question ends `save` before closeEditor, so the editor stays and the sheet is
  // still waiting. The next try says yes.
  expect(created()).toBe('owed');
  await save();
  await act(async () => fireEvent.press(screen.getByText(t('Confirm'))));
  await waitFor(() => expect(created()).toMatchObject({ id: '4' }));
  expect(listed().map(({ id }) => id)).toContain('4');
  await waitFor(() => expect(toast()).toBeUndefined());
});

test('what the product gains and loses goes to the cart, whose refusal keeps the sheet open', async () => {
  await open();
  // From colours 1 and 3 to 1 and 7: 7 is gained and 3 is lost, so the cart should then go to
  // colour 7, with no size.
  const changeSet = buildColorSizeChangeSet({
    originalColorIds: ['1', '3'],
    originalSizeIds: [],
    selectedColors: [{ id: '1' }, { id: '7' }],
    selectedSizes: [],
  });
  const confirm = () => sheet().onConfirm?.({ colors: [], sizes: [], changeSet });
  applyProductOptionChanges.mockRejectedValueOnce(new Error('Someone else changed it'));
  // The refusal has to come through to the sheet as a rejection, besides being shown. It holds for
  // one call, so the second confirm succeeds.
  await act(async () => expect(confirm()).rejects.toThrow());
  expect([toast(), onApplied.mock.calls]).toEqual(['Someone else changed it', []]);
  await act(async () => confirm());
  expect(applyProductOptionChanges).toHaveBeenLastCalledWith(sampleProduct.id, changeSet);
  expect(onApplied).toHaveBeenCalledWith(
    expect.objectContaining({
      productId: sampleProduct.id,
      colorId: '7',
      sizeId: undefined,
      highlight: false,
    }),
  );
});

test('nothing can be confirmed before the ticks are known, and they come with what they are compared with', async () => {
  let isLocked = true;
  company.host.answer('AppDataRepository', 'executeNativeSql', ({ sql, bindings }) => {
    if (isLocked) throw new Error('The database is locked');
    // Named bindings are written into the text before the query runs: `:id` bound to 5 becomes
    // `'5'`.
    return company.host.sql(sql.replace(/:(\w+)/g, (_: string, name: string) => `'${bindings[name]}'`));
  });
  await open();
  expect(sheet()).toMatchObject({ lacksTicks: true, selectedColorIds: undefined });
  isLocked = false;
  // Asking for the sizes also makes up for the product's ids, which the failed first reading still
  // owes, so the colour ticks arrive with it.
  await act(async () => sheet().onKindRequest?.('size'));
  await waitFor(() => expect(sheet().lacksTicks).toBe(false));
  expect(sheet()).toMatchObject({ selectedColorIds: ['1', '3'], originalColorIds: ['1', '3'] });
});

test('a group whose renaming has failed keeps its name, and can be renamed again', async () => {
  await open();
  const names = () => (sheet().colorGroups ?? []).map(({ name }) => name);
  const before = names();
  const [first = '', ...others] = before;
  const rename = () =>
    sheet().onManageGroupsSave?.(
      'color',
      ['Renamed', ...others].map(name => ({ name })),
      [{ name: first, showName: 'Renamed' }],
    );
  // Refuses once, so that the same renaming goes through at the second call.
  company.server.behave('/Color/update', { status: 0, info: 'Locked', times: 1 });
  await act(async () => expect(rename()).rejects.toThrow('Locked'));
  // After a refusal the list is read without the names that were sent, so 'Renamed' mustn't stand
  // beside the old name.
  expect(names()).toEqual(before);
  await act(async () => rename());
  expect(names()).toEqual(['Renamed', ...others]);
});

test('a new colour stands once and can be chosen where the server tells no id', async () => {
  const insert = actions['/Color/insert'] as Action;
  // The colour is stored, but the reply lacks its id, which then has to be found in the list that
  // is read afterwards.
  actions['/Color/insert'] = async call => ({ ...(await insert(call)), id: undefined });
  const named = (name: string) => listed().filter(option => option.name === name);
  await open();
  const created = await typeNew('Zinc');
  await save();
  await waitFor(() => expect(created()).toMatchObject({ id: expect.stringMatching(/^\d+$/), name: 'Zinc' }));
  expect(named('Zinc')).toHaveLength(1);

  const unknown = await typeNew('Opal');
  // Now the list can't be read either and the id stays unknown. The sheet gets its answer, yet the
  // colour isn't listed, as nobody could choose it.
  lockDatabase();
  await save();
  await waitFor(() => expect(unknown()).not.toBe('owed'));
  actions['/Color/insert'] = insert;
  expect(named('Opal')).toEqual([]);
});

test('a colour that the server has stored is never sent again, though its list can not be read', async () => {
  await open();
  const created = await typeNew('Petrol');
  lockDatabase();
  await save();
  // The failed reading shows its message but doesn't turn the stored colour into a failure: the
  // sheet gets it, and the server has it once.
  await waitFor(() => expect(created()).toMatchObject({ name: 'Petrol' }));
  expect(listed()[0]).toMatchObject({ name: 'Petrol' });
  expect(company.server.rows("SELECT id FROM color WHERE color_name = 'Petrol'")).toHaveLength(1);
  expect(toast()).toBe('The database is locked');
});

test('nothing is told of what a closed sheet had asked for', async () => {
  const frame = (visible: boolean) => (
    <AppFixedConfigProvider>
      <TestScreen>{picker(visible)}</TestScreen>
    </AppFixedConfigProvider>
  );
  // Faked before the first render, so that the waits between repeated readings pass without real
  // time.
  jest.useFakeTimers();
  lockDatabase();
  const { rerender } = render(frame(true));
  act(() => {
    sheet().onOpenAnimationEnd?.();
  });
  // Closes while the first reading is still failing. Its end must clear initialLoading all the
  // same.
  rerender(frame(false));
  // Until no read is asked again.
  await act(() => jest.advanceTimersByTimeAsync(5000));
  expect(sheet()).toMatchObject({ visible: false, initialLoading: false });
  expect(toast()).toBeUndefined();
  jest.useRealTimers();
});
