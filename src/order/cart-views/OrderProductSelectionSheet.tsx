/*
 * Shows a sheet that leads from a product list to the cart and back. A pressed or newly created
 * product passes through useAddOnce, which lets one attempt run at a time, is put into the live
 * cart, and then the step changes to the cart. The outer component follows the entrance of the
 * popup, since the list is held back until the sheet has moved in; the content inside keeps the
 * step and what belongs to one showing. After each wait the code asks whether the attempt still
 * counts before it touches the screen.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { failureText } from '#/network/answers';
import type { OrderProductCart } from '#/order/cart/OrderProductCart';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import type { ProductSaleHistoryContext, SaleHistoryRecord } from '#/order/cart/saleHistory';
import { OrderPopup } from '#/order/form/OrderPopup';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductListItem } from '#/products/productTypes';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { CloseIcon } from '#/ui/icons/CloseIcon';
import { CustomInputPanelProvider } from '#/ui/inputpanel/CustomInputPanelProvider';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { OverlayScope } from '#/ui/portal/OverlayScope';
import { normalColors } from '#/ui/theme';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { OrderProductCartView } from './OrderProductCartView';
import { SelectionProductList } from './SelectionProductList';
import { selectionSheetSettings } from './selectionSheetSettings';
import { addCreatedProduct, addPressedProduct, type ProductSelection } from './selectProduct';

export type SelectionStep = 'products' | 'cart';

export interface OrderProductSelectionSheetProps {
  visible: boolean;
  /** False keeps the sheet open. */
  onClose: () => boolean;
  /** The cart is still taking the order's lines. */
  interactionDisabled?: boolean;
  /** The sheet has come to rest. */
  onContentLoadingStart?: () => void;
  cart: OrderProductCart;
  cartFocusTarget?: CartFocusTarget;
  /**
   * Once aborted, new presses do nothing and a running attempt no longer changes the step or shows
   * a message.
   */
  selectionSignal?: AbortSignal;
  historyContext: ProductSaleHistoryContext;
  /**
   * Read for the step when the content mounts; a later change doesn't move a sheet that is already
   * showing.
   */
  initialStep?: SelectionStep;
  focusSearchRequestKey?: number;
  onBeforeCartOpen: ProductSelection['onBeforeCartOpen'];
  /** A product that wasn't in the cart. */
  onProductAdded?: () => void;
  getProductSelectionBlockedMessage?: ProductSelection['getProductSelectionBlockedMessage'];
  onBeforeWarehouseChange?: () => void;
  onSaleHistoryItemPress?: (record: SaleHistoryRecord, productId?: string) => void;
  orderType?: OrderType;
}

/** The close button floats above the sheet. */
const ROOM_ABOVE = 44;
/** For a platform that never tells the end of the entrance. */
const LONGEST_ENTRANCE = 1000;

/** Products to choose from, and the cart in which the chosen one gets its quantities. */
export function OrderProductSelectionSheet(props: OrderProductSelectionSheetProps) {
  const { visible, onClose } = props;
  // The popup gets what is left below the top inset and the room for the button, but not less than
  // 0: a height of 800 with an inset of 47 gives 800 - 47 - 44 = 709.
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  const [isOpened, setOpened] = useState(false);
  // Reset during the render, not in an effect, so the next showing can't begin with the opened
  // state of the last one.
  if (!visible && isOpened) setOpened(false);

  useEffect(() => {
    if (!visible) return undefined;
    // Whichever comes first, this or the end of the animation, opens the content; the other then
    // sets the same value and changes nothing. Hiding the sheet early clears the timer.
    const timer = setTimeout(() => setOpened(true), LONGEST_ENTRANCE);
    return () => clearTimeout(timer);
  }, [visible]);

  return (
    <OrderPopup
      visible={visible}
      onClose={onClose}
      overlayOpacity={0.45}
      closeDuration={0}
      animationType="slide"
      onOpenAnimationEnd={() => setOpened(true)}
      popupStyle={[styles.popup, { height: Math.max(0, height - top - ROOM_ABOVE) }]}
    >
      <SheetContent {...props} isOpened={isOpened} />
    </OrderPopup>
  );
}

interface ContentProps extends OrderProductSelectionSheetProps {
  isOpened: boolean;
}

