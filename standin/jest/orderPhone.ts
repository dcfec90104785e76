/*
 * Runs real order pages against a test server and lets a test end the app at any moment. A phone
 * keeps its storage while apps come and go on it; each page gets a configuration whose steps pass
 * through whileRunning, which stops them for good once their app has ended. Saves travel from the
 * page through submitOrder to the server's order store, and troubles set by misbehave strike on
 * the way. The returned user functions read the page's state and wait on its subscription, so
 * tests press and look as a person would.
 */
import { httpClient } from '#/network/HttpClient';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderDraftLoadArgs, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import {
  OrderSubmissionPartiallySavedError,
  OrderSubmissionRejectedError,
} from '#/order/draft/orderSubmissionErrors';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { createOrderPage, type OrderPageLife } from '#/order/workflow/createOrderPage';
import type { OrderPageInput } from '#/order/workflow/OrderPageController';
import { assertOrderSavedAsSent, resolveNextOrderLockVersion } from '#/order/workflow/orderSubmissionTokens';
import { useAppStore } from '#/store/useAppStore';
import { actions } from '../server/actions';
import type { Behaviour } from '../server/businessServer';
import { createOrderStore } from '../server/orderStore';
import { findRecord } from '../server/records';
import { setTestConfig } from './fixedConfig';
import { withSampleCompany } from './host';

/** What the server keeps of a small order beside its number. */
export type SmallOrder = ReturnType<typeof contents>;

/**
 * Only id and quantity of a line are kept. Prices are lost on purpose of comparison: loadOrder
 * fills them in again through orderLine.
 */
export function contents({ customerName, remark, items }: OrderDraft) {
  return { customerName, remark, items: items.map(({ id, quantity }) => ({ id, quantity })) };
}

/**
 * The price is always 2, so a quantity of 3 gives an amount of 6.
 */
export function orderLine(id: string, quantity = 1): OrderItem {
  return { id, quantity, price: 2, discount: 0, amount: 2 * quantity, priceText: '' };
}

/**
 * Fixed dates keep the draft the same on whatever day the tests run.
 */
export function emptyOrder(): OrderDraft {
  return createBasicOrderDraft({ saleDate: '2026-12-23', deliveryDate: '2026-12-23' }, () => undefined);
}

/** What may go wrong at a save beside the way to the server: it refuses, or a step after the save fails. */
export interface SaveTrouble {
  refusal?: boolean;
  pictures?: boolean;
  host?: boolean;
}

/** A server that takes a small kind of order, for the tests of a file. */
export function withOrderServer() {
  // Has to come first: it registers the beforeAll that starts the server, and the one below reads
  // company.server.
  const company = withSampleCompany();
  let trouble: SaveTrouble = {};
  const store = createOrderStore({
    controller: '/SmallOrder',
    idName: 'order_id',
    numberName: 'order_no',
    numberPrefix: 'S',
    check: () => (happens('refusal') ? 'Not in stock' : undefined),
  });
  // Written into the server's own table of actions. The view answers with the record under rs,
  // where loadOrder looks for it.
  Object.assign(actions, store.actions, {
    '/SmallOrder/view': ({ query, server }: Parameters<(typeof actions)[string]>[0]) => ({
      rs: findRecord(store.ordersOf(server), query.id),
    }),
  });
  const phones = new Set<{ end(): void }>();

  beforeAll(() => {
    const { server, baseQuery } = company;
    setTestConfig({ login_user: { sys_id: '88', user_name: 'anna' } });
    useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
    httpClient.setBaseURL(server.apiUrl);
  });
  beforeEach(() => {
    for (const method of ['error', 'warn'] as const) jest.spyOn(console, method).mockImplementation();
  });
  afterEach(() => {
    // Pages are closed and their apps ended first, so that nothing of this test goes on saving
    // during the next.
    for (const phone of phones) phone.end();
    phones.clear();
    misbehave();
    jest.restoreAllMocks();
  });

  // Tells whether a trouble is due and uses it up: with refusal set, the first call gives true and
  // the second false.
  function happens(kind: keyof SaveTrouble): boolean {
    const isDue = trouble[kind] === true;
    trouble = { ...trouble, [kind]: false };
    return isDue;
  }

  /** At the next save; nothing puts the server back to normal. */
  function misbehave(behaviour?: Behaviour | null, further: SaveTrouble = {}): void {
    // Replaces all earlier troubles, so a kind that isn't named here no longer happens.
    trouble = further;
    for (const action of ['/SmallOrder/insert', '/SmallOrder/update']) {
      // Set for both actions separately; the 1 comes last and so overrides a number of times in
      // the behaviour itself.
      company.server.behave(action, behaviour ? { ...behaviour, times: 1 } : undefined);
    }
  }

  return {
    misbehave,
    // The server serves all tests of a file, so orders of earlier tests are still there; the
    // customer's name tells them apart.
    storedOrders: (customerName: string) =>
      store
        .ordersOf(company.server)
        .map(({ document }) => JSON.parse(String(document.contents)) as SmallOrder)
        .filter(order => order.customerName === customerName),
    createPhone(settings?: Partial<OrderWorkflowConfig>, timeout = 5000) {
      const phone = createPhone(whileRunning => ({
        ...smallOrderConfig(whileRunning, happens, timeout),
        ...settings,
      }));
      phones.add(phone);
      return phone;
    },
  };
}

