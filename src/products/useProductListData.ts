/*
 * Holds a product list for a screen: typed text, sort order, loaded products, loading flags and
 * errors. Options, searched text, sort preference and configuration make up one query, and
 * whenever its text form changes, a layout effect loads the first page; `loadMore` appends the
 * following ones. Loads and sort changes share `requests`, so that only the latest of them may
 * write its result. State is written through `change`, which updates a ref ahead of React's state,
 * so that calls in quick succession see each other's effect.
 */
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { failureText } from '#/network/answers';
import type { InventoryUserId } from '#/order/lines/productSql';
import type { OrderType } from '#/order/lines/saleInfo';
import { latestOnly } from '#/utils/latestOnly';
import { useDebounce } from '#/utils/useDebounce';
import { productPriceField, reuseItems, rowToProductListItem, stockInCurrencyIds } from './productListItems';
import {
  defaultProductSortDirection,
  type ProductSortDirection,
  type ProductSortKey,
  productListPreferences,
  setProductListSortPreference,
  useProductListPreferences,
} from './productListPreferences';
import { buildProductByIdSql } from './productListSql';
import type { ProductListItem } from './productTypes';
import { type ProductListQuery, readProductListPage } from './readProductListPage';

const SEARCH_PAUSE = 300;

export interface ProductListDataOptions {
  /** Nothing loads while it is off. */
  enabled?: boolean;
  /** With the two that follow: the customer's prices and promotions. */
  clientTypeId?: string;
  countryId?: string;
  orderDate?: string;
  orderType?: OrderType;
  hideOutOfStockProducts?: boolean;
  /** Given, null too: only stock of that user's warehouses. */
  inventoryUserId?: InventoryUserId;
  productBrandId?: string;
  useStorageInventory?: boolean;
  inventorySpecifications?: { colorEnabled?: boolean; sizeEnabled?: boolean };
  clearItemsOnDisable?: boolean;
  /** The list stays on screen while the same query is loaded again. */
  keepItemsOnRefresh?: boolean;
}

export interface ProductSearchHistoryResult {
  keyword: string;
  resultCount: number;
}

export interface ProductListData {
  items: ProductListItem[];
  /** As typed. */
  keyword: string;
  sortKey: ProductSortKey;
  sortDirection: ProductSortDirection;
  loading: boolean;
  loadingMore: boolean;
  hasMore: boolean;
  errorMessage: string;
  /** What the last search found; null while another is typed. */
  searchHistoryResult: ProductSearchHistoryResult | null;
  setKeyword(text: string): void;
  /** Searches at once, for what was typed or another text. */
  submitKeyword(text?: string): void;
  setSortKey(sortKey: ProductSortKey): Promise<void>;
  setSort(sortKey: ProductSortKey, sortDirection: ProductSortDirection): Promise<void>;
  getProductById(id: string): Promise<ProductListItem | null>;
  reload(): void;
  loadMore(): void;
}

/**
 * Spread over the state to empty the list. The empty `queryKey` matches no real query, so the next
 * load doesn't try to keep old products.
 */
const noItems = { items: [] as ProductListItem[], queryKey: '', page: 0, hasMore: false };

