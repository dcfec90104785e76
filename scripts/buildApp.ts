import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs';
import path from 'node:path';
import {
  getAndroidResourceFolderName,
  getAndroidResourceIdentifier,
} from '@react-native/assets-registry/path-support';
import { type AssetData, loadConfig, type RunBuildResult, runBuild } from 'metro';

const project = path.join(__dirname, '..');
const hermesFolders: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin/hermesc',
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

/** What the Android host ships: the app as bytecode, and its pictures as resources. */
export async function buildForAndroid(folder: string): Promise<{ bytecode: string; bytes: number }> {
  rmSync(folder, { recursive: true, force: true });
  const assets = path.join(folder, 'assets');
  mkdirSync(assets, { recursive: true });
  const source = path.join(folder, 'index.android.js');
  const bytecode = path.join(assets, 'index.android.bundle');
  const result = await build('src/app/index.ts', 'android', source, false);
  const compiler = path.join(
    project,
    'node_modules/hermes-compiler/hermesc',
    hermesFolders[process.platform] ?? '',
  );
  execFileSync(compiler, ['-emit-binary', '-O', '-w', '-out', bytecode, source]);
  rmSync(source, { force: true });
  for (const asset of result.assets ?? []) copyAndroidAsset(asset, path.join(folder, 'res'));
  return { bytecode, bytes: statSync(bytecode).size };
}

/** The app on the stand-in host, for the browser. */
export async function buildForBrowser(folder: string): Promise<{ bytes: number }> {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  const script = path.join(folder, 'app.js');
  const result = await build('standin/browser/index.ts', 'web', script, true);
  for (const asset of result.assets ?? []) {
    asset.files.forEach((file, at) => {
      const scale = asset.scales[at] === 1 ? '' : `@${asset.scales[at]}x`;
      copyInto(folder, path.join(asset.httpServerLocation, `${asset.name}${scale}.${asset.type}`), file);
    });
  }
  return { bytes: statSync(script).size };
}

async function build(
  entry: string,
  platform: 'android' | 'web',
  out: string,
  minify: boolean,
): Promise<RunBuildResult> {
  const config = await loadConfig({ cwd: project, resetCache: false });
  const result = await runBuild(config, {
    entry,
    platform,
    dev: false,
    minify,
    assets: true,
    out,
    bundleOut: out,
  });
  // Metro may add its own ending.
  const written = `${out.replace(/\.js$/, '')}.js`;
  if (written !== out) renameSync(written, out);
  if (readFileSync(out).length === 0) throw new Error(`${out} is empty`);
  return result;
}

function copyAndroidAsset(asset: AssetData, resources: string): void {
  asset.files.forEach((file, at) => {
    const folder = getAndroidResourceFolderName(asset, asset.scales[at] ?? 1);
    copyInto(resources, path.join(folder, `${getAndroidResourceIdentifier(asset)}.${asset.type}`), file);
  });
}

function copyInto(folder: string, name: string, file: string): void {
  const target = path.join(folder, name);
  mkdirSync(path.dirname(target), { recursive: true });
  copyFileSync(file, target);
}
