/*
 * Shows earlier sales in a low scrolling panel and brings further pages in two stages. First a
 * button at the end of the rows locks the panel's height, tells the caller and loads a page; once
 * the caller has set moreUnlocked, scrolling near the end loads the next ones. Records and loading
 * flags belong to the caller, and only the height is kept here.
 */
import { useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import type { SaleHistoryRecord } from '#/order/cart/saleHistory';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import { cartStyles } from './cartStyles';
import { saleHistoryItemKey } from './saleHistoryRows';

/** A row is cut at the lower edge, so that more is seen to follow. */
const MOST_HEIGHT = 190;
/**
 * Rows of the least height, 42, take 4 × 42 = 168 of the 190, so a fifth is cut. From five records
 * on the scroll bar shows.
 */
const ROWS_IN_VIEW = 4;
/** The next page is asked for before the end comes in sight. */
const NEXT_PAGE_AT = 0.75;

/**
 * What is told of the buyer under a sale. With nothing switched on, or nothing filled in, that
 * line is left out.
 */
interface RowFields {
  company: boolean;
  zipcode: boolean;
  city: boolean;
}

interface Props {
  items: readonly SaleHistoryRecord[];
  /**
   * Chooses the foot of the list: the button while more is still locked, or the note that there is
   * no more. An empty list gets no note.
   */
  hasMore: boolean;
  /**
   * Asked by scrolling alone; the button goes by hasMore.
   */
  canLoadMore: boolean;
  loading: boolean;
  loadingMore: boolean;
  /** The user has asked for more: from then on scrolling brings it. */
  moreUnlocked: boolean;
  priceVisible: boolean;
  fields: RowFields;
  /**
   * The result is ignored, a promise too, so loading and loadingMore have to tell when a page is
   * on its way.
   */
  onLoadMore: () => unknown;
  onItemPress: (record: SaleHistoryRecord) => void;
  onUnlockMore: () => void;
}

/** Earlier sales of a product, over its quantities. */
export function SaleHistoryList({
  items,
  hasMore,
  canLoadMore,
  loading,
  loadingMore,
  moreUnlocked,
  priceVisible,
  fields,
  onLoadMore,
  onItemPress,
  onUnlockMore,
}: Props) {
  const t = useTranslate();
  // A ref, as a new height needn't redraw anything: it is read only when the button is pressed.
  // Until the first layout it stands at the maximum.
  const measuredHeight = useRef(MOST_HEIGHT);
  /** The quantities below don't move while further rows come in. */
  const [lockedHeight, setLockedHeight] = useState<number>();
  const isBusy = loading || loadingMore;

  const scroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, layoutMeasurement, contentSize } = nativeEvent;
    // The lower edge of the visible part, measured from the top of the content.
    const seen = contentOffset.y + layoutMeasurement.height;
    // With content 1000 high and 190 in view, loading starts at an offset of 560, as 560 + 190 =
    // 750. Scroll events follow each other closely, so it is isBusy that stops the same page from
    // being asked for again once the caller reports it as loading.
    if (moreUnlocked && canLoadMore && !isBusy && seen >= contentSize.height * NEXT_PAGE_AT) onLoadMore();
  };
  return (
    <View
      onLayout={({ nativeEvent }) => {
        const { height } = nativeEvent.layout;
        // A height of zero is no use as a lock. Once locked, the panel would only report the
        // height it was given.
        if (height > 0 && lockedHeight === undefined) measuredHeight.current = height;
      }}
      style={[styles.panel, lockedHeight !== undefined && { height: lockedHeight }]}
    >
      <ScrollView
        bounces={false}
        nestedScrollEnabled={true}
        scrollEventThrottle={16}
        showsVerticalScrollIndicator={items.length > ROWS_IN_VIEW}
        onScroll={scroll}
        style={lockedHeight === undefined ? styles.growing : styles.filling}
      >
        {items.map((record, index) => (
          <Row
            key={saleHistoryItemKey(record, index)}
            record={record}
            index={index}
            priceVisible={priceVisible}
            fields={fields}
            onPress={() => onItemPress(record)}
          />
        ))}
        {hasMore && !moreUnlocked && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="product-selection-cart-sale-history-more"
            disabled={isBusy}
            onPress={() => {
              // Taken before the new rows arrive: three rows of 42 and the button of 38 make about
              // 164, and the panel stays at that while further rows scroll inside it.
              setLockedHeight(measuredHeight.current);
              onUnlockMore();
              // Loads directly instead of waiting for a scroll, since unlocking by itself fetches
              // nothing.
              onLoadMore();
            }}
            style={({ pressed }) => [styles.more, (pressed || loadingMore) && cartStyles.pressed]}
          >
            <ChevronDownIcon width={18} height={11} color={normalColors.themePrimary} />
          </Pressable>
        )}
        {!hasMore && items.length > 0 && <Text style={styles.end}>{t('No more data')}</Text>}
      </ScrollView>
    </View>
  );
}

