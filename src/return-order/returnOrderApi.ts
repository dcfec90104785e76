import { AppEvent } from '#/bridge/AppEvent';
import { isAccepted } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { deleteSavedOrder } from '#/order/saved/deleteSavedOrder';
import { textOf } from '#/utils/textOf';

/** Each hands back the answer as it is, or the error that stands for a missing one. */

export interface ReturnOrderQuery {
  id: string;
}

export function getReturnOrderEdit({ id }: ReturnOrderQuery): Promise<ApiEnvelope> {
  return httpClient.get('/ReturnSaleOrder/edit', { id }, { showToast: false });
}

export function getReturnOrderView({ id }: ReturnOrderQuery): Promise<ApiEnvelope> {
  return httpClient.get('/ReturnSaleOrder/view', { id }, { showToast: false });
}

/** Shows its progress and its failure, and tells the other pages. */
export async function deleteReturnOrder({ id }: ReturnOrderQuery): Promise<ApiEnvelope> {
  const answer = await deleteSavedOrder('/ReturnSaleOrder', id);
  if (isAccepted(answer)) {
    await AppEvent.publish({
      name: 'return-order.changed',
      payload: { id: textOf(id), action: 'deleted' },
    });
  }
  return answer;
}
