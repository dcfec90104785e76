import { isRecord } from '#/utils/isRecord';

const PAUSES = [300, 1000];

/**
 * Runs a statement on the host's database. For a moment that may be locked, or being replaced by a synchronisation: a
 * read that fails is asked again before it counts as failed. Anything else is sent once, as it may have been done.
 */
export async function runStatement(sql: string, send: () => Promise<unknown>): Promise<unknown> {
  if (!/^(select|with)\s/i.test(sql)) return send();
  for (const pause of PAUSES) {
    try {
      const answer = await send();
      if (!isRecord(answer) || answer.success !== false) return answer;
    } catch {
      // The last attempt tells.
    }
    await new Promise(resolve => setTimeout(resolve, pause));
  }
  return send();
}
