import type { CartonSpecificationFailure } from '#/order/cart/OrderProductCart';
import { ExactDecimal, saleQuantityError } from '#/order/lines/orderArithmetic';

export interface CartonRules {
  capabilityDecimalPlaces: number;
  quantityDecimalPlaces: number;
  /** Only false allows cartons that don't make whole pieces. */
  requiresWholeSkuQuantity?: boolean;
}

/** Whether this is a number, or can become one with further keys. */
export function isCartonNumber(text: string, decimalPlaces: number): boolean {
  const fraction = decimalPlaces > 0 ? `(?:\\.\\d{0,${decimalPlaces}})?` : '';
  return new RegExp(`^(?:0|[1-9]\\d{0,${decimalPlaces > 0 ? 8 : 7}})?${fraction}$`).test(text);
}

/** What is wrong with a carton of so many pieces, so many times. */
export function cartonSpecificationError(
  capability: string,
  quantity: string,
  rules: CartonRules,
): string | undefined {
  if (capability === '') return `${t('Quantity per box')}: ${t('Can not be empty')}`;
  if (!(Number(capability) > 0) || !(Number(quantity) >= 0)) return t('Box Amount Specs Error');
  if (!isCartonNumber(capability, rules.capabilityDecimalPlaces)) return t('numeric_format_error');
  const error = saleQuantityError(Number(quantity), Number(capability), {
    ...rules,
    capabilityEnabled: true,
  });
  return error && t(error);
}

export function cartonFailureText(failure: CartonSpecificationFailure): string {
  if (failure === 'duplicate') return t('Duplicate specification');
  return failure === 'invalid-capability' ? t('Box Amount Specs Error') : t('request_failed');
}

/** The pieces that are left for the other part; undefined when the carton can't be split so. */
export function otherCartonPart(whole: number, part: string, decimalPlaces: number): number | undefined {
  const pieces = Number(part);
  if (!(pieces > 0 && pieces < whole)) return undefined;
  return new ExactDecimal(whole).minus(pieces).toDecimalPlaces(decimalPlaces).toNumber();
}
