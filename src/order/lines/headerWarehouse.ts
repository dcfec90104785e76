/*
 * Finds the warehouse a pressed group stands for, tells which cart lines belong to it, and fills
 * in a line's missing location. The id is resolved first, then handed as the header id to matching
 * and filling, where an empty string means that none was found. Ids, numbers and names are
 * compared as trimmed text, and blank ones never count as equal.
 */
import { trimmedText } from '#/utils/textOf';
import type { OrderItem } from './OrderItem';

/** Pressing a product group opens its lines in the cart, in the warehouse that the group stands for. */

export interface PressedProductGroup {
  items: readonly OrderItem[];
  warehouseId?: string;
  warehouseNo?: string;
  warehouseName?: string;
}

export interface WarehouseEntry {
  id: string;
  warehouseNo?: string;
  warehouseName?: string;
}

type Located = Pick<OrderItem, 'warehouseId' | 'warehouseNo' | 'warehouseName'>;

export function resolveHeaderWarehouseId(
  group: PressedProductGroup,
  warehouses: readonly WarehouseEntry[],
): string {
  // The group's own location goes first; only when that yields no id does the last line that
  // carries one decide.
  return (
    warehouseIdOf(group, warehouses) ||
    trimmedText(group.items.findLast(line => trimmedText(line.warehouseId) !== '')?.warehouseId)
  );
}

export function orderItemMatchesHeaderWarehouse(
  line: OrderItem,
  group: PressedProductGroup,
  headerId: string,
  warehouses: readonly WarehouseEntry[] = [],
): boolean {
  // A group without any location restricts nothing, so every line matches.
  if (headerId === '' && isBlank(group.warehouseNo) && isBlank(group.warehouseName)) return true;
  // One agreeing id, number or name is enough. A line with no location at all also belongs, and
  // gets its warehouse from orderItemWithHeaderWarehouse.
  return (
    (headerId !== '' && headerId === warehouseIdOf(line, warehouses)) ||
    sameText(group.warehouseNo, line.warehouseNo) ||
    sameText(group.warehouseName, line.warehouseName) ||
    [line.warehouseId, line.warehouseNo, line.warehouseName].every(isBlank)
  );
}

export function orderItemWithHeaderWarehouse(
  line: OrderItem,
  group: PressedProductGroup,
  headerId: string,
  warehouses: readonly WarehouseEntry[],
): OrderItem {
  const header = warehouses.find(warehouse => warehouse.id === headerId);
  // The old location fields are taken off first; otherwise a blank one would survive in the rest
  // when no source fills it.
  const { warehouseId: _id, warehouseNo: _no, warehouseName: _name, ...rest } = line;
  const located = {
    warehouseId: trimmedText(line.warehouseId) || headerId,
    warehouseNo: trimmedText(line.warehouseNo) || trimmedText(group.warehouseNo) || header?.warehouseNo,
    warehouseName:
      trimmedText(line.warehouseName) || trimmedText(group.warehouseName) || header?.warehouseName,
  };
  return { ...rest, ...Object.fromEntries(Object.entries(located).filter(([, text]) => text)) };
}

/** By its id, else by the number or name that the list knows. */
function warehouseIdOf(located: Located, warehouses: readonly WarehouseEntry[]): string {
  const known = warehouses.find(
    warehouse =>
      sameText(located.warehouseNo, warehouse.warehouseNo) ||
      sameText(located.warehouseName, warehouse.warehouseName),
  );
  return trimmedText(located.warehouseId) || (known?.id ?? '');
}

function sameText(a: unknown, b: unknown): boolean {
  // Without the blank check, a group and a line that both lack a name would match.
  return !isBlank(a) && trimmedText(a) === trimmedText(b);
}

function isBlank(value: unknown): boolean {
  return trimmedText(value) === '';
}
