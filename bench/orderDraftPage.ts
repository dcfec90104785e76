/*
 * Times how long storing a draft of 2,000 lines blocks the page. The app's own order page gets a
 * storage that keeps nothing and only notes when it is written to; heldUp makes a change and
 * watches the gaps between timers until that write. First all the lines are new, then one line
 * changes at a time. The measuring function is left on window, where the bench calls it.
 */
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import type { OrderItem } from '#/order/lines/OrderItem';
import { createOrderPage } from '#/order/workflow/createOrderPage';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { median, type Row } from './Row';

function order(lines: number): OrderItem[] {
  return Array.from({ length: lines }, (_, at) => ({
    id: `line-${at}`,
    lineKey: `${at}-1-3-4-1-1-1-${at}-12.5-0`,
    productId: String(at),
    productNo: `AB-${at}`,
    productName: '长袖衬衫 Camicia a maniche lunghe',
    currencyId: '2',
    currencyName: 'EUR',
    currencySymbol: '€',
    imageFileUrl: `product/2026/12/${at}.jpg`,
    warehouseId: '1',
    warehouseName: 'Main',
    colorId: '3',
    colorName: 'Blu notte',
    sizeId: '4',
    sizeName: 'XL',
    priceText: '12.50×4',
    price: 12.5,
    discount: 0,
    quantity: 4,
    stock: 100,
    amount: 50,
    epcTags: [`E2801160600002000000${at}`],
  }));
}

async function measureOrderDraft(): Promise<Row[]> {
  setTestConfig({ login_user: { sys_id: '88', user_name: 'anna' } });
  let written = 0;
  const page = createOrderPage(
    {
      config: {
        orderType: 'sales-order',
        titles: { create: '', edit: '', view: '' },
        createDefaultDraft: () => createBasicOrderDraft(),
      },
    },
    {
      storage: {
        getItem: async () => null,
        async setItem() {
          // Both clock and signal: heldUp waits until this differs from its value before the
          // change.
          written = performance.now();
        },
        async removeItem() {},
      },
      goBack() {},
      settleFields: async () => {},
    },
  );
  page.open();
  while (!page.read().createDraftReady) await new Promise(resolve => setTimeout(resolve));

  /** The longest that nothing else could run between a change and its writing. */
  async function heldUp(items: readonly OrderItem[]): Promise<number> {
    const before = written;
    let longest = 0;
    // Taken before the change is made, so that work done within that call counts in the first gap.
    let since = performance.now();
    page.read().handleDraftChange({ items });
    while (written === before) {
      await new Promise(resolve => setTimeout(resolve));
      const now = performance.now();
      // The last gap ends at the write, not at the timer after it: begun at 100, written at 130
      // and seen at 150, it counts 30.
      longest = Math.max(longest, (written === before ? now : written) - since);
      since = now;
    }
    return longest;
  }

  const first = await heldUp(order(2000));
  const changes: number[] = [];
  for (let at = 0; at < 15; at += 1) {
    const { items } = page.read().getDraft();
    // Places 0, 70 and so on to 980: another line each time, from 4 pieces to 5, so that every
    // change is a real one. The other lines stay the same objects.
    const changed = items.map((line, place) => (place === at * 70 ? { ...line, quantity: 5 } : line));
    changes.push(await heldUp(changed));
  }
  return [
    { what: 'Storing an order of 2,000 new lines: longest pause', figure: first, limit: 50, unit: 'ms' },
    {
      what: 'Storing it after one line has changed: longest pause',
      figure: median(changes),
      limit: 50,
      unit: 'ms',
    },
  ];
}

Object.assign(window, { measureOrderDraft });
