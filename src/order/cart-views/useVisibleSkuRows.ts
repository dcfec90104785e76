import { useState } from 'react';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { useLiveCart } from '#/order/cart/useLiveCart';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuRow } from '#/order/lines/skuRow';
import { visibleSkuRowsForStockConfig } from '#/order/lines/skuRows';
import { reusingList } from '#/utils/reusingList';

interface VisibleSkuRows {
  /** The same list until another row comes or goes. */
  visibleRows: SkuRow[];
  /** What is on screen stays there until another warehouse is chosen, sold out or not. */
  keepVisibleRows: () => void;
}

/** The rows of the product in the cart, without those that have no stock unless `showsAllRows`. */
export function useVisibleSkuRows(live: LiveCart, showsAllRows: boolean): VisibleSkuRows {
  const warehouseId = useLiveCart(live, cart => cart.selectedWarehouseId);
  const [kept, setKept] = useState<{ warehouseId: string; skuKeys: SkuKey[] }>();
  const keptKeys = kept?.warehouseId === warehouseId ? kept.skuKeys : undefined;
  const [reuse] = useState(() => reusingList<SkuRow>());
  const visibleRows = useLiveCart(live, ({ activeProduct }) => {
    const { skuRows = [], skuQuantities = {} } = activeProduct ?? {};
    return reuse(visibleSkuRowsForStockConfig(skuRows, skuQuantities, showsAllRows, keptKeys));
  });
  return {
    visibleRows,
    keepVisibleRows: () => setKept({ warehouseId, skuKeys: visibleRows.map(({ key }) => key) }),
  };
}
