import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { Random } from '../company/random';
import type { createPhone } from './orderPhone';

/** What a random user does with orders of one type. */
interface OrderWalk {
  /** Makes an order out of an empty one; no two have the same number. */
  begin(number: number): OrderDraftPatch;
  isBegun(draft: OrderDraft): boolean;
  edit(draft: OrderDraft): OrderDraftPatch;
  /** Decides what goes wrong at the next save. */
  meetTrouble(): void;
  endTrouble(): void;
  /** `shown` is what the user saw last before the order was reported as saved. */
  expectStored(shown: OrderDraft): void;
}

const pause = (duration: number) => new Promise(resolve => setTimeout(resolve, duration));

/** Writes, saves, views and edits orders, while the network fails and the app is ended now and then. */
export async function walkOrders(
  phone: ReturnType<typeof createPhone>,
  { chance, integer }: Random,
  steps: number,
  { begin, isBegun, edit, meetTrouble, endTrouble, expectStored }: OrderWalk,
) {
  const orders = { begun: 0, saved: 0, restored: 0 };
  let user = phone.open();
  let shown = user.see().draft;

  function watch(): void {
    user.page.subscribe(() => {
      const { mode, draft } = user.see();
      if (mode !== 'view') shown = draft;
    });
  }

  async function restart(): Promise<void> {
    if (chance(0.7)) await user.page.settle();
    user = phone.open();
    watch();
    await user.ready();
    const { draftRestorePrompt } = user.see();
    if (!draftRestorePrompt) return;
    if (chance(0.9)) {
      orders.restored += 1;
      draftRestorePrompt.onRestore();
    } else draftRestorePrompt.onDiscard();
    await user.until(() => user.see().createDraftReady);
  }

  async function save(): Promise<void> {
    meetTrouble();
    const outcome = user.save();
    if (chance(0.3)) {
      await pause(integer(0, 6));
      const { mode, saveSuccessRequestId } = user.see();
      if (mode !== 'view' && saveSuccessRequestId === 0) user.change(edit(user.see().draft));
    }
    if (chance(0.1)) {
      await pause(integer(0, 6));
      await restart();
    } else if (await outcome) {
      orders.saved += 1;
      expectStored(shown);
    }
  }

  async function goOn(): Promise<void> {
    const { mode, draft, saveSuccessRequestId, loadStatus, ...operations } = user.see();
    if (loadStatus.state !== 'idle') {
      endTrouble();
      operations.retryLoad();
    } else if (saveSuccessRequestId > 0) {
      if (chance(0.5)) operations.handleStartNewOrder();
      else operations.dismissSaveSuccess();
    } else if (mode === 'view') {
      if (chance(0.5)) operations.handleEnterEdit();
      else await restart();
    } else if (!isBegun(draft)) {
      orders.begun += 1;
      user.change(begin(orders.begun));
    } else if (chance(0.02)) await restart();
    else if (chance(0.6)) user.change(edit(draft));
    else await save();
    await user.ready();
  }

  watch();
  await user.ready();
  for (let step = 0; step < steps; step += 1) await goOn();
  endTrouble();
  return orders;
}
