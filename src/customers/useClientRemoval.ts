/*
 * Sends a cancellation or restoration and, once the server accepts it, adjusts the shown list in
 * place instead of reading it again. The returned function guards each customer's id, then
 * `changeState` sends the request, starts a sync of the phone's data without waiting for it, tells
 * the user and changes the list.
 */
import { useLayoutEffect, useRef, useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { failureText, isAccepted } from '#/network/answers';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import type { ClientListRecord } from './buildClientListSql';
import { deleteClient } from './clientServices';

type ChangeList = (change: (list: ClientListRecord[]) => ClientListRecord[]) => void;

/** Cancels and restores customers, each with at most one request on its way. `state` is the list's filter. */
export function useClientRemoval(state: string | undefined, changeList: ChangeList) {
  const { showToast } = useAppActions();
  const t = useTranslate();
  // Changed in place, so a second tap sees the id at once, without waiting for a render.
  const [inFlight] = useState(() => new Set<ClientListRecord['id']>());
  // The filter may change before the server answers.
  const latestState = useRef(state);
  useLayoutEffect(() => {
    latestState.current = state;
  }, [state]);

  async function changeState(id: ClientListRecord['id'], action: 'delete' | 'restore'): Promise<void> {
    const isDelete = action === 'delete';
    const answer = await deleteClient(isDelete ? { id } : { id, restore: 1 }).catch(() => null);
    // Without an answer the client or the host has told why.
    if (!answer || answer instanceof Error) return;
    if (!isAccepted(answer)) {
      showToast({ message: failureText(answer, t('request_failed')) });
      return;
    }
    syncDataWithServer(['company']).catch(() => {});
    showToast({ message: t(isDelete ? 'deleted successfully' : 'restored_successfully') });
    // Under filter "1" a cancelled customer drops out, under "2" a restored one. With another
    // filter, or none, the row stays and its `to_hide` flips, to "2" after a cancellation.
    const leavesList = latestState.current === (isDelete ? '1' : '2');
    changeList(list =>
      leavesList
        ? list.filter(client => client.id !== id)
        : list.map(client => (client.id === id ? { ...client, to_hide: isDelete ? '2' : '1' } : client)),
    );
  }

  return async (id: ClientListRecord['id'], action: 'delete' | 'restore') => {
    if (inFlight.has(id)) return;
    inFlight.add(id);
    // Released on failure as well; otherwise this customer could not be changed again while the
    // list is mounted.
    await changeState(id, action).finally(() => inFlight.delete(id));
  };
}