/** Hands a value on, or nothing at all once the app has been ended. */
export type WhileRunning = <Value>(value: Value) => Promise<Value>;

/** A phone on which the app can be ended at any moment. Its storage stays. */
export function createPhone(configure: (whileRunning: WhileRunning) => OrderWorkflowConfig) {
  // Belongs to the phone and not to an app, so a draft written before the end is found by the next
  // start.
  const stored = new Map<string, string>();
  let app = { isRunning: true, pages: [] as OrderPageLife[] };

  function end(): void {
    app.isRunning = false;
    for (const page of app.pages) page.close();
  }

  /** Starts the app on an order's page. */
  function open(routeParams?: OrderPageInput['routeParams']) {
    // Also ends an app that is still running, as a restart would. After end, only this function
    // gives a running app; openAbove would join the ended one.
    end();
    app = { isRunning: true, pages: [] };
    return openAbove(routeParams);
  }

  /** The pages that are open stay so below this one. */
  function openAbove(routeParams?: OrderPageInput['routeParams']) {
    // Held here because open replaces the variable: a page must ask about the app that it was
    // opened in, not the current one.
    const running = app;
    // After the end the promise never settles, so the code that awaits it neither goes on nor
    // fails.
    const config = configure(async value => (running.isRunning ? value : new Promise<never>(() => {})));
    const left = jest.fn();
    const input: OrderPageInput = { config, routeParams, navigation: {} as never };
    const settleFields = jest.fn(async () => {});
    const page = createOrderPage(input, {
      storage: {
        getItem: async key => stored.get(key) ?? null,
        // An ended app writes and removes nothing more, though its reads are still answered.
        setItem: async (key, text) => void (running.isRunning && stored.set(key, text)),
        removeItem: async key => void (running.isRunning && stored.delete(key)),
      },
      goBack: left,
      settleFields,
    });
    running.pages.push(page);
    page.open();
    return { page, input, left, settleFields, ...userOf(page) };
  }
  return { open, openAbove, stored, end };
}

/** For orders of the small kind. */
function smallOrderConfig(
  whileRunning: WhileRunning,
  happens: (kind: keyof SaveTrouble) => boolean,
  timeout: number,
): OrderWorkflowConfig {
  async function post(path: string, body: object) {
    // Asked twice. Before sending, an ended app sends nothing; after it, the server may have
    // stored the order while the app never hears of it.
    await whileRunning(undefined);
    return whileRunning(await httpClient.post(path, body, { showToast: false, timeout }));
  }
  return {
    orderType: 'sales-order',
    titles: { create: '', edit: '', view: '' },
    createDefaultDraft: emptyOrder,
    loadEditDraft: loadOrder,
    loadViewDraft: loadOrder,
    // An order without a customer stops here, and save in userOf returns false because of the
    // validation issue.
    validate: ({ draft }) => (draft.customerName === '' ? { message: 'Who buys?' } : undefined),
    submit: args => submitOrder(post, happens, args),
    shouldShowSaveSuccessPopup: ({ mode }) => mode === 'create',
  };
}

