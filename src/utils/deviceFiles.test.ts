/*
 * Runs the file helpers against the test host's files, with `fetch` replaced so that each download
 * ends as the test wants. What counts is both the answer and what is left at the path afterwards.
 * Spies are restored after each test.
 */
import { phoneFile } from '#standin/host/phoneFiles';
import { installTestHost } from '#standin/jest/host';
import { copyFile, deleteFile, documentDirectory, downloadFile, fileExists, makeFolder } from './deviceFiles';

afterEach(() => jest.restoreAllMocks());

test('files are copied, found and deleted with their folder', async () => {
  const folder = `${documentDirectory()}/drafts/images`;
  await makeFolder(folder);
  // The second call finds the folder there and must not fail.
  await makeFolder(folder);
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('picture'));
  expect(await downloadFile('http://server/a.png', `${folder}/a.png`)).toBe(200);
  await copyFile(`file://${folder}/a.png`, `${folder}/b.png`);
  expect(await phoneFile(`${folder}/b.png`)?.text()).toBe('picture');
  await deleteFile(folder);
  // Nothing is left to delete by now, which must pass quietly too.
  await deleteFile(folder);
  expect(await fileExists(`${folder}/b.png`)).toBe(false);
});

test('nothing of a refused, broken or stalled download stays', async () => {
  const fetch = jest
    .spyOn(globalThis, 'fetch')
    .mockResolvedValueOnce(new Response('error page', { status: 404 }));
  expect(await downloadFile('http://server/a.png', '/files/a.png')).toBe(404);
  fetch.mockRejectedValueOnce(new Error('offline'));
  await expect(downloadFile('http://server/a.png', '/files/a.png')).rejects.toThrow('offline');
  jest.useFakeTimers();
  // Never settles by itself: only the abort signal ends it, as with a server that falls silent.
  fetch.mockImplementationOnce(
    (_url, init) =>
      new Promise((_, reject) => {
        init?.signal?.addEventListener('abort', () => reject(new Error('cancelled')));
      }),
  );
  // The expectation is attached before the clock moves, so the rejection already has a handler
  // when it comes.
  const stalled = expect(downloadFile('http://server/a.png', '/files/a.png')).rejects.toThrow('cancelled');
  // Just as long as `DOWNLOAD_PATIENCE`; a longer wait there needs a longer one here.
  await jest.advanceTimersByTimeAsync(30_000);
  await stalled;
  jest.useRealTimers();
  expect(await fileExists('/files/a.png')).toBe(false);
});

test('a host without a file system has no document directory', () => {
  // A fresh set of modules, so that the package is loaded anew and meets the failing answer.
  jest.isolateModules(() => {
    installTestHost().answer('FileAccess', 'getConstants', () => {
      throw new Error('not linked');
    });
    expect(require('./deviceFiles').documentDirectory()).toBeUndefined();
  });
});
