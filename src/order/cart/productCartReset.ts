import type { CartProduct } from '#/order/lines/cartProduct';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { SkuKey } from '#/order/lines/skuKeys';
import { clearSkuQuantityKeys } from '#/order/lines/skuQuantities';
import {
  fallbackSkuRowsForOrderItem,
  orderItemCartRowIdentity,
  skuRowsHaveSameSpecification,
} from '#/order/lines/skuRows';
import {
  type CartChange,
  type CartState,
  getProductSkuQuantities,
  getProductSkuRows,
  getShownSkuRows,
  markCartChanged,
  skuRowWarehouse,
  withEntry,
  withoutKeys,
} from './cartState';

/** Without keys: all that the product has in the selected warehouse; in stock-ins, what the cart shows of it. */
export function clearProductQuantities(
  state: CartState,
  productId: string,
  skuKeys?: readonly SkuKey[],
): CartChange {
  const { multiWarehouseEnabled, orderType } = state.settings;
  const quantities = getProductSkuQuantities(state, productId);
  const keys = skuKeys ?? [
    ...getShownSkuRows(state, productId).map(({ key }) => key),
    ...(multiWarehouseEnabled || orderType === 'stock-in-order' ? [] : Object.keys(quantities)),
  ];
  return {
    ...markCartChanged(state),
    activeProductId: productId,
    quantities: { ...state.quantities, [productId]: clearSkuQuantityKeys(quantities, keys) },
    selectedSkuPricesByProductId: withoutSkuKeys(state.selectedSkuPricesByProductId, productId, keys),
    selectedSkuDiscountsByProductId: withoutSkuKeys(state.selectedSkuDiscountsByProductId, productId, keys),
  };
}

/** What the cart holds of lines that were deleted from the order. */
export function clearOrderItems(state: CartState, lines: readonly OrderItem[]): CartChange {
  const keysByProductId = new Map<string, SkuKey[]>();
  for (const line of lines) {
    const product = productOfLine(state, line);
    if (!product) continue;
    keysByProductId.set(product.id, [
      ...(keysByProductId.get(product.id) ?? []),
      ...skuKeysOfLine(state, product, line),
    ]);
  }
  let next = state;
  for (const [productId, keys] of keysByProductId) {
    next = { ...next, ...clearProductQuantities(next, productId, keys) };
  }
  return next;
}

export function withoutSkuKeys<Value>(
  map: Record<string, Record<SkuKey, Value>>,
  productId: string,
  keys: Iterable<SkuKey>,
): Record<string, Record<SkuKey, Value>> {
  const held = map[productId];
  return held ? withEntry(map, productId, withoutKeys(held, keys)) : map;
}

function productOfLine(state: CartState, line: OrderItem): CartProduct | undefined {
  const byId = line.productId ? state.selectedProductById[line.productId] : undefined;
  if (byId || !line.productNo) return byId;
  return Object.values(state.selectedProductById).find(({ productNo }) => productNo === line.productNo);
}

/** The row that is bound to the line, else the one that became the line when the cart was last written. */
function skuKeysOfLine(state: CartState, product: CartProduct, line: OrderItem): SkuKey[] {
  const { multiWarehouseEnabled, productConfig } = state.settings;
  const rows = getProductSkuRows(state, product.id);
  const identity = orderItemCartRowIdentity(line);
  const bound = rows.filter(row => row.orderItemKey && row.orderItemKey === identity);
  if (bound.length > 0) return bound.map(({ key }) => key);
  // Of a split carton the first is the line's own half; the other one has a line of its own.
  const [own] = fallbackSkuRowsForOrderItem(product, line, skuRowWarehouse(state, state.selectedWarehouseId));
  const alike = rows.filter(
    row => own && skuRowsHaveSameSpecification(row, own, multiWarehouseEnabled, productConfig),
  );
  const unbound = alike.filter(row => !row.orderItemKey);
  return (unbound.length > 0 ? unbound : alike).map(({ key }) => key);
}
