/*
 * Runs stores against the app's key-value storage and checks what is kept, what a new start makes
 * of a stored copy, and how failing storages and failing updates are handled. Writing and
 * restoring are asynchronous, so the persisted cases wait with settle() between steps.
 */
import { createPersistConfig, createStoreWithMiddleware } from './createStoreWithMiddleware';
import { appKeyValueStorage } from './keyValueStorage';

interface Shelf {
  settings: { apiUrl: string; keep?: string };
  boxes: string[];
}

/**
 * A function, so that each store starts with objects of its own.
 */
const shelf = (): Shelf => ({ settings: { apiUrl: '' }, boxes: [] });
const settle = () => new Promise(resolve => setTimeout(resolve, 5));
const createShelf = () =>
  createStoreWithMiddleware(
    shelf,
    'Shelf',
    createPersistConfig<Shelf>('shelf', 1, ({ settings }) => ({ settings })),
  );

beforeEach(() => {
  // The persisted stores share the key 'shelf', so a copy left by one test would be restored in
  // the next.
  appKeyValueStorage.clearAll();
  for (const method of ['log', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => jest.restoreAllMocks());

test('the chosen part is stored with each change, and what is in memory wins at the next start', async () => {
  const first = createShelf();
  await settle();
  first.setState({ settings: { apiUrl: 'https://old' }, boxes: ['red'] });
  await settle();
  expect(JSON.parse(appKeyValueStorage.getString('shelf') ?? '')).toEqual({
    state: { settings: { apiUrl: 'https://old' } },
    version: 1,
  });

  const second = createShelf();
  await settle();
  expect(second.getState()).toEqual(shelf());
});

// The older copy passes migrate unchanged and then loses to the values in memory; the damaged one
// fails to parse and is read as nothing stored.
test.each([
  ['of an older version', JSON.stringify({ state: { settings: { apiUrl: 'https://old' } }, version: 0 })],
  ['that is damaged', '{"state":'],
])('a stored copy %s disturbs nothing', async (_, text) => {
  appKeyValueStorage.set('shelf', text);
  const store = createShelf();
  await settle();
  expect(store.getState()).toEqual(shelf());
});

test('a storage that fails is logged and the store goes on', async () => {
  const store = createShelf();
  await settle();
  const failure = new Error('Disk full');
  jest.spyOn(appKeyValueStorage, 'set').mockImplementation(() => {
    throw failure;
  });
  store.setState({ settings: { apiUrl: 'https://new' } });
  await settle();
  expect(store.getState().settings.apiUrl).toBe('https://new');
  expect(console.error).toHaveBeenCalledWith('Set item error for shelf:', failure);
});

test('an update changes a working copy; one that throws has no effect, or reaches its caller', () => {
  const fail = (draft: Shelf) => {
    draft.boxes.push('blue');
    throw new Error('No room');
  };
  const guarded = createStoreWithMiddleware(shelf, 'Shelf');
  const { settings } = guarded.getState();
  guarded.setState(draft => {
    draft.boxes.push('red');
  });
  guarded.setState(fail);
  // 'blue' went into a working copy that was thrown away with the error.
  expect(guarded.getState().boxes).toEqual(['red']);
  // Parts that an update doesn't touch stay the same object, so selectors on them see no change.
  expect(guarded.getState().settings).toBe(settings);
  expect(console.error).toHaveBeenCalledWith('❌ Error in Shelf:', expect.any(Error));

  const open = createStoreWithMiddleware(shelf, 'Shelf', undefined, { enableErrorBoundary: false });
  expect(() => open.setState(fail)).toThrow('No room');
});
