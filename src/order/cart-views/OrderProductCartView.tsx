/*
 * Puts the product being entered on screen: a bar with its price, the sale history, the colours
 * and sizes, and the popups that change them. The cart owns the product and its quantities; the
 * view keeps which popup is open and which new colour or size to focus. An open popup belongs to
 * one product and warehouse and closes when either changes. What is confirmed goes back to the
 * cart under the id of the product, and the new state comes down again through the cart prop. All
 * hooks run before the return for a cart without a product.
 */
import { Fragment, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderProductCart } from '#/order/cart/OrderProductCart';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import { productWarehouseScopeKey } from '#/order/cart/productCartKeys';
import type { ProductSaleHistoryContext, SaleHistoryRecord } from '#/order/cart/saleHistory';
import { tellStockAdjustment } from '#/order/cart/tellStockAdjustment';
import { BottomTextInputPopup } from '#/order/form/BottomTextInputPopup';
import type { ProductConfig } from '#/order/lines/productConfig';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { showToast } from '#/store/showToast';
import { useCustomInputPanel } from '#/ui/inputpanel/CustomInputPanelProvider';
import { useTranslate } from '#/ui/language/useTranslate';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { CartColorSizePicker } from './CartColorSizePicker';
import { CartProductBar } from './CartProductBar';
import { CartProductSection } from './CartProductSection';
import { fixedConfigFlag, resolvePriceCompareDirection, skuOptions } from './cartLayout';
import { cartPriceRules } from './cartPriceRules';
import { formatCartHeaderPriceText, resolveCartProductPriceDisplay } from './cartPriceTexts';
import { OrderCartonSpecificationDialog } from './OrderCartonSpecificationDialog';
import { OrderProductCartPriceEditor } from './OrderProductCartPriceEditor';
import { SaleHistoryList } from './SaleHistoryList';
import { useCartProductFit } from './useCartProductFit';
import { useOrderSaleHistory } from './useOrderSaleHistory';
import { useSaleHistoryPanel } from './useSaleHistoryPanel';

export interface OrderProductCartViewProps {
  cart: OrderProductCart;
  displayConfig: ProductConfig;
  /**
   * Only a starting point: the view works out its own display from this, the kind of order and the
   * supplier.
   */
  priceDisplay: ProductPriceDisplayConfig;
  historyContext: ProductSaleHistoryContext;
  /** False while something else covers the cart. */
  historyEnabled?: boolean;
  /**
   * Its requestKey tells one request from the next, which decides whether a focus set by the view
   * itself gives way.
   */
  focusTarget?: CartFocusTarget;
  contentBottomInset?: number;
  onProductNamePress: () => void;
  onBeforeWarehouseChange?: () => void;
  /**
   * The view adds the id of the product on screen to the chosen record.
   */
  onSaleHistoryItemPress?: (record: SaleHistoryRecord, productId: string) => void;
  /**
   * Also marks the empty cart, so it can be found before there is a product.
   */
  testID?: string;
}

/**
 * One value at a time, so opening one popup replaces another. Price and discount share a popup and
 * differ in its mode.
 */
type Editor = 'price' | 'discount' | 'remark' | 'carton' | 'options';

