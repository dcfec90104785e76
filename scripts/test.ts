import { spawn } from 'node:child_process';
import { buildForAndroid, buildForBrowser } from './buildApp';
import { findChromium } from './findChromium';

// Nothing is stored with it.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

const started = Date.now();
const failed: string[] = [];

async function main(): Promise<void> {
  const chromium = findChromium();
  console.log('Types, lint, unit tests and both builds run side by side; each reports when it ends.');
  const [isBuilt] = await Promise.all([
    step('web build', () => buildForBrowser('build/web')),
    step('types', () => run('tsc', ['--noEmit'])),
    step('lint and format', () => run('biome', ['ci', '--colors=off', '.'])),
    step('unit and component tests', () => run('jest', ['--silent'])),
    step('Android bundle', () => buildForAndroid('build/android')),
  ]);
  // By themselves: they wait for what a busy machine would draw too late.
  if (isBuilt) {
    await step('browser tests', () =>
      run('playwright', ['test', '--config', 'browser-tests/playwright.config.ts'], {
        CHROMIUM_PATH: chromium,
      }),
    );
  }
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

main().then(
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
