/*
 * Fills the screen with the camera and passes codes to a product scanner, a store outside React
 * that tells whether the cart is shown, whether it is busy and which notice is up. The scanner
 * gets the current props after each render, and the cart lies over the lower part of the screen.
 * Dialogs and the number pad opened inside the cart report back here and hold up the reading. The
 * warehouse for scanning is kept here and, for some orders, passed on to the cart.
 */
import { type ComponentType, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Circle, Path } from 'react-native-svg';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ProductListItem } from '#/products/productTypes';
import { CameraNotice } from '#/ui/camera/CameraNotice';
import { PRODUCT_CODE_FORMATS } from '#/ui/camera/ScanCamera';
import { ScanView } from '#/ui/camera/ScanView';
import { TorchButton } from '#/ui/camera/TorchButton';
import type { ScanFrameArea } from '#/ui/camera/useFrameFocus';
import { useScanCamera } from '#/ui/camera/useScanCamera';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { BackArrowIcon } from '#/ui/icons/BackArrowIcon';
import { Icon } from '#/ui/icons/Icon';
import { CustomInputPanelProvider } from '#/ui/inputpanel/CustomInputPanelProvider';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { OverlayScope } from '#/ui/portal/OverlayScope';
import { normalColors } from '#/ui/theme';
import type { OrderProductCart } from './OrderProductCart';
import type { CartFocusTarget } from './OrderProductEntryFlow';
import { createProductScanner, type ProductScannerPage } from './productScanner';
import { ScanWarehouseMenu } from './ScanWarehouseMenu';
import type { ProductSaleHistoryContext, SaleHistoryRecord } from './saleHistory';

export interface OrderBarcodeScannerProps {
  cart: OrderProductCart;
  /** The cart's view stands above this folder. */
  CartView: ComponentType<ScannedCartProps>;
  /** Stock-in orders: whose products are scanned. */
  supplierId?: string;
  /**
   * Goes to the product scanner untouched, as do `supplierId` and `onProductAddedFocusTarget`.
   */
  getProductSelectionBlockedMessage?(product: ProductListItem): Promise<string | undefined>;
  /** The camera stays off while the cart takes the order's lines. */
  preparing?: boolean;
  cartFocusTarget?: CartFocusTarget;
  historyContext: ProductSaleHistoryContext;
  onClose(): void;
  /** False keeps the cart open. */
  onCartClose(): boolean;
  /**
   * The target comes without `requestKey`. The owner has to add a new one each time, as
   * `useCartFocus` ignores the key it served last.
   */
  onProductAddedFocusTarget(target: Omit<CartFocusTarget, 'requestKey'>): void;
  onSaleHistoryItemPress?(record: SaleHistoryRecord, productId?: string): void;
}

export interface ScannedCartProps {
  cart: OrderProductCart;
  focusTarget?: CartFocusTarget;
  historyContext: ProductSaleHistoryContext;
  /**
   * Closes the cart here, if `onCartClose` allows it.
   */
  onProductNamePress(): void;
  onSaleHistoryItemPress?(record: SaleHistoryRecord, productId?: string): void;
}

const SCREEN_NAME = 'OrderBarcodeScanner';
const FRAME_HEIGHT = 118;
/** From the status bar to the frame: the row of buttons, and some air. */
const SPACE_ABOVE_FRAME = 91;
const SPACE_BELOW_FRAME = 25;
/**
 * Also places the button: its top is 45 + 3 = 48 above the cart, which leaves a gap of 3 between
 * them.
 */
const CLOSE_BUTTON_SIZE = 45;

