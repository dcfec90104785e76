import { copyStockAnew } from '#/data/copyStockAnew';
import { isAccepted, isUnreadable } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { isAbsent } from '#/network/isAbsent';
import { Network } from '#/network/Network';
import { showToast } from '#/store/showToast';

type Controller = '/SaleOrder' | '/ReturnSaleOrder' | '/Instock';

/** Shows its progress and its failure; who calls tells the other pages. */
export async function deleteSavedOrder(controller: Controller, id: string): Promise<ApiEnvelope> {
  const answer = await deleteOrder(controller, id);
  if (isAccepted(answer)) void copyStockAnew('deleteSavedOrder');
  return answer;
}

/**
 * An order that is gone counts as deleted, whoever did it: an answer may have been lost, and each further try is
 * refused.
 */
async function deleteOrder(controller: Controller, id: string): Promise<ApiEnvelope> {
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

async function isGone(controller: Controller, id: string): Promise<boolean> {
  const { error, body } = await Network.session.get(`${controller}/view`, {
    query: { id },
    showToast: false,
  });
  return error === undefined && isAbsent(body);
}
