/*
 * Checks an order draft's life from loading and editing to saving and restoring, against a
 * simulated server and phone storage. A test usually opens a page with createPhone, waits for
 * ready, changes the draft and saves, then compares what see() shows with what was submitted,
 * stored on the server or kept on the phone. Pages opened from the same phone share its stored
 * drafts, and misbehave sets the troubles that a request meets. The last long test mixes such
 * steps at random.
 */
import { waitFor } from '@testing-library/react-native';
import type { OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmitArgs } from '#/order/draft/orderSubmission';
import { OrderSubmissionPartiallySavedError } from '#/order/draft/orderSubmissionErrors';
import { useAppStore } from '#/store/useAppStore';
import { createRandom } from '#standin/company/random';
import { phoneFiles } from '#standin/host/phoneFiles';
import { contents, emptyOrder, orderLine, withOrderServer } from '#standin/jest/orderPhone';
import { walkOrders } from '#standin/jest/orderWalk';

/**
 * The first argument of misbehave disturbs the connection, the second makes the server refuse. A
 * refusal is used up by one save, which is why the loops below set it anew each time, while a call
 * without arguments ends a disturbance.
 */
const { createPhone, misbehave, storedOrders } = withOrderServer();
const pause = (duration: number) => new Promise(resolve => setTimeout(resolve, duration));
/**
 * Reads the global store, which outlives a single test, so a toast may still be there from an
 * earlier one.
 */
const toast = () => useAppStore.getState().ui.toast?.message;

// The request reaches the server and only its answer is lost. The second save must therefore
// replace the stored order of one line by that of two lines, not add another beside it.
test('an order that is changed after a lost answer is stored once, with the changes', async () => {
  const { save, change, ready, see } = createPhone().open();
  await ready();
  change({ customerName: 'Anna', items: [orderLine('a')] });
  misbehave({ disconnect: 'after' });
  expect(await save()).toBe(false);
  expect(see().submitErrorMessage).toBe(t('No Network'));
  change({ items: [orderLine('a'), orderLine('b')] });
  misbehave();
  expect(await save()).toBe(true);
  expect(storedOrders('Anna')).toEqual([contents(see().draft)]);
});

test('a slow first request that arrives after a refusal stores no second order', async () => {
  // With 250 here and a delay of 1000 below, the first save ends as failed while its request is
  // still on the way.
  const { save, change, ready, see } = createPhone({}, 250).open();
  await ready();
  change({ customerName: 'Bruno' });
  misbehave({ delay: 1000 });
  expect(await save()).toBe(false);
  change({ remark: 'soon' });
  misbehave(null, { refusal: true });
  expect(await save()).toBe(false);
  expect(see().submitErrorMessage).toBe('Not in stock');
  expect(await save()).toBe(true);
  // Gives the delayed first request time to arrive. Without this wait the count would be taken
  // before a second order could appear.
  await pause(1000);
  expect(storedOrders('Bruno')).toEqual([contents(see().draft)]);
});

test('tags read while the order is on its way follow as an update, once the order has an id', async () => {
  const sent: OrderSubmitArgs[] = [];
  // The first answer brings a number but no document, so the order still has no id after it; the
  // second answer brings the document with id 7.
  const answers: OrderDraftPatch[] = [{ orderNo: 'S1' }, { document: savedDocument('7') }, {}];
  const { save, change, ready, see } = createPhone({
    async submit(args) {
      sent.push(args);
      // The line is added while the first request is out: that request carries no lines, but the
      // page's draft already has one. The save therefore ends as false, and the next one sends the
      // line.
      if (sent.length === 1) change({ items: [orderLine('tag')] });
      return answers[sent.length - 1];
    },
  }).open();
  await ready();
  change({ customerName: 'Carla' });
  // Nobody knows the order's id yet, so that the tag would make a second one.
  expect(await save()).toBe(false);
  expect(sent).toHaveLength(1);
  expect(await save()).toBe(true);
  expect(sent.map(({ mode, draft }) => [mode, draft.items.length])).toEqual([
    ['create', 0],
    ['create', 1],
  ]);
  // Both requests are creates, so the shared token is what ties the second to the first.
  expect(sent[1]?.submission.apiToken).toBe(sent[0]?.submission.apiToken);
  expect(see().saveSuccessDraft).toMatchObject({ orderNo: 'S1', document: savedDocument('7') });
});