/** Lives for one showing, so each begins with the full list. */
function SheetContent({
  visible,
  isOpened,
  onClose,
  interactionDisabled = false,
  onContentLoadingStart,
  cart,
  cartFocusTarget,
  selectionSignal,
  historyContext,
  initialStep = 'products',
  focusSearchRequestKey = 0,
  onBeforeCartOpen,
  onProductAdded,
  getProductSelectionBlockedMessage,
  onBeforeWarehouseChange,
  onSaleHistoryItemPress,
  orderType = 'sales-order',
}: ContentProps) {
  const t = useTranslate();
  const { openNativePage } = useAppBridge();
  const settings = selectionSheetSettings(orderType, useAppFixedConfig(), historyContext);
  const contentBottomInset = usePortalBottomInset(useAppStore(store => store.ui.navigationBarBottomInset));
  // The starting step counts just once, so going to the cart and back is up to this state alone.
  const [step, setStep] = useState(initialStep);
  /** Behind the cart, so that the way back shows it as it was left. */
  const [isListKept, setListKept] = useState(false);
  // Turns true once the sheet has been laid out, has come to rest or is back on the products,
  // whichever is first. It isn't set back within a showing.
  const [isListReady, setListReady] = useState(false);
  // A counter, because a flag couldn't ask twice. It is added to the key from outside, so a rise
  // in either gives the list a new number.
  const [searchRequests, setSearchRequests] = useState(0);
  // True while another overlay within this scope is active; the floating close button is then left
  // out.
  const [isCovered, setCovered] = useState(false);

  const isOnProducts = step === 'products';
  const addOnce = useAddOnce(visible && !interactionDisabled, selectionSignal);

  // Remembers that the opening has been handled, so the block below runs once and not on each
  // render while isOpened stays true. If the sheet opened on the cart, the list isn't made ready
  // and no search focus is asked for.
  const [wasOpened, setWasOpened] = useState(false);
  if (isOpened && !wasOpened) {
    setWasOpened(true);
    if (isOnProducts) {
      setListReady(true);
      setSearchRequests(requests => requests + 1);
    }
  }
  // Goes by the starting step, so a sheet that began with the cart doesn't call this, even after
  // the user moves on to the products. The callback is a dependency: a new function while the
  // sheet is open gets called as well.
  useEffect(() => {
    if (isOpened && initialStep === 'products') onContentLoadingStart?.();
  }, [isOpened, initialStep, onContentLoadingStart]);

  // With keepsList the list stays enabled behind the cart. After a product has been created it is
  // false, so the list is disabled until the user returns to it.
  function showCart(isNewProduct: boolean, keepsList: boolean) {
    // The search field stays where it is, behind the cart.
    Keyboard.dismiss();
    setListKept(keepsList);
    setStep('cart');
    if (isNewProduct) onProductAdded?.();
  }

  const selection = {
    live: cart.live,
    signal: selectionSignal,
    onBeforeCartOpen,
    getProductSelectionBlockedMessage,
  };

  function pressProduct(item: ProductListItem) {
    // The list stays mounted behind the cart, so a late press can still arrive from there.
    if (!isOnProducts) return;
    void addOnce(async isCurrent => {
      // Asked before the cart is touched: a blocked product leaves a message and no trace in the
      // cart.
      const message = await getProductSelectionBlockedMessage?.(item);
      // The check may have taken a while. Another attempt may have replaced this one since, and a
      // stale message must not appear over it.
      if (!isCurrent()) return;
      if (message) {
        showToast(message);
        return;
      }
      const isNew = await addPressedProduct(selection, item);
      // The product is in the cart by now; just the move to the cart is skipped if nobody waits
      // for it any more.
      if (isCurrent()) showCart(isNew, true);
    });
  }

  function createProduct({ keyword, reload }: { keyword: string; reload: () => void }) {
    void addOnce(async (isCurrent, pageClosed) => {
      const page = openNativePage({
        moduleName: 'NativeSaleProductList',
        methodName: 'newProductAction',
        params: { productName: keyword },
        waitResult: true,
      });
      // Passing the promise through pageClosed starts the two seconds after which another press
      // may replace this attempt.
      const answer = await pageClosed(page);
      // An answer other than a record with success exactly true ends the attempt quietly, as does
      // one that comes too late.
      if (!isCurrent() || !isRecord(answer) || answer.success !== true) return;
      const created = isRecord(answer.data) ? answer.data : {};
      // Takes the first of three spellings that holds text, so { id: '999' } falls through to the
      // last and gives 999.
      const productId =
        trimmedText(created.productID) || trimmedText(created.productId) || trimmedText(created.id);
      // Undefined means that there is no id or that the product couldn't be added; then the list
      // is reloaded instead of the cart being shown. False is a different case: the product was in
      // the cart already, and the cart opens.
      const isNew = productId ? await addCreatedProduct(selection, productId) : undefined;
      if (!isCurrent()) return;
      if (isNew === undefined) reload();
      else showCart(isNew, false);
    });
  }

  function backToProducts() {
    // Read at the press, since the cart may have changed after this function was drawn.
    const { hasUnpricedQuantities, showAllSkuRows } = cart.latest();
    // Leaving is refused while entered quantities still wait for their prices; the user stays on
    // the cart and gets a one-second message.
    if (hasUnpricedQuantities) {
      showToast(t('price_loading'), 1000);
      return;
    }
    showAllSkuRows();
    // Needed when the sheet began with the cart: its opening didn't make the list ready, so the
    // list would stay held back.
    setListReady(true);
    setStep('products');
    setSearchRequests(requests => requests + 1);
  }

  return (
    <CustomInputPanelProvider>
      <OverlayScope onActiveChange={setCovered}>
        <View accessibilityViewIsModal={true} style={styles.panel}>
          {!isCovered && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="product-selection-close"
              hitSlop={20}
              onPress={onClose}
              style={styles.close}
            >
              <CloseIcon width={27} height={27} color={normalColors.white} />
            </Pressable>
          )}
          <View
            testID="order-product-selection-sheet"
            style={styles.body}
            onLayout={() => {
              // The sheet slides in smoothly only while the list is empty.
              if (isOnProducts && !isListReady) requestAnimationFrame(() => setListReady(true));
            }}
          >
            <SelectionProductList
              settings={settings}
              orderType={orderType}
              enabled={visible && (isOnProducts || isListKept)}
              isShown={isOnProducts}
              isReady={isListReady}
              isCovered={isCovered}
              contentBottomInset={contentBottomInset}
              focusSearchRequestKey={searchRequests + focusSearchRequestKey}
              onProductPress={pressProduct}
              onAddPress={createProduct}
            />
            {!isOnProducts && !interactionDisabled && (
              <OrderProductCartView
                cart={cart}
                contentBottomInset={contentBottomInset}
                displayConfig={settings.productConfig}
                focusTarget={cartFocusTarget}
                historyEnabled={visible}
                historyContext={historyContext}
                priceDisplay={settings.priceDisplay}
                onProductNamePress={backToProducts}
                onBeforeWarehouseChange={onBeforeWarehouseChange}
                onSaleHistoryItemPress={onSaleHistoryItemPress}
              />
            )}
            <LoadingOverlay visible={interactionDisabled} />
          </View>
        </View>
      </OverlayScope>
    </CustomInputPanelProvider>
  );
}

