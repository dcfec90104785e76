/*
 * Loads and draws the searchable product list of the selection sheet. One hook fetches the
 * products, a second takes them and supplies the items with prices, and these reach the view once
 * the sheet is ready. Behind the cart the list may stay mounted, unseen and out of reach, so that
 * its search and position last.
 */
import { StyleSheet, View } from 'react-native';
import type { OrderType } from '#/order/lines/saleInfo';
import { ProductListView } from '#/products/ProductListView';
import type { ProductListItem } from '#/products/productTypes';
import { type ProductListData, useProductListData } from '#/products/useProductListData';
import { useSalesProductSelectionPrices } from '#/products/useSalesProductSelectionPrices';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import type { SelectionSheetSettings } from './selectionSheetSettings';

interface Props {
  settings: SelectionSheetSettings;
  orderType: OrderType;
  /** It may stay behind the cart, so that the way back shows it as it was left. */
  enabled: boolean;
  /**
   * Separate from `enabled`: a list that is enabled but not shown keeps its data.
   */
  isShown: boolean;
  /** Until then it stays empty: the sheet is still on the move. */
  isReady: boolean;
  /** Something is open above the sheet. */
  isCovered: boolean;
  contentBottomInset: number;
  focusSearchRequestKey: number;
  onProductPress: (item: ProductListItem) => void;
  /**
   * Gets the keyword and reload of this list, as their state lives in here.
   */
  onAddPress: (list: Pick<ProductListData, 'keyword' | 'reload'>) => void;
}

/** The products of the selection sheet. It knows nothing of the cart, and so isn't drawn again with each press there. */
export function SelectionProductList(props: Props) {
  const { settings, enabled, isShown, isReady, onAddPress } = props;
  const list = useProductListData({ ...settings.listData, enabled });
  // Needs the items of the list above, hence the order of the two hooks. It is switched off when
  // the selection isn't for a customer, yet the items drawn come from it in either case.
  const prices = useSalesProductSelectionPrices({
    ...settings.listPrices,
    items: list.items,
    enabled: enabled && settings.isForCustomer,
  });
  // Serves the search field only while the list is in front, neither behind the cart nor under
  // something else.
  const keyboard = useInputKeyboard({ enabled: enabled && isShown && !props.isCovered });
  // Must follow the hooks, which React needs in the same order on each render; they are told of
  // `enabled` themselves.
  if (!enabled) return null;

  // Opacity 0 alone would still catch touches and be read aloud. So pointerEvents lets touches
  // through, and the two accessibility props hide the list from screen readers, one on iOS and the
  // other on Android.
  return (
    <View
      pointerEvents={isShown ? 'auto' : 'none'}
      accessibilityElementsHidden={!isShown}
      importantForAccessibility={isShown ? 'auto' : 'no-hide-descendants'}
      style={isShown ? styles.shown : styles.hidden}
    >
      <ProductListView
        active={isShown}
        items={isReady ? prices.items : noItems}
        loading={!isReady || list.loading || prices.loading}
        loadingMore={list.loadingMore || prices.loadingMore === true}
        hasMore={list.hasMore}
        keyword={list.keyword}
        sortKey={list.sortKey}
        sortDirection={list.sortDirection}
        errorMessage={list.errorMessage || prices.error}
        remoteData={true}
        searchInput={keyboard.textInput}
        onKeywordChange={list.setKeyword}
        onKeywordSubmit={list.submitKeyword}
        onSortChange={list.setSort}
        onEndReached={list.loadMore}
        onRetry={list.reload}
        onProductPress={props.onProductPress}
        onAddPress={() => onAddPress(list)}
        showAddButton={settings.mayAddProducts}
        focusSearchRequestKey={props.focusSearchRequestKey}
        autoSelectExactProductNo={isShown}
        autoSelectExactProductName={isShown && settings.isForCustomer}
        searchHistoryEnabled={isReady && settings.isForCustomer}
        searchHistoryResult={list.searchHistoryResult}
        orderType={props.orderType}
        currencySymbol={settings.priceDisplay.currencySymbol}
        contentBottomInset={props.contentBottomInset}
        initialNumToRender={3}
        maxToRenderPerBatch={1}
      />
      <InputKeyboardToolbar keyboard={keyboard} onDone={() => list.submitKeyword()} />
    </View>
  );
}

/**
 * One array for all renders: a fresh one each time would look like changed items to the view.
 */
const noItems: ProductListItem[] = [];

/**
 * `hidden` takes the list out of the layout, so it uses no room beside the cart, but it still has
 * a size.
 */
const styles = StyleSheet.create({
  shown: { flex: 1 },
  hidden: { ...StyleSheet.absoluteFill, opacity: 0 },
});
