import { appKeyValueStorage } from '#/store/keyValueStorage';

/** The keyboard of product numbers and codes; the device remembers the user's choice. */
export type ProductSearchKeyboardType = 'number-pad' | 'default';

export const productSearchKeyboardTypeStorageKey = 'productSearch.keyboardType';

/** Read anew each time: another field may have changed it. */
export function getAndroidProductSearchKeyboardType(): ProductSearchKeyboardType {
  return appKeyValueStorage.getString(productSearchKeyboardTypeStorageKey) === 'default'
    ? 'default'
    : 'number-pad';
}

export function storeProductSearchKeyboardType(type: ProductSearchKeyboardType): void {
  appKeyValueStorage.set(productSearchKeyboardTypeStorageKey, type);
}