/** A product that is being added. */
interface Adding {
  /** Since when a page of the host is open for it. */
  pageOpenedAt?: number;
}

/** Two taps on "+" open one page. */
const SECOND_TAP = 2000;

/** The page covers the list: who presses there has left it. */
function isPageLeft({ pageOpenedAt }: Adding): boolean {
  // Without an open page the attempt can't be overtaken, however long it takes. With a page opened
  // at 10,000 ms, a press at 11,999 is ignored and one at 12,000 gets through.
  return pageOpenedAt !== undefined && Date.now() - pageOpenedAt >= SECOND_TAP;
}

/**
 * Adds one product at a time: a press while another is under way does nothing. `isCurrent` tells whether anybody still
 * waits for it. What `pageClosed` waits for may never come: a page of the host can close without a word.
 */
function useAddOnce(enabled: boolean, signal: AbortSignal | undefined) {
  const t = useTranslate();
  // A ref, because a second tap can come before a render and has to see the first one at once.
  const adding = useRef<Adding>(undefined);
  return async (
    add: (
      isCurrent: () => boolean,
      pageClosed: (answer: Promise<unknown>) => Promise<unknown>,
    ) => Promise<void>,
  ): Promise<void> => {
    // An attempt whose page has been left is not cancelled here. It merely loses its place in the
    // ref, which makes its isCurrent false.
    if (!enabled || signal?.aborted || (adding.current && !isPageLeft(adding.current))) return;
    // A fresh object for each attempt: its identity is what tells attempts apart, even two for the
    // same product.
    const own: Adding = {};
    adding.current = own;
    const isCurrent = () => !signal?.aborted && adding.current === own;
    const pageClosed = (answer: Promise<unknown>) => {
      own.pageOpenedAt = Date.now();
      // Runs for a failed answer too. With the time removed, the attempt is again protected from
      // being replaced while the created product goes into the cart.
      return answer.finally(() => {
        own.pageOpenedAt = undefined;
      });
    };
    try {
      await add(isCurrent, pageClosed);
    } catch (error) {
      // Failures end here as a message, so callers can drop the promise with void. An attempt that
      // has been replaced or aborted fails in silence.
      const message = failureText(error, t('data_acquisition_failed_please_check_the_network'));
      if (isCurrent()) showToast(message, 1200);
    }
    // Frees the place only if it is still this attempt's. A late one would otherwise clear the
    // entry of its successor and let a third press run beside it.
    if (adding.current === own) adding.current = undefined;
  };
}

/**
 * The close button lies 40 above the panel, within the 44 left free there, so the popup must not
 * clip its content. The body clips instead, which keeps the list and the cart inside the rounded
 * corners.
 */
const styles = StyleSheet.create({
  popup: {
    backgroundColor: 'transparent',
    borderRadius: 0,
    elevation: 0,
    shadowOpacity: 0,
    overflow: 'visible',
  },
  panel: { flex: 1 },
  close: { position: 'absolute', top: -40, right: 12, zIndex: 1 },
  body: {
    flex: 1,
    overflow: 'hidden',
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    backgroundColor: normalColors.white,
  },
});
