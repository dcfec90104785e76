/**
 * Pads with a leading zero: 5 gives "05", while 123 stays whole.
 */
export function twoDigits(number: number): string {
  return String(number).padStart(2, '0');
}
