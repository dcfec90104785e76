import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { chromium } from '@playwright/test';

/** The shell first: without the windows that nobody sees, a test takes a third less of the processor. */
const names = [
  'chromium-headless-shell',
  'chromium',
  'chromium-browser',
  'google-chrome',
  'google-chrome-stable',
];

/** The browser of the tests: the one of CHROMIUM_PATH, of the PATH, of Playwright, or of the system's packages. */
export function findChromium(): string {
  const known = process.env.CHROMIUM_PATH ?? onPath() ?? ofPlaywright() ?? installed();
  if (known && existsSync(known)) return known;
  throw new Error(
    'The browser tests need Chromium. Install it (on Debian: apt-get install chromium-headless-shell) or set CHROMIUM_PATH.',
  );
}

function onPath(): string | undefined {
  for (const name of names) {
    try {
      return execFileSync('which', [name], { encoding: 'utf8', stdio: ['ignore', 'pipe', 'ignore'] }).trim();
    } catch {
      // The next name may be there.
    }
  }
  return undefined;
}

function ofPlaywright(): string | undefined {
  return existsSync(chromium.executablePath()) ? chromium.executablePath() : undefined;
}

function installed(): string | undefined {
  console.log('Installing Chromium from the system’s packages …');
  try {
    execFileSync('apt-get', ['update', '-q'], { stdio: 'ignore' });
    execFileSync('apt-get', ['install', '-y', '-q', 'chromium-headless-shell'], { stdio: 'ignore' });
  } catch {
    return undefined;
  }
  return onPath();
}
