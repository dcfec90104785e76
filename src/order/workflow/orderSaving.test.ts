/*
 * Plays whole saves on an opened order page and checks what the callback handed over by beforeSave
 * is told when they end. openOrder builds a page whose beforeSave adds a line to the order while
 * the save waits. The tests then change the draft, save, and look at the page state and the calls
 * of ended.
 */
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import { contents, orderLine, withOrderServer } from '#standin/jest/orderPhone';

const { createPhone, misbehave, storedOrders } = withOrderServer();
const pause = (duration = 0) => new Promise(resolve => setTimeout(resolve, duration));

/** An order that waits for a tag at each save. */
async function openOrder(settings?: Partial<OrderWorkflowConfig>) {
  const order = createPhone(settings).open();
  const ended = jest.fn();
  const beforeSave = jest.fn<ReturnType<BeforeSave>, []>(async () => {
    await pause(5);
    order.change({ items: [orderLine('tag')] });
    return ended;
  });
  // Set only after opening, since beforeSave itself changes the order through the opened page.
  order.page.update({ ...order.input, beforeSave });
  await order.ready();
  return { ...order, beforeSave, ended };
}

test('what has to come in first is checked and sent with the order', async () => {
  const { save, change, see, ended } = await openOrder({
    validate: ({ draft }) => (draft.items.length === 0 ? { message: 'What is sold?' } : undefined),
  });
  change({ customerName: 'Lea' });
  expect(await save()).toBe(true);
  expect(ended.mock.calls).toEqual([[true]]);
  expect(storedOrders('Lea')).toEqual([contents(see().draft)]);
  expect(see().saveSuccessDraft).toMatchObject({ document: { meta: { lockVersion: '1' } } });
});

test('an order stays open when that fails, when it can’t be saved, and when the server refuses it', async () => {
  const { save, change, see, beforeSave, ended } = await openOrder();
  beforeSave.mockRejectedValueOnce(new Error('Two tags are missing'));
  expect(await save()).toBe(false);
  // The rejected beforeSave handed over no callback and the checks were not reached, so there are
  // no issues and nobody to tell.
  expect([see().submitErrorMessage, see().validationIssues, ended.mock.calls]).toEqual([
    'Two tags are missing',
    [],
    [],
  ]);
  expect(await save()).toBe(false);
  change({ customerName: 'Mia' });
  misbehave(null, { refusal: true });
  expect(await save()).toBe(false);
  // Three saves but two calls: the first failed before it had a callback.
  expect(ended.mock.calls).toEqual([[false], [false]]);
  expect(storedOrders('Mia')).toEqual([]);
});

test('a question doesn’t end the save, but its refusal does', async () => {
  const { change, see, until, beforeSave, ended } = await openOrder({
    getSaveConfirmation: () => ({ message: 'Free of charge?', cancelText: '', confirmText: '' }),
  });
  change({ customerName: 'Nora' });
  const ask = async () => {
    see().handleSave();
    await until(() => see().saveConfirmationPrompt);
    // The prompt appears while the save is still finishing; without this pause the next check
    // could pass before ended had its chance to be called.
    await pause();
  };
  await ask();
  expect(ended).not.toHaveBeenCalled();
  see().handleCancelSaveConfirmation();
  expect(ended.mock.calls).toEqual([[false]]);
  await ask();
  see().handleConfirmSave();
  await until(() => see().saveSuccessRequestId > 0);
  await pause();
  expect(ended.mock.calls).toEqual([[false], [true]]);
  // Once for each ask: the confirmed save finds the callback still waiting and doesn't run
  // beforeSave again.
  expect(beforeSave).toHaveBeenCalledTimes(2);
});
