import type { OrderDraft } from '#/order/draft/OrderDraft';
import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import type {
  OrderPageSettings,
  OrderPrimaryField,
  OrderPrimaryFieldArgs,
} from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import type { TaggedOrder } from '#/rfid/orderTagWriter';
import { useTaggedOrder } from '#/rfid/useTaggedOrder';
import type { AppNavigation } from '#/ui/ScreenProps';
import { textOf } from '#/utils/textOf';
import { StockInOrderDetailView } from './StockInOrderDetailView';
import { StockInOrderHeaderTitle } from './StockInOrderHeaderTitle';
import { StockInOrderSaveSuccess } from './StockInOrderSaveSuccess';
import type { StockInDocumentAction } from './stockInDocumentActions';
import { stockInOf, withStockIn } from './stockInModule';

/** What reading tags and choosing suppliers add to the page. */
export type StockInProductEntry = Pick<
  OrderPageSettings,
  | 'rfidExceptionCount'
  | 'onRfidExceptionPress'
  | 'onBeforeProductSelection'
  | 'renderProductEntryAccessory'
  | 'renderProductEntryTabAccessory'
  | 'onProductsCleared'
  | 'buildDeleteSelectedItemsPatch'
>;

interface Props {
  navigation: AppNavigation;
  entry: StockInProductEntry;
  /** Each change of the order, and nothing once the page has gone. */
  onOrderChange: (order: TaggedOrder | undefined) => void;
  warehouseEnabled: boolean;
  onDocumentAction: (draft: OrderDraft, action: StockInDocumentAction) => unknown;
  onDeleted: () => void;
}

const warehouseField: OrderPrimaryField = { render: args => <WarehouseField {...args} /> };

/** The stock-in inside its screen: typed on the shared page, or shown as saved. */
export function StockInOrderPage({
  navigation,
  entry,
  onOrderChange,
  warehouseEnabled,
  onDocumentAction,
  onDeleted,
}: Props) {
  const workflow = useOrderWorkflow();
  const { mode, draft, viewAction, saveSuccessRequestId, saveSuccessDraft = draft } = workflow;
  const isJustSaved = saveSuccessRequestId !== 0;
  useReportOrderBottomSheet(isJustSaved);
  useTaggedOrder(workflow, onOrderChange);
  return (
    <>
      {mode === 'view' ? (
        <StockInOrderDetailView
          draft={draft}
          moreRequested={viewAction?.action.key === 'more'}
          onMoreRequestHandled={workflow.dismissViewAction}
          onMoreAction={action => onDocumentAction(draft, action)}
          onEdit={workflow.onEnterEdit}
          onDeleted={onDeleted}
          navigation={navigation}
        />
      ) : (
        <OrderPage
          {...workflow}
          {...entry}
          primaryField={warehouseEnabled ? warehouseField : undefined}
          stockInRfidPerformanceOptimized={true}
        />
      )}
      {isJustSaved && (
        <StockInOrderSaveSuccess
          draft={saveSuccessDraft}
          dismissSaveSuccess={workflow.dismissSaveSuccess}
          onStartNewOrder={workflow.onStartNewOrder}
          onAction={action => onDocumentAction(saveSuccessDraft, action)}
          showLanguageSelector={mode !== 'create'}
        />
      )}
    </>
  );
}

function WarehouseField({ draft, onDraftChange, onInteractionChange }: OrderPrimaryFieldArgs) {
  const { getDraft } = useOrderWorkflow();
  return (
    <StockInOrderHeaderTitle
      warehouseName={stockInOf(draft).warehouseName}
      onInteractionChange={onInteractionChange}
      onWarehouseChange={({ id, value }) =>
        onDraftChange(withStockIn(getDraft(), { warehouseId: textOf(id), warehouseName: value }))
      }
    />
  );
}
