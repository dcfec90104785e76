/*
 * Shows the chosen warehouse on a button and, while open, a menu of warehouses with the quantity
 * ordered from each. The button and the list both follow the live cart; a choice goes back through
 * selectWarehouse on its latest state. When the stock limit is enabled, opening the list also runs
 * a query that marks warehouses without stock. The list is usable before that query ends and if it
 * fails.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import { textValue } from '#/order/lines/orderValueHelpers';
import type { ProductConfig } from '#/order/lines/productConfig';
import { buildProductWarehouseStockSql } from '#/order/lines/productSql';
import type { WarehouseOption } from '#/order/lines/warehouseOption';
import type { AnchorRef } from '#/ui/anchored/useAnchorFrame';
import { useTranslate } from '#/ui/language/useTranslate';
import { CartMenu } from './CartMenu';
import { CartMenuButton } from './CartMenuButton';
import { rowsQuantity } from './cartLayout';

interface Props {
  live: LiveCart;
  productId: string;
  displayConfig: ProductConfig;
  /** Tells which warehouses have none of the product. */
  stockLimitEnabled: boolean;
  onBeforeWarehouseChange?: () => void;
}

/** The warehouse that the product is taken from. */
export function CartWarehouseMenu(props: Props) {
  const t = useTranslate();
  const { live, onBeforeWarehouseChange } = props;
  const button = useRef<View>(null);
  // WarehouseList is mounted only while this is true, so each opening begins with no stock result
  // and asks again.
  const [isOpen, setOpen] = useState(false);
  const chosen = useLiveCart(live, cart => cart.selectedWarehouse);
  // Kept apart from the warehouse itself: the id can stand in for the label when the warehouse is
  // absent or has no text.
  const chosenId = useLiveCart(live, cart => cart.selectedWarehouseId);
  return (
    <>
      <CartMenuButton
        ref={button}
        label={(chosen && warehouseLabel(chosen)) || chosenId || t('instock_default_warehouse')}
        accessibilityLabel="product-selection-cart-warehouse-dropdown"
        onPress={() => setOpen(true)}
      />
      {isOpen && (
        <WarehouseList
          {...props}
          anchorRef={button}
          onClose={() => setOpen(false)}
          onChoose={id => {
            // Choosing the current warehouse again changes nothing and doesn't call back.
            if (id === chosenId) return;
            live.latest().selectWarehouse(id);
            onBeforeWarehouseChange?.();
          }}
        />
      )}
    </>
  );
}

interface ListProps extends Props {
  anchorRef: AnchorRef;
  onChoose: (warehouseId: string) => void;
  onClose: () => void;
}

/**
 * The rest of the props, among them the anchor and the two callbacks, passes straight on to
 * CartMenu.
 */
function WarehouseList({ live, productId, displayConfig, stockLimitEnabled, ...menu }: ListProps) {
  const t = useTranslate();
  const withStock = useWarehousesWithStock(live, productId, displayConfig, stockLimitEnabled);
  const { selectedWarehouse, selectedWarehouseId, warehouses, selectedProducts } = useLiveCart(
    live,
    cart => cart,
  );
  const product = selectedProducts.find(selected => selected.product.id === productId);
  // When the cart has no list of warehouses, the selected one is offered alone. With neither, the
  // menu has no options.
  const listed = warehouses.length > 0 ? warehouses : selectedWarehouse ? [selectedWarehouse] : [];
  return (
    <CartMenu
      {...menu}
      selectedId={selectedWarehouseId}
      options={listed.map(warehouse => {
        const name = warehouseLabel(warehouse) || t('instock_default_warehouse');
        // Limits the sum to rows of this warehouse, so the figure is what was ordered from it and
        // not what it has in stock.
        const rows = product?.skuRows.filter(({ warehouseId }) => warehouseId === warehouse.id) ?? [];
        // The note needs a loaded set that lacks the id. While withStock is undefined, no
        // warehouse is marked: unknown isn't shown as sold out.
        return {
          id: warehouse.id,
          name,
          quantity: rowsQuantity(rows, product?.skuQuantities ?? {}),
          note: withStock && !withStock.has(warehouse.id) ? t('out_of_stock') : undefined,
          accessibilityLabel: `product-selection-cart-warehouse-option-${name}`,
        };
      })}
    />
  );
}

/** Undefined until that is known. */
function useWarehousesWithStock(
  live: LiveCart,
  productId: string,
  displayConfig: ProductConfig,
  isWanted: boolean,
): ReadonlySet<string> | undefined {
  const { executeSql } = useAppNativeChannel();
  const { objectForNestedKeyPath } = useAppFixedConfig();
  const [warehouseIds, setWarehouseIds] = useState<ReadonlySet<string>>();
  // As an effect event it reads the newest props without being a dependency, so a redraw doesn't
  // repeat the query.
  const load = useEffectEvent(async () => {
    const inventoryUserId = orderInventoryUserId(live.latest().orderType, objectForNestedKeyPath);
    const { sql, params } = buildProductWarehouseStockSql(productId, displayConfig, inventoryUserId);
    const rows = normalizeSqlRows(
      await executeSql(sql, params, { scene: 'order-product-cart-warehouse-stock' }),
    );
    // Number() lets both 1 and '1' pass. The ids are turned into text, because the menu looks them
    // up by the warehouse's string id.
    return new Set(rows.filter(row => Number(row.has_stock) === 1).map(row => textValue(row.warehouse_id)));
  });
  useEffect(() => {
    if (!isWanted) return;
    // Belongs to one run of the effect. A query that ends after the list has closed finds it
    // false, and its result is dropped.
    let isOpen = true;
    load().then(
      loaded => {
        if (isOpen) setWarehouseIds(loaded);
      },
      // The warehouses can be chosen without it.
      () => {},
    );
    return () => {
      isOpen = false;
    };
  }, [isWanted]);
  // An earlier result is held back once it's no longer wanted.
  return isWanted ? warehouseIds : undefined;
}

/**
 * Uses || so that empty text falls through as well: name '' with number 'W2' gives 'W2'. If all
 * three are empty the result is '', and both callers put the default label in its place.
 */
function warehouseLabel({ id, warehouseName, warehouseNo }: WarehouseOption): string {
  return warehouseName || warehouseNo || id;
}
