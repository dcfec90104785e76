import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import type { AppNavigation } from '#/ui/ScreenProps';

/** What the screen of an order tells its page about the saved order. */
export interface SavedOrderPageProps {
  navigation: AppNavigation;
  /** The product to begin with. */
  focusProductId?: string;
  /** Of the screen, since it outlives the change from the sheet after a save to the saved order. */
  deleteConfirmationRequested: boolean;
  onDeleteConfirmationChange: (requested: boolean) => void;
}

/** What a page gives to the view of its saved order, and to the same view as a sheet while a save is reported. */
export function useSavedOrderViews({
  navigation,
  focusProductId,
  deleteConfirmationRequested,
  onDeleteConfirmationChange,
}: SavedOrderPageProps) {
  const workflow = useOrderWorkflow();
  const { draft, viewAction, dismissViewAction, onEnterEdit: onEdit, saveSuccessRequestId } = workflow;
  const isJustSaved = saveSuccessRequestId !== 0;
  useReportOrderBottomSheet(isJustSaved);
  return {
    saved: {
      draft,
      navigation,
      focusProductId,
      moreRequested: viewAction?.action.key === 'more',
      onMoreRequestHandled: dismissViewAction,
      printRequested: viewAction?.action.key === 'print',
      onPrintRequestHandled: dismissViewAction,
      deleteConfirmationRequested,
      onDeleteConfirmationDismissed: () => onDeleteConfirmationChange(false),
      onEdit,
    },
    justSaved: isJustSaved && {
      popupOnly: true,
      draft: workflow.saveSuccessDraft ?? draft,
      navigation,
      saveSuccessRequestId,
      onSaveSuccessHandled: workflow.dismissSaveSuccess,
      onRequestDeleteConfirmation: () => onDeleteConfirmationChange(true),
      onEdit,
      onStartNewOrder: workflow.onStartNewOrder,
    },
  };
}
