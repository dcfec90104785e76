/*
 * Turns the JSON texts of the screen's parameters into a default warehouse and a list of lock
 * records. A text that is absent, empty or unparsable counts as not given, so a bad parameter
 * leads to no warehouse or an empty list instead of an exception.
 */
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { StocktakingWarehouse } from './createStocktaking';
import { type ProductLockRecord, readLockRecords } from './stocktakingServer';

/** What the host hands over when it opens the screen, as texts of JSON. */
export interface StocktakingParams {
  defaultWarehouseJson?: string;
  lockedProductListJson?: string;
}

export function readDefaultWarehouse({
  defaultWarehouseJson,
}: StocktakingParams): StocktakingWarehouse | undefined {
  const warehouse = parsed(defaultWarehouseJson);
  if (!isRecord(warehouse)) return undefined;
  const [id, value] = [trimmedText(warehouse.id), trimmedText(warehouse.value)];
  // An id without a value, or a value without an id, gives no default at all.
  return id === '' || value === '' ? undefined : { id, value };
}

export function readLockedProducts(lockedProductListJson: string | undefined): ProductLockRecord[] {
  return readLockRecords(parsed(lockedProductListJson));
}

function parsed(json: string | undefined): unknown {
  if (!json) return undefined;
  try {
    return JSON.parse(json);
  } catch {
    console.warn('[Stocktaking] unreadable parameter:', json);
    return undefined;
  }
}
