/*
 * Turns a caught value of unknown type into a toast.
 */
import { failureMessage } from '#/network/failureMessage';
import { showToast } from '#/store/showToast';

export function showFailure(error: unknown): void {
  showToast(failureMessage(error, 'request_failed'));
}
