import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { type ReactElement, type Ref, useRef } from 'react';
import { ActivityIndicator, Pressable, RefreshControl, View } from 'react-native';
import { networkPicture, noDataPicture } from '#/assets/appPictures';
import { EmptyFill } from '#/ui/fill/EmptyFill';
import { useTranslate } from '#/ui/language/useTranslate';
import { ListSwipeAction, type ListSwipeActionHandle } from '#/ui/swipe/ListSwipeAction';
import { normalColors } from '#/ui/theme';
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
        <FlashList
          ref={ref}
          data={items}
          keyExtractor={row => String(row.id)}
          renderItem={({ item }) => renderRow(item)}
          drawDistance={350}
          scrollEventThrottle={16}
          maintainVisibleContentPosition={{ disabled: true }}
          onScrollBeginDrag={() => swipe.current?.close()}
          onEndReachedThreshold={0.2}
          onEndReached={() => {
            if (isShown) void loadMore();
          }}
          refreshControl={
            <RefreshControl refreshing={false} colors={[normalColors.themePrimary]} onRefresh={refresh} />
          }
          ListEmptyComponent={
            loading ? null : <UserPermissionListEmpty hasFailed={error !== undefined} onPress={refresh} />
          }
          ListFooterComponent={
            loadingMore ? (
              <ActivityIndicator color={normalColors.themePrimary} style={styles.footerSpinner} />
            ) : null
          }
        />
      </ListSwipeAction>
    </View>
  );
}

function UserPermissionListEmpty({ hasFailed, onPress }: { hasFailed: boolean; onPress: () => void }) {
  const t = useTranslate();
  return (
    <Pressable accessibilityRole="button" onPress={onPress}>
      <EmptyFill
        image={hasFailed ? networkPicture : noDataPicture}
        text={t(hasFailed ? 'network_error_click_retry' : 'no_data')}
      />
    </Pressable>
  );
}
