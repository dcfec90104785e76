/*
 * Runs the whole order page against a sample company and checks what it does to the draft.
 * openPage renders it inside Workflow, a small parent that keeps the draft, and returns a
 * TestOrder that both sides share: the page's patches are written into it, and tests read it,
 * replace its draft or send validation issues through check. Tests press controls by their labels
 * and wait where a result comes later than the press.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { useEffect, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { executeSqlWithContext } from '#/bridge/appChannels';
import { AppFixedConfigProvider, useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderValidationIssue, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { createBasicOrderMoreForm } from '#/order/form/basicOrderMoreForm';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import type { AppNavigation } from '#/ui/ScreenProps';
import { withSampleCompany } from '#standin/jest/host';
import { TestScreen } from '#standin/jest/TestScreen';
import type { OrderPageProps, OrderPageSettings } from '../OrderPageSettings';
import { OrderPage } from './OrderPage';

withSampleCompany();
// Replaces Jest's default of 5 seconds per test.
jest.setTimeout(60_000);

/**
 * Amounts fit together, 10 × 2 = 20, and the id doubles as size, so tests can find a line by its
 * size name. The fields passed in are spread last and win.
 */
const line = (id: string, fields: Partial<OrderItem> = {}): OrderItem => ({
  ...{ id, productId: '10', productNo: 'A1', colorId: '1', colorName: 'Red', sizeId: id, sizeName: id },
  ...{ price: 10, priceText: '10×2', discount: 0, quantity: 2, amount: 20, currencyId: '2' },
  ...fields,
});

interface Settings extends OrderPageSettings {
  config?: Partial<OrderWorkflowConfig>;
  mode?: OrderMode;
  items?: OrderItem[];
  navigation?: object;
}

interface TestOrder {
  draft: OrderDraft;
  isCovered: boolean;
  /** Shows what a save would have found. */
  check(issues: OrderValidationIssue[]): void;
}

const noIssues = { validationIssues: [] as OrderValidationIssue[], validationRequestId: 0 };

/** Keeps an order that nobody saves. */
function Workflow({ order, ...page }: { order: TestOrder } & Partial<OrderPageProps>) {
  const { rawData } = useAppFixedConfig();
  const [draft, setDraft] = useState(order.draft);
  const [checked, setChecked] = useState(noIssues);
  useEffect(() => {
    // Until this effect has run, check does nothing. The request id grows with each call, so the
    // same issues sent twice still count as a new request.
    order.check = validationIssues =>
      setChecked(last => ({ validationIssues, validationRequestId: last.validationRequestId + 1 }));
  }, [order]);
  const props = {
    ...{ createDraftReady: true, preserveDraftValues: false, getDraft: () => order.draft },
    ...{ onBarcodeScannerVisibleChange() {}, onPriceRequestPendingChange() {} },
    ...page,
    ...checked,
    draft,
    // The shared order is updated before the state. getDraft therefore returns the new draft at
    // once, and a second patch before the next render builds on the first instead of overwriting
    // it.
    onDraftChange(patch: Partial<OrderDraft>) {
      order.draft = { ...order.draft, ...patch };
      setDraft(order.draft);
    },
    onBlockingOverlayChange(isCovered: boolean) {
      order.isCovered = isCovered;
    },
  };
  // As in the app: before that the list would be laid out for a company without colours and sizes.
  return rawData ? <OrderPage {...(props as OrderPageProps)} /> : null;
}

/**
 * Returns only once the page has filled in the product number from the database, so that this
 * patch can't mix with what a test does. A viewed order is left as it was entered: its line keeps
 * A1, while in the other modes A1 becomes N26010.
 */
async function openPage({
  config,
  mode = 'create',
  items = [line('S'), line('M')],
  navigation,
  ...settings
}: Settings = {}): Promise<TestOrder> {
  // A pre-order has its scan button whatever the app's config says.
  const orderType = config?.orderType ?? 'pre-order';
  const draft = { ...createBasicOrderDraft({ documentKind: orderType }), customerId: '1', items };
  const order: TestOrder = { draft, isCovered: false, check() {} };
  const labels = { orderNoLabel: 'No', orderDateLabel: 'Ordered', deliveryDateLabel: 'Due' };
  render(
    <AppFixedConfigProvider>
      <GestureHandlerRootView>
        <TestScreen>
          <Workflow
            {...settings}
            order={order}
            mode={mode}
            navigation={navigation as AppNavigation}
            config={{
              orderType,
              titles: { create: '', edit: '', view: '' },
              createDefaultDraft: () => draft,
              moreForm: createBasicOrderMoreForm(labels),
              ...config,
            }}
          />
        </TestScreen>
      </GestureHandlerRootView>
    </AppFixedConfigProvider>,
  );
  // The lines take over what the local database has of their products.
  await waitFor(() => expect(order.draft.items[0]?.productNo).toBe(mode === 'view' ? 'A1' : 'N26010'));
  // The holder is returned, not the draft, because each patch puts a new draft object into it.
  return order;
}

