import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { isSwitchedOn, valueAtPath } from '#/config/configPaths';
import { type CartSettings, cartSettings, type OrderProductCartContext } from '#/order/cart/cartSettings';
import { type CartChange, type CartStore, createCartStore } from '#/order/cart/cartState';
import type { CartProduct } from '#/order/lines/cartProduct';
import { buildSkuKey } from '#/order/lines/skuKeys';
import type { SkuRow } from '#/order/lines/skuRow';

/** For tests of the product cart: what it works on, without a screen. */

export const sampleProduct: CartProduct = {
  id: '5',
  productNo: 'A-5',
  productName: 'Shirt',
  inventory: 40,
  sales: 0,
  lastInstockDate: '',
  createTime: '',
  price: 10,
  isPromotion: false,
};

/** Colours and sizes count, quantities are whole, and stock is a limit, unless `configuration` says otherwise. */
export function testCartSettings(
  context: OrderProductCartContext = {},
  configuration: Record<string, unknown> = {},
): CartSettings {
  const rawData = {
    config: {
      sale: { color: '1', size: '1', storage_format: '1' },
      instock: { color: '1', size: '1', storage_format: '1' },
      quantity_format: '1',
      ...configuration,
    },
    login_user: { user_id: '9' },
  };
  const snapshot: Partial<AppFixedConfigSnapshot> = {
    rawData,
    version: 1,
    objectForNestedKeyPath: path => valueAtPath(rawData, path),
    boolValueForNestedKeyPath: (path, expected) => isSwitchedOn(valueAtPath(rawData, path), expected),
  };
  return cartSettings(context, snapshot as AppFixedConfigSnapshot);
}

/** A cart with the sample product on screen. */
export function testCartStore(
  context?: OrderProductCartContext,
  contents: CartChange = {},
  configuration?: Record<string, unknown>,
): CartStore {
  const store = createCartStore(testCartSettings(context, configuration));
  store.change({
    activeProductId: sampleProduct.id,
    selectedProductById: { [sampleProduct.id]: sampleProduct },
    ...contents,
  });
  return store;
}

/** A row of the sample product, under the key that it has in the cart. */
export function testSkuRow(change: Partial<SkuRow> = {}): SkuRow {
  const row = {
    warehouseId: '',
    warehouseNo: '',
    warehouseName: '',
    colorId: '1',
    colorName: 'Red',
    sizeId: '1',
    sizeName: 'S',
    stock: 10,
    capability: 1,
    dozen: 1,
    mantissa: '1',
    ...change,
  };
  const { warehouseId, colorId, sizeId, capability, dozen, mantissa } = row;
  return {
    key: buildSkuKey(sampleProduct.id, warehouseId, colorId, sizeId, capability, dozen, mantissa),
    ...row,
  };
}
