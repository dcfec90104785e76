/*
 * Checks how a schema of print options turns into values, follows ticks, resolves paths, picks
 * option sets and hides items. Small items made by itemWith isolate one rule at a time, while
 * builtInItem takes real ones from the built-in schema. The device's settings and the account's
 * values are passed separately, as the functions under test expect them, so each case shows which
 * of the two decides.
 */
import { languageTable } from '#standin/languages/languageTables';
import { DEFAULT_LOCAL_PRINT_CONFIG, type LocalPrintConfig } from './localPrintConfig';
import { PRINT_DYNAMIC_SETTING_SCHEMA } from './printDynamicSettingSchema';
import {
  createPrintSettingValuesFromSchema,
  filterVisiblePrintSettingSections,
  getItemLocalConfigKey,
  normalizePrintSettingItemCheckStatusValues,
  type PrintSettingItem,
  resolveItemOptionConfig,
  resolvePrintSettingPathValue,
} from './printSettingSchema';

const device = (changes: object = {}): LocalPrintConfig => ({ ...DEFAULT_LOCAL_PRINT_CONFIG, ...changes });
const itemWith = (changes: Partial<PrintSettingItem>): PrintSettingItem => ({
  id: 'item',
  titleKey: 'Item',
  control: 'singleSelect',
  options: [],
  ...changes,
});
const builtInItem = (id: string) => {
  const item = PRINT_DYNAMIC_SETTING_SCHEMA.sections.flatMap(({ items }) => items).find(row => row.id === id);
  // Fails with the id, so that a renamed item isn't mistaken for a wrong result further on.
  if (!item) throw new Error(`No item ${id}`);
  return item;
};

describe('the first values', () => {
  test('of the built-in options', () => {
    const values = createPrintSettingValuesFromSchema(PRINT_DYNAMIC_SETTING_SCHEMA);
    // Only the keys named here are compared. The paper size is among them although its value lives
    // on the device, since the first values are made for each configKey.
    expect(values).toMatchObject({
      sale_print_paper_size: 'A4',
      sale_print_direction: '1',
      sale_include_pay_info: '0',
      sale_include_product_pics: '1',
      sale_print_lang: 'cn',
      sticker_print_direction: '2',
      process_include_fund: '1',
    });
  });

  test.each([
    ['an empty value is one', { value: '', defaultValue: 'a' }, ''],
    ['the usual value stands in for none', { defaultValue: 'a' }, 'a'],
    ['the first option stands in for both', { options: [{ value: 'b', labelKey: '' }] }, 'b'],
    ['nothing at all is an empty text', {}, ''],
    // As an older server writes it.
    ['a number becomes a text', { value: 2 as unknown as string }, '2'],
  ])('%s', (_, changes, value) => {
    const items = [itemWith({ configKey: 'key', ...changes })];
    const sections = [{ id: 's', titleKey: '', items }];
    expect(createPrintSettingValuesFromSchema({ schemaVersion: 1, sections })).toEqual({ key: value });
  });

  test('a schema without items or options is refused', () => {
    // The first section has nothing to loop over, the second has an item without options; looping
    // over undefined throws in both cases.
    const broken = [{ id: 's' }, { id: 's', items: [{ id: 'i' }] }];
    for (const section of broken) {
      const schema = { schemaVersion: 1, sections: [section as never] };
      expect(() => createPrintSettingValuesFromSchema(schema)).toThrow();
    }
  });
});

