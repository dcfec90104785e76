import { failureText, isAccepted } from '#/network/answers';
import { isNetworkRequestError } from '#/network/HttpClient';
import { readFixedConfig } from '#/order/lines/configReading';
import { deductReturnOrderListItemSummary } from './deductReturnOrderListItemSummary';
import { replaceReturnOrderListItem } from './replaceReturnOrderListItem';
import { deleteReturnOrder } from './returnOrderApi';
import { getReturnOrderList, mapReturnOrderListPage, type ReturnOrderListPage } from './returnOrderListData';
import {
  buildReturnOrderListParams,
  createReturnOrderListFilters,
  type ReturnOrderListFilters,
} from './returnOrderListFilters';
import type { ReturnOrderListItem } from './returnOrderListItem';
import { returnOrderListRights } from './returnOrderListRights';
import { orderRowKey } from './returnOrderListRows';
import type { ReturnOrderListDateTotals, ReturnOrderListTotals } from './returnOrderListTotals';

const PAGE_SIZE = 20;

/** A row, and where the user saw it. */
export interface ReadingAnchor {
  key: string;
  /** The list's offset at that time. */
  offset: number;
  /** Of the row within the list; missing until it was measured. */
  top?: number;
}

export interface ReturnOrderListState {
  filters: ReturnOrderListFilters;
  items: readonly ReturnOrderListItem[];
  dateTotals: ReturnOrderListDateTotals;
  totals?: ReturnOrderListTotals;
  /** The sign that a load shows: over an empty list, by pulling, below the rows, or over the whole screen. */
  loading?: 'first' | 'refresh' | 'more' | 'reload';
  errorText: string;
  /** Where the list has to stand once these rows are drawn. */
  restore?: { anchor?: ReadingAnchor; offset: number };
}

interface Load {
  request: AbortController;
  isReset: boolean;
  keepsPosition: boolean;
}

interface LoadOptions {
  /** From the first page on; else the next page. */
  reset?: boolean;
  filters?: ReturnOrderListFilters;
  /** With a reset: all loaded pages anew, while the user goes on reading at the same place. */
  keepPosition?: boolean;
}

/**
 * Keeps the list and its totals in step with the server. A saved or deleted order costs one page; all loaded pages are
 * read again only where that can't tell.
 */
