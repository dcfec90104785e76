/*
 * Joins an order's controller to what the user sees: a header with back and save, the order type's
 * page or a loading or failure notice in its place, and the questions laid over both. The
 * controller holds the order, while local flags hold what the page reports through the workflow
 * context, such as a pending price or a covering overlay. These and the controller's open prompts
 * fold into one blocking state, which is told to the caller and keeps the order from counting as
 * at rest. The page is first mounted when loading is over and a new order has its currency.
 */
import { type ReactNode, useEffect, useLayoutEffect, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import type { OrderRouteParams, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderViewAction, OrderWorkflowContext } from '#/order/draft/OrderWorkflowContext';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import { useOrderBottomSheetVisible } from '#/order/form/OrderBottomSheetScope';
import type { ConfigReader } from '#/order/lines/configReading';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { OverlayPortal } from '#/ui/portal/OverlayPortal';
import type { AppNavigation } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useScreenFocused, useTopOfRoot } from '#/ui/useScreenFocused';
import { useAppActive } from '#/utils/useAppActive';
import { useSameFunction } from '#/utils/useSameFunction';
import { missingCurrencyPatch } from './missingCurrencyPatch';
import { OrderNavigationHeader } from './OrderNavigationHeader';
import type { OrderPageController } from './OrderPageController';
import type { OrderScreenParams } from './OrderScreenParams';
import { OrderSubmitError, OrderWorkflowQuestion } from './OrderWorkflowDialogs';
import { useOrderPage } from './useOrderPage';
import { OrderWorkflow } from './useOrderWorkflow';
import { useProductSelectionGate } from './useProductSelectionGate';

export interface OrderScreenProps {
  config: OrderWorkflowConfig;
  navigation: AppNavigation;
  route: { params?: OrderScreenParams };
  /** The buttons in the header while the order is viewed. */
  viewActions?: readonly OrderViewAction[];
  /** For routes without a header of the navigator's. */
  renderHeaderInScreen?: boolean;
  /** Told whether anything modal covers the screen. */
  onBlockingOverlayChange?: (blocking: boolean) => void;
  beforeSave?: BeforeSave;
  /** The order type's page. */
  children?: ReactNode;
}

interface Props extends OrderScreenProps {
  defaultDraftContext: { objectForNestedKeyPath: ConfigReader };
}

/**
 * One shared array, so that a caller without actions gets the same default on each render.
 */
const noActions: readonly OrderViewAction[] = [];

