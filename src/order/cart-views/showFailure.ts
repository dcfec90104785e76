import { failureText } from '#/network/answers';
import { showToast } from '#/store/showToast';

export function showFailure(error: unknown): void {
  showToast(failureText(error, t('request_failed')));
}
