import type { FlashListRef } from '@shopify/flash-list';
import { useEffect, useRef } from 'react';
import { type BatchRow, type BatchTab, isProductLine } from './batchSelection';

const SECOND_TRY = 100;

interface Options {
  tab: BatchTab;
  rows: readonly BatchRow[];
  /** Other lines begin at the top. */
  products: unknown;
  /** Comes to the top of the list whenever one of `wantedBy` changes. */
  wantedProductNo: string | undefined;
  wantedBy: object;
}

/** Where the lists of both tabs stand. Only one of them is drawn. */
export function useBatchListScroll({ tab, rows, products, wantedProductNo, wantedBy }: Options) {
  const list = useRef<FlashListRef<BatchRow>>(null);
  const offsets = useRef({ product: 0, sku: 0 });

  useEffect(() => {
    offsets.current = { product: 0, sku: 0 };
  }, [products]);

  useEffect(() => {
    const index = rows.findIndex(
      row => (isProductLine(row) || row.type === 'product_header') && row.product_no === wantedProductNo,
    );
    if (index < 0) return;
    const frame = requestAnimationFrame(() => {
      void list.current?.scrollToIndex({ index, animated: true });
    });
    return () => cancelAnimationFrame(frame);
    // The user may scroll on while lines are chosen.
  }, [wantedProductNo, wantedBy, tab, products]);

  return {
    list,
    onScroll(offset: number) {
      offsets.current[tab] = offset;
    },
    restore(next: BatchTab) {
      const offset = offsets.current[next];
      requestAnimationFrame(() => list.current?.scrollToOffset({ offset, animated: false }));
    },
    toTop() {
      offsets.current[tab] = 0;
      const scroll = () => list.current?.scrollToOffset({ offset: 0, animated: true });
      requestAnimationFrame(scroll);
      // The rows that the search had hidden come in meanwhile.
      setTimeout(scroll, SECOND_TRY);
    },
  };
}