export function OrderScreenContent({
  config,
  navigation,
  route,
  viewActions = noActions,
  renderHeaderInScreen = false,
  onBlockingOverlayChange,
  beforeSave,
  children,
  defaultDraftContext,
}: Props) {
  const controller = useOrderPage({
    config,
    defaultDraftContext,
    navigation,
    routeParams: route.params as OrderRouteParams | undefined,
    beforeSave,
  });
  const { mode, draft, loadStatus, barcodeScannerVisible } = controller;
  const primaryFieldCollapseOffset = useSharedValue(0);
  // The page sets the first flag while a price is being fetched; the second is set only by a press
  // of save during that time. The end of the request doesn't clear the second: the question stays
  // until the user dismisses it.
  const [isPriceRequestPending, setPriceRequestPending] = useState(false);
  const [isWaitingForPrices, setWaitingForPrices] = useState(false);
  const [isPageCovered, setPageCovered] = useState(false);
  const [isPortalActive, setPortalActive] = useState(false);

  // Another root covers the order, too, but changes nothing in it: a save that waits for tags goes on.
  const isOnTop = useTopOfRoot(navigation);
  const gate = useProductSelectionGate();
  const isSheetOpen = useOrderBottomSheetVisible();
  // Guards the save button in create and edit mode where the config asks for it: a closed gate
  // disables the button, an open sheet hides it. Without protection the page gets no callback for
  // product selection, so nothing is reported to the gate.
  const isProtected = mode !== 'view' && config.saveProtection === true;
  const isPageReady = useCurrency(controller, defaultDraftContext.objectForNestedKeyPath);

  // An open bottom sheet is not counted here, so the caller isn't told of it; it only keeps the
  // order from being at rest below. A success request id other than 0 blocks, as 0 means that
  // there is no save to report.
  const isBlocked =
    !isOnTop ||
    isPageCovered ||
    isPortalActive ||
    isWaitingForPrices ||
    barcodeScannerVisible ||
    controller.saveConfirmationPrompt !== undefined ||
    controller.draftRestorePrompt !== undefined ||
    controller.submitErrorMessage !== undefined ||
    controller.saveSuccessRequestId !== 0;
  useBlockingReport(isBlocked, onBlockingOverlayChange);
  const isInFront = useScreenFocused(navigation);
  const isActive = useAppActive();
  // All of these must hold together: app active, screen in front, page ready, nothing modal, no
  // sheet. As soon as one fails, the effect's cleanup aborts the signal that handleRest was given.
  useRest(isActive && isInFront && isPageReady && !isBlocked && !isSheetOpen, controller.handleRest);

  // The same for good: the header needn't be drawn again with each change of the order.
  const save = useSameFunction(() => {
    // A press during a price request isn't remembered. It only raises the question, and the user
    // has to press save again once the price is there.
    if (isPriceRequestPending) setWaitingForPrices(true);
    else controller.handleSave();
  });

  // Copying a saved order needs a sales order, a config with loadCreateDraft and a navigator with
  // replace. If one is lacking, the page gets undefined in place of the handler.
  const canCopy = config.orderType === 'sales-order' && config.loadCreateDraft && navigation.replace;
  const workflow: OrderWorkflowContext = {
    config,
    navigation,
    primaryFieldCollapseOffset,
    mode,
    draft,
    getDraft: controller.getDraft,
    originalItems: controller.originalItems,
    itemChanges: controller.itemChanges,
    createDraftReady: controller.createDraftReady,
    preserveDraftValues: controller.preserveDraftValues,
    onDraftChange: controller.handleDraftChange,
    validationIssues: controller.validationIssues,
    validationRequestId: controller.validationRequestId,
    onEnterEdit: controller.handleEnterEdit,
    viewAction: controller.viewAction,
    dismissViewAction: controller.dismissViewAction,
    saveSuccessRequestId: controller.saveSuccessRequestId,
    saveSuccessDraft: controller.saveSuccessDraft,
    dismissSaveSuccess: controller.dismissSaveSuccess,
    onCopySavedOrder: canCopy ? controller.handleCopySavedOrder : undefined,
    onStartNewOrder: controller.handleStartNewOrder,
    onBarcodeScannerVisibleChange: controller.handleBarcodeScannerVisibleChange,
    onPriceRequestPendingChange: setPriceRequestPending,
    onBlockingOverlayChange: setPageCovered,
    onProductSelectionVisibleChange: isProtected ? gate.reportProductSelection : undefined,
  };

  function content(): ReactNode {
    // A viewed order that is being loaded again for editing stays on screen, so its loading
    // doesn't count here.
    const isLoading = loadStatus.state === 'loading' && !controller.preserveViewDuringEditLoad;
    if (isLoading || !isPageReady) return <LoadingOverlay visible={true} />;
    if (loadStatus.state === 'returning') return null;
    if (loadStatus.state !== 'failed') return <OrderWorkflow value={workflow}>{children}</OrderWorkflow>;
    // A failure that can't be retried leaves just its message. The other kind, below, keeps the
    // overlay up, and its refresh calls retryLoad.
    if (!loadStatus.retryable) return <Text style={styles.failure}>{loadStatus.message}</Text>;
    return <LoadingOverlay visible={true} onRefresh={controller.retryLoad} errorText={loadStatus.message} />;
  }

  return (
    <OrderScreenFrame
      navigation={navigation}
      isHeaderInScreen={renderHeaderInScreen}
      isHeaderShown={!barcodeScannerVisible}
      onPortalActiveChange={setPortalActive}
      header={
        <OrderNavigationHeader
          primaryFieldCollapseOffset={primaryFieldCollapseOffset}
          mode={mode}
          config={config}
          draft={draft}
          onBack={controller.handleBack}
          onSave={save}
          saveDisabled={
            (loadStatus.state === 'failed' && loadStatus.retryable === true) || (isProtected && gate.isClosed)
          }
          saveHidden={isProtected && isSheetOpen}
          viewActions={viewActions}
          onViewAction={controller.handleViewAction}
        />
      }
    >
      <View style={styles.content}>{content()}</View>
      <OrderWorkflowQuestion
        controller={controller}
        isWaitingForPrices={isWaitingForPrices}
        onPricesDismissed={() => setWaitingForPrices(false)}
      />
      <OrderSubmitError
        message={controller.submitErrorMessage}
        orderType={config.orderType}
        onDismiss={controller.dismissSubmitError}
      />
    </OrderScreenFrame>
  );
}

