/*
 * Loads a sales order by its id and keeps it up to date while the page is open. The first render,
 * the returned `reload` and the host's reload notice all go through `load`, and only the answer to
 * the latest call is kept. A notice about a changed customer is different: it patches the names in
 * the order at hand without a request.
 */
import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent, useState } from 'react';
import { useNativeEvent } from '#/bridge/useNativeEvent';
import type { ServerFields } from '#/data/serverValues';
import { isAccepted, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import { getSalesOrderView } from '#/sales-order/salesOrderApi';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { textOf } from '#/utils/textOf';

interface ShownOrder {
  /** What every action on the page is about, also before the order is here. */
  id: string;
  /**
   * Absent while loading and after a failure.
   */
  order?: ServerFields;
  isLoading: boolean;
  errorText: string;
}

/** The order on the page, which follows the host's notices. */
export function useSaleDetailOrder(firstId: string) {
  const t = useTranslate();
  // `useState` keeps one instance for the life of the page; a new one on each render would know
  // nothing of earlier calls.
  const [latest] = useState(latestOnly);
  const [shown, setShown] = useState<ShownOrder>({
    id: firstId,
    isLoading: firstId !== '',
    errorText: '',
  });
  const { id } = shown;

  async function load(wanted = id) {
    // Comes before the check for an empty id, so that this too overtakes a request still under
    // way.
    const isCurrent = latest.next();
    setShown({ id: wanted, isLoading: wanted !== '', errorText: '' });
    if (wanted === '') return;
    const { sys_id } = useAppStore.getState().fixConfiguration;
    // A failed request becomes an answer like any other, so that `failureOf` can read its message.
    const answer = await getSalesOrderView({ id: wanted, sys_id }).catch((error): ServerFields => error);
    if (!isCurrent()) return;
    const order = isAccepted(answer) && isRecord(answer.rs) ? answer.rs : undefined;
    const errorText = order ? '' : failureOf(answer, t('network_error_click_retry'));
    setShown({ id: wanted, order, isLoading: false, errorText });
  }

  const start = useEffectEvent(() => void load());
  useEffect(() => {
    start();
    return latest.cancel;
  }, [latest]);

  const isMissing = id === '';
  const tellMissing = useEffectEvent(() => showToast(t('missing_sale_order_id'), 1000));
  useEffect(() => {
    if (isMissing) tellMissing();
  }, [isMissing]);

  // Read from the context because it may be undefined outside a navigator; the page then counts as
  // the one in front.
  const screen = useContext(NavigationContext);
  useNativeEvent('NativeNotReloadSaleOrder', notice => {
    // A notice without an id is taken to mean the order shown.
    const named = textOf(notice?.saleOrderID) || id;
    // Another order is the business of the page in front.
    if (named === id || screen?.isFocused() !== false) void load(named);
  });
  useNativeEvent('NativeNotClientDetail', ({ reason, clientID, clientName, client_type_name }) => {
    if (reason !== 'client_update' || !clientID) return;
    setShown(current => {
      // For another customer the same object is returned, so React has nothing to redraw.
      if (textOf(current.order?.client_id) !== textOf(clientID)) return current;
      const order = {
        ...current.order,
        ...(typeof clientName === 'string' && { client_name: clientName }),
        ...(typeof client_type_name === 'string' && { client_type_name }),
      };
      return { ...current, order };
    });
  });

  return { ...shown, reload: () => load() };
}

/** Nothing for an expired session: the user is being signed out. */
function failureOf(answer: unknown, fallback: string): string {
  const { status, message, info } = isRecord(answer) ? answer : {};
  if (status === SESSION_EXPIRED) return '';
  return (message !== 'Network Error' && messageText(info)) || fallback;
}
