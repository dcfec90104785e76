/*
 * Sets one digit limit for quantities and shares it between the number pad's rules, a check on
 * finished numbers and the message text; a separate helper sizes a quantity's text.
 */
import type { NumberInputMessages, NumberInputRules } from './useNumberInputPanel';

/** Before the point. */
export const SKU_QUANTITY_MAX_DIGITS = 8;

export function skuQuantityNumberInputConfig(
  allowNegative: boolean,
  decimalPlaces: number,
): { rules: NumberInputRules; messages: NumberInputMessages } {
  return {
    rules: { allowNegative, decimalPlaces, maxIntegerDigits: SKU_QUANTITY_MAX_DIGITS },
    messages: {
      maxIntegerDigitsExceeded: skuQuantityMaxDigitsMessage(),
      negativeNotAllowed: t('quantity_cannot_be_negative'),
    },
  };
}

export function skuQuantityExceedsMaxDigits(quantity: number): boolean {
  // With 8 digits the limit is 100000000: 99999999.5 passes, 100000000 does not, in either sign.
  return !Number.isFinite(quantity) || Math.abs(quantity) >= 10 ** SKU_QUANTITY_MAX_DIGITS;
}

export function skuQuantityMaxDigitsMessage(): string {
  return t('quantity_max_digits_exceeded').replace('{maxDigits}', String(SKU_QUANTITY_MAX_DIGITS));
}

/** Shrinks a long quantity until it fits, from the usual widths of its characters. */
export function fitQuantityFontSize(
  text: string,
  baseSize: number,
  availableWidth: number,
  minimumScale = 0.55,
): number {
  const units = [...text].reduce((sum, character) => sum + (characterUnits[character] ?? 1), 0);
  const estimated = units * baseSize * 0.56;
  if (estimated <= availableWidth) return baseSize;
  // "1234.5" is 5.5 units, so 61.6 wide at size 20. A width of 44 gives about 14.3, while 30 stops
  // at the floor of 11 and the text stays wider than its space.
  return Math.max(baseSize * minimumScale, (baseSize * availableWidth) / estimated);
}

const characterUnits: Record<string, number> = { '.': 0.5, ',': 0.5, '-': 0.65 };
