import { readdirSync, writeFileSync } from 'node:fs';
import { cpus } from 'node:os';
import { chromium } from '@playwright/test';
import type { Bench, Measure, Row } from '../bench/Row';
import { findChromium } from './findChromium';

const SLOWDOWN = 6;

process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

/** `npm run bench` measures everything and keeps the table; `npm run bench -- firstScreen` only shows a part. */
async function main(wanted: string[]): Promise<void> {
  const files = readdirSync('bench').filter(file => file.endsWith('.bench.ts'));
  const unknown = wanted.filter(name => !files.some(file => file.startsWith(name)));
  if (unknown.length > 0) {
    console.error(`Nothing in bench/ begins with ${unknown.join(', ')}. There are: ${files.join(', ')}`);
    process.exit(1);
  }
  const browser = await chromium.launch({
    executablePath: findChromium(),
    args: ['--disable-background-networking'],
  });
  const bench: Bench = {
    async onSlowPhone(use) {
      const context = await browser.newContext({ viewport: { width: 360, height: 640 }, hasTouch: true });
      try {
        // tsx marks the functions inside those that run in the page, with a helper that the page lacks.
        await context.addInitScript('globalThis.__name = marked => marked');
        const page = await context.newPage();
        const devtools = await context.newCDPSession(page);
        await devtools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
        return await use(page);
      } finally {
        await context.close();
      }
    },
  };
  const rows: Row[] = [];
  for (const file of files) {
    if (wanted.length > 0 && !wanted.some(name => file.startsWith(name))) continue;
    const { measure }: { measure: Measure } = await import(`../bench/${file}`);
    const measured = await measure(bench);
    // All of them take half an hour.
    for (const { what, figure, unit } of measured) console.log(`${what}: ${rounded(figure)} ${unit}`);
    rows.push(...measured);
  }
  await browser.close();
  const text = table(rows);
  console.log(text);
  if (wanted.length === 0) writeFileSync('bench/results.md', `${heading()}\n${text}\n`);
}

function heading(): string {
  const day = new Date().toISOString().slice(0, 10);
  return `# Measured by \`npm run bench\`

${day}, Node ${process.versions.node}, ${cpus().length} cores. Pages run at a ${SLOWDOWN}-fold CPU slowdown.
`;
}

function table(rows: readonly Row[]): string {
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
  return figure < 10 ? figure.toFixed(1) : String(Math.round(figure));
}

main(process.argv.slice(2)).then(
  () => process.exit(0),
  error => {
    console.error(error);
    process.exit(1);
  },
);
