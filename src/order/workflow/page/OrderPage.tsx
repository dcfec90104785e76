/*
 * Draws the page on which one order is edited: an optional primary field, a panel for adding
 * products, two tabs, a footer with totals and the controller that runs product entry. What is
 * shown comes from `draft`, while handlers that run later are given `getDraft`, and changes leave
 * through `onDraftChange`. The entry controller and the selected list hand their functions up into
 * two holders, through which the page's own handlers call them. Validation issues become a route
 * that feeds the choice of tab and the field to focus. Swipes, typing, overlays and the height of
 * the footer meet here because several children depend on them.
 */
import { useState } from 'react';
import { Keyboard, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import {
  OrderProductEntryController,
  type OrderProductEntryControls,
} from '#/order/cart-views/OrderProductEntryController';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { IS_SHORT_SCREEN } from '#/ui/portal/ActualDimensions';
import { SingleOpenSwipeProvider, useSingleOpenSwipe } from '#/ui/swipe/SingleOpenSwipe';
import { useSameFunction } from '#/utils/useSameFunction';
import { primaryFieldHeight } from '../collapsiblePrimaryField';
import type { OrderPageProps } from '../OrderPageSettings';
import { useCollapsiblePrimaryField } from '../useCollapsiblePrimaryField';
import { EntryPanel } from './EntryPanel';
import { createHolder } from './holder';
import { MoreTab } from './MoreTab';
import { OrderTabBar, OrderTabPanel } from './OrderTabBar';
import { orderAmountLines } from './orderFooterTexts';
import { changeFromProductEntry, type OrderPageEditing } from './orderPageEdits';
import { productCountOf, resolveOrderPageRules } from './orderPageRules';
import { getOrderStatisticBarHeight, orderPageStyles } from './orderPageStyles';
import { routeOrderIssues } from './orderValidationRoute';
import { scrollHandlersOf } from './primaryFieldCollapse';
import { SelectedTab } from './SelectedTab';
import { StatisticsFooter } from './StatisticsFooter';
import { saleHistoryContextOf } from './saleHistoryContext';
import { useClientTypePrices } from './useClientTypePrices';
import { useEntryCheck } from './useEntryCheck';
import { useImagePreview } from './useImagePreview';
import { useOrderPageTabs } from './useOrderPageTabs';
import { PageOverlays, usePageOverlays } from './usePageOverlay';
import { useSame } from './useSame';
import { useSelectedProductsModel } from './useSelectedProductsModel';

/**
 * Added to the list's bottom padding on top of the footer and primary field, so the last line
 * keeps a gap of 10 even when neither is there. The other tab gets the bare `bottomSpace`.
 */
const SPACE_BELOW_LINES = 10;

/** The page on which an order of any type is edited. */
export function OrderPage(props: OrderPageProps) {
  // The provider has to stand above the body, because the body itself calls `useSingleOpenSwipe`
  // and can't read from a provider that it renders.
  return (
    <SingleOpenSwipeProvider>
      <OrderPageBody {...props} />
    </SingleOpenSwipeProvider>
  );
}

function OrderPageBody(props: OrderPageProps) {
  const { config, mode, draft, getDraft, onDraftChange, primaryField, buildDeleteSelectedItemsPatch } = props;
  const { createDraftReady, preserveDraftValues, validationIssues, validationRequestId } = props;
  const { orderType } = config;
  const read = useAppFixedConfig().objectForNestedKeyPath;
  // Resolved from the current draft in each render, so what is allowed may change while the order
  // is being edited.
  const rules = useSame(resolveOrderPageRules(config, mode, draft, read));
  const { isEditable, canAddProducts } = rules;
  // Only an explicit false from `visible` hides the field. A field without `visible`, or one whose
  // `visible` gives undefined, is shown as long as the order is editable.
  const isPrimaryFieldShown =
    isEditable && primaryField !== undefined && primaryField.visible?.({ mode, draft }) !== false;
  const isSalesOrder = orderType === 'sales-order';
  const isStockIn = orderType === 'stock-in-order';
  const isReturnOrder = orderType === 'return-order';

  // State without a setter keeps one holder for the life of the page, and filling it draws
  // nothing. The controller at the end of the tree fills it through `onControlsChange`; the calls
  // through it use `?.` and so do nothing while it is empty.
  const [entry] = useState(() => createHolder<OrderProductEntryControls>());
  // Takes the function that closes the list's native swipes. `SelectedTab` passes it up once the
  // list has it ready.
  const [nativeSwipes] = useState(() => createHolder<() => void>());
  const swipes = useSingleOpenSwipe();
  // Defined before the hooks that take it: only then does it stay the same function.
  const closeSwipes = () => {
    // Open rows can belong to the provider or to the native list, and neither knows of the other,
    // so both are told to close.
    swipes.closeAll();
    nativeSwipes.get()?.();
  };
  // What the edit functions need, in one object that is new in each render. It carries `getDraft`
  // and not the draft, so that an edit confirmed after a wait can start from the lines of that
  // moment.
  const page: OrderPageEditing = { config, getDraft, onDraftChange, buildDeleteSelectedItemsPatch, entry };

  // `entryIssue` belongs to this render and feeds the route; `findEntryIssue` is called at the
  // moment of a press.
  const { entryIssue, findEntryIssue } = useEntryCheck(config, draft, getDraft);
  const [isEntryBlocking, setEntryBlocking] = useState(false);
  const [hasWarehouseSelector, setWarehouseSelector] = useState(false);
  const [isTyping, setTyping] = useState(false);
  const { preview, showImages } = useImagePreview();
  // The entry controller's overlay and the image preview are reported here directly. Overlays
  // further down, such as the price editor and the question before a deletion, join in through
  // `PageOverlays`.
  const registerOverlay = usePageOverlays(
    isEntryBlocking || preview !== undefined,
    props.onBlockingOverlayChange,
  );

  // A request to reveal the field counts only while the field is shown. Otherwise the route is
  // told that nothing was revealed, and the id below stays undefined.
  const isPrimaryFieldRevealed =
    isPrimaryFieldShown && validationIssues.some(issue => issue.revealPrimaryField);
  const primaryFieldRequestId = isPrimaryFieldRevealed ? validationRequestId : undefined;
  const route = routeOrderIssues(entryIssue, validationIssues, isPrimaryFieldRevealed);
  // Has to follow the route, which it takes as input. `isMoreOpened` decides whether `MoreTab` is
  // mounted at all, and `tab` which panel is in front.
  const { tab, isMoreOpened, openTab } = useOrderPageTabs(createDraftReady, route, validationRequestId);

  const isRoomScarce = IS_SHORT_SCREEN && (isSalesOrder || isStockIn);
  // While someone types in the form on a short screen, the entry panel and tab bar go and the
  // primary field is forced shut, which leaves their height to the form. They come back as soon as
  // typing ends or the tab changes.
  const isFormAlone = isRoomScarce && tab === 'more' && isTyping;
  // `resetKey` joins type and mode, as in `sales-order:create`, so it differs whenever either one
  // does. Beginning to drag also closes open swipes.
  const collapse = useCollapsiblePrimaryField({
    enabled: isPrimaryFieldShown,
    sharedCollapseOffset: props.primaryFieldCollapseOffset,
    forceCollapsed: isFormAlone,
    revealRequestId: primaryFieldRequestId,
    resetKey: `${orderType}:${mode}`,
    onScrollBeginDrag: closeSwipes,
  });
  // Both tabs get these same handlers, so scrolling in either one drives the one primary field.
  const scrollHandlers = scrollHandlersOf(collapse);

  // The list and the footer are given this same object, so the two work from one model and one set
  // of permissions.
  const products = useSelectedProductsModel(props, rules, hasWarehouseSelector);
  const { model, permission } = products;
  const saleHistory = useSame(saleHistoryContextOf(draft, orderType, read));
  // The last argument holds only for editable sales and return orders, and only if
  // `showComparePrice` is exactly true; an undefined permission counts as no.
  const lookUpClientTypePrices = useClientTypePrices(
    page,
    { mode, draft, scope: saleHistory, isPreserved: preserveDraftValues },
    createDraftReady,
    isEditable && permission.showComparePrice === true && (isSalesOrder || isReturnOrder),
  );

  const hasProducts = model.groups.length > 0;
  const exceptionCount = props.rfidExceptionCount ?? 0;
  const amountLines = orderAmountLines(draft, orderType, permission.moneyLength);
  // 0 doubles as the sign to leave out the footer. A return order with waiting exceptions gets one
  // even without products. With the money permission and three amount lines the height is asked
  // for 2 further lines, without it for 0.
  const footerHeight =
    hasProducts || (isReturnOrder && exceptionCount > 0)
      ? getOrderStatisticBarHeight(permission.money ? amountLines.length - 1 : 0)
      : 0;
  // Room for what covers the end of the scrolled content. The field's share drops out while the
  // form stands alone, since the field is collapsed then. A footer of 60 and a field of 40 would
  // give 100, and the list 110.
  const bottomSpace = footerHeight + (isPrimaryFieldShown && !isFormAlone ? primaryFieldHeight : 0);
  // False keeps a tap on the iOS status bar from scrolling these lists; undefined leaves the list
  // to its default.
  const scrollsToTop = isEditable && (isSalesOrder || isStockIn) ? false : undefined;

  // The form stays mounted behind the other tab, so a focused input there would keep the keyboard
  // up over the list if it weren't dismissed. The entry controller gets `openTab` itself and skips
  // these steps.
  function pressTab(next: typeof tab) {
    if (next === 'selected') Keyboard.dismiss();
    closeSwipes();
    openTab(next);
  }

  // Not a plain check: an issue tied to a field also opens the tab where that field can be filled
  // in. An issue without a field just stops the entry.
  function mayEnterProducts(): boolean {
    const issue = findEntryIssue();
    if (issue?.fieldKey) pressTab('more');
    return !issue;
  }

  // `onBeforeProductSelection` can take over by returning something truthy. It then holds `open`
  // and may call it later, with a context of its own. Without the callback, or with a falsy
  // answer, entry opens at once without a context.
  function enterProducts(open: (context?: ProductEntryOpenContext) => void) {
    if (mayEnterProducts() && !props.onBeforeProductSelection?.(open)) open();
  }

  // The same for good: what calls them needn't be drawn again with each change of the lines.
  const preserveProductPrices = useSameFunction(() => entry.get()?.preserveCartProductPrices());
  // Runs before a scan and skips the entry check, which comes with `scanProducts`.
  const prepareScanner = useSameFunction(() => entry.get()?.prepareBarcodeScanner());
  // The controls are looked up inside the callback because `open` may be called long after the
  // press, when the holder has other content.
  const selectProducts = useSameFunction(() =>
    enterProducts(context => entry.get()?.openProductSelection(context)),
  );
  const scanProducts = useSameFunction(() =>
    enterProducts(context => entry.get()?.openBarcodeScanner(context)),
  );

  // Makes the same entry check as the panel's buttons but doesn't consult
  // `onBeforeProductSelection`. With no controls in the holder, the optional chain skips the
  // `.catch` as well; a failed opening ends as a warning in the console.
  function openProduct(payload: ProductHeaderPressPayload) {
    if (!canAddProducts || !mayEnterProducts()) return;
    entry
      .get()
      ?.openProductSelectionWithOrderItems(payload)
      .catch(error => console.warn('[OrderPage] product of a line', error));
  }

  // The entry controller is mounted whatever the tab and the rules are, since the functions in
  // `entry` come from it. `PageOverlays` has to enclose the tabs so that they can report their
  // overlays.
  return (
    <PageOverlays value={registerOverlay}>
      <View style={orderPageStyles.page}>
        {isPrimaryFieldShown && (
          <View style={orderPageStyles.primaryFieldViewport}>
            <Animated.View style={[orderPageStyles.primaryField, collapse.primaryFieldAnimatedStyle]}>
              {primaryField.render({
                mode,
                draft,
                createDraftReady,
                preserveDraftValues,
                onDraftChange,
                onInteractionChange: collapse.handleInteractionChange,
                preserveProductPrices,
              })}
            </Animated.View>
          </View>
        )}
        <Animated.View style={[orderPageStyles.orderProductContent, collapse.contentAnimatedStyle]}>
          {isEditable && canAddProducts && !isFormAlone && (
            <EntryPanel
              config={config}
              onSelect={selectProducts}
              onBeforeScan={prepareScanner}
              onScan={scanProducts}
              accessory={props.renderProductEntryAccessory?.({
                draft,
                onDraftChange,
                // Goes through `pressTab`, so that the keyboard and open swipes are dealt with as
                // for a press on the tab.
                onShowSelectedProducts: () => pressTab('selected'),
              })}
            />
          )}
          {!isFormAlone && (
            <OrderTabBar
              config={config}
              activeTab={tab}
              onPress={pressTab}
              productCount={productCountOf(draft.items)}
              hasBand={tab === 'more' || (!hasProducts && orderType !== 'pre-order')}
              isBadgeLowered={rules.isBadgeLowered}
              exceptionCount={exceptionCount}
              onExceptionPress={props.onRfidExceptionPress}
              accessory={
                isEditable &&
                canAddProducts &&
                props.renderProductEntryTabAccessory?.({ draft, onDraftChange })
              }
            />
          )}
          <View style={orderPageStyles.tabScenes}>
            <OrderTabPanel type="selected" isActive={tab === 'selected'}>
              <SelectedTab
                {...scrollHandlers}
                page={page}
                mode={mode}
                rules={rules}
                products={products}
                originalItems={props.originalItems}
                scrollsToTop={scrollsToTop}
                performanceOptimized={
                  (props.stockInRfidPerformanceOptimized || props.selectedProductsPerformanceOptimized) ??
                  false
                }
                paddingBottom={bottomSpace + SPACE_BELOW_LINES}
                renderProductFooter={props.renderSelectedProductFooter}
                closeSwipes={closeSwipes}
                onNativeSwipeCloserReady={nativeSwipes.put}
                onOpenProduct={openProduct}
                onPreview={showImages}
              />
            </OrderTabPanel>
            {isMoreOpened && (
              <OrderTabPanel type="more" isActive={tab === 'more'}>
                <MoreTab
                  page={page}
                  draft={draft}
                  mode={mode}
                  navigation={props.navigation}
                  isActive={tab === 'more'}
                  isScreenShort={isRoomScarce}
                  scrollsToTop={scrollsToTop}
                  collapse={scrollHandlers}
                  bottomSpace={bottomSpace}
                  validationErrors={route.fieldErrors}
                  focusFieldKey={route.focusFieldKey}
                  primaryFieldRequestId={primaryFieldRequestId}
                  onTypingChange={setTyping}
                  onPreview={showImages}
                />
              </OrderTabPanel>
            )}
          </View>
        </Animated.View>
        {footerHeight > 0 && (
          <StatisticsFooter
            page={page}
            draft={draft}
            rules={rules}
            products={products}
            height={footerHeight}
            amountLines={amountLines}
            hasExceptions={exceptionCount > 0}
            paymentAction={props.footerPaymentAction}
            navigation={props.navigation}
            closeSwipes={closeSwipes}
            lookUpClientTypePrices={lookUpClientTypePrices}
            onProductsCleared={props.onProductsCleared}
          />
        )}
        {preview}
        <OrderProductEntryController
          config={config}
          mode={mode}
          navigation={props.navigation}
          draft={draft}
          getDraft={props.getDraft}
          originalItems={props.originalItems}
          onDraftChange={changeFromProductEntry(page)}
          productMasterRefreshEnabled={
            isEditable && createDraftReady && (!preserveDraftValues || isReturnOrder)
          }
          productSaleHistoryContext={saleHistory}
          setActiveTab={openTab}
          onControlsChange={entry.put}
          onBarcodeScannerVisibleChange={props.onBarcodeScannerVisibleChange}
          onPriceRequestPendingChange={props.onPriceRequestPendingChange}
          onProductSelectionVisibleChange={props.onProductSelectionVisibleChange}
          onWarehouseSelectorVisibleChange={setWarehouseSelector}
          onBlockingOverlayChange={setEntryBlocking}
        />
      </View>
    </PageOverlays>
  );
}
