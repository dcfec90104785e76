/*
 * Builds the whole entry area for one product, from the header and its menus to the grid of
 * quantities and two dialogs. Cart state is narrowed to a few rules and the visible rows; from
 * these come the input rows, the matching pack entries and the grid items, in that order. What the
 * rows need to act is shared through a context, and the marks store links the focus, the colour
 * menu and the grid. Changes go to the live cart, whose selectors then bring the new state back.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useDeferredValue, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useShallow } from 'zustand/shallow';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { LiveCart, OrderProductCart } from '#/order/cart/OrderProductCart';
import type { CartFocusTarget } from '#/order/cart/OrderProductEntryFlow';
import { matchProductFitSkuEntries, type ProductFit } from '#/order/cart/productFit';
import { useLiveCart } from '#/order/cart/useLiveCart';
import type { CartProduct } from '#/order/lines/cartProduct';
import { allowOversellEnabled, productEditEnabled } from '#/order/lines/orderValueHelpers';
import { type ProductConfig, saleProductSupportsCartonSplitting } from '#/order/lines/productConfig';
import { type SkuRow, skuOptionDisplayName } from '#/order/lines/skuRow';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { CartColorMenu } from './CartColorMenu';
import { CartProductActions, type CartProductActionsProps } from './CartProductActions';
import { CartProductHeader } from './CartProductHeader';
import { CartSkuColumnHeader } from './CartSkuColumnHeader';
import { CartSkuEmptyState } from './CartSkuEmptyState';
import { CartSkuGrid } from './CartSkuGrid';
import { CartWarehouseMenu } from './CartWarehouseMenu';
import { ClearProductButton } from './ClearProductButton';
import {
  type CartGridItem,
  type CartSkuSection,
  cartGridItems,
  quantityInputSkuRows,
  sectionKey,
} from './cartLayout';
import { createCartSkuDynamicStore } from './cartSkuDynamicStore';
import { type CartSkuRuntime, CartSkuRuntimeContext } from './cartSkuRuntime';
import { OrderCartonSplitDialog } from './OrderCartonSplitDialog';
import { ProductFitDetailDialog } from './ProductFitDetailDialog';
import { ProductPacks } from './ProductPacks';
import { splitCarton } from './skuQuantityActions';
import { useCartFocus } from './useCartFocus';
import { useVisibleSkuRows } from './useVisibleSkuRows';

export interface CartProductSectionProps
  extends Pick<
    CartProductActionsProps,
    'onOpenColorSizePicker' | 'onOpenCartonSpecification' | 'onOpenProductRemark'
  > {
  /** The section follows its figures one by one: a press must not draw all of it. */
  live: LiveCart;
  /** The one on screen: another one gets a section of its own. */
  product: CartProduct;
  displayConfig: ProductConfig;
  productFit?: ProductFit;
  /**
   * Ignored unless it names this product, so a target meant for another one moves nothing here.
   */
  focusTarget?: CartFocusTarget;
  contentBottomInset?: number;
  onBeforeWarehouseChange?: () => void;
}

