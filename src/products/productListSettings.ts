import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { firstConfigText } from '#/order/lines/configReading';
import type { OrderType } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from './ProductPriceDisplayConfig';
import { resolveProductPriceDisplayConfig } from './productPriceDisplay';

interface ProductListSettings {
  priceDisplay: ProductPriceDisplayConfig;
  /** Less stock than this is drawn as a warning. */
  inventoryWarningThreshold: number;
  /** Whose searches are kept: those of this user at this company. Empty while either is unknown. */
  historyScope: string;
}

export function productListSettings(
  { objectForNestedKeyPath: read, boolValueForNestedKeyPath: isOn, rawData }: AppFixedConfigSnapshot,
  orderType?: OrderType,
  /** In place of the company's. */
  currencySymbol?: string,
): ProductListSettings {
  const company = firstConfigText(read, ['login_user.sys_id', 'sys_id']);
  const user = firstConfigText(read, ['login_user.user_name', 'user_name']);
  const isMultiClient = rawData == null || isOn('config.multi_client', '1');
  const configured = resolveProductPriceDisplayConfig(read, isMultiClient, orderType);
  return {
    priceDisplay: { ...configured, currencySymbol: currencySymbol ?? configured.currencySymbol },
    inventoryWarningThreshold: Number(read('config.remind_value_storage')) || 0,
    historyScope: company !== '' && user !== '' ? `${company}:${user}` : '',
  };
}
