/*
 * Runs whole counts against a sample company with its own server, reader and phone database, and
 * checks what happens when answers fail, come late or get lost. A test reads tags, waits until the
 * list shows them, then saves, clears or leaves and compares the toast, the server's stock and its
 * locks. Waiting matters throughout, as tags are looked up, locked and drawn in the background.
 * The company is shared by the tests, so locks have to be gone before the next one begins.
 */
import { httpClient } from '#/network/HttpClient';
import { useAppStore } from '#/store/useAppStore';
import { DateFormatter } from '#/utils/DateFormatter';
import { epcOf } from '#standin/company/tags';
import { callServerOf } from '#standin/jest/badConnection';
import { withSampleCompany } from '#standin/jest/host';
import { openStocktaking, STOCKTAKING_WAREHOUSE } from '#standin/jest/openStocktaking';
import { adjustmentsOf, lockRecords, stockOf } from '#standin/server/stocktakingActions';

const company = withSampleCompany();
callServerOf(company);

const LOCK = '/App/appProductLock';
const goods = { product_id: '1', color_id: '1', size_id: '1', warehouse_id: STOCKTAKING_WAREHOUSE.id };
/**
 * Three pieces of the very goods above, so a full save brings their stock to 3.
 */
const tags = [1, 2, 3].map(piece => epcOf(1, 1, 1, piece));

const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time));
const message = () => useAppStore.getState().ui.toast?.message;
/**
 * A save sets the stock to what was counted instead of adding to it, hence the fixed numbers
 * expected below.
 */
const stock = () => stockOf(company.server, goods);
const isLocked = () => lockRecords(company.server).some(({ product_id }) => product_id === '1');

let screen: Awaited<ReturnType<typeof openStocktaking>>;

/**
 * Has no time limit of its own: a condition that stays false ends with Jest's timeout.
 */
async function until(isTrue: () => boolean): Promise<void> {
  while (!isTrue()) await pause(10);
}

/**
 * A save or a clear stops the reader, so a later reading has to start it again.
 */
async function read(...epcs: string[]): Promise<void> {
  if (!screen.isScanning()) await screen.count.toggleScanFromButton();
  company.host.rfid.read(...epcs);
}

/**
 * Looks at the drawn state, which may lag behind the tags by the drawing pause of 330 ms. Products
 * of colleagues are included.
 */
const counted = () => screen.count.current().groups.flatMap(({ skus }) => skus.flatMap(({ epcs }) => epcs));

beforeEach(async () => {
  company.server.behave(LOCK);
  company.server.behave('/Adjust/insert');
  screen = await openStocktaking(company);
});
afterEach(async () => {
  await screen.close();
  // Closing starts the release without waiting for it. Otherwise product 1 could still be locked
  // when the next test begins.
  await until(() => !isLocked());
  // The phone hears of it later than the server.
  await pause(30);
});

test('tags whose look-up fails during a save stop it, and count once they are read again', async () => {
  await read(...tags.slice(0, 2));
  await until(() => counted().length === 2);
  const before = stock();
  const other = epcOf(2, 1, 1, 1);
  // The look-up of the next tag now fails inside the save's drain, which marks the batch as failed
  // and ends the save before anything is sent.
  company.host.answer('AppDataRepository', 'executeSql', async () => ({ success: false }));
  await read(other);
  await screen.count.saveStocktaking();
  expect(message()).toBe(t('stocktaking_save_failed'));
  expect(stock()).toBe(before);

  company.host.answer('AppDataRepository', 'executeSql', async (sql: string) => ({
    success: true,
    rows: await company.host.sql(sql),
  }));
  await read(other);
  await screen.count.saveStocktaking();
  expect(message()).toBe(t('stocktaking_save_success'));
  expect(stock()).toBe(2);
  // The tag read last leads, because a new product comes on top of the list and the save follows
  // that order.
  expect(adjustmentsOf(company.server).at(-1)?.epc).toMatchObject({ 0: other, 1: tags[0], 2: tags[1] });
});

test('a product that is just being given back is locked anew before it counts', async () => {
  await read(...tags);
  await until(isLocked);
  await until(() => counted().length === 3);
  // Meets the unlock request of the clear below; with times 1 the new lock isn't held up.
  company.server.behave(LOCK, { delay: 150, times: 1 });
  // Not awaited: the tags have to come in while the unlock is still on its way.
  void screen.count.clearStocktaking();
  await pause(50);
  await read(...tags);
  await until(() => counted().length === 3);
  // Leaves time for a late unlock to show. Had the lock been asked for before the unlock ended, it
  // would be gone by now.
  await pause(150);
  expect(isLocked()).toBe(true);
});

test('a product that the server neither grants nor names is asked for again by the save', async () => {
  // Accepts the lock request but names no product, so the phone counts the tags without holding
  // their lock.
  jest.spyOn(httpClient, 'post').mockResolvedValueOnce({ status: 1, data: {} });
  await read(...tags);
  await until(() => counted().length === 3);
  expect(isLocked()).toBe(false);
  await screen.count.saveStocktaking();
  expect(message()).toBe(t('stocktaking_save_success'));
  expect(stock()).toBe(3);
});

