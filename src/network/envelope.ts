import { showAppUpgradeRequiredWithContext } from '#/bridge/appChannels';
import { useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';

/** The body of every server answer; the payload stands in `rs`, `data`, `list` or at the top. */
export interface ApiEnvelope {
  /** 1 success, 997 the app must be upgraded, 999 the session has expired, anything else a failure. */
  status?: unknown;
  info?: string;
  message?: string;
  msg?: string;
  [payload: string]: unknown;
}

/** What the server told, under whichever name. */
export function envelopeMessage(body: unknown): string | undefined {
  if (!isRecord(body)) return undefined;
  // A record tells a person nothing.
  const message = [body.info, body.message, body.msg, body.error].find(
    text => text != null && !isRecord(text),
  );
  return message == null ? undefined : String(message);
}

export const UPGRADE_REQUIRED = 997;
export const SESSION_EXPIRED = 999;

export class AppUpgradeRequiredError extends Error {
  override name = 'AppUpgradeRequiredError';
}

interface ExaminedAnswer {
  status: number;
  data: unknown;
  config?: { responseType?: string };
}

/** An error, after starting the host's prompt, when the server no longer speaks with this version. */
export function interceptAppUpgradeRequired(answer: ExaminedAnswer): AppUpgradeRequiredError | undefined {
  const { status, data, config } = answer;
  if (status < 200 || status > 299 || !isRecord(data)) return undefined;
  if (!['json', 'text', undefined, ''].includes(config?.responseType)) return undefined;
  if (data.status !== UPGRADE_REQUIRED && data.status !== String(UPGRADE_REQUIRED)) return undefined;
  const info = typeof data.info === 'string' && data.info.trim() !== '' ? data.info : undefined;
  const message = info ?? '请升级APP';
  void promptUpgrade(info, message);
  return new AppUpgradeRequiredError(message);
}

async function promptUpgrade(info: string | undefined, message: string): Promise<void> {
  // Any answer but true, and any failure, means that the host shows nothing.
  const shown = await showAppUpgradeRequiredWithContext(info).catch(() => false);
  if (shown === true) return;
  requestAnimationFrame(() => useAppStore.getState().actions.showToast({ message }));
}

/** Held weakly: a mark never keeps a session alive. */
const expiredSessions = new WeakSet<object>();

/** True once for each session that the host hands over, so that many late answers log out once. */
export function markSessionExpiryHandled(baseQuery: object | null | undefined): boolean {
  if (!baseQuery) return true;
  if (expiredSessions.has(baseQuery)) return false;
  expiredSessions.add(baseQuery);
  return true;
}
