/*
 * Checks how the files of an order's local pictures are named, stored, found missing and deleted,
 * using a simulated phone storage. Pictures come in from the picker or by download and end up in a
 * folder made from the order's type and kind. The tests on deletion make sure that files
 * elsewhere, and those of another kind of order, are left alone.
 */
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { copyFile, fileExists } from '#/utils/deviceFiles';
import { phoneFiles } from '#standin/host/phoneFiles';
import {
  copyPickerImageToOrderDraftDirectory,
  downloadImageToOrderDraftDirectory,
  isOrderDraftAttachmentPath,
  orderDraftAttachmentImagesDirectory,
  pruneMissingOrderDraftAttachments,
  removeOrderDraftAttachmentDirectory,
  removeOrderDraftAttachmentFile,
} from './draftAttachmentFiles';

const scope = { orderType: 'sales-order', kind: 'create' } as const;
/**
 * The folder that belongs to `scope`: its type and its kind each become a part of the path.
 */
const folder = '/files/sales-order-draft-attachments/sales-order/create/images';

beforeEach(() =>
  phoneFiles
    .set('/cache/IMG_1.HEIC', new Blob(['picture']))
    .set('/cache/IMG_2.JPG', new Blob(['picture']))
    .set('/cache/taken', new Blob(['x'])),
);
afterEach(() => jest.restoreAllMocks());

// The file's own ending stays, in its own case, if it fits the type: JPG with image/jpeg.
// Otherwise the type decides, so HEIC told as image/jpeg becomes jpg. An unlisted type such as
// image/gif, or none, gives jpg.
test.each([
  ['file:///cache/IMG_1.HEIC', 'image/heic', 'HEIC'],
  ['file:///cache/IMG_1.HEIC', 'image/jpeg', 'jpg'],
  ['file:///cache/IMG_2.JPG', 'image/jpeg', 'JPG'],
  ['/cache/taken', 'image/webp', 'webp'],
  ['/cache/taken', 'image/gif', 'jpg'],
  ['/cache/taken', undefined, 'jpg'],
])('%s of type %s is kept as a %s file', async (path, mime, extension) => {
  const copy = await copyPickerImageToOrderDraftDirectory({ path, mime }, scope, 2);
  expect(copy).toMatchObject({ kind: 'local', mime, localPath: `${folder}/${copy.captionName}` });
  // The 2 in the name is the index passed above.
  expect(copy.captionName).toMatch(new RegExp(`^sale-order-\\d+-2-\\d+\\.${extension}$`));
  expect(await fileExists(copy.localPath)).toBe(true);
});

// An image ending in the caption goes before that of the address, so a.png with Stain.jpeg becomes
// jpeg. The 12 of "Label of 3.12" is no such ending and png stays, while a caption without a dot
// gives jpg. A query after the address is ignored.
test.each([
  ['big_a.png?v=2', '', 'png'],
  ['a.png', 'Stain.jpeg', 'jpeg'],
  ['a.png', 'Stain', 'jpg'],
  ['a.jpg', 'sale-order-1-0-2.HEIC', 'jpg'],
  ['a.png', 'Label of 3.12', 'png'],
  ['a', 'Stain.webp', 'webp'],
])('%s with the caption "%s" is downloaded as a %s file', async (name, caption, extension) => {
  // Makes a new `Response` for each call, since a body can be read only once.
  jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('picture'));
  const picture = await downloadImageToOrderDraftDirectory(`http://server/${name}`, scope, 0, caption);
  const fileName = picture.localPath.slice(folder.length + 1);
  expect(fileName).toMatch(new RegExp(`^sale-order-\\d+-0-\\d+\\.${extension}$`));
  // The caption is kept as given, whatever ending the file got; an empty one is replaced by the
  // file's name.
  expect(picture.captionName).toBe(caption || fileName);
});

test('a refused download leaves nothing', async () => {
  const url = 'http://server/a.png';
  const before = phoneFiles.size;
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 404 }));
  await expect(downloadImageToOrderDraftDirectory(url, scope, 0)).rejects.toThrow(
    'Image download failed (404)',
  );
  // The status has to be checked before anything is written, or an error page would be kept as a
  // picture.
  expect(phoneFiles.size).toBe(before);
});

test('a restored order loses the pictures whose files are gone, and only them', async () => {
  const kept = await copyPickerImageToOrderDraftDirectory(
    { path: '/cache/taken', mime: undefined },
    scope,
    0,
  );
  const lost = { ...kept, localPath: `${folder}/lost.jpg` };
  const saved = { kind: 'server', galleryId: '5', fileUrl: 'a.png' } as never;
  const whole = { ...createBasicOrderDraft(), attachments: [saved, kept] };
  // With nothing missing the very same object comes back, so a caller can tell by identity that
  // nothing changed.
  expect(await pruneMissingOrderDraftAttachments(whole)).toBe(whole);
  const broken = { ...whole, attachments: [lost, saved, kept] };
  // The server picture stays although it has no file on the phone; just local ones are looked up.
  expect((await pruneMissingOrderDraftAttachments(broken)).attachments).toEqual([saved, kept]);
});

test('only an order’s own files are deleted', async () => {
  const own = await copyPickerImageToOrderDraftDirectory({ path: '/cache/taken', mime: undefined }, scope, 0);
  // A path outside the draft folder is passed over without an error, even if an attachment names
  // it.
  await removeOrderDraftAttachmentFile({ ...own, localPath: '/cache/taken' });
  await removeOrderDraftAttachmentFile({ ...own, localPath: `file://${own.localPath}` });
  expect([await fileExists('/cache/taken'), await fileExists(own.localPath)]).toEqual([true, false]);
  // This folder's name merely begins like the draft folder's, so comparing the start of the path
  // without the closing slash wouldn't do.
  expect(isOrderDraftAttachmentPath('/files/sales-order-draft-attachments-2/a.png')).toBe(false);

  const edited = { ...scope, kind: 'edit' } as const;
  const other = `${orderDraftAttachmentImagesDirectory(edited)}/a.png`;
  await copyFile('/cache/taken', other);
  await removeOrderDraftAttachmentDirectory(scope);
  // The second call finds no folder and must still succeed.
  await removeOrderDraftAttachmentDirectory(scope);
  expect([await fileExists(folder), await fileExists(other)]).toEqual([false, true]);
});
