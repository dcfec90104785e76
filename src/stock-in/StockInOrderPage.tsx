/*
 * Chooses between the saved order's view and the shared editing page, and lays the save-success
 * sheet over either. The order comes from the surrounding workflow, while the tag controls come
 * from the parent; the page connects the two by reporting order changes to the tagging. Sharing,
 * printing and the like leave through `onDocumentAction`, with the draft they are meant for.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import { useReportOrderBottomSheet } from '#/order/form/OrderBottomSheetScope';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderPrimaryField, OrderPrimaryFieldArgs } from '#/order/workflow/OrderPageSettings';
import { OrderPage } from '#/order/workflow/page/OrderPage';
import { useOrderWorkflow } from '#/order/workflow/useOrderWorkflow';
import { lineEpcs } from '#/rfid/orderEpcs';
import { RfidDeductionToggle } from '#/rfid/RfidDeductionToggle';
import { RfidScanControl } from '#/rfid/RfidScanControl';
import { removeEpcsFromRfidExceptions } from '#/rfid/stockInRfidExceptions';
import { useTaggedOrder } from '#/rfid/useTaggedOrder';
import type { AppNavigation } from '#/ui/ScreenProps';
import { textOf } from '#/utils/textOf';
import { useSameFunction } from '#/utils/useSameFunction';
import { StockInOrderDetailView } from './StockInOrderDetailView';
import { StockInOrderHeaderTitle } from './StockInOrderHeaderTitle';
import { StockInOrderSaveSuccess } from './StockInOrderSaveSuccess';
import type { StockInDocumentAction } from './stockInDocumentActions';
import { stockInOf, withStockIn } from './stockInModule';
import type { StockInTagControls } from './useStockInTags';

interface Props {
  navigation: AppNavigation;
  tags: StockInTagControls;
  warehouseEnabled: boolean;
  onDocumentAction: (draft: OrderDraft, action: StockInDocumentAction) => unknown;
  onDeleted: () => void;
}

/**
 * Made once outside the component, so the page gets the same object on each render. `render`
 * returns an element instead of calling the function, which lets the field use hooks of its own.
 */
const warehouseField: OrderPrimaryField = { render: args => <WarehouseField {...args} /> };

/** The stock-in inside its screen: typed on the shared page, or shown as saved. */
export function StockInOrderPage({ navigation, tags, warehouseEnabled, onDocumentAction, onDeleted }: Props) {
  const workflow = useOrderWorkflow();
  // The draft that was saved is kept apart from the one on the page. The current draft stands in
  // only while the workflow names no saved one.
  const { mode, draft, viewAction, saveSuccessRequestId, saveSuccessDraft = draft } = workflow;
  // Zero means that no save is waiting to be shown.
  const isJustSaved = saveSuccessRequestId !== 0;
  useReportOrderBottomSheet(isJustSaved);
  useTaggedOrder(workflow, tags.onOrderChange);

  // The same for good: tags change the order several times a second, and these controls only call them.
  const scan = useSameFunction(tags.onScanPress);
  const toggleSubtraction = useSameFunction(() => tags.onSubtractionChange(!tags.isSubtracting));
  // Without a reader this is `false`, which React draws as nothing; the same holds for the toggle
  // below.
  const scanControl = tags.isReaderShown && (
    <RfidScanControl
      scanActive={tags.isScanning}
      showDeduction={false}
      showActiveGradient={false}
      onScanPress={scan}
    />
  );
  const subtractionToggle = tags.isReaderShown && (
    <RfidDeductionToggle checked={tags.isSubtracting} onPress={toggleSubtraction} />
  );
  // The success sheet stands outside the choice of mode, so a change of mode does not take it
  // away. Its actions use `saveSuccessDraft`, those of the view use `draft`: after a save the two
  // need not be the same order.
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
          primaryField={warehouseEnabled ? warehouseField : undefined}
          rfidExceptionCount={tags.exceptionCount}
          onRfidExceptionPress={tags.onExceptionPress}
          onBeforeProductSelection={tags.onBeforeProductSelection}
          onProductsCleared={tags.onProductsCleared}
          renderProductEntryAccessory={() => scanControl}
          renderProductEntryTabAccessory={() => subtractionToggle}
          buildDeleteSelectedItemsPatch={exceptionsWithoutLines}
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

/** Tags wait for the user only as long as the order has their goods. */
function exceptionsWithoutLines(
  removed: readonly OrderItem[],
  { stockInRfidInstockedEpcs }: OrderDraft,
  { reason }: { reason: 'delete' | 'clear' },
): OrderDraftPatch {
  // Clearing empties both lists, as no line is left that a waiting tag could belong to.
  if (reason === 'clear') return { stockInRfidUnlinkedEpcs: [], stockInRfidInstockedEpcs: [] };
  // Deleting some lines takes only their tags out of the already stocked ones. The unlinked tags
  // are not part of this patch and so remain: they found no line, and removing one says nothing
  // about them.
  return {
    stockInRfidInstockedEpcs: removeEpcsFromRfidExceptions(stockInRfidInstockedEpcs, lineEpcs(removed)),
  };
}

/**
 * The change is built on `getDraft()`, asked at the moment of choosing, because tags may have
 * altered the order since this render. An emptied field arrives here too, with an empty id and
 * name, and so clears the warehouse.
 */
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