describe('ticks that follow others', () => {
  const follows = (key: string, relation_key: string, ...related_check_value: string[]) => ({
    [key]: { relation_key, related_check_value },
  });
  // The entry for c stands before that of b. The first pass finds c equal to b and then sets b to
  // "1"; only the second pass brings "1" to c, so a single pass would fail here.
  const chain = { ...follows('c', 'b', '0', '1'), ...follows('b', 'a', '0', '1') };
  const circle = {
    ...follows('a', 'c', '0', '1'),
    ...follows('b', 'a', '0', '1'),
    ...follows('c', 'b', '0', '1'),
  };

  // Without changed keys every relation is applied; with some, only what follows them. In the
  // fourth case b leads, so c becomes "1" and b isn't set back to the "0" of a, as it would be
  // without the change. In the fifth, a has no value and counts as "0" because it was changed; in
  // the third, unchanged, it is passed over.
  test.each([
    ['a chain told backwards', chain, { a: '1', b: '0', c: '0' }, undefined, { a: '1', b: '1', c: '1' }],
    ['only the values named', follows('b', 'a', '0'), { a: '1', b: '0' }, undefined, { a: '1', b: '0' }],
    ['a leader without a value', follows('b', 'a', '0'), { b: '1' }, undefined, { b: '1' }],
    ['what was changed leads', chain, { a: '0', b: '1', c: '0' }, ['b'], { a: '0', b: '1', c: '1' }],
    ['changed without a value means off', follows('b', 'a', '0'), { b: '1' }, ['a'], { b: '0' }],
    [
      'an empty list of changes is none',
      follows('b', 'a', '1'),
      { a: '1', b: '0' },
      [''],
      { a: '1', b: '1' },
    ],
  ])('%s', (_, checkStatusRelationKeys, values, changed, expected) => {
    const item = itemWith({ control: 'multiSelect', checkStatusRelationKeys });
    const before = { ...values } as Record<string, string>;
    expect(normalizePrintSettingItemCheckStatusValues(item, before, changed)).toEqual(expected);
    // The values given must stay as they were, because the function works on a copy.
    expect(before).toEqual(values);
  });

  test.each([[undefined], [['a']], [['a', 'b', 'c']]])('a circle comes to an end, changed: %s', changed => {
    const item = itemWith({ control: 'multiSelect', checkStatusRelationKeys: circle });
    // Without changes a takes "0" from c in the first pass, and the second finds all three equal.
    // With a changed, its "1" goes on to b and c and stops where a already has it.
    const values = normalizePrintSettingItemCheckStatusValues(item, { a: '1', b: '0', c: '0' }, changed);
    // Reaching this line is the point; which values the circle ends with is left open.
    expect(Object.keys(values)).toEqual(['a', 'b', 'c']);
  });
});

test.each([
  ['local.print_method', '3'],
  ['print_method', '3'],
  ['pc.print_method', 'of the account'],
  ['pc.lang', 'de'],
  ['lang', 'de'],
  ['local.lang', 'under its whole path'],
  ['missing', ''],
])('the path %s names "%s"', (path, value) => {
  // Both sides have a print_method, so the bare path shows that the device is asked first. There
  // is no device setting called lang, so "local.lang" falls through to the key spelled just like
  // that.
  const values = { print_method: 'of the account', lang: 'de', 'local.lang': 'under its whole path' };
  expect(resolvePrintSettingPathValue(path, device({ print_method: '3' }), values)).toBe(value);
});

test.each([
  ['sale_print_paper_size', 'sale_paper_size'],
  ['thermal_paper', 'thermal_paper'],
  ['sale_print_lang', undefined],
  ['sale_print_content', undefined],
])('the value of %s lives on the device under %s', (id, key) => {
  expect(getItemLocalConfigKey(builtInItem(id))).toBe(key);
  // An empty localConfigKey counts as none, and the key is then worked out from configKey.
  expect(getItemLocalConfigKey({ ...builtInItem(id), localConfigKey: '' })).toBe(key);
});

