/*
 * Checks how references become picture addresses, which picture of an item is taken, and how the
 * address of one copy leads to another. `setTestConfig` puts a fresh tree in place before each
 * test and takes it away afterwards, so a test may replace it with its own.
 */
import { setTestConfig } from '#standin/jest/fixedConfig';
import { AppFixedConfigAccessor } from './AppFixedConfigAccessor';
import { valueAtPath } from './configPaths';
import {
  productBigImageUrl,
  productOriginalImageUrl,
  resolveProductImageFileUrl,
  resolveProductImageUrl,
} from './productImageUrls';

/**
 * Put together from the tree below: the server, "uploads", "sys88" and "product", with one slash
 * between them.
 */
const base = 'https://server/uploads/sys88/product';
const tree = (uploadsPath = './uploads/') => ({
  login_data: { visit_server_url: 'https://server/' },
  constant: { UPLOADS_PATH: uploadsPath },
  login_user: { sys_path: 'sys88/' },
  config: { upload_dir: { 1: 'product/' } },
});

beforeEach(() => setTestConfig(tree()));
afterEach(() => setTestConfig());

test.each([
  ['shirt.jpg', undefined, `${base}/medium_shirt.jpg`],
  ['/shirt.jpg/', 'small', `${base}/small_shirt.jpg`],
  ['big_shirt.jpg', 'small', `${base}/big_shirt.jpg`],
  ['shirt.jpg', 'original', `${base}/shirt.jpg`],
  ['https://other/shirt.jpg', 'small', 'https://other/shirt.jpg'],
  ['data:image/png;base64,AAAA', 'small', 'data:image/png;base64,AAAA'],
  ['  ', 'small', ''],
] as const)('the picture %j in size %s lies at %s', (reference, size, expected) => {
  expect(resolveProductImageFileUrl(reference, { size })).toBe(expected);
  // The same tree, now through a lookup passed in, must give the same address as the shared
  // configuration.
  const getConfigValue = (path: string) => valueAtPath(tree(), path);
  expect(resolveProductImageFileUrl(reference, { size, getConfigValue })).toBe(expected);
});

// Without an upload root a file name gives an empty text, not an address that leads nowhere.
test.each(['', './', '/'])('with the upload root %j no picture has an address', uploadsPath => {
  setTestConfig(tree(uploadsPath));
  expect(AppFixedConfigAccessor.productPicBaseUrl()).toBe('');
  expect(resolveProductImageFileUrl('shirt.jpg')).toBe('');
});

test.each([
  [{ imageUrl: 'https://other/a.jpg', file_url: 'b.jpg' }, 'https://other/a.jpg'],
  [{ imageUrl: '  ', file_url: 'b.jpg' }, `${base}/medium_b.jpg`],
  [{ fileUrl: '  ', pics: [{}, { picUrl: 'c.jpg' }, 'd.jpg'] }, `${base}/medium_c.jpg`],
  [{ pics: { imageUrl: 'e.jpg' } }, `${base}/medium_e.jpg`],
  [{ pics: [] }, ''],
  [null, ''],
])('of %j the first usable picture is shown', (item, expected) => {
  // A blank `imageUrl` or `fileUrl` does not end the search. In the third row the empty record is
  // passed over as well, and "c.jpg" wins over "d.jpg" because it comes first.
  expect(resolveProductImageUrl(item)).toBe(expected);
});

test.each([
  [`${base}/small_a.jpg`, `${base}/big_a.jpg`, `${base}/a.jpg`],
  [`${base}/a.jpg`, `${base}/a.jpg`, `${base}/a.jpg`],
  [`${base}/medium_a.jpg?v=2`, `${base}/big_a.jpg?v=2`, `${base}/a.jpg?v=2`],
  ['/medium_a.jpg', '/big_a.jpg', '/medium_a.jpg'],
  ['medium_a.jpg', 'big_a.jpg', 'a.jpg'],
])('%s has a big copy and an unscaled file', (url, big, original) => {
  // The query survives both changes. A path that begins with a slash but has no host keeps its
  // prefix when the original is asked for, while the bare file name loses it.
  expect(productBigImageUrl(url)).toBe(big);
  expect(productOriginalImageUrl(url)).toBe(original);
});
