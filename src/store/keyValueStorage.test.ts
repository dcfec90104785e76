/*
 * Checks the round trip of values through simpleStorage and how both storage layers tell a missing
 * entry, an empty text and a failure apart.
 */
import { appKeyValueStorage, keyValueStorageAdapter, simpleStorage } from './keyValueStorage';

beforeEach(() => {
  appKeyValueStorage.clearAll();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

// Texts are stored without quotes and parsed when read, so '123' returns as the number 123, while
// 'two words' isn't JSON and returns unchanged.
test.each([
  ['a record', { size: 'XL', count: 2 }, { size: 'XL', count: 2 }],
  ['a text', 'two words', 'two words'],
  ['a text of digits', '123', 123],
  ['a switch', false, false],
])('%s comes back from the storage', async (_, value, expected) => {
  await simpleStorage.setStorage('key', value);
  expect(await simpleStorage.getStorage('key')).toEqual(expected);
});

test('a missing key is nothing, also among others', async () => {
  await keyValueStorageAdapter.setMany({ first: '1', empty: '' });
  expect(await keyValueStorageAdapter.getMany(['first', 'empty', 'missing'])).toEqual({
    first: '1',
    empty: '',
    missing: null,
  });
  expect(await simpleStorage.getStorage('missing')).toBeNull();
});

test('a failed read is nothing, a failed write reaches the caller', async () => {
  const failure = new Error('Disk full');
  // Reads and writes both fail from here on. Lenient reads answer null, which looks like a missing
  // key; getItemStrict and the writes reject with the very same error.
  for (const method of ['getString', 'set'] as const) {
    jest.spyOn(appKeyValueStorage, method).mockImplementation(() => {
      throw failure;
    });
  }
  expect(await keyValueStorageAdapter.getItem('key')).toBeNull();
  expect(await keyValueStorageAdapter.getMany(['key'])).toEqual({ key: null });
  expect(await simpleStorage.getStorage('key')).toBeNull();
  await expect(keyValueStorageAdapter.getItemStrict('key')).rejects.toBe(failure);
  await expect(simpleStorage.setStorage('key', 1)).rejects.toBe(failure);
});
