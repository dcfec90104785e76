/*
 * Lays out a page of production orders: the bar with search and filters, whatever the caller puts
 * beneath it, and a paged list of date headings and card parts. Rows, filters and loading state
 * come from the control; the view itself keeps only what lies over the list, which is the filter
 * drawer, the sheet of one order and the picture viewer. Taps in the cards come back through one
 * object of actions, which either calls the caller's functions or sets that state.
 */
import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isNetworkRequestError } from '#/network/HttpClient';
import { useAppSettings } from '#/store/useAppStore';
import { HeaderAddButton } from '#/ui/header/HeaderAddButton';
import { ImageViewer } from '#/ui/image/ImageViewer';
import type { ImageViewerImage } from '#/ui/image/normalizeImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import type { AppNavigation } from '#/ui/ScreenProps';
import { useRowSheet } from '#/ui/sheet/useRowSheet';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { serverRoot } from '../yarn/productionPictures';
import { drawnKey, drawnKind, drawnRows } from './cardParts';
import { picturesOf } from './orderPictures';
import { type CardActions, OrderPart, ProcessesPart } from './ProductCard';
import { ProductionFilterDrawer } from './ProductionFilterDrawer';
import { ProductionListBar } from './ProductionListBar';
import { hasDrawerFilters, type ProductionListFilters } from './productionListFilters';
import type { ProductionListItem } from './productionListItem';
import { type DateHeaderRow, isDateHeader, type ProductionListRow } from './productionListPage';
import { type RowAction, RowActionSheet } from './RowActionSheet';
import type { OrderListControl } from './useOrderList';

interface Props {
  control: OrderListControl;
  navigation: AppNavigation;
  onAdd: () => void;
  onOpenOrder: (order: ProductionListItem) => void;
  /**
   * Typed by the card's own action, so that it can be passed on to the cards unchanged.
   */
  onPressChip: CardActions['pressChip'];
  /** What the sheet of an order offers. */
  actionsOf: (order: ProductionListItem) => RowAction[];
  /** Stands above the list. */
  children?: ReactNode;
}

