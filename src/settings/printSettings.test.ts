/*
 * Checks the print settings around the schema: reading and judging the device's record, building
 * what is sent to the server, reading the server's description of the options, keeping the list of
 * bridges, and making picker rows from loose data. Device settings are made by
 * normalizeLocalConfig, so a case names only what differs from the defaults. The HTTP client is
 * replaced just for the description of the options, and restored after each of those tests.
 */
import { httpClient } from '#/network/HttpClient';
import { DEFAULT_LOCAL_PRINT_CONFIG, isValidPrinterIp, normalizeLocalConfig } from './localPrintConfig';
import {
  defaultBridgeOf,
  hasValidDefaultBridge,
  normalizeVyBridgeInfo,
  withBridge,
  withoutBridge,
} from './printBridges';
import { PRINT_DYNAMIC_SETTING_SCHEMA } from './printDynamicSettingSchema';
import {
  itemSummary,
  nativeOptionsToPickerOptions,
  schemaValueOptionsToPickerOptions,
} from './printPickerOptions';
import { buildAppConfigUpdate, getPrintDynamicSettingConfig } from './printSettingServices';
import { builtInPrintSettings, createPcSaveValues, printSettingsMistake } from './printSettings';

const device = (changes: object = {}) => normalizeLocalConfig(changes);

// Blanks around an address are accepted, but not a leading zero, a part above 255, or a wrong
// number of parts. The last case has a good first line and must still fail because of the second.
test.each([
  ['192.168.1.20', true],
  [' 10.0.0.255 ', true],
  ['192.168.01.20', false],
  ['192.168.1.256', false],
  ['192.168.1', false],
  ['192.168.1.20.5', false],
  ['192.168.1.20\n8', false],
])('%j is a printer’s address: %s', (address, isValid) => {
  expect(isValidPrinterIp(address)).toBe(isValid);
});

test('the host’s record is read as texts over the defaults, with whatever else it holds', () => {
  // A null gives way to the default, and the number 3 becomes "3".
  const record = { print_method: 3, printer_ip: null, sale_print_lang: 'de' };
  expect(normalizeLocalConfig(record)).toEqual({
    ...DEFAULT_LOCAL_PRINT_CONFIG,
    print_method: '3',
    sale_print_lang: 'de',
  });
  expect(normalizeLocalConfig(null)).toEqual(DEFAULT_LOCAL_PRINT_CONFIG);
});

const printer = { printer_ip: '192.168.1.20', select_printer_name: 'HP' };
// The order of the checks shows in the first rows: the address is asked for before the printer,
// and the printer before the user. A user's name without an id is a mistake. Method "2" needs
// neither address nor printer, and with "3" the missing bridge is told even though the user has no
// id.
test.each([
  [{}, 'Please input IP'],
  [{ printer_ip: 'here' }, 'IP address error'],
  [{ printer_ip: '192.168.1.20' }, 'Select printer'],
  [printer, undefined],
  [{ ...printer, default_user_name: 'Anna' }, '默认用户不存在'],
  [{ ...printer, default_user_name: 'Anna', default_user_id: '1' }, undefined],
  [{ print_method: '2' }, undefined],
  [{ print_method: '2', default_user_name: 'Anna' }, '默认用户不存在'],
  [{ print_method: '3', default_user_name: 'Anna' }, 'select_default_bridge'],
])('the device’s settings %j can’t be saved because of: %s', (local, mistake) => {
  expect(printSettingsMistake(device(local), false)).toBe(mistake);
});

test('the account’s values go without those of the device', () => {
  const { values } = builtInPrintSettings();
  const saved = createPcSaveValues(values, device({ print_method: '3', vy_bridge_no: 'B1' }));
  expect(saved).toMatchObject({ sale_print_lang: 'cn', print_font_size: '1', print_bridge_no: 'B1' });
  // Looks for any key with "paper" in it, so thermal_paper is covered along with the paper sizes.
  expect(Object.keys(saved).filter(key => /paper/.test(key))).toEqual([]);
  // The device has a bridge here, too, but the default print method doesn't use one, so its number
  // isn't sent.
  expect(createPcSaveValues(values, device({ vy_bridge_no: 'B1' }))).not.toHaveProperty('print_bridge_no');
});

