import type { CartProduct } from '#/order/lines/cartProduct';
import { frequentValue } from '#/order/lines/frequentValue';
import { defaultSaleInfo, type SaleInfo, saleInfoChoosers } from '#/order/lines/saleInfo';
import type { SkuKey } from '#/order/lines/skuKeys';
import { oncePerObject } from '#/utils/oncePerObject';
import { saleInfoForActiveSkuRows } from './activeSaleInfo';
import type { OrderProductCartContext } from './cartSettings';
import {
  type CartState,
  getProductSkuQuantities,
  getProductSkuRows,
  getWarehouseSkuRows,
  productPriceScopeKey,
  skuRowsByKey,
} from './cartState';

/** What a product costs that gets a quantity, and how the cart came to it. */
export interface ProductEntryPrice {
  price: number;
  source: 'carton-split' | 'cart-lines' | 'confirmed-cart-price' | 'confirmed-input' | 'product-list' | 'api';
}

/** The price that the cart has settled; undefined while it has none. */
export function resolveProductEntryPrice(
  state: CartState,
  productId: string,
  warehouseId: string,
  skuKey?: SkuKey,
): ProductEntryPrice | undefined {
  const saleInfo = productSaleInfo(state, productId);
  if (!saleInfo) return undefined;
  const rows = getProductSkuRows(state, productId);
  const prices = state.selectedSkuPricesByProductId[productId] ?? {};
  const ownPrice = skuKey === undefined ? undefined : prices[skuKey];
  if (skuKey !== undefined && ownPrice !== undefined && skuRowsByKey(rows).get(skuKey)?.cartonSplit) {
    return { price: ownPrice, source: 'carton-split' };
  }

  const quantities = getProductSkuQuantities(state, productId);
  const priced = getWarehouseSkuRows(state, productId, warehouseId).filter(
    ({ key }) => (quantities[key] ?? 0) !== 0 && prices[key] !== undefined,
  );
  const scope = productPriceScopeKey(state, productId, warehouseId);
  const ofScope = state.saleInfoByScope[scope];
  const isConfirmed =
    ofScope !== undefined &&
    (state.manuallyEditedPriceProductIds[scope] || state.priceRequestCompletedByScope[scope]);
  if (priced.length === 0 && !isConfirmed) return undefined;
  const { price } = saleInfoForActiveSkuRows(
    ofScope ?? saleInfo,
    priced,
    quantities,
    prices,
    {},
    ...saleInfoChoosers(state.settings.orderType),
  );
  return { price, source: priced.length > 0 ? 'cart-lines' : 'confirmed-cart-price' };
}

export function getProductEntryPrice(
  state: CartState,
  productId: string,
  warehouseId: string,
  skuKey?: SkuKey,
): number | undefined {
  return resolveProductEntryPrice(state, productId, warehouseId, skuKey)?.price;
}

/**
 * The discount of the lines that the order has of a product in a warehouse; undefined where it has none.
 * `includeManual` counts rows whose discount was changed by hand, too.
 */
export function getExistingWarehouseDiscount(
  state: CartState,
  productId: string,
  warehouseId: string,
  includeManual = false,
): number | undefined {
  const saleInfo = productSaleInfo(state, productId);
  if (!saleInfo) return undefined;
  const rows = getWarehouseSkuRows(state, productId, warehouseId).filter(
    row => row.orderItemKey || (includeManual && row.discountManuallyChanged),
  );
  if (rows.length === 0) return undefined;

  const quantities = getProductSkuQuantities(state, productId);
  const discounts = state.selectedSkuDiscountsByProductId[productId] ?? {};
  const filled = rows.filter(({ key }) => (quantities[key] ?? 0) !== 0);
  if (filled.length === 0 && !includeManual) return saleInfo.discountPercent;
  const [, chooseDiscount] = saleInfoChoosers(state.settings.orderType);
  return frequentValue(
    (filled.length > 0 ? filled : rows).map(({ key }) => discounts[key] ?? saleInfo.discountPercent),
    chooseDiscount,
  );
}

/** In the selected warehouse; undefined for a product that isn't in the cart. */
export function productSaleInfo(state: CartState, productId: string): SaleInfo | undefined {
  const product = state.selectedProductById[productId];
  if (!product) return undefined;
  return (
    state.saleInfoByScope[productPriceScopeKey(state, productId)] ??
    defaultInfos(state.settings.context)(product)
  );
}

/** The same object each time: whoever writes the cart into the order whenever its products change would never end. */
const defaultInfos = oncePerObject((context: OrderProductCartContext) =>
  oncePerObject((product: CartProduct) => defaultSaleInfo(product, context)),
);
