import type { InstockDraft } from './instockDraft';
import { buildInstockPayload, type InstockSaveResult, saveInstockDraft } from './saveInstockDraft';

export interface InstockSaving {
  result: InstockSaveResult;
  /** The server's stock-in is what the draft says now. */
  isAsShown: boolean;
  /** False for a stock-in that was stored before. */
  isSent: boolean;
}

/**
 * The saves of one draft. Once it is stored nothing goes out any more: the goods would be booked twice. While an answer
 * is missing the server may hold any of the states that were sent, and of these it keeps the first that reached it.
 */
export function createInstockSave() {
  const sent = new Set<string>();
  let stored: { result: InstockSaveResult; content: string | undefined } | undefined;

  return {
    isStored: () => stored !== undefined,

    async save(draft: InstockDraft, apiToken: string): Promise<InstockSaving> {
      const content = JSON.stringify(buildInstockPayload(draft));
      if (stored) return { result: stored.result, isAsShown: stored.content === content, isSent: false };
      sent.add(content);
      const result = await saveInstockDraft(draft, apiToken);
      if (result.status === 1) {
        const isCertain = !result.isRepeat || sent.size === 1;
        stored = { result, content: isCertain ? content : undefined };
        return { result, isAsShown: isCertain, isSent: true };
      }
      return { result, isAsShown: false, isSent: true };
    },
  };
}
