import { syncDataWithServer } from '#/bridge/appChannels';
import { executeSql } from '#/bridge/nativeHelpers';
import { refreshBaseURL } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { actions } from '#standin/server/actions';
import type { Action } from '#standin/server/businessServer';
import {
  bindProductOptionsToProduct,
  createProductOption,
  deleteColorSizeOption,
  moveColorSizeOptionsToGroup,
  restoreColorSizeOption,
  saveColorSizeOption,
  UnansweredCommandError,
  updateColorSizeGroups,
  updateSizeOptionSort,
} from './colorSizeCommands';
import type { ProductOptionChanges } from './productTypes';

const company = withSampleCompany();
const none: ProductOptionChanges = { colors: [], sizes: [], removeColorIds: [], removeSizeIds: [] };

/** What reached the server. */
let requests: { path: string; query: Record<string, unknown>; body: Record<string, unknown> }[] = [];
/**
 * Copied before the wrappers go in: a wrapper that looked itself up in `actions` would call itself
 * without end.
 */
const original = { ...actions };

beforeAll(() => {
  const { apiUrl } = company.server;
  useAppStore.getState().actions.updateSettings({ apiUrl, baseQuery: company.baseQuery });
  refreshBaseURL(apiUrl);
  // Inserts and `/Size/delete` are not recorded. That is why `requests[0]` can be an update
  // although the test created a colour first.
  for (const path of [
    '/Color/update',
    '/Color/delete',
    '/Size/update',
    '/Size/sort/type/batchSort',
    '/Product/update',
  ]) {
    actions[path] = call => {
      requests.push({ path, query: call.query, body: call.body });
      return (original[path] as Action)(call);
    };
  }
});
beforeEach(() => {
  requests = [];
  company.host.calls.length = 0;
  for (const method of ['log', 'warn', 'error'] as const) jest.spyOn(console, method).mockImplementation();
});
afterEach(() => {
  for (const path of Object.keys(original)) company.server.behave(path);
  jest.restoreAllMocks();
});

/**
 * Each row becomes its column values in the order of the SELECT, joined by blanks: id 2, sort 9
 * and version 2 read '2 9 2'. An empty last column leaves a trailing blank.
 */
const phone = async (sql: string) => (await company.host.sql(sql)).map(row => Object.values(row).join(' '));
/**
 * One list of tables for each synchronisation, in the order they were asked for.
 */
const synchronised = () =>
  company.host.calls
    .filter(({ method }) => method === 'syncDataWithServer')
    .map(({ args }) => (args[0] as { data: string[] }).data);

test('a new colour gets its id from the server and is on the phone at once', async () => {
  const draft = { kind: 'color', name: 'Petrol', groupName: 'Blue' } as const;
  const created = await createProductOption(draft, syncDataWithServer);
  expect(created).toEqual({ id: expect.stringMatching(/^\d+$/), name: 'Petrol' });
  expect(await phone(`SELECT color_name, group_name, to_hide FROM color WHERE id = ${created.id}`)).toEqual([
    'Petrol Blue 1',
  ]);

  // Version and default mark are given on purpose: they are sent for sizes alone, so the exact
  // body expected below must lack both.
  await saveColorSizeOption(
    { ...draft, id: created.id, name: 'Teal', lockVersion: '1', isDefault: '1' },
    syncDataWithServer,
  );
  expect(requests[0]?.body).toEqual({ id: created.id, color_name: 'Teal', group_name: 'Blue' });
  await deleteColorSizeOption('color', created.id, syncDataWithServer);
  // Deleting keeps the row on the phone and turns `to_hide` from 1 to 2; restoring turns it back.
  expect(await phone(`SELECT color_name, to_hide FROM color WHERE id = ${created.id}`)).toEqual(['Teal 2']);
  await restoreColorSizeOption('color', created.id, syncDataWithServer);
  // Restoring is a GET on the delete path, so its values travel in the query and the body stays
  // empty.
  expect(requests.at(-1)).toMatchObject({ query: { restore: '1', id: created.id }, body: {} });
  expect(await phone(`SELECT to_hide FROM color WHERE id = ${created.id}`)).toEqual(['1']);
});