test('what follows a save is repeated alone, unless the order has been changed', async () => {
  // Reports the order as saved and hands over synchronise as the step that is still to be done,
  // then runs that step itself. When it fails, the page knows both the document and what remains.
  const submit = jest.fn<Promise<OrderDraftPatch>, [OrderSubmitArgs]>(async ({ onSaved }) => {
    const patch = { document: savedDocument('8') };
    await onSaved(patch, synchronise);
    await synchronise();
    return patch;
  });
  // Declared after submit, which is fine because submit reads it only when a save calls it.
  const synchronise = jest.fn().mockRejectedValue(new Error('No host'));
  const { save, change, ready, see } = createPhone({ submit }).open();
  await ready();
  change({ customerName: 'Dora' });
  // The first round calls submit once and synchronise once. The second leaves submit at one call
  // and brings synchronise to two, as only the remaining step is repeated.
  for (const attempts of [1, 2]) {
    expect(await save()).toBe(false);
    expect(see().submitErrorMessage).toBe('No host');
    expect([submit.mock.calls.length, synchronise.mock.calls.length]).toEqual([1, attempts]);
  }
  change({ remark: 'soon' });
  synchronise.mockResolvedValue(undefined);
  expect(await save()).toBe(true);
  // The changed remark makes a full submit necessary again. It goes out as an edit, since the
  // first one already brought the document with id 8.
  expect(submit.mock.calls.map(([{ mode }]) => mode)).toEqual(['create', 'edit']);
});

// A blank message, a bare status and a plain status code all lead to the general sentence, while a
// timeout and a lost network have texts of their own. The second column is a translation key that
// passes through t.
test.each([
  [new Error(' '), 'Sorry, something went wrong.Please wait'],
  [{ status: 0 }, 'Sorry, something went wrong.Please wait'],
  [new Error('Request failed with status code 502'), 'Sorry, something went wrong.Please wait'],
  [new Error('timeout of 200000ms exceeded'), 'Request timed out'],
  [new Error('Network Error'), 'No Network'],
])('a save that fails without a word for the user is told all the same: %s', async (failure, told) => {
  for (const orderType of ['sales-order', 'stock-in-order'] as const) {
    const submit = jest.fn().mockRejectedValue(failure);
    const { save, change, ready, see } = createPhone({ submit, orderType }).open();
    await ready();
    change({ customerName: 'Edda' });
    expect(await save()).toBe(false);
    expect(see().submitErrorMessage).toBe(t(told));
  }
});

test('a second tap sends nothing, and the first waits for what is still being typed and fetched', async () => {
  const submit = jest.fn(async ({ draft }: OrderSubmitArgs) => ({ ...draft, document: savedDocument('9') }));
  // A placeholder until loadCreateDraft puts the resolver of the attachments promise here, so that
  // the test decides when the pictures arrive.
  let arrive = (_: unknown[]) => {};
  const { save, change, ready, see, settleFields } = createPhone({
    submit,
    async loadCreateDraft({ onAttachmentsLoaded }) {
      onAttachmentsLoaded(new Promise(resolve => (arrive = resolve as typeof arrive)));
    },
  }).open();
  await ready();
  // A field hands over its text only when it is asked to settle, so the name Emma exists only
  // because the save asks for it before it sends.
  settleFields.mockImplementation(async () => change({ customerName: 'Emma' }));
  const isSaved = save();
  // The second tap falls while the first save still waits for the pictures. At the end submit has
  // a single call, with both the late name and the late picture.
  see().handleSave();
  await pause(0);
  expect(submit).not.toHaveBeenCalled();
  const picture = { kind: 'local', localPath: '/a.jpg', captionName: 'a.jpg' };
  arrive([picture]);
  expect(await isSaved).toBe(true);
  expect(submit.mock.calls.map(([{ draft }]) => [draft.customerName, draft.attachments])).toEqual([
    ['Emma', [picture]],
  ]);
});

