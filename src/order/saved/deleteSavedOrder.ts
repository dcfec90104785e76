import { isAccepted, isRefused, isUnreadable } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { Network } from '#/network/Network';
import { showToast } from '#/store/showToast';

/** Orders that the server may have deleted: its answer was lost on the way. */
const undecided = new Set<string>();

/**
 * Shows its progress and its failure; who calls tells the other pages. An order that is gone after a lost answer counts as
 * deleted, since each further try would be refused.
 */
export async function deleteSavedOrder(
  controller: '/SaleOrder' | '/ReturnSaleOrder' | '/Instock',
  id: string,
): Promise<ApiEnvelope> {
  const answer = await httpClient.get(`${controller}/delete`, { id }, { showLoading: true, type: 'delete' });
  if (isAccepted(answer)) return answer;
  const order = `${controller}/${id}`;
  if (!isRefused(answer)) undecided.add(order);
  if (!undecided.has(order) || !(await isGone(controller, id))) {
    if (isUnreadable(answer)) showToast(t('request_failed'));
    return answer;
  }
  undecided.delete(order);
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
