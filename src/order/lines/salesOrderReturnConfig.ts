import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import { type ConfigReader, firstSetValue, readFixedConfig } from './configReading';
import type { OrderItem } from './OrderItem';
import { textValue } from './orderValueHelpers';

/** Sales that carry returned goods as lines with a quantity below zero. */

/** "1": returned goods may be sold again, "2": not. */
export type ReturnAvailability = '1' | '2';

export function salesOrderNegativeQuantityEnabled(read: ConfigReader = readFixedConfig): boolean {
  return trimmedText(saleSetting(read, 'sale_with_return', ['config.sale'])) === '1';
}

/** Whether the user chooses; where tags are read the goods speak for themselves. */
export function salesOrderReturnAvailabilityEnabled(read: ConfigReader = readFixedConfig): boolean {
  const rfid = firstSetValue(read, ['config.sale.is_open_rfid', 'sale.is_open_rfid']);
  return salesOrderNegativeQuantityEnabled(read) && trimmedText(rfid) === '0';
}

export function salesOrderDefaultReturnAvailability(
  read: ConfigReader = readFixedConfig,
): ReturnAvailability {
  const setting = saleSetting(read, 'return_order_is_available', ['config.sale', 'sale']);
  return trimmedText(setting) === '1' ? '1' : '2';
}

/** Undefined for a line that is no return. */
export function salesOrderReturnAvailabilityForItem(
  line: Pick<OrderItem, 'quantity' | 'is_use' | 'isUse'>,
  read: ConfigReader = readFixedConfig,
): ReturnAvailability | undefined {
  if (!(line.quantity < 0) || !salesOrderNegativeQuantityEnabled(read)) return undefined;
  if (!salesOrderReturnAvailabilityEnabled(read)) return '2';
  return orderItemReturnAvailability(line, salesOrderDefaultReturnAvailability(read));
}

export function orderItemReturnAvailability(
  line: Pick<OrderItem, 'is_use' | 'isUse'>,
  fallback: ReturnAvailability,
): ReturnAvailability {
  const own = textValue(line.is_use) || textValue(line.isUse);
  return own === '1' || own === '2' ? own : fallback;
}

/** By its paths, else out of the first of the sections that is a record. */
function saleSetting(read: ConfigReader, name: string, sections: readonly string[]): unknown {
  const setting = firstSetValue(read, [`config.sale.${name}`, `sale.${name}`, name]);
  return setting ?? sections.map(read).find(isRecord)?.[name];
}
