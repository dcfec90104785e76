export interface ChartYRange {
  min: number;
  max: number;
  interval: number;
}

const FEWEST_TICKS = 4;
const MOST_TICKS = 8;
/** A peak up to the first number starts with the second as its interval. */
const firstIntervals = [
  [0, 1],
  [0.9, 0.1],
  [9, 1],
  [90, 10],
  [900, 100],
] as const;
const NOTHING = 1e-10;

/** Bounds on whole steps that hold zero and all the values; no values give no bounds. */
export function computeChartYRange(values: readonly number[]): Partial<ChartYRange> {
  if (values.length === 0) return {};
  const low = Math.min(...values);
  const high = Math.max(...values);
  const peak = Math.max(Math.abs(low), Math.abs(high));
  let interval: number = firstIntervals.find(([limit]) => peak <= limit)?.[1] ?? 1000;
  let range = buildRange(low, high, interval);
  while (tickCount(range.min, range.max, interval) > MOST_TICKS) {
    interval = nextInterval(interval);
    range = buildRange(low, high, interval);
  }
  return { ...range, interval };
}

export function buildRange(low: number, high: number, step: number): Pick<ChartYRange, 'min' | 'max'> {
  let min = low < 0 ? Math.floor(low / step) * step : 0;
  let max = high > 0 ? Math.ceil(high / step) * step : 0;
  const growsDown = low < 0;
  const growsUp = high > 0 || low >= 0;
  while (tickCount(min, max, step) < FEWEST_TICKS) {
    if (growsDown) min -= step;
    if (growsUp) max += step;
  }
  return { min: withoutBinaryError(min, step), max: withoutBinaryError(max, step) };
}

/** Above a thousand in thousands. */
export function formatChartAxisLabel(value: number): string {
  if (Math.abs(value) < NOTHING) return '0';
  if (Math.abs(value) < 1000) return String(Math.round(value * 100) / 100);
  const thousands = Math.round((value / 1000) * 10) / 10;
  return `${Number.isInteger(thousands) ? thousands : thousands.toFixed(1)}k`;
}

/**
 * An amount as the server writes it, with commas between the thousands. Unreadable counts as 0. Unlike for `serverNumber`
 * a text may stand behind the number.
 */
export function parseChartAmount(value: string | number | null | undefined): number {
  const amount = Number.parseFloat(String(value ?? '').replaceAll(',', ''));
  return Number.isFinite(amount) ? amount : 0;
}

function tickCount(min: number, max: number, step: number): number {
  return Math.round((max - min) / step) + 1;
}

/** 0.1, 0.2, 0.5, 1, 2, 5, 10 … */
function nextInterval(interval: number): number {
  const power = Number(`1e${decimalExponent(interval)}`);
  const factor = [1, 2, 5, 10].find(candidate => candidate > interval / power) ?? 10;
  return factor * power;
}

function withoutBinaryError(bound: number, step: number): number {
  const fixed = Number(bound.toFixed(Math.max(0, 2 - decimalExponent(step))));
  return Math.abs(fixed) < NOTHING ? 0 : fixed;
}

/** Read from the digits: a logarithm can miss an exact power of ten. */
function decimalExponent(value: number): number {
  return Number(value.toExponential().split('e')[1]);
}
