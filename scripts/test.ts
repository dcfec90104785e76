import { spawn } from 'node:child_process';
import { buildForAndroid, buildForBrowser } from './buildApp';
import { findChromium } from './findChromium';

// Nothing is stored with it.
process.env.APP_STORAGE_ENCRYPTION_KEY ??= 'testing';

const started = Date.now();

async function main(): Promise<void> {
  const chromium = findChromium();
  await Promise.all([
    step('types', () => run('tsc', ['--noEmit'])),
    step('lint and format', () => run('biome', ['ci', '.'])),
  ]);
  await step('unit and component tests', () => run('jest', ['--silent']));
  await step('Android bundle', async () => {
    await buildForAndroid('build/android');
  });
  await step('web build', async () => {
    await buildForBrowser('build/web');
  });
  await step('browser tests', () =>
    run('playwright', ['test', '--config', 'browser-tests/playwright.config.ts'], {
      CHROMIUM_PATH: chromium,
    }),
  );
}

async function step(name: string, work: () => Promise<void>): Promise<void> {
  const since = Date.now();
  await work();
  console.log(`✓ ${name} (${seconds(since)})`);
}

function run(command: string, args: string[], environment: Record<string, string> = {}): Promise<void> {
  return new Promise((resolve, reject) => {
    const child = spawn(`node_modules/.bin/${command}`, args, {
      stdio: 'inherit',
      env: { ...process.env, ...environment },
    });
    child.on('error', reject);
    child.on('exit', code =>
      code === 0 ? resolve() : reject(new Error(`${command} ended with ${code ?? 'a signal'}`)),
    );
  });
}

function seconds(since: number): string {
  return `${Math.round((Date.now() - since) / 1000)} s`;
}

main().then(
  () => {
    console.log(`Everything passed in ${seconds(started)}.`);
    process.exit(0);
  },
  error => {
    console.error(`✗ ${error instanceof Error ? error.message : error}`);
    process.exit(1);
  },
);