const press = (name: string) => fireEvent.press(screen.getByLabelText(name));
/**
 * Reads the state that the tab reports to accessibility tools, so the tab must keep setting it.
 */
const isOpen = (tab: string) => screen.getByRole('tab', { name: tab }).props.accessibilityState.selected;
const toast = () => useAppStore.getState().ui.toast?.message;

test('products wait until what they depend on is entered, and the form says so', async () => {
  const openedFor = jest.fn(() => true);
  const page = await openPage({
    onBeforeProductSelection: openedFor,
    config: {
      productEntry: {
        // The draft starts with a discount of 0, so the condition fails and names the field to
        // fill in.
        validateBeforeOpen: ({ discountAmount }) =>
          discountAmount === 0 ? { message: 'Grant a discount first', fieldKey: 'discountAmount' } : null,
      },
    },
  });
  press('Add product');
  // The config's own check comes first; the screen's callback isn't asked when that check refuses.
  expect(openedFor).not.toHaveBeenCalled();
  expect(isOpen('More')).toBe(true);
  await screen.findByText('Grant a discount first');
  expect(page.draft.items).toHaveLength(2);
});

test('an issue brings up the tab where it can be mended', async () => {
  const page = await openPage();
  act(() => page.check([{ message: 'When?', fieldKey: 'saleDate' }]));
  expect(isOpen('More')).toBe(true);
  act(() => page.check([{ message: 'What?', revealSelectedProducts: true }]));
  expect(isOpen('Selected')).toBe(true);
  // The issue names a field, too, but revealPrimaryField takes precedence: that field is at the
  // top of the page, so the tab opened before stays.
  act(() => page.check([{ message: 'Who?', fieldKey: 'customer', revealPrimaryField: true }]));
  expect(isOpen('Selected')).toBe(true);
});

test('clearing asks first, and tells the order type’s screen', async () => {
  const onProductsCleared = jest.fn();
  // Stands for an order type that has more to reset than its lines; what it returns must end up in
  // the same draft.
  const released = jest.fn(() => ({ rfidCurrentEpcs: [] }));
  const page = await openPage({ onProductsCleared, buildDeleteSelectedItemsPatch: released });
  press('sales-order-toggle-operation-menu');
  press('sales-order-operation-clear');
  expect(page.isCovered).toBe(true);
  fireEvent.press(screen.getByText('Confirm'));
  expect(page.draft).toMatchObject({ items: [], discountAmount: 0, productAmount: 0, rfidCurrentEpcs: [] });
  expect(released).toHaveBeenCalledWith(
    [{ id: 'S' }, { id: 'M' }].map(expect.objectContaining),
    expect.anything(),
    {
      reason: 'clear',
    },
  );
  expect(onProductsCleared).toHaveBeenCalledTimes(1);
  // Confirm closes the dialog at once, but the page counts as covered until the menu has finished
  // its closing motion, hence the wait.
  await waitFor(() => expect(page.isCovered).toBe(false));
});

test('one discount goes over all lines; more than all of the price is none', async () => {
  const page = await openPage();
  press('sales-order-toggle-operation-menu');
  press('sales-order-operation-whole-discount');
  const field = screen.getByLabelText('Discount');
  fireEvent.changeText(field, '12,5');
  fireEvent.changeText(field, '12.57');
  // Over 100, so it isn't taken and 12.57 stays in force.
  fireEvent.changeText(field, '125.7');
  press('sales-order-confirm-whole-discount');
  // Each line comes to 20 × (1 - 0.1257) = 17.486; the amount isn't rounded to two places.
  expect(page.draft.items.map(({ discount, amount }) => [discount, amount])).toEqual([
    [12.57, 17.486],
    [12.57, 17.486],
  ]);
});

test('of two quick presses the second opens the editor, and its line alone takes the new price', async () => {
  // Takes two sizes that are really in stock, so the lines carry a colour, size and warehouse that
  // the sample database knows.
  const known = normalizeSqlRows(
    await executeSqlWithContext({
      sql: 'SELECT * FROM storage WHERE product_id = 10 AND quantity > 0 GROUP BY size_id LIMIT 2',
    }),
  );
  const items = known.map((stock, at) =>
    line(String(at), {
      ...{ colorId: String(stock.color_id), sizeId: String(stock.size_id), price: 10 },
      warehouseId: String(stock.warehouse_id),
    }),
  );
  const order = await openPage({ config: { orderType: 'sales-order' }, items });
  await screen.findByLabelText('order-selected-product-sku-1');
  // Nothing is awaited between the two presses, so the second arrives before the first can have
  // opened its editor.
  press('order-selected-product-sku-0');
  press('order-selected-product-sku-1');
  // The query fails if it finds several matches, so this also shows that only one price field is
  // open.
  const price = await screen.findByDisplayValue('10');
  fireEvent.changeText(price, '7');
  fireEvent.press(screen.getByText('Confirm'));
  expect(order.draft.items.map(item => item.price)).toEqual([10, 7]);
  await waitFor(() => expect(order.isCovered).toBe(false));
});

