import { useEffect, useEffectEvent } from 'react';
import { fetchDefaultInstockWarehouse } from '#/instock-lookups/instockLookups';
import { followOrderChoice } from '#/order/form/orderChoices';
import type { WarehouseAccess } from './newInstockSettings';

interface Options extends WarehouseAccess {
  /** Off while the user means another one. */
  isWanted: boolean;
  /** The chosen one or, without any, that of the order or the company; empty for the one that is marked as default. */
  warehouseId: string;
  onFound: (warehouse: { id: string; name: string }) => void;
}

/** Keeps the stock-in in a warehouse that the user may use; there is none where the wanted one isn't his. */
export function useDefaultWarehouse({ isWanted, warehouseId, userId, multiStorage, onFound }: Options): void {
  const tell = useEffectEvent(onFound);
  useEffect(() => {
    if (!isWanted) return;
    let isCurrent = true;
    followOrderChoice(
      fetchDefaultInstockWarehouse(warehouseId, userId, multiStorage).then(
        found => isCurrent && tell({ id: found?.id ?? '', name: found?.value ?? '' }),
        error => console.error('[NewInstock] fetch default warehouse failed:', error),
      ),
    );
    return () => {
      isCurrent = false;
    };
  }, [isWanted, warehouseId, userId, multiStorage]);
}
