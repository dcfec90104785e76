/*
 * Runs the product entry flow of an order against a company cart, with a plain object in place of
 * the page. The flow reads the draft through `getDraft` and writes to it through `onDraftChange`.
 * Changes of the draft, of the cart and of the flow itself ask for a redraw, which hands the flow
 * a new copy of the page in a microtask. Work meant for a page at rest is kept back until the
 * caller says `rest`.
 */
import { isSwitchedOn, valueAtPath } from '#/config/configPaths';
import { createOrderProductEntryFlow } from '#/order/cart/createOrderProductEntryFlow';
import type { ProductEntryPage } from '#/order/cart/ProductEntryCore';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderType } from '#/order/lines/saleInfo';
import { openCompanyCart } from './companyCart';
import type { withSampleCompany } from './host';

interface OpenedOrder {
  orderType?: OrderType;
  mode?: OrderMode;
  items?: readonly OrderItem[];
  /** As the server has them, where the order has been saved. */
  originalItems?: readonly OrderItem[];
  draft?: Partial<OrderDraft>;
  clientDiscount?: number;
  configuration?: Record<string, unknown>;
}

/** The product entry of an order's page, without the page: `order` is what it would show. */
export async function openProductEntry(
  company: ReturnType<typeof withSampleCompany>,
  {
    orderType = 'sales-order',
    mode = 'create',
    items = [],
    originalItems,
    draft,
    clientDiscount,
    configuration,
  }: OpenedOrder,
) {
  // `items` comes last, so it wins over items inside `draft`; without any the order starts with an
  // empty list.
  const order = { draft: { ...createBasicOrderDraft(), currencyId: '2', ...draft, items } };
  const context = {
    orderType,
    clientId: '12',
    currencyId: '2',
    orderDate: '2026-12-23',
    clientDiscount,
    ...(mode === 'edit' && orderType === 'sales-order' && { editableSalesOrderItems: originalItems ?? [] }),
  };
  const { cart, settled, executeSql } = await openCompanyCart(company, context, configuration);
  const resting: (() => void)[] = [];
  const config = {
    orderType,
    titles: { create: '', edit: '', view: '' },
    createDefaultDraft: () => order.draft,
  };
  const page = {
    config,
    mode,
    // Read at the time of the call, since `onDraftChange` puts a new object in place of the old
    // draft. A draft that was taken earlier keeps its values.
    getDraft: () => order.draft,
    originalItems,
    onDraftChange: jest.fn((patch: Partial<OrderDraft>) => {
      order.draft = { ...order.draft, ...patch };
      redraw();
    }),
    setActiveTab: jest.fn(),
    cart: cart().live,
    executeSql: async () => ({ success: true, rows: [] }),
    fixedConfig: {
      objectForNestedKeyPath: (path: string) => valueAtPath({ config: configuration }, path),
      boolValueForNestedKeyPath: (path: string, expected?: string) =>
        isSwitchedOn(valueAtPath({ config: configuration }, path), expected),
    },
    resolveSalesOrderPage: () => 'rn',
    preloadScanner: async () => undefined,
    whenAtRest: (task: () => void) => void resting.push(task),
  } satisfies ProductEntryPage;

  const flow = createOrderProductEntryFlow(page);
  // True while a redraw is waiting, so several changes in a row end in one update. It is cleared
  // before the update, so that a change made during the update can ask for the next one.
  let isDrawing = false;
  function redraw() {
    if (isDrawing) return;
    isDrawing = true;
    queueMicrotask(() => {
      isDrawing = false;
      flow.update({ ...page, getDraft: () => order.draft });
    });
  }
  flow.subscribe(redraw);
  cart().live.subscribe(redraw);
  // Starts after both subscriptions, so that what changes during the start is drawn too.
  const leave = flow.start();

  return {
    order,
    page,
    cart,
    settled,
    executeSql,
    leave,
    /** Another app covers this one. */
    hide: flow.settle,
    flow: flow.operations,
    see: flow.read,
    /** The sheet has slid away. */
    rest() {
      // The list is emptied before the first task runs; a task that is added meanwhile waits for
      // the next `rest`.
      for (const task of resting.splice(0)) task();
    },
    /** A press on a product of the list. */
    async choose(productId: string, productNo?: string) {
      // Taken once and given to both steps, so they belong to the same selection even if the flow
      // has another signal by the time the cart is prepared.
      const signal = flow.read().productSelectionSignal;
      await flow.operations.prepareProductSelectionCart(productId, signal, productNo);
      await cart().addProductById(productId, undefined, { quantity: 0, refreshNetwork: true, signal });
    },
  };
}
