import { trimmedText } from '#/utils/textOf';
import { type ConfigReader, isOneSwitch } from './configReading';
import type { OrderType } from './saleInfo';

/** Whose warehouses an order's stock comes from; undefined for all of them, null for a user who has none. */
export function orderInventoryUserId(
  orderType: OrderType | undefined,
  read: ConfigReader,
): string | null | undefined {
  const several = isOneSwitch(read('config.multi_storage') ?? read('multi_storage'));
  return orderType === 'pre-order' || !several ? undefined : inventoryUserIdFromConfig(read);
}

export function inventoryUserIdFromConfig(read: ConfigReader): string | null {
  const userId = read('config.login_user.user_id') ?? read('login_user.user_id');
  const text = typeof userId === 'string' || typeof userId === 'number' ? trimmedText(userId) : '';
  return /^[1-9]\d*$/.test(text) ? text : null;
}
