/*
 * Saves orders at random moments after tags were read, while price requests sometimes fail, and
 * checks that each order is stored once with just those tags. The hook and the document phone
 * depend on each other: the page calls the hook's beforeSave, and the hook is told of each change
 * of the order. A round fills in an order, scans, reads and saves until that succeeds, then starts
 * a new order.
 */
import { act, renderHook } from '@testing-library/react-native';
import { AppFixedConfigProvider } from '#/config/AppFixedConfigProvider';
import { createRandom } from '#standin/company/random';
import { epcOf } from '#standin/company/tags';
import { withDocumentPhone } from '#standin/jest/documentPhone';
import { withSampleCompany } from '#standin/jest/host';
import { saleOrderStore } from '#standin/server/salesOrderActions';
import { salesOrderConfig } from './salesOrderConfig';
import { useSalesOrderTags } from './useSalesOrderTags';

const company = withSampleCompany();
const { createDocumentPhone } = withDocumentPhone(company, '/SaleOrder');
const PRICES = '/App/getPriceByProductIds';
const customer = { customerId: '1', currencyId: '2', basicId: '1', salesOrderTypeId: '1', salesmanId: '1' };
const pause = (duration: number) => act(() => new Promise<void>(resolve => setTimeout(resolve, duration)));

/** The order of a screen, and its tags. */
async function openOrder() {
  company.host.rfid.connect();
  const { result } = renderHook(() => useSalesOrderTags('create'), {
    wrapper: AppFixedConfigProvider,
  });
  const order = createDocumentPhone(salesOrderConfig).open();
  order.page.update({ ...order.input, beforeSave: () => result.current.beforeSave() });
  const tell = () => {
    const { mode, getDraft, handleDraftChange: onDraftChange } = order.see();
    act(() => result.current.controls.onOrderChange({ mode, getDraft, onDraftChange }));
  };
  // setImmediate lets the page finish its own notification before the hook is updated.
  order.page.subscribe(() => setImmediate(tell));
  // The hook needs the order as it stands now, without waiting for a change.
  tell();
  await act(() => order.ready());
  await pause(100);
  return { ...order, tags: () => result.current };
}

test('whenever the press on save comes, and whatever fails then: what was read is sold, once', async () => {
  const { integer, pick } = createRandom(Number(process.env.SEED ?? 5));
  const { rfid } = company.host;
  const { see, change, save, ready, tags } = await openOrder();
  const stored = () => saleOrderStore.ordersOf(company.server);
  // Counts on through all rounds, so that no order reads a piece of an earlier one.
  let piece = 0;
  for (let number = 1; number <= Number(process.env.STEPS ?? 10); number += 1) {
    act(() => change({ ...customer, orderNo: `No ${number}` }));
    await pause(5);
    await act(async () => tags().controls.onScanPress());
    await pause(30);
    expect(tags().controls.isScanning).toBe(true);
    const read = Array.from({ length: integer(1, 6) }, () => {
      piece += 1;
      return epcOf(10, 1, 2, piece);
    });
    let isSaved = false;
    // After a failed save the same tags are read again, and still may be stored only once.
    while (!isSaved) {
      // What it read a moment ago the host keeps back.
      for (let left = read; left.length > 0; await pause(10)) {
        const isHeard = rfid.read(...left);
        // The answers go by position: what wasn't heard is offered again after 10 ms, until
        // nothing is left.
        left = left.filter((_, at) => !isHeard[at]);
      }
      // Two of the five choices press save with no wait to speak of.
      await pause(pick([0, 0, 100, 350, 400]));
      const trouble = pick([{}, {}, { status: 0 }, { disconnect: 'after' as const }]);
      company.server.behave(PRICES, { ...trouble, times: 1 });
      await act(async () => {
        isSaved = await save();
      });
      company.server.behave(PRICES);
      await pause(30);
    }
    const [order, ...others] = stored().filter(({ order_no }) => order_no === `No ${number}`);
    // Arrays must match in length and order, so a tag that is lost, doubled or moved fails here.
    // The number is there to name the round in the failure, and the empty others rule out a second
    // order from a repeated save.
    expect({ number, others, order }).toMatchObject({
      number,
      others: [],
      order: { lock_version: '1', document: { epc: read } },
    });
    act(() => see().handleStartNewOrder());
    await act(ready);
  }
}, 120_000);
