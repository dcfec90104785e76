import { spawn } from 'node:child_process';
import { mkdirSync, readdirSync, rmSync, statSync } from 'node:fs';
import { buildForAndroid, buildForBrowser, buildForPhone } from './buildApp';
import { findChromium } from './findChromium';
import { uncompiledParts } from './reactCompiler';

// Nothing is stored with it.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

const started = Date.now();
const failed: string[] = [];
const areaBuilds = 'build/areas';
const HOUR = 3_600_000;

async function testEverything(): Promise<void> {
  // Without it, nothing needs to begin.
  findChromium();
  console.log('Types, lint, unit tests and both builds run side by side; each reports when it ends.');
  const [browser, phone] = await Promise.all([
    step('web build', () => buildForBrowser('build/web')),
    step('Android bundle', () => buildForAndroid('build/android', { keepsScript: true })),
    step('types', () => run('tsc', ['--noEmit'])),
    step('lint and format', () => run('biome', ['ci', '--colors=off', '.'])),
    step('unit and component tests', () => run('jest', ['--silent'])),
  ]);
  // By themselves: they wait for what a busy machine would draw too late. Of over a hundred one may be late all the
  // same; the report names it as flaky. Those of a single area get no second try.
  await testScreens({ browser, phone }, ['--retries=1']);
  // The build ended at the first file that the compiler refused.
  if (!browser) await step('React Compiler', () => checkCompiled(['src', 'standin'].flatMap(sourcesIn)));
}

/** Beside others who do the same: on few cores, and on a build that nobody else replaces. */
async function testAreas(areas: string[]): Promise<void> {
  // Browser tests stand in folders of the same names.
  const patterns = areas.map(area => area.replace(/^src\//, ''));
  const meant = new RegExp(patterns.map(pattern => pattern.replace(/:\d+$/, '')).join('|'), 'i');
  const filesOf = (folder: string) => sourcesIn(folder).filter(file => meant.test(file));
  const hasTests = (folder: string) => filesOf(folder).some(file => /\.test\.tsx?$/.test(file));
  if (!['src', 'standin', 'scripts', 'browser-tests', 'phone-tests'].some(hasTests)) {
    throw new Error(`No test has ${areas.join(' or ')} in its path.`);
  }
  const compiled = () => step('React Compiler', () => checkCompiled(filesOf('src')));
  const unitTests = () =>
    step('unit and component tests', () =>
      // Any area can bring a text that a language lacks.
      run('jest', ['--silent', '--maxWorkers=2', ...areas, 'languageTables']),
    );
  const tested = { browser: hasTests('browser-tests'), phone: hasTests('phone-tests') };
  if (!tested.browser) console.log('There are no browser tests of it.');

  // One unfinished hook, perhaps someone else's, is no reason to test nothing.
  process.env.REACT_COMPILER_LENIENT = '1';
  const folder = newAreaBuild(areas);
  const phoneFolder = `${folder}-phone`;
  const [browser, phone] = await Promise.all([
    tested.browser && step('web build', () => buildForBrowser(folder)),
    tested.phone && step('Android script', () => buildForPhone(phoneFolder)),
    compiled(),
    unitTests(),
  ]);
  await testScreens({ browser, phone }, ['--workers=2', ...patterns], {
    WEB_BUILD: folder,
    PICTURES: `${folder}/pictures`,
    PHONE_BUILD: phoneFolder,
  });
  if (!browser) return;
  console.log(`${folder}/pictures shows each browser test's last page.`);
  console.log(`To look at this build: PORT=8090 npm start -- --build=${folder}`);
}

/** On what could be built. */
async function testScreens(
  built: { browser: boolean; phone: boolean },
  args: string[],
  environment: Record<string, string> = {},
): Promise<void> {
  const kinds = (['browser', 'phone'] as const).filter(kind => built[kind]);
  if (kinds.length === 0) return;
  const projects = kinds.map(kind => `--project=${kind}`);
  await step(`${kinds.join(' and ')} tests`, () =>
    run('playwright', ['test', '--config', 'browser-tests/playwright.config.ts', ...projects, ...args], {
      ...(built.browser && { CHROMIUM_PATH: findChromium() }),
      ...environment,
    }),
  );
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