/** The company's products from the phone's database, a page at a time, in the order that the user chose. */
export function useProductListData(options: ProductListDataOptions = {}): ProductListData {
  const { enabled = true, clearItemsOnDisable = false, keepItemsOnRefresh = false } = options;
  const { syncDataWithServer } = useAppBridge();
  const { executeSql } = useAppNativeChannel();
  const config = useAppFixedConfig();
  const preferences = useProductListPreferences();
  const { hydrated, sortKey, sortDirection } = preferences;
  // Before both are there, sort order and price field are not settled, and a page read now might
  // have to be read again at once.
  const isReady = hydrated && config.rawData !== undefined;

  // `keyword` follows every keystroke for the field. `queryKeyword` lags behind by the pause, and
  // it alone enters the query, so typing doesn't search at each letter.
  const [keyword, setTypedKeyword] = useState('');
  const [queryKeyword, setQueryKeyword] = useState('');
  const searchLater = useDebounce(setQueryKeyword, SEARCH_PAUSE);

  const query = productListQuery(options, queryKeyword, preferences, config);
  const { inventoryUserId, productBrandId, specifications } = query;
  // Tells whether a product asked for by its id still belongs to this list. Searched text and sort
  // order are left out, as neither bears on a single product.
  const contextKey = JSON.stringify({
    inventoryUserId,
    productBrandId,
    specifications,
    version: config.version,
  });
  // Compared as text, because `query` is a new object at each drawing and would start the effect
  // below every time.
  const queryKey = JSON.stringify([query, contextKey]);
  const latestContext = useRef(contextKey);

  const [requests] = useState(latestOnly);
  const [list, setList] = useState({
    ...noItems,
    loading: enabled,
    loadingMore: false,
    errorMessage: '',
    searchHistoryResult: null as ProductSearchHistoryResult | null,
  });
  /** Ahead of the drawn state: several changes may come between two drawings. */
  const current = useRef(list);

  function change(changes: Partial<typeof list>): void {
    current.current = { ...current.current, ...changes };
    setList(current.current);
  }

  function load(page: number): void {
    // From here on the answers of earlier loads and sort changes are dropped.
    const isCurrent = requests.next();
    const isFirst = page === 0;
    // Products may stay only when the same query is loaded again; after a change of query those on
    // screen belong to another list.
    const keeps = isFirst && keepItemsOnRefresh && current.current.queryKey === queryKey;
    if (isFirst) change({ loading: true, errorMessage: '', ...(!keeps && noItems) });
    else change({ loadingMore: true, errorMessage: '' });

    // Pages are appended to the products present now. Whatever replaces them in between also
    // outdates this request, so its answer can't bring them back.
    const listed = isFirst ? [] : current.current.items;
    const loaded = readProductListPage(executeSql, query, page, listed, isCurrent);
    const settled = { loading: false, loadingMore: false };
    loaded.then(
      read => {
        if (!read || !isCurrent()) return;
        const items = keeps ? reuseItems(current.current.items, read.items) : [...listed, ...read.items];
        // Counts the first page alone, so it is 40 at most, however many products match.
        const found = { keyword: queryKeyword, resultCount: read.items.length };
        // `read` brings the page number really reached, which can be beyond `page`, and `queryKey`
        // notes which query the products belong to.
        change({ ...read, ...settled, items, queryKey, ...(isFirst && { searchHistoryResult: found }) });
      },
      error => {
        if (!isCurrent()) return;
        const errorMessage = failureText(error, '产品列表加载失败');
        // After a failed further page the products, `page` and `hasMore` stay as they were, so
        // `loadMore` asks for the same page again.
        change({ ...settled, errorMessage, ...(isFirst && noItems) });
      },
    );
  }

  async function setSort(nextKey: ProductSortKey, nextDirection: ProductSortDirection): Promise<void> {
    // Taken before the synchronisation, so that a page still on its way can't fill the emptied
    // list, and a later choice of order overtakes this one while it waits.
    const isCurrent = requests.next();
    change({ ...noItems, errorMessage: '', ...(enabled && isReady && { loading: true }) });
    // What is sold and booked in changes all day; the phone's copy of the products may be older.
    if (nextKey === 'sales' || nextKey === 'lastInstockDate') {
      const failure = await syncDataWithServer(['product']).then(
        () => '',
        error => failureText(error, '产品数据同步失败'),
      );
      if (!isCurrent()) return;
      if (failure !== '') {
        change({ errorMessage: failure, loading: false });
        return;
      }
    }
    // Read afresh, since the preference may have changed during the wait. The same order as before
    // leaves the query key alone and wakes no effect, so the load is started here; another order
    // changes the key, and the effect loads.
    const inForce = productListPreferences();
    if (nextKey === inForce.sortKey && nextDirection === inForce.sortDirection) load(0);
    else setProductListSortPreference(nextKey, nextDirection);
  }

  async function getProductById(id: string): Promise<ProductListItem | null> {
    const productId = id.trim();
    if (productId === '') return null;
    const { priceField, promotionContext, useStorageInventory } = query;
    const { sql, params } = buildProductByIdSql(
      productId,
      priceField,
      promotionContext,
      inventoryUserId,
      useStorageInventory,
      productBrandId,
      specifications,
    );
    const answer = await executeSql(sql, params, { scene: 'sales-order-product-by-id' });
    // `contextKey` is from the drawing that made this function, the ref from the latest one. If
    // they differ, brand, warehouses, specifications or configuration changed during the query,
    // and the product may not belong to the list any more.
    if (latestContext.current !== contextKey) return null;
    const products = normalizeSqlRows(answer).map(row => rowToProductListItem(row));
    return products.find(product => product.id === productId) ?? null;
  }

  // As effect events these use the values of the latest drawing without being dependencies, so the
  // effect runs again only for the values that it lists.
  const loadFirstPage = useEffectEvent(() => load(0));
  const changeList = useEffectEvent(change);

  // Before the screen is drawn: else a list without products shows for a moment.
  useLayoutEffect(() => {
    latestContext.current = contextKey;
  }, [contextKey]);
  useLayoutEffect(() => {
    if (!enabled) {
      changeList({ loading: false, loadingMore: false, ...(clearItemsOnDisable && noItems) });
    } else if (isReady) {
      loadFirstPage();
    } else {
      // Shown as loading although no query runs yet; the effect comes here again once preferences
      // and configuration are there.
      changeList({ ...noItems, loading: true });
    }
    // Runs before the effect's next turn and when the hook goes away, so a load for the old query
    // can't write into the new list.
    return () => requests.cancel();
  }, [enabled, isReady, queryKey, clearItemsOnDisable, requests]);

  const { items, loading, loadingMore, hasMore, errorMessage, searchHistoryResult } = list;
  return {
    items,
    keyword,
    sortKey,
    sortDirection,
    loading: loading || (enabled && !hydrated),
    loadingMore,
    hasMore,
    errorMessage,
    // Whoever takes back what they typed within the pause starts no search: the last one still tells.
    searchHistoryResult: searchHistoryResult?.keyword === keyword ? searchHistoryResult : null,
    setKeyword(text) {
      setTypedKeyword(text);
      searchLater(text);
    },
    submitKeyword(text = keyword) {
      // Submitting the text that was searched last leaves the query as it is and starts no new
      // load.
      setQueryKeyword(text);
      // Takes the place of a search that still waits.
      searchLater(text);
    },
    setSortKey: nextKey => setSort(nextKey, defaultProductSortDirection(nextKey)),
    setSort,
    getProductById,
    reload: () => load(0),
    loadMore() {
      // Taken from the ref: of two calls in a row the second already sees the `loadingMore` that
      // the first has set, while the drawn state would still say false.
      const { loading: isLoading, loadingMore: isLoadingMore, hasMore: isMoreThere, page } = current.current;
      if (enabled && !isLoading && !isLoadingMore && isMoreThere) load(page + 1);
    },
  };
}

