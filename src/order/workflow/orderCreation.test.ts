/*
 * Plays whole lives of new orders on a simulated phone with a simulated server: writing, leaving,
 * restoring and saving. The tests check that drafts of pages open at the same time don't overwrite
 * each other, that a draft is offered to the user who wrote it, and that restored orders reach the
 * server once.
 */
import { orderDraftAttachmentImagesDirectory } from '#/order/attachments/draftAttachmentFiles';
import { phoneFiles } from '#standin/host/phoneFiles';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { installTestHost } from '#standin/jest/host';
import { withOrderServer } from '#standin/jest/orderPhone';

const { createPhone, misbehave, storedOrders } = withOrderServer();
const anna = { login_user: { sys_id: '88', user_name: 'anna' } };
const bob = { login_user: { sys_id: '88', user_name: 'bob' } };
beforeEach(() => {
  installTestHost().answer('AppFixedConfig', 'getFixedConfig', () => ({}));
  setTestConfig(anna);
});

type Phone = ReturnType<typeof createPhone>;

async function write(user: ReturnType<Phone['open']>, customerName: string): Promise<void> {
  user.change({ customerName });
  // Writes the draft at once instead of waiting for the pause that gathers quick changes.
  await user.page.settle();
}

/** Takes up and saves one order after the other, until the phone offers none. */
async function saveWhatWasLeft(phone: Phone): Promise<string[]> {
  const names: string[] = [];
  for (;;) {
    const { ready, see, until, save } = phone.open();
    await ready();
    const { draftRestorePrompt } = see();
    if (!draftRestorePrompt) return names;
    draftRestorePrompt.onRestore();
    await until(() => see().createDraftReady);
    names.push(see().draft.customerName);
    // A failed save has to stop the loop here, since a draft left in storage could be offered
    // again without end.
    expect(await save()).toBe(true);
  }
}

test('a new order above an open one leaves it and its pictures alone, and each is saved once', async () => {
  const phone = createPhone();
  const picture = `${orderDraftAttachmentImagesDirectory({ orderType: 'sales-order', kind: 'create' })}/a.jpg`;
  phoneFiles.set(picture, new Blob(['stain']));
  const below = phone.open();
  await below.ready();
  below.change({ attachments: [{ kind: 'local', localPath: picture, captionName: 'a.jpg' }] });
  await write(below, 'Anna');

  const above = phone.openAbove({ source: 'copy-sale-order', sourceId: '3' });
  await above.ready();
  await write(above, 'Bruno');
  expect(await above.save()).toBe(true);
  above.see().handleStartNewOrder();
  await above.ready();
  expect(above.see().draftRestorePrompt).toBeUndefined();
  await write(above, 'Carla');
  above.page.close();
  // The lower page goes on writing to its own place after the upper one has closed.
  below.change({ remark: 'soon' });
  await below.page.settle();

  // Sorted, because the order in which drafts are offered isn't what is checked. Bruno is missing
  // as that order was saved before.
  expect((await saveWhatWasLeft(phone)).sort()).toEqual(['Anna', 'Carla']);
  for (const name of ['Anna', 'Bruno', 'Carla']) expect(storedOrders(name)).toHaveLength(1);
  expect(storedOrders('Anna')).toMatchObject([{ remark: 'soon' }]);
});

test('an order whose save met the end of the session waits for the same user', async () => {
  const phone = createPhone();
  const { ready, change, save } = phone.open();
  await ready();
  change({ customerName: 'Dora' });
  misbehave({ status: 999 });
  const saved = save();
  // The save isn't awaited yet, so the login disappears while it is under way.
  setTestConfig({});
  expect(await saved).toBe(false);

  // Nobody is logged in: whose order it is can't be told, and a new one must not take its place.
  const unknown = phone.open();
  await unknown.ready();
  expect(unknown.see().draftRestorePrompt).toBeUndefined();
  await write(unknown, 'Emma');
  // Erasing the name leaves an empty order, and Dora's draft must still be the one offered below.
  await write(unknown, '');
  setTestConfig(anna);
  expect(await saveWhatWasLeft(phone)).toEqual(['Dora']);
  expect(storedOrders('Dora')).toHaveLength(1);

  const left = phone.open();
  await left.ready();
  await write(left, 'Fabio');
  // One draft is stored, so the empty answer for the other user below can't come from empty
  // storage.
  expect(phone.stored.size).toBe(1);
  setTestConfig(bob);
  expect(await saveWhatWasLeft(phone)).toEqual([]);
});