test('the user’s print habits go back whole, but for the copies', () => {
  // The old print_ip is there to be overwritten by the device's, while layout, which the device
  // knows nothing of, must survive. list_rows lies outside print and isn't sent back.
  const habits = {
    list_rows: '50',
    print: {
      copies: { sale: '3' },
      preview: { sale: '1' },
      config: { layout: { gap: '3' }, print_ip: 'old' },
    },
  };
  const local = device({ ...printer, select_printer_index: '2', thermal_paper: '1' });
  // Each value takes another way: the language goes to both app_config and the habits, the waybill
  // mode to app_config alone, and the invoice size to the habits alone, where its "A5" replaces
  // the device's "A4".
  const values = { sale_print_lang: 'de', waybill_print_mode: '2', invoice_paper_size: 'A5' };
  const { app_config, habits: sent } = buildAppConfigUpdate(values, habits, local);
  expect(app_config).toEqual({ sale_print_lang: 'de', waybill_print_mode: '2' });
  // No printer was chosen for sales, so sale_print_name and sale_print_index repeat the general
  // printer, "HP" and "2".
  expect(sent).toEqual({
    print: {
      preview: { sale: '1' },
      config: {
        layout: { gap: '3' },
        print_method: '1',
        printer_id: '',
        printer_name: '',
        print_ip: '192.168.1.20',
        print_name: 'HP',
        print_index: '2',
        sale_print_name: 'HP',
        sale_print_index: '2',
        sale_print_paper_size: 'A4',
        thermal_paper: '1',
        sticker_paper_size: 'A4',
        invoice_paper_size: 'A5',
        sale_print_lang: 'de',
      },
    },
  });
  // Works without earlier habits and without device settings; the bridge number is then sent
  // twice, among the options and beside the print habits.
  const withBridgeNo = buildAppConfigUpdate({ print_bridge_no: 'B1' }, undefined);
  expect(withBridgeNo).toMatchObject({
    app_config: { print_bridge_no: 'B1' },
    habits: { print_bridge_no: 'B1' },
  });
});

describe('the server’s description of the options', () => {
  // Resolves with whatever is given, even an Error, so that case tests an answer without status 1
  // and not a rejected request.
  const answered = (answer: unknown) => jest.spyOn(httpClient, 'get').mockResolvedValue(answer);
  const config = (app_print_config: unknown) => ({ status: 1, rs: { app_print_config } });
  const text = JSON.stringify(PRINT_DYNAMIC_SETTING_SCHEMA);
  afterEach(() => jest.restoreAllMocks());

  test.each([
    ['a text with blanks around it', ` ${text}\n`],
    ['a record', PRINT_DYNAMIC_SETTING_SCHEMA],
  ])('is taken as %s', async (_, given) => {
    answered(config(given));
    expect(await getPrintDynamicSettingConfig()).toEqual(PRINT_DYNAMIC_SETTING_SCHEMA);
  });

  // The flag is true only when the server answered with status 1 and gave an empty description. A
  // record that holds something but no sections leaves it false, since the account may well have
  // options.
  test.each([
    ['no connection', new Error('Network Error'), false],
    ['a refusal', { status: 0, rs: { app_print_config: text } }, false],
    ['no sections', config('{"schemaVersion":1}'), false],
    ['blanks', config('  '), true],
    ['an empty list', config([]), true],
    ['nothing', config(undefined), true],
  ])('is missing after %s; the account has none: %s', async (_, answer, accountHasNone) => {
    answered(answer);
    await expect(getPrintDynamicSettingConfig()).rejects.toMatchObject({
      message: 'request_failed',
      accountHasNone,
    });
  });

  test('is refused when it is no JSON', async () => {
    answered(config('{'));
    // The parser's own error comes through here, so no accountHasNone is expected of it.
    await expect(getPrintDynamicSettingConfig()).rejects.toThrow();
  });
});

