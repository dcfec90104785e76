/*
 * Lets the user tick the sales orders that a return belongs to, in a paged list that can be
 * searched by order number. The outer component counts openings and uses the count as a key, so
 * that search term and ticks start afresh. Inside, the term goes into the query of usePages, and
 * the ticks live in a selection of their own, apart from the loaded rows. Nothing reaches the
 * owner before Confirm, which hands over the whole selection; closing drops it.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { usePages } from '#/data/usePages';
import type { RelatedSalesOrder } from '#/order/draft/OrderDraft';
import { useTranslate } from '#/ui/language/useTranslate';
import { PagedList } from '#/ui/list/PagedList';
import { Pressable } from '#/ui/Pressable';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { Text } from '#/ui/Text';
import { TickBox } from '#/ui/TickBox';
import { normalColors } from '#/ui/theme';
import { PickerSearch, ReturnOrderPickerPopup } from './ReturnOrderPickerPopup';
import {
  getReturnOrderRelatedSalesOrders,
  RETURN_ORDER_RELATED_SALES_PAGE_SIZE,
  type RelatedSalesOrderQuery,
} from './relatedSalesOrders';

interface PickerProps {
  customerId: string;
  basicId: string;
  currencyId: string;
  /**
   * The ticks to start with. Pass the same array as long as it means the same: another array, even
   * with equal orders, resets what the user has ticked.
   */
  selectedOrders?: readonly RelatedSalesOrder[];
  onClose: () => void;
  /**
   * Gets an empty array when nothing is ticked. The picker doesn't close itself afterwards, so the
   * owner has to.
   */
  onConfirm: (selection: readonly RelatedSalesOrder[]) => void;
}

/** Links a return to the sales that the goods came from. */
export function ReturnOrderRelatedSalesOrderPicker({
  visible,
  ...picker
}: PickerProps & { visible: boolean }) {
  const [opening, setOpening] = useState({ visible, count: 0 });
  // Setting state while drawing makes React draw again at once, before the content is shown with
  // an old key. The comparison ends this after one round. The count rises on opening and on
  // closing: 0 while hidden at first, 1 once open, 2 when closed again.
  if (opening.visible !== visible) setOpening({ visible, count: opening.count + 1 });
  return (
    <ReturnOrderPickerPopup visible={visible} onClose={picker.onClose}>
      <PickerContent key={opening.count} {...picker} />
    </ReturnOrderPickerPopup>
  );
}

/** Lives for one opening. */
function PickerContent({ selectedOrders, onClose, onConfirm, ...of }: PickerProps) {
  const t = useTranslate();
  const [term, setTerm] = useState('');
  const [selection, setSelection] = useState({ from: selectedOrders, orders: selectedOrders ?? [] });
  // Follows the owner's selection if it is replaced while the picker is open. The array it came
  // from is kept beside the orders to notice that.
  if (selection.from !== selectedOrders) {
    setSelection({ from: selectedOrders, orders: selectedOrders ?? [] });
  }

  // Customer, currency and basicId narrow the list along with the term, which is empty until the
  // user searches and so leaves the number open.
  const { rows, isLoading, loadMore } = usePages({
    query: {
      clientId: of.customerId,
      currencyId: of.currencyId,
      basicId: of.basicId,
      saleOrderNo: term,
    },
    pageSize: RETURN_ORDER_RELATED_SALES_PAGE_SIZE,
    read: ({ query, page }) => readSalesOrders(query, page),
    keyOf: ({ id }) => id,
  });

  function toggle(order: RelatedSalesOrder) {
    // Compares by id, as a row read anew is another object than the one ticked before. With 7 and
    // 8 ticked, pressing 8 leaves one other, fewer than two, so 8 goes; pressing 9 leaves both, so
    // 9 is added at the end. The rest carries the array the selection came from, without which the
    // next drawing could reset the ticks.
    setSelection(({ orders, ...rest }) => {
      const others = orders.filter(({ id }) => id !== order.id);
      return { ...rest, orders: others.length < orders.length ? others : [...orders, order] };
    });
  }

  // Ticking leaves the rows as they are, so the list also gets the selection as extraData to draw
  // the boxes anew.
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
      <PickerSearch placeholder={t('Sales order No.')} onSearch={setTerm} />
      <PagedList
        data={rows}
        extraData={selection}
        keyExtractor={order => order.id}
        renderItem={({ item }) => (
          <SalesOrderRow
            order={item}
            isSelected={selection.orders.some(({ id }) => id === item.id)}
            onPress={() => toggle(item)}
          />
        )}
        showsVerticalScrollIndicator={false}
        isLoading={isLoading}
        onLoadMore={loadMore}
        onEndReachedThreshold={0.25}
        emptyText={t('no_data')}
        emptyPicture={null}
      />
    </>
  );
}

async function readSalesOrders(query: RelatedSalesOrderQuery, nextPage: number) {
  try {
    const { items, hasMore } = await getReturnOrderRelatedSalesOrders({ ...query, nextPage });
    return { rows: items, hasMore };
  } catch (error) {
    const what = nextPage > 1 ? 'load more sales orders' : 'load sales orders';
    console.warn(`[ReturnOrderRelatedSalesOrderPicker] ${what} failed:`, error);
    // Thrown on after the warning, so that usePages learns of the failure and doesn't take it for
    // an empty page.
    throw error;
  }
}

interface RowProps {
  order: RelatedSalesOrder;
  isSelected: boolean;
  onPress: () => void;
}

/**
 * The whole row is the checkbox, to the finger as to a screen reader; the TickBox gets no handler
 * and only shows the state.
 */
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
  title: { flexShrink: 1, fontSize: 16, textAlign: 'center', color: normalColors.white },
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
