/*
 * Tests when `deleteSavedOrder` may report an order as deleted although requests fail. Every test
 * starts with one order, 7, and disturbs the delete, view or configuration request. It then looks
 * at the returned status and, in most cases, at the orders left on the server and the toast.
 * Throughout, a lost or refused answer alone is no proof that the order is gone.
 */
import { waitFor } from '@testing-library/react-native';
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { withSampleCompany } from '#standin/jest/host';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { deleteSavedOrder } from './deleteSavedOrder';

const company = withSampleCompany();
const DELETE = '/SaleOrder/delete';
const VIEW = '/SaleOrder/view';
const CONFIG = '/Ajax/getConfigToApp';
/**
 * The server carries out the request and then drops the connection, one time; later requests are
 * answered as usual.
 */
const LOST = { disconnect: 'after', times: 1 } as const;
const toast = () => useAppStore.getState().ui.toast?.message;

beforeAll(() => {
  const { server, baseQuery } = company;
  useAppStore.getState().actions.updateSettings({ apiUrl: server.apiUrl, baseQuery });
  httpClient.setBaseURL(server.apiUrl);
});
beforeEach(() => {
  for (const method of ['error', 'warn'] as const) jest.spyOn(console, method).mockImplementation();
  const order = { id: '7', lock_version: '1', order_no: 'XS000007', document: { detail: [] } };
  // Replaces whatever stands first in the list, or fills an empty one, so a test that deleted the
  // order doesn't affect the next.
  saleOrderStore.ordersOf(company.server).splice(0, 1, order);
});
afterEach(() => {
  // Without a second argument the action goes back to its normal behaviour.
  for (const action of [DELETE, VIEW, CONFIG]) company.server.behave(action);
  jest.restoreAllMocks();
});

/**
 * This isn't a mere question: each call tries to delete the order again.
 */
const isDeleted = async () => (await deleteSavedOrder('/SaleOrder', '7')).status === 1;
const orders = () => saleOrderStore.ordersOf(company.server).length;

test('an order that is gone counts as deleted, though the answer was lost', async () => {
  company.server.behave(DELETE, LOST);
  expect(await isDeleted()).toBe(true);
  expect([orders(), toast()]).toEqual([0, t('delete_success')]);
});

test('the goods of a deleted sale can be sold from this phone again', async () => {
  const { server, host } = company;
  const stock = 'SELECT SUM(quantity) AS pieces FROM storage WHERE product_id = 3';
  const [order] = saleOrderStore.ordersOf(server);
  const line = { product_id: '3', color_id: '6', size_id: '1', warehouse_id: '1', quantity: '5' };
  // The order gets a line of 5 pieces, so its deletion has stock to give back.
  Object.assign(order ?? {}, { document: { detail: { 1: line } } });
  const [before] = server.rows(stock);
  // Phone and server must agree beforehand, or the rise of 5 below would prove nothing.
  expect(await host.sql(stock)).toEqual([before]);
  server.behave(DELETE, LOST);
  expect(await isDeleted()).toBe(true);
  // The phone's stock may follow after the deletion has returned, so the test waits for it.
  await waitFor(async () => expect(await host.sql(stock)).toEqual([{ pieces: Number(before?.pieces) + 5 }]));
});

test('an order that was gone before counts as deleted, whoever did it', async () => {
  // The lost answer is used up once. The first call deletes the order, the second is refused and
  // loses the view's answer, and the third learns from the view that the order is gone.
  company.server.behave(VIEW, LOST);
  expect(await isDeleted()).toBe(true);
  // Refused, since there is no such order any more; nor does the server tell.
  expect(await isDeleted()).toBe(false);
  expect(await isDeleted()).toBe(true);
});

test('the user hears of a web page in place of the answer, too', async () => {
  // The request itself succeeds but brings text instead of an answer, so this goes another way
  // than a lost connection.
  jest.spyOn(httpClient, 'get').mockResolvedValueOnce('<html>');
  expect(await isDeleted()).toBe(false);
  expect([orders(), toast()]).toEqual([1, t('request_failed')]);
});

// The last column disturbs the view. Where it is `undefined` the server can still show the order,
// which proves that it is there.
test.each([
  ['never got there', { disconnect: 'before' as const }, undefined],
  ['was refused', { status: 0, info: 'It has been booked.' }, undefined],
  ['got no answer, nor does the server tell', { disconnect: 'before' as const }, { status: 1101 }],
])('an order stays when its deletion %s', async (_, trouble, viewed) => {
  company.server.behave(DELETE, trouble);
  company.server.behave(VIEW, viewed);
  expect(await isDeleted()).toBe(false);
  expect(orders()).toBe(1);
  expect(toast()).not.toBe(t('delete_success'));
});

// Deletion and view are refused alike, so the configuration request is left to tell a missing
// order from a server that turns everything down. In each of these cases it fails, too, and the
// order must count as still there.
test.each([
  ['refuses all else, too, as during maintenance', { status: 0, info: 'Please wait' }],
  ['has ended the session meanwhile', { status: 999 }],
  ['asks for a newer app', { status: 997 }],
  ['is out of reach by then', { disconnect: 'before' as const }],
  ['is hidden behind a network’s login page', { change: () => '<html>' }],
])('a refusal to show the order doesn’t tell that it is gone when the server %s', async (_, trouble) => {
  const refusal = { status: 0, info: 'Closed until six.' };
  company.server.behave(DELETE, refusal);
  company.server.behave(VIEW, refusal);
  company.server.behave(CONFIG, trouble);
  expect(await isDeleted()).toBe(false);
  // The user reads the reason for the refused deletion, not the trouble of the later request.
  expect([orders(), toast()]).toEqual([1, refusal.info]);
});
