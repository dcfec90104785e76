/*
 * Reads the source files under this folder as plain text, takes the module names out of their
 * import statements and lists each one that mayImport refuses. A refused name fails the test
 * together with its file. Both ends of an import are reduced to a folder by folderOf and compared
 * by their place in the list of layers.
 */
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';

/** Lowest first. A folder imports only from lines above its own here, types included. */
const layers = [
  'assets',
  'utils',
  'bridge',
  'store',
  'config',
  'network',
  'data',
  'ui',
  'customers users messages settings production',
  'order/lines',
  'instock-lookups',
  'order/draft',
  'order/form',
  'order/customer order/attachments',
  'order/selected-list',
  'products',
  'payments',
  'import-association',
  'rfid',
  'order/cart',
  'order/cart-views',
  'order/workflow',
  'order/saved',
  'batch stocktaking',
  'sales-order',
  'sale-detail return-order',
  'stock-in',
  'scan-stock-in',
  'app',
].map(line => line.split(' '));

/**
 * Only names in single quotes match; a bare import, a require and a dynamic import count as well.
 */
const imports = /(?:\bfrom|\bimport|\brequire\(|\bimport\()\s*'([^']+)'/g;

test('no folder imports from a later or a neighbouring one', () => {
  const wrong = readdirSync(__dirname, { recursive: true, encoding: 'utf8' })
    .filter(file => /\.tsx?$/.test(file) && !file.includes('.test.'))
    .flatMap(file => {
      const text = readFileSync(path.join(__dirname, file), 'utf8');
      return [...text.matchAll(imports)]
        .map(([, name = '']) => name)
        .filter(name => !mayImport(file, name))
        .map(name => `${file}: ${name}`);
    });
  expect(wrong).toEqual([]);
});

function mayImport(file: string, name: string): boolean {
  if (name.startsWith('#standin/')) return false;
  const target = name.startsWith('#/') ? name.slice(2) : name.startsWith('.') && path.join(file, '..', name);
  if (!target) return true;
  const [from, to] = [folderOf(file), folderOf(target)];
  return from === to || layerOf(from) > layerOf(to);
}

/**
 * Each part of order is a folder of its own; elsewhere the topmost folder decides.
 */
function folderOf(file: string): string {
  const [area = '', part] = file.split(path.sep);
  return area === 'order' ? `${area}/${part}` : area;
}

/**
 * Throws for an unlisted folder, so a new one needs its place in the list once an import crosses
 * its border.
 */
function layerOf(folder: string): number {
  const layer = layers.findIndex(folders => folders.includes(folder));
  if (layer < 0) throw new Error(`src/${folder} stands in no layer.`);
  return layer;
}
