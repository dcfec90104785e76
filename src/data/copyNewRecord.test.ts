/*
 * Checks that copyNewRecord asks the host for a copy when the phone's database lacks the record
 * and not otherwise, and that it still ends when the host fails or stays silent. The sample
 * company plays both server and phone and keeps a log of the host's calls.
 */
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { copyNewRecord } from './copyNewRecord';

const company = withSampleCompany();
const synchronised = () => company.host.calls.filter(({ method }) => method === 'syncDataWithServer');
beforeEach(() => jest.spyOn(console, 'warn').mockImplementation());

test('a record that the phone has is not copied again', async () => {
  await copyNewRecord('customer', '1');
  expect(synchronised()).toEqual([]);
});

test('a record that the phone lacks is there afterwards', async () => {
  company.server.run("INSERT INTO cloth (id, cloth_name, to_hide) VALUES (9999, 'Alpaca', 1)");
  await copyNewRecord('cloth', '9999');
  expect(await company.host.sql('SELECT cloth_name FROM cloth WHERE id = 9999')).toHaveLength(1);
});

test.each([
  ['refuses', () => Promise.reject(new Error('offline'))],
  ['never answers', () => new Promise(() => {})],
])('a host that %s holds nobody up for long', async (_, answer) => {
  company.host.answer('AppDataRepository', 'syncDataWithServer', answer);
  jest.useFakeTimers();
  const copied = copyNewRecord('customer', 'unheard of');
  // A silent host is given up after 3000 ms, the patience of copyNewRecord; with a shorter
  // advance, the await below would hang.
  await jest.advanceTimersByTimeAsync(3000);
  await copied;
  expect(useAppStore.getState().ui.toast).toBeUndefined();
  jest.useRealTimers();
});
