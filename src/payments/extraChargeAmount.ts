/*
 * Proposes the amount of an extra charge from the goods it is charged on. The two summing
 * functions leave out lines that are not sold and supply the goods' amount and quantity that
 * `calcExtraChargeAmount` takes. The settings of a fee may be numbers or texts.
 */
import type { OrderItem } from '#/order/lines/OrderItem';
import {
  ExactDecimal,
  orderPercentageAmount,
  roundOrderAmount,
  sumOrderAmounts,
  sumOrderQuantities,
} from '#/order/lines/orderArithmetic';
import { moneyDecimalPlaces } from '#/order/lines/orderTotals';
import { numberValue } from '#/order/lines/orderValueHelpers';
import type { ExtraChargeOption } from './extraChargeOptions';

type Lines = readonly Pick<OrderItem, 'amount' | 'quantity'>[];

/** Returned goods bear no fees. */
export function salesOrderExtraChargeProductAmount(items: Lines): number {
  return sumOrderAmounts(soldLines(items).map(({ amount }) => amount));
}

export function salesOrderExtraChargeQuantity(items: Lines): number {
  return sumOrderQuantities(soldLines(items).map(({ quantity }) => quantity));
}

/** What a kind of fee comes to for these goods; the user may change it. */
export function calcExtraChargeAmount(
  { billingMethod, billingMethodInfo }: Pick<ExtraChargeOption, 'billingMethod' | 'billingMethodInfo'>,
  productAmount: number,
  totalQuantity: number,
): number {
  const setting = (name: string) => numberValue(billingMethodInfo[name]);
  const cap = setting('capped_amount');
  // 0 and -1 both mean that there is no cap.
  const capped = (amount: number) => (cap === 0 || cap === -1 ? amount : Math.min(amount, cap));

  let amount = 0;
  if (billingMethod === '1') {
    // -1 switches the free limit off. A missing limit reads as 0, so goods of 0 or more are then
    // free of the fee.
    const free = setting('free_of_surcharge');
    amount = free !== -1 && productAmount >= free ? 0 : setting('money');
  } else if (billingMethod === '2') {
    amount = capped(orderPercentageAmount(productAmount, setting('percentage')));
  } else if (billingMethod === '3') {
    const step = setting('quantity');
    // A step that is begun counts in full: 25 pieces in steps of 12 make 3 steps. The check keeps
    // a step of 0 from being a divisor.
    const steps = step > 0 ? new ExactDecimal(totalQuantity).dividedBy(step).ceil() : new ExactDecimal(0);
    amount = capped(steps.times(setting('money')).toNumber());
  }
  // An unknown method ends here with 0.
  return roundOrderAmount(amount, moneyDecimalPlaces());
}

function soldLines(items: Lines): Lines {
  return items.filter(({ quantity }) => quantity > 0);
}
