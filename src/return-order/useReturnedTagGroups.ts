import { useEffect, useState } from 'react';
import { useAppBridge } from '#/bridge/useAppBridge';
import { resolveProductImageFileUrl } from '#/config/productImageUrls';
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import type { ImportedGroup } from '#/import-association/associationRecords';
import { salesOrderRfidExceptionsToImportedGroups } from '#/import-association/soldTagGroups';
import type { SoldEpcException } from '#/order/draft/rfidExceptions';
import { distinctTexts } from '#/order/lines/orderTexts';
import {
  buildOrderProductImagesSql,
  type ProductGalleryRow,
  selectSalesProductImage,
} from '#/order/selected-list/selectedProductImages';
import { groupedBy } from '#/utils/groupedBy';
import { trimmedText } from '#/utils/textOf';

/** Tags that came back already, by the order that took them, with the pictures of their colours. */
export function useReturnedTagGroups(
  exceptions: readonly SoldEpcException[],
  isShown: boolean,
): readonly ImportedGroup[] {
  const { executeSql } = useAppBridge();
  const [loaded, setLoaded] = useState<{ key: string; rows: ProductGalleryRow[] }>();
  const key = isShown ? JSON.stringify(distinctTexts(exceptions.map(tag => tag.productId)).sort()) : '[]';

  useEffect(() => {
    const productIds: string[] = JSON.parse(key);
    if (productIds.length === 0) return;
    let isWanted = true;
    const { sql, params } = buildOrderProductImagesSql(productIds);
    executeSql({ sql, bindings: params }, { scene: 'return-order-rfid-exception-images' }).then(
      answer => {
        if (isWanted) setLoaded({ key, rows: normalizeSqlRows(answer) });
      },
      // The goods can be told by their names.
      () => {},
    );
    return () => {
      isWanted = false;
    };
  }, [executeSql, key]);

  if (!isShown) return [];
  const pictures = groupedBy(loaded?.key === key ? loaded.rows : [], row => trimmedText(row.relation_id));
  return salesOrderRfidExceptionsToImportedGroups(exceptions).map(group => ({
    ...group,
    products: group.products.map(product => ({
      ...product,
      linkedImageUrl: undefined,
      colors: product.colors.map(color => {
        const own = pictures.get(trimmedText(product.linkedProductId)) ?? [];
        const picture = selectSalesProductImage(own, trimmedText(color.linkedColorId));
        return { ...color, linkedImageUrl: resolveProductImageFileUrl(picture?.file_url) || undefined };
      }),
    })),
  }));
}
