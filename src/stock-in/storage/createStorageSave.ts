/*
 * Sends a stock-in form as an insert or an update and remembers what the server has already
 * stored. The closure belongs to one form: a second form sharing it would be saved under the first
 * one's id.
 */
import { isAccepted } from '#/network/answers';
import { createSubmission } from '#/network/createSubmission';
import type { ApiEnvelope } from '#/network/HttpClient';
import { savedOrderPatch } from '#/order/workflow/submissionAnswer';
import { insertStorage, updateStorage } from '../storageApi';
import { buildStorageEditBody, type StorageEditForm } from './storageEditForm';

type StoredOrder = Pick<StorageEditForm, 'id' | 'lockVersion' | 'instockNo'>;

/** The saves of one form. If the server has stored an earlier state of it, whose answer was lost, an update follows. */
export function createStorageSave(isEdit: boolean) {
  const submission = createSubmission();
  let stored: StoredOrder | undefined;

  return async function save(form: StorageEditForm): Promise<ApiEnvelope> {
    const isUpdate = isEdit || stored !== undefined;
    // The stored values come last, so the server's id and lock version win over those of the form.
    const order = { ...form, ...stored };
    const answer = await submission.send(
      buildStorageEditBody(order, isUpdate),
      isUpdate ? updateStorage : insertStorage,
    );
    // A refusal goes back to the caller as it is, and so does an acceptance of the current state.
    if (!isAccepted(answer) || !submission.isOutdated()) return answer;
    stored = storedOrder(order, answer, isUpdate ? 'update' : 'insert');
    // With stored now set, this round is an update carrying the newer content.
    return save(form);
  };
}

/**
 * Wraps the three values in an otherwise empty document, the shape savedOrderPatch takes, and
 * unpacks them again.
 */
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
