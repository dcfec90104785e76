/*
 * Works out one price and one discount for a whole product from its single rows. The keys of rows
 * with a quantity are collected first; each then gives a price and a discount, its own or the
 * product's, and frequentValue picks from both lists with the choosers.
 */
import { frequentValue } from '#/order/lines/frequentValue';
import type { SaleInfo, SaleInfoChooser } from '#/order/lines/saleInfo';
import type { SkuKey } from '#/order/lines/skuKeys';
import type { SkuQuantities } from '#/order/lines/skuQuantities';
import type { SkuRow } from '#/order/lines/skuRow';

/** A product's sale information with the price and discount that most of its rows with a quantity have. */
export function saleInfoForActiveSkuRows(
  saleInfo: SaleInfo,
  skuRows: readonly Pick<SkuRow, 'key'>[],
  skuQuantities: SkuQuantities,
  skuPrices: Record<SkuKey, number>,
  skuDiscounts: Record<SkuKey, number>,
  choosePrice: SaleInfoChooser = Math.max,
  chooseDiscount: SaleInfoChooser = Math.min,
): SaleInfo {
  // Negative quantities count too, and a key without an entry counts as 0. With no key left, the
  // same saleInfo object is returned.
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
