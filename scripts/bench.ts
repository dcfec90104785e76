/*
 * Runs the measurements in bench/ one after another, prints their figures and makes a table of
 * them. `main` picks the files and hands each one's `measure` the same `Bench`, from which it gets
 * builds, servers and slowed pages. Builds and the bare list are made when first needed and kept
 * for the whole run, while the servers given to a measurement are closed after its file. Only a
 * run without arguments writes bench/results.md, so a part never replaces the whole table.
 */
import { readdirSync, writeFileSync } from 'node:fs';
import type { Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { cpus } from 'node:os';
import { type Browser, chromium, type Page } from '@playwright/test';
import type { Bench, Measure, Row } from '../bench/Row';
import { comparedWork, type ScrolledList, scrolledList } from '../bench/scrollingWork';
import { serve } from '../standin/serve';
import { type Built, buildForBrowser } from './buildApp';
import { findChromium } from './findChromium';

/**
 * Figures taken at another rate can't be compared with these, which is why the rate stands in the
 * table's heading.
 */
const SLOWDOWN = 6;
/** Of the work of a list of bare texts. */
const MOST_SCROLLING = 2;

process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

/** `npm run bench` measures everything and keeps the table; `npm run bench -- firstScreen` only shows a part. */
async function main(wanted: string[]): Promise<void> {
  const files = readdirSync('bench').filter(file => file.endsWith('.bench.ts'));
  // A name matches by its beginning: "first" finds firstScreen.bench.ts. A single unknown name
  // ends the run before anything is measured.
  const unknown = wanted.filter(name => !files.some(file => file.startsWith(name)));
  if (unknown.length > 0) {
    console.error(`Nothing in bench/ begins with ${unknown.join(', ')}. There are: ${files.join(', ')}`);
    process.exit(1);
  }
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--disable-background-networking'],
  });
  const { bench, closeServers } = createBench(browser);
  const rows: Row[] = [];
  for (const file of files) {
    if (wanted.length > 0 && !wanted.some(name => file.startsWith(name))) continue;
    // Imported only now, so the code of files that aren't wanted doesn't run.
    const { measure }: { measure: Measure } = await import(`../bench/${file}`);
    const measured = await measure(bench);
    closeServers();
    // All of them take a quarter of an hour.
    for (const { what, figure, unit } of measured) console.log(`${what}: ${rounded(figure)} ${unit}`);
    rows.push(...measured);
  }
  await browser.close();
  const text = table(rows);
  console.log(text);
  if (wanted.length === 0) writeFileSync('bench/results.md', `${heading()}\n${text}\n`);
}

function createBench(browser: Browser): { bench: Bench; closeServers: () => void } {
  // Holds promises and not results, so that two callers at the same time share one build.
  const builds = new Map<string, Promise<Built>>();
  let servers: Server[] = [];
  let bareList: Promise<ScrolledList> | undefined;

  // 'bench/bareList.ts' becomes build/bench/bench-bareList-ts, and no entry becomes
  // build/bench/app. Entries that differ only in their punctuation would share a folder.
  const folderOf = (entry?: string) => `build/bench/${entry?.replace(/\W/g, '-') ?? 'app'}`;
  function build(entry?: string): Promise<Built> {
    const folder = folderOf(entry);
    const built = builds.get(folder) ?? buildForBrowser(folder, entry);
    builds.set(folder, built);
    return built;
  }

  async function serveBuild({ large = false, entry }: { large?: boolean; entry?: string } = {}) {
    await build(entry);
    // Port 0 lets the system pick a free one, so several servers can run at once; the address is
    // read back from the server.
    const { http, business } = await serve({ port: 0, build: folderOf(entry), large });
    return { http, business, address: `http://localhost:${(http.address() as AddressInfo).port}` };
  }

  async function openSlowPage(): Promise<Page> {
    // A context of its own starts with empty storage and cache, whatever was measured before.
    const context = await browser.newContext({ viewport: { width: 360, height: 640 }, hasTouch: true });
    // tsx marks the functions inside those that run in the page, with a helper that the page lacks.
    await context.addInitScript('globalThis.__name = marked => marked');
    const page = await context.newPage();
    const devtools = await context.newCDPSession(page);
    await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
    return page;
  }

  async function openBareList(): Promise<ScrolledList> {
    // This server isn't put in `servers`: its page serves as the yardstick for later files too,
    // after `closeServers` has run.
    const { address } = await serveBuild({ entry: 'bench/bareList.ts' });
    const page = await openSlowPage();
    await page.goto(address);
    const row = page.getByText('Row 0', { exact: true });
    await row.waitFor();
    return scrolledList(row);
  }

  const bench: Bench = {
    buildApp: () => build(),
    async serveApp(settings) {
      const { http, ...served } = await serveBuild(settings);
      servers.push(http);
      return served;
    },
    async onSlowPhone(use) {
      const page = await openSlowPage();
      try {
        // Without `await` the context would be closed while `use` is still at work.
        return await use(page);
      } finally {
        await page.context().close();
      }
    },
    async scrolling(what, row) {
      bareList ??= openBareList();
      // The bare list is measured along with the row's list, so the figure is a ratio: 30 against
      // 20 is 1.5 bare lists, within the limit of 2.
      const [work, bareWork] = await comparedWork(await scrolledList(row), await bareList);
      return {
        what: `${what}: work of scrolling`,
        figure: work / bareWork,
        unit: 'bare lists',
        limit: MOST_SCROLLING,
      };
    },
  };
  return {
    bench,
    closeServers() {
      for (const http of servers) {
        // Connections that are kept alive would otherwise hold up the closing.
        http.closeAllConnections();
        http.close();
      }
      servers = [];
    },
  };
}

function heading(): string {
  const day = new Date().toISOString().slice(0, 10);
  return `# Measured by \`npm run bench\`

${day}, Node ${process.versions.node}, ${cpus().length} cores. Pages run at a ${SLOWDOWN}-fold CPU slowdown. What has no limit tells as much about the machine as about the app.
`;
}
function table(rows: readonly Row[]): string {
  // The unrounded figure is compared with the limit, so 2.04 against 2 shows as 2.0 and still as
  // exceeded. A limit of 0 counts as a limit.
  const lines = rows.map(({ what, figure, unit, limit }) => [
    what,
    `${rounded(figure)} ${unit}`,
    limit === undefined ? '' : `${rounded(limit)} ${unit}${figure > limit ? ' **exceeded**' : ''}`,
  ]);
  return [['', 'Measured', 'Limit'], ['---', '---:', '---:'], ...lines]
    .map(cells => `| ${cells.join(' | ')} |`)
    .join('\n');
}

function rounded(figure: number): string {
  // 9.4 keeps its decimal, 12.4 becomes 12.
  return figure < 10 ? figure.toFixed(1) : String(Math.round(figure));
}

// The bare list's server may still be listening, so the process has to be ended by hand. After an
// error the exit code is 1 and no table is written.
main(process.argv.slice(2)).then(
  () => process.exit(0),
  error => {
    console.error(error);
    process.exit(1);
  },
);
