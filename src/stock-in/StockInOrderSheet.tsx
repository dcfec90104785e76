/*
 * Shows the menu of a saved stock-in and sends each press on to the owner. The saved-order hook
 * gets the draft, the open request and the delete callback, and gives back the sheet's ref, its
 * frame and two ways of leaving it. The policy read from the config decides whether edit and
 * delete are offered; share and print entries are there regardless. Presses from both menus meet
 * in one handler, which passes each through the hook, so that nothing here closes the sheet by
 * itself.
 */
import { deletePicture, editPicture } from '#/assets/appPictures';
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { useSavedOrderSheet } from '#/order/saved/useSavedOrderSheet';
import { showToast } from '#/store/showToast';
import { useTranslate } from '#/ui/language/useTranslate';
import { MoreActionSheet } from '#/ui/sheet/MoreActionSheet';
import { MoreActionSheetMenuContent } from '#/ui/sheet/MoreActionSheetMenuContent';
import {
  type StockInDocumentAction,
  stockInPrintActions,
  stockInShareActions,
} from './stockInDocumentActions';
import { stockInOf } from './stockInModule';
import { resolveStockInOrderDetailPolicy } from './stockInOrderDetailPolicy';

export interface StockInOrderSheetProps {
  draft: OrderDraft;
  /** The header's "more" has been pressed. */
  moreRequested: boolean;
  onMoreRequestHandled: () => void;
  onMoreAction: (action: StockInDocumentAction) => unknown;
  onEdit: () => void;
}

/**
 * onDelete isn't taken out by the component: it travels in the rest of the props to the hook,
 * which is why closeToDelete needs no argument.
 */
interface Props extends StockInOrderSheetProps {
  config: AppFixedConfigSnapshot;
  onDelete: () => void;
}

/** The sheet of all that can be done with a saved stock-in. */
export function StockInOrderSheet({ config, onMoreAction, onEdit, ...requests }: Props) {
  const t = useTranslate();
  const { sheet, frame, closeToDelete, leaveFor } = useSavedOrderSheet(requests);
  const { showEdit, showDelete } = resolveStockInOrderDetailPolicy(config);

  // A container id of "12" gives the toast, while "0", an empty or a missing one lets onEdit run,
  // as NaN > 0 is false too.
  function edit() {
    // Its lines are those of the container.
    if (Number(stockInOf(requests.draft).loadContainerId) > 0) {
      showToast(t('container_inbound_not_editable'));
    } else onEdit();
  }

  // Share and print keys fall through to the last branch, where the cast checks nothing. A new
  // entry that isn't a document action needs a branch of its own before it, and no share or print
  // key may be "edit" or "delete".
  function pressAction(key: string) {
    if (key === 'edit') leaveFor(edit);
    else if (key === 'delete') closeToDelete();
    else leaveFor(() => onMoreAction(key as StockInDocumentAction));
  }

  return (
    <MoreActionSheet ref={sheet} {...frame}>
      <MoreActionSheetMenuContent
        actions={[
          ...(showEdit ? [{ key: 'edit', label: t('Edit'), icon: editPicture }] : []),
          ...(showDelete ? [{ key: 'delete', label: t('delete'), icon: deletePicture }] : []),
          ...stockInShareActions(t),
        ]}
        printActions={stockInPrintActions(t)}
        printTitle={t('Print')}
        language=""
        showLanguageSelector={false}
        onActionPress={({ key }) => pressAction(key)}
        onPrintActionPress={({ key }) => pressAction(key)}
      />
    </MoreActionSheet>
  );
}
