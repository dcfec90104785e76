import Decimal from 'decimal.js';
import { executeSqlWithProcessor, rowsOfAnswer } from '#/data/executeSqlWithProcessor';
import type { AssociationPriceField } from '#/import-association/AssociationRow';
import { textOf } from '#/utils/textOf';

/** How a client type's price follows from another price, such as "the purchase price and a half". */
export interface ClientTypePriceRule {
  id: string;
  /** The client type that it follows, or the purchase price; empty or "0" for none. */
  basicClientType: string;
  /** "+" and "-" an amount, "x" or "*" a percentage; anything else takes the price as it is. */
  operationalSymbol: string;
  computedValue: string;
}

interface TypedPrice {
  priceFields: readonly AssociationPriceField[];
  changedKey: string;
  value: string;
  rules: readonly ClientTypePriceRule[];
  /** What the purchase price is to the rules; empty where it takes no part. */
  purchaseClientType: string;
  /** Decimals of prices. */
  priceLength?: number;
}

const PURCHASE = '-1';

/** Those of types that are no longer in use, too: others may follow them. */
export async function fetchClientTypePriceRules(): Promise<ClientTypePriceRule[]> {
  const rows = await executeSqlWithProcessor(
    'SELECT id, basic_client_type, operational_symbol, computed_value FROM client_type',
    rowsOfAnswer,
  );
  return rows
    .map(row => ({
      id: textOf(row.id),
      basicClientType: textOf(row.basic_client_type),
      operationalSymbol: textOf(row.operational_symbol),
      computedValue: textOf(row.computed_value),
    }))
    .filter(({ id }) => id !== '');
}

/** Of several purchase prices none can be the one that the others follow. */
export function resolvePurchaseClientTypeForCascade(priceFields: readonly AssociationPriceField[]): string {
  return priceFields.filter(({ kind }) => kind === 'purchase').length === 1 ? PURCHASE : '';
}

/** The prices of an item after one was typed: it, and all that follow from it in one or more steps. */
export function applyClientTypePriceRule({
  priceFields,
  changedKey,
  value,
  rules,
  purchaseClientType,
  priceLength,
}: TypedPrice): AssociationPriceField[] {
  const changed = priceFields.find(({ key }) => key === changedKey);
  if (!changed) return [...priceFields];
  const typeOf = (field: AssociationPriceField) =>
    field.kind === 'purchase' ? purchaseClientType : textOf(field.clientType);
  const changedType = typeOf(changed);
  if (rules.length === 0 || changedType === '') {
    return priceFields.map(field => (field === changed ? { ...field, value } : field));
  }

  const prices = followingPrices(changedType, decimalOf(value), rules);
  const written = new Map<AssociationPriceField, string>();
  for (const [type, price] of prices) {
    const ofType = priceFields.filter(field => typeOf(field) === type);
    // Where a type has a price in each of several currencies, the others stay what they are.
    const inCurrency = ofType.findLast(({ currencyId }) => textOf(currencyId) === textOf(changed.currencyId));
    const field = inCurrency ?? ofType.at(-1);
    if (field && type !== changedType) written.set(field, priceText(price, priceLength));
  }
  written.set(changed, prices.get(changedType) ? value : '');
  return priceFields.map(field => ({ ...field, value: written.get(field) ?? field.value }));
}

/** By client type, each once: types that follow one another in a ring end there. No price follows from none or 0. */
function followingPrices(
  changedType: string,
  typed: Decimal | undefined,
  rules: readonly ClientTypePriceRule[],
): Map<string, Decimal | undefined> {
  const prices = new Map([[changedType, typed?.isZero() ? undefined : typed]]);
  // Also goes over those that are added meanwhile.
  for (const [type, price] of prices) {
    for (const rule of rules) {
      if (type === '0' || rule.basicClientType !== type || prices.has(rule.id)) continue;
      prices.set(rule.id, price && !price.isZero() ? derivedPrice(price, rule) : undefined);
    }
  }
  return prices;
}

function derivedPrice(price: Decimal, { operationalSymbol, computedValue }: ClientTypePriceRule): Decimal {
  const amount = decimalOf(computedValue) ?? 0;
  switch (operationalSymbol) {
    case '+':
      return price.plus(amount);
    case '-':
      return price.minus(amount);
    case 'x':
    case '*':
      return price.times(amount).div(100);
    default:
      return price;
  }
}

function decimalOf(text: string): Decimal | undefined {
  const plain = text.replaceAll(',', '.').trim();
  return /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i.test(plain) ? new Decimal(plain) : undefined;
}

function priceText(price: Decimal | undefined, decimals: number | undefined): string {
  if (!price) return '';
  if (decimals === undefined || !Number.isInteger(decimals) || decimals < 0) return price.toFixed();
  // In two steps: a little less than nothing would be written with its sign.
  return price.toDecimalPlaces(decimals, Decimal.ROUND_HALF_UP).toFixed(decimals);
}
