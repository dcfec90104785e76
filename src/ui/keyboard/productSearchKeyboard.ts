import { appKeyValueStorage } from '#/store/keyValueStorage';

/** The keyboard of product numbers and codes; the device remembers the user's choice. */
export type ProductSearchKeyboardType = 'number-pad' | 'default';

export const productSearchKeyboardTypeStorageKey = 'productSearch.keyboardType';

/** What a full storage didn't take; it lasts as long as the app. */
let unstored: ProductSearchKeyboardType | undefined;

/** Read anew each time: another field may have changed it. */
export function getAndroidProductSearchKeyboardType(): ProductSearchKeyboardType {
  const type = unstored ?? appKeyValueStorage.getString(productSearchKeyboardTypeStorageKey);
  return type === 'default' ? 'default' : 'number-pad';
}

export function storeProductSearchKeyboardType(type: ProductSearchKeyboardType): void {
  try {
    appKeyValueStorage.set(productSearchKeyboardTypeStorageKey, type);
    unstored = undefined;
  } catch (error) {
    console.warn('[productSearchKeyboard] save failed:', error);
    unstored = type;
  }
}