function productListQuery(
  options: ProductListDataOptions,
  keyword: string,
  { sortKey, sortDirection }: Pick<ProductListQuery, 'sortKey' | 'sortDirection'>,
  { rawData, objectForNestedKeyPath: read }: ReturnType<typeof useAppFixedConfig>,
): ProductListQuery {
  const {
    clientTypeId = '',
    countryId = '',
    orderDate = '',
    orderType,
    hideOutOfStockProducts = false,
    inventoryUserId,
    useStorageInventory = false,
    productBrandId,
    inventorySpecifications: { colorEnabled, sizeEnabled } = {},
  } = options;
  // Specifications need both flags, whatever their values: colour off and size on counts, colour
  // on without a word about size doesn't. Currencies for purchase prices are there for stock-in
  // orders alone.
  return {
    keyword,
    sortKey,
    sortDirection,
    priceField: productPriceField(read, rawData !== undefined),
    promotionContext: { clientTypeId, countryId, orderDate },
    hideOutOfStockProducts,
    inventoryUserId,
    useStorageInventory,
    productBrandId,
    ...(colorEnabled !== undefined &&
      sizeEnabled !== undefined && { specifications: { colorEnabled, sizeEnabled } }),
    ...(orderType === 'stock-in-order' && { stockInCurrencyIds: stockInCurrencyIds(read) }),
  };
}
