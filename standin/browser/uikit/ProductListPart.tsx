/*
 * Lists products with the prices of one fixed customer and reports which product, or the add
 * button, was pressed. The settings for a sales order feed two hooks in turn: the first loads and
 * searches the products, the second takes those items and returns them with prices. The view draws
 * the priced items, but its search, sorting and paging go back to the first hook.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { selectionSheetSettings } from '#/order/cart-views/selectionSheetSettings';
import { ProductListView } from '#/products/ProductListView';
import { useProductListData } from '#/products/useProductListData';
import { useSalesProductSelectionPrices } from '#/products/useSalesProductSelectionPrices';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/** A retail customer of the company's own country. */
const customer = {
  clientId: '1',
  clientTypeId: '1',
  countryId: '1',
  currencyId: '2',
  orderDate: '2026-12-23',
};

/** The products as a sales order lists them, with what its customer pays. */
export function ProductListPart() {
  const [told, setTold] = useState('');
  // Hooks run in this argument and in the two lines below, so none of them may move behind a
  // condition or an early return.
  const settings = selectionSheetSettings('sales-order', useAppFixedConfig(), customer);
  const list = useProductListData({ ...settings.listData, enabled: true });
  // Depends on the items of the list above, so it has to follow it. The view counts as loading
  // while either hook is, and shows the list's error before a price error.
  const prices = useSalesProductSelectionPrices({ ...settings.listPrices, items: list.items, enabled: true });
  return (
    <View style={styles.page}>
      <ProductListView
        items={prices.items}
        orderType="sales-order"
        remoteData={true}
        keyword={list.keyword}
        sortKey={list.sortKey}
        sortDirection={list.sortDirection}
        loading={list.loading || prices.loading}
        loadingMore={list.loadingMore || prices.loadingMore === true}
        hasMore={list.hasMore}
        errorMessage={list.errorMessage || prices.error}
        autoSelectExactProductNo={true}
        autoSelectExactProductName={true}
        searchHistoryEnabled={true}
        searchHistoryResult={list.searchHistoryResult}
        onKeywordChange={list.setKeyword}
        onKeywordSubmit={list.submitKeyword}
        onSortChange={list.setSort}
        onEndReached={list.loadMore}
        onRetry={list.reload}
        onProductPress={({ productNo, productName }) => setTold(`${productNo} ${productName}`)}
        onAddPress={() => setTold('add')}
      />
      <Text testID="told" style={styles.told}>
        {told}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  told: { padding: 8, fontSize: 13, color: normalColors.grayText },
});
