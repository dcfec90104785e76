import { spawn } from 'node:child_process';
import { mkdirSync, readdirSync, rmSync, statSync } from 'node:fs';
import { buildForAndroid, buildForBrowser } from './buildApp';
import { findChromium } from './findChromium';
import { uncompiledParts } from './reactCompiler';

// Nothing is stored with it.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

const started = Date.now();
const failed: string[] = [];
const areaBuilds = 'build/areas';
const HOUR = 3_600_000;

async function testEverything(): Promise<void> {
  const chromium = findChromium();
  console.log('Types, lint, unit tests and both builds run side by side; each reports when it ends.');
  const [isBuilt] = await Promise.all([
    step('web build', () => buildForBrowser('build/web')),
    step('types', () => run('tsc', ['--noEmit'])),
    step('lint and format', () => run('biome', ['ci', '--colors=off', '.'])),
    step('unit and component tests', () => run('jest', ['--silent'])),
    step('Android bundle', () => buildForAndroid('build/android')),
  ]);
  // By themselves: they wait for what a busy machine would draw too late. Of over a hundred one may be late all the
  // same; the report names it as flaky. Those of a single area get no second try.
  if (isBuilt) {
    await step('browser tests', () => runInBrowser(['--retries=1'], { CHROMIUM_PATH: chromium }));
  }
  // The build ended at the first file that the compiler refused.
  else await step('React Compiler', () => checkCompiled(['src', 'standin'].flatMap(sourcesIn)));
}

/** Beside others who do the same: on few cores, and on a build that nobody else replaces. */
async function testAreas(areas: string[]): Promise<void> {
  // Browser tests stand in folders of the same names.
  const patterns = areas.map(area => area.replace(/^src\//, ''));
  const meant = new RegExp(patterns.map(pattern => pattern.replace(/:\d+$/, '')).join('|'), 'i');
  const filesOf = (folder: string) => sourcesIn(folder).filter(file => meant.test(file));
  const hasTests = (folder: string) => filesOf(folder).some(file => /\.test\.tsx?$/.test(file));
  if (!['src', 'standin', 'scripts', 'browser-tests'].some(hasTests)) {
    throw new Error(`No test has ${areas.join(' or ')} in its path.`);
  }
  const compiled = () => step('React Compiler', () => checkCompiled(filesOf('src')));
  const unitTests = () =>
    step('unit and component tests', () =>
      // Any area can bring a text that a language lacks.
      run('jest', ['--silent', '--maxWorkers=2', ...areas, 'languageTables']),
    );
  if (!hasTests('browser-tests')) {
    console.log('There are no browser tests of it.');
    await Promise.all([compiled(), unitTests()]);
    return;
  }

  // One unfinished hook, perhaps someone else's, is no reason to test nothing.
  process.env.REACT_COMPILER_LENIENT = '1';
  const folder = newAreaBuild(areas);
  const [isBuilt] = await Promise.all([
    step('web build', () => buildForBrowser(folder)),
    compiled(),
    unitTests(),
  ]);
  if (!isBuilt) return;
  await step('browser tests', () =>
    runInBrowser(['--workers=2', ...patterns], {
      CHROMIUM_PATH: findChromium(),
      WEB_BUILD: folder,
      PICTURES: `${folder}/pictures`,
    }),
  );
  console.log(`${folder}/pictures shows each browser test's last page.`);
  console.log(`To look at this build: PORT=8090 npm start -- --build=${folder}`);
}

function sourcesIn(folder: string): string[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file))
    .map(file => `${folder}/${file}`);
}

async function checkCompiled(files: string[]): Promise<void> {
  const found = await uncompiledParts(files.filter(file => !file.includes('.test.')));
  if (found.length > 0) throw new Error(found.join('\n'));
}

function newAreaBuild(areas: string[]): string {
  mkdirSync(areaBuilds, { recursive: true });
  for (const name of readdirSync(areaBuilds)) {
    const earlier = `${areaBuilds}/${name}`;
    const age = started - (statSync(earlier, { throwIfNoEntry: false })?.mtimeMs ?? 0);
    if (age > HOUR) rmSync(earlier, { recursive: true, force: true });
  }
  return `${areaBuilds}/${areas.join('-').replace(/[^\w-]/g, '-')}-${process.pid}`;
}

function runInBrowser(args: string[], environment: Record<string, string>): Promise<void> {
  return run('playwright', ['test', '--config', 'browser-tests/playwright.config.ts', ...args], environment);
}

/** The other steps go on after a failure, so that one run names everything that is wrong. */
async function step(name: string, work: () => Promise<unknown>): Promise<boolean> {
  const since = Date.now();
  try {
    await work();
    console.log(`✓ ${name} (${seconds(since)})`);
    return true;
  } catch (error) {
    console.error(`✗ ${name} (${seconds(since)})\n${error instanceof Error ? error.message : error}`);
    failed.push(name);
    return false;
  }
}

/** What the command prints comes in one piece, not between the lines of the others. */
function run(command: string, args: string[], environment: Record<string, string> = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(`node_modules/.bin/${command}`, args, {
      stdio: ['ignore', 'pipe', 'pipe'],
      env: { ...process.env, ...environment },
    });
    const printed: Buffer[] = [];
    child.stdout.on('data', text => printed.push(text));
    child.stderr.on('data', text => printed.push(text));
    child.on('error', reject);
    child.on('close', code => {
      process.stdout.write(Buffer.concat(printed));
      if (code === 0) resolve();
      else reject(new Error(`${command} ended with ${code ?? 'a signal'}`));
    });
  });
}

function seconds(since: number): string {
  return `${Math.round((Date.now() - since) / 1000)} s`;
}

const areas = process.argv.slice(2);
(areas.length > 0 ? testAreas(areas) : testEverything()).then(
  () => {
    console.log(
      failed.length > 0 ? `Failed: ${failed.join(', ')}.` : `Everything passed in ${seconds(started)}.`,
    );
    process.exit(failed.length > 0 ? 1 : 0);
  },
  error => {
    console.error(`✗ ${error instanceof Error ? error.message : error}`);
    process.exit(1);
  },
);