// Cancelling ends the round, so the next tap starts at the first question. Confirming leads on to
// the second, but the remark changed in between makes the earlier consent void, and the first
// question returns.
test('questions are asked one by one, and anew when the order has changed meanwhile', async () => {
  const submit = jest.fn(async () => ({ document: savedDocument('10') }));
  const { until, change, ready, see } = createPhone({
    submit,
    getSaveConfirmation: () =>
      ['Free of charge?', 'Without an address?'].map(message => ({
        message,
        cancelText: '',
        confirmText: '',
      })),
  }).open();
  await ready();
  change({ customerName: 'Fabio' });
  const asked = async (message: string) => until(() => see().saveConfirmationPrompt?.message === message);
  see().handleSave();
  await asked('Free of charge?');
  see().handleCancelSaveConfirmation();
  await pause(0);
  see().handleSave();
  await asked('Free of charge?');
  see().handleConfirmSave();
  await asked('Without an address?');
  change({ remark: 'soon' });
  see().handleConfirmSave();
  await asked('Free of charge?');
  await pause(0);
  // Two confirmations follow each other without a wait, and together they must lead to one
  // request.
  see().handleConfirmSave();
  see().handleConfirmSave();
  await until(() => see().saveSuccessRequestId > 0);
  expect(submit).toHaveBeenCalledTimes(1);
});

test('an order without a server stays on the phone when it is saved', async () => {
  const phone = createPhone({ orderType: 'pre-order', submit: undefined, loadViewDraft: undefined });
  const first = phone.open();
  await first.ready();
  first.change({ customerName: 'Gino' });
  // Clears what an earlier test may have left in the store, as otherwise the check for no toast
  // could fail without cause.
  useAppStore.getState().actions.hideToast();
  first.see().handleSave();
  await pause(20);
  expect(first.left).toHaveBeenCalledTimes(1);
  expect(toast()).toBeUndefined();
  const second = phone.open();
  await second.ready();
  // The first page was left by saving, yet its draft is still offered here: with no submit
  // function, the phone's copy is the only one.
  second.see().draftRestorePrompt?.onRestore();
  await second.until(() => second.see().createDraftReady);
  expect(second.see().draft.customerName).toBe('Gino');
});

// Only a route with a source yields Helga, so a new order that showed her again would reveal that
// the conversion had been repeated.
test('after a converted order the next new one asks about the draft that was left, and converts nothing', async () => {
  const loadCreateDraft = jest.fn<
    Promise<OrderDraftPatch>,
    Parameters<NonNullable<OrderWorkflowConfig['loadCreateDraft']>>
  >(async ({ routeParams }) => (routeParams.source ? { customerName: 'Helga' } : {}));
  const phone = createPhone({ loadCreateDraft, submit: async () => ({ document: savedDocument('11') }) });
  const plain = phone.open();
  await plain.ready();
  plain.change({ customerName: 'left behind' });
  await plain.page.settle();

  const { save, change, ready, see, until, page } = phone.open({
    source: 'convert-pre',
    sourceId: '3',
    sys_id: '88',
  });
  await ready();
  expect(see().draft.customerName).toBe('Helga');
  change({ remark: 'soon' });
  expect(await save()).toBe(true);
  see().handleStartNewOrder();
  await ready();
  // Starting a new order drops source and sourceId from the parameters but keeps sys_id.
  expect(loadCreateDraft.mock.lastCall?.[0].routeParams).toEqual({ sys_id: '88' });
  see().draftRestorePrompt?.onRestore();
  await until(() => see().createDraftReady);
  expect(see().draft.customerName).toBe('left behind');

  expect(await save()).toBe(true);
  see().handleStartNewOrder();
  await ready();
  expect(see().draftRestorePrompt).toBeUndefined();
  await page.settle();
  // The restored draft has been saved by now, so neither a question nor a stored copy may remain.
  expect(phone.stored.size).toBe(0);
});

test('late defaults spare what the user has touched, and a restored order', async () => {
  let deliver = (_: OrderDraftPatch) => {};
  const phone = createPhone({
    async loadCreateDraft({ onDefaultsLoaded }) {
      deliver = onDefaultsLoaded;
    },
  });
  const { change, ready, see, page } = phone.open();
  await ready();
  deliver({ basicId: '1' });
  change({ salesmanName: 'Ida' });
  deliver({ salesmanName: 'Jan', logisticsId: '2' });
  // Before the first edit, a default such as basicId is taken over. After it the later patch has
  // no effect here, not even on logisticsId, which the user never touched.
  expect(see().draft).toMatchObject({ basicId: '1', salesmanName: 'Ida', logisticsId: '' });
  await page.settle();
  // Opening a second page runs loadCreateDraft again, so from here on deliver feeds this page and
  // no longer the first.
  const next = phone.open();
  await next.ready();
  next.see().draftRestorePrompt?.onRestore();
  await next.until(() => next.see().createDraftReady);
  deliver({ logisticsId: '2' });
  expect(next.see()).toMatchObject({
    preserveDraftValues: true,
    draft: { salesmanName: 'Ida', logisticsId: '' },
  });
});