test.each([
  ['1', 'sale_print_paper_size', 'nativePaperSizes', ['A4', 'A5']],
  ['2', 'sticker_paper_size', 'nativePaperSizes', ['A4', 'A5']],
  ['3', 'sale_print_paper_size', 'schema', ['A4', 'A5', 'A6']],
  ['', 'sale_print_paper_size', 'nativePaperSizes', ['A4', 'A5']],
  ['9', 'invoice_paper_size', 'schema', ['A4', 'A5']],
])('print method "%s" offers for %s: %s, %s', (print_method, id, source, sizes) => {
  // The account's values are empty, so the method can only come from the device. An empty method
  // isn't looked up among the sets but goes to the default.
  const set = resolveItemOptionConfig(builtInItem(id), device({ print_method }), {});
  expect(set.source).toBe(source);
  expect(set.options.map(({ value }) => value)).toEqual(sizes);
});

describe('what is shown', () => {
  // Writes each visible item as its id followed by its visible options, such as
  // "sale_print_direction 1 2", so that one text tells both what is left and in which order.
  const shown = (items: PrintSettingItem[], local = {}, values = {}) =>
    filterVisiblePrintSettingSections({ sections: [{ id: 's', titleKey: '', items }] }, device(local), values)
      .flatMap(section => section.items)
      .map(({ id, options }) => [id, ...options.map(option => option.configKey ?? option.value)].join(' '));

  test('thermal paper hides the direction, notes and pictures', () => {
    const items = PRINT_DYNAMIC_SETTING_SCHEMA.sections[0]?.items as PrintSettingItem[];
    const without = shown(items, { thermal_paper: '1' });
    // On a list this compares whole entries, while the joined text below is searched for parts of
    // them.
    expect(without).not.toContain('sale_print_direction 1 2');
    expect(without.join()).not.toMatch(/product_comments|product_pics/);
    expect(shown(items)).toContain('sale_print_direction 1 2');
    expect(shown(items).join()).toMatch(/product_comments.*product_pics/);
  });

  // The path starts with "pc.", so the rule reads mode from the account's values.
  const rule = (when: unknown) => ({ relation_key: { 'pc.mode': when } });
  // In the first case "show" would let the item through, but the entry for "1" is used instead,
  // and its number 0 counts like the text "0". For a mode of "2" neither flag applies, and what is
  // undefined hides nothing.
  test.each([
    ['a rule for the very value wins', { show: '1', '1': 0 }, '1', false],
    ['"show" is for what is on', { show: '0' }, '1', false],
    ['"hide" is for what is off', { hide: '0' }, '0', false],
    ['another value hides nothing', { show: '0', hide: '0' }, '2', true],
    ['what is no rule hides nothing', '0', '1', true],
  ])('%s', (_, when, mode, isShown) => {
    // The item has no configKey, so its conditions are found under its id.
    const item = itemWith({ control: 'switch', itemVisibilityConditions: { item: rule(when) } });
    expect(shown([item], {}, { mode })).toHaveLength(isShown ? 1 : 0);
  });

  test('an item goes with its last option, and a section with its last item', () => {
    const options = [{ value: 'a', labelKey: '' }];
    const hidden = itemWith({ options, optionVisibilityConditions: { a: rule({ show: '0' }) } });
    expect(shown([hidden], {}, { mode: '1' })).toEqual([]);
    const sections = [{ id: 's', titleKey: '', items: [hidden] }];
    // Called directly, because shown flattens the sections and couldn't tell an empty section from
    // a missing one.
    expect(filterVisiblePrintSettingSections({ sections }, device(), { mode: '1' })).toEqual([]);
    expect(shown([hidden], {}, { mode: '0' })).toEqual(['item a']);
  });
});

test('every built-in title and option has its text', () => {
  // Options with a label of their own are left out, since their labelKey is never translated.
  const keys = PRINT_DYNAMIC_SETTING_SCHEMA.sections.flatMap(section => [
    section.titleKey,
    ...section.items.flatMap(item => [
      item.titleKey,
      ...item.options.filter(({ label }) => !label).map(({ labelKey }) => labelKey),
    ]),
  ]);
  for (const locale of ['en', 'zh'] as const) {
    const { texts } = languageTable(locale);
    // Compared as a list, so that a failure names the keys without a text.
    expect(keys.filter(key => !texts[key])).toEqual([]);
  }
});