async function loadOrder({ orderId }: OrderDraftLoadArgs): Promise<OrderDraft> {
  const answer = await httpClient.get('/SmallOrder/view', { id: orderId }, { showToast: false });
  // The answer itself is thrown, so whoever catches it sees the server's status and info.
  if (answer.status !== 1) throw answer;
  const { lock_version, document } = answer.rs as { lock_version: string; document: { contents: string } };
  const { items, ...fields }: SmallOrder = JSON.parse(document.contents);
  const draft = {
    ...emptyOrder(),
    ...fields,
    items: items.map(({ id, quantity }) => orderLine(id, quantity)),
  };
  // The next submitOrder sends this id and lock version back to the server.
  const meta = { id: orderId, lockVersion: lock_version };
  return { ...draft, document: { ...draft.document, meta } };
}

async function submitOrder(
  post: (path: string, body: object) => Promise<Record<string, unknown>>,
  happens: (kind: keyof SaveTrouble) => boolean,
  { mode, draft, submission, onSaved }: OrderSubmitArgs,
): Promise<OrderDraftPatch> {
  const { id, lockVersion } = draft.document.meta;
  const operation = mode === 'edit' ? 'update' : 'insert';
  const answer = await post(`/SmallOrder/${operation}`, {
    api_token: submission.apiToken,
    id,
    lock_version: lockVersion,
    contents: JSON.stringify(contents(draft)),
  });
  // Without a status nobody knows whether the order was stored, for instance when a web page came
  // back. It must not pass for a rejection, so the answer is thrown as it is.
  if (answer.status === undefined) throw answer;
  if (answer.status !== 1) throw new OrderSubmissionRejectedError(String(answer.info));
  const rs = answer.rs as Record<string, string>;
  const next = resolveNextOrderLockVersion(lockVersion, rs.lock_version, operation);
  const document = { ...draft.document, meta: { id: rs.order_id, lockVersion: next } };
  const patch = { document, orderNo: rs.order_no };
  assertOrderSavedAsSent(submission, draft, answer, patch);
  // The order is stored by now, so the error carries the patch with its new id and lock version.
  // Neither onSaved nor the host step follows.
  if (happens('pictures')) throw new OrderSubmissionPartiallySavedError('No pictures', patch);
  const synchronise = async () => {
    if (happens('host')) throw new Error('No host');
  };
  // The page is told of the save before the host step below. If onSaved calls synchronise itself,
  // the trouble is used up there and the second call passes.
  await onSaved(patch, synchronise);
  await synchronise();
  return patch;
}

/** What a person sees and does. */
function userOf(page: OrderPageLife) {
  // Called anew for each look, so that state and handlers are the page's current ones.
  const see = page.read;
  async function until(isThere: () => unknown): Promise<void> {
    // Needed because a subscription tells of later changes only; what is true already would be
    // waited for in vain.
    if (isThere()) return;
    await new Promise<void>(resolve => {
      const stop = page.subscribe(() => {
        if (!isThere()) return;
        stop();
        resolve();
      });
    });
  }
  const isSaved = () => {
    const { saveSuccessRequestId, mode, loadStatus } = see();
    // Either sign will do: a success request counted above 0, or a page in view mode that has
    // finished loading.
    return saveSuccessRequestId > 0 || (mode === 'view' && loadStatus.state === 'idle');
  };
  return {
    see,
    until,
    change: (patch: OrderDraftPatch) => see().handleDraftChange(patch),
    /** The order can be worked on, or the user is asked about an earlier one. */
    ready: () =>
      until(() => {
        const { draftRestorePrompt, createDraftReady, loadStatus } = see();
        return draftRestorePrompt || (createDraftReady && loadStatus.state !== 'loading');
      }),
    /** True once it is saved, false when the user is told why not. */
    async save(): Promise<boolean> {
      // A message left from the last attempt would end the wait below at once, before this save
      // has an outcome.
      see().dismissSubmitError();
      see().handleSave();
      await until(() => isSaved() || see().submitErrorMessage || see().validationIssues.length > 0);
      // The page takes the next press once its last message is out.
      await new Promise(setImmediate);
      return isSaved();
    },
  };
}
