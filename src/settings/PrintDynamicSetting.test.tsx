/*
 * Drives the print settings page from outside, through roles and texts, against a test host that
 * keeps the device's record and a test server that keeps the account's. Each test bends single
 * answers, such as a refusal, a lost connection or a late reply, then acts and checks what was
 * stored on both sides and which message the user sees. The host's list of calls, its answer for
 * the record and the app store are shared, so the hooks before and after each test matter.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { openScreen } from '#standin/jest/openScreen';
import { savedConfiguration } from '#standin/server/configurationActions';
import { deleteVyPrintBridge, getVyPrintBridgeInfo } from './printBridges';
import { PRINT_DYNAMIC_SETTING_SCHEMA } from './printDynamicSettingSchema';
import * as services from './printSettingServices';

const company = withSampleCompany();
/**
 * The device's record as the host returns it. Its print method is not the bridge; tests about
 * bridges spread this record and set the method to '3'. Its language 'de' differs from the
 * account's, so a mix-up of the two shows.
 */
const record = {
  print_method: '1',
  printer_ip: '192.168.1.20',
  select_printer_name: 'HP-M404',
  select_printer_index: '1',
  sale_printer_name: 'ZEBRA-ZD421',
  sale_printer_index: '2',
  sale_paper_size: 'A5',
  sale_print_lang: 'de',
  host_version: '7',
};

/**
 * Reads the message from the store, so a test can also check that there is none.
 */
const toast = () => useAppStore.getState().ui.toast?.message;
const choose = (name: string) => fireEvent.press(screen.getByRole('radio', { name }));
const save = () => fireEvent.press(screen.getByRole('button', { name: 'Save' }));
const callsOf = (method: string) => company.host.calls.filter(call => call.method === method);
/**
 * The newest record handed to the host, or undefined before the first save. The tests therefore
 * wait for it with `waitFor`.
 */
const storedRecord = () => callsOf('saveLocalPrintConfig').at(-1)?.args[0];

beforeEach(() => {
  // Empties the array in place, so that whoever holds the same array sees it empty too.
  company.host.calls.length = 0;
  company.host.answer('PrintSetting', 'getLocalPrintConfig', async () => record);
});
// The first test sets this answer without a limit of times, so it has to be taken back before the
// next test.
afterEach(() => company.server.behave('/Ajax/getConfigToApp'));

async function open() {
  await openScreen(company, 'PrintDynamicSetting');
  // The page shows a spinner alone until its settings are loaded, so this text marks the end of
  // loading.
  await screen.findByText('This device');
}

test('without the account’s options a save sends only what was changed', async () => {
  const saved = savedConfiguration(company.server);
  const before = {
    sale_include_comments: '0',
    sale_print_direction: '2',
    sale_print_lang: 'es',
    print_font_size: '2',
  };
  // Puts values on the server that the page can't learn, because the request for them is refused.
  // Had the save sent the page's own defaults, these four would be overwritten.
  Object.assign(saved.app_config, before);
  company.server.behave('/Ajax/getConfigToApp', { status: 0, info: 'Busy' });
  await open();
  expect(toast()).toBe("That didn't work. Please try again");
  choose('Normal');
  save();
  await waitFor(() => expect(toast()).toBe('Saved'));
  expect(saved.app_config).toMatchObject({ ...before, waybill_print_mode: '1' });
  // The printer's address comes from the device's record, while the language, the label layout and
  // the copies have to survive the save beside it.
  expect(saved.habits).toMatchObject({
    print: {
      config: { sale_print_lang: 'it', print_ip: '192.168.1.20', label_layout: { columns: '2' } },
      copies: { saleorder_viewwaybill: '1' },
    },
  });
  expect(storedRecord()).toMatchObject(record);
});

test('a device’s record that could not be read at first is kept under what was changed', async () => {
  // Only the first reading fails. The expected record can therefore come about only if the device
  // is read again after the page has opened.
  const answer = jest.fn().mockRejectedValueOnce(new Error('Busy')).mockResolvedValue(record);
  company.host.answer('PrintSetting', 'getLocalPrintConfig', answer);
  await open();
  choose('Large');
  save();
  // The language is the account's.
  const expected = { ...record, print_font_size: '2', sale_print_lang: 'es' };
  await waitFor(() => expect(storedRecord()).toMatchObject(expected));
});

