/*
 * Turns an order model into a flat list of rows and draws them in a plain view or in a scrolling
 * list. The model first passes through the image hook, then the fold state decides with it which
 * items exist. Rows receive shared settings and the toggle through context, so a press on a
 * heading changes the set of folded keys here and the items are worked out anew. An order without
 * items gets the empty view, unless a page header or footer must stay visible.
 */
import type { FlashListRef } from '@shopify/flash-list';
import { memo, type RefObject, useRef, useState } from 'react';
import { LayoutAnimation, useWindowDimensions, View } from 'react-native';
import { SwipeArea } from '#/ui/swipe/SwipeArea';
import { EmptySelectedProducts } from './EmptySelectedProducts';
import { ScrollingProducts } from './ScrollingProducts';
import { ProductFooterContext, SelectedListRow } from './SelectedListRow';
import type { SelectedProductsListProps } from './SelectedProductsListProps';
import {
  SelectedProductsRowContext,
  type SelectedProductsRowContextValue,
} from './SelectedProductsRowContext';
import { type FoldedKeys, type SelectedListItem, selectedListItems } from './selectedListItems';
import { useStableActions } from './selectedProductsActions';
import type { OrderSelectedProductsModel } from './selectedProductsModel';
import { infoWidthOf, orderSelectedProductsStyles } from './selectedProductsStyles';
import { useOrderSelectedProductImages } from './useOrderSelectedProductImages';

/** The lines of an order, drawn by the app. */
export const OrderSelectedProductsList = memo(function OrderSelectedProductsList(
  props: SelectedProductsListProps,
) {
  const { virtualized = false, listHeaderComponent, listFooterComponent, renderProductFooter } = props;
  const model = useOrderSelectedProductImages(props.model);
  // Filled only by the scrolling list; in the plain view it stays null, and folding works without
  // it.
  const list = useRef<FlashListRef<SelectedListItem>>(null);
  const [folded, onToggle] = useFolding(list);
  const row = useRowContext(props, model, onToggle);
  // The last argument tells whether footers are wanted at all; the renderer itself reaches the
  // rows through its own context.
  const items = selectedListItems(model, folded, renderProductFooter !== undefined);
  // Only the scrolling list draws a header or footer, so with one of them even an empty order goes
  // there and shows its empty text inside the page.
  const hasOwnPage = virtualized && Boolean(listHeaderComponent || listFooterComponent);
  // For the empty and the plain view; the scrolling list takes the same handlers from the props.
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
        <SwipeArea style={virtualized && orderSelectedProductsStyles.list}>
          {virtualized ? (
            <ScrollingProducts {...props} list={list} items={items} folded={folded} />
          ) : (
            <View {...touches} testID="order-selected-products-list">
              {items.map(item => (
                <SelectedListRow key={item.key} item={item} />
              ))}
            </View>
          )}
        </SwipeArea>
      </ProductFooterContext>
    </SelectedProductsRowContext>
  );
});

/**
 * Products and colours share one set of keys, and it starts empty, so everything is unfolded at
 * first. Keys are not removed when lines change, which is why an edited product stays folded.
 */
function useFolding(
  list: RefObject<FlashListRef<SelectedListItem> | null>,
): [FoldedKeys, onToggle: (key: string) => void] {
  const [folded, setFolded] = useState<FoldedKeys>(() => new Set());
  const toggle = (key: string) => {
    // Both preparations apply to the coming layout, so they have to run before the state changes.
    list.current?.prepareForLayoutAnimationRender();
    LayoutAnimation.configureNext(LayoutAnimation.Presets.easeInEaseOut);
    // Starts from the current set, so two toggles before a render both count, and copies it,
    // because React skips an update that returns the same object.
    setFolded(current => {
      const next = new Set(current);
      // delete returns false for a key that was not there, which then gets added: with A folded,
      // toggling A leaves nothing and toggling B leaves A and B.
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
  // Put together from its fields so that it depends on their values and not on the given object. A
  // new permission reaches the rows only if it is listed here and above.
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
