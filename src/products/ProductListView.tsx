/*
 * Shows the products in two columns under a toolbar with a search field and a sort header. Keyword
 * and sorting come from the caller where given and from the component's own state otherwise;
 * shownProducts turns them and the items into the list that is drawn. A pressed card and an exact
 * match of a typed keyword both end in openProduct, which looks the id up in that same list, hides
 * the keyboard and tells the caller. Two hooks keep refs between draws: one permits a single
 * automatic opening per typed text, the other hides the keyboard once per touch.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { type GestureResponderEvent, Keyboard, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderType } from '#/order/lines/saleInfo';
import { DisplayModeIcon } from '#/ui/icons/DisplayModeIcon';
import { PlusIcon } from '#/ui/icons/PlusIcon';
import type { InputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';
import { CARD_MARGIN, ProductGridCard } from './ProductGridCard';
import { ProductSearchBox } from './ProductSearchBox';
import { ProductSortHeader } from './ProductSortHeader';
import {
  type ProductSortDirection,
  type ProductSortKey,
  setProductListDisplayMode,
  useProductListPreferences,
} from './productListPreferences';
import { productListSettings } from './productListSettings';
import type { ProductListItem } from './productTypes';
import { exactMatch, shownProducts } from './shownProducts';
import type { ProductSearchHistoryResult } from './useProductListData';

export interface ProductListViewProps {
  items: readonly ProductListItem[];
  orderType?: OrderType;
  /** The order's, in place of the company's. */
  currencySymbol?: string;
  /** The items come filtered and sorted. */
  remoteData?: boolean;
  /**
   * Given, even as an empty string, it takes the place of the list's own keyword. The caller then
   * has to pass on what onKeywordChange reports, or the field keeps the old text.
   */
  keyword?: string;
  sortKey?: ProductSortKey;
  sortDirection?: ProductSortDirection;
  loading?: boolean;
  loadingMore?: boolean;
  /**
   * Also holds back the automatic opening: a later page could bring a second match.
   */
  hasMore?: boolean;
  errorMessage?: string;
  /**
   * Absent counts as true; only false hides the button.
   */
  showAddButton?: boolean;
  hideOutOfStockProducts?: boolean;
  /** False while something else lies over the list. */
  active?: boolean;
  /** Each change above 0 moves the focus into the search field. */
  focusSearchRequestKey?: number;
  /** Of a caller that draws the keyboard's toolbar itself. */
  searchInput?: InputKeyboard['textInput'];
  searchHistoryEnabled?: boolean;
  /** Null while a search is under way. */
  searchHistoryResult?: ProductSearchHistoryResult | null;
  /** Opens the one product that has the typed number or name. */
  autoSelectExactProductNo?: boolean;
  autoSelectExactProductName?: boolean;
  /**
   * Comes on top of the fixed bottom margin: 50 gives a padding of 80.
   */
  contentBottomInset?: number;
  /** How many products are drawn at once at first. */
  initialNumToRender?: number;
  /** Without effect: the list draws as much as the screen needs. */
  maxToRenderPerBatch?: number;
  onProductPress?: (item: ProductListItem) => void;
  onAddPress?: () => void;
  onKeywordChange?: (text: string) => void;
  onKeywordSubmit?: (text: string) => void;
  /** The caller sorts; else the list does. */
  onSortChange?: (key: ProductSortKey, direction: ProductSortDirection) => void;
  /**
   * Called only where onSortChange is absent, and told the key without the direction.
   */
  onSortKeyChange?: (key: ProductSortKey) => void;
  onEndReached?: () => void;
  onRetry?: () => void;
}

const BOTTOM_MARGIN = 30;
/**
 * Used for the content's padding and for the picture size. Both have to use the same value, or two
 * cards no longer fill the width.
 */
const LIST_PADDING = 4;