test('a device that prints over a bridge does so again after its record was read late', async () => {
  const bridged = { ...record, print_method: '3', vy_bridge_no: 'VY-70452', vy_bridge_name: 'VY-70452' };
  const answer = jest.fn().mockRejectedValueOnce(new Error('Busy')).mockResolvedValue(bridged);
  company.host.answer('PrintSetting', 'getLocalPrintConfig', answer);
  await open();
  // Nothing was chosen before this save, so the method '3' can come only from the late reading.
  save();
  await waitFor(() => expect(storedRecord()).toMatchObject({ print_method: '3' }));
  expect(savedConfiguration(company.server).habits).toMatchObject({ print_bridge_no: expect.any(String) });
});

test('a bridge is added and deleted once, whatever became of the answers', async () => {
  // Asks the server itself, so the count doesn't depend on what the page has drawn.
  const numbers = async () => (await getVyPrintBridgeInfo()).list.map(({ bridgeNo }) => bridgeNo);
  const add = () => fireEvent.press(screen.getByRole('button', { name: 'Add' }));
  const bridged = { ...record, print_method: '3' };
  company.host.answer('PrintSetting', 'getLocalPrintConfig', async () => bridged);
  // The list fails once on opening, which leaves the panel without bridges; Refresh then has to
  // fetch what is missing.
  company.server.behave('/Ajax/systemPrintBridgeIndex', { status: 0, times: 1 });
  await open();
  await waitFor(() => expect(toast()).toBe(t('network_error_check_network')));
  fireEvent.press(screen.getByRole('button', { name: t('Refresh') }));
  await screen.findByRole('button', { name: 'Add' });
  const before = await numbers();

  // The server carries out the change and the connection breaks afterwards. The bridge exists,
  // though the page is told of a failure.
  company.server.behave('/Ajax/systemPrintBridge', { disconnect: 'after', times: 1 });
  add();
  await waitFor(async () => expect(await numbers()).toHaveLength(before.length + 1));
  await waitFor(() => expect(toast()).toBe(t('network_error_check_network')));
  // The new bridge is the one number that wasn't there before.
  const [added = ''] = (await numbers()).filter(bridgeNo => !before.includes(bridgeNo));
  // Without this the next wait would be satisfied by the old message, which has the same text.
  useAppStore.getState().actions.hideToast();
  // Now the list can't be read on the second press, so the page can't yet find out about the
  // bridge already added. The third press can, and shows that one: three presses, one bridge more.
  company.server.behave('/Ajax/systemPrintBridgeIndex', { disconnect: 'before', times: 1 });
  add();
  await waitFor(() => expect(toast()).toBe(t('network_error_check_network')));
  add();
  await screen.findByText(added);
  expect(await numbers()).toHaveLength(before.length + 1);

  const { list } = await getVyPrintBridgeInfo();
  // The deletion is done but its answer is lost. The result is still true, since the bridge is
  // gone from the list.
  company.server.behave('/Ajax/systemPrintBridge', { disconnect: 'after', times: 1 });
  expect(await deleteVyPrintBridge(list.at(-1)?.id ?? '')).toBe(true);
  expect(await numbers()).toEqual(before);

  // Then the page has to tell: the list's own failure has taken the first message away.
  for (const action of ['/Ajax/systemPrintBridge', '/Ajax/systemPrintBridgeIndex']) {
    company.server.behave(action, { disconnect: 'before', times: 1 });
  }
  // Neither the deletion nor the list gets through, so the outcome is unknown and the call rejects
  // instead of returning false.
  await expect(deleteVyPrintBridge(list[0]?.id ?? '')).rejects.toThrow();
  expect(toast()).toBeUndefined();
});

test('a bridge is added where the status is a text, and the user hears of no failure', async () => {
  company.host.answer('PrintSetting', 'getLocalPrintConfig', async () => ({ ...record, print_method: '3' }));
  await open();
  const addButton = await screen.findByRole('button', { name: 'Add' });
  const before = (await getVyPrintBridgeInfo()).list.length;
  // Turns the status into the text '1' and leaves the rest of the answer alone.
  const change = (answer: object) => ({ ...answer, status: '1' });
  company.server.behave('/Ajax/systemPrintBridge', { change, times: 1 });
  fireEvent.press(addButton);
  // Each bridge row carries this label once, so counting labels counts bridges.
  await waitFor(() => expect(screen.getAllByText(t('bridge_name'))).toHaveLength(before + 1));
  expect(toast()).toBeUndefined();
});