describe('bridges', () => {
  // Wraps the bridges in list.data, whereas the next test also gives the list directly; both
  // shapes are read.
  const info = (numbers: string[], default_bridge_no = '') =>
    normalizeVyBridgeInfo({
      rs: { default_bridge_no, print_domain: 'p', encodeNo: 7 },
      list: { data: numbers.map(bridge_no => ({ id: `id-${bridge_no}`, bridge_no })) },
    });

  test('are read under older names, too, and dropped without a number', () => {
    const list = [{ name: 'A', id: 1 }, { bridge_no: 0 }, 'B', null];
    // Lists of different length don't match, so this also proves that the number 0, the bare text
    // and null were dropped.
    expect(normalizeVyBridgeInfo({ rs: { defaultBridgeNo: 'A' }, list }).list).toMatchObject([
      { id: '1', bridgeNo: 'A', selected: true },
    ]);
    expect(info(['A'])).toMatchObject({ printDomain: 'p', encodeNo: '7', list: [{ selected: false }] });
    expect(normalizeVyBridgeInfo(new Error('Network Error')).list).toEqual([]);
  });

  // The account's default wins if it is in the list, then the device's, then the first bridge.
  // With both "gone" that gives "A", and an empty list has no default.
  test.each([
    [['A', 'B'], 'B', 'A', 'B'],
    [['A', 'B'], '', 'B', 'B'],
    [['A', 'B'], 'gone', 'gone', 'A'],
    [[], 'A', 'A', undefined],
  ])(
    'of %j with the account’s default "%s" and the device’s "%s", %s is the default',
    (numbers, own, current, result) => {
      expect(defaultBridgeOf(info(numbers, own), current)).toBe(result);
    },
  );

  // With one bridge left it becomes the default by itself. With two left nobody has chosen between
  // them, so the default is empty, none is marked, and the settings don't count as having a valid
  // one.
  test.each([
    ['another one', ['A', 'B', 'C'], 'B', 'A'],
    ['the default of two', ['A', 'B'], 'A', 'B'],
    ['the default of three', ['A', 'B', 'C'], 'A', ''],
  ])('after %s was deleted', (_, numbers, deleted, next) => {
    const before = info(numbers, 'A');
    const bridge = before.list.find(({ bridgeNo }) => bridgeNo === deleted);
    const after = withoutBridge(before, bridge as never, 'A');
    expect(after.defaultBridgeNo).toBe(next);
    expect(after.list.filter(({ selected }) => selected).map(({ bridgeNo }) => bridgeNo)).toEqual(
      next === '' ? [] : [next],
    );
    expect(hasValidDefaultBridge(device({ vy_bridge_no: next }), after)).toBe(next !== '');
  });

  test('a new one goes to the end, also when the others could not be read', () => {
    // This bridge comes marked as selected from its own list; the mark has to go when it joins a
    // list whose default is "A".
    const [added] = info(['N'], 'N').list;
    const numbers = (known?: ReturnType<typeof info>) =>
      withBridge(known, added as never, 'A').list.map(({ bridgeNo, selected }) => [bridgeNo, selected]);
    expect(numbers(info(['A'], 'A'))).toEqual([
      ['A', true],
      ['N', false],
    ]);
    // "A" is still the default but isn't in the list, so the new bridge doesn't take its place.
    expect(numbers()).toEqual([['N', false]]);
  });
});

test('an option may come with a number or without a value, as loose servers write it', () => {
  const options = [{ value: 2, labelKey: 'transverse' }, { labelKey: 'portrait' }, { value: 3 }] as never;
  // Gives back a missing key as it is, which leaves the third option without a label, so its value
  // "3" is shown.
  const text = (key: string) => key && `text of ${key}`;
  expect(schemaValueOptionsToPickerOptions(options, text)).toEqual([
    { key: '2', label: 'text of transverse' },
    { key: '3', label: '3' },
  ]);
  // A null for optionSets must be read like a missing one, so the item's own options are used.
  const item = { id: 'd', titleKey: '', control: 'singleSelect', configKey: 'd', optionSets: null, options };
  expect(itemSummary(item as never, device(), { d: '2' }, text)).toBe('text of transverse');
});

test('a printer goes by what the host tells of it', () => {
  // The last printer has only an index, which doesn't identify it, so it gets no row; the first
  // keeps its index although that is 0.
  const printers = [{ value: 'v', name: 'n', index: 0 }, { name: 'n' }, { id: 7 }, { index: 3 }];
  expect(nativeOptionsToPickerOptions(printers)).toEqual([
    { key: 'v', label: 'n', index: 0 },
    { key: 'n', label: 'n' },
    { key: '7', label: '7' },
  ]);
});
