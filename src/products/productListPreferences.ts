/*
 * Keeps the chosen sorting and display mode of product lists in one zustand store and on the
 * device. Components read them with the hook, which also starts the reading of what is stored;
 * plain code takes the store's present state. The device is read once per run of the app, while a
 * choice goes into the store first and is then written out.
 */
import { useEffect } from 'react';
import { create } from 'zustand';
import { keyValueStorageAdapter } from '#/store/keyValueStorage';
import { isRecord } from '#/utils/isRecord';

export { productSearchKeyboardTypeStorageKey } from '#/ui/keyboard/productSearchKeyboard';

const STORAGE_KEY = 'business.product.list.preferences.v1';

/**
 * The types below derive from these lists, and stored text is checked against them at run time, so
 * the two can't drift apart.
 */
const sortKeys = ['productNo', 'sales', 'inventory', 'lastInstockDate', 'createTime'] as const;
const sortDirections = ['asc', 'desc'] as const;
const displayModes = ['large', 'small'] as const;

export type ProductSortKey = (typeof sortKeys)[number];
export type ProductSortDirection = (typeof sortDirections)[number];
export type ProductListDisplayMode = (typeof displayModes)[number];

export interface ProductListPreferences {
  sortKey: ProductSortKey;
  sortDirection: ProductSortDirection;
  displayMode: ProductListDisplayMode;
  /** What is stored has been read. */
  hydrated: boolean;
}

/** How the user wants products listed: one choice for all lists of the app. */
const usePreferences = create<ProductListPreferences>(() => ({
  sortKey: 'productNo',
  sortDirection: 'asc',
  displayMode: 'large',
  hydrated: false,
}));

/** A choice made while the stored one is still being read wins over it. */
let hasChosen = false;
/**
 * The one reading that callers share, however many lists open.
 */
let hydration: Promise<void> | undefined;

export function useProductListPreferences(): ProductListPreferences {
  const preferences = usePreferences();
  useEffect(() => {
    void hydrateProductListPreferences();
  }, []);
  return preferences;
}

/** As they are at the moment, for plain code. */
export function productListPreferences(): ProductListPreferences {
  return usePreferences.getState();
}

export function hydrateProductListPreferences(): Promise<void> {
  hydration ??= hydrate();
  return hydration;
}

export function setProductListSortPreference(
  sortKey: ProductSortKey,
  sortDirection: ProductSortDirection,
): void {
  choose({ sortKey, sortDirection });
}

export function setProductListDisplayMode(displayMode: ProductListDisplayMode): void {
  choose({ displayMode });
}

/**
 * Amounts and dates begin with the largest or newest, product numbers with the lowest.
 */
export function defaultProductSortDirection(sortKey: ProductSortKey): ProductSortDirection {
  return sortKey === 'productNo' ? 'asc' : 'desc';
}

async function hydrate(): Promise<void> {
  const text = await keyValueStorageAdapter.getItem(STORAGE_KEY);
  // hasChosen is looked at after the wait, so a choice made meanwhile counts. hydrated becomes
  // true even when nothing usable was stored.
  usePreferences.setState({ ...(hasChosen ? {} : storedPreferences(text)), hydrated: true });
}

function storedPreferences(text: string | null): Partial<ProductListPreferences> {
  if (!text) return {};
  try {
    const stored: unknown = JSON.parse(text);
    if (!isRecord(stored)) return {};
    const sortKey = sortKeys.find(key => key === stored.sortKey);
    const sortDirection = sortDirections.find(direction => direction === stored.sortDirection);
    const displayMode = displayModes.find(mode => mode === stored.displayMode);
    // Key and direction are taken only as a pair: sales with the direction "up" leaves both at
    // their defaults, while a valid display mode beside them is still used.
    return {
      ...(sortKey && sortDirection && { sortKey, sortDirection }),
      ...(displayMode && { displayMode }),
    };
  } catch (error) {
    console.warn('[productListPreferences] invalid stored preference:', error);
    return {};
  }
}

function choose(choice: Partial<ProductListPreferences>): void {
  hasChosen = true;
  usePreferences.setState(choice);
  // Read back after the change, so that the parts not chosen now are written as well. hydrated is
  // left out, as it tells only of this run.
  const { sortKey, sortDirection, displayMode } = usePreferences.getState();
  // A failed write is only logged; the choice still holds in memory until the app ends.
  keyValueStorageAdapter
    .setItem(STORAGE_KEY, JSON.stringify({ sortKey, sortDirection, displayMode }))
    .catch(error => console.warn('[productListPreferences] save failed:', error));
}
