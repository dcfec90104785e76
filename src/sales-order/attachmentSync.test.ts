import { valueAtPath } from '#/config/configPaths';
import { httpClient } from '#/network/HttpClient';
import { orderAttachmentUrl } from '#/order/attachments/orderAttachmentUrl';
import type { LocalOrderAttachment, OrderAttachment } from '#/order/draft/OrderAttachment';
import { useAppStore } from '#/store/useAppStore';
import { fixedConfiguration } from '#standin/company/configuration';
import { phoneFiles } from '#standin/host/phoneFiles';
import { withSampleCompany } from '#standin/jest/host';
import { attachmentsOf } from '#standin/server/attachmentActions';
import { SalesOrderAttachmentSyncError, syncSalesOrderAttachmentsAfterSave } from './attachmentSync';
import { uploadAttachments } from './uploadAttachments';

const UPLOAD = '/AppSyncData/uploadAttachmentFile';
const company = withSampleCompany();
/**
 * Raised before each test, so the first one works on 701 with the token save-701. Rows left by
 * earlier tests belong to other orders and don't show up in onServer.
 */
let relationId = 700;
let token = '';

/**
 * The file's content is its own name, so that a downloaded picture can be recognised. Without a
 * mime the type is taken from the file ending.
 */
function picture(name: string, mime?: string): LocalOrderAttachment {
  const localPath = `/files/${name}`;
  phoneFiles.set(localPath, new Blob([name]));
  return { kind: 'local', localPath, captionName: '', mime };
}

/**
 * Reads relationId and token at the time of the call, which is why a test can change the token
 * between two saves.
 */
const sync = (attachments: readonly OrderAttachment[]) =>
  syncSalesOrderAttachmentsAfterSave(String(relationId), attachments, token);
const onServer = () => attachmentsOf(company.server, '3', String(relationId)).map(row => row.cpation_name);

beforeEach(() => {
  const { server } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery: server.logIn() });
  httpClient.setBaseURL(server.apiUrl);
  relationId += 1;
  token = `save-${relationId}`;
  jest.spyOn(console, 'error').mockImplementation();
  jest.spyOn(console, 'warn').mockImplementation();
});
afterEach(() => {
  company.server.behave(UPLOAD);
  company.server.behave('/AppSyncData/deleteAttachment');
  jest.restoreAllMocks();
});

test('pictures go up five at a time, can be seen then, and go away once removed', async () => {
  // Seven is more than one batch of five, so the order of names must also hold across the second
  // batch.
  const names = Array.from({ length: 7 }, (_, at) => `${at}.png`);
  const saved = await sync(names.map(name => picture(name)));
  expect(onServer()).toEqual(names);
  // No caption was given, so it comes from the last part of the path: /files/3.png becomes 3.png.
  expect(saved).toMatchObject(names.map(captionName => ({ kind: 'server', captionName, relationType: '3' })));

  const config = fixedConfiguration({ serverUrl: company.server.url, sessionId: '', locale: 'en' } as never);
  const read = (path: string) => valueAtPath(config, path);
  const response = await fetch(orderAttachmentUrl(saved[3] as never, read));
  expect(await response.text()).toBe('3.png');

  // Marks 0 to 4 as removed, which leaves 5.png and 6.png. As nothing is added, this sync deletes
  // without uploading.
  const marked = saved.map((attachment, at) => (at < 5 ? { ...attachment, deleted: true } : attachment));
  expect(await sync(marked as OrderAttachment[])).toEqual(saved.slice(5));
  expect(onServer()).toEqual(names.slice(5));
});

test('a picture whose answer was lost is on the server once', async () => {
  // The connection breaks twice, after the server has handled the upload, so the repeated attempts
  // must not leave a second row.
  company.server.behave(UPLOAD, { disconnect: 'after', times: 2 });
  expect(await sync([picture('a.jpg')])).toMatchObject([{ kind: 'server', captionName: 'a.jpg' }]);
  expect(onServer()).toEqual(['a.jpg']);
});

test('what fails stays local, to go with the next save', async () => {
  const broken = picture('empty.png');
  // The .png ending passes the type check, so the failure comes from the upload itself, after the
  // sync has begun.
  phoneFiles.set(broken.localPath, new Blob([]));
  // Turns the rejection into a value, so that the attachments it carries can be checked and used
  // for the next save.
  const failure = await sync([picture('a.png'), broken]).catch(error => error);
  expect(failure).toBeInstanceOf(SalesOrderAttachmentSyncError);
  expect(failure).toMatchObject({
    message: 'The picture is empty.',
    attachments: [{ kind: 'server' }, broken],
  });
  phoneFiles.set(broken.localPath, new Blob(['full']));
  // Stands for the next save with a new token. The first picture is a server one by now, so just
  // the second is sent, and a.png isn't doubled.
  token += 'again';
  expect(await sync(failure.attachments)).toMatchObject([{ kind: 'server' }, { kind: 'server' }]);
  expect(onServer()).toEqual(['a.png', 'empty.png']);
});

test('nothing is sent with a picture that the server doesn’t take, nor after a refused removal', async () => {
  const [saved] = await sync([picture('a.png')]);
  const removed = { ...saved, deleted: true } as OrderAttachment;
  // The .heic picture is refused before the removal is sent, so a.png is still there although it
  // was marked as deleted.
  await expect(sync([removed, picture('b.heic')])).rejects.toThrow(t('Image upload failed'));
  expect(onServer()).toEqual(['a.png']);
  company.server.behave('/AppSyncData/deleteAttachment', { status: 0, info: 'No right' });
  // Here the removal itself is refused, and the upload of b.png must not start after that.
  await expect(sync([removed, picture('b.png')])).rejects.toThrow('No right');
  expect(onServer()).toEqual(['a.png']);
});

test('an expired session ends the upload', async () => {
  const files = ['1', '2', '3'].map(id => ({
    id,
    uri: '/a',
    name: 'a.png',
    mimeType: 'image/png',
    fields: {},
  }));
  // The answer is given once. Had the second or third file been sent after it, that one would not
  // carry this message, so the equal results show that the upload stopped at the first.
  company.server.behave(UPLOAD, { status: 999, info: 'Sign in again', times: 1 });
  const progress = jest.fn();
  const results = await uploadAttachments({ files, apiToken: token, batchSize: 1, onProgress: progress });
  expect(results).toEqual(files.map(({ id }) => ({ id, success: false, message: 'Sign in again' })));
  // One progress call with 3 of 3: the files that were not sent count as done too.
  expect(progress.mock.calls).toEqual([[3, 3]]);
  await expect(uploadAttachments({ files, apiToken: '' })).rejects.toThrow('附件上传参数无效');
});
