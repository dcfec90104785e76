import { httpClient } from '#/network/HttpClient';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import { OrderSubmissionRejectedError } from '#/order/draft/orderSubmissionErrors';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { withSampleCompany } from '#standin/jest/host';
import { actions } from '#standin/server/actions';
import type { Behaviour } from '#standin/server/businessServer';
import { createOrderStore } from '#standin/server/orderStore';
import { findRecord } from '#standin/server/records';
import type { OrderPageInput } from './OrderPageController';
import { createOrderPage } from './orderPage';
import { assertOrderSavedAsSent, resolveNextOrderLockVersion } from './orderSubmissionTokens';

const company = withSampleCompany();
/** The next saves that reach the server are refused. */
let refusals = 0;
const store = createOrderStore({
  controller: '/SmallOrder',
  idName: 'order_id',
  numberName: 'order_no',
  numberPrefix: 'S',
  // With `refusals` at 1, the first save is refused and the next goes through. The count then runs
  // below zero, which refuses nothing.
  check: () => (refusals-- > 0 ? 'Not in stock' : undefined),
});
Object.assign(actions, store.actions, {
  '/SmallOrder/view': ({ query, server }: Parameters<(typeof actions)[string]>[0]) => ({
    rs: findRecord(store.ordersOf(server), query.id),
  }),
});

beforeAll(() => {
  setTestConfig({ login_user: { sys_id: '88', user_name: 'anna' } });
  useAppStore
    .getState()
    .actions.updateSettings({ apiUrl: company.server.apiUrl, baseQuery: company.baseQuery });
  httpClient.setBaseURL(company.server.apiUrl);
});
beforeEach(() => {
  refusals = 0;
  // Errors and warnings go straight to the output, with the stack where there is one.
  for (const method of ['error', 'warn'] as const)
    jest
      .spyOn(console, method)
      .mockImplementation(
        (...a) => void process.stdout.write(String(a.map(x => (x as Error)?.stack ?? x)) + '\n'),
      );
});
afterEach(() => {
  // Ends the app on each phone, so that no page stays open into the next test.
  for (const end of running) end();
  running.clear();
  jest.restoreAllMocks();
});
const running = new Set<() => void>();

/** What the server keeps of an order beside its number. */
function contents({ customerName, remark, items }: OrderDraft) {
  // Both the request body and the expected value are made here, so a field left out is neither
  // sent nor compared.
  return { customerName, remark, items: items.map(({ id, quantity }) => ({ id, quantity })) };
}

function storedOrders(customerName: string) {
  return store
    .ordersOf(company.server)
    .map(({ document }) => JSON.parse(String(document.contents)) as ReturnType<typeof contents>)
    .filter(order => order.customerName === customerName);
}

function line(id: string, quantity = 1): OrderItem {
  return { id, quantity, price: 2, discount: 0, amount: 2 * quantity, priceText: '' };
}

/** A phone on which the app can be ended at any moment. Its storage stays. */
function createPhone(settings: Partial<OrderWorkflowConfig> = {}, timeout = 5000) {
  const stored = new Map<string, string>();
  let end = () => {};
  // The wrapper looks up `end` when it is called. Each `open` puts a new function there, so one
  // entry per phone is enough.
  running.add(() => end());

  /** Starts the app on this page. */
  function open(routeParams: OrderPageInput['routeParams'] = {}) {
    // Opening again ends the earlier run first, which makes a restart no more than another `open`.
    end();
    let isRunning = true;
    const never = new Promise<never>(() => {});
    // After the end the action isn't run and the promise stays pending. An app that was killed
    // neither goes on nor sees an error.
    const whileRunning = async <Value>(act: () => Value) => (isRunning ? act() : never);
    const post = async (path: string, body: object) => {
      // Checked twice: here so that an ended app sends nothing, and below so that it doesn't get
      // the answer to a request sent before, which the server may well have carried out.
      const answer = await whileRunning(() => httpClient.post(path, body, { showToast: false, timeout }));
      return whileRunning(() => answer);
    };
    const load = async ({ orderId }: { orderId: string }) => {
      const answer = await httpClient.get('/SmallOrder/view', { id: orderId }, { showToast: false });
      if (answer.status !== 1) throw new Error(answer.message);
      const { lock_version, document } = answer.rs as Record<string, Record<string, string>>;
      const { items, ...fields } = JSON.parse(document?.contents ?? '');
      // The server keeps only a few fields, so the rest come from an empty draft. The lock version
      // goes into `meta`, from where the next update sends it back.
      const draft = {
        ...emptyDraft(),
        ...fields,
        items: items.map((item: OrderItem) => line(item.id, item.quantity)),
      };
      return {
        ...draft,
        document: { ...draft.document, meta: { id: orderId, lockVersion: String(lock_version) } },
      };
    };
    const config: OrderWorkflowConfig = {
      orderType: 'sales-order',
      titles: { create: '', edit: '', view: '' },
      createDefaultDraft: emptyDraft,
      loadEditDraft: load,
      loadViewDraft: load,
      validate: ({ draft }) => (draft.customerName === '' ? { message: 'Who buys?' } : undefined),
      submit: args => submitSmallOrder(post, args),
      shouldShowSaveSuccessPopup: ({ mode }) => mode === 'create',
      ...settings,
    };
    const left = jest.fn();
    const page = createOrderPage(
      { config, routeParams, navigation: {} as never },
      {
        storage: {
          // Reading is left open, but writes stop with the app. What the map holds at that moment
          // is what the next `open` finds.
          getItem: async key => stored.get(key) ?? null,
          setItem: (key, text) => whileRunning(() => void stored.set(key, text)),
          removeItem: key => whileRunning(() => void stored.delete(key)),
        },
        pictures: {
          pruneMissingOrderDraftAttachments: async draft => draft,
          removeOrderDraftAttachmentDirectory: async () => {},
        },
        goBack: left,
        settleFields: async () => {},
      },
    );
    end = () => {
      // Comes before `close`, so anything that closing would still write is lost, as when the
      // system kills the app.
      isRunning = false;
      page.close();
    };
    page.open();
    return { page, left, ...userOf(page) };
  }
  return { open, stored, end: () => end() };
}

