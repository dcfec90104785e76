/*
 * Keeps a paged list of messages in step with the filters, the screen's focus, the host's notices
 * and the language. What is drawn lives in React state, while a ref holds the same page together
 * with the cursor and flags, because code that resumes after an await must see their present
 * values. Each load remembers the turn it began in, and its answer is dropped if the turn has
 * moved on. Gaining focus or new filters starts over from an empty list, and further pages are
 * appended behind the cursor.
 */
import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppLanguageRevision } from '#/ui/language/useAppLanguageRevision';
import { useTopOfRoot } from '#/ui/useScreenFocused';
import {
  getMessagePage,
  type MessageFilters,
  type MessagePage,
  type MessageRecord,
  openMessage,
} from './messageSource';

const noMessages: MessagePage = { records: [], hasMore: false, unreadCount: 0 };
const idle = { loading: false, loadingMore: false, failed: false };

/** The messages for these filters, page by page. Filters count as others when they are another object. */
export function useMessageList(filters: MessageFilters) {
  const bridge = useAppBridge();
  const [shownPage, setShownPage] = useState(noMessages);
  // Time of the last page that arrived; until then, the time of mounting.
  const [readAt, setReadAt] = useState(() => new Date());
  const [status, setStatus] = useState(idle);
  const state = useRef({
    /** Raised by whatever makes the loads under way worthless. */
    turn: 0,
    isLoading: false,
    isFocused: false,
    isOpening: false,
    page: noMessages,
    cursor: undefined as MessageRecord | undefined,
    filters,
  });
  // Layout effects run before ordinary ones, so the filters are up to date when start asks
  // isWanted.
  useLayoutEffect(() => {
    state.current.filters = filters;
  }, [filters]);

  // A function kept from an earlier render still holds its former filters, and is stopped here.
  const isWanted = () => state.current.isFocused && state.current.filters === filters;

  function setPage(page: MessagePage) {
    state.current.page = page;
    setShownPage(page);
  }

  async function load(cursor: MessageRecord | undefined, take: (page: MessagePage) => void): Promise<void> {
    const { turn } = state.current;
    const counts = () => state.current.turn === turn;
    state.current.isLoading = true;
    setStatus({ loading: !cursor, loadingMore: Boolean(cursor), failed: false });
    const page = await getMessagePage(filters, cursor).catch(() => null);
    // The flags are left alone too: they now belong to whatever raised the turn.
    if (!counts()) return;
    // After a failure the page held so far stays; null marks the failure, an empty page does not.
    if (page) {
      setReadAt(new Date());
      take(page);
    }
    state.current.isLoading = false;
    setStatus({ ...idle, failed: page === null });
  }

  async function refresh(): Promise<void> {
    if (!isWanted()) return;
    // Overtakes a load under way, so of several refreshes only the last one counts.
    state.current.turn += 1;
    await load(undefined, page => {
      state.current.cursor = page.records.at(-1);
      setPage(page);
    });
  }

  async function loadMore(): Promise<void> {
    const { cursor, isLoading, page: held } = state.current;
    if (!isWanted() || isLoading || !held.hasMore || !cursor) return;
    await load(cursor, page => {
      // Records may have moved between requests: a, b followed by b, c gives a, b, c.
      const known = new Set(held.records.map(({ id }) => id));
      const records = [...held.records, ...page.records.filter(({ id }) => !known.has(id))];
      // Taken from the answer and not from the filtered records, so the cursor advances even if
      // all of them were known.
      state.current.cursor = page.records.at(-1) ?? cursor;
      setPage({ ...page, records });
    });
  }

  /** Fails when the host does. */
  async function openRecord(id: MessageRecord['id']): Promise<void> {
    state.current.isOpening = true;
    const isOpened = await openMessage(id).finally(() => {
      state.current.isOpening = false;
    });
    // Read after the wait, since the page may have been replaced meanwhile.
    const { page } = state.current;
    const record = page.records.find(candidate => candidate.id === id);
    // Stopping at a read record keeps the count from falling twice for one message.
    if (!isOpened || !isWanted() || !record || record.read) return;
    // An answer that is still under way would bring the message back unread.
    state.current.turn += 1;
    // The dropped load will not reset this itself, and loadMore would stay blocked.
    state.current.isLoading = false;
    setStatus(({ failed }) => ({ ...idle, failed }));
    const records =
      filters.status === 'unread'
        ? page.records.filter(candidate => candidate !== record)
        : page.records.map(candidate => (candidate === record ? { ...record, read: true } : candidate));
    setPage({ ...page, records, unreadCount: page.unreadCount - 1 });
  }

  const start = useEffectEvent(() => {
    state.current.isFocused = true;
    state.current.cursor = undefined;
    // The unread count is kept, so it does not drop to 0 while loading.
    setPage({ ...noMessages, unreadCount: state.current.page.unreadCount });
    void refresh();
  });
  // The host may open a message's order in a root of its own: whoever comes back finds the list as it was.
  const isFocused = useTopOfRoot(useContext(NavigationContext));
  // Runs again for each new filters object; a caller that builds one on every render would reload
  // without end.
  useEffect(() => {
    if (!isFocused) return;
    start();
    return () => {
      state.current.isFocused = false;
      state.current.turn += 1;
    };
  }, [isFocused, filters]);

  const refreshNow = useEffectEvent(() => void refresh());
  const languageRevision = useAppLanguageRevision();
  // Held so that mounting does not load a second time.
  const [firstRevision] = useState(languageRevision);
  useEffect(() => {
    if (languageRevision !== firstRevision) refreshNow();
  }, [languageRevision, firstRevision]);

  useEffect(() => {
    const endNotice = bridge.subscribeNativeEvent('MessageCenterChanged', () => {
      // While a message is being opened the notice is passed over, as openRecord updates the list
      // itself.
      if (!state.current.isOpening) refreshNow();
    });
    const activity = AppState.addEventListener('change', next => {
      if (next === 'active') refreshNow();
    });
    return () => {
      endNotice();
      activity.remove();
    };
  }, [bridge]);

  return { ...shownPage, ...status, readAt, refresh, loadMore, openRecord };
}
