import { useEffect, useEffectEvent, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { buildProductFitSql, type ProductFit, parseProductFit } from '#/order/cart/productFit';

interface CartProductFit {
  /** False until the product's pack is known: its list isn't to be laid out twice. */
  isReady: boolean;
  productFit?: ProductFit;
  /** Colours or sizes have changed. */
  reload: () => void;
}

/** The pack of a product; without an id there is nothing to wait for. */
export function useCartProductFit(productId: string | undefined): CartProductFit {
  const { executeSql } = useAppNativeChannel();
  const [known, setKnown] = useState<{ productId: string; productFit?: ProductFit }>();
  const [reloads, setReloads] = useState(0);
  const read = useEffectEvent(async (id: string) => {
    const { sql, params } = buildProductFitSql(id);
    const answer = await executeSql(sql, params, { scene: 'order-product-cart-product-fit' });
    return parseProductFit(normalizeSqlRows(answer)[0]?.fit);
  });
  useEffect(() => {
    void reloads;
    if (productId === undefined) return;
    let isWanted = true;
    const take = (productFit?: ProductFit) => {
      if (isWanted) setKnown({ productId, productFit });
    };
    // A product can be sold without its pack.
    read(productId).then(take, () => take());
    return () => {
      isWanted = false;
    };
  }, [productId, reloads]);

  const isReady = productId === undefined || known?.productId === productId;
  return {
    isReady,
    productFit: isReady && productId !== undefined ? known?.productFit : undefined,
    reload: () => setReloads(count => count + 1),
  };
}
