import { useState } from 'react';
import { emptyOrderSaleHistoryResult, fetchProductSaleHistoryPage } from '#/order/cart/orderSaleHistoryApi';
import type {
  OrderSaleHistoryResult,
  ProductSaleHistoryContext,
  SaleHistoryRecord,
} from '#/order/cart/saleHistory';
import { trimmedText } from '#/utils/textOf';
import { withFurtherPage } from './saleHistoryRows';

interface Options {
  enabled: boolean;
  productId: string;
  context: ProductSaleHistoryContext;
  /** The first page, which the cart gets with the product's price. Another object is another history. */
  initialResult: OrderSaleHistoryResult | undefined;
}

interface OrderSaleHistory {
  available: boolean;
  items: readonly SaleHistoryRecord[];
  pageInfo: OrderSaleHistoryResult['pageInfo'];
  loading: boolean;
  loadingMore: boolean;
  hasMore: boolean;
  canLoadMore: boolean;
  loadMore: () => Promise<void>;
}

/** What the customer bought of a product before. */
export function useOrderSaleHistory({
  enabled,
  productId,
  context,
  initialResult,
}: Options): OrderSaleHistory {
  const [further, setFurther] = useState<{
    first: OrderSaleHistoryResult;
    result: OrderSaleHistoryResult;
    loading: boolean;
  }>();
  const isWanted = enabled && trimmedText(productId) !== '' && trimmedText(context.clientId) !== '';
  const first = (isWanted && initialResult) || emptyOrderSaleHistoryResult;
  const own = further?.first === first ? further : undefined;
  const result = own?.result ?? first;
  const available = result.items.length > 0;
  // Some servers leave the first page without its number.
  const pageInfo = { ...result.pageInfo, nowPage: result.pageInfo.nowPage || Number(available) };
  const loadingMore = own?.loading ?? false;
  const hasMore = available && pageInfo.totalPages > pageInfo.nowPage;
  const canLoadMore = hasMore && !loadingMore;

  async function loadMore() {
    if (!canLoadMore) return;
    const shown = { items: result.items, pageInfo };
    setFurther({ first, result: shown, loading: true });
    const page = await fetchProductSaleHistoryPage(productId, context, pageInfo.nowPage + 1);
    // Another product may have come on screen, and be loading pages of its own.
    setFurther(now =>
      now?.first === first ? { first, result: withFurtherPage(shown, page), loading: false } : now,
    );
  }

  return {
    available,
    items: result.items,
    pageInfo,
    loading: false,
    loadingMore,
    hasMore,
    canLoadMore,
    loadMore,
  };
}
