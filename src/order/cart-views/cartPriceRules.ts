import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { textValue } from '#/order/lines/orderValueHelpers';
import type { OrderType } from '#/order/lines/saleInfo';
import { fixedConfigFlag } from './cartLayout';

export interface CartPriceRules {
  canEditDiscount: boolean;
  discountVisible: boolean;
  /** Where the device keeps whether this user hides the prices of others; none where there are no such prices. */
  referencePriceVisibilityKey?: string;
}

/** What a user may see and change of a product's price. */
export function cartPriceRules(
  config: Pick<AppFixedConfigSnapshot, 'rawData' | 'objectForNestedKeyPath' | 'boolValueForNestedKeyPath'>,
  orderType: OrderType,
  priceVisible: boolean,
): CartPriceRules {
  const read = config.objectForNestedKeyPath;
  const hasPrices = orderType === 'sales-order' || orderType === 'return-order';
  const discountSwitch =
    orderType === 'stock-in-order' ? 'instock.show_discount_money' : 'sale.sale_client_count_money';
  const canEditDiscount =
    config.rawData === undefined || fixedConfigFlag(config.boolValueForNestedKeyPath, discountSwitch);
  const seesDiscounts =
    priceVisible ||
    (hasPrices &&
      ['login_user.role_price', 'config.login_user.role_price'].some(path => hasRole2(read(path))));
  const systemId = textValue(read('login_user.sys_id') ?? read('sys_id'));
  const userId = textValue(read('config.login_user.user_id') ?? read('login_user.user_id'));
  return {
    canEditDiscount,
    discountVisible: canEditDiscount && seesDiscounts,
    ...(hasPrices &&
      systemId &&
      userId && {
        referencePriceVisibilityKey: `reference_price_hidden_${JSON.stringify([systemId, userId])}`,
      }),
  };
}

/** A list of roles, or a text with their digits. */
function hasRole2(roles: unknown): boolean {
  if (typeof roles === 'string') return roles.includes('2');
  return Array.isArray(roles) && roles.some(role => String(role) === '2');
}
