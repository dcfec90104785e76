/*
 * Lists colour headers and size rows in one FlashList, telling them apart by the item's type. That
 * type picks the component, the recycling pool and the sticky positions, so the three must agree.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import type { ReactElement, Ref } from 'react';
import { StyleSheet } from 'react-native';
import { CartColorHeader } from './CartColorHeader';
import { CartSizeRow } from './CartSizeRow';
import type { CartGridItem } from './cartLayout';

interface Props {
  ref?: Ref<FlashListRef<CartGridItem>>;
  items: CartGridItem[];
  footer?: ReactElement;
  contentBottomInset?: number;
}

/** A product's sizes; the colour being read stays at the top. Figures reach their rows past the list. */
export function CartSkuGrid({ ref, items, footer, contentBottomInset = 0 }: Props) {
  // Sticky positions are indexes into items: color, size, size, color gives 0 and 3. The bottom
  // padding of 16 is left out when there are no items, but the caller's inset is kept.
  return (
    <FlashList
      ref={ref}
      data={items}
      renderItem={renderItem}
      keyExtractor={item => item.key}
      getItemType={item => item.type}
      stickyHeaderIndices={items.flatMap(({ type }, index) => (type === 'color' ? index : []))}
      stickyHeaderConfig={stickyHeaderConfig}
      maintainVisibleContentPosition={{ disabled: true }}
      ListFooterComponent={footer}
      showsVerticalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ paddingBottom: (items.length > 0 ? 16 : 0) + contentBottomInset }}
      style={styles.list}
    />
  );
}

/**
 * Kept outside the component so its identity survives a redraw. The header's own cell is hidden
 * while its sticky copy shows.
 */
const stickyHeaderConfig = { hideRelatedCell: true };

function renderItem({ item }: { item: CartGridItem }) {
  return item.type === 'color' ? (
    <CartColorHeader section={item.section} isTitleOnly={item.isTitleOnly} />
  ) : (
    <CartSizeRow row={item.row} />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