export function createReturnOrderListController() {
  const listeners = new Set<() => void>();
  let state: ReturnOrderListState = {
    filters: createReturnOrderListFilters(),
    items: [],
    dateTotals: new Map(),
    loading: 'first',
    errorText: '',
  };
  /** Those of the listed orders: after a failed load the chosen ones are others. */
  let listedFilters = state.filters;
  let nextPage = 1;
  let hasMore = true;
  /** Of each order: the page that it last came with. */
  const pageOf = new Map<string, number>();

  /** Only the latest of each counts. */
  let load: Load | undefined;
  let refresh: AbortController | undefined;

  /** As many orders have moved up into the loaded pages, where the next load-more finds them. */
  let deletedSinceLoad = 0;
  let isRefillPending = false;
  /** Until the next drag: a shortened list shows its end without anybody having asked for more. */
  let isLoadMoreBlocked = false;
  let pendingDeleteReload: string | undefined;
  const deletionsUnderWay = new Set<string>();

  let offset = 0;
  let anchor: ReadingAnchor | undefined;

  function change(changes: Partial<ReturnOrderListState>): void {
    state = { ...state, ...changes };
    for (const listener of [...listeners]) listener();
  }

  function requestPage(page: number, { signal }: AbortController): Promise<unknown> {
    return getReturnOrderList(buildReturnOrderListParams(state.filters, page, PAGE_SIZE), signal);
  }

  function mapPages(items: readonly ReturnOrderListItem[], page: number): void {
    for (const { id } of items) if (id !== '') pageOf.set(id, page);
  }

  async function loadReturnOrderList({
    reset = false,
    filters = state.filters,
    keepPosition = false,
  }: LoadOptions = {}): Promise<void> {
    if (!reset && !canLoadMore()) return;
    const isRefill = !reset && isRefillPending;
    const loadedPages = Math.max(1, nextPage - 1);
    const restore = keepPosition ? { anchor, offset } : { offset: 0 };
    if (reset) {
      load?.request.abort();
      refresh?.abort();
      refresh = undefined;
    }
    if (reset && !keepPosition) anchor = undefined;
    const own: Load = { request: new AbortController(), isReset: reset, keepsPosition: keepPosition };
    load = own;
    change({
      filters,
      loading: signOf(own),
      ...(reset && !keepPosition && { restore: undefined }),
    });

    let pages = [nextPage];
    if (reset) pages = keepPosition ? pagesFromTo(1, loadedPages) : [1];
    else if (isRefill) {
      const changed = Math.ceil(deletedSinceLoad / PAGE_SIZE);
      pages = pagesFromTo(Math.max(1, loadedPages - changed + 1), loadedPages);
    }
    const answers = await Promise.all(pages.map(page => requestPage(page, own.request))).catch(
      (error: unknown) => [error],
    );
    if (load !== own) return;
    load = undefined;
    const refused = answers.find(answer => !isAccepted(answer));
    if (refused !== undefined) {
      const isListWrong =
        state.items.length === 0 || pendingDeleteReload !== undefined || listedFilters !== filters;
      change({ loading: undefined, ...(isListWrong && { errorText: loadFailureText(refused) }) });
      return;
    }
    const added = apply(answers.map(mapReturnOrderListPage), { pages, isRefill, restore });
    if (isRefill && added === 0 && hasMore) await loadReturnOrderList();
  }

  function canLoadMore(): boolean {
    if (pendingDeleteReload !== undefined || isLoadMoreBlocked || load) return false;
    // Further pages would be those of another list.
    if (listedFilters !== state.filters) return false;
    return isRefillPending || hasMore;
  }

  function signOf({ isReset, keepsPosition }: Load): ReturnOrderListState['loading'] {
    if (!isReset) return 'more';
    if (pendingDeleteReload !== undefined) return 'reload';
    if (keepsPosition) return undefined;
    return state.items.length === 0 || state.errorText !== '' ? 'first' : 'refresh';
  }

  interface Loaded {
    pages: readonly number[];
    isRefill: boolean;
    restore: ReturnOrderListState['restore'];
  }

  /** Takes over what a load has brought; the answer tells how many orders are new. */
  function apply(answers: readonly ReturnOrderListPage[], { pages, isRefill, restore }: Loaded): number {
    const lastPage = pages.at(-1) ?? 1;
    const last = answers.at(-1);
    const replaces = pages[0] === 1 && !isRefill;
    if (replaces) pageOf.clear();

    // While pages are read one after the other, new orders push listed ones onto the next page.
    const listed = replaces ? [] : state.items;
    const known = new Set(listed.map(keyOf));
    const added: ReturnOrderListItem[] = [];
    for (const [at, { items }] of answers.entries()) {
      const fresh = items.filter(item => !known.has(keyOf(item)));
      for (const item of fresh) known.add(keyOf(item));
      added.push(...fresh);
      mapPages(isRefill ? fresh : items, pages[at] ?? lastPage);
    }
    const dateTotals = [...(replaces ? [] : [state.dateTotals]), ...answers.map(page => page.dateTotals)];
    if (!isRefill) nextPage = lastPage + 1;
    if (last) hasMore = hasPagesAfter(lastPage, last);
    if (replaces || isRefill) {
      deletedSinceLoad = 0;
      isRefillPending = false;
    }
    if (replaces) {
      isLoadMoreBlocked = false;
      listedFilters = state.filters;
      offset = restore?.offset ?? 0;
    }
    pendingDeleteReload = undefined;
    change({
      items: [...listed, ...added],
      dateTotals: new Map(dateTotals.flatMap(totals => [...totals])),
      loading: undefined,
      errorText: '',
      // A page behind the last one may come without them.
      ...(replaces && { restore, totals: answers.findLast(page => page.totals)?.totals }),
    });
    return added.length;
  }

  /** Of what a save or a deletion elsewhere has changed; a load under way may have been answered before it. */
  async function reload(): Promise<void> {
    const keepPosition = !load?.isReset || load.keepsPosition;
    await loadReturnOrderList({ reset: true, keepPosition });
  }

  /** It comes first: whoever reads the top of the list sees it there. */
  async function showNewOrder(): Promise<void> {
    if (offset <= 0) anchor = undefined;
    await reload();
  }

  async function refreshReturnOrderListItem(id: string): Promise<void> {
    const page = pageOf.get(id);
    if (load?.isReset || page === undefined) return reload();
    const answer = await readAgain(page);
    if (!answer) return;
    const item = answer.items.find(fresh => fresh.id === id);
    const items = item && replaceReturnOrderListItem(state.items, id, item, answer.items);
    if (!items) return reload();
    mapPages(answer.items, page);
    change({
      items,
      dateTotals: new Map([...state.dateTotals, ...answer.dateTotals]),
      totals: answer.totals,
      ...(anchor?.key === orderRowKey(id) && { restore: { anchor, offset } }),
    });
  }

  async function removeReturnOrderListItem(id: string): Promise<void> {
    const page = pageOf.get(id);
    const item = state.items.find(listed => listed.id === id);
    const { showsMoney } = returnOrderListRights(readFixedConfig);
    const dateTotal = item && state.dateTotals.get(item.returnDate);
    const rest = item && deductReturnOrderListItemSummary(item, dateTotal, state.totals, showsMoney);
    if (page === undefined || !rest || load?.isReset) {
      pendingDeleteReload = id;
      return reload();
    }
    load?.request.abort();
    load = undefined;
    pageOf.delete(id);
    deletedSinceLoad += 1;
    isRefillPending ||= hasMore;
    isLoadMoreBlocked = true;
    const dateTotals = new Map(state.dateTotals);
    if (rest.dateTotal) dateTotals.set(item.returnDate, rest.dateTotal);
    else dateTotals.delete(item.returnDate);
    change({
      items: state.items.filter(listed => listed.id !== id),
      dateTotals,
      totals: rest.totals,
      loading: undefined,
    });

    // An empty list can't be dragged for more, and would say that there are no orders.
    if (state.items.length === 0 && isRefillPending) return loadReturnOrderList({ reset: true });
    const answer = await readAgain(page);
    if (!answer) return;
    mapPages(answer.items, page);
    hasMore = hasPagesAfter(Math.max(1, nextPage - 1), answer);
    change({
      dateTotals: new Map([...state.dateTotals, ...answer.dateTotals]),
      totals: answer.totals,
    });
  }

  /** One page alone; nothing when it fails or is no longer wanted. */
  async function readAgain(page: number): Promise<ReturnOrderListPage | undefined> {
    refresh?.abort();
    const own = new AbortController();
    refresh = own;
    const answer = await requestPage(page, own).catch(() => undefined);
    if (refresh !== own) return undefined;
    refresh = undefined;
    return isAccepted(answer) ? mapReturnOrderListPage(answer) : undefined;
  }

  async function deleteReturnOrderListItem({ id }: ReturnOrderListItem): Promise<void> {
    if (id === '' || deletionsUnderWay.has(id) || pendingDeleteReload !== undefined) return;
    deletionsUnderWay.add(id);
    // It has told its failure.
    const answer = await deleteReturnOrder({ id }).catch(() => undefined);
    deletionsUnderWay.delete(id);
    if (isAccepted(answer)) await removeReturnOrderListItem(id);
  }

  return {
    current: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    loadReturnOrderList,
    showNewOrder,
    /** After a failure that is shown. */
    retry: () =>
      loadReturnOrderList({
        reset: true,
        keepPosition: pendingDeleteReload !== undefined && listedFilters === state.filters,
      }),
    refreshReturnOrderListItem,
    removeReturnOrderListItem,
    deleteReturnOrderListItem,
    /** What the list tells of itself. */
    scrolled(to: number) {
      offset = to;
    },
    dragged() {
      isLoadMoreBlocked = false;
    },
    /** The reading position is now at this row. */
    anchorAt(key: string, top: number | undefined) {
      anchor = { key, offset, top };
    },
    stop() {
      load?.request.abort();
      refresh?.abort();
      load = undefined;
      refresh = undefined;
    },
  };
}

export type ReturnOrderListController = ReturnType<typeof createReturnOrderListController>;

function keyOf({ id, orderNo }: ReturnOrderListItem): string {
  return id || orderNo;
}

function pagesFromTo(first: number, last: number): number[] {
  return Array.from({ length: last - first + 1 }, (_, at) => first + at);
}

function hasPagesAfter(page: number, { totalPages, items }: ReturnOrderListPage): boolean {
  return totalPages > 0 ? page < totalPages : items.length === PAGE_SIZE;
}

function loadFailureText(failure: unknown): string {
  if (isNetworkRequestError(failure)) return t('network_error_click_retry');
  return failureText(failure, t('request_failed'));
}
