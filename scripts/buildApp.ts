import { execFile } from 'node:child_process';
import { copyFileSync, mkdirSync, rmSync, statSync, utimesSync } from 'node:fs';
import path from 'node:path';
import { promisify } from 'node:util';
import {
  getAndroidResourceFolderName,
  getAndroidResourceIdentifier,
} from '@react-native/assets-registry/path-support';
import { type AssetData, loadConfig, type ReadOnlyGraph, runBuild } from 'metro';

const project = path.join(__dirname, '..');
const hermesFolders: Partial<Record<NodeJS.Platform, string>> = {
  linux: 'linux64-bin/hermesc',
  darwin: 'osx-bin/hermesc',
  win32: 'win64-bin/hermesc.exe',
};

export const PHONE_SCRIPT = 'index.android.js';

export interface Built {
  bytes: number;
  /** What each module adds to the script. */
  modules: { name: string; bytes: number }[];
}

/** What the Android host ships: the app as bytecode, and its pictures as resources. */
export async function buildForAndroid(folder: string, { keepsScript = false } = {}): Promise<Built> {
  const { modules } = await buildForPhone(folder);
  const script = path.join(folder, PHONE_SCRIPT);
  const assets = path.join(folder, 'assets');
  mkdirSync(assets);
  const bytecode = path.join(assets, 'index.android.bundle');
  const compiler = path.join(
    project,
    'node_modules/hermes-compiler/hermesc',
    hermesFolders[process.platform] ?? '',
  );
  await promisify(execFile)(compiler, ['-emit-binary', '-O', '-w', '-out', bytecode, script]);
  if (!keepsScript) rmSync(script);
  return { bytes: statSync(bytecode).size, modules };
}

/** What the stand-in for the phone runs: the script as it is before it becomes bytecode, and the same pictures. */
export async function buildForPhone(folder: string): Promise<Built> {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  const started = new Date();
  const script = path.join(folder, PHONE_SCRIPT);
  const { assets, modules } = await build('src/app/index.ts', 'android', script, false);
  for (const asset of assets) copyAndroidAsset(asset, path.join(folder, 'res'));
  // What is edited meanwhile is newer.
  utimesSync(script, started, started);
  return { bytes: statSync(script).size, modules };
}

/** The app on the stand-in host, for the browser; `entry` may name another page. */
export async function buildForBrowser(folder: string, entry = 'standin/browser/index.ts'): Promise<Built> {
  rmSync(folder, { recursive: true, force: true });
  mkdirSync(folder, { recursive: true });
  const script = path.join(folder, 'app.js');
  const { assets, modules } = await build(entry, 'web', script, true);
  for (const asset of assets) {
    asset.files.forEach((file, at) => {
      const scale = asset.scales[at] === 1 ? '' : `@${asset.scales[at]}x`;
      copyInto(folder, path.join(asset.httpServerLocation, `${asset.name}${scale}.${asset.type}`), file);
    });
  }
  return { bytes: statSync(script).size, modules };
}

async function build(
  entry: string,
  platform: 'android' | 'web',
  out: string,
  minify: boolean,
): Promise<{ assets: readonly AssetData[]; modules: Built['modules'] }> {
  const config = await loadConfig({ cwd: project });
  const modules: Built['modules'] = [];
  const serializer = {
    ...config.serializer,
    experimentalSerializerHook({ dependencies }: ReadOnlyGraph) {
      for (const { path: file, output } of dependencies.values()) {
        const bytes = output.reduce((sum, { data }) => sum + (data as { code: string }).code.length, 0);
        modules.push({ name: path.relative(project, file), bytes });
      }
    },
  };
  // Errors come back by themselves; the rest of what Metro tells is its own greeting.
  const reporter = { update() {} };
  const { assets = [] } = await runBuild(
    { ...config, serializer, reporter },
    {
      entry,
      platform,
      dev: false,
      minify,
      assets: true,
      out,
      bundleOut: out,
      // The phone's engine knows classes by itself.
      unstable_transformProfile: platform === 'android' ? 'hermes-stable' : 'default',
    },
  );
  return { assets, modules };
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