/** Reads the labels of products, one after another, straight into the order's cart, which shows below. */
export function OrderBarcodeScanner({
  cart,
  CartView,
  preparing = false,
  cartFocusTarget,
  historyContext,
  onClose,
  onCartClose,
  onSaleHistoryItemPress,
  ...props
}: OrderBarcodeScannerProps) {
  const t = useTranslate();
  const frame = useScanFrame();
  const { orderType, multiWarehouseEnabled, warehouses } = cart;
  const [warehouseId, setWarehouseId] = useScanWarehouse(cart);
  const [isDialogOpen, setDialogOpen] = useState(false);
  const [isPadOpen, setPadOpen] = useState(false);
  // Either one stops codes from being taken, but only a dialog pauses the camera.
  const isCartEdited = isDialogOpen || isPadOpen;
  const [scanner, { isBusy, isCartShown, notice }] = useProductScanner({
    ...props,
    isCartEdited,
    cart: cart.live,
    orderType,
    warehouseId,
    historyContext,
    fixedConfig: useAppFixedConfig(),
  });

  // For the number pad it stays on: the torch would go out with each quantity.
  const scanCamera = useScanCamera({
    screenName: SCREEN_NAME,
    frame,
    isPaused: preparing || isDialogOpen,
  });
  // `device` is also missing while it is still being looked for, so the notice about it waits for
  // `isProbed`.
  const { permission, device, isProbed, hasCamera } = scanCamera;

  // With a top inset of 44 the frame starts at 44 + 91 = 135, the buttons are placed from 44, and
  // the cart begins at 135 + 118 + 25 = 278.
  const cartTop = frame.top + FRAME_HEIGHT + SPACE_BELOW_FRAME;
  const buttonsTop = frame.top - SPACE_ABOVE_FRAME;
  // The owner is asked first; on false the scanner isn't told and the cart stays. The close
  // button, the area above the cart and the product's name all come through here.
  const closeCart = () => {
    if (onCartClose()) scanner.hideCart();
  };

  function chooseWarehouse(id: string) {
    setWarehouseId(id);
    const showsSale = orderType === 'sales-order' || orderType === 'return-order';
    // The cart follows only while it is on screen, for sales and return orders, and when the id is
    // another than its own. Otherwise the choice counts for scanning alone.
    if (isCartShown && showsSale && id !== cart.selectedWarehouseId) cart.selectWarehouse(id);
  }

  return (
    <View style={styles.page}>
      <ScanView
        {...scanCamera.view}
        formats={PRODUCT_CODE_FORMATS}
        onScan={scanner.scan}
        isBusy={isBusy || isCartEdited}
      />
      {isCartShown && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="order-barcode-cart-dismiss-mask"
          onPress={closeCart}
          style={[styles.aboveCart, { height: cartTop }]}
        />
      )}

      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('back')}
        hitSlop={16}
        onPress={onClose}
        style={[styles.back, { top: buttonsTop + 18 }]}
      >
        <BackArrowIcon />
      </Pressable>
      {hasCamera && <TorchButton {...scanCamera.torch} style={[styles.torch, { top: buttonsTop + 18 }]} />}
      {multiWarehouseEnabled && warehouses.length > 1 && (
        <View pointerEvents="box-none" style={[styles.warehouse, { top: buttonsTop + 12 }]}>
          <ScanWarehouseMenu
            warehouses={warehouses}
            selectedId={warehouseId}
            onChoose={chooseWarehouse}
            isCartShown={isCartShown}
          />
        </View>
      )}

      <OverlayScope onActiveChange={setDialogOpen}>
        <CustomInputPanelProvider onActiveChange={setPadOpen}>
          {isCartShown && (
            <View style={[styles.cart, { top: cartTop }]}>
              <CartView
                cart={cart}
                focusTarget={cartFocusTarget}
                historyContext={historyContext}
                onProductNamePress={closeCart}
                onSaleHistoryItemPress={onSaleHistoryItemPress}
              />
            </View>
          )}
        </CustomInputPanelProvider>
      </OverlayScope>
      {(!permission.hasPermission || (isProbed && !device)) && (
        <CameraNotice permission={permission} screenName={SCREEN_NAME} />
      )}
      {isCartShown && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="order-barcode-cart-close"
          hitSlop={8}
          onPress={closeCart}
          style={[styles.closeCart, { top: cartTop - CLOSE_BUTTON_SIZE - 3 }]}
        >
          <Icon width={34} height={34} color={normalColors.white} viewBox="0 0 34 34">
            <Circle cx={17} cy={17} r={14} />
            <Path d="m12 12 10 10M22 12 12 22" />
          </Icon>
        </Pressable>
      )}
      <ConfirmDialog
        visible={notice !== ''}
        message={notice}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={scanner.dismissNotice}
        onConfirm={scanner.dismissNotice}
      />
    </View>
  );
}

function useScanFrame(): ScanFrameArea {
  const window = useWindowDimensions();
  const { top } = useSafeAreaInsets();
  // At most 300 wide and centred: a window of 390 leaves 45 on each side, while one of 320 gives a
  // width of 276 with 22 on each side.
  const width = Math.min(300, window.width - 44);
  return { left: (window.width - width) / 2, top: top + SPACE_ABOVE_FRAME, width, height: FRAME_HEIGHT };
}

function useProductScanner(page: ProductScannerPage) {
  // One scanner is kept for the life of the component; later props reach it through `update`
  // alone.
  const [scanner] = useState(() => createProductScanner(page));
  // Without a dependency list this runs after every committed render, so the scanner doesn't keep
  // callbacks or a warehouse from an older one. As a layout effect it also comes before `start` on
  // mounting.
  useLayoutEffect(() => scanner.update(page));
  // What `start` returns serves as the effect's cleanup on unmounting.
  useEffect(() => scanner.start(), [scanner]);
  // Both functions are passed without their object, so they must not rely on `this`. `read` has to
  // return the same snapshot until something changes, or React would keep rendering.
  return [scanner, useSyncExternalStore(scanner.subscribe, scanner.read)] as const;
}

/** The user's choice, for as long as the cart has that warehouse. */
function useScanWarehouse(cart: OrderProductCart) {
  const { multiWarehouseEnabled, warehouses, selectedWarehouseId, defaultWarehouseId } = cart;
  // Taken from the cart on the first render only; an empty selection gives way to the default.
  const [chosenId, setChosenId] = useState(selectedWarehouseId || defaultWarehouseId);
  // In order of preference. With 9 chosen and selected, 2 as default, and only 1 and 2 listed, the
  // first match is 2.
  const candidates = [chosenId, selectedWarehouseId, defaultWarehouseId, warehouses[0]?.id ?? ''];
  const listedId = candidates.find(candidate => warehouses.some(({ id }) => id === candidate));
  // Setting state while rendering makes React start over before the children render with the old
  // id. The new id is listed and then comes first, so one repeat is enough. If no candidate is
  // listed, the choice stays as it is.
  if (multiWarehouseEnabled && listedId !== undefined && listedId !== chosenId) setChosenId(listedId);
  return [chosenId, setChosenId] as const;
}

/**
 * Positions that depend on the frame have no `top` here; it is added on rendering, from
 * `buttonsTop` or `cartTop`.
 */
const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, zIndex: 50, overflow: 'hidden', backgroundColor: '#000000' },
  aboveCart: { position: 'absolute', top: 0, left: 0, right: 0 },
  back: {
    position: 'absolute',
    left: 12,
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
  },
  torch: { position: 'absolute', right: 16 },
  warehouse: { position: 'absolute', left: 56, right: 56, alignItems: 'center' },
  cart: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    overflow: 'hidden',
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    backgroundColor: normalColors.white,
  },
  closeCart: {
    position: 'absolute',
    right: 12,
    width: CLOSE_BUTTON_SIZE,
    height: CLOSE_BUTTON_SIZE,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