/** The page around the cards. What only a tap opens is made, and its code loaded, at the first tap. */
export function OrderListView({ control, navigation, children, ...props }: Props) {
  const { isYarn, settings, search, list, listView } = control;
  const t = useTranslate();
  const root = serverRoot(useAppSettings());
  const { opened, open: openMore, onClosed } = useRowSheet<ProductionListItem>();
  // Empty means that no viewer is shown; closing it empties the list again.
  const [pictures, setPictures] = useState<ImageViewerImage[]>([]);
  // Undefined until the first opening. After that only isOpen changes on closing, so the drawer
  // stays mounted, and the values are those of the filters at the moment it was opened.
  const [drawer, setDrawer] = useState<{ isOpen: boolean; values: ProductionListFilters }>();

  // The header button is set once and outlives many renders. Through the effect event it still
  // calls the onAdd of the latest one; with the plain prop it would keep the function of the
  // render in which it was set.
  const add = useEffectEvent(props.onAdd);
  useLayoutEffect(() => {
    navigation.setOptions({ headerRight: () => <AddButton onPress={() => add()} /> });
  }, [navigation]);

  // The card parts are memoized and compare this object by identity, so a new one redraws the
  // cards even if their orders are the same.
  const cardActions: CardActions = {
    openOrder: props.onOpenOrder,
    pressChip: props.onPressChip,
    openMore,
    // The product comes first and the card second, with a caption. An order with neither gives an
    // empty list, and the viewer stays away.
    showPictures(order) {
      const { product, card } = picturesOf(order, root);
      setPictures([
        ...(product ? [{ uri: product }] : []),
        ...(card ? [{ uri: card, footer: { text: t('card_pic') } }] : []),
      ]);
    },
  };
  // A filter value is text: '1' shows urgent orders alone, and the toggle turns '1' into '' and
  // anything else into '1'. Outside the yarn list the bar gets undefined instead of a boolean and
  // leaves the switch out.
  const { 'yp.is_urgent': isUrgent } = search.filters;

  return (
    <View style={styles.screen}>
      <ProductionListBar
        searchText={search.searchText}
        onChangeSearch={search.search}
        isFiltered={hasDrawerFilters(search.filters, isYarn)}
        isUrgentOnly={isYarn ? isUrgent === '1' : undefined}
        onToggleUrgent={() => search.change({ 'yp.is_urgent': isUrgent === '1' ? '' : '1' })}
        onReset={search.reset}
        onFilter={() => runAfterStableLayout(() => setDrawer({ isOpen: true, values: search.filters }))}
        isDrawerOpen={drawer?.isOpen === true}
      />
      {children}
      <PagedList
        ref={listView}
        data={drawnRows(list.rows)}
        isHeading={row => row.type === 'dateHeader'}
        getItemType={drawnKind}
        keyExtractor={drawnKey}
        renderItem={({ item: row }) => {
          // Date headings go first, which narrows the row to a part of an order for the lines
          // below.
          if (row.type === 'dateHeader') return <DateHeader row={row} />;
          const { type, order } = row;
          // What both parts need. The address of the server goes to the upper part alone, since
          // only that one draws pictures.
          const card = { order, isYarn, settings, actions: cardActions };
          return type === 'order' ? <OrderPart {...card} serverRoot={root} /> : <ProcessesPart {...card} />;
        }}
        isLoading={list.isLoading}
        hasFailed={list.failure !== undefined}
        failedText={isNetworkRequestError(list.failure) ? undefined : t('get_data_failed')}
        emptyText={t('no_production_data')}
        onRefresh={list.reloadList}
        isRefreshing={list.isRefreshing}
        onLoadMore={list.loadMore}
        loadingText={`${t('Load more')}...`}
        endText={!list.hasMore && t('no_more_items')}
      />
      {drawer && (
        <ProductionFilterDrawer
          isYarn={isYarn}
          visible={drawer.isOpen}
          initialValues={drawer.values}
          onClose={() => setDrawer({ ...drawer, isOpen: false })}
          onConfirm={search.confirm}
        />
      )}
      {opened && (
        <RowActionSheet
          key={opened.key}
          groups={[{ actions: props.actionsOf(latestOf(opened.row, list.rows)) }]}
          onClosed={onClosed}
        />
      )}
      {pictures.length > 0 && (
        <ImageViewer visible={true} images={pictures} onClose={() => setPictures([])} />
      )}
    </View>
  );
}

/** The answer to what was done with an order may come when its next sheet is open already. */
function latestOf(order: ProductionListItem, rows: readonly ProductionListRow[]): ProductionListItem {
  // Orders are matched by listItemKey and not by identity, because a reload may bring a new object
  // for the same order. Headings are ruled out first, so that the guard can promise an order.
  const isSame = (row: ProductionListRow): row is ProductionListItem =>
    !isDateHeader(row) && row.listItemKey === order.listItemKey;
  // If the order has left the list while its sheet is open, the sheet goes on with the row that
  // was tapped.
  return rows.find(isSame) ?? order;
}

function DateHeader({ row }: { row: DateHeaderRow }) {
  return (
    <View style={styles.date}>
      <Text style={styles.dateText}>{row.date}</Text>
      <Text style={styles.dateText}>{row.quantity}</Text>
    </View>
  );
}

/**
 * A component of its own, so that the translation hook runs where the header draws the button. A
 * label worked out in the effect above would stay as it was when the options were set.
 */
function AddButton({ onPress }: { onPress: () => void }) {
  const t = useTranslate();
  return <HeaderAddButton label={t('add')} onPress={onPress} />;
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  date: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 12,
    backgroundColor: normalColors.pageBg,
  },
  dateText: { fontSize: 14, color: normalColors.grayText },
});
