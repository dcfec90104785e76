import { isAccepted, isRefused, isUnreadable } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { Network } from '#/network/Network';
import { showToast } from '#/store/showToast';

/**
 * Shows its progress and its failure; who calls tells the other pages. An order that is gone counts as deleted, whoever
 * did it: an answer may have been lost, and each further try is refused.
 */
export async function deleteSavedOrder(
  controller: '/SaleOrder' | '/ReturnSaleOrder' | '/Instock',
  id: string,
): Promise<ApiEnvelope> {
  const answer = await httpClient.get(`${controller}/delete`, { id }, { showLoading: true, type: 'delete' });
  if (isAccepted(answer)) return answer;
  if (!(await isGone(controller, id))) {
    if (isUnreadable(answer)) showToast(t('request_failed'));
    return answer;
  }
  // In place of the failure that was told.
  showToast(t('delete_success'));
  return { status: 1 };
}

async function isGone(controller: string, id: string): Promise<boolean> {
  const { ok, error, body } = await Network.session.get(`${controller}/view`, {
    query: { id },
    showToast: false,
  });
  return !ok && error === undefined && isRefused(body);
}