/** A new order that begins with the number S1, though the next one is still on its way. */
async function openNumbered(settings?: Partial<OrderWorkflowConfig>) {
  let deliver = (_: OrderDraftPatch) => {};
  const opened = createPhone({
    createDefaultDraft: () => ({ ...emptyOrder(), orderNo: 'S1' }),
    async loadCreateDraft({ onDefaultsLoaded }) {
      deliver = onDefaultsLoaded;
    },
    ...settings,
  }).open();
  await opened.ready();
  opened.change({ customerName: 'Nora' });
  // deliver is read only after ready, when loadCreateDraft has put in the page's own callback;
  // taken earlier, it would be the empty function.
  return { ...opened, deliver };
}

test('a number that comes amid a save is for the next try, once the server has refused the former', async () => {
  const { deliver, see, save } = await openNumbered();
  misbehave({ delay: 50, disconnect: 'before' });
  const unanswered = save();
  // Twenty milliseconds lie within the request's delay of fifty, so the new number S2 comes while
  // the save is still running.
  await pause(20);
  deliver({ orderNo: 'S2' });
  expect(await unanswered).toBe(false);
  const numbers = [see().draft.orderNo];
  for (const _ of ['first', 'second']) {
    misbehave(null, { refusal: true });
    expect(await save()).toBe(false);
    numbers.push(see().draft.orderNo);
  }
  // The first refusal leaves it open whether the lost request arrives.
  expect(numbers).toEqual(['S1', 'S1', 'S2']);
  expect(await save()).toBe(true);
});

// The error carries a document, so the page knows that the server holds the order under S1. From
// then on a newly delivered number must not replace it, although the save itself counts as failed.
test('a number that comes once the server has the order, though not all of it, changes nothing', async () => {
  const { deliver, see, save } = await openNumbered({
    async submit() {
      throw new OrderSubmissionPartiallySavedError('No pictures', { document: savedDocument('7') });
    },
  });
  expect(await save()).toBe(false);
  deliver({ orderNo: 'S2' });
  expect(see().draft.orderNo).toBe('S1');
});

/**
 * The storage key of a new sales order's draft. The tests below use it to plant drafts directly
 * and to read what was written, so it must match the key that the page uses.
 */
const key = 'sale:order-draft:sales-order:create';

// The three texts are cut-off JSON, data without an items list, and a draft whose user name is bob
// rather than anna. In each case the entry must go, not just remain unoffered.
test.each([
  ['that cannot be read', '{"data":'],
  ['without lines', JSON.stringify({ sys_id: '88', user_name: 'anna', data: { remark: 'a' } })],
  [
    'of another user',
    JSON.stringify({ sys_id: '88', user_name: 'bob', data: { ...emptyOrder(), remark: 'a' } }),
  ],
])('a stored draft %s is removed without a question', async (_, text) => {
  const phone = createPhone();
  phone.stored.set(key, text);
  const { ready, see } = phone.open();
  await ready();
  expect([see().draftRestorePrompt, phone.stored.size]).toEqual([undefined, 0]);
});

test('a stored draft that lacks fields gets those of a new order', async () => {
  const phone = createPhone();
  const data = { items: [{ ...orderLine('a'), epcTags: ['A1'] }], remark: 'a' };
  phone.stored.set(key, JSON.stringify({ sys_id: '88', user_name: 'anna', data }));
  const { ready, see, until } = phone.open();
  await ready();
  see().draftRestorePrompt?.onRestore();
  await until(() => see().createDraftReady);
  // Stored values win over those of the empty order, which fills in only the fields that the
  // stored data does not have.
  expect(see().draft).toEqual({ ...emptyOrder(), ...data });
});

