/*
 * Draws one paged list with swipeable rows as a layer that can lie under others. A hidden layer
 * stays mounted but takes no touches and is skipped by screen readers. Rows, loading state and
 * paging come from the `RemotePagedList`, while the caller draws each row.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, useRef } from 'react';
import { View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import type { RemotePagedList } from './useRemotePagedList';
import { userPermissionStyles as styles } from './userPermissionStyles';

interface Props<Row extends { id: string | number }> {
  ref?: Ref<FlashListRef<Row>>;
  list: RemotePagedList<Row>;
  /** Of the lists that lie on each other one is on top; the others stay as they are. */
  isShown: boolean;
  renderRow: (row: Row) => ReactElement;
}

export function UserPermissionSwipeList<Row extends { id: string | number }>({
  ref,
  list,
  isShown,
  renderRow,
}: Props<Row>) {
  const t = useTranslate();
  // Lets the list close a row that is swiped open as soon as the user starts to scroll.
  const swipe = useRef<ListSwipeActionHandle>(null);
  const { items, loading, loadingMore, error, refresh, loadMore } = list;
  return (
    <View
      aria-hidden={!isShown}
      importantForAccessibility={isShown ? 'auto' : 'no-hide-descendants'}
      pointerEvents={isShown ? 'auto' : 'none'}
      style={[styles.listLayer, !isShown && styles.hiddenLayer]}
    >
      <ListSwipeAction ref={swipe}>
        <PagedList
          ref={ref}
          data={items}
          keyExtractor={row => String(row.id)}
          renderItem={({ item }) => renderRow(item)}
          drawDistance={350}
          scrollEventThrottle={16}
          onScrollBeginDrag={() => swipe.current?.close()}
          isLoading={loadingMore}
          hasFailed={error !== undefined}
          emptyText={t('no_data')}
          // The page has an overlay of its own for its first load, and fills again without a sign.
          emptyView={loading ? null : undefined}
          isRefreshing={false}
          onRefresh={refresh}
          onLoadMore={() => {
            // A hidden list is still laid out and may report that its end is near; without this
            // check it would fetch pages nobody is looking at.
            if (isShown) void loadMore();
          }}
        />
      </ListSwipeAction>
    </View>
  );
}
