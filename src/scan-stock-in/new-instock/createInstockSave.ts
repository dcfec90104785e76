import { syncDataWithServer } from '#/bridge/appChannels';
import { createSubmission } from '#/network/createSubmission';
import { oncePerObject } from '#/utils/oncePerObject';
import type { ScannedSaleOrder } from '../scannedSaleOrder';
import type { InstockDraft } from './instockDraft';
import { buildInstockPayload, type InstockSaveResult, saveInstockDraft } from './saveInstockDraft';

export interface InstockSaving extends InstockSaveResult {
  /** The server's stock-in is what the draft says now. */
  isAsShown: boolean;
}

/**
 * The saves of one scanned order, also from forms that are opened one after the other. An order that is scanned anew is
 * another one: its stock-in may have been deleted.
 */
export const instockSaveOf = oncePerObject((_: ScannedSaleOrder) => createInstockSave());

/** Once it is stored nothing goes out any more: the goods would be booked twice. */
function createInstockSave() {
  const submission = createSubmission();
  let stored: { result: InstockSaveResult; content: string | undefined } | undefined;
  let lastSave: Promise<unknown> = Promise.resolve();

  async function save(draft: InstockDraft): Promise<InstockSaving> {
    const content = JSON.stringify(buildInstockPayload(draft));
    if (!stored) {
      const result = await saveInstockDraft(draft, submission);
      if (result.status !== 1) return { ...result, isAsShown: false };
      stored = { result, content: submission.isOutdated() ? undefined : content };
      // What the server has created with it; nobody waits for it.
      syncDataWithServer().catch(() => {});
    }
    return { ...stored.result, isAsShown: stored.content === content };
  }

  return {
    isStored: () => stored !== undefined,

    /** One at a time: the form that began the one under way may have been left. */
    save(draft: InstockDraft): Promise<InstockSaving> {
      const saving = lastSave.then(() => save(draft));
      lastSave = saving.catch(() => {});
      return saving;
    },
  };
}