// Each row gives a change made on the first page and the number expected after restoring, when the
// next free one has moved from S1 to S2. A7 differs from the loaded S1 and so counts as typed,
// while a document pins S1.
test.each<[string, OrderDraftPatch, string]>([
  ['is the next free one', {}, 'S2'],
  ['is the next free one where there was none', { orderNo: '' }, 'S2'],
  ['stays if the user typed it', { orderNo: 'A7' }, 'A7'],
  ['stays if the server has the order', { document: savedDocument('7') }, 'S1'],
])("a restored order's number %s", async (_, typed, number) => {
  let nextNumber = 'S1';
  const phone = createPhone({ loadCreateDraft: async () => ({ orderNo: nextNumber }) });
  const first = phone.open();
  await first.ready();
  first.change({ remark: 'a', ...typed });
  await first.page.settle();
  nextNumber = 'S2';
  const { ready, see, until } = phone.open();
  await ready();
  see().draftRestorePrompt?.onRestore();
  await until(() => see().createDraftReady);
  expect(see().draft).toMatchObject({ remark: 'a', orderNo: number });
});

// Goes through three pages of one phone. The second restores S1, though S2 is the next free
// number, because the unanswered request may have used it. The third shows that the change to S2
// after the second refusal was also stored.
test('the number of an order whose save got no answer stays until the server refuses it', async () => {
  let nextNumber = 'S1';
  const phone = createPhone({ loadCreateDraft: async () => ({ orderNo: nextNumber }) });
  const first = phone.open();
  await first.ready();
  first.change({ customerName: 'Karl' });
  misbehave({ disconnect: 'before' });
  expect(await first.save()).toBe(false);
  misbehave();
  nextNumber = 'S2';
  const { ready, see, until, save, page } = phone.open();
  await ready();
  see().draftRestorePrompt?.onRestore();
  await until(() => see().createDraftReady);
  expect(see().draft.orderNo).toBe('S1');
  // The first refusal leaves it open whether the lost request arrives.
  for (const _ of ['first', 'second']) {
    misbehave(null, { refusal: true });
    expect(await save()).toBe(false);
  }
  await page.settle();
  const last = phone.open();
  await last.ready();
  last.see().draftRestorePrompt?.onRestore();
  await last.until(() => last.see().createDraftReady);
  expect(last.see().draft.orderNo).toBe('S2');
});

describe('on the next day', () => {
  // Plays the part of today's date: createDefaultDraft reads it on each call, so assigning it
  // moves the page to another day.
  let deliveryDate = '';
  beforeEach(() => {
    deliveryDate = '2026-12-31';
  });
  const createDefaultDraft = () => ({ ...emptyOrder(), deliveryDate });
  // A signal that is never aborted, for rests that are meant to take effect.
  const wanted = new AbortController().signal;

  test('an empty new order begins anew, but not one in which something has been entered', async () => {
    // In the morning the network is not there yet.
    const loadCreateDraft = jest.fn().mockResolvedValueOnce({ orderNo: 'S1' });
    const { ready, see, change, settleFields } = createPhone({ createDefaultDraft, loadCreateDraft }).open();
    await ready();
    // On the same day a rest has nothing to do and does not even ask the fields to settle.
    await see().handleRest(wanted);
    expect(settleFields).not.toHaveBeenCalled();
    deliveryDate = '2027-01-01';
    // The date has changed, but the aborted signal means that this rest is no longer wanted, so
    // the old draft stays.
    await see().handleRest(AbortSignal.abort());
    expect(see().draft.deliveryDate).toBe('2026-12-31');
    await see().handleRest(wanted);
    await ready();
    // The second load returns nothing, as only the first was given a result. The number S1 must
    // therefore have been carried over from the old draft.
    expect(see().draft).toMatchObject({ deliveryDate: '2027-01-01', orderNo: 'S1' });
    deliveryDate = '2027-01-02';
    // The field in use hands it over only now.
    settleFields.mockImplementation(async () => change({ remark: 'a' }));
    await see().handleRest(wanted);
    expect(see().draft).toMatchObject({ deliveryDate: '2027-01-01', remark: 'a' });
  });

  test('no tag is read until the order has begun anew: it would belong to none', async () => {
    const { ready, see, page, input } = createPhone({
      createDefaultDraft,
      // The load takes 20 ms, so there is a span in which the new order is not ready yet and
      // resuming would come too early.
      loadCreateDraft: () => pause(20).then(() => ({})),
    }).open();
    await ready();
    const resumed = jest.fn();
    // beforeSave returns the function that resumes reading. It records the page's state at that
    // moment, which shows below that it ran once, with the new draft ready.
    page.update({ ...input, beforeSave: async () => () => resumed(see().createDraftReady, see().draft) });
    deliveryDate = '2027-01-01';
    await see().handleRest(wanted);
    await ready();
    expect(resumed.mock.calls).toEqual([[true, see().draft]]);
    expect(see().draft.deliveryDate).toBe('2027-01-01');
  });

  test('an order that was made from another keeps its date', async () => {
    const { ready, see } = createPhone({ createDefaultDraft }).open({ source: 'convert-pre' });
    await ready();
    deliveryDate = '2027-01-01';
    await see().handleRest(wanted);
    expect(see()).toMatchObject({ createDraftReady: true, draft: { deliveryDate: '2026-12-31' } });
  });
});

