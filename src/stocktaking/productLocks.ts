import { isNetworkRequestError } from '#/network/HttpClient';
import { showToast } from '#/store/showToast';
import {
  confirmStocktakingProductLocks,
  isStocktakingSessionExpiredError,
  type LockAnswer,
  setStocktakingProductLock,
} from './stocktakingServer';

interface LockRequest {
  productIds: readonly string[];
  answer: Promise<LockAnswer>;
  /** Once the answer has been taken over; false after a failure. */
  isAnswered: Promise<boolean>;
}

/** The products that this screen holds on the server, and what is on its way there. */
export function createProductLocks() {
  const held = new Set<string>();
  const requests = new Set<LockRequest>();
  /** What each product's next lock has to wait for. */
  const unlocks = new Map<string, Promise<void>>();
  let releases = 0;

  /** `onAnswer` isn't called for what is released meanwhile, nor is anybody told of its failure. */
  function lock(
    productIds: readonly string[],
    warehouseId: string,
    { isWanted, onAnswer }: { isWanted: () => boolean; onAnswer: (answer: LockAnswer) => void },
  ): Promise<boolean> {
    const added = productIds.filter(id => !held.has(id));
    for (const id of added) held.add(id);
    const sentAfter = releases;
    const isReleased = () => sentAfter !== releases;
    const letGo = (ids: readonly string[]) => {
      if (!isReleased()) for (const id of ids) held.delete(id);
    };
    const answer = confirmStocktakingProductLocks(productIds, warehouseId);

    async function takeOver(): Promise<boolean> {
      try {
        const { granted, lockedByOthers } = await answer;
        letGo(productIds.filter(id => !granted.has(id)));
        letGo(lockedByOthers.map(({ product_id }) => product_id));
        if (!isReleased() && isWanted()) onAnswer({ granted, lockedByOthers });
        return true;
      } catch (failure) {
        letGo(added);
        if (!isReleased() && isWanted()) {
          console.warn('[Stocktaking] lock products failed:', failure);
          tellFailure(failure);
        }
        return false;
      } finally {
        requests.delete(request);
      }
    }
    const request: LockRequest = { productIds, answer, isAnswered: takeOver() };
    requests.add(request);
    return request.isAnswered;
  }

  /** Until it has ended, these products are not locked again. */
  function follow(productIds: readonly string[], work: Promise<void>): Promise<void> {
    const own = work.finally(() => {
      for (const id of productIds) if (unlocks.get(id) === own) unlocks.delete(id);
    });
    for (const id of productIds) unlocks.set(id, own);
    return own;
  }

  function unlock(productIds: readonly string[]): Promise<void> {
    return follow(productIds, sendUnlock(productIds));
  }

  /** A lock that is still on its way has to be given back as soon as it is granted. */
  async function unlockGranted({ answer, productIds }: LockRequest): Promise<void> {
    const { granted } = await answer;
    const ids = productIds.filter(id => granted.has(id) && !held.has(id));
    if (ids.length > 0) await unlock(ids);
  }

  /** Fails with the first failure, once everything has ended. */
  async function releaseAllProductLocks(): Promise<void> {
    releases += 1;
    const onTheirWay = [...requests];
    const asked = new Set(onTheirWay.flatMap(({ productIds }) => productIds));
    const granted = [...held].filter(id => !asked.has(id));
    held.clear();
    const work = new Set(unlocks.values());
    if (granted.length > 0) work.add(unlock(granted));
    for (const request of onTheirWay) {
      // An earlier release may look after it already.
      const followed = request.productIds.map(id => unlocks.get(id)).find(Boolean);
      work.add(followed ?? follow(request.productIds, unlockGranted(request)));
    }
    const results = await Promise.allSettled(work);
    const failed = results.find(result => result.status === 'rejected');
    if (failed) throw failed.reason;
  }

  return {
    isHeld: (productId: string) => held.has(productId),
    lock,
    unlock,
    releaseAllProductLocks,
    /** Until no unlock of these products is under way; fails with theirs. */
    async untilUnlocked(productIds: readonly string[]): Promise<void> {
      const pending = () => productIds.flatMap(id => unlocks.get(id) ?? []);
      for (let work = pending(); work.length > 0; work = pending()) await Promise.all(work);
    },
    /** False when one of the locks under way has failed. */
    async untilAnswered(): Promise<boolean> {
      const answers = await Promise.all([...requests].map(({ isAnswered }) => isAnswered));
      return !answers.includes(false);
    },
  };
}

async function sendUnlock(productIds: readonly string[]): Promise<void> {
  try {
    await setStocktakingProductLock('unlock', productIds);
  } catch (failure) {
    console.warn('[Stocktaking] unlock products failed:', failure);
    // The client has told of the network.
    if (!isNetworkRequestError(failure)) tellFailure(failure);
    throw failure;
  }
}

export function tellFailure(failure: unknown): void {
  if (isStocktakingSessionExpiredError(failure)) return;
  if (isNetworkRequestError(failure)) showToast(t('network_error_check_network'));
  else showToast(failure instanceof Error ? failure.message : String(failure));
}
