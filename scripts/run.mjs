// Runs one of the scripts beside it, on a fresh clone too: with nothing but Node, it first installs the packages.
import { spawnSync } from 'node:child_process';
import { existsSync, statSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

const project = path.join(path.dirname(fileURLToPath(import.meta.url)), '..');
process.chdir(project);

const installed = 'node_modules/.package-lock.json';
if (!existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs) {
  console.log('Installing packages …');
  run('npm', ['ci', '--no-audit', '--no-fund']);
}
const [script, ...args] = process.argv.slice(2);
run(process.execPath, ['--import', 'tsx', `scripts/${script}.ts`, ...args]);

function run(command, args) {
  const { status } = spawnSync(command, args, { stdio: 'inherit', shell: process.platform === 'win32' });
  if (status !== 0) process.exit(status ?? 1);
}