function emptyDraft(): OrderDraft {
  return createBasicOrderDraft({ saleDate: '2026-12-23', deliveryDate: '2026-12-23' }, () => undefined);
}

async function submitSmallOrder(
  post: (path: string, body: object) => Promise<Record<string, unknown>>,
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
  // An answer without a status says nothing about the order and is thrown as it is. Only a status
  // other than 1 counts as a refusal.
  if (answer.status === undefined) throw answer;
  if (answer.status !== 1) throw new OrderSubmissionRejectedError(String(answer.info));
  const rs = answer.rs as Record<string, string>;
  const meta = {
    id: rs.order_id,
    lockVersion: resolveNextOrderLockVersion(lockVersion, rs.lock_version, operation),
  };
  const patch = { document: { ...draft.document, meta }, orderNo: rs.order_no };
  // Stands before `onSaved`, so that an answer which fails this check isn't reported as a save.
  assertOrderSavedAsSent(submission, draft, answer, patch);
  await onSaved(patch, async () => {});
  return patch;
}

/** What a person sees and does. */
function userOf(page: ReturnType<typeof createOrderPage>) {
  const see = page.read;
  async function until(isThere: () => unknown): Promise<void> {
    // Looks before it subscribes, since a state already reached may bring no further change to
    // wait for.
    if (isThere()) return;
    await new Promise<void>(resolve => {
      const stop = page.subscribe(() => {
        if (!isThere()) return;
        stop();
        resolve();
      });
    });
  }
  return {
    see,
    until,
    ready: () =>
      until(
        () => see().draftRestorePrompt || (see().createDraftReady && see().loadStatus.state !== 'loading'),
      ),
    change: (patch: OrderDraftPatch) => see().handleDraftChange(patch),
    /** Until it is saved, or the user is told why not. */
    async save(): Promise<boolean> {
      see().dismissSubmitError();
      see().handleSave();
      // A save shows in two ways: a new order raises the popup's request id, while an edited one
      // goes back to the view and loads there.
      const isSaved = () =>
        see().saveSuccessRequestId > 0 || (see().mode === 'view' && see().loadStatus.state === 'idle');
      await until(() => isSaved() || see().submitErrorMessage || see().validationIssues.length > 0);
      // The lock is let go after the last message.
      await new Promise(setImmediate);
      return isSaved();
    },
  };
}

function misbehave(behaviour?: Behaviour): void {
  for (const action of ['/SmallOrder/insert', '/SmallOrder/update']) {
    // The trouble is meant for one call of each action. Without an argument, `undefined` goes to
    // both, which clears what an earlier save didn't use up.
    company.server.behave(action, behaviour && { ...behaviour, times: 1 });
  }
}

test('an order that is changed after a lost answer is stored once, with the changes', async () => {
  const { save, change, ready, see } = createPhone().open();
  await ready();
  change({ customerName: 'Anna', items: [line('a')] });
  // The connection breaks after the server has dealt with the insert, so the page can't tell
  // whether the order exists. The second save must not make another one.
  misbehave({ disconnect: 'after' });
  expect(await save()).toBe(false);
  expect(see().submitErrorMessage).toBe(t('No Network'));
  change({ items: [line('a'), line('b')] });
  misbehave();
  expect(await save()).toBe(true);
  expect(storedOrders('Anna')).toEqual([contents(see().draft)]);
});

