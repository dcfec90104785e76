import { useEffect, useState } from 'react';
import type { ConfigReader } from '#/order/lines/configReading';
import { inventoryUserIdFromConfig } from '#/order/lines/inventoryUser';
import { buildWarehouseListSql } from '#/order/lines/productSql';
import { readLocalRows } from '#/order/lines/runLocalSql';

/** False until it is known. Who sees one warehouse alone needn't be told its name. */
export function useSeesSeveralWarehouses(isWanted: boolean, read: ConfigReader): boolean {
  const userId = inventoryUserIdFromConfig(read);
  const [seesSeveral, setSeesSeveral] = useState(false);
  useEffect(() => {
    if (!isWanted) return;
    let isCurrent = true;
    countWarehouses(userId)
      .then(count => {
        if (isCurrent) setSeesSeveral(count > 1);
      })
      .catch(error => console.warn('[ReturnOrderDetail] Failed to load authorized warehouses', error));
    return () => {
      isCurrent = false;
      setSeesSeveral(false);
    };
  }, [isWanted, userId]);
  return seesSeveral;
}

async function countWarehouses(inventoryUserId: string | null): Promise<number> {
  const rows = await readLocalRows(
    buildWarehouseListSql(inventoryUserId),
    { inventoryUserId },
    { scene: 'return-order-detail-warehouses' },
  );
  return rows.length;
}