test('a deletion that a web page has answered is told as failed where the bridge is still there', async () => {
  const [bridge] = (await getVyPrintBridgeInfo()).list;
  // Only one post is replaced, namely that of the deletion; later requests reach the test server
  // again.
  jest.spyOn(httpClient, 'post').mockResolvedValueOnce('<html>');
  expect(await deleteVyPrintBridge(bridge?.id ?? '')).toBe(false);
  expect(toast()).toBe(t('request_failed'));
});

test('the bridges count without a status; an answer that lists none tells of no deletion', async () => {
  const index = '/Ajax/systemPrintBridgeIndex';
  const { list } = await getVyPrintBridgeInfo();
  // Leaves out the status alone; the list must come through the same.
  company.server.behave(index, { change: ({ status, ...answer }) => answer, times: 1 });
  expect((await getVyPrintBridgeInfo()).list).toEqual(list);

  company.server.behave('/Ajax/systemPrintBridge', { status: 0, times: 1 });
  // This answer has no list at all. Taking that for an empty list would make the refused deletion
  // look successful, so the call has to throw.
  company.server.behave(index, { change: ({ rs }) => ({ rs }), times: 1 });
  await expect(deleteVyPrintBridge(list[0]?.id ?? '')).rejects.toThrow();
});

test('printers that come late are those of another address, and no printer is offered', async () => {
  // Each scan puts its own `resolve` here, which lets the test decide when the printers arrive.
  let answer = (_printers: object[]) => {};
  company.host.answer(
    'PrintSetting',
    'scanLanPrinters',
    () => new Promise(resolve => (answer = resolve as never)),
  );
  await open();
  fireEvent.press(screen.getByText('HP-M404'));
  // The address changes while the first scan is still open, so the printers that arrive next
  // belong to the old address and must not be shown.
  fireEvent.changeText(screen.getByLabelText('Printer IP'), '192.168.1.21');
  await act(async () => answer([{ name: 'Of the first address' }]));
  expect(screen.queryByText('Of the first address')).toBeNull();

  fireEvent.press(screen.getByText('Printer'));
  await act(async () => answer([{ name: 'Of the second address' }]));
  expect(screen.getByText('Of the second address')).toBeOnTheScreen();
});

test('ticks that follow others do so while the user taps', async () => {
  const content = PRINT_DYNAMIC_SETTING_SCHEMA.sections[0]?.items[3];
  const follows = { relation_key: 'sale_include_basic_name', related_check_value: ['1'] };
  // Makes the logo's tick depend on the name's: once `sale_include_basic_name` is '1', the logo is
  // to be ticked too. The dependency is added to an existing item, whose options are kept.
  const item = { ...content, checkStatusRelationKeys: { sale_include_basic_logo: follows } };
  const sections = [{ id: 'sale_print_settings', titleKey: 'Global settings', items: [item] }];
  jest
    .spyOn(services, 'getPrintDynamicSettingConfig')
    .mockResolvedValueOnce({ schemaVersion: 1, sections } as never);
  await open();
  fireEvent.press(screen.getByText('Printed with'));
  const logo = () => screen.getByRole('checkbox', { name: 'Company logo' });
  expect(logo()).not.toBeChecked();
  fireEvent.press(screen.getByRole('checkbox', { name: 'Company name' }));
  expect(logo()).toBeChecked();
  fireEvent.press(screen.getByText('Confirm'));
  expect(screen.getByText(/^Company name, Company logo/)).toBeOnTheScreen();
});

// Each row holds the wording for the title, the expected number of `goBack` calls and the way of
// leaving.
test.each([
  ['by the back button', 1, () => fireEvent.press(screen.getByRole('button', { name: t('back') }))],
  ['as the host closes the page', 0, () => screen.unmount()],
])('whoever leaves after a save %s is not taken back once more', async (_, times, leave) => {
  await open();
  save();
  await waitFor(() => expect(toast()).toBe('Saved'));
  leave();
  expect(toast()).toBe(times === 0 ? undefined : 'Saved');
  // Waits in real time, so that a return still scheduled by the save would have happened. One call
  // is right after the back button, none after the host has closed the page.
  await new Promise(resolve => setTimeout(resolve, 1200));
  expect(callsOf('goBack')).toHaveLength(times);
});
