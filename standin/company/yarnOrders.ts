/*
 * Makes up yarn production orders from an id and a product's colours. An order starts with empty
 * processes, then its goods are sent through some of them one after another. Each send-out takes
 * what `pendingAt` finds waiting, which depends on what the process before has returned, so the
 * processes must be filled from first to last.
 */
import { FIRST_SUPPLIER, SUPPLIERS } from './companies';
import { createRowRandom, type Random } from './random';
import {
  PROCESS_ORDER,
  pendingAt,
  type SendOut,
  type Yarn,
  type YarnColor,
  type YarnOrder,
} from './yarnOrderFlow';

/** The newest production order is of this day. */
const LAST_DAY = Date.UTC(2026, 11, 23);
const DAY = 86_400_000;

export interface OrderedProduct {
  colors: YarnColor[];
  brand_name: string;
}

/** The yarns in which a product is knitted; every third has a coloured one, which needs no dyeing. */
export function yarnsOf(productId: number, colors: readonly YarnColor[]): Yarn[] {
  const kinds = [
    ['1', 'Cotton jersey', '1'],
    ['2', 'Viscose twill', '1'],
    ['4', 'Linen', '1'],
  ] as const;
  const plain = kinds.slice(0, 1 + (productId % 3));
  // Product 3 gets the merino and the cotton, 4 the cotton and the viscose, 5 all three plain
  // yarns. Row by row the colours are shifted by the yarn's place: of colours A, B and C, the
  // second yarn takes B, C, A.
  const yarns = productId % 3 === 0 ? [['3', 'Merino yarn', '2'] as const, ...plain] : plain;
  return yarns.map(([cloth_id, cloth_name, cloth_type], yarn) => ({
    cloth_id,
    cloth_name,
    cloth_type,
    colors: colors.map((_, row) => colors[(row + yarn) % colors.length] as YarnColor),
  }));
}

/**
 * Three orders share a day: of 100, those numbered 100, 99 and 98 fall on the last day, 97 on the
 * day before.
 */
export function dayOfOrder(id: number, count: number): string {
  return new Date(LAST_DAY - Math.floor((count - id) / 3) * DAY).toISOString().slice(0, 10);
}

/** For the customer and the product of its own number. The older an order, the further it has come. */
export function createYarnOrder(
  id: number,
  count: number,
  { colors, brand_name }: OrderedProduct,
): YarnOrder {
  const random = createRowRandom('yarn_production', id);
  const yarns = yarnsOf(id, colors);
  const isColored = yarns.some(({ cloth_type }) => cloth_type === '2');
  const order: YarnOrder = {
    id: String(id),
    lock_version: '1',
    production_order_no: `SZ${String(id).padStart(6, '0')}`,
    date: dayOfOrder(id, count),
    client_id: String(id),
    product_id: String(id),
    brand_name,
    brand_comments: random.chance(0.4) ? 'Labels at the left seam' : '',
    is_urgent: random.chance(0.2) ? '1' : '0',
    production_type: '0',
    isCompleted: false,
    printing_times: random.chance(0.3) ? 1 : 0,
    yarns,
    quantities: colors.map(() => random.integer(3, 60) * 10),
    processes: PROCESS_ORDER.filter(type => type !== '9' && !(type === '3' && isColored)).map(type => ({
      type,
      price: (random.integer(4, 60) / 10).toFixed(2),
      sendOuts: [],
      cancelled: [],
    })),
  };
  // Comes to `id % 6`, capped at the number of processes. Order 5 passes all five and is
  // completed; order 4 passes four, the last only by half; order 6 has not begun.
  const passed = Math.min(order.processes.length, (id * 7) % 6);
  for (let at = 0; at < passed; at += 1) sendOutAll(order, at, random, at === passed - 1 && id % 2 === 0);
  order.isCompleted = passed === order.processes.length && id % 2 === 1;
  return order;
}

function sendOutAll(order: YarnOrder, at: number, random: Random, isUnderWay: boolean): void {
  const process = order.processes[at];
  // Must be read before the push below, since the new parts count as sent and would leave nothing
  // pending.
  const parts = pendingAt(order, at).map((quantity, row) => ({ row, quantity }));
  const share = isUnderWay ? 0.5 : 1;
  if (!process) return;
  const number = sendOutNumber(order, process.type, 1);
  process.sendOuts.push({
    ...number,
    factory_id: String(FIRST_SUPPLIER + random.integer(0, SUPPLIERS - 1)),
    date: order.date,
    price: process.price,
    comments: random.chance(0.3) ? 'Mind the tension' : '',
    isFinished: !isUnderWay,
    parts,
    retrieves: [
      {
        id: `${number.id}01`,
        date: order.date,
        price: process.price,
        kilogram: String(random.integer(20, 90)),
        finishes: !isUnderWay,
        quantities: parts.map(({ quantity }) => Math.round(quantity * share)),
      },
    ],
  });
}

/**
 * The first send-out of order 12 to process 7 gets the id 12701 and the number WF0012701.
 */
export function sendOutNumber(
  order: Pick<YarnOrder, 'id'>,
  type: string,
  count: number,
): Pick<SendOut, 'id' | 'number'> {
  const id = `${order.id}${type}${String(count).padStart(2, '0')}`;
  return { id, number: `WF${id.padStart(7, '0')}` };
}
