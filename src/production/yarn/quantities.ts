import Decimal from 'decimal.js';

/** Of quantities as they were typed or sent; what is no number counts 0. */
export function sumOfQuantities(quantities: readonly unknown[]): number {
  return quantities
    .reduce<Decimal>((sum, quantity) => sum.plus(quantityOf(quantity)), new Decimal(0))
    .toNumber();
}

/** With a comma, which `serverNumber` takes for one between thousands, it is no number: the user may have typed it. */
export function quantityOf(quantity: unknown): number {
  const number = Number(String(quantity ?? '').trim());
  return Number.isFinite(number) ? number : 0;
}
