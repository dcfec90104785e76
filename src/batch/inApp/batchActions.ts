/*
 * Supplies the shared change routine with the rules for the lines of an order: how a line is
 * keyed, how an action moves price or discount in exact decimals, and what a quantity then costs.
 * Where an action yields no new price or discount, the answer is undefined.
 */
import { discountRemainingRate, normalizeDiscountPercent } from '#/order/lines/discountPercent';
import { ExactDecimal } from '#/order/lines/orderArithmetic';
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import { saleProductQuantityMultiplier } from '#/order/lines/productConfig';
import type { BatchProductLine } from '../BatchCartLine';
import { type BatchAction, type BatchArithmetic, changeProducts } from '../batchActions';
import { buildCartLineKey } from './batchLines';

/** In exact decimals; a carton costs as much as its pieces. */
const arithmetic: BatchArithmetic = {
  buildCartLineKey,
  priceAfter({ price, discount }, action, value, digits) {
    // 0.1 plus 0.2 is exactly 0.3 here. Cuts use it too, with the amount negated.
    const moved = (amount: number) => new ExactDecimal(price).plus(amount).toDecimalPlaces(digits).toNumber();
    switch (action) {
      case 'discount':
        // NaN fails both comparisons, so it gives no result either.
        return value >= 0 && value <= 100
          ? { price, discount: normalizeDiscountPercent(value, digits) }
          : undefined;
      case 'price':
        return { price: value, discount };
      case 'add_price':
        return { price: moved(value), discount };
      case 'sub_price':
        // A cut larger than the price ends at 0.
        return { price: Math.max(0, moved(-value)), discount };
      default:
        return undefined;
    }
  },
  // Rounded once, at the end: price 2, a remaining rate of 0.9, quantity 3 and a multiplier of 12
  // give '64.80'.
  money: ({ price, discount }, quantity, { capability, dml_capability }) =>
    new ExactDecimal(price)
      .times(discountRemainingRate(discount))
      .times(quantity)
      .times(saleProductQuantityMultiplier(capability ?? dml_capability))
      .toDecimalPlaces(2)
      .toFixed(2),
};

export function applyBatchAction(
  products: readonly BatchProduct[],
  action: BatchAction,
  productLines: readonly BatchProductLine[],
): BatchProduct[] {
  return changeProducts(products, action, productLines, arithmetic);
}