test('whatever goes wrong, an order that the page reports as saved is on the server once, as shown', async () => {
  // The seed fixes the random choices, so a failing walk can be tried again with SEED. The timing
  // of requests still varies.
  const { next, chance, integer, pick } = createRandom(Number(process.env.SEED ?? 9));
  // The timeout of 25 is shorter than the delay of 40 used below, so a delayed answer comes too
  // late for the page.
  const phone = createPhone({}, 25);
  const pause = () => new Promise(resolve => setTimeout(resolve, integer(0, 6)));
  const tally: Record<string, number> = {};
  const count = (what: string) => {
    tally[what] = (tally[what] ?? 0) + 1;
  };
  let customers = 0;
  let user = phone.open();
  /** As last seen by the user before the order was shown as saved. */
  let shown = user.see().draft;
  const watch = () =>
    user.page.subscribe(() => {
      const { mode, draft } = user.see();
      // The view shows the server's copy, so it is left out: comparing that with the server would
      // prove nothing.
      if (mode !== 'view') shown = draft;
    });

  const edit = () => {
    const { draft } = user.see();
    const { items } = draft;
    const at = integer(0, items.length);
    user.change(
      pick([
        { remark: pick(['', 'soon', 'call first']) },
        { items: [...items, line(`l${integer(0, 1e9)}`, integer(1, 9))] },
        { items: items.filter((_, place) => place !== at) },
        { items: items.map((item, place) => (place === at ? line(item.id, integer(1, 9)) : item)) },
      ]),
    );
  };

  async function restart() {
    count('restart');
    // In the other cases the app ends while its work may still be under way.
    if (chance(0.7)) await user.page.settle();
    user = phone.open();
    // A restart makes a new page, and the old subscription doesn't follow it.
    watch();
    await user.ready();
    const { draftRestorePrompt } = user.see();
    if (!draftRestorePrompt) return;
    if (chance(0.9)) {
      count('restore');
      draftRestorePrompt.onRestore();
    } else draftRestorePrompt.onDiscard();
    await user.until(() => user.see().createDraftReady);
  }

  async function save() {
    misbehave();
    // Set anew for each save, so a refusal that wasn't used up can't hit a later one.
    refusals = chance(0.15) ? 1 : 0;
    // `undefined` stands here twice, which gives a save without trouble twice the weight of each
    // kind of trouble.
    const trouble = pick([
      undefined,
      undefined,
      { disconnect: 'after' },
      { disconnect: 'before' },
      { delay: 40 },
    ] as const);
    if (trouble) misbehave(trouble);
    // Not awaited yet, so that an edit or a restart can fall into the middle of the save.
    const outcome = user.save();
    if (chance(0.3)) {
      await pause();
      const { mode, saveSuccessRequestId } = user.see();
      // Edits only while the order is still open. After a save there is nothing to type into.
      if (mode !== 'view' && saveSuccessRequestId === 0) edit();
    }
    if (chance(0.1)) {
      await pause();
      await restart();
      // The outcome is dropped, because the page it belongs to has ended and may leave it pending.
      return;
    }
    if (!(await outcome)) {
      count(user.see().submitErrorMessage ?? 'issue');
      return;
    }
    count('saved');
    // Each order has a customer name of its own, so this list holds every copy of it. A second
    // copy fails the test just as a missing or different one does.
    expect(storedOrders(shown.customerName)).toEqual([contents(shown)]);
  }

  watch();
  await user.ready();
  // Prints the tally and the page's state every three seconds, which shows where the walk stands
  // if it hangs in a wait.
  const dog = setInterval(
    () => process.stdout.write(`${JSON.stringify({ tally, ...user.see() }).slice(0, 3000)}\n`),
    3000,
  );
  for (let step = 0; step < 3000; step += 1) {
    const { mode, draft, saveSuccessRequestId, loadStatus } = user.see();
    if (loadStatus.state !== 'idle') {
      misbehave();
      user.see().retryLoad();
      await user.until(() => user.see().loadStatus.state !== 'loading');
    } else if (saveSuccessRequestId > 0) {
      if (chance(0.5)) {
        user.see().handleStartNewOrder();
        await user.ready();
      } else {
        user.see().dismissSaveSuccess();
        await user.until(() => user.see().loadStatus.state !== 'loading');
      }
    } else if (mode === 'view') {
      if (chance(0.5)) {
        user.see().handleEnterEdit();
        await user.until(() => user.see().loadStatus.state !== 'loading');
      } else await restart();
    } else if (draft.customerName === '') {
      // A fresh name for each new order is what lets the checks tell the orders apart.
      customers += 1;
      user.change({ customerName: `customer ${customers}` });
    } else if (chance(0.02)) await restart();
    else if (next() < 0.6) edit();
    else await save();
  }
  clearInterval(dog);
  process.stdout.write(`${JSON.stringify({ ...tally, customers })}\n`);
  for (let customer = 1; customer <= customers; customer += 1) {
    // None is allowed as well as one: an order may have been discarded, or the walk may end before
    // it is saved. Two would mean that it was sent again as a new order.
    expect(storedOrders(`customer ${customer}`).length).toBeLessThan(2);
  }
}, 20_000);
