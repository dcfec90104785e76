/*
 * Times the order's plain functions on made-up data: totals of lines, merging of SKU rows and
 * sorting of names. The order lines and names are built outside timed, which runs a function 25
 * times and takes the median, so making them costs nothing in the figures. measureOrderLines sets
 * the config before it calls any of these functions, and stands on window for the bench to call.
 */
import { compareSortKeys, gbkChineseSortKey, utf8GeneralSortKey } from '#/order/lines/collation';
import type { OrderItem } from '#/order/lines/OrderItem';
import { buildOrderSummaryPatch, buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import { mergeSkuRowsWithNetworkRows, normalizeSkuRows } from '#/order/lines/skuRows';
import { setTestConfig } from '#standin/jest/fixedConfig';
import { median, type Row } from './Row';

const salesOrder = {
  buildAmountPatch: ({ draft, patch }: { draft: object; patch: object }) =>
    buildSalesOrderAmountPatch(draft, patch),
};

/** The middle of many runs. */
function timed(run: () => unknown): number {
  const times = Array.from({ length: 25 }, () => {
    const since = performance.now();
    run();
    return performance.now() - since;
  });
  return median(times);
}

function order(lines: number): OrderItem[] {
  // Figures vary by place but are the same in every run: place 91 has price 10.14, quantity 8 and
  // amount 81.14.
  return Array.from({ length: lines }, (_, at) => ({
    id: `line-${at}`,
    priceText: '',
    price: 10 + (at % 90) / 7,
    discount: at % 5,
    quantity: 1 + (at % 12),
    amount: Math.round((10 + (at % 90) / 7) * (1 + (at % 12)) * 100) / 100,
  }));
}

/** Runs in a page, where the app's modules are at home. */
function measureOrderLines(): Row[] {
  setTestConfig({ config: { multi_client: '1' } });
  const totals = (lines: number) => {
    const items = order(lines);
    // A new list each time, as after a change: sums are kept with the list.
    return timed(() => buildOrderSummaryPatch(salesOrder, [...items], { discountAmount: 5 }));
  };
  // Each pair of colour and size once, all colours of a size before the next size: place 61 is
  // colour 2 in size 2.
  const specifications = Array.from({ length: 60 * 20 }, (_, at) => ({
    product_id: 1,
    warehouse_id: 1,
    color_id: 1 + (at % 60),
    color_name: `Colour ${at % 60}`,
    size_id: 1 + Math.floor(at / 60),
    size_name: `S${Math.floor(at / 60)}`,
    quantity: at % 40,
    capability: 1,
    dozen: 1,
    mantissa: 1,
  }));
  // Called twice in each run, so normalizing 2,400 rows counts in the figure along with the merge.
  const readRows = () => normalizeSkuRows({ id: '1' }, { success: true, rows: specifications });
  const skuRows = timed(() =>
    mergeSkuRowsWithNetworkRows(readRows(), readRows(), true, { colorEnabled: true, sizeEnabled: true }),
  );
  const people = ['Müller', 'd’Aubigné', '王丽', 'Núñez', '陈建国', 'Øberg', 'Ferrari', '黄志强'];
  // 7919 and 5000 have no common factor but 1, so the numbers 0 to 4999 come once each, out of
  // order: 0, 2919, 838.
  const names = Array.from({ length: 5000 }, (_, at) => `${people[at % 8]} ${(at * 7919) % 5000}`);
  const sorted = (keyOf: typeof utf8GeneralSortKey) =>
    timed(() => {
      // One key for each name before sorting, not two for each comparison; making them is timed
      // too.
      const keys = names.map(name => keyOf(name));
      return keys.sort((a, b) => compareSortKeys(a, b));
    });

  const small = totals(2000);
  return [
    { what: 'Totals of an order of 2,000 lines', figure: small, limit: 5, unit: 'ms' },
    { what: 'Totals of 20,000 lines', figure: totals(20_000), limit: small * 10, unit: 'ms' },
    { what: 'SKU rows of 60 colours by 20 sizes', figure: skuRows, limit: 10, unit: 'ms' },
    { what: '5,000 names in general order', figure: sorted(utf8GeneralSortKey), limit: 50, unit: 'ms' },
    { what: '5,000 names in Chinese order', figure: sorted(gbkChineseSortKey), limit: 50, unit: 'ms' },
  ];
}

Object.assign(window, { measureOrderLines });