test('a colleague’s product that only the save hears of stops it, and the next one leaves it out', async () => {
  await read(...tags, epcOf(2, 1, 1, 1));
  await until(() => counted().length === 4);
  await until(isLocked);
  const before = stock();
  const colleagues = { product_id: 1, user_id: 9, add_real_name: 'Marco' };
  // The first answer, during the count, says nothing of either product. The second, during the
  // save, grants product 2 and names a colleague for product 1.
  const answers = [
    { status: 1, data: {} },
    { status: 1, data: { lock: [2], locked_by_others: { list: [colleagues] } } },
  ];
  // Cleared before the mock is set, or the unlock request would use up the first answer.
  await screen.count.clearStocktaking();
  const post = jest.spyOn(httpClient, 'post');
  for (const answer of answers) post.mockResolvedValueOnce(answer);
  await read(...tags, epcOf(2, 1, 1, 1));
  await until(() => counted().length === 4);
  await screen.count.saveStocktaking();
  expect(message()).toBe(t('stocktaking_save_failed'));
  expect(screen.count.current().groups.find(({ productId }) => productId === '1')).toMatchObject({
    isLockedByOther: true,
    stocktakingOwnerName: 'Marco',
  });
  // The mocked answer granted product 2 without the server knowing, so the server is now made to
  // hold that lock in earnest.
  await httpClient.post(LOCK, { oper_type: 'lock', product_id: '2' });
  await screen.count.saveStocktaking();
  expect(message()).toBe(t('stocktaking_save_success'));
  // Product 1 was left out, so its stock is as before.
  expect(stock()).toBe(before);
});

test('locks that the user’s other phone has given back are asked for again once a save was refused', async () => {
  const save = async () => {
    await screen.count.saveStocktaking();
    return message();
  };
  const count = async () => {
    await read(...tags);
    await until(() => counted().length === 3);
    await until(isLocked);
  };
  await count();
  // Goes past the phone's own record, which still takes the product as held. The first save
  // therefore asks for no lock and is refused; that refusal makes the next one ask for each
  // product again.
  await httpClient.post(LOCK, { oper_type: 'unlock', product_id: '1' });
  expect(await save()).toBe('Someone else counts one of the products.');
  expect(await save()).toBe(t('stocktaking_save_success'));

  // Asked in vain, they are still given back at the end.
  await count();
  company.server.behave('/Adjust/insert', { status: 0, info: 'Too busy', times: 1 });
  expect(await save()).toBe('Too busy');
  company.server.behave(LOCK, { disconnect: 'before', times: 1 });
  expect(await save()).toBe(t('network_error_check_network'));
  // The lock request broke off before it reached the server, which still holds the earlier lock.
  // The wait after the test then shows that it is given back.
  expect(isLocked()).toBe(true);
});

test('the screen stays until a save has ended, and goes with a stored count', async () => {
  const letGo = jest.fn();
  await read(...tags);
  await until(() => counted().length === 3);
  company.server.behave('/Adjust/insert', { status: 0, info: 'Too busy', delay: 50, times: 1 });
  // Not awaited, so that leave finds a save under way. It waits for the outcome and stays on a
  // refusal.
  const refused = screen.count.saveStocktaking();
  await screen.count.leave(letGo);
  await refused;
  expect(letGo).not.toHaveBeenCalled();
  expect(message()).toBe('Too busy');
  expect(counted()).toHaveLength(3);

  const saved = screen.count.saveStocktaking();
  await screen.count.leave(letGo);
  expect(letGo).toHaveBeenCalledTimes(1);
  await saved;
  expect(message()).toBe(t('stocktaking_save_success'));
});

test('a page that is closed during the save keeps its products until the count is stored', async () => {
  // Longer than the drawing pause: the tags are shown while their lock is unanswered, and the save
  // has to wait for it.
  company.server.behave(LOCK, { delay: 600, times: 1 });
  await read(...tags);
  await until(() => counted().length === 3);
  const stored = adjustmentsOf(company.server).length;
  company.server.behave('/Adjust/insert', { delay: 50, times: 1 });
  const saving = screen.count.saveStocktaking();
  await pause(20);
  // Closes the page in mid-save. The locks may go back only after the storing has ended, or the
  // server could refuse the count.
  await screen.close();
  await saving;
  await until(() => !isLocked());
  expect(adjustmentsOf(company.server)).toHaveLength(stored + 1);
  expect(stock()).toBe(3);
});

test('a count is stored once, as it was shown last, whatever became of the answers', async () => {
  const stored = adjustmentsOf(company.server).length;
  const save = async (behaviour?: Parameters<typeof company.server.behave>[1]) => {
    company.server.behave('/Adjust/insert', behaviour && { ...behaviour, times: 1 });
    await screen.count.saveStocktaking();
  };
  await read(...tags.slice(0, 2));
  await until(() => counted().length === 2);
  await save({ status: 0, info: 'Too busy' });
  await read(...tags);
  await until(() => counted().length === 3);
  // The server stores the count but its answer is lost, so the phone must take it as not saved.
  await save({ disconnect: 'after' });
  expect(stock()).toBe(3);
  // After midnight.
  jest.spyOn(DateFormatter, 'toISO').mockReturnValue('2099-01-01');
  // The contents that sendCount compares by leave out the date, so a new day doesn't turn the
  // repeated count into a second one.
  await save();
  expect(counted()).toEqual([]);
  expect(adjustmentsOf(company.server)).toHaveLength(stored + 1);
});

test('only another warehouse begins the count anew, not a half typed name', async () => {
  const { count } = screen;
  await read(...tags);
  await until(() => counted().length === 3);
  // An empty id leaves the counted warehouse as it was, but scanning and saving are refused until
  // one is chosen.
  count.chooseWarehouse({ id: '', value: '' });
  expect(counted()).toHaveLength(3);
  await count.saveStocktaking();
  expect(message()).toBe(t('please_select_a_warehouse'));
  await screen.pressTrigger();
  expect(screen.isScanning()).toBe(false);
  // The same id as before the half typed name, so nothing is cleared.
  count.chooseWarehouse(STOCKTAKING_WAREHOUSE);
  expect(counted()).toHaveLength(3);
  // The clear isn't awaited here: it empties the list before it first waits, so the next line can
  // check at once.
  count.chooseWarehouse({ id: '1', value: 'Main' });
  expect(counted()).toEqual([]);
});
