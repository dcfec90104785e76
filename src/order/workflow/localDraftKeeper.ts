import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderDraftSaveStatus } from './OrderPageController';
import { type OrderDraftRepository, prepareLineTexts } from './orderDraftRepository';

/** A change is drawn before it is stored, and a quick run of changes is stored once. */
const PAUSE = 200;

interface KeptDraft {
  draft: OrderDraft;
  submission?: OrderSubmissionContext;
}

/** Writes a page's new order to the device, one write after the other. */
export interface LocalDraftKeeper {
  /** Pages of one order type share the stored draft; from now on it is this page's. */
  claim(): void;
  /** What is to be stored from now on; nothing removes it. A page that lost the draft to another leaves it alone. */
  keep(draft?: KeptDraft): void;
  /** Writes at once what still waits. Failures are told by the status. */
  settle(): Promise<void>;
}

const owners = new Map<OrderType, LocalDraftKeeper>();

export function createLocalDraftKeeper(
  orderType: OrderType,
  repository: OrderDraftRepository,
  onStatus: (status: OrderDraftSaveStatus) => void,
): LocalDraftKeeper {
  let waiting: { kept?: KeptDraft } | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let writes = Promise.resolve();

  async function write(kept: KeptDraft | undefined): Promise<void> {
    let status: OrderDraftSaveStatus;
    try {
      if (kept) await repository.saveCreateDraft(orderType, kept.draft, kept.submission);
      else await repository.removeCreateDraft(orderType);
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
    claim() {
      const former = owners.get(orderType);
      if (former === keeper) return;
      owners.set(orderType, keeper);
      if (former) writes = Promise.all([writes, former.settle()]).then(() => {});
    },

    keep(kept) {
      if (owners.get(orderType) !== keeper) return;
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
