/*
 * Supplies the shared change routine with the rules for the host's lines: how a line is keyed, how
 * an action moves price or discount, and what a quantity then costs.
 */
import type { BatchProduct } from '#/order/lines/orderItemConversions';
import type { BatchProductLine } from '../BatchCartLine';
import { type BatchAction, type BatchArithmetic, changeProducts } from '../batchActions';
import { buildCartLineKey } from './batchLines';

/** In floating point and without the cartons' pieces, as the host works out the same amounts. */
const arithmetic: BatchArithmetic = {
  buildCartLineKey,
  priceAfter({ price, discount }, action, value, digits) {
    switch (action) {
      case 'discount':
        return { price, discount: value };
      case 'price':
        return { price: value, discount };
      case 'add_price':
        // Rounding removes floating point remains: 1.1 + 2.2 is 3.3000000000000003 and becomes 3.3
        // at two digits.
        return { price: Number((price + value).toFixed(digits)), discount };
      case 'sub_price':
        // A cut larger than the price ends at 0: 5 less 8 is 0, not -3.
        return { price: Math.max(0, Number((price - value).toFixed(digits))), discount };
      default:
        return undefined;
    }
  },
  // A price of 10 with 15 % off, three times: 10 * 0.85 * 3 gives '25.50'.
  money: ({ price, discount }, quantity) => (price * (1 - discount / 100) * quantity).toFixed(2),
};

export function applyBatchAction(
  products: readonly BatchProduct[],
  action: BatchAction,
  productLines: readonly BatchProductLine[],
): BatchProduct[] {
  return changeProducts(products, action, productLines, arithmetic);
}
