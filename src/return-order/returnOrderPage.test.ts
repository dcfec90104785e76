/*
 * Walks at random through creating, editing and saving return orders while saving is disturbed,
 * and compares what the phone shows with what the server stored. `entered` and `stored` bring both
 * sides into one shape, so a plain equality check suffices. After the walk, the orders, the stock
 * and the copies to the phone are checked as a whole. The random source is seeded, so a run can be
 * repeated with the same `SEED`.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { PaymentDetail } from '#/order/draft/orderPayments';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildReturnOrderTaxAmountPatch } from '#/payments/returnOrderAmounts';
import { createRandom } from '#standin/company/random';
import { withDocumentPhone } from '#standin/jest/documentPhone';
import { withSampleCompany } from '#standin/jest/host';
import { walkOrders } from '#standin/jest/orderWalk';
import type { StoredOrder } from '#standin/server/orderStore';
import { returnOrderStore } from '#standin/server/returnOrderActions';
import { rowsOf } from '#standin/server/saleOrderStock';
import { returnOrderConfig } from './returnOrderConfig';

const company = withSampleCompany();
/**
 * The path selects the server's actions for returns, the ones whose saving is disturbed.
 */
const { createDocumentPhone, meetSaveTrouble, endSaveTrouble } = withDocumentPhone(
  company,
  '/ReturnSaleOrder',
);

/** All that the user entered, in the same words for both sides. */
function entered({ items, paymentDetails, relatedSalesOrders = [], ...draft }: OrderDraft) {
  // Lines are sorted because their order doesn't matter here, while refunds and linked sales must
  // also agree in order.
  return {
    customer: draft.customerId,
    remark: draft.remark,
    goods: items.map(goodsText).sort(),
    refunds: paymentDetails.map(({ amount }) => amount),
    sales: relatedSalesOrders.map(({ id }) => id),
    taxRate: draft.taxEnabled ? draft.taxRate : '',
  };
}

function stored({ document }: StoredOrder): ReturnType<typeof entered> {
  // A missing rate and a rate of zero both mean no tax, which `entered` writes as an empty text.
  const hasTax = Number(document.iva ?? 0) !== 0;
  return {
    customer: String(document.client_id),
    remark: String(document.comments),
    goods: rowsOf(document.detail)
      .map(row => `${row.color_id}/${row.size_id}: ${row.quantity} in ${row.capability}, ${row.is_use}`)
      .sort(),
    refunds: rowsOf(document.pay).map(({ money }) => Number(money)),
    sales: rowsOf(document.sale_order_ids).map(String).filter(Boolean),
    taxRate: hasTax ? String(document.iva) : '',
  };
}

/**
 * Five pieces of color 3 and size 4 with capability 0 and `is_use` 2 read "3/4: 5 in 1, 2", since
 * a capability of 0 counts as 1.
 */
const goodsText = ({ colorId, sizeId, quantity, capability, is_use }: OrderItem) =>
  `${colorId}/${sizeId}: ${quantity} in ${capability || 1}, ${is_use}`;
/** A return has no field that never changes but its date. */
const ordersOf = (saleDate: string) =>
  returnOrderStore
    .ordersOf(company.server)
    .filter(({ document }) => String(document.return_order_date) === saleDate);
/**
 * The number gives each order of the walk a date of its own to be found by, and the year sets them
 * apart in the final sum.
 */
const dateOf = (number: number) => `1999-01-01 00:00:00 no ${number}`;