/** The company's products to choose from: searched, sorted, with their pictures, stock and prices. */
export function ProductListView(props: ProductListViewProps) {
  const { items, orderType, loading = false, loadingMore = false, hasMore = false, errorMessage } = props;
  const t = useTranslate();
  const { displayMode } = useProductListPreferences();
  const { width } = useWindowDimensions();
  // Half of the width inside the padding, less the card's margins: a window of 360 gives (360 - 8)
  // / 2 - 8 = 168.
  const pictureSize = (width - 2 * LIST_PADDING) / 2 - 2 * CARD_MARGIN;
  const { priceDisplay, inventoryWarningThreshold, historyScope } = productListSettings(
    useAppFixedConfig(),
    orderType,
    props.currencySymbol,
  );
  const [ownKeyword, setOwnKeyword] = useState('');
  const [ownSortKey, setOwnSortKey] = useState<ProductSortKey>('productNo');
  const [ownSortDirection, setOwnSortDirection] = useState<ProductSortDirection>('asc');
  // The defaults apply to undefined alone and to each value by itself, so a caller may set the key
  // and leave the direction to the list.
  const { keyword = ownKeyword, sortKey = ownSortKey, sortDirection = ownSortDirection } = props;
  const { remoteData = false, hideOutOfStockProducts = false } = props;
  // Everything below works on this result, not on items: the cards, the look-up of a pressed id
  // and the exact match.
  const shown = shownProducts(items, {
    remoteData,
    hideOutOfStockProducts,
    keyword,
    sortKey,
    sortDirection,
  });

  function openProduct(id: string) {
    const item = shown.find(product => product.id === id);
    // The product may have left the list since the card was drawn. Then nothing happens, and the
    // keyboard stays.
    if (!item) return;
    Keyboard.dismiss();
    props.onProductPress?.(item);
  }
  // openProduct is a new function on each draw. Handed to the cards as it is, it would make the
  // memo of ProductGridCard useless.
  const pressProduct = useSameFunction(openProduct);
  // The keyword has to follow the spread: the one in props may be undefined, while this is the one
  // in effect.
  const { typed } = useExactMatch({ ...props, keyword, shown, onMatch: ({ id }) => openProduct(id) });
  const keyboardHiding = useKeyboardHidingDrag();

  function sort(key: ProductSortKey, direction: ProductSortDirection) {
    // A caller that sorts gets key and direction together, and the list's own state stays as it
    // was. Otherwise the state is set, though a sortKey or sortDirection in props still wins over
    // it.
    if (props.onSortChange) {
      props.onSortChange(key, direction);
      return;
    }
    props.onSortKeyChange?.(key);
    setOwnSortKey(key);
    setOwnSortDirection(direction);
  }

  // The button's icon shows the mode it leads to, not the present one. The mode is also the key of
  // the list below, so a switch mounts a new list instead of reusing rows of another height.
  const otherMode = displayMode === 'large' ? 'small' : 'large';
  return (
    <View style={styles.view}>
      <View style={styles.toolbar}>
        {props.showAddButton !== false && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="product-list-add"
            onPress={props.onAddPress}
            style={({ pressed }) => [styles.tool, pressed && styles.pressed]}
          >
            <PlusIcon color={normalColors.themePrimary} />
          </Pressable>
        )}
        <ProductSearchBox
          active={props.active !== false}
          keyword={keyword}
          onChange={text => {
            // Noted before the keyword goes on, so that the check that follows the new keyword
            // finds the permission. A choice from the search history comes through here as well
            // and counts as typed.
            typed();
            if (props.onKeywordChange) props.onKeywordChange(text);
            else setOwnKeyword(text);
          }}
          onSubmit={text => props.onKeywordSubmit?.(text)}
          searchInput={props.searchInput}
          focusRequestKey={props.focusSearchRequestKey ?? 0}
          historyScope={props.searchHistoryEnabled ? historyScope : ''}
          searchResult={props.searchHistoryResult}
          hasFailed={Boolean(errorMessage)}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="product-list-layout"
          onPress={() => setProductListDisplayMode(otherMode)}
          style={({ pressed }) => [styles.tool, pressed && styles.pressed]}
        >
          <DisplayModeIcon mode={otherMode} />
        </Pressable>
      </View>
      <ProductSortHeader sortKey={sortKey} sortDirection={sortDirection} onSort={sort} />
      <View style={styles.list}>
        <PagedList
          key={displayMode}
          {...keyboardHiding}
          data={shown}
          numColumns={2}
          keyExtractor={item => item.id}
          renderItem={({ item }) => (
            <ProductGridCard
              id={item.id}
              productNo={item.productNo}
              inventory={item.inventory}
              inventoryWarningThreshold={inventoryWarningThreshold}
              price={item.price}
              promotionPrice={item.promotionPrice}
              imageId={item.imageFileUrl || item.imageUrl}
              isPromotion={isPromoted(item)}
              orderType={orderType}
              stockInPrices={item.stockInPrices}
              onPressProduct={pressProduct}
              displayMode={displayMode}
              pictureSize={pictureSize}
              priceDisplay={priceDisplay}
            />
          )}
          overrideProps={{ initialDrawBatchSize: props.initialNumToRender }}
          contentContainerStyle={{
            paddingHorizontal: LIST_PADDING,
            paddingTop: LIST_PADDING,
            paddingBottom: BOTTOM_MARGIN + (props.contentBottomInset ?? 0),
          }}
          isLoading={loading || loadingMore}
          emptyText={t('No record exists')}
          emptyPicture={null}
          emptyView={
            !loading && errorMessage ? <Failure message={errorMessage} onRetry={props.onRetry} /> : undefined
          }
          loadingText={loadingMore ? '加载更多...' : undefined}
          endText={!hasMore && '没有更多了'}
          onLoadMore={props.onEndReached}
          onEndReachedThreshold={0.3}
        />
      </View>
    </View>
  );
}

