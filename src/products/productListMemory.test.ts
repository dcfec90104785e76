/*
 * Checks what the device keeps for product lists: the choice of sorting and display, and the
 * keywords searched. The preferences hold their state in module variables, so each of their tests
 * loads the module afresh over storage that is already filled. The search history is called
 * directly, and storage is emptied before each test so that its keys can be compared exactly.
 */
import { appKeyValueStorage } from '#/store/keyValueStorage';
import {
  clearProductSearchHistory,
  loadProductSearchHistory,
  recordProductSearchHistory,
  removeProductSearchHistory,
} from './productSearchHistory';

const PREFERENCES = 'business.product.list.preferences.v1';

beforeEach(() => {
  appKeyValueStorage.clearAll();
  jest.spyOn(console, 'warn').mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

describe('how products are listed', () => {
  /** The app after a start, with what is stored on the device. */
  function startApp(storedText: string) {
    const app = {} as typeof import('./productListPreferences') & { stored(): string | undefined };
    // Modules required in here get a registry of their own, so a choice or a reading remembered by
    // an earlier test is gone. Storage has to come from the same registry, because the preferences
    // load theirs there too.
    jest.isolateModules(() => {
      const storage: typeof appKeyValueStorage = require('#/store/keyValueStorage').appKeyValueStorage;
      storage.set(PREFERENCES, storedText);
      Object.assign(app, require('./productListPreferences'), {
        stored: () => storage.getString(PREFERENCES),
      });
    });
    return app;
  }

  test.each([
    ['{"sortKey":"sales","sortDirection":"desc","displayMode":"small"}', 'sales', 'desc', 'small'],
    ['{"sortKey":"sales","sortDirection":"up","displayMode":"small"}', 'productNo', 'asc', 'small'],
    ['{"sortKey":"price","sortDirection":"desc"}', 'productNo', 'asc', 'large'],
    ['sales', 'productNo', 'asc', 'large'],
  ])('the stored %s is read as far as it is valid', async (text, sortKey, sortDirection, displayMode) => {
    const app = startApp(text);
    await app.hydrateProductListPreferences();
    expect(app.productListPreferences()).toEqual({ sortKey, sortDirection, displayMode, hydrated: true });
  });

  test('a choice is stored, and wins over a stored one that is still being read', async () => {
    const app = startApp('{"sortKey":"sales","sortDirection":"desc","displayMode":"small"}');
    // Not awaited yet: the choice is made while the read is pending. The stored display mode is
    // given up together with the stored sorting, so large is expected and not small.
    const reading = app.hydrateProductListPreferences();
    app.setProductListSortPreference('createTime', 'asc');
    await reading;
    const chosen = { sortKey: 'createTime', sortDirection: 'asc', displayMode: 'large' };
    expect(app.productListPreferences()).toEqual({ ...chosen, hydrated: true });
    expect(app.stored()).toBe(JSON.stringify(chosen));
    app.setProductListDisplayMode('small');
    expect(app.stored()).toBe(JSON.stringify({ ...chosen, displayMode: 'small' }));
  });
});

describe('what was searched', () => {
  test('the newest comes first, each once whatever its case, at most ten', async () => {
    // Abc takes the place of abc and moves to the front, and the blank keyword is not recorded.
    for (const keyword of ['abc', 'x', ' Abc ', '  '])
      await recordProductSearchHistory(keyword, '12:sales 1');
    expect(await loadProductSearchHistory('12:sales 1')).toEqual(['Abc', 'x']);
    expect(await loadProductSearchHistory('12:sales 2')).toEqual([]);
    expect(appKeyValueStorage.getAllKeys()).toEqual(['business.product.search.history.v2:12%3Asales%201']);
    // Started together, each must build on the list left by the one before. Ten new keywords then
    // push out Abc and x, and none of the ten is lost.
    await Promise.all(
      Array.from({ length: 10 }, (_, at) => recordProductSearchHistory(`k${at}`, '12:sales 1')),
    );
    const history = await loadProductSearchHistory('12:sales 1');
    expect([history.length, history[0], history[9]]).toEqual([10, 'k9', 'k0']);
  });

  test('one keyword or all of them can be forgotten', async () => {
    await recordProductSearchHistory('abc');
    await recordProductSearchHistory('x');
    await removeProductSearchHistory(' ABC ');
    expect(await loadProductSearchHistory()).toEqual(['x']);
    await removeProductSearchHistory('x');
    expect(appKeyValueStorage.getAllKeys()).toEqual([]);
    // Clearing is asked for while y is still being recorded, and it still has the last word.
    await Promise.all([recordProductSearchHistory('y'), clearProductSearchHistory()]);
    expect(appKeyValueStorage.getAllKeys()).toEqual([]);
  });

  test.each([
    ['[1, " a ", "", "A", "b"]', ['a', 'b']],
    ['{"a": 1}', []],
    ['abc', []],
  ])('the stored %s is read as %j', async (text, history) => {
    // In the first case 1 is no text, the empty one is dropped and A repeats a, which leaves a and
    // b.
    appKeyValueStorage.set('business.product.search.history.v1', text);
    expect(await loadProductSearchHistory()).toEqual(history);
  });

  test('a change that can’t be stored is told, and holds up no other', async () => {
    jest.spyOn(console, 'error').mockImplementation();
    // Just the first write fails: its error reaches the caller, and the next keyword is stored as
    // usual.
    const set = jest.spyOn(appKeyValueStorage, 'set').mockImplementationOnce(() => {
      throw new Error('full');
    });
    await expect(recordProductSearchHistory('a')).rejects.toThrow('full');
    set.mockRestore();
    await recordProductSearchHistory('b');
    expect(await loadProductSearchHistory()).toEqual(['b']);
  });
});
