import { formatDecimalInput } from '#/utils/numberText';

/** What a field for a positive number shows of what is being typed. */
export function typedDecimal(text: string, decimalPlaces: number): string {
  return formatDecimalInput(text.replace(/[^\d.,]/g, ''), decimalPlaces);
}