test('whatever goes wrong, no return is lost or doubled, and no refund paid twice', async () => {
  const random = createRandom(Number(process.env.SEED ?? 12));
  const { integer, pick } = random;
  const { server, host } = company;
  const copyOnPhone = jest.fn(async () => {});
  host.answer('AppDataRepository', 'syncDataWithServer', copyOnPhone);
  const stockOf = () => Number(server.rows('SELECT SUM(quantity) AS pieces FROM storage')[0]?.pieces);
  // Taken before the walk, as the check at the end needs the difference.
  const stockBefore = stockOf();
  const phone = createDocumentPhone(returnOrderConfig);

  function goods(taken: readonly OrderItem[]): OrderItem {
    const [colorId, sizeId] = [String(integer(1, 9)), String(integer(1, 9))];
    // Draws again until color and size are new to the order. There are 81 pairs, so this ends as
    // long as one is still free.
    if (taken.some(item => item.colorId === colorId && item.sizeId === sizeId)) return goods(taken);
    const id = `new ${integer(0, 1e9)}`;
    const sku = { productId: '5', productNo: 'G26005', warehouseId: '1', colorId, sizeId };
    return {
      ...sku,
      ...priced(integer(1, 9)),
      id,
      price: 10,
      discount: 0,
      priceText: '',
      capability: pick([0, 1, 12]),
      is_use: pick(['1', '2']),
    };
  }
  // Keeps the amount in step with the fixed price of 10.
  const priced = (quantity: number) => ({ quantity, amount: quantity * 10 });

  function edit(draft: OrderDraft): OrderDraftPatch {
    const { items, paymentDetails, customerId } = draft;
    const place = integer(0, items.length - 1);
    const refund = { paidTypeId: '1', amount: integer(1, 30) } as PaymentDetail;
    // Derived from the customer: customer 3 gets sales from 103000 to 103005.
    const sale = String(Number(customerId) * 1000 + 100_000 + integer(0, 5));
    // Picks a function and calls only that one, so the other patches are never built. Removing the
    // last line puts a new one in its place, and the order never runs empty.
    const patch = pick<() => OrderDraftPatch>([
      () => ({ remark: pick(['none', 'too small', 'torn']) }),
      () => ({ relatedSalesOrders: pick([[], [{ id: sale, orderNo: `XS${sale}` }]]) }),
      () => ({ items: [...items, goods(items)] }),
      () => ({ items: items.length > 1 ? items.filter((_, at) => at !== place) : [goods([])] }),
      () => ({
        items: items.map((item, at) => (at === place ? { ...item, ...priced(integer(1, 9)) } : item)),
      }),
      () => ({ paymentDetails: [...paymentDetails, refund] }),
      () => ({ paymentDetails: paymentDetails.slice(1) }),
      () => ({ taxEnabled: !draft.taxEnabled, taxRate: draft.taxEnabled ? '' : '22' }),
    ])();
    // Passes the edit through the builder for returns, so the amounts that depend on it change in
    // the same patch.
    return buildReturnOrderTaxAmountPatch(draft, patch);
  }

  const steps = Number(process.env.STEPS ?? 1000);
  const orders = await walkOrders(phone, random, steps, {
    // Customers go round from 1 to 9: order 8 belongs to "9" and order 9 to "1".
    begin: number => ({
      customerId: String(1 + (number % 9)),
      basicId: '1',
      saleDate: dateOf(number),
      ...buildReturnOrderTaxAmountPatch(returnOrderConfig.createDefaultDraft(), { items: [goods([])] }),
    }),
    isBegun: ({ items }) => items.length > 0,
    edit,
    meetTrouble: () => meetSaveTrouble(random),
    endTrouble: endSaveTrouble,
    // Comparing with a list of exactly one order catches a lost save and a doubled one alike.
    expectStored: shown => expect(ordersOf(shown.saleDate).map(stored)).toEqual([entered(shown)]),
  });
  phone.end();

  for (let number = 1; number <= orders.begun; number += 1) {
    // Not exactly one, because an order may have been begun without ever being saved.
    expect(ordersOf(dateOf(number)).length).toBeLessThan(2);
  }
  // Only goods with `is_use` 1 go back into stock. Pieces are counted by quantity alone, whatever
  // the capability.
  const returned = returnOrderStore
    .ordersOf(server)
    .filter(({ document }) => String(document.return_order_date).startsWith('1999'))
    .flatMap(({ document }) => rowsOf(document.detail))
    .filter(({ is_use }) => is_use === '1')
    .reduce((sum, { quantity }) => sum + Number(quantity), 0);
  expect(stockOf()).toBe(stockBefore + returned);
  // Else the phone wouldn't offer for sale what came back.
  expect(copyOnPhone.mock.calls.length).toBeGreaterThanOrEqual(orders.saved);
  expect(copyOnPhone).toHaveBeenLastCalledWith({ data: ['storage'] });
  // Guards against a walk that passes because it hardly saved anything: 1000 steps need more than
  // 50 saves.
  expect(orders.saved).toBeGreaterThan(steps / 20);
}, 600_000);
