import { useEffect, useEffectEvent, useRef } from 'react';
import { StyleSheet } from 'react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { SaveSuccessIcon } from '#/ui/icons/SaveSuccessIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import type { MoreActionSheetHandle } from '#/ui/sheet/MoreActionSheet';
import { Text } from '#/ui/Text';
import { normalColors, normalStyles } from '#/ui/theme';

export interface SavedOrderSheetRequests {
  draft: OrderDraft;
  /** The sheet stands alone, over the header too: what is chosen is done once the saved order is shown. */
  popupOnly?: boolean;
  moreRequested?: boolean;
  onMoreRequestHandled?: () => void;
  /** Not 0: the order has just been saved, and the sheet says so. */
  saveSuccessRequestId?: number;
  /** The sheet has closed; gets what is to be done next, if anything. */
  onSaveSuccessHandled?: (followUp?: () => unknown) => void;
  /** Asks the whole view whether to delete. */
  onRequestDeleteConfirmation?: () => void;
}

interface Options extends SavedOrderSheetRequests {
  onDelete: () => void;
  onOpen?: () => void;
  onClosed?: () => void;
}

/** What follows once the sheet has closed. */
interface Closing {
  followUp?: () => unknown;
  /** Whoever closed it has told the page already. */
  isTold?: boolean;
  asksToDelete?: boolean;
}

/**
 * Opens and closes the sheet of all that can be done with a saved order. The owner draws a `MoreActionSheet` with
 * `sheet` as its ref and `frame` as its properties.
 */
export function useSavedOrderSheet({ popupOnly = false, saveSuccessRequestId = 0, ...options }: Options) {
  const { draft, moreRequested = false } = options;
  const sheet = useRef<MoreActionSheetHandle>(null);
  const isOpen = useRef(false);
  const closing = useRef<Closing>({});
  const isAfterSave = saveSuccessRequestId !== 0;

  const open = useEffectEvent(() => {
    if (moreRequested) options.onMoreRequestHandled?.();
    if (isOpen.current) return;
    isOpen.current = true;
    options.onOpen?.();
    requestAnimationFrame(() => sheet.current?.open({ animated: !isAfterSave }));
  });
  const isWanted = moreRequested || isAfterSave;
  useEffect(() => {
    if (isWanted) open();
  }, [isWanted]);

  function closed() {
    const { followUp, isTold, asksToDelete } = closing.current;
    closing.current = {};
    isOpen.current = false;
    options.onClosed?.();
    if (!isTold) options.onSaveSuccessHandled?.(followUp);
    if (asksToDelete) options.onDelete();
  }

  function close(next: Closing = {}) {
    closing.current = next;
    sheet.current?.handleClose();
  }

  return {
    sheet,
    isAfterSave,
    frame: {
      onClose: closed,
      coverNavigation: popupOnly,
      overlayOpacity: isAfterSave ? 0.58 : undefined,
      showCloseButton: !isAfterSave,
      popupStyle: styles.sheet,
      overlayContent: isAfterSave && <SavedMessage orderNo={draft.orderNo} />,
    },
    close,
    closeToDelete() {
      close(popupOnly ? { followUp: options.onRequestDeleteConfirmation } : { asksToDelete: true });
    },
    /** Closes the sheet and does the step, after the change of page where there is one. */
    leaveFor(step: () => unknown) {
      close(popupOnly ? { followUp: () => quietly(step) } : {});
      if (!popupOnly) quietly(step);
    },
  };
}

function SavedMessage({ orderNo }: { orderNo: string }) {
  const t = useTranslate();
  return (
    <>
      <SaveSuccessIcon />
      <Text style={normalStyles.saveSuccessTitle}>{t('Saved successfully')}</Text>
      {orderNo !== '' && <Text style={normalStyles.saveSuccessNo}>{orderNo}</Text>}
    </>
  );
}

/** The host tells its own failures. */
export async function quietly(step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    console.warn('[SavedOrderSheet]', error);
  }
}

const styles = StyleSheet.create({
  sheet: { backgroundColor: normalColors.pageBg, borderTopLeftRadius: 8, borderTopRightRadius: 8 },
});
