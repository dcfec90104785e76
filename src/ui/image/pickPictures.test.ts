// biome-ignore lint/correctness/useReactNativePlatformComponents: the app runs on Android alone.
import { PermissionsAndroid } from 'react-native';
import { installTestHost } from '#standin/jest/host';
import { pickPictures } from './pickPictures';

const host = installTestHost();
/**
 * Stands in for the system's permission dialog, whose answer each test can set.
 */
const request = jest.spyOn(PermissionsAndroid, 'request');

// Granted again before each test, so the refusal in the last one doesn't carry over to others.
beforeEach(() => request.mockResolvedValue('granted'));

test('one picture of the camera, several of the album', async () => {
  expect(await pickPictures({ source: 'camera' })).toHaveLength(1);
  // The one `maxSide` must arrive as both the width and the height limit.
  const pictures = await pickPictures({ source: 'album', limit: 2, maxSide: 2880, includeBase64: true });
  expect(pictures).toHaveLength(2);
  expect(pictures[0]).toMatchObject({ path: expect.stringMatching(/^file:/), mime: 'image/png', size: 109 });
  expect(host.calls.at(-1)?.args[0]).toMatchObject({ maxWidth: 2880, maxHeight: 2880, selectionLimit: 2 });
});

// The quality of 1 leaves the picker's type alone, so the JPEG in the row of HEIC at 1 is the
// picker's own answer. Without a type the album gives a PNG, which keeps its name at 0.95.
test.each([
  ['image/heic', 0.95, 'image/jpeg'],
  ['image/webp', 0.95, 'image/jpeg'],
  ['image/gif', 0.95, 'image/jpeg'],
  ['image/gif', 1, 'image/gif'],
  ['image/heic', 1, 'image/jpeg'],
  [undefined, 0.95, 'image/png'],
] as const)('a photo of type %s, picked with a quality of %d, is %s', async (type, quality, mime) => {
  host.album.lay({ type });
  expect(await pickPictures({ source: 'album', quality })).toMatchObject([{ mime }]);
});

test('a photo that the phone can’t read stays what it is', async () => {
  // At 0.95 a readable HEIC would be named a JPEG; the missing width is what prevents it here.
  host.album.lay({ type: 'image/heic', isBroken: true });
  expect(await pickPictures({ source: 'album', quality: 0.95 })).toMatchObject([{ mime: 'image/heic' }]);
});

// `didCancel` itself isn't read: an answer with neither an error nor assets counts as cancelled.
// An error code other than 'permission' becomes the general failure.
test.each([
  ['album', { didCancel: true }, 'E_PICKER_CANCELLED'],
  ['album', { errorCode: 'permission' }, 'E_NO_LIBRARY_PERMISSION'],
  ['camera', { errorCode: 'permission' }, 'E_NO_CAMERA_PERMISSION'],
  ['camera', { errorCode: 'camera_unavailable' }, 'E_PICKER_FAILED'],
] as const)('the %s answers %j: %s', async (source, response, code) => {
  // Both launchers get the answer, so a row needs to name just its source.
  for (const method of ['launchCamera', 'launchImageLibrary']) {
    host.answer('ImagePicker', method, (_options, answer) => answer(response));
  }
  await expect(pickPictures({ source })).rejects.toMatchObject({ code });
});

test('without the permission the camera stays closed', async () => {
  request.mockResolvedValue('denied');
  await expect(pickPictures({ source: 'camera' })).rejects.toMatchObject({ code: 'E_NO_CAMERA_PERMISSION' });
});
