/*
 * Repeats saves over a connection that fails at random, and checks in the server's own rows that a
 * new colour, a product's colours and a size's name end up stored exactly as asked. Each test
 * opens a shop whose trouble follows from its seed, hands the code under test a synchronise that
 * may throw, and repeats the press through insist. The attempt number that insist passes on is
 * shared through tries, so the trouble added here ends once that number reaches 4.
 */
import { executeSqlWithContext, syncDataWithServer } from '#/bridge/appChannels';
import type { SqlRunner } from '#/order/lines/currencies';
import { createOptionSaving } from '#/products/createOptionSaving';
import { createRandom } from '#standin/company/random';
import { callServerOf, playBadConnection } from '#standin/jest/badConnection';
import { sampleProduct, testCartStore } from '#standin/jest/cart';
import { withSampleCompany } from '#standin/jest/host';
import { createProductCartDataLoader } from './createProductCartDataLoader';
import { createProductCartOptions } from './productCartOptions';

const company = withSampleCompany();
callServerOf(company);
const { id: productId } = sampleProduct;
const executeSql: SqlRunner = (sql, params) => executeSqlWithContext({ sql, bindings: params ?? null });
const valuesOf = (sql: string) => company.server.rows(sql).map(row => Object.values(row).join(' '));
/** Somebody else changes records only while the connection is bad: later on one refusal has to be enough. */
const MEDDLING = 4;

/** A shop where nothing works at once; not even the phone's copy can always be renewed. */
function openShop(seed: number) {
  const random = createRandom(seed + 1);
  const { insist } = playBadConnection(random);
  let tries = 0;
  const synchronise = async (tables: readonly string[]) => {
    // tries is checked first, so from attempt 4 on nothing is drawn and the call goes straight
    // through. A throw here comes before the server has been asked for anything.
    if (tries < MEDDLING && random.chance(0.3)) throw new Error('No connection');
    return syncDataWithServer(tables);
  };
  return {
    random,
    synchronise,
    insist: (press: () => Promise<boolean>) =>
      insist(attempt => {
        tries = attempt;
        return press();
      }),
    meddle(table: string, id: string) {
      if (tries < MEDDLING && random.chance(0.3)) {
        // Only the lock version moves, so a version read earlier is outdated while the record's
        // content stays the same.
        company.server.run(`UPDATE ${table} SET lock_version = lock_version + 1 WHERE id = ${id}`);
      }
    },
    editor: () => createOptionSaving({ run: executeSql, synchronise, askToRestore: async () => true }),
  };
}

describe.each(Array.from({ length: 30 }, (_, seed) => seed))('however bad the connection (%i)', seed => {
  test.each([false, true])('a new colour is stored once (deleted before: %s)', async wasDeleted => {
    const { random, insist, editor } = openShop(seed);
    const colors = () => valuesOf('SELECT color_name FROM color WHERE to_hide = 1 ORDER BY id');
    const before = colors();
    let name = `Shade ${seed} ${wasDeleted}`;
    if (wasDeleted) {
      // The row gets the highest id and to_hide 2, so colors() doesn't list it until it is
      // restored; ordered by id, it then comes last.
      const deleted = 'INSERT INTO color (id, color_name, to_hide) SELECT MAX(id) + 1, :name, 2 FROM color';
      company.server.run(deleted, { name });
      await syncDataWithServer(['color']);
    }
    const save = editor();
    await insist(async () => {
      const store = await save({ kind: 'color', name, groupName: '' });
      // A save that answers undefined and a store step that rejects both end as undefined, and the
      // press counts as failed.
      const saved = await store?.().catch(() => undefined);
      // The user may think of a better name before the next try.
      if (!saved && !wasDeleted && random.chance(0.3)) name += 'a';
      return saved !== undefined;
    });
    // A second row left by an earlier try would make this list longer.
    expect(colors()).toEqual([...before, name]);
  });

  test('a product gets a colour in place of another, once', async () => {
    const { insist, synchronise, meddle } = openShop(seed);
    const loader = createProductCartDataLoader(testCartStore(), executeSql);
    const host = { executeSql, syncDataWithServer: synchronise, onProductOptionsChanged() {} };
    const { applyProductOptionChanges } = createProductCartOptions(testCartStore(), loader, host);
    const bound = () =>
      valuesOf(`SELECT color_id FROM product_color WHERE product_id = ${productId} ORDER BY color_id`);
    const [first = '', ...others] = bound();
    const id = String(111 + seed);
    const changes = { colors: [{ id, name: id }], sizes: [], removeColorIds: [first], removeSizeIds: [] };
    await insist(async () => {
      meddle('product', productId);
      // A failure leaves the press as a rejection; true is reached only after the changes have
      // been applied.
      await applyProductOptionChanges(productId, changes);
      return true;
    });
    expect(bound()).toEqual([...others, id]);
  });

  test('a size gets its new name', async () => {
    const { insist, editor, meddle } = openShop(seed);
    // Read once before the tries, so every press sends this version, even after meddle has raised
    // the one on the server.
    const [lockVersion] = valuesOf('SELECT lock_version FROM size WHERE id = 3');
    const size = { id: '3', kind: 'size', name: `Size ${seed}`, groupName: 'EU', lockVersion } as const;
    const save = editor();
    await insist(async () => {
      meddle('size', size.id);
      return (await (await save(size))?.()) !== undefined;
    });
    expect(valuesOf('SELECT size_name, group_name FROM size WHERE id = 3')).toEqual([`${size.name} EU`]);
  });
});
