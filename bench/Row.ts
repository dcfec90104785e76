import type { Locator, Page } from '@playwright/test';
import type { Built } from '../scripts/buildApp';
import type { BusinessServer } from '../standin/server/businessServer';

/**
 * A line of the table. `limit` is the most that the figure should be, for what is the same on any day: sizes, ratios and
 * plain functions. What a user waits for tells as much about the machine, and has none.
 */
export interface Row {
  what: string;
  figure: number;
  unit: string;
  limit?: number;
}

/** What `npm run bench` lends to each `*.bench.ts`, which exports a `measure`. */
export interface Bench {
  /** The browser's build of the app, made once a run. */
  buildApp(): Promise<Built>;
  /** The app on a business server of its own, until the bench has ended; `entry` names another page than the app. */
  serveApp(settings?: {
    large?: boolean;
    entry?: string;
  }): Promise<{ address: string; business: BusinessServer }>;
  /**
   * A page on a phone that is six times slower than this machine, with nothing in its cache. Tap on it: a mouse would
   * stay over a list, where each row that flies by beneath it hears of it.
   */
  onSlowPhone<Result>(use: (page: Page) => Promise<Result>): Promise<Result>;
  /** How much the page works while the list around `row` scrolls, compared with a list of bare texts. */
  scrolling(what: string, row: Locator): Promise<Row>;
}

export type Measure = (bench: Bench) => Promise<Row[]>;

/** The middle one: a machine that was busy for a moment doesn't move it. */
export function median(figures: readonly number[]): number {
  return [...figures].sort((a, b) => a - b)[Math.floor(figures.length / 2)] ?? Number.NaN;
}
