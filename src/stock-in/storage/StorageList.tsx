/*
 * Lists the stock-ins page by page under their arrival dates, with a search by words, a filter
 * drawer and a deletion by long press. The query state drives the reading: search replaces it, and
 * usePages then fetches pages through read. The rows are ordered by arrival and mixed with
 * headings before they reach the list. Screens opened from here are given reload, so that they can
 * have the list read again.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import { Alert, StyleSheet, View } from 'react-native';
import { loadingPicture } from '#/assets/appPictures';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { recordOf } from '#/data/serverValues';
import { usePages } from '#/data/usePages';
import { isAccepted, isAcceptedWith, messageText } from '#/network/answers';
import { FilterPopup } from '#/ui/filter/FilterPopup';
import type { FilterValues } from '#/ui/filter/filterValues';
import { HeaderAddButton } from '#/ui/header/HeaderAddButton';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { PagedList } from '#/ui/list/PagedList';
import { type HeadedRow, isHeadingRow, rowsUnderHeadings } from '#/ui/list/rowsUnderHeadings';
import type { ScreenProps } from '#/ui/ScreenProps';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { resolveStockInOrderDetailPolicy } from '../stockInOrderDetailPolicy';
import { deleteStorage, getStorageList } from '../storageApi';
import { StorageListItem } from './StorageListItem';
import { StorageListSearchBar } from './StorageListSearchBar';
import {
  hasStorageFilters,
  noStorageFilters,
  storageFilterConfigs,
  storageListCriteria,
} from './storageListFilters';
import { byArrival, readStorageListPage, type StorageListRow } from './storageListPage';

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    StorageList: undefined;
  }
}

/** What has come in, by day. */
export function StorageList({ navigation }: ScreenProps<'StorageList'>) {
  // Decides whether a long press offers deletion. It is also the list's extraData, so that rows
  // already drawn follow a change of it.
  const { showDelete } = resolveStockInOrderDetailPolicy(useAppFixedConfig());
  // What stands in the search bar. Typing alone reads nothing; search has to copy it into the
  // query.
  const [text, setText] = useState('');
  // Each search counts: the same words may find others by now.
  const [query, setQuery] = useState({ keyword: '', filters: noStorageFilters, searches: 0 });
  const [isDrawerOpen, setDrawerOpen] = useState(false);
  // Serves the product field within the drawer, and is enabled only while the drawer is open.
  const productKeyboard = useInputKeyboard({ enabled: isDrawerOpen });
  // Kept for reload, which scrolls the list back to its top.
  const listView = useRef<FlashListRef<HeadedRow<StorageListRow>>>(null);

  const { rows, isLoading, isRefreshing, failure, loadMore, refresh, remove } = usePages({
    query,
    async read({ query: { keyword, filters }, page, listRows, signal }) {
      const criteria = storageListCriteria(filters);
      const answer = await getStorageList({
        nextPage: page,
        listRows,
        key_value: keyword,
        ...criteria,
        signal,
      });
      // A refusal is thrown as the answer itself, so that its info can be shown as the failure's
      // text below.
      if (!isAcceptedWith('list', answer)) throw answer;
      return readStorageListPage(answer, page);
    },
    keyOf: ({ id }) => id,
  });
  // The ordering covers the rows of all the pages read so far and not just the latest, so a day
  // that runs over the end of a page is put in order before the headings go in.
  const { rows: headedRows } = rowsUnderHeadings(byArrival(rows), {
    idOf: ({ id }) => id,
    headingOf: ({ arrivalDate }) => arrivalDate,
  });

  // Leaving out the filters keeps the former ones. The search button does so, the drawer passes
  // its own filters with an empty keyword, and a reset empties both.
  function search(keyword: string, filters?: FilterValues): void {
    setText(keyword);
    // Built from the former query, so that two searches in quick succession both count: from 3
    // they lead to 5, not 4.
    setQuery(former => ({
      keyword,
      filters: filters ?? former.filters,
      searches: former.searches + 1,
    }));
  }

  // Waits for the refresh, so that the jump to the top comes after the new rows are read. The list
  // may be gone by then, hence the optional call.
  async function reload(): Promise<void> {
    await refresh();
    listView.current?.scrollToOffset({ offset: 0, animated: false });
  }

  // The effect below runs again only when navigation changes. As an effect event, this still uses
  // the latest render's reload when the button is pressed.
  const createOrder = useEffectEvent(() =>
    navigation.navigate('StockInOrder', { mode: 'create', onRefresh: reload }),
  );
  useLayoutEffect(() => {
    navigation.setOptions({
      headerRight: () => <HeaderAddButton label="新入库" onPress={() => createOrder()} />,
    });
  }, [navigation]);

  // Opens the order for viewing, with its id under two names beside its sys_id.
  function openOrder({ id, sysId }: StorageListRow): void {
    const order = { id, instock_id: id, sys_id: sysId };
    navigation.navigate('StockInOrder', { mode: 'view', ...order, onRefresh: reload });
  }

  async function deleteOrder(id: string): Promise<void> {
    // It fails only where the app is too old, which the user has been told.
    const answer = await deleteStorage({ id }).catch(() => undefined);
    // The row stays unless the server has accepted the deletion; a call that failed arrives here
    // as undefined.
    if (!isAccepted(answer)) return;
    // Takes the row away without waiting for the reload. That is still needed, as the orders
    // behind the deleted one have moved up by one place on the server.
    remove(order => order.id === id);
    await reload();
  }

  // The question shows the order's number, but the deletion goes by its id. Nothing is sent until
  // the second button is pressed.
  function askToDelete({ id, instockNo }: StorageListRow): void {
    Alert.alert('删除入库单', `确定删除 ${instockNo}？`, [
      { text: '取消', style: 'cancel' },
      { text: '删除', style: 'destructive', onPress: () => void deleteOrder(id) },
    ]);
  }

  // The drawer starts from the filters in force, so opening and closing it without confirming
  // leaves the query alone. For a failed read the list shows the answer's info; an empty one is
  // passed on as undefined.
  return (
    <View style={styles.screen}>
      <StorageListSearchBar
        text={text}
        onChangeText={setText}
        onSearch={() => search(text)}
        isFiltered={hasStorageFilters(query.filters)}
        onReset={() => search('', noStorageFilters)}
        onFilter={() => setDrawerOpen(true)}
        isDrawerOpen={isDrawerOpen}
      />
      <PagedList
        ref={listView}
        data={headedRows}
        isHeading={isHeadingRow}
        keyExtractor={({ id }) => id}
        renderItem={({ item: row }) =>
          row.type === 'heading' ? (
            <Text style={styles.day}>{row.title}</Text>
          ) : (
            <StorageListItem
              order={row.item}
              onPress={() => openOrder(row.item)}
              onLongPress={showDelete ? () => askToDelete(row.item) : undefined}
            />
          )
        }
        extraData={showDelete}
        showsVerticalScrollIndicator={false}
        isLoading={isLoading}
        hasFailed={failure !== undefined}
        failedText={messageText(recordOf(failure).info) || undefined}
        emptyText="暂无入库单"
        emptyPicture={loadingPicture}
        onRefresh={refresh}
        isRefreshing={isRefreshing}
        onLoadMore={loadMore}
      />
      <FilterPopup
        visible={isDrawerOpen}
        configs={storageFilterConfigs(productKeyboard.field)}
        initialValues={query.filters}
        resetValues={noStorageFilters}
        dateRangeHeaderAutoFit={true}
        onClose={() => setDrawerOpen(false)}
        onConfirm={filters => search('', filters)}
      />
      <InputKeyboardToolbar keyboard={productKeyboard} portal={true} />
    </View>
  );
}

/**
 * The heading's line height equals its height of 30, which centres its one line of text.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  day: {
    height: 30,
    paddingHorizontal: 14,
    fontSize: 13,
    lineHeight: 30,
    color: normalColors.grayText,
    backgroundColor: normalColors.pageBgColor,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
});
