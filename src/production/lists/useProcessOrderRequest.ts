import { useState } from 'react';
import type { ServerFields } from '#/data/serverValues';
import { isAccepted, isRefused, messageText } from '#/network/answers';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { type ProcessOrderAction, sendProcessOrderAction } from './processOrders';

interface Texts {
  loading: string;
  failed: string;
}

/**
 * Asks the server for what a popup begins with. Nothing is answered after a refusal, which the user is told, nor when
 * the popup isn't wanted any more: the user has left the screen, or has asked for another one since. `refresh` reads
 * the order again after a refusal: a colleague may have been quicker, and the screen would go on offering the goods.
 */
export function useProcessOrderRequest(isWanted: () => boolean, refresh: (orderId: string) => unknown) {
  const [latest] = useState(latestOnly);
  return async (
    orderId: string,
    action: ProcessOrderAction,
    processId: string,
    { loading, failed, fields }: Texts & { fields?: Record<string, unknown> },
  ): Promise<ServerFields | undefined> => {
    const { showLoadingToast, hideToast } = useAppStore.getState().actions;
    const isCurrent = latest.next();
    showLoadingToast(loading);
    // It fails only where the app is too old, which the user has been told.
    const answer = await sendProcessOrderAction(orderId, action, processId, fields).catch(() => undefined);
    if (!isCurrent()) return undefined;
    hideToast();
    if (!isWanted()) return undefined;
    if (isAccepted(answer) && isRecord(answer.rs)) return answer.rs;
    showToast(messageText(answer?.info) || failed, 2000);
    if (isRefused(answer)) void refresh(orderId);
    return undefined;
  };
}
