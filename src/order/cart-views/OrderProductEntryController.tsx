/*
 * Joins an order's page to its product entry: it runs the entry's flow over the page's draft,
 * draws the overlays and a notice about return history, and keeps the page informed. Draft changes
 * go up through onDraftChange, commands come down through a controls object handed out on mount,
 * and yes-or-no states go up through useReport. On unmount the page gets null for the controls and
 * false for the reports, so it doesn't stay blocked by an entry that is gone.
 */
import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { BackHandler } from 'react-native';
import type { OrderProductEntryFlow } from '#/order/cart/OrderProductEntryFlow';
import type { ProductSaleHistoryContext } from '#/order/cart/saleHistory';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { useOrderItemProductMasterRefresh } from '#/order/cart/useOrderItemProductMasterRefresh';
import { useOrderProductEntryFlow } from '#/order/cart/useOrderProductEntryFlow';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode, OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderItem } from '#/order/lines/OrderItem';
import { sumOrderQuantities } from '#/order/lines/orderArithmetic';
import type { ProductHeaderPressPayload } from '#/order/selected-list/pressPayloads';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { OrderProductEntryOverlays } from './OrderProductEntryOverlays';

/** What an order's page does with its product entry. It acts on the cart as it is at the moment of the call. */
export interface OrderProductEntryControls {
  openProductSelection(context?: ProductEntryOpenContext): void;
  prepareBarcodeScanner(): void;
  openBarcodeScanner(context?: ProductEntryOpenContext): void;
  /** Shows the cart with these lines of the order. */
  openProductSelectionWithOrderItems(payload: ProductHeaderPressPayload): Promise<void>;
  /** All pieces, whether sold or returned. */
  cartQuantity(): number;
  hasPendingPriceRequest(): boolean;
  preserveCartProductPrices(): void;
  clearCart(): void;
  clearCartOrderItems(lines: readonly OrderItem[]): void;
}

export interface OrderProductEntryControllerProps {
  config: OrderWorkflowConfig;
  mode: OrderMode;
  navigation?: AppNavigation;
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  originalItems?: readonly OrderItem[];
  /** Absent where nothing may be changed. */
  onDraftChange?: ChangeDraft;
  /** False leaves the lines' product numbers and names as they are. */
  productMasterRefreshEnabled?: boolean;
  productSaleHistoryContext: ProductSaleHistoryContext;
  setActiveTab: (tab: 'selected') => void;
  /** Null when the product entry goes away. */
  onControlsChange: (controls: OrderProductEntryControls | null) => void;
  onBarcodeScannerVisibleChange?: (visible: boolean) => void;
  onProductSelectionVisibleChange?: (visible: boolean) => void;
  onPriceRequestPendingChange?: (pending: boolean) => void;
  onBlockingOverlayChange?: (blocking: boolean) => void;
  onWarehouseSelectorVisibleChange?: (visible: boolean) => void;
}

/** The product entry of an order's page: its cart, with the sheet and the scanner that fill it. */
export function OrderProductEntryController(props: OrderProductEntryControllerProps) {
  const { config, draft, onDraftChange, navigation, productSaleHistoryContext } = props;
  const t = useTranslate();
  // Works only where the draft can be changed, and an omitted productMasterRefreshEnabled counts
  // as true. The new items are marked with source 'system', which tells them apart from a change
  // passed on without that mark.
  const requestMasterRefresh = useOrderItemProductMasterRefresh({
    enabled: props.productMasterRefreshEnabled !== false && onDraftChange !== undefined,
    items: draft.items,
    onItemsChange: items => onDraftChange?.({ items }, { source: 'system' }),
  });
  // Gets both the drawn draft and getDraft: the first is as old as the last render, the second
  // also has changes made since.
  const flow = useOrderProductEntryFlow({
    config,
    mode: props.mode,
    navigation,
    draft,
    getDraft: props.getDraft,
    originalItems: props.originalItems,
    onDraftChange,
    productSaleHistoryContext,
    setActiveTab: props.setActiveTab,
    onBarcodeScannerVisibleChange: props.onBarcodeScannerVisibleChange,
    onProductMasterRefreshRequest: requestMasterRefresh,
  });
  const { productCart: cart, returnHistoryNoticeVisible, dismissReturnHistoryNotice } = flow;

  useControls(flow, props.onControlsChange);
  useScannerBackButton(flow, navigation);
  // Follows the live cart by itself, so the page hears of a pending price through the same value
  // that hasPendingPriceRequest reads on demand.
  useReport(
    props.onPriceRequestPendingChange,
    useLiveCart(cart.live, ({ awaitsAnswers }) => awaitsAnswers),
  );
  // One flag for four causes. It stays true when one takes over from another within a render, for
  // example when the sheet is hidden while its commit is still pending.
  useReport(
    props.onBlockingOverlayChange,
    flow.productSelectionVisible ||
      flow.productSelectionCommitPending ||
      flow.barcodeScannerVisible ||
      returnHistoryNoticeVisible,
  );
  useReport(props.onProductSelectionVisibleChange, flow.productSelectionVisible);
  // With a single warehouse there is nothing to choose, so the feature being enabled isn't enough.
  useReport(props.onWarehouseSelectorVisibleChange, cart.multiWarehouseEnabled && cart.warehouses.length > 1);

  return (
    <>
      <OrderProductEntryOverlays
        flow={flow}
        orderType={config.orderType}
        historyContext={productSaleHistoryContext}
      />
      <ConfirmDialog
        visible={returnHistoryNoticeVisible}
        message={t('purchase_history_return_detail_unavailable')}
        confirmText={t('Confirm')}
        onConfirm={dismissReturnHistoryNotice}
        onCancel={dismissReturnHistoryNotice}
      />
    </>
  );
}

