import { type ReactElement, useEffect, useRef, useState } from 'react';
import { useAppBridge } from '#/bridge/useAppBridge';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';

export interface DeletionRequests {
  /** Asked from outside whether to delete the order. */
  deleteConfirmationRequested?: boolean;
  onDeleteConfirmationDismissed?: () => void;
}

interface Options extends DeletionRequests {
  orderId: string;
  /** In place of the usual one. */
  question?: string;
  navigation?: AppNavigation;
  /** Whether the order is gone. It has told the user of a failure, and other pages of a success. */
  remove: (id: string) => Promise<boolean>;
}

/** Asks before a saved order is deleted, then leaves its page. The owner draws the question. */
export function useSavedOrderDeletion({
  orderId,
  question,
  navigation,
  remove,
  deleteConfirmationRequested = false,
  onDeleteConfirmationDismissed,
}: Options): { askToDelete: () => void; deleteQuestion: ReactElement } {
  const t = useTranslate();
  const { smartGoBack } = useAppBridge();
  const [isAsking, setAsking] = useState(false);
  const isUnderWay = useRef(false);
  /** Going back would close whatever the user has in front by then. */
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => {
      hasLeft.current = true;
    };
  }, []);
  const isOpen = isAsking || deleteConfirmationRequested;
  // By the time of the answer the page may show another order.
  const [askedId, setAskedId] = useState(orderId);
  if (!isOpen && askedId !== orderId) setAskedId(orderId);

  function dismiss() {
    setAsking(false);
    if (deleteConfirmationRequested) onDeleteConfirmationDismissed?.();
  }

  async function deleteOrder() {
    if (askedId === '' || isUnderWay.current) return;
    isUnderWay.current = true;
    const isGone = await remove(askedId).catch(error => console.warn('[useSavedOrderDeletion]', error));
    isUnderWay.current = false;
    if (isGone && navigation && !hasLeft.current) smartGoBack(navigation);
  }

  const deleteQuestion = (
    <ConfirmDialog
      visible={isOpen}
      message={question ?? t('sure_to_delete_it')}
      cancelText={t('Cancel')}
      confirmText={t('Confirm')}
      onCancel={dismiss}
      onConfirm={() => {
        dismiss();
        void deleteOrder();
      }}
    />
  );
  return { askToDelete: () => setAsking(true), deleteQuestion };
}