interface RowProps {
  record: SaleHistoryRecord;
  index: number;
  priceVisible: boolean;
  fields: RowFields;
  onPress: () => void;
}

/**
 * Puts date, price and quantity on one line and the buyer below. An empty or hidden price leaves
 * out its currency too, but its column keeps its width, so the figures stay in line from row to
 * row.
 */
function Row({ record, index, priceVisible, fields, onPress }: RowProps) {
  const price = textOf(record.fdml_price);
  // A field switched off gives false and an empty one an empty text; the filter drops both, so no
  // double spaces arise. With the postcode off, "Shop" and "Lyon" give "Shop Lyon".
  const buyer = [
    fields.company && textOf(record.corporate_name),
    fields.zipcode && textOf(record.post_code),
    fields.city && textOf(record.city),
  ]
    .filter(Boolean)
    .join(' ');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`product-selection-sale-history-item-${index}`}
      onPress={onPress}
      style={({ pressed }) => [styles.row, cartStyles.bottomLine, pressed && cartStyles.pressed]}
    >
      <View style={styles.figures}>
        <Text numberOfLines={1} style={[styles.figure, styles.date]}>
          {textOf(record.fmd_order_date_format)}
        </Text>
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.65}
          style={[styles.figure, styles.price]}
        >
          {priceVisible && price !== '' && price + textOf(record.currency_symbol)}
        </Text>
        <Text
          numberOfLines={1}
          adjustsFontSizeToFit={true}
          minimumFontScale={0.65}
          style={[styles.figure, styles.quantity]}
        >
          {textOf(record.dml_sum_quantity)}
        </Text>
      </View>
      {buyer !== '' && (
        <Text numberOfLines={2} adjustsFontSizeToFit={true} minimumFontScale={0.9} style={styles.buyer}>
          {buyer}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * `growing` lets the content set the height up to the panel's maximum; `filling` stretches the
 * list over a height that is already locked.
 */
const styles = StyleSheet.create({
  panel: { maxHeight: MOST_HEIGHT, backgroundColor: normalColors.pageBgColor },
  growing: { flexGrow: 0 },
  filling: { flex: 1 },
  row: { minHeight: 42, justifyContent: 'center', paddingHorizontal: 12, paddingVertical: 6 },
  figures: { flexDirection: 'row', alignItems: 'center' },
  figure: { fontSize: 16, color: normalColors.emphasis },
  date: { flex: 1 },
  price: { width: 110, textAlign: 'center' },
  quantity: { width: 72, textAlign: 'right' },
  buyer: { marginTop: 2, fontSize: 13, color: normalColors.grayText },
  more: { height: 38, alignItems: 'center', justifyContent: 'center' },
  end: { paddingVertical: 10, fontSize: 13, textAlign: 'center', color: normalColors.grayText },
});
