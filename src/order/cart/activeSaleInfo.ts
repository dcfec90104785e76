import { frequentValue } from '#/order/lines/frequentValue';
import type { OrderType, SaleInfo } from '#/order/lines/saleInfo';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';

type Choose = (a: number, b: number) => number;

/** Between equally frequent prices and discounts the one in the company's favour counts. */
export function saleInfoChoosers(orderType: OrderType): [choosePrice: Choose, chooseDiscount: Choose] {
  return orderType === 'return-order' ? [Math.min, Math.max] : [Math.max, Math.min];
}

/** A product's sale information with the price and discount that most of its rows with a quantity have. */
export function saleInfoForActiveSkuRows(
  saleInfo: SaleInfo,
  skuRows: readonly Pick<SkuRow, 'key'>[],
  skuQuantities: SkuQuantities,
  skuPrices: Record<SkuKey, number>,
  skuDiscounts: Record<SkuKey, number>,
  choosePrice: Choose = Math.max,
  chooseDiscount: Choose = Math.min,
): SaleInfo {
  const keys = skuRows.filter(({ key }) => (skuQuantities[key] ?? 0) !== 0).map(({ key }) => key);
  if (keys.length === 0) return saleInfo;
  const prices = keys.map(key => skuPrices[key] ?? saleInfo.price);
  const discounts = keys.map(key => skuDiscounts[key] ?? saleInfo.discountPercent);
  return {
    ...saleInfo,
    price: frequentValue(prices, choosePrice) ?? saleInfo.price,
    discountPercent: frequentValue(discounts, chooseDiscount) ?? saleInfo.discountPercent,
  };
}
