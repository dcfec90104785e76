export interface PageRequest<Query> {
  query: Query;
  /** From 1. */
  page: number;
  /** Of one page; a reload asks for all loaded pages as one. */
  listRows: number;
  /** Aborted when a newer load takes its place. */
  signal: AbortSignal;
}

export interface Page<Row, Summary = unknown> {
  rows: readonly Row[];
  /** Whether a page follows this one. */
  hasMore: boolean;
  /** What the answer tells beside its rows. */
  summary?: Summary;
}

export interface PagesSettings<Query, Row, Summary> {
  /** Throws when the page can't be had, also when the server refuses it. */
  read: (request: PageRequest<Query>) => Promise<Page<Row, Summary>>;
  /** A row that comes again has the key that it had. */
  keyOf: (row: Row) => string;
  /** Of rows that stand above others. A heading goes with the last row below it. */
  isHeading?: (row: Row) => boolean;
  pageSize?: number;
}

export interface PagesState<Row, Summary> {
  rows: readonly Row[];
  /** Also before the first page has come. */
  hasMore: boolean;
  /** Rows are on their way, the first or further ones, or have yet to be asked for. */
  isLoading: boolean;
  /** The rows shown are being read anew. */
  isRefreshing: boolean;
  /** Why the last load brought nothing; what was here stays. */
  failure?: unknown;
  /** Of the newest page. */
  summary?: Summary | undefined;
}

interface Load {
  request: AbortController;
  /** So many will be here. */
  pages: number;
  /** Rows were changed or deleted since it was asked for: the answer may not know of it. */
  isOutdated: boolean;
}

/** A list that comes page by page and changes meanwhile, here and elsewhere. The newest load wins. */
export function createPages<Query, Row, Summary>(
  firstQuery: Query,
  { read, keyOf, isHeading = () => false, pageSize = 20 }: PagesSettings<Query, Row, Summary>,
) {
  const listeners = new Set<() => void>();
  let state: PagesState<Row, Summary> = { rows: [], hasMore: true, isLoading: true, isRefreshing: false };
  let query = firstQuery;
  let load: Load | undefined;
  let loadedPages = 0;
  /** So many of the server's first rows are surely here. Deletions move others up over the end of the loaded pages. */
  let surelyHere = 0;

  function setState(changes: Partial<PagesState<Row, Summary>>): void {
    state = { ...state, ...changes };
    for (const listener of [...listeners]) listener();
  }

  /** So many pages: all of them as one in place of the rows, or those that are missing. */
  async function loadPages(pages: number, isAnew: boolean): Promise<void> {
    load?.request.abort();
    const own: Load = { request: new AbortController(), pages, isOutdated: false };
    load = own;
    const isRefreshing = isAnew && state.rows.length > 0;
    setState({ isRefreshing, isLoading: !isRefreshing, failure: undefined });

    const settled = { isRefreshing: false, isLoading: false };
    try {
      let answers: Page<Row, Summary>[];
      do {
        own.isOutdated = false;
        answers = isAnew ? [await readPage(own, 1, pages * pageSize)] : await readMissing(own);
        if (load !== own) return;
      } while (own.isOutdated);
      load = undefined;
      loadedPages = pages;
      surelyHere = pages * pageSize;
      const came = answers.flatMap(({ rows }) => rows);
      const rows = merged(isAnew ? [] : state.rows, came);
      const { hasMore = false, summary } = answers.at(-1) ?? {};
      setState({ ...settled, rows, hasMore, summary });
    } catch (failure) {
      if (load !== own) return;
      load = undefined;
      setState({ ...settled, failure: failure ?? new Error('load failed') });
    }
  }

  function readPage({ request }: Load, page: number, listRows: number): Promise<Page<Row, Summary>> {
    return read({ query, page, listRows, signal: request.signal });
  }

  function readMissing(own: Load): Promise<Page<Row, Summary>[]> {
    const complete = Math.max(0, Math.floor(surelyHere / pageSize));
    const missing = Array.from({ length: own.pages - complete }, (_, at) => complete + 1 + at);
    return Promise.all(missing.map(page => readPage(own, page, pageSize)));
  }

  async function loadMore(): Promise<void> {
    if (!load && state.hasMore) await loadPages(loadedPages + 1, false);
  }

  /** Listed rows keep their place and take their newest content. New ones end the list, or their heading's block. */
  function merged(listed: readonly Row[], came: readonly Row[]): Row[] {
    const newest = new Map(came.map(row => [keyOf(row), row]));
    const rows = listed.map(row => newest.get(keyOf(row)) ?? row);
    const known = new Set(listed.map(keyOf));
    let end = rows.length;
    for (const row of came) {
      const key = keyOf(row);
      if (isHeading(row)) end = endOfBlock(rows, key);
      if (known.has(key)) continue;
      known.add(key);
      rows.splice(end, 0, newest.get(key) ?? row);
      end += 1;
    }
    return rows;
  }

  function endOfBlock(rows: readonly Row[], heading: string): number {
    const place = rows.findIndex(row => keyOf(row) === heading);
    const next = rows.findIndex((row, at) => at > place && isHeading(row));
    return place < 0 || next < 0 ? rows.length : next;
  }

  function withoutEmptyHeadings(rows: readonly Row[]): Row[] {
    return rows.filter((row, at) => {
      const below = rows[at + 1];
      return !isHeading(row) || (below !== undefined && !isHeading(below));
    });
  }

  /** The server has changed so many of the listed rows, or has them no longer. */
  function takeOver(rows: readonly Row[], count: number, summary = state.summary): void {
    if (load) load.isOutdated = true;
    if (count === 0) return;
    // The last page may have come after the deletion and before the word of it: then rows moved up past its beginning.
    const lastPageBegins = Math.max(0, loadedPages - 1) * pageSize;
    surelyHere = Math.min(surelyHere, lastPageBegins) - count;
    setState({ rows, summary, hasMore: state.hasMore || lastPageBegins > 0 });
    // An empty list can't be pulled at its end, and would say that there is nothing.
    if (rows.length === 0) void loadMore();
  }

  return {
    current: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    /** Empties the list and loads its first page, for another query or the same. */
    search(nextQuery: Query = query): Promise<void> {
      query = nextQuery;
      state = { ...state, rows: [], hasMore: true };
      loadedPages = 0;
      surelyHere = 0;
      return loadPages(1, true);
    },
    /** The first page anew; all rows stay until it is here. */
    refresh: () => loadPages(1, true),
    /** All loaded pages anew, in one request; the rows stay until they are here. */
    reload: () => loadPages(Math.max(1, loadedPages, load?.pages ?? 0), true),
    /** The next page, or again the one that failed. Does nothing during a load. */
    loadMore,
    /** For rows that the server has deleted, and what the summary is without them. */
    remove(isGone: (row: Row) => boolean, summaryAfter?: (summary?: Summary) => Summary): void {
      const rows = state.rows.filter(row => !isGone(row));
      takeOver(withoutEmptyHeadings(rows), state.rows.length - rows.length, summaryAfter?.(state.summary));
    },
    /** For rows that the server has changed. The others are to be handed back as they are. */
    change(update: (row: Row) => Row): void {
      const rows = state.rows.map(update);
      // The list may no longer hold them, such as a finished order among the unfinished ones.
      takeOver(rows, rows.filter((row, at) => row !== state.rows[at]).length);
    },
    /** Whatever is on its way no longer counts. */
    stop() {
      load?.request.abort();
      load = undefined;
    },
  };
}
