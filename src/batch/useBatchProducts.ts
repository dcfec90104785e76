import { useEffect, useState } from 'react';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { showToast } from '#/store/showToast';
import type { PicPath } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { getProductBatchOperationProducts } from './batchHost';
import { normalizeCartProducts, parseRouteProducts } from './batchProducts';

export interface BatchSources {
  getProducts?: () => unknown;
  products?: unknown;
  /** Under which the host keeps them. */
  productPayloadKey?: string;
}

/** With any change of these the lines are read anew. */
interface Surroundings {
  apiUrl?: string;
  picPath?: PicPath;
  configuration?: object;
}

/** The lines of the first source that has any; undefined until that is known. */
export function useBatchProducts(
  { getProducts, products: given, productPayloadKey }: BatchSources,
  { apiUrl, picPath, configuration }: Surroundings = {},
): readonly BatchProduct[] | undefined {
  const t = useTranslate();
  const [products, setProducts] = useState<readonly BatchProduct[]>();
  useEffect(() => {
    let isWanted = true;
    void readSources({ getProducts, products: given, productPayloadKey }).then(found => {
      if (!isWanted) return;
      if (!found) showToast(t('missing_detail_data'), 1200);
      setProducts(found ? normalizeCartProducts(found) : []);
    });
    return () => {
      isWanted = false;
    };
    // A change of the language is no reason to read them again.
  }, [getProducts, given, productPayloadKey, apiUrl, picPath, configuration]);
  return products;
}

async function readSources(sources: BatchSources): Promise<readonly unknown[] | undefined> {
  const { getProducts, products, productPayloadKey } = sources;
  const readers = [
    () => typeof getProducts === 'function' && getProducts(),
    () => products,
    () =>
      typeof productPayloadKey === 'string' &&
      productPayloadKey !== '' &&
      getProductBatchOperationProducts(productPayloadKey),
  ];
  for (const read of readers) {
    try {
      const found = parseRouteProducts(await read());
      if (found.length > 0) return found;
    } catch (error) {
      // The next source may have them.
      console.warn('[BatchOperation] lines', error);
    }
  }
  return undefined;
}
