import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderDraftSaveStatus } from './OrderPageController';
import { type DraftBackground, type OrderDraftRepository, prepareLineTexts } from './orderDraftRepository';

/** A change is drawn before it is stored, and a quick run of changes is stored once. */
const PAUSE = 200;

interface KeptDraft extends DraftBackground {
  draft: OrderDraft;
}

/** Writes a page's new order to the device, one write after the other. */
export interface LocalDraftKeeper {
  /** From now on the page's new order is kept in this place. False where another open page has its own. */
  claim(place: number): boolean;
  /** Another page leaves the place alone. */
  isInUse(): boolean;
  /** What is to be stored from now on; nothing removes it. A closed page that lost its place leaves it alone. */
  keep(draft?: KeptDraft): void;
  /** Writes at once what still waits. Failures are told by the status. */
  settle(): Promise<void>;
}

/** By order type and place. */
const owners = new Map<string, LocalDraftKeeper>();

export function createLocalDraftKeeper(
  orderType: OrderType,
  repository: OrderDraftRepository,
  isInUse: () => boolean,
  onStatus: (status: OrderDraftSaveStatus) => void,
): LocalDraftKeeper {
  let own = { place: 0, key: '' };
  let waiting: { kept?: KeptDraft } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let writes = Promise.resolve();

  async function write(kept: KeptDraft | undefined): Promise<void> {
    let status: OrderDraftSaveStatus;
    try {
      if (kept) await repository.saveCreateDraft(orderType, kept.draft, kept, own.place);
      else await repository.removeCreateDraft(orderType, own.place);
      status = kept ? { state: 'saved', savedAt: Date.now() } : { state: 'idle' };
    } catch (error) {
      console.error('[localDraftKeeper]', error);
      status = { state: 'failed' };
    }
    if (!waiting) onStatus(status);
  }

  async function writeInSteps(): Promise<void> {
    let prepared: typeof waiting;
    while (waiting && waiting !== prepared) {
      prepared = waiting;
      if (waiting.kept) await prepareLineTexts(waiting.kept.draft.items);
    }
    await keeper.settle();
  }

  const keeper: LocalDraftKeeper = {
    claim(place) {
      const key = `${orderType}:${place}`;
      const former = owners.get(key);
      if (former === keeper) return true;
      if (former?.isInUse()) return false;
      if (owners.get(own.key) === keeper) owners.delete(own.key);
      own = { place, key };
      owners.set(key, keeper);
      if (former) writes = Promise.all([writes, former.settle()]).then(() => {});
      return true;
    },

    isInUse,

    keep(kept) {
      if (owners.get(own.key) !== keeper) return;
      if (!waiting) onStatus({ state: 'saving' });
      waiting = { kept };
      timer ??= setTimeout(writeInSteps, PAUSE);
    },

    settle() {
      clearTimeout(timer);
      timer = undefined;
      if (waiting) {
        const { kept } = waiting;
        waiting = undefined;
        writes = writes.then(() => write(kept));
      }
      return writes;
    },
  };
  return keeper;
}