/** The product that is being entered into the order. */
export function OrderProductCartView({
  cart,
  displayConfig,
  historyContext,
  historyEnabled = true,
  focusTarget,
  contentBottomInset,
  onProductNamePress,
  onBeforeWarehouseChange,
  onSaleHistoryItemPress,
  testID = 'order-product-cart',
  ...props
}: OrderProductCartViewProps) {
  const t = useTranslate();
  const config = useAppFixedConfig();
  const isOn = (key: string) => fixedConfigFlag(config.boolValueForNestedKeyPath, key);
  const { activeProduct: active, orderType, setProductPriceAndDiscount, setProductRemark } = cart;
  // Hooks further down need an id even without a product, as they can't be skipped on some
  // renders.
  const productId = active?.product.id ?? '';
  const supplier = active && cart.purchaseSupplierOf(active.product);
  // Left in `props` above so that the unresolved display isn't used by mistake; everything below
  // takes this one.
  const priceDisplay = resolveCartProductPriceDisplay(props.priceDisplay, orderType, supplier);
  const priceRules = cartPriceRules(config, orderType, priceDisplay.visible);
  const isPricePending = cart.isProductPriceRequestPending(productId);
  /** Whatever an editor is opened for: with another product or warehouse on screen it goes. */
  const scope = productWarehouseScopeKey(productId, cart.selectedWarehouseId, cart.multiWarehouseEnabled);
  // The scope is kept from the moment of opening, to be compared with the current one. It is also
  // the key of the Fragment around the popups, so a change mounts them afresh and text typed for
  // the previous product is dropped.
  const [opened, setOpened] = useState<{ editor: Editor; scope: string }>();
  // Setting state while rendering makes React render again at once, before the popup is shown for
  // the wrong product. It ends there, as `opened` is then undefined. Clearing it, instead of just
  // hiding the popup, keeps it closed when the user returns to the first product.
  if (opened && opened.scope !== scope) setOpened(undefined);
  const editor = opened?.editor;
  const openEditor = (next: Editor) => setOpened({ editor: next, scope });
  // What was confirmed may take longer than its editor was there.
  const closeEditor = () => setOpened(shown => (shown === opened ? undefined : shown));
  // The price editor does this for itself and is therefore not named here.
  useOverlayScopeItem(editor === 'carton' || editor === 'remark');
  const { close: closeNumberPad } = useCustomInputPanel();
  // The work is done in the cleanup, which runs when the scope changes and when the view goes, so
  // a pad can't write to a product that has left the screen. The `void` marks scope as used, since
  // it matters only as a dependency.
  useEffect(() => {
    void scope;
    return () => closeNumberPad();
  }, [scope, closeNumberPad]);
  /** A new colour or size, until the owner asks for something else. */
  const [ownFocus, setOwnFocus] = useState<{ target: CartFocusTarget; since?: number }>();
  // Set while the owner's key was 4, the view's focus holds as long as the key is 4 and gives way
  // when it becomes 5. If the owner has asked for nothing, both are undefined and therefore equal.
  const isOwnFocus = ownFocus !== undefined && ownFocus.since === focusTarget?.requestKey;
  const focus = isOwnFocus ? ownFocus.target : focusTarget;
  const { stockAdjustmentNotice, clearStockAdjustmentNotice } = cart;
  // Depends on the notice and its clearing function, taken out of the cart above, so other changes
  // to the cart don't run it again.
  useEffect(
    () => tellStockAdjustment({ stockAdjustmentNotice, clearStockAdjustmentNotice }),
    [stockAdjustmentNotice, clearStockAdjustmentNotice],
  );

  const { colorEnabled, sizeEnabled } = displayConfig;
  // Packs spread a quantity over the sizes of a colour, so both have to be in use; stock-in orders
  // go without them.
  const isPacked = orderType !== 'stock-in-order' && colorEnabled && sizeEnabled && isOn('product_fit');
  // Gets no id where there are no packs. The colours and sizes wait for isReady in that case as
  // well, so the hook has to report ready without a product.
  const fit = useCartProductFit(isPacked && active ? productId : undefined);

  const clientId = historyContext.clientId ?? '';
  // Asks for nothing without a customer or a product, nor for stock-in orders. What the cart
  // already holds for this product is passed along to begin with.
  const history = useOrderSaleHistory({
    enabled: orderType !== 'stock-in-order' && historyEnabled && clientId !== '' && active !== null,
    productId,
    context: historyContext,
    initialResult: cart.getProductSaleHistory(productId),
  });
  // Also the key of the history list, so another customer or product starts with a new list
  // instead of the old one's state.
  const customerAndProduct = `${clientId}|${productId}`;
  const historyPanel = useSaleHistoryPanel(
    customerAndProduct,
    history.available,
    isOn('show_sale_order_history'),
  );

  // Has to stay below the last hook, since React expects the same hooks on each render.
  if (!active) {
    return (
      <View testID={testID} style={styles.cart}>
        <Text style={styles.empty}>{t('no_data')}</Text>
      </View>
    );
  }

  const { product, saleInfo, skuRows } = active;
  // Checks only what is in use, the colour first, so the user is told one thing at a time. The
  // dialog opens once there is at least one option for each.
  const openCartonDialog = () => {
    if (colorEnabled && skuOptions(skuRows, 'color').length === 0) showToast(t('Need to add color first'));
    else if (sizeEnabled && skuOptions(skuRows, 'size').length === 0) showToast(t('Please add size first'));
    else openEditor('carton');
  };
  return (
    <View testID={testID} style={styles.cart}>
      <CartProductBar
        product={product}
        priceText={formatCartHeaderPriceText(saleInfo.price, priceDisplay, isPricePending)}
        priceVisible={priceDisplay.visible}
        priceCompareDirection={resolvePriceCompareDirection(saleInfo.price, saleInfo.clientTypePrice)}
        discountPercent={saleInfo.discountPercent}
        discountDecimalPlaces={priceDisplay.priceLength}
        discountVisible={priceRules.discountVisible}
        saleHistoryAvailable={history.available}
        onToggleSaleHistory={historyPanel.toggle}
        onProductNamePress={onProductNamePress}
        onPricePress={() => openEditor('price')}
        onDiscountPress={() => openEditor('discount')}
      />
      {historyPanel.isOpen && (
        <SaleHistoryList
          key={customerAndProduct}
          {...history}
          moreUnlocked={historyPanel.moreUnlocked}
          priceVisible={priceDisplay.visible}
          fields={{
            company: isOn('show_sale_order_history_company'),
            zipcode: isOn('show_sale_order_history_zipcode'),
            city: isOn('show_sale_order_history_city'),
          }}
          onLoadMore={history.loadMore}
          onItemPress={record => onSaleHistoryItemPress?.(record, productId)}
          onUnlockMore={historyPanel.unlockMore}
        />
      )}
      {fit.isReady && (
        <CartProductSection
          key={productId}
          live={cart.live}
          product={product}
          displayConfig={displayConfig}
          productFit={fit.productFit}
          focusTarget={focus}
          contentBottomInset={contentBottomInset}
          onBeforeWarehouseChange={onBeforeWarehouseChange}
          onOpenColorSizePicker={() => openEditor('options')}
          onOpenCartonSpecification={openCartonDialog}
          onOpenProductRemark={orderType === 'return-order' ? () => openEditor('remark') : undefined}
        />
      )}
      <Fragment key={scope}>
        <OrderProductCartPriceEditor
          visible={editor === 'price' || editor === 'discount'}
          mode={editor === 'discount' ? 'discount' : 'price'}
          saleInfo={saleInfo}
          priceOptionsLoading={isPricePending}
          referencePriceVisibilityKey={priceRules.referencePriceVisibilityKey}
          clientId={clientId}
          numberInputConfirmSound={orderType !== 'pre-order'}
          priceDisplay={priceDisplay}
          canEditDiscount={priceRules.canEditDiscount}
          onClose={closeEditor}
          onConfirm={(price, discount) => setProductPriceAndDiscount(productId, price, discount)}
        />
        <OrderCartonSpecificationDialog
          {...displayConfig}
          visible={editor === 'carton'}
          showColor={colorEnabled}
          showSize={sizeEnabled}
          colorOptions={skuOptions(skuRows, 'color')}
          sizeOptions={skuOptions(skuRows, 'size')}
          onRequestClose={closeEditor}
          onConfirm={specification => {
            const failure = cart.addCartonSpecification(productId, specification);
            // A failure leaves the dialog open and is returned to it; without one the dialog
            // closes.
            if (!failure) closeEditor();
            return failure;
          }}
        />
        <CartColorSizePicker
          visible={editor === 'options'}
          cart={cart}
          displayConfig={displayConfig}
          onRequestClose={closeEditor}
          onApplied={target => {
            // A new colour or size may change how the product is packed, so the packs are loaded
            // again.
            fit.reload();
            // Remembers the owner's current request, so that only a later one takes the focus
            // back. Without a target the focus stays where it was.
            if (target) setOwnFocus({ target, since: focusTarget?.requestKey });
          }}
        />
        <BottomTextInputPopup
          visible={editor === 'remark'}
          title={t('Remarks')}
          value={active.productRemark ?? ''}
          headerButtonTextAutoFit={true}
          onClose={closeEditor}
          onConfirm={text => setProductRemark(productId, text.trim())}
        />
      </Fragment>
    </View>
  );
}

const styles = StyleSheet.create({
  cart: { flex: 1, backgroundColor: normalColors.white },
  empty: { marginTop: 80, fontSize: 16, textAlign: 'center', color: normalColors.grayText },
});
