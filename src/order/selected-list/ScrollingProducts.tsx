import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { EmptySelectedProducts } from './EmptySelectedProducts';
import { NestedStickyProductsList } from './NestedStickyProductsList';
import { SelectedListRow } from './SelectedListRow';
import type { SelectedProductsListProps } from './SelectedProductsListProps';
import { type FoldedKeys, indexOfProduct, type SelectedListItem, stickyItems } from './selectedListItems';
import { orderSelectedProductsStyles } from './selectedProductsStyles';

const RETRY_DELAY = 120;

type ListRef = RefObject<FlashListRef<SelectedListItem> | null>;

interface ScrollingProps extends SelectedProductsListProps {
  list: ListRef;
  items: SelectedListItem[];
  folded: FoldedKeys;
}

/** The rows of a long order, of which only those in sight are drawn. */
export function ScrollingProducts({
  list,
  items,
  folded,
  performanceOptimized = false,
  ...props
}: ScrollingProps) {
  useFocusedProduct(list, items, props.focusProductId);
  useFoldedInSight(list, items, folded);
  const hasSuppliers = items.some(item => item.type === 'sectionHeader');
  // Headings of bare quantities only name a warehouse: in a list by itself they scroll away.
  const pinsHeadings =
    props.model.layout !== 'quantity' ||
    performanceOptimized ||
    Boolean(props.listHeaderComponent || props.listFooterComponent);
  const settings: FlashListProps<SelectedListItem> = {
    data: items,
    extraData: folded,
    renderItem: renderRow,
    keyExtractor: item => item.key,
    getItemType: item => item.type,
    style: orderSelectedProductsStyles.list,
    contentContainerStyle: { paddingBottom: props.contentPaddingBottom ?? 0 },
    ListHeaderComponent: props.listHeaderComponent,
    ListFooterComponent: props.listFooterComponent,
    ListEmptyComponent: <EmptySelectedProducts text={props.emptyText} hint={props.emptyHint} />,
    keyboardShouldPersistTaps: 'handled',
    showsVerticalScrollIndicator: false,
    scrollEventThrottle: 16,
    drawDistance: performanceOptimized ? 300 : 600,
    overrideProps: performanceOptimized ? { initialDrawBatchSize: 4 } : undefined,
    contentInsetAdjustmentBehavior: props.contentInsetAdjustmentBehavior,
    scrollsToTop: props.scrollsToTop,
    onScroll: props.onScroll,
    onScrollBeginDrag: props.onScrollBeginDrag,
    onScrollEndDrag: props.onScrollEndDrag,
    onTouchStart: props.onTouchStart,
    onTouchMove: props.onTouchMove,
    onTouchEnd: props.onTouchEnd,
    onTouchCancel: props.onTouchCancel,
  };
  if (hasSuppliers)
    return <NestedStickyProductsList ref={list} {...settings} data={items} onScroll={props.onScroll} />;
  return <FlashList ref={list} {...settings} stickyHeaderIndices={pinsHeadings ? stickyItems(items) : []} />;
}

function renderRow({ item }: { item: SelectedListItem }) {
  return <SelectedListRow item={item} />;
}

/** Scrolls to each focused product once, whatever becomes of the lines meanwhile. */
function useFocusedProduct(
  list: ListRef,
  items: readonly SelectedListItem[],
  productId: string | number | undefined,
): void {
  const lastKey = useRef('');
  const wanted = String(productId ?? '').trim();
  const index = wanted === '' ? -1 : indexOfProduct(items, wanted);
  const key = items[index]?.key;
  useEffect(() => {
    if (key === undefined || key === lastKey.current) return;
    lastKey.current = key;
    const scroll = (animated: boolean) =>
      list.current?.scrollToIndex({
        index,
        animated,
        viewPosition: 0,
        viewOffset: -supplierHeight(list.current, items, index),
      });
    runAfterStableLayout(() => {
      scroll(true)?.catch(() => {
        // What can't be reached either way stays where it is.
        setTimeout(() => scroll(false)?.catch(() => {}), RETRY_DELAY);
      });
    });
  }, [key, index, list]);
}

/**
 * A product that was folded by its heading at the top of the list stays there: the lines that filled the screen
 * are gone, and what came up in their place is far below it.
 */
function useFoldedInSight(list: ListRef, items: readonly SelectedListItem[], folded: FoldedKeys): void {
  const former = useRef(folded);
  useLayoutEffect(() => {
    const added = [...folded].find(key => !former.current.has(key));
    former.current = folded;
    const index = items.findIndex(item => item.type === 'productHeader' && item.group.key === added);
    const view = list.current;
    const heading = index < 0 ? undefined : view?.getLayout(index);
    if (!view || !heading) return;
    const offset = heading.y + view.getFirstItemOffset() - supplierHeight(view, items, index);
    if (offset < view.getAbsoluteLastScrollOffset()) view.scrollToOffset({ offset, animated: false });
  }, [folded, items, list]);
}

/** What a supplier's heading covers at the top while this item is read. */
function supplierHeight(
  view: FlashListRef<SelectedListItem>,
  items: readonly SelectedListItem[],
  index: number,
): number {
  const supplier = items.slice(0, index).findLastIndex(item => item.type === 'sectionHeader');
  return view.getLayout(supplier)?.height ?? 0;
}
