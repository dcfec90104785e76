import { type ComponentProps, useState } from 'react';
import { Pressable, StyleSheet, type TextInput, View } from 'react-native';
import type { OrderType } from '#/order/lines/saleInfo';
import { Button } from '#/ui/Button';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { ProductSortDirection, ProductSortKey } from './productListPreferences';
import type { ProductListItem } from './productTypes';
import type { ProductSearchHistoryResult } from './useProductListData';

export interface ProductListViewProps {
  items: readonly ProductListItem[];
  orderType?: OrderType;
  /** The items come filtered and sorted. */
  remoteData?: boolean;
  keyword?: string;
  sortKey?: ProductSortKey;
  sortDirection?: ProductSortDirection;
  loading?: boolean;
  loadingMore?: boolean;
  hasMore?: boolean;
  errorMessage?: string;
  showAddButton?: boolean;
  hideOutOfStockProducts?: boolean;
  /** Each change above 0 moves the focus into the search field. */
  focusSearchRequestKey?: number;
  searchInput?: Pick<ComponentProps<typeof TextInput>, 'keyboardType'> & {
    onFocus(): void;
    onBlur(): void;
  };
  searchHistoryEnabled?: boolean;
  /** Null while a search is under way. */
  searchHistoryResult?: ProductSearchHistoryResult | null;
  /** Opens the one product that has the typed number or name. */
  autoSelectExactProductNo?: boolean;
  autoSelectExactProductName?: boolean;
  contentBottomInset?: number;
  initialNumToRender?: number;
  maxToRenderPerBatch?: number;
  onProductPress?: (item: ProductListItem) => void;
  onAddPress?: () => void;
  onKeywordChange?: (text: string) => void;
  onKeywordSubmit?: (text: string) => void;
  onSortChange?: (key: ProductSortKey, direction: ProductSortDirection) => void;
  onSortKeyChange?: (key: ProductSortKey) => void;
  onEndReached?: () => void;
  onRetry?: () => void;
}

export function ProductListView(props: ProductListViewProps) {
  const { items, loading = false, hasMore = false, onProductPress, onAddPress } = props;
  const translate = useTranslate();
  const [ownKeyword, setOwnKeyword] = useState('');
  return (
    <View style={styles.list}>
      <SearchField
        value={props.keyword ?? ownKeyword}
        onChangeText={props.onKeywordChange ?? setOwnKeyword}
        placeholder={translate('search')}
      />
      {props.showAddButton !== false && <Button text="+" onPress={() => onAddPress?.()} />}
      <PagedList
        data={items}
        keyExtractor={item => item.id}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={item.productNo}
            onPress={() => onProductPress?.(item)}
            style={styles.row}
          >
            <Text style={styles.number}>{item.productNo}</Text>
            <Text style={styles.name}>{item.productName}</Text>
            <Text>{String(item.inventory)}</Text>
          </Pressable>
        )}
        isLoading={loading || props.loadingMore}
        hasFailed={Boolean(props.errorMessage)}
        failedText={props.errorMessage}
        emptyText={translate('no_data')}
        onLoadMore={hasMore ? props.onEndReached : undefined}
        onRefresh={props.onRetry}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  row: { flexDirection: 'row', gap: 12, padding: 14, borderBottomWidth: 1, borderColor: normalColors.pageBg },
  number: { fontWeight: '600' },
  name: { flex: 1 },
});