/** Where the quantities of one product are entered. */
export function CartProductSection({
  live,
  product,
  displayConfig,
  productFit,
  focusTarget,
  contentBottomInset,
  onBeforeWarehouseChange,
  ...actions
}: CartProductSectionProps) {
  const { objectForNestedKeyPath, rawData } = useAppFixedConfig();
  const allowOversell = allowOversellEnabled(objectForNestedKeyPath);
  // sectionRules builds a new object on each call, so useShallow compares its fields instead.
  // Without it each change in the cart would look like a change of the rules and draw the section
  // again.
  const { limitsStock, ...rules } = useLiveCart(
    live,
    useShallow(cart => sectionRules(cart, product.id, allowOversell)),
  );
  // Rows are held back only where the cart limits stock and overselling isn't allowed. The cart's
  // own limit is used here, not the one that is suspended while a storage request is pending.
  const showsAllRows = !limitsStock || allowOversell;
  const canAddOptions = showsAllRows && productEditEnabled(objectForNestedKeyPath, rawData !== undefined);

  const { visibleRows, keepVisibleRows } = useVisibleSkuRows(live, showsAllRows);
  // Another warehouse is named at once; its rows, maybe a thousand, follow.
  const laterRows = useDeferredValue(visibleRows);
  // The first row stands for its whole list. An empty list has no warehouse, so going from a
  // filled warehouse to an empty one counts as a change too, while two empty lists count as the
  // same.
  const isOfFormerWarehouse = laterRows[0]?.warehouseId !== visibleRows[0]?.warehouseId;
  // Going from warehouse A to B, the first render still draws A's rows and the grid takes no
  // presses, so nothing is entered for A by mistake. The deferred render then brings B's rows.
  // Within one warehouse the current rows are used without that delay.
  const rows = isOfFormerWarehouse ? laterRows : visibleRows;
  const inputRows = quantityInputSkuRows(rows, displayConfig);
  // A pack is spread over colours and sizes, so without both of them the product fit is dropped
  // and no pack controls appear.
  const isPacked = displayConfig.colorEnabled && displayConfig.sizeEnabled;
  const fitEntries = matchProductFitSkuEntries(isPacked ? productFit : undefined, rows);
  const items = cartGridItems(inputRows, displayConfig, fitEntries.length > 0);

  // The function itself is passed, not its result, so React calls it for the first render and
  // keeps that one store for as long as the section is mounted.
  const [marks] = useState(createCartSkuDynamicStore);
  const list = useRef<FlashListRef<CartGridItem>>(null);
  useCartFocus(list, items, marks, focusTarget?.productId === product.id ? focusTarget : undefined);

  /** The colour whose pack is explained, or "" for all of them. */
  const [explainedColorId, setExplainedColorId] = useState<string>();
  // Holds the row whose carton is being split; undefined means that the dialog is closed.
  const [openedCarton, setOpenedCarton] = useState<SkuRow>();
  useOverlayScopeItem(openedCarton !== undefined || explainedColorId !== undefined);
  // Splitting waits for the stock limit to be in force: it isn't offered while overselling is
  // allowed or the product's storage request is pending.
  const canSplit = rules.stockLimitEnabled && saleProductSupportsCartonSplitting(displayConfig);
  // Carries the live cart and not its quantities, so that a component in the grid can follow just
  // the figures it shows.
  const runtime: CartSkuRuntime = {
    live,
    productId: product.id,
    displayConfig,
    rows: inputRows,
    fitEntries,
    stockLimitEnabled: rules.stockLimitEnabled,
    marks,
    inventoryVisible: rules.inventoryVisible,
    allowNegativeQuantity: rules.allowNegativeQuantity,
    numberInputConfirmSound: rules.numberInputConfirmSound,
    onSplitSku: canSplit ? setOpenedCarton : undefined,
    onShowProductFit: setExplainedColorId,
  };

  // Colours without a display name are dropped by the empty array. If none is left, the colour
  // menu isn't drawn at all.
  const namedColors = items.flatMap(item =>
    item.type === 'color' && skuOptionDisplayName(item.section.colorName) ? item.section : [],
  );
  const goToColor = (section: CartSkuSection) => {
    // The colour is marked before the list moves.
    marks.setState({ colorKey: sectionKey(section) });
    // Compared by identity, so the section has to be one of the objects in the current items.
    // Those in namedColors are, as they are taken from there.
    const index = items.findIndex(item => item.type === 'color' && item.section === section);
    void list.current?.scrollToIndex({ index, animated: false });
  };
  const clear = () => {
    // Reads the cart at the moment of the press, not as it was when the section was drawn.
    const cart = live.latest();
    // The user looks for the sizes where they were.
    keepVisibleRows();
    // Has to be read before the clearing. In a cart with several warehouses these keys confine it
    // to the rows of the active product; otherwise just the product id is given.
    const skuKeys = cart.activeProduct?.skuRows.map(({ key }) => key);
    cart.clearProductQuantities(product.id, cart.multiWarehouseEnabled ? skuKeys : undefined);
  };

  return (
    <CartSkuRuntimeContext value={runtime}>
      <CartProductHeader
        live={live}
        product={product}
        firstChoices={
          <>
            {namedColors.length > 0 && (
              <CartColorMenu live={live} marks={marks} sections={namedColors} onChoose={goToColor} />
            )}
            <ClearProductButton live={live} onClear={clear} />
          </>
        }
      >
        <CartProductActions
          {...actions}
          live={live}
          productId={product.id}
          displayConfig={displayConfig}
          canAddOptions={canAddOptions}
        />
        {rules.hasWarehouseMenu && (
          <CartWarehouseMenu
            live={live}
            productId={product.id}
            displayConfig={displayConfig}
            stockLimitEnabled={rules.stockLimitEnabled}
            onBeforeWarehouseChange={onBeforeWarehouseChange}
          />
        )}
      </CartProductHeader>
      {fitEntries.length > 0 && <ProductPacks onShowDetail={() => setExplainedColorId('')} />}
      {displayConfig.capabilityEnabled && <CartSkuColumnHeader cartonSplittingEnabled={canSplit} />}
      <View pointerEvents={isOfFormerWarehouse ? 'none' : 'auto'} style={styles.grid}>
        <CartSkuGrid
          // Drawn in the background, a new list does no harm to the one on the screen.
          key={rows[0]?.warehouseId}
          ref={list}
          items={items}
          contentBottomInset={contentBottomInset}
          footer={
            <CartSkuEmptyState
              live={live}
              displayConfig={displayConfig}
              isSoldOut={rows.length === 0}
              canAddOptions={canAddOptions}
            />
          }
        />
      </View>
      <OrderCartonSplitDialog
        visible={openedCarton !== undefined}
        parentCapability={openedCarton?.capability ?? 0}
        decimalPlaces={
          rules.isSalesOrder ? displayConfig.cartonSplitDecimalPlaces : displayConfig.capabilityDecimalPlaces
        }
        onRequestClose={() => setOpenedCarton(undefined)}
        onConfirm={capability => {
          const isSplit = openedCarton !== undefined && splitCarton(runtime, openedCarton, capability);
          // A split that fails leaves the dialog open for another value, and the result is
          // returned to the dialog as well.
          if (isSplit) setOpenedCarton(undefined);
          return isSplit;
        }}
      />
      <ProductFitDetailDialog
        visible={explainedColorId !== undefined}
        entries={fitEntries.filter(({ colorId }) => !explainedColorId || colorId === explainedColorId)}
        onRequestClose={() => setExplainedColorId(undefined)}
      />
    </CartSkuRuntimeContext>
  );
}