/**
 * One of the three signs is enough: with isPromotion false and a promotionDiscount of 10 the card
 * still gets its badge. Missing amounts count as 0.
 */
function isPromoted({ isPromotion, promotionDiscount = 0, promotionStraightDown = 0 }: ProductListItem) {
  return isPromotion || promotionDiscount > 0 || promotionStraightDown > 0;
}

/**
 * Stands in for the empty list when nothing is loading and there is an error message. The whole
 * area can be pressed, not just the lower text.
 */
function Failure({ message, onRetry }: { message: string; onRetry?: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="product-list-retry"
      onPress={onRetry}
      style={styles.failure}
    >
      <Text style={styles.failureText}>{message}</Text>
      <Text style={styles.retry}>点击重试</Text>
    </Pressable>
  );
}

interface ExactMatchOptions extends ProductListViewProps {
  keyword: string;
  shown: readonly ProductListItem[];
  onMatch: (item: ProductListItem) => void;
}

/** Once for each keyword that the user types; none that was there before opens anything. */
function useExactMatch(options: ExactMatchOptions): { typed: () => void } {
  const { keyword, shown, onMatch } = options;
  const { autoSelectExactProductNo = false, autoSelectExactProductName = false } = options;
  // Until the search has begun, the list is that of another keyword.
  const isSearching = options.loading || options.searchHistoryResult === null;
  // A match counts only when the list is complete. An absent searchHistoryResult doesn't hold it
  // back, as just null means a running search; so a caller that never reports results still gets
  // its match.
  const isSettled = !isSearching && !options.loadingMore && !options.hasMore;
  // A ref and not state: setting it needs no redraw, and the effect reads the value of this
  // moment.
  const mayMatch = useRef(false);

  // Reads the newest list, keyword and onMatch without being a dependency of the effect. onMatch
  // is new on each draw and would otherwise run the effect each time.
  const openMatch = useEffectEvent(() => {
    const match = exactMatch(shown, keyword, [
      ...(autoSelectExactProductNo ? (['productNo'] as const) : []),
      ...(autoSelectExactProductName ? (['productName'] as const) : []),
    ]);
    // Without a match the permission stays, so a later answer to the same keyword can still open
    // its product.
    if (!match || !mayMatch.current) return;
    // Withdrawn before the call, so that whatever onMatch sets off can't open the product a second
    // time.
    mayMatch.current = false;
    onMatch(match);
  });
  // Runs again when loading ends, when the keyword or list changes, or when the caller switches a
  // kind of match on or off. Until something is typed these runs open nothing.
  useEffect(() => {
    if (isSettled) openMatch();
  }, [isSettled, keyword, shown, autoSelectExactProductNo, autoSelectExactProductName]);

  return {
    typed() {
      mayMatch.current = true;
    },
  };
}

/** So far a finger moves before it hides the keyboard. */
const DRAG_DISTANCE = 6;

/** Also where the list is too short to scroll. Once for each touch: a field may get the focus meanwhile. */
function useKeyboardHidingDrag() {
  // Where the present touch began, and whether it has hidden the keyboard already. In a ref, as no
  // draw depends on it.
  const touch = useRef({ y: 0, isDone: false });
  // Reached from a moving finger and from the start of a scroll, whichever comes first; the other
  // then does nothing until a new touch begins.
  function hideKeyboard() {
    if (touch.current.isDone) return;
    touch.current.isDone = true;
    Keyboard.dismiss();
  }
  return {
    onTouchStart({ nativeEvent }: GestureResponderEvent) {
      // A second finger has two touches in its event and is ignored, so the start of the first one
      // stays the point to measure from.
      if (nativeEvent.touches.length <= 1) touch.current = { y: nativeEvent.pageY, isDone: false };
    },
    onTouchMove({ nativeEvent }: GestureResponderEvent) {
      // Measured on the page, not within the list, and in both directions: from 300, a move to 305
      // does nothing, while 306 or 294 hides the keyboard.
      if (Math.abs(nativeEvent.pageY - touch.current.y) >= DRAG_DISTANCE) hideKeyboard();
    },
    onScrollBeginDrag: hideKeyboard,
  };
}

/**
 * The tools keep their fixed 42 by 42, and the search box between them takes the rest of the
 * toolbar.
 */
const styles = StyleSheet.create({
  view: { flex: 1, backgroundColor: normalColors.pageBg },
  toolbar: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 4,
    paddingTop: 6,
    backgroundColor: normalColors.white,
  },
  tool: { width: 42, height: 42, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.6 },
  list: { flex: 1 },
  failure: { alignItems: 'center', gap: 12, paddingHorizontal: 24, paddingVertical: 60 },
  failureText: { fontSize: 15, textAlign: 'center', color: normalColors.danger },
  retry: { fontSize: 15, color: normalColors.themePrimary },
});
