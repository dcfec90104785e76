import { useRef, useState } from 'react';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { executeSqlWithProcessor } from './executeSqlWithProcessor';

interface SqlListSettings<Item> {
  /** The whole SELECT for the current filters, without LIMIT and OFFSET. */
  buildSql: () => string;
  rowProcessor: (answer: { success: unknown; rows: Record<string, unknown>[] }) => Item[];
  pageSize?: number;
}

interface Page<Item> {
  items: Item[];
  /** As many as the host sent, before anything was dropped. */
  rowCount: number;
}

/** A list that is read page by page from the local database; a newer search overtakes an older one. */
export function useSqlApi<Item extends { id?: unknown }>({
  buildSql,
  rowProcessor,
  pageSize = 50,
}: SqlListSettings<Item>) {
  const [tableList, setShownList] = useState<Item[]>([]);
  const [isLoading, setIsLoading] = useState(false);
  const [netError, setNetError] = useState(false);
  const [getIsBottom, setIsBottom] = useState(false);
  const [latest] = useState(latestOnly);
  /** Ahead of the drawn state: several changes may come between two drawings. */
  const current = useRef({ list: [] as Item[], isLoading: false, isBottom: false });

  function setTableList(update: Item[] | ((list: Item[]) => Item[])) {
    const list = typeof update === 'function' ? update(current.current.list) : update;
    current.current.list = list;
    setShownList(list);
  }

  function setLoading(loading: boolean) {
    current.current.isLoading = loading;
    setIsLoading(loading);
  }

  function setBottom(bottom: boolean) {
    current.current.isBottom = bottom;
    setIsBottom(bottom);
  }

  function readPage(offset: number): Promise<Page<Item>> {
    return executeSqlWithProcessor(`${buildSql()} LIMIT ${pageSize} OFFSET ${offset}`, answer => {
      if (!isRecord(answer) || !answer.success || !Array.isArray(answer.rows))
        return { items: [], rowCount: 0 };
      const { success, rows } = answer;
      return { items: rowProcessor({ success, rows }), rowCount: rows.length };
    });
  }

  /** The rows that follow and are not listed yet; nothing when a newer search has begun. */
  async function readNewRows(isCurrent: () => boolean): Promise<Page<Item> | undefined> {
    // Rows may have left the list since the last page, and the database with them: counting pages would skip some.
    let offset = current.current.list.length;
    let page: Page<Item>;
    let items: Item[];
    let hasShrunk: boolean;
    do {
      const held = current.current.list.length;
      page = await readPage(offset);
      if (!isCurrent()) return undefined;
      const { list } = current.current;
      // With a row gone while the page was read, the page may begin one row too late.
      hasShrunk = list.length < held;
      items = notListed(page.items, list);
      offset += hasShrunk ? list.length - held : pageSize;
      // So many rows may have come in above that a whole page is listed already.
    } while (hasShrunk || (items.length === 0 && page.rowCount >= pageSize));
    return { items, rowCount: page.rowCount };
  }

  async function search(): Promise<void> {
    const isCurrent = latest.next();
    setBottom(false);
    setTableList([]);
    setLoading(true);
    setNetError(false);
    try {
      const { items, rowCount } = await readPage(0);
      if (!isCurrent()) return;
      setBottom(rowCount < pageSize);
      setTableList(items);
    } catch (error) {
      if (!isCurrent()) return;
      console.error('[useSqlApi] search error:', error);
      setNetError(true);
      setTableList([]);
    }
    setLoading(false);
  }

  async function currentChangehandle(): Promise<void> {
    if (current.current.isLoading || current.current.isBottom) return;
    const isCurrent = latest.next();
    setLoading(true);
    try {
      const page = await readNewRows(isCurrent);
      if (!page) return;
      setBottom(page.rowCount < pageSize);
      setTableList(list => [...list, ...page.items]);
    } catch (error) {
      if (!isCurrent()) return;
      console.error('[useSqlApi] loadMore error:', error);
      setNetError(true);
    }
    setLoading(false);
  }

  return { tableList, isLoading, netError, getIsBottom, setTableList, search, currentChangehandle };
}

function notListed<Item extends { id?: unknown }>(items: readonly Item[], list: readonly Item[]): Item[] {
  const listed = new Set(list.map(item => item.id));
  return items.filter(item => item.id === undefined || !listed.has(item.id));
}
