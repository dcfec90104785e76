import path from 'node:path';
import { defineConfig } from '@playwright/test';

const project = path.join(__dirname, '..');
/** The folder for a picture of each test's last page; without it only those of failed tests are kept. */
const pictures = process.env.PICTURES;

export default defineConfig({
  projects: [
    // Its few tests are the longest.
    { name: 'phone', testDir: '../phone-tests' },
    { name: 'browser', testDir: '.' },
  ],
  outputDir: path.join(project, pictures ?? 'test-results'),
  fullyParallel: true,
  workers: 4,
  // A busy machine takes its time.
  timeout: 60_000,
  expect: { timeout: 10_000 },
  reporter: 'line',
  use: {
    // A small phone; wide enough is easy.
    viewport: { width: 360, height: 640 },
    hasTouch: true,
    screenshot: pictures ? 'on' : 'only-on-failure',
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH,
      args: ['--disable-background-networking'],
    },
  },
});
