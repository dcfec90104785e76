import {
  type ColorRow,
  clothFitOf,
  type GreigeColor,
  quantityFitOf,
  sendOutRows,
  type YarnColumn,
} from './colorRows';
import { sumOfQuantities } from './quantities';
import { type OutsourcingRow, quantityOfRow, remaindersOf, sumOfSendOut } from './sendOuts';
import type { YarnProduction } from './yarnProduction';

export interface YarnFormHeader {
  client: { id: string; value: string };
  brand: string;
  product: { id: string; value: string };
}

export interface YarnFormTags {
  Urgent: boolean;
  Stocking: boolean;
}

/** What the form holds of an order. */
export interface YarnOrderContents {
  header: YarnFormHeader;
  tags: YarnFormTags;
  columns: readonly YarnColumn[];
  rows: readonly ColorRow[];
  /** In the form's order; only active ones are stored. */
  processes: readonly SubmittedProcess[];
}

export interface SubmittedProcess {
  id: number;
  isActive: boolean;
  processConfig: { Outsourcin: readonly OutsourcingRow[] };
  /** What the server had stored of it. */
  backendData?: { price: string };
}

/** The only process whose send-outs are stored with the order. */
export const KNITTING = 7;

/** `today` is in the user's form, as all dates of the form are. */
export function buildInsertPayload(
  order: YarnOrderContents,
  { greige, today }: { greige: GreigeColor; today: string },
): object {
  const { header, processes } = order;
  return {
    product_id: header.product.id,
    client_id: header.client.id,
    production_order_id: '0',
    production_order_date: today,
    ...contents(order),
    yarn_production_process: processes
      .filter(({ isActive }) => isActive)
      .map(({ id, processConfig: { Outsourcin: sendOuts } }) => ({
        process_order_type: String(id),
        price: sendOuts[0]?.price ?? '',
        quantity: String(sumOfQuantities(sendOuts.map(sumOfSendOut))),
        ...(id === KNITTING && { outside: knittingSendOuts(order, sendOuts, greige) }),
      })),
  };
}

/** Quantities and send-outs of stored orders are changed on their detail. */
export function buildUpdatePayload(
  order: YarnOrderContents,
  { stored, today }: { stored: YarnProduction; today: string },
): object {
  const { header, processes } = order;
  const submitted = [
    ...processes
      .filter(({ isActive }) => isActive)
      .map(({ id, backendData }) => ({ id: String(id), price: backendData?.price })),
    // The form doesn't show what the company's settings don't name, or not yet: that stays part of the order.
    ...Object.entries(stored.yarn_production_process)
      .filter(([id]) => !processes.some(process => String(process.id) === id))
      .map(([id, { price }]) => ({ id, price })),
  ];
  return {
    id: stored.id,
    lock_version: stored.lock_version === '0' ? '' : stored.lock_version,
    product_id: header.product.id,
    client_id: header.client.id,
    production_order_id: stored.production_order_id,
    production_order_date: stored.production_order_date || today,
    ...contents(order),
    yarn_production_process: submitted.map(({ id, price = '' }) => ({
      process_order_type: id,
      price: Number(price) === 0 ? '' : price,
    })),
  };
}

function contents({ header, tags, columns, rows }: YarnOrderContents): object {
  return {
    brand_name: header.brand,
    is_urgent: tags.Urgent ? '1' : '0',
    production_type: tags.Stocking ? '1' : '0',
    cloth_fit: clothFitOf(columns, rows),
    quantity_fit: quantityFitOf(rows, ({ quantity }) => quantity || '0'),
  };
}

/** By their places: those without a factory are left out. */
function knittingSendOuts(
  { columns, rows }: YarnOrderContents,
  sendOuts: readonly OutsourcingRow[],
  greige: GreigeColor,
): object {
  const knitted = sendOutRows(columns, rows, greige);
  // The first factory without quantities knits what the others leave: all of the order if it is the only one.
  const free = sendOuts.findIndex(sendOut => sendOut.company.id !== '' && sumOfSendOut(sendOut) <= 0);
  const places = sendOuts.flatMap((sendOut, place) => {
    const entries = place === free ? remaindersOf(knitted, sendOuts, '0') : sendOut.outingData;
    const quantities = { ...sendOut, outingData: entries };
    if (sendOut.company.id === '' || sumOfSendOut(quantities) <= 0) return [];
    return [[place, knittingSendOut(columns, knitted, quantities)] as const];
  });
  return Object.fromEntries(places);
}

function knittingSendOut(
  columns: readonly YarnColumn[],
  rows: readonly ColorRow[],
  sendOut: OutsourcingRow,
): object {
  const layouts = columns.flatMap(({ id }, at) => {
    const detail = rows.map(({ products }) => ({ color_id: products[at]?.colorId ?? '' }));
    return id === '' ? [] : [[at, { cloth_id: id, detail }] as const];
  });
  return {
    id: sendOut.key,
    process_order_id: 0,
    factory_id: sendOut.company.id,
    process_order_date: sendOut.date,
    price: sendOut.price,
    comments: sendOut.mark,
    quantity_fit: quantityFitOf(rows, row => quantityOfRow(sendOut, row.id) || '0'),
    cloth_fit: Object.fromEntries(layouts),
  };
}
