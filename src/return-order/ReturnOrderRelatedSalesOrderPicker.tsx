import { useEffect, useEffectEvent, useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { RelatedSalesOrder } from '#/order/draft/OrderDraft';
import { OrderPopup } from '#/order/form/OrderPopup';
import { SearchField } from '#/ui/input/SearchField';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import { useDebounce } from '#/utils/useDebounce';
import { getReturnOrderRelatedSalesOrders, type RelatedSalesOrderQuery } from './relatedSalesOrders';

interface PickerProps {
  customerId: string;
  basicId: string;
  currencyId: string;
  selectedOrders?: readonly RelatedSalesOrder[];
  onClose: () => void;
  onConfirm: (selection: readonly RelatedSalesOrder[]) => void;
}

const HEADER_HEIGHT = 44;
const SEARCH_PAUSE = 250;

/** Links a return to the sales that the goods came from. */
export function ReturnOrderRelatedSalesOrderPicker({
  visible,
  ...picker
}: PickerProps & { visible: boolean }) {
  const { height } = useActualDimensions();
  const { top } = useSafeAreaInsets();
  const [opening, setOpening] = useState({ visible, count: 0 });
  if (opening.visible !== visible) setOpening({ visible, count: opening.count + 1 });
  return (
    <OrderPopup
      visible={visible}
      onClose={picker.onClose}
      popupStyle={[styles.popup, { height: Math.max(0, height - top - HEADER_HEIGHT) }]}
    >
      <PickerContent key={opening.count} {...picker} />
    </OrderPopup>
  );
}

/** Lives for one opening. */
function PickerContent({ selectedOrders, onClose, onConfirm, ...of }: PickerProps) {
  const t = useTranslate();
  const [search, setSearch] = useState('');
  const [term, setTerm] = useState('');
  const searchLater = useDebounce((text: string) => setTerm(text.trim()), SEARCH_PAUSE);
  const [selection, setSelection] = useState({ from: selectedOrders, orders: selectedOrders ?? [] });
  if (selection.from !== selectedOrders) {
    setSelection({ from: selectedOrders, orders: selectedOrders ?? [] });
  }

  const query = {
    clientId: of.customerId,
    currencyId: of.currencyId,
    basicId: of.basicId,
    saleOrderNo: term,
  };

  function toggle(order: RelatedSalesOrder) {
    setSelection(({ orders, ...rest }) => {
      const others = orders.filter(({ id }) => id !== order.id);
      return { ...rest, orders: others.length < orders.length ? others : [...orders, order] };
    });
  }

  return (
    <>
      <PopupTitleBar
        title=""
        left={{ text: t('close'), onPress: onClose }}
        right={{ text: t('Confirm'), onPress: () => onConfirm(selection.orders) }}
      >
        <Text
          accessibilityRole="header"
          numberOfLines={2}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.7}
          style={styles.title}
        >
          {t('select_sales_order')}
        </Text>
      </PopupTitleBar>
      <View style={styles.search}>
        <SearchField
          value={search}
          onChangeText={text => {
            setSearch(text);
            searchLater(text);
          }}
          placeholder={t('Sales order No.')}
          clearsWhileEditing={true}
        />
      </View>
      <SalesOrderRows
        key={JSON.stringify(query)}
        query={query}
        selection={selection.orders}
        onToggle={toggle}
      />
    </>
  );
}

interface RowsProps {
  query: RelatedSalesOrderQuery;
  selection: readonly RelatedSalesOrder[];
  onToggle: (order: RelatedSalesOrder) => void;
}

/** Lives for one query, so that no late answer gets into another's list. */
function SalesOrderRows({ query, selection, onToggle }: RowsProps) {
  const t = useTranslate();
  const { orders, isLoading, loadMore } = useSalesOrderPages(query);
  return (
    <PagedList
      data={orders}
      extraData={selection}
      keyExtractor={order => order.id}
      renderItem={({ item }) => (
        <SalesOrderRow
          order={item}
          isSelected={selection.some(({ id }) => id === item.id)}
          onPress={() => onToggle(item)}
        />
      )}
      showsVerticalScrollIndicator={false}
      isLoading={isLoading}
      onLoadMore={loadMore}
      onEndReachedThreshold={0.25}
      emptyText={t('no_data')}
      emptyPicture={null}
    />
  );
}

interface Pages {
  orders: readonly RelatedSalesOrder[];
  /** The last that is here. */
  page: number;
  hasMore: boolean;
  isLoading: boolean;
}

function useSalesOrderPages(query: RelatedSalesOrderQuery) {
  const [pages, setPages] = useState<Pages>({ orders: [], page: 0, hasMore: false, isLoading: true });

  async function load(nextPage: number) {
    setPages(now => ({ ...now, isLoading: true }));
    try {
      const { items, nowPage, hasMore } = await getReturnOrderRelatedSalesOrders({ ...query, nextPage });
      setPages(({ orders }) => {
        const known = new Set(orders.map(({ id }) => id));
        const added = items.filter(({ id }) => !known.has(id));
        return { orders: [...orders, ...added], page: nowPage, hasMore, isLoading: false };
      });
    } catch (error) {
      const what = nextPage > 1 ? 'load more sales orders' : 'load sales orders';
      console.warn(`[ReturnOrderRelatedSalesOrderPicker] ${what} failed:`, error);
      setPages(now => ({ ...now, isLoading: false }));
    }
  }

  const loadFirst = useEffectEvent(() => load(1));
  useEffect(() => void loadFirst(), []);

  return {
    ...pages,
    loadMore: () => {
      if (pages.hasMore && !pages.isLoading) void load(pages.page + 1);
    },
  };
}

interface RowProps {
  order: RelatedSalesOrder;
  isSelected: boolean;
  onPress: () => void;
}

function SalesOrderRow({ order, isSelected, onPress }: RowProps) {
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={order.orderNo}
      accessibilityState={{ checked: isSelected }}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <TickBox checked={isSelected} />
      <Text numberOfLines={1} style={styles.orderNo}>
        {order.orderNo}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  title: { flexShrink: 1, fontSize: 16, textAlign: 'center', color: normalColors.white },
  search: { paddingHorizontal: 14, paddingVertical: 8 },
  row: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  pressed: { backgroundColor: normalColors.pageBg },
  orderNo: { flex: 1, fontSize: 16, color: normalColors.emphasis },
});
