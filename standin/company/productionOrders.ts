/*
 * Makes up production orders that depend only on their number and the count of orders.
 * createProductionOrder draws the head of the order and calls createGoods for each product, which
 * works out how far the goods have come along a route of steps. Both draw from sequences seeded by
 * their own table name and row number, so a change to the goods leaves the head as it was.
 */
import { FIRST_SUPPLIER, SUPPLIERS } from './companies';
import { createRowRandom } from './random';
import { dayOfOrder } from './yarnOrders';

/** A production order of cut and sewn goods; the host's pages change it, the app only lists and finishes it. */
export interface ProductionOrder {
  id: string;
  production_order_no: string;
  /** 2026-12-23 */
  date: string;
  client_id: string;
  internal_no: string;
  relation_no: string;
  relation_type: string;
  employee_id: string;
  /**
   * '0000-00-00' where no date was agreed.
   */
  expect_shipping_date: string;
  printing_times: number;
  products: OrderedGoods[];
}

export interface OrderedGoods {
  product_id: string;
  quantity: number;
  isFinished: boolean;
  stocked: number;
  delivered: number;
  hasCard: boolean;
  steps: ProductionStep[];
}

export interface ProductionStep {
  type: string;
  factory_id: string;
  /** Sent to the factory, and back from it. */
  sent: number;
  returned: number;
  /** Arrived from the step before. */
  arrived: number;
}

/**
 * Step types in the order in which goods pass them; the order's id modulo four selects the route.
 */
const routes = [['1', '2'], ['1', '4', '2', '5'], ['1'], ['1', '2', '3', '5']];

/** For the customer and the product of its own number; every tenth order has a second product. */
export function createProductionOrder(id: number, count: number): ProductionOrder {
  const random = createRowRandom('production_order', id);
  const date = dayOfOrder(id, count);
  const hasDate = !random.chance(0.1);
  return {
    id: String(id),
    production_order_no: `SC${String(id).padStart(6, '0')}`,
    date,
    client_id: String(id),
    internal_no: random.chance(0.2) ? `N-${random.digits(4)}` : '',
    relation_no: random.chance(0.3) ? `YD${String(id).padStart(6, '0')}` : '',
    relation_type: random.pick(['1', '1', '3']),
    employee_id: String(random.integer(1, 3)),
    expect_shipping_date: hasDate ? daysAfter(date, random.integer(5, 30)) : '0000-00-00',
    printing_times: random.chance(0.3) ? 1 : 0,
    products: (id % 10 === 0 ? [id, id + 1] : [id]).map((productId, at) => createGoods(productId, id, at)),
  };
}

function createGoods(productId: number, id: number, at: number): OrderedGoods {
  // Ten numbers are kept for each order: the two lines of order 10 are rows 100 and 101.
  const random = createRowRandom('production_order_detail', id * 10 + at);
  const quantity = random.integer(5, 180) * 10;
  const isFinished = id % 6 === 5;
  const route = routes[id % routes.length] ?? [];
  // Counts the steps already done. An unfinished order stays below the route's length, so at least
  // one step is open. Order 1 has four steps and one done: the second holds the goods, the last
  // two have received nothing.
  const passed = isFinished ? route.length : id % route.length;
  const steps = route.map((type, step) => {
    const arrived = step <= passed ? quantity : 0;
    // With an id divisible by three, the goods have arrived at this step but are not sent yet.
    // Otherwise all are sent and a third is back, 33 of 100.
    const isCurrent = step === passed && id % 3 > 0;
    return {
      type,
      factory_id: String(FIRST_SUPPLIER + random.integer(0, SUPPLIERS - 1)),
      arrived,
      sent: step < passed || isCurrent ? arrived : 0,
      returned: step < passed ? quantity : isCurrent ? Math.floor(quantity / 3) : 0,
    };
  });
  const stocked = isFinished ? quantity : 0;
  return {
    product_id: String(productId),
    quantity,
    isFinished,
    stocked,
    delivered: Math.floor(stocked / 2),
    hasCard: random.chance(0.3),
    steps,
  };
}

/**
 * A date without a time is parsed as UTC and printed as UTC, so the local time zone can't shift
 * the day.
 */
function daysAfter(date: string, days: number): string {
  return new Date(Date.parse(date) + days * 86_400_000).toISOString().slice(0, 10);
}
