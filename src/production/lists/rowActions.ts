import { isAccepted, isRefused, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import { type ApiEnvelope, isNetworkRequestError } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';

interface Outcome {
  done: string;
  /** Unless the server says why. */
  failed: string;
  /** Also of an expired session, which the user is told by being logged out. */
  tellsExpiry?: boolean;
}

/**
 * Asks the server to change an order, and tells how it went. Nothing is answered unless it has. `refresh` reads what is
 * listed again after a refusal: a colleague may have been quicker.
 */
export async function carryOut(
  request: Promise<ApiEnvelope>,
  { done, failed, tellsExpiry = false }: Outcome,
  refresh?: () => unknown,
): Promise<ApiEnvelope | undefined> {
  // It fails only where the app is too old, which the user has been told.
  const answer = await request.catch(() => undefined);
  if (!answer) return undefined;
  const { showToast } = useAppStore.getState().actions;
  if (isAccepted(answer)) {
    showToast({ message: t(done) });
    return answer;
  }
  if (isNetworkRequestError(answer)) showToast({ message: t('network_error_retry_later') });
  else if (tellsExpiry || answer.status !== SESSION_EXPIRED) {
    showToast({ message: messageText(answer.info) || t(failed) });
  }
  if (isRefused(answer)) void refresh?.();
  return undefined;
}

export const deletion: Outcome = { done: 'deleted successfully', failed: 'Failed to delete' };
export const completion: Outcome = { done: 'Operation succeeded', failed: 'Operation failed' };