test('a new order that holds nothing of the user leaves nothing on the phone', async () => {
  const phone = createPhone();
  const { change, ready, see, page } = phone.open();
  await ready();
  // A change from the system does not count as the user's. It is stored along with the remark, but
  // once the remark is cleared it cannot keep the draft on the phone by itself.
  see().handleDraftChange({ currencyId: '2' }, { source: 'system' });
  change({ remark: 'a' });
  await page.settle();
  expect(JSON.parse(phone.stored.get(key) ?? '')).toMatchObject({
    kind: 'create',
    orderType: 'sales-order',
    sys_id: '88',
    user_name: 'anna',
    data: { remark: 'a', currencyId: '2' },
  });
  change({ remark: '' });
  await page.settle();
  expect(phone.stored.size).toBe(0);
});

describe('a saved order', () => {
  const order = { ...emptyOrder(), document: savedDocument('12'), items: [orderLine('a')] };

  test('is not loaded over the edits when its screen draws anew, and keeps the saved lines apart', async () => {
    const loadEditDraft = jest.fn(async () => order);
    const { page, input, see, ready, change } = createPhone({ loadEditDraft }).open({ mode: 'edit', id: 12 });
    await ready();
    change({ items: [] });
    // The new config and route parameters have the same content but are other objects, so a page
    // that compared them by identity would load again and bring back the deleted line.
    page.update({ ...input, config: { ...input.config }, routeParams: { mode: 'edit', id: 12 } });
    see().handleDraftChange({ customerTypeName: 'Shop' }, { source: 'system' });
    expect(loadEditDraft.mock.calls).toEqual([[{ orderId: '12', routeParams: { mode: 'edit', id: 12 } }]]);
    expect(see()).toMatchObject({ draft: { items: [] }, originalItems: order.items });
  });

  test('leaves its added pictures on the phone until no page needs them', async () => {
    const folder = '/files/sales-order-draft-attachments/sales-order/edit';
    const isThere = () => phoneFiles.has(folder);
    let answer = (_: OrderDraftPatch) => {};
    const phone = createPhone({
      loadEditDraft: async () => order,
      // The save stays open until the test calls answer, so the next page of the same order opens
      // while the first one is still saving.
      submit: () => new Promise(resolve => (answer = resolve)),
    });
    const edited = { mode: 'edit', id: 12 };
    const { change, ready, see } = phone.open(edited);
    await ready();
    phoneFiles.set(folder, null);
    change({ customerName: 'Lea' });
    see().handleSave();
    await phone.open(edited).ready();
    await pause(20);
    expect(isThere()).toBe(true);
    answer({});
    // Another order is opened above the edited one, which keeps its page beneath, and so the
    // folder must still stay. It goes only after the same order is opened again.
    await phone.openAbove({ mode: 'edit', id: 13 }).ready();
    await pause(20);
    expect(isThere()).toBe(true);
    await phone.open(edited).ready();
    await waitFor(() => expect(isThere()).toBe(false));
  });

  test('stays in view until it can be edited, and comes back when that fails', async () => {
    // The first attempt to load for editing fails and later ones succeed. The view is loaded only
    // once, so after the failure the page falls back on the order that it still holds.
    const loadEditDraft = jest.fn().mockRejectedValueOnce(new Error('Locked')).mockResolvedValue(order);
    const loadViewDraft = jest.fn(async () => order);
    const { see, ready, left } = createPhone({ loadEditDraft, loadViewDraft }).open({ mode: 'view', id: 12 });
    await ready();
    see().handleEnterEdit();
    expect(see()).toMatchObject({ mode: 'view', draft: order, preserveViewDuringEditLoad: true });
    await ready();
    expect(see()).toMatchObject({ mode: 'view', draft: order, preserveViewDuringEditLoad: false });
    expect(toast()).toBe('Locked');
    see().handleEnterEdit();
    await ready();
    expect(see().mode).toBe('edit');
    expect([loadViewDraft.mock.calls.length, left.mock.calls.length]).toEqual([1, 0]);
  });

  test.each([
    ['', false],
    [' once, also if the user is quicker', true],
  ])('can be fetched again after a lost connection; other failures close it%s', async (_, isLeft) => {
    jest.useFakeTimers();
    const loadViewDraft = jest
      .fn()
      .mockRejectedValueOnce(new Error('Network Error'))
      .mockRejectedValue(new Error(''));
    const { see, left } = createPhone({ loadViewDraft }).open({ mode: 'view', id: 12 });
    await jest.advanceTimersByTimeAsync(0);
    expect(see().loadStatus).toMatchObject({ state: 'failed', retryable: true });
    see().retryLoad();
    // The retry fails for good, and the page stays 2700 ms for the message to be read: at 2699 it
    // is still returning, one millisecond later it has left.
    await jest.advanceTimersByTimeAsync(2699);
    expect([see().loadStatus.state, toast(), left.mock.calls.length]).toEqual([
      'returning',
      t('load_failed'),
      0,
    ]);
    // Here the user leaves before the time is up, and the timer must not leave a second time.
    if (isLeft) see().handleBack();
    await jest.advanceTimersByTimeAsync(1);
    expect(left).toHaveBeenCalledTimes(1);
    jest.useRealTimers();
  });
});

