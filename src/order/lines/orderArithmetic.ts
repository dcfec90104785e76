import Decimal from 'decimal.js';
import { discountRemainingRate } from './discountPercent';

/** Exact for anything that an order holds. */
export const ExactDecimal = Decimal.clone({ precision: 60, rounding: Decimal.ROUND_HALF_UP });

/** The fields of a product configuration that decide about a typed quantity. */
export interface SaleQuantityRules {
  quantityDecimalPlaces: number;
  capabilityEnabled: boolean;
  capabilityDecimalPlaces: number;
  /** Only false lifts the rule that a carton line must make whole pieces. */
  requiresWholeSkuQuantity?: boolean;
}

/** Where a quantity comes from: typed with its capability, typed alone, or worked out by the system. */
export type QuantityValidationMode = 'specification-input' | 'quantity-input' | 'calculated';

/** Sums whole units of this size where that is exact, which it is for nearly every order. */
const UNITS = 1e8;
/** Below this a decimal text and its number tell each other apart. */
const EXACT_UNITS = 1e15;

export function sumOrderQuantities(values: readonly number[]): number {
  if (!values.every(Number.isFinite)) return values.reduce((sum, value) => sum + value, 0);
  return exactSum(values);
}

export function saleTotalQuantity(quantity: number, capability: number): number {
  return new ExactDecimal(quantity).times(capability).toNumber();
}

/** The translation key of what is wrong with a quantity; undefined when nothing is. */
export function saleQuantityError(
  quantity: number,
  capability: number,
  rules: SaleQuantityRules,
  mode: QuantityValidationMode = 'specification-input',
): 'numeric_format_error' | 'Box Amount Specs Error' | undefined {
  if (!Number.isFinite(quantity)) return 'numeric_format_error';
  if (mode !== 'calculated' && decimalPlacesOf(quantity) > rules.quantityDecimalPlaces) {
    return 'numeric_format_error';
  }
  if (rules.capabilityEnabled !== true) return undefined;
  if (!Number.isFinite(capability) || capability <= 0) return 'numeric_format_error';
  if (mode === 'specification-input' && decimalPlacesOf(capability) > rules.capabilityDecimalPlaces) {
    return 'numeric_format_error';
  }
  const needsWholePieces = rules.requiresWholeSkuQuantity !== false;
  return needsWholePieces && !new ExactDecimal(quantity).times(capability).isInteger()
    ? 'Box Amount Specs Error'
    : undefined;
}

/** What a line costs, unrounded. */
export function orderLineAmount(
  quantity: number,
  capability: number,
  price: number,
  discountPercent: number,
): number {
  return new ExactDecimal(quantity)
    .times(capability)
    .times(price)
    .times(discountRemainingRate(discountPercent))
    .toNumber();
}

export function orderPercentageAmount(amount: number, percent: number): number {
  return new ExactDecimal(amount).times(percent).dividedBy(100).toNumber();
}

/** Half goes away from zero. */
export function roundOrderAmount(amount: number, decimalPlaces: number): number {
  return new ExactDecimal(amount).toDecimalPlaces(decimalPlaces).toNumber();
}

export function sumOrderAmounts(amounts: readonly number[], decimalPlaces?: number): number {
  const sum = exactSum(amounts);
  return decimalPlaces === undefined ? sum : roundOrderAmount(sum, decimalPlaces);
}

function exactSum(values: readonly number[]): number {
  let units = 0;
  /** What whole units can't hold: further decimals, and all that outgrows them. */
  let rest: Decimal | undefined;
  for (const value of values) {
    const own = Math.round(value * UNITS);
    if (own / UNITS !== value || Math.abs(own) >= EXACT_UNITS) {
      rest = new ExactDecimal(value).plus(rest ?? 0);
      continue;
    }
    if (Math.abs(units + own) >= EXACT_UNITS) {
      rest = new ExactDecimal(units / UNITS).plus(rest ?? 0);
      units = 0;
    }
    units += own;
  }
  // Nearly every sum ends here, and a press on plus asks for many.
  return rest ? rest.plus(units / UNITS).toNumber() : units / UNITS;
}

function decimalPlacesOf(value: number): number {
  return new ExactDecimal(value).decimalPlaces();
}