/**
 * Hands out one controls object for the whole life of the component, so the page may keep it. Its
 * cart functions call the latest getter anew at each use; a cart read here once would stay as it
 * was on mount.
 */
function useControls(
  flow: OrderProductEntryFlow,
  onControlsChange: OrderProductEntryControllerProps['onControlsChange'],
): void {
  const connect = useEffectEvent(() => {
    // Taken from the flow of the mount and not renewed by later renders, so these functions must
    // themselves work on current data.
    const { productCart, openProductSelection, prepareBarcodeScanner, openBarcodeScanner } = flow;
    const cart = productCart.latest;
    onControlsChange({
      openProductSelection,
      prepareBarcodeScanner,
      openBarcodeScanner,
      openProductSelectionWithOrderItems: flow.openProductSelectionWithOrderItems,
      // Returned pieces count as negative quantities, so without the absolute value they would
      // cancel sold ones: lines of 3 and -1 give 4 here, not 2.
      cartQuantity: () =>
        sumOrderQuantities(cart().selectedProducts.map(({ quantity }) => Math.abs(quantity))),
      hasPendingPriceRequest: () => cart().awaitsAnswers,
      preserveCartProductPrices: () => cart().preserveSelectedProductPrices(),
      clearCart: () => cart().clear(),
      clearCartOrderItems: lines => cart().clearOrderItems(lines),
    });
  });
  // An effect event, so the null goes to the callback of the latest render even though the effect
  // ran once.
  const disconnect = useEffectEvent(() => onControlsChange(null));
  // A child's layout effects run before its parent's, so the page already has the controls in its
  // own layout effects and in what follows them.
  useLayoutEffect(() => {
    connect();
    return () => disconnect();
  }, []);
}

/** The scanner is no popup, which would answer the button by itself. */
function useScannerBackButton(
  { barcodeScannerVisible, closeBarcodeScanner }: OrderProductEntryFlow,
  navigation: AppNavigation | undefined,
): void {
  useEffect(() => {
    // Without a visible scanner there is no listener, and the button keeps its usual effect.
    if (!barcodeScannerVisible) return undefined;
    // React Native asks the newest listener first and stops at one that returns true. False passes
    // the press on to the others. Without a navigation prop the comparison yields undefined, not
    // false, so the scanner is closed.
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => {
      // Another screen covers this one.
      if (navigation?.isFocused() === false) return false;
      closeBarcodeScanner();
      return true;
    });
    return () => subscription.remove();
  }, [barcodeScannerVisible, closeBarcodeScanner, navigation]);
}

/** Each change before it is drawn, and false at the end. */
function useReport(onChange: ((value: boolean) => void) | undefined, value: boolean): void {
  // Reads the latest callback without being a dependency, so a page that passes a new function on
  // each render doesn't get the same value again.
  const report = useEffectEvent((reported: boolean) => onChange?.(reported));
  // Also runs on mount, so the page hears the starting value, even when that is false.
  useLayoutEffect(() => report(value), [value]);
  // Kept apart from the effect above: a cleanup there would run at each change and put an extra
  // false before each new value.
  useLayoutEffect(() => () => report(false), []);
}
