import type { Page } from '@playwright/test';

/** A line of the table; `limit` is the most that the figure should be. */
export interface Row {
  what: string;
  figure: number;
  unit: string;
  limit?: number;
}

/** What `npm run bench` lends to each `*.bench.ts`, which exports a `measure`. */
export interface Bench {
  /**
   * A page on a phone that is six times slower than this machine, with nothing in its cache. Tap on it: a mouse would
   * stay over a list, where each row that flies by beneath it hears of it.
   */
  onSlowPhone<Result>(use: (page: Page) => Promise<Result>): Promise<Result>;
}

export type Measure = (bench: Bench) => Promise<Row[]>;

/** The middle one: a machine that was busy for a moment doesn't move it. */
export function median(figures: readonly number[]): number {
  return [...figures].sort((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}
