import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type ReactNode, type Ref, useState } from 'react';
import {
  ActivityIndicator,
  type ImageSourcePropType,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  RefreshControl,
  StyleSheet,
  View,
} from 'react-native';
import { networkPicture, noDataPicture } from '#/assets/appPictures';
import { EmptyFill } from '../fill/EmptyFill';
import { useKeyboardCover } from '../keyboard/useKeyboardCover';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

type DrawnHere =
  | 'data'
  | 'refreshing'
  | 'refreshControl'
  | 'stickyHeaderIndices'
  | 'onEndReached'
  | 'ListEmptyComponent'
  | 'ListFooterComponent';

export interface PagedListProps<Row> extends Omit<FlashListProps<Row>, DrawnHere> {
  ref?: Ref<FlashListRef<Row>>;
  data: readonly Row[];
  /** Rows that stay at the top while their block scrolls. */
  isHeading?: (row: Row) => boolean;

  /** A page is on its way, or the first has yet to be asked for: a large spinner without rows, else one below them. */
  isLoading?: boolean;
  /** Tells of it only while there are no rows. */
  hasFailed?: boolean;
  emptyText: string;
  /** The network's failure, if absent. */
  failedText?: string;
  /** `null`: the texts stand alone, as in a popup. */
  emptyPicture?: ImageSourcePropType | null;
  /** Takes the place of spinner, failure and empty text; `null` for a screen that shows them by itself. */
  emptyView?: ReactNode;

  /** Loads anew: by pulling the list down, or by a tap where there are no rows. The sign shows until it has ended. */
  onRefresh?: () => unknown;
  /** For a screen that also reloads by itself, or wants no sign. */
  isRefreshing?: boolean;

  /** Never called without rows, nor during a load. */
  onLoadMore?: () => unknown;
  /** Beside the spinner below the rows. */
  loadingText?: string;
  /** Below the last row, once all are here. */
  endText?: string | false;
  /** Takes the place of both. */
  footer?: ReactNode;
}

const END_NEARS = 0.2;
const SPARE_ROWS = 1;

/** A virtualised list that comes page by page. What it doesn't name goes to FlashList. */
export function PagedList<Row>({
  ref,
  data,
  isHeading,
  isLoading = false,
  hasFailed = false,
  emptyText,
  failedText,
  emptyPicture = noDataPicture,
  emptyView,
  onRefresh,
  isRefreshing,
  onLoadMore,
  loadingText,
  endText,
  footer,
  onEndReachedThreshold = END_NEARS,
  onScrollEndDrag,
  ...list
}: PagedListProps<Row>) {
  const t = useTranslate();
  const covered = useKeyboardCover();
  const [isPulled, setPulled] = useState(false);
  const refreshing = isRefreshing ?? isPulled;
  const hasRows = data.length > 0;

  const refresh = () => {
    setPulled(true);
    return runThen(onRefresh, () => setPulled(false));
  };
  const loadMore = () => {
    if (hasRows && !isLoading && !refreshing) void onLoadMore?.();
  };
  const dragged = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    onScrollEndDrag?.(event);
    // FlashList tells of the end once. After a page that failed, another pull at the end has to ask again.
    const { contentOffset, contentSize, layoutMeasurement } = event.nativeEvent;
    const below = contentSize.height - contentOffset.y - layoutMeasurement.height;
    if (below <= layoutMeasurement.height * (onEndReachedThreshold ?? END_NEARS)) loadMore();
  };

  const fill = (
    <EmptyList
      isLoading={isLoading && !hasFailed}
      picture={emptyPicture === null ? null : hasFailed ? networkPicture : emptyPicture}
      text={hasFailed ? (failedText ?? t('network_error_click_retry')) : emptyText}
      onPress={onRefresh && refresh}
    />
  );
  return (
    <FlashList<Row>
      keyboardShouldPersistTaps="handled"
      // Replaced rows are others; the place of the old ones means nothing.
      maintainVisibleContentPosition={{ disabled: true }}
      // Rows that wait to show others stay drawn out of sight, and cost a slow phone time with each frame.
      maxItemsInRecyclePool={SPARE_ROWS}
      getItemType={isHeading && (row => (isHeading(row) ? 'heading' : 'row'))}
      {...list}
      ref={ref}
      data={data}
      stickyHeaderIndices={isHeading && headingIndices(data, isHeading)}
      onEndReachedThreshold={onEndReachedThreshold}
      onEndReached={loadMore}
      onScrollEndDrag={dragged}
      refreshControl={
        onRefresh && (
          <RefreshControl
            refreshing={refreshing}
            onRefresh={refresh}
            colors={[normalColors.themePrimary]}
            title={t(refreshing ? 'Refreshing' : 'pull-to-refresh')}
          />
        )
      }
      ListEmptyComponent={<View>{emptyView === undefined ? !refreshing && fill : emptyView}</View>}
      ListFooterComponent={
        <>
          {footer === undefined
            ? hasRows && <Footer isLoading={isLoading} text={isLoading ? loadingText : endText} />
            : footer}
          <View style={{ height: covered }} />
        </>
      }
    />
  );
}

async function runThen(action: (() => unknown) | undefined, done: () => void): Promise<void> {
  try {
    await action?.();
  } finally {
    done();
  }
}

function headingIndices<Row>(rows: readonly Row[], isHeading: (row: Row) => boolean): number[] {
  return rows.flatMap((row, index) => (isHeading(row) ? index : []));
}

interface EmptyListProps {
  isLoading: boolean;
  picture: ImageSourcePropType | null;
  text: string;
  onPress?: () => void;
}

function EmptyList({ isLoading, picture, text, onPress }: EmptyListProps) {
  if (isLoading) {
    return <ActivityIndicator size="large" color={normalColors.themePrimary} style={styles.spinner} />;
  }
  return (
    <Pressable accessibilityRole={onPress && 'button'} disabled={!onPress} onPress={onPress}>
      {picture === null ? (
        <Text style={styles.plain}>{text}</Text>
      ) : (
        <EmptyFill image={picture} text={text} />
      )}
    </Pressable>
  );
}

function Footer({ isLoading, text }: { isLoading: boolean; text?: string | false }) {
  if (!isLoading && !text) return null;
  return (
    <View style={styles.footer}>
      {isLoading && <ActivityIndicator size="small" color={normalColors.themePrimary} />}
      {text ? <Text style={styles.footerText}>{text}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  spinner: { marginTop: 120 },
  plain: { padding: 24, paddingTop: 42, fontSize: 15, textAlign: 'center', color: normalColors.grayText },
  footer: { flexDirection: 'row', justifyContent: 'center', alignItems: 'center', gap: 8, padding: 16 },
  footerText: { fontSize: 13, color: normalColors.grayText },
});
