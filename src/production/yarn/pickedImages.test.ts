/*
 * Checks the size limit at its boundary and without a reported size, and that an incomplete
 * picture is dropped while a kept one is named after its path.
 */
import { exceedsImageSizeLimit, readPickedImages } from './pickedImages';

const LIMIT = 15 * 1024 * 1024;

// In the last case, (LIMIT / 3) * 4 + 4 base64 characters count as LIMIT + 3 bytes.
test.each([
  ['as large as allowed', { size: LIMIT, data: '' }, false],
  ['too large', { size: LIMIT + 1, data: '' }, true],
  ['too large by its data alone', { size: undefined, data: 'A'.repeat((LIMIT / 3) * 4 + 4) }, true],
])('a picture %s', (_, picture, isTooLarge) => {
  expect(exceedsImageSizeLimit(picture)).toBe(isTooLarge);
});

test('a picture without its kind or its data is left out', () => {
  const whole = {
    path: '/tmp/a/b.png',
    mime: 'image/png',
    width: 4,
    height: 3,
    size: 9,
    filename: 'x',
    data: 'QQ',
  };
  const pictures = [whole, { ...whole, mime: undefined }, { ...whole, data: undefined }];
  expect(readPickedImages(pictures).map(({ filename }) => filename)).toEqual(['b.png']);
});
