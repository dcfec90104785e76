import { FlashList, type FlashListProps, type FlashListRef } from '@shopify/flash-list';
import { memo, type ReactElement, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { LayoutAnimation, type ScrollViewProps, useWindowDimensions, View } from 'react-native';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { EmptySelectedProducts } from './EmptySelectedProducts';
import { NestedStickyProductsList } from './NestedStickyProductsList';
import { ProductFooterContext, type RenderProductFooter, SelectedListRow } from './SelectedListRow';
import {
  type SelectedProductsColors,
  SelectedProductsRowContext,
  type SelectedProductsRowContextValue,
} from './SelectedProductsRowContext';
import {
  type FoldedKeys,
  indexOfProduct,
  type SelectedListItem,
  selectedListItems,
  stickyItems,
} from './selectedListItems';
import { type SelectedProductsActions, useStableActions } from './selectedProductsActions';
import type { OrderSelectedProductsModel } from './selectedProductsModel';
import { infoWidthOf, orderSelectedProductsStyles } from './selectedProductsStyles';
import { useOrderSelectedProductImages } from './useOrderSelectedProductImages';

type HandedOn =
  | 'onScroll'
  | 'onScrollBeginDrag'
  | 'onScrollEndDrag'
  | 'onTouchStart'
  | 'onTouchMove'
  | 'onTouchEnd'
  | 'onTouchCancel'
  | 'contentInsetAdjustmentBehavior'
  | 'scrollsToTop';

export interface SelectedProductsListProps
  extends SelectedProductsActions,
    SelectedProductsColors,
    Pick<ScrollViewProps, HandedOn> {
  model: OrderSelectedProductsModel;
  /** Scrolls by itself; else it is a column within its owner's page. */
  virtualized?: boolean;
  /** For long lists that grow quickly. */
  performanceOptimized?: boolean;
  listHeaderComponent?: ReactElement | null;
  listFooterComponent?: ReactElement | null;
  renderProductFooter?: RenderProductFooter;
  /** The product to begin with. */
  focusProductId?: string | number;
  emptyText?: string;
  emptyHint?: string;
  contentPaddingBottom?: number;
  /** A press on a colour folds its sizes where nobody else wants it. */
  allowColorGroupToggle?: boolean;
  /** Only a list that the host draws hands over a function: it closes the open swipe row. */
  onNativeSwipeCloserReady?: (closer: (() => void) | null) => void;
}

const RETRY_DELAY = 120;

/** The lines of an order, drawn by the app. */
export const OrderSelectedProductsList = memo(function OrderSelectedProductsList(
  props: SelectedProductsListProps,
) {
  const { virtualized = false, listHeaderComponent, listFooterComponent, renderProductFooter } = props;
  const model = useOrderSelectedProductImages(props.model);
  const [folded, onToggle] = useFolding();
  const row = useRowContext(props, model, onToggle);
  const items = selectedListItems(model, folded, renderProductFooter !== undefined);
  const hasOwnPage = virtualized && Boolean(listHeaderComponent || listFooterComponent);
  const touches = {
    onTouchStart: props.onTouchStart,
    onTouchMove: props.onTouchMove,
    onTouchEnd: props.onTouchEnd,
    onTouchCancel: props.onTouchCancel,
  };

  if (items.length === 0 && !hasOwnPage) {
    return (
      <EmptySelectedProducts
        {...touches}
        text={props.emptyText}
        hint={props.emptyHint}
        style={orderSelectedProductsStyles.list}
      />
    );
  }
  return (
    <SelectedProductsRowContext value={row}>
      <ProductFooterContext value={renderProductFooter}>
        {virtualized ? (
          <ScrollingProducts {...props} items={items} folded={folded} isFlat={hasOwnPage} />
        ) : (
          <View {...touches} testID="order-selected-products-list">
            {items.map(item => (
              <SelectedListRow key={item.key} item={item} />
            ))}
          </View>
        )}
      </ProductFooterContext>
    </SelectedProductsRowContext>
  );
});

function useFolding(): [FoldedKeys, onToggle: (key: string) => void] {
  const [folded, setFolded] = useState<FoldedKeys>(() => new Set());
  const toggle = (key: string) => {
    LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
    setFolded(current => {
      const next = new Set(current);
      if (!next.delete(key)) next.add(key);
      return next;
    });
  };
  return [folded, toggle];
}

/** Made of single values: the model is another object after each edit, and the rows must not follow it. */
function useRowContext(
  props: SelectedProductsListProps,
  { orderType, layout, quantityLabelKey, showMoney, permission: given }: OrderSelectedProductsModel,
  onToggle: (key: string) => void,
): SelectedProductsRowContextValue {
  const { width } = useWindowDimensions();
  const actions = useStableActions(props);
  const { productHeaderBackgroundColor, sectionHeaderBackgroundColor, productNoColor } = props;
  const { price, money, discount, mantissa, showComparePrice, multiStorage, moneyLength } = given;
  const permission = { price, money, discount, mantissa, showComparePrice, multiStorage, moneyLength };
  return {
    model: { orderType, layout, quantityLabelKey, showMoney, permission },
    colors: { productHeaderBackgroundColor, sectionHeaderBackgroundColor, productNoColor },
    infoWidth: infoWidthOf(width),
    actions,
    allowColorGroupToggle: props.allowColorGroupToggle ?? true,
    onToggle,
  };
}

interface ScrollingProps extends SelectedProductsListProps {
  items: SelectedListItem[];
  folded: FoldedKeys;
  /** Shares the page with a header or footer. */
  isFlat: boolean;
}

function ScrollingProducts({
  items,
  folded,
  isFlat,
  performanceOptimized = false,
  ...props
}: ScrollingProps) {
  const list = useRef<FlashListRef<SelectedListItem>>(null);
  useFocusedProduct(list, items, props.focusProductId);
  useFoldedInSight(list, items, folded);
  const hasSuppliers = items.some(item => item.type === 'sectionHeader');
  const isPlain = props.model.layout === 'quantity' && !isFlat && !performanceOptimized;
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
  return <FlashList ref={list} {...settings} stickyHeaderIndices={isPlain ? [] : stickyItems(items)} />;
}

function renderRow({ item }: { item: SelectedListItem }) {
  return <SelectedListRow item={item} />;
}

/** Scrolls to each focused product once, whatever becomes of the lines meanwhile. */
function useFocusedProduct(
  list: RefObject<FlashListRef<SelectedListItem> | null>,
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
function useFoldedInSight(
  list: RefObject<FlashListRef<SelectedListItem> | null>,
  items: readonly SelectedListItem[],
  folded: FoldedKeys,
): void {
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
