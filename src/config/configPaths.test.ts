/*
 * Pins down how dotted paths are read, which values count as switched on, and that a rebuilt tree
 * reuses the old objects for unchanged branches.
 */
import { isSwitchedOn, reuseUnchanged, valueAtPath } from './configPaths';

const tree = { config: { sale: { color: '1' }, list: [{ color: '2' }], none: null } };

test.each([
  ['config.sale.color', '1'],
  ['config..sale.color', '1'],
  ['.', tree],
  ['', undefined],
  ['config.list.0', undefined],
  ['config.none', undefined],
  ['config.sale.color.length', undefined],
])('the path %j', (path, expected) => {
  expect(valueAtPath(tree, path)).toBe(expected);
});

test.each([
  ['TRUE', undefined, true],
  ['1', undefined, true],
  ['yes', undefined, false],
  [2, undefined, true],
  [0, undefined, false],
  ['Eur', 'eUR', true],
  ['1', '2', false],
  [{}, undefined, false],
])('the switch %j, expected to say %j, is %s', (value, expected, on) => {
  expect(isSwitchedOn(value, expected)).toBe(on);
});

test('unchanged branches stay the same objects', () => {
  const old = { sale: { color: '1' }, sizes: [{ id: 1 }, { id: 2 }], gone: 1 };
  const next = reuseUnchanged(old, { sale: { color: '1' }, sizes: [{ id: 1 }, { id: 3 }] }) as typeof old;
  // `toBe` compares identity, so an equal copy would fail here; the `toEqual` below looks at the
  // content alone.
  expect(next.sale).toBe(old.sale);
  expect(next.sizes[0]).toBe(old.sizes[0]);
  expect(next).toEqual({ sale: { color: '1' }, sizes: [{ id: 1 }, { id: 3 }] });
  // The clone shares no object with the old tree, yet the old root itself has to come back.
  expect(reuseUnchanged(old, structuredClone(old))).toBe(old);
});