/**
 * Collects what the section needs from the cart as plain values. A nested object or array built
 * here would differ on each call and defeat the shallow comparison.
 */
function sectionRules(cart: OrderProductCart, productId: string, allowOversell: boolean) {
  // Two stock flags are kept apart. With the cart's limit on and a storage request pending,
  // limitsStock is true and stockLimitEnabled false: rows are still chosen as for limited stock,
  // but the limit isn't applied yet.
  return {
    isSalesOrder: cart.orderType === 'sales-order',
    limitsStock: cart.stockLimitEnabled,
    stockLimitEnabled:
      cart.stockLimitEnabled && !allowOversell && !cart.isProductStorageRequestPending(productId),
    inventoryVisible: cart.isProductInventoryVisible(productId),
    allowNegativeQuantity: cart.allowNegativeQuantity,
    numberInputConfirmSound: cart.orderType !== 'pre-order',
    hasWarehouseMenu: hasWarehouseMenu(cart),
  };
}

/** There is another one to choose, and the saved order doesn't hold on to one that the user may not have. */
function hasWarehouseMenu(cart: OrderProductCart): boolean {
  const { warehouses, selectedWarehouseId } = cart;
  // False also while nothing is selected, so the checks below look at the empty id separately.
  const isListed = warehouses.some(({ id }) => id === selectedWarehouseId);
  // Example: a saved sales order being edited holds warehouse C, and the user has A and B. No menu
  // is shown, although there are two to choose from, so the order keeps C.
  if (!cart.multiWarehouseEnabled || (cart.editingSalesOrder && selectedWarehouseId && !isListed))
    return false;
  // A single warehouse is worth a menu only when something else is selected: with A alone, a
  // selected B gives a menu, while A or an empty selection doesn't. An empty list gives none.
  return warehouses.length > 1 || (warehouses.length === 1 && selectedWarehouseId !== '' && !isListed);
}

/**
 * The grid takes the height that the header and the rows above it leave over.
 */
const styles = StyleSheet.create({ grid: { flex: 1 } });