test('whatever goes wrong, an order that is reported as saved is on the server once, as shown', async () => {
  // A run is repeatable by its seed, which SEED can replace; otherwise it is 9.
  const random = createRandom(Number(process.env.SEED ?? 9));
  const { chance, integer, pick } = random;
  // Two of the five entries are no trouble at all. The delay of 40 is longer than the 25 given to
  // createPhone, so such a request may arrive after its save has been given up.
  const troubles = [null, null, { disconnect: 'after' }, { disconnect: 'before' }, { delay: 40 }] as const;
  const orders = await walkOrders(createPhone({}, 25), random, 3000, {
    begin: number => ({ customerName: `customer ${number}` }),
    isBegun: ({ customerName }) => customerName !== '',
    edit({ items }) {
      // If no line stands at this place, as in an order without lines, the filter and the map
      // below leave the content as it is.
      const at = integer(0, items.length);
      return pick<OrderDraftPatch>([
        { remark: pick(['none', 'soon', 'call first']) },
        { items: [...items, orderLine(`line ${integer(0, 1e9)}`)] },
        { items: items.filter((_, place) => place !== at) },
        { items: items.map((item, place) => (place === at ? orderLine(item.id, integer(1, 9)) : item)) },
      ]);
    },
    meetTrouble: () =>
      misbehave(pick(troubles.map(trouble => ({ trouble }))).trouble, {
        refusal: chance(0.15),
        pictures: chance(0.1),
        host: chance(0.1),
      }),
    endTrouble: misbehave,
    expectStored: shown => expect(storedOrders(shown.customerName)).toEqual([contents(shown)]),
  });
  // Looks at each order begun, also those never reported as saved: they may be on the server once
  // or not at all, but not twice.
  for (let customer = 1; customer <= orders.begun; customer += 1) {
    expect(storedOrders(`customer ${customer}`).length).toBeLessThan(2);
  }
  // Keeps the walk from passing without having tested much, as more than fifty orders must have
  // been saved and more than fifty restored.
  expect(Math.min(orders.saved, orders.restored)).toBeGreaterThan(50);
}, 120_000);

/**
 * An empty order's document with an id added, which is how the tests tell the page that the server
 * has the order.
 */
function savedDocument(id: string) {
  const { document } = emptyOrder();
  return { ...document, meta: { id, lockVersion: '1' } };
}