interface FrameProps {
  navigation: AppNavigation;
  header: ReactNode;
  isHeaderInScreen: boolean;
  isHeaderShown: boolean;
  onPortalActiveChange: (active: boolean) => void;
  children: ReactNode;
}

function OrderScreenFrame(props: FrameProps) {
  const { navigation, header, isHeaderInScreen, isHeaderShown, children } = props;
  // The status bar is set only while the screen has focus, so that one further down the stack
  // doesn't impose its style on the screen above.
  const isFocused = useScreenFocused(navigation);

  useLayoutEffect(() => {
    // Where the navigator draws the header, it is handed over in a layout effect, before the
    // screen is painted, and again whenever the element or its visibility changes. With the header
    // drawn in the screen, the navigator's options are left alone.
    if (!isHeaderInScreen) navigation.setOptions({ header: () => header, headerShown: isHeaderShown });
  }, [navigation, header, isHeaderInScreen, isHeaderShown]);

  // No portal host is set up here, so onPortalActiveChange isn't called and the content's portal
  // flag stays false.
  if (!isHeaderInScreen) return <View style={styles.screen}>{children}</View>;
  return (
    <OverlayPortal.Host onActiveChange={props.onPortalActiveChange}>
      {isFocused && <StatusBar translucent={true} backgroundColor="transparent" barStyle="light-content" />}
      <View style={styles.screen}>
        {isHeaderShown && header}
        {children}
      </View>
    </OverlayPortal.Host>
  );
}

/** Gives a new order its currency, and tells whether the page can be drawn. */
function useCurrency(controller: OrderPageController, read: ConfigReader): boolean {
  const { mode, draft, createDraftReady, preserveDraftValues, handleDraftChange } = controller;
  const [wasReady, setWasReady] = useState(false);
  // A currency is sought only for a new order whose draft is ready. Values to be preserved rule it
  // out as well, except in a return order, which is checked even then.
  const keepsCurrency =
    mode !== 'create' || !createDraftReady || (preserveDraftValues && draft.document.kind !== 'return-order');
  const patch = keepsCurrency ? undefined : missingCurrencyPatch(draft, read);

  // The draft is changed in an effect, not during rendering, and the change is marked as the
  // system's rather than the user's.
  useLayoutEffect(() => {
    if (patch) handleDraftChange(patch, { source: 'system' });
  }, [patch, handleDraftChange]);

  // A customer may bring a foreign currency later; the page, and all that is open in it, then stays.
  const isReady = createDraftReady && (wasReady || !patch);
  // Set while rendering, so React renders again at once with the new value. For example, a ready
  // draft that lacks a currency gives false; once it is patched, isReady and then wasReady become
  // true, and a later patch leaves them so. Only createDraftReady turning false resets both, after
  // which a missing currency holds the page back again.
  if (isReady !== wasReady) setWasReady(isReady);
  return isReady;
}

function useBlockingReport(isBlocked: boolean, report: ((blocking: boolean) => void) | undefined): void {
  // A cleanup in this first effect would report false between any two changes. The second effect
  // therefore does it apart: false is sent when the screen goes or the callback is replaced, so
  // that a caller isn't left believing that the screen is still covered.
  useEffect(() => report?.(isBlocked), [report, isBlocked]);
  useEffect(() => () => report?.(false), [report]);
}

function useRest(isAtRest: boolean, handleRest: OrderPageController['handleRest']): void {
  // Each stretch of rest has its own abort controller. handleRest has to stay the same function
  // between renders, else each render would abort the rest and begin another.
  useEffect(() => {
    if (!isAtRest) return undefined;
    const rest = new AbortController();
    void handleRest(rest.signal);
    return () => rest.abort();
  }, [isAtRest, handleRest]);
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  content: { flex: 1 },
  failure: { margin: 'auto', padding: 24, color: normalColors.danger, fontSize: 15, textAlign: 'center' },
});
