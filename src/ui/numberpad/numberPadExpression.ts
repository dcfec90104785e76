/**
 * The pad's text is a chain such as "12×6+3": numbers with at most the allowed decimals, never two operators
 * side by side, at most a leading "-".
 */

export type NumberPadKey = `${0 | 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 9}` | '.' | Operator | 'delete' | 'clear';
type Operator = '+' | '-' | '×';

export interface CalculationState {
  canConfirm: boolean;
  /** Of the result before it was rounded. */
  isNegativeResult: boolean;
  /** A number has more digits before its point than allowed. */
  resultLimitExceeded: boolean;
  resultValue: string;
}

const MOST_DECIMALS = 10;
/** From here on `toFixed` writes an exponent, whose digits would pass for the number's own. */
const EXPONENT_FROM = 1e21;

export function clampDecimalPlaces(decimalPlaces = 2): number {
  return Math.min(MOST_DECIMALS, Math.max(0, Math.trunc(decimalPlaces) || 0));
}

export function applyNumberPadKey(
  expression: string,
  key: NumberPadKey,
  options: { decimalPlaces?: number } = {},
): string {
  const decimalPlaces = clampDecimalPlaces(options.decimalPlaces);
  if (key === 'clear') return '';
  if (key === 'delete') return expression.slice(0, -1);
  if (key === '.') return decimalPlaces > 0 ? withPoint(expression) : expression;
  if (key === '+' || key === '-' || key === '×') return withOperator(expression, key);

  // A leading zero gives way to the digit.
  const next =
    currentNumber(expression).replace('-', '') === '0' ? expression.slice(0, -1) + key : expression + key;
  const decimals = currentNumber(next).split('.')[1] ?? '';
  return decimals.length > decimalPlaces ? expression : next;
}

/** What the expression comes to, as far as it can be worked out. */
export function getCalculationState(
  expression: string,
  decimalPlaces?: number,
  maxDigits?: number,
): CalculationState {
  const operandTooLong = expressionExceedsMaxIntegerDigits(expression, maxDigits);
  const value = evaluateLongestPrefix(expression);
  const resultValue = value === undefined ? '0' : resultText(value, clampDecimalPlaces(decimalPlaces));
  const resultLimitExceeded = operandTooLong || exceedsIntegerDigits(resultValue, maxDigits);
  return {
    canConfirm: !resultLimitExceeded,
    isNegativeResult: value !== undefined && value < 0,
    resultLimitExceeded,
    resultValue,
  };
}

export function exceedsIntegerDigits(number: string, maxDigits: number | undefined): boolean {
  const [whole = ''] = number.replace('-', '').split('.');
  return maxDigits !== undefined && whole.length > maxDigits;
}

function expressionExceedsMaxIntegerDigits(expression: string, maxDigits: number | undefined): boolean {
  return expression.split(/[^\d.]/).some(number => exceedsIntegerDigits(number, maxDigits));
}

/** The number being typed, with a sign that belongs to it. */
function currentNumber(expression: string): string {
  return expression.match(/(?:(?:^|(?<=[-+×]))-)?[\d.]*$/)?.[0] ?? '';
}

function withPoint(expression: string): string {
  if (currentNumber(expression).includes('.')) return expression;
  return expression === '' || endsWithOperator(expression) ? `${expression}0.` : `${expression}.`;
}

function withOperator(expression: string, operator: Operator): string {
  if (expression === '' || expression === '-') return operator === '-' ? '-' : '';
  const complete = expression.endsWith('.') ? expression.slice(0, -1) : expression;
  return endsWithOperator(complete) ? complete.slice(0, -1) + operator : complete + operator;
}

function endsWithOperator(expression: string): boolean {
  return /[-+×]$/.test(expression);
}

function evaluateLongestPrefix(expression: string): number | undefined {
  for (let length = expression.length; length > 0; length -= 1) {
    const prepared = expression.slice(0, length).replace(/[-+×.]+$/, '');
    const value = prepared === '' ? undefined : evaluate(prepared);
    if (value !== undefined) return value;
  }
  return undefined;
}

/** "×" before "+" and "-", else from left to right; undefined for what is no expression. */
function evaluate(prepared: string): number | undefined {
  const tokens = prepared.match(/[\d.]+|[^\d.]/g) ?? [];
  let at = 0;

  function factor(): number {
    const token = tokens[at];
    at += 1;
    if (token === '-') return -factor();
    if (token === '+') return factor();
    // "." and "1.2.3" read as no number; an empty token neither.
    return token === undefined || !/^\d*\.?\d*$/.test(token) ? Number.NaN : Number.parseFloat(token);
  }

  function term(): number {
    let value = factor();
    while (tokens[at] === '×') {
      at += 1;
      value *= factor();
    }
    return value;
  }

  let value = term();
  while (tokens[at] === '+' || tokens[at] === '-') {
    const sign = tokens[at] === '+' ? 1 : -1;
    at += 1;
    value += sign * term();
  }
  return at === tokens.length && Number.isFinite(value) ? value : undefined;
}

/** `toFixed` rounds the exact binary value, half away from zero. */
function resultText(value: number, decimalPlaces: number): string {
  const fixed = Math.abs(value) < EXPONENT_FROM ? value.toFixed(decimalPlaces) : String(BigInt(value));
  const trimmed = fixed.includes('.') ? fixed.replace(/\.?0+$/, '') : fixed;
  return trimmed === '-0' ? '0' : trimmed;
}
