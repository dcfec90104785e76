import { isAccepted, isOrderSubmissionRepeat, isRefused } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { generateApiToken } from '#/utils/randomText';
import { insertStorage, updateStorage } from '../storageApi';
import { buildStorageEditBody, type StorageEditForm } from './storageEditForm';

type StoredOrder = Pick<StorageEditForm, 'id' | 'lockVersion' | 'instockNo'>;

/**
 * The saves of one form. While an answer is missing, each attempt carries the same token, and the server stores the order
 * once. If it then has an earlier state of the form, an update follows.
 */
export function createStorageSave(isEdit: boolean) {
  let apiToken = generateApiToken();
  /** The states that went out with the token. */
  const sent = new Set<string>();
  let stored: StoredOrder | undefined;

  function renewToken(): void {
    apiToken = generateApiToken();
    sent.clear();
  }

  return async function save(form: StorageEditForm): Promise<ApiEnvelope> {
    const isUpdate = isEdit || stored !== undefined;
    const order = { ...form, ...stored };
    sent.add(JSON.stringify(form));
    const answer = await (isUpdate ? updateStorage : insertStorage)(
      buildStorageEditBody(order, isUpdate, apiToken),
    );
    if (!isAccepted(answer)) {
      if (isRefused(answer)) renewToken();
      return answer;
    }
    const isOutdated = isOrderSubmissionRepeat(answer) && sent.size > 1;
    renewToken();
    if (!isOutdated) return answer;
    stored = storedOrder(order, answer, isUpdate ? 'update' : 'insert');
    return save(form);
  };
}

function storedOrder(
  { id, lockVersion, instockNo }: StoredOrder,
  answer: ApiEnvelope,
  operation: 'insert' | 'update',
): StoredOrder {
  const document = {
    kind: 'stock-in-order',
    meta: { id, lockVersion },
    modules: {},
    extensions: {},
  } as const;
  const names = { operation, idName: 'instock_id', numberName: 'instock_no' };
  const { document: saved, orderNo } = savedOrderPatch({ document, orderNo: instockNo }, answer, names);
  return { id: saved.meta.id ?? '', lockVersion: saved.meta.lockVersion ?? '', instockNo: orderNo };
}
