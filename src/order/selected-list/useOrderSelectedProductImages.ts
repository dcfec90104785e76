import { startTransition, useEffect, useState } from 'react';
import { useAppBridge } from '#/bridge/useAppBridge';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import {
  applyOrderSelectedProductImages,
  buildOrderProductImagesSql,
  type ProductGalleryRow,
  pictureProductIds,
} from './selectedProductImages';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

interface LoadedPictures {
  /** The products that were asked for. */
  key: string;
  rows: ProductGalleryRow[];
}

/** The model with the pictures of the local gallery, as soon as they are there. */
export function useOrderSelectedProductImages(model: OrderSelectedProductsModel): OrderSelectedProductsModel {
  const bridge = useAppBridge();
  const [loaded, setLoaded] = useState<LoadedPictures>();
  const key = JSON.stringify(pictureProductIds(model));

  useEffect(() => {
    const productIds: string[] = JSON.parse(key);
    if (productIds.length === 0) return;
    let isWanted = true;
    const { sql, params } = buildOrderProductImagesSql(productIds);
    bridge.executeSql({ sql, bindings: params }, { scene: 'order-selected-product-images' }).then(
      answer => {
        if (!isWanted) return;
        const rows = normalizeSqlRows(answer);
        // In pieces: while tags are read, pictures are loaded anew several times a second.
        startTransition(() => setLoaded({ key, rows }));
      },
      // The list is complete without pictures.
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [bridge, key]);

  return loaded?.key === key ? applyOrderSelectedProductImages(model, loaded.rows) : model;
}
