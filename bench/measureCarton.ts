import type { Page } from '@playwright/test';
import type { BusinessServer } from '../standin/server/businessServer';
import { framesWhile } from './framesWhile';
import type { Bench, Row } from './Row';
import { taskTime } from './scrollingWork';

const SPECIFICATIONS = 200;
const PIECES = 10;
/** The carton is read in four. */
const PART = (SPECIFICATIONS * PIECES) / 4;
const READS_PER_SECOND = 400;
/** Of a hundred reads. */
const REPEATS = 90;

interface Reader {
  read(...epcs: string[]): boolean[];
  carton(specifications: number, pieces: number): Promise<string[]>;
  layTags(epcs: string[], reading: { readsPerSecond: number; repeats: number }): Promise<{ reads: number }>;
}
type WithReader = { standin: { rfid: Reader } };

interface Order {
  /** Begins the rows' names. */
  name: string;
  route: string;
  params?: object;
  /** So many pieces are on it before the carton is read. */
  pieces?: number;
  /** What the server knows before the app is opened. */
  prepare?: (business: BusinessServer) => void;
}

/** A carton that is read into an order: 2,000 tags, most of them again and again. */
export async function measureCarton(bench: Bench, order: Order): Promise<Row[]> {
  const { name, route, params = {}, pieces = 0 } = order;
  const { address, business } = await bench.serveApp();
  order.prepare?.(business);
  const query = new URLSearchParams({ route, params: JSON.stringify(params), rfid: 'xinda' });
  const rows = await bench.onSlowPhone(async page => {
    await page.goto(`${address}/?${query}`);
    await page.getByRole('button', { name: 'Scan RFID' }).tap();
    await page.getByRole('button', { name: 'Stop scanning' }).waitFor();
    // The first tag builds the list, which other measurements are about.
    await page.evaluate(async () => {
      const { rfid } = (window as unknown as WithReader).standin;
      rfid.read(...(await rfid.carton(1, 1)));
    });
    await page.waitForTimeout(3000);

    const devtools = await page.context().newCDPSession(page);
    await devtools.send('Performance.enable');
    const busy: number[] = [];
    let late = 0;
    const { longest, slowShare } = await framesWhile(page, async () => {
      for (let part = 0; part < 4; part += 1) {
        const since = await taskTime(devtools);
        const last = await readPart(page, part);
        await page
          .getByText(String(pieces + (part + 1) * PART), { exact: true })
          .first()
          .waitFor();
        late = Date.now() - last;
        busy.push((await taskTime(devtools)) - since);
      }
    });
    const [first = 0] = busy;
    return [
      { what: `${name}, 2,000 tags: counted after the last read`, figure: late, unit: 'ms' },
      { what: `${name}: longest frame`, figure: longest, unit: 'ms' },
      { what: `${name}: frames above 33 ms`, figure: slowShare, unit: '%' },
      {
        what: `${name}: work for the last 500 tags, compared with the first`,
        figure: (busy.at(-1) ?? 0) / first,
        unit: 'times',
        limit: 1.2,
      },
    ];
  });
  return rows;
}

/** Reads a quarter of the tags, and tells when that was over. */
async function readPart(page: Page, part: number): Promise<number> {
  await page.evaluate(
    async ([specifications, pieces, from, to, readsPerSecond, repeats]) => {
      const { rfid } = (window as unknown as WithReader).standin;
      const epcs = await rfid.carton(specifications, pieces);
      await rfid.layTags(epcs.slice(from, to), { readsPerSecond, repeats });
    },
    [SPECIFICATIONS, PIECES, part * PART, (part + 1) * PART, READS_PER_SECOND, REPEATS] as const,
  );
  return Date.now();
}
