/*
 * Checks which picture a line shows for its colour and which for its product, and the address that
 * is made for each. The table covers lines of the order, built from raw fields and resolved
 * through a lookup of config paths. The last test does the same for a line of the host, which
 * takes an object of paths instead. The sample pictures mix field spellings as well as number and
 * text ids, and all of them have to be understood.
 */
import { pickColorPicUrl as pickHostColorPicUrl } from '#/config/productImageUrls';
import type { PicPath } from '#/store/useAppStore';
import * as host from './hostDriven/batchLines';
import { cartLinesFromCartProducts } from './inApp/batchLines';
import { pickColorPicUrl, pickPicUrl } from './inApp/batchPictures';

const configuration: Record<string, string> = {
  'login_data.visit_server_url': 'http://server',
  'constant.UPLOADS_PATH': './uploads/',
  'login_user.sys_path': 'sys88/',
  'config.upload_dir.1': 'product/',
  'config.upload_dir.5': 'cloth/',
};
const read = (path: string) => configuration[path];
/**
 * Only the first slash is replaced, which suits a file with one folder: 'product/red.png' ends as
 * 'product/medium_red.png'.
 */
const medium = (file: string) => `http://server/uploads/sys88/${file.replace('/', '/medium_')}`;

/**
 * Target '0' stands for the product as a whole here, while 7 and 8 are matched with the colour of
 * a line.
 */
const general = { id: 1, file_url: 'general.png', target_id: '0' };
const red = { id: 3, file_url: 'red.png', target_id: 7 };
const blue = { id: 9, fileUrl: 'blue.png', targetId: '8' };
/**
 * Relation type 5 goes with the folder 'cloth/', the entry `upload_dir.5` above.
 */
const cloth = { id: '12', file_url: 'cloth.png', target_id: 8, relation_type: 5 };

// Every line has colour 7. The third value is the picture expected for the colour, the fourth the
// one for the product; null means none.
test.each([
  ['its colour’s and the product’s', { pics: [general, red] }, 'product/red.png', 'product/general.png'],
  [
    'a cover before others',
    { pics: [red, { ...red, file_url: 'best.png', cover: 1 }] },
    'product/best.png',
    'product/red.png',
  ],
  ['of other colours the newest', { pics: [blue, cloth] }, null, 'cloth/cloth.png'],
  [
    'a file of its own',
    { image_file_url: 'own.png', pics: general },
    'product/own.png',
    'product/general.png',
  ],
  ['none, where the order page chose none', { __displayImageFileUrl: null, pics: [red] }, null, null],
  [
    'an address as it is',
    { productImageFileUrl: 'http://other/a.png' },
    'http://other/a.png',
    'http://other/a.png',
  ],
])('a line of the order shows %s', (_, fields, ofColor, ofProduct) => {
  const [line] = cartLinesFromCartProducts([{ color_id: '7', ...fields }]);
  if (!line) throw new Error('No line');
  // Null and complete addresses are expected unchanged, other files in their medium size.
  const address = (file: string | null) => (file === null || file.startsWith('http') ? file : medium(file));
  expect(pickColorPicUrl(line, read)).toBe(address(ofColor));
  expect(pickPicUrl(line, read)).toBe(address(ofProduct));
});

test('a line of the host shows the large picture at the address that the host’s paths make', () => {
  // The cover flag decides for the product only: for the colour, the picture of colour 7 still
  // wins.
  const [line] = host.cartLinesFromCartProducts([{ color_id: 7, pics: [{ ...general, is_cover: 1 }, red] }]);
  if (!line) throw new Error('No line');
  const paths: PicPath = { uploads_path: '/uploads/', sys_path: 'sys88/', upload_dir: { 1: 'product/' } };
  expect(pickHostColorPicUrl(line, 'http://server', paths)).toBe(
    'http://server/uploads/sys88/product/red.png',
  );
  expect(host.pickPicUrl(line, 'http://server', paths)).toBe(
    'http://server/uploads/sys88/product/general.png',
  );
});
