import type { FlashListRef } from '@shopify/flash-list';
import { type RefObject, useEffect, useRef } from 'react';
import type { SaleDetailRow } from './buildSaleDetailRows';

const SECOND_TRY = 120;

/** Brings a product to the top once its order is shown; afterwards the list is the user's. */
export function useScrollToProduct(
  list: RefObject<FlashListRef<SaleDetailRow> | null>,
  rows: readonly SaleDetailRow[],
  productId: string,
): void {
  const isDone = useRef(false);
  useEffect(() => {
    if (productId === '' || isDone.current || rows.length === 0) return;
    isDone.current = true;
    const index = productIndex(rows, productId);
    if (index < 0) return;
    const scroll = async (animated: boolean) => list.current?.scrollToIndex({ index, animated });
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        scroll(true).catch(() => {
          // The list had yet to measure its rows. A second failure leaves it where it is.
          setTimeout(() => scroll(false).catch(() => {}), SECOND_TRY);
        });
      }),
    );
  }, [list, rows, productId]);
}

/** Of its heading, where that stands right above it. */
export function productIndex(rows: readonly SaleDetailRow[], productId: string): number {
  const index = rows.findIndex(row => 'product_id' in row && row.product_id === productId);
  return rows[index - 1]?.type === 'product_header' ? index - 1 : index;
}