test('a refusal comes with the server’s words, a lost connection with its own', async () => {
  const draft = { kind: 'size', name: 'XL' } as const;
  await expect(saveColorSizeOption(draft, syncDataWithServer)).rejects.toThrow('"XL" is there already.');
  // Status 0 is still an answer, so the error is a plain one; without words from the server it
  // falls back to the general text. A lost connection gives no status and therefore the error
  // class of its own.
  company.server.behave('/Size/insert', { status: 0 });
  await expect(saveColorSizeOption(draft, syncDataWithServer)).rejects.toThrow(t('request_failed'));
  company.server.behave('/Size/insert', { disconnect: 'before' });
  await expect(saveColorSizeOption(draft, syncDataWithServer)).rejects.toThrow(UnansweredCommandError);
  // The next try has to know what is there by now.
  expect(synchronised()).toEqual([['size'], ['size'], ['size']]);
  expect(useAppStore.getState().ui.toast).toBeUndefined();
});

test('an outdated size is brought up to date before the refusal is told', async () => {
  // Changed behind the phone's back: the server is at version 8 while the draft still carries 1.
  company.server.run("UPDATE size SET size_name = 'Small', lock_version = 8 WHERE id = 1");
  const outdated = { id: '1', kind: 'size', name: 'S', lockVersion: '1' } as const;
  await expect(saveColorSizeOption(outdated, syncDataWithServer)).rejects.toThrow('Someone else');
  // The phone already has the new row when the promise rejects, because the command synchronises
  // before it throws.
  expect(await phone('SELECT size_name, lock_version FROM size WHERE id = 1')).toEqual(['Small 8']);
  company.server.behave('/Size/delete', { status: '-3', info: 'No.' });
  await expect(deleteColorSizeOption('size', '1', syncDataWithServer)).rejects.toThrow('No.');
  expect(synchronised()).toEqual([['size'], ['size']]);
});

test('once the server has accepted, a command succeeds, whatever goes wrong on the phone', async () => {
  const locked = () => Promise.reject(new Error('locked'));
  const offline = jest.fn(() => Promise.reject(new Error('offline')));
  // Both the phone's update and the synchronisation fail here, and the command still resolves. The
  // ids ' 1', '1' and '' come down to the single id 1, as the recorded batch shows.
  await moveColorSizeOptionsToGroup('color', [' 1', '1', ''], 'Kept', locked, offline);
  await createProductOption({ kind: 'color', name: 'Kept colour' }, offline);
  expect(offline).toHaveBeenCalledTimes(2);
  expect(company.server.rows("SELECT id FROM color WHERE group_name = 'Kept'")).toEqual([{ id: 1 }]);
  expect(requests[0]).toMatchObject({
    query: { type: 'batchGroup' },
    body: { groups: { 1000: { batch_ids: { 1000: '1' }, group_name: 'Kept' } } },
  });
});

describe('groups', () => {
  const membersOf = (group: string) =>
    phone(`SELECT id FROM color WHERE group_name = '${group}' ORDER BY id`);

  test('two can swap their names, one can go', async () => {
    await syncDataWithServer(['color']);
    const [basics, earth] = [await membersOf('Basics'), await membersOf('Earth')];
    // Names are compared after trimming: 'Earth ' counts as Earth, and 'Kept ' is no change and
    // drops out. The empty name dissolves its group, so its colours end up without one.
    const changes = [
      { name: 'Basics', showName: 'Earth ' },
      { name: 'Earth', showName: 'Basics' },
      { name: 'Dye card', showName: '' },
      { name: 'Kept', showName: 'Kept ' },
    ];
    // Without a synchronisation: the phone's own update must be right by itself.
    await updateColorSizeGroups('color', changes, executeSql);
    expect([await membersOf('Earth'), await membersOf('Basics')]).toEqual([basics, earth]);
    expect(await membersOf('Dye card')).toEqual([]);
    expect(await phone('SELECT color_name, group_name FROM color WHERE id = 101')).toEqual(['Dye 01 ']);
    await syncDataWithServer(['color']);
    expect([await membersOf('Earth'), await membersOf('Basics')]).toEqual([basics, earth]);
    // The three remaining changes travel in one batch; sent singly, a swap would pass through a
    // state where both groups have the same name.
    expect(requests).toHaveLength(1);
  });

  test('nothing is sent when nothing changes, nor when the phone can’t tell the members', async () => {
    await moveColorSizeOptionsToGroup('color', [' '], 'Basics', executeSql);
    await updateColorSizeGroups('color', [{ name: 'A', showName: 'A ' }], executeSql);
    const locked = () => Promise.reject(new Error('locked'));
    // The members are read before anything is posted, so this failure may reach the caller: the
    // server has stored nothing yet. After the post the same error would be logged and swallowed.
    await expect(updateColorSizeGroups('color', [{ name: 'A', showName: 'B' }], locked)).rejects.toThrow(
      'locked',
    );
    await bindProductOptionsToProduct({ productId: '1', changes: none, syncDataWithServer });
    expect([requests, synchronised()]).toEqual([[], []]);
  });
});