test('a product locked by its supplier’s funds stays as it is', async () => {
  const config = { orderType: 'stock-in-order' } as const;
  const items = [line('S', { fundState: '1' })];
  const page = await openPage({ config, items });
  // Kept to compare by identity at the end: every patch makes a new draft object, so toBe proves
  // that there was none, not even one with equal values.
  const before = page.draft;
  fireEvent.press(screen.getByText('Red'));
  expect(toast()).toBe("This product is locked by its supplier's funds");
  press('sales-order-toggle-operation-menu');
  press('sales-order-operation-clear');
  // The lock is checked before the question is asked, so no dialog appears.
  expect(screen.queryByText('Confirm')).toBeNull();
  expect(page.draft).toBe(before);
});

test('a discount for the whole purchase is refused while funds lock a part of it, and the editor stays', async () => {
  const config = { orderType: 'stock-in-order' } as const;
  // Only S is locked; M could take a discount by itself.
  const page = await openPage({ config, items: [line('S', { fundState: '1' }), line('M')] });
  press('order-selected-product-sku-M');
  fireEvent.changeText(await screen.findByLabelText('Discount'), '20');
  // Yes extends the discount to the whole purchase, which includes the locked S. The refusal must
  // leave M unchanged as well, hence 0 and 0. With No the discount concerns M alone, and the
  // editor still holds the 20 entered before.
  fireEvent.press(screen.getByText('Yes'));
  fireEvent.press(screen.getByText('Confirm'));
  expect(toast()).toBe("This product is locked by its supplier's funds");
  expect(page.draft.items.map(({ discount }) => discount)).toEqual([0, 0]);
  fireEvent.press(screen.getByText('No'));
  fireEvent.press(screen.getByText('Confirm'));
  expect(page.draft.items.map(({ discount }) => discount)).toEqual([0, 20]);
});

test('the price of a purchase is edited in the currency of its line', async () => {
  const config = { orderType: 'stock-in-order' } as const;
  // Overrides the currency 2 that line() gives, so a symbol taken from anywhere but the line would
  // show up here.
  await openPage({ config, items: [line('S', { currencyId: '1', currencySymbol: '￥' })] });
  press('order-selected-product-sku-S');
  await screen.findByDisplayValue('10');
  expect(screen.getAllByText('￥')).toHaveLength(1);
});

test('what comes back from the batch screen changes the order as it is by then', async () => {
  interface Batch {
    getProducts(): Promise<Record<string, unknown>[]>;
    onFinish(rows: unknown[], signal?: AbortSignal): Promise<void>;
  }
  // Catches the route name and its parameters. The test then plays the batch screen itself by
  // calling getProducts and onFinish.
  const push = jest.fn<void, [string, Batch]>();
  const released = jest.fn(() => undefined);
  const page = await openPage({ navigation: { push }, buildDeleteSelectedItemsPatch: released });
  press('sales-order-toggle-operation-menu');
  press('sales-order-operation-batch-operation');
  const [, { getProducts, onFinish }] = push.mock.calls[0] ?? ['', {} as Batch];
  // The rows come in the order of the lines, so the second one belongs to M.
  const [, medium] = await getProducts();
  const left = new AbortController();
  // An aborted signal discards the result. Without that, the empty list would delete both lines.
  left.abort();
  await act(() => onFinish([], left.signal));
  expect(page.draft.items).toHaveLength(2);
  // Adds a line behind the page's back, without a render. Only getDraft knows of it, so a result
  // applied to the draft from when the screen was opened would lose L.
  page.draft = { ...page.draft, items: [...page.draft.items, line('L')] };
  await act(() => onFinish([{ ...medium, price: '5' }]));
  // M came back with the text 5 as its price, which becomes a number. S was handed out but didn't
  // come back, so it is deleted. L was never handed out, so its absence from the result means
  // nothing and it stays.
  expect(page.draft.items.map(({ id, price }) => [id, price])).toEqual([
    ['M', 5],
    ['L', 10],
  ]);
  expect(released).toHaveBeenCalledWith([expect.objectContaining({ id: 'S' })], expect.anything(), {
    reason: 'delete',
  });
});

// The controls that change the order are missing altogether, not just disabled. Folding still
// works: pressing the colour hides its sizes, so S disappears.
test('a viewed order can only be looked at', async () => {
  await openPage({ mode: 'view', primaryField: { render: () => null } });
  for (const name of ['Add product', 'Scan', 'sales-order-toggle-operation-menu']) {
    expect(screen.queryByLabelText(name)).toBeNull();
  }
  fireEvent.press(await screen.findByText('Red'));
  await waitFor(() => expect(screen.queryByText('S') === null).toBe(true));
});