test('sizes are put in order on server and phone, and moving them raises their version', async () => {
  const read = () => phone('SELECT id, sort, lock_version FROM size WHERE id IN (2, 3, 4) ORDER BY id');
  // Size 4 comes without a place and is filtered out of the batch, so its row has to stay exactly
  // as it is read here.
  const [, , other] = await read();
  const sizes = [
    { id: '2', sort: '9', lockVersion: '1' },
    { id: '3', sort: '8', lockVersion: '1' },
    { id: '4', sort: '' },
  ];
  await updateSizeOptionSort(sizes, executeSql);
  // The phone raises the version from 1 to 2 by itself. Left at 1, the next save from this phone
  // would look outdated to the server.
  const sorted = ['2 9 2', '3 8 2', other];
  expect(await read()).toEqual(sorted);
  await syncDataWithServer(['size']);
  expect(await read()).toEqual(sorted);
  await moveColorSizeOptionsToGroup('size', ['2'], 'Moved', executeSql);
  expect(await phone('SELECT group_name, lock_version FROM size WHERE id = 2')).toEqual(['Moved 3']);
});

test('hundreds of sizes are put in order at once, though older phones bind few values', async () => {
  // Ids run from 5000 to 5599 while the places fall from 600 to 1, so a size that kept its old
  // place or got a neighbour's would show. Binding id and place of each would take 1200 values.
  const sizes = Array.from({ length: 600 }, (_, at) => ({ id: `${5000 + at}`, sort: `${600 - at}` }));
  const rows = sizes.map(({ id }) => `(${id}, 0, 1)`);
  // The array turns into text with commas between its entries, which is just what a VALUES list
  // needs.
  company.server.run(`INSERT INTO size (id, sort, lock_version) VALUES ${rows}`);
  await syncDataWithServer(['size']);
  await updateSizeOptionSort(
    sizes.map(size => ({ ...size, lockVersion: '1' })),
    executeSql,
  );
  expect(await phone('SELECT id, sort, lock_version FROM size WHERE id >= 5000 ORDER BY id')).toEqual(
    sizes.map(({ id, sort }) => `${id} ${sort} 2`),
  );
});

test('a product gains and loses colours, unless it was changed meanwhile', async () => {
  const colorsOf = () => phone('SELECT color_id FROM product_color WHERE product_id = 1 ORDER BY color_id');
  const before = await colorsOf();
  const changes = { ...none, colors: [{ id: '150', name: 'Dye 50' }], removeColorIds: before.slice(0, 1) };
  const binding = { productId: '1', lockVersion: '1', changes, syncDataWithServer };
  await bindProductOptionsToProduct(binding);
  expect(await colorsOf()).toEqual([...before.slice(1), '150']);
  // The command passes empty lists for the sizes; they arrive as a list with one empty string.
  expect(requests[0]?.body).toMatchObject({
    type: 'update_field',
    new_colors: ['150'],
    new_sizes: [''],
    delete_sizes: [''],
  });
  expect(synchronised()).toEqual([['product', 'product_color', 'product_size', 'sync_del']]);
  // The same binding again still carries version 1, which the first success has outdated. It comes
  // after the check of the synchronisations because a refusal adds another.
  await expect(bindProductOptionsToProduct(binding)).rejects.toThrow('Someone else');
});
