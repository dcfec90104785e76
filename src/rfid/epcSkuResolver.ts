import { AppNativeNotificationName, subscribeAppNativeEvent } from '#/bridge/appChannels';
import { subscribeTagRelations } from '#/bridge/tagRelations';
import { executeSqlWithProcessor, rowsOfAnswer, type SqlRow } from '#/data/executeSqlWithProcessor';
import { escapeSqlString } from '#/data/sqlBuilders';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';
import type { EpcOrderIds, EpcSkuIds, ResolvedRfidTag } from './ResolvedRfidTag';

/** A tag holds the numbers of whoever made the goods; the host's table tells which goods here they stand for. */

/** What is known of one kind of number. */
interface Relation {
  orderId: keyof EpcOrderIds;
  orderColumn: string;
  skuId: keyof EpcSkuIds;
  known: Map<string, KnownId>;
}

interface KnownId {
  id: string;
  /** Which synchronisation it was read after. */
  round: number;
}

const relations: readonly Relation[] = [
  { orderId: 'orderProductId', orderColumn: 'order_product_id', skuId: 'product_id', known: new Map() },
  { orderId: 'orderColorId', orderColumn: 'order_color_id', skuId: 'color_id', known: new Map() },
  { orderId: 'orderSizeId', orderColumn: 'order_size_id', skuId: 'size_id', known: new Map() },
];

/** Another company's numbers stand for other goods. */
subscribeAppNativeEvent(AppNativeNotificationName.logout, clearEpcSkuResolverCache);
subscribeAppNativeEvent(AppNativeNotificationName.loginSuccess, clearEpcSkuResolverCache);

/** Goods may have been linked anew: each number is asked for once more. What is known stands until the answer. */
subscribeTagRelations(() => {
  round += 1;
});

let account = 0;
let round = 0;

interface BatchOptions {
  /** Else tags whose lookup failed come back without ids, as unknown ones do. */
  passOnFailure?: boolean;
}

/** One answer for each code that isn't empty, with one lookup at most. */
export async function resolveEpcSkuIdsFromEpcs(
  epcs: readonly string[],
  { passOnFailure = false }: BatchOptions = {},
): Promise<ResolvedRfidTag[]> {
  const tags = epcs
    .map(epc => epc.trim())
    .filter(epc => epc !== '')
    .map(epc => ({ epc, orderIds: extractEpcOrderIds(epc) ?? {} }));
  const asked = tags.map(({ orderIds }) => orderIds).filter(needsDatabaseQuery);
  if (asked.length > 0) {
    try {
      await lookUp(asked, passOnFailure);
    } catch (error) {
      if (passOnFailure) throw error;
      console.warn('[epcSkuResolver] batch relation query failed:', error);
    }
  }
  return tags.map(tag => ({ ...tag, skuIds: resolveCachedEpcSkuIds(tag.orderIds) }));
}

/** Null for a code of unknown form. */
export function extractEpcOrderIds(epc: string): EpcOrderIds | null {
  const code = epc.trim();
  if (!code.startsWith('0') || code.length < 18) return null;
  if (code[1] !== '1') return orderIdsAt(code, [1, 12, 16, 18]);
  return code.length < 24 ? null : orderIdsAt(code, [10, 16, 20, 24]);
}

function orderIdsAt(
  code: string,
  [product, color, size, end]: [number, number, number, number],
): EpcOrderIds {
  const field = (from: number, to: number) => code.slice(from, to).replace(/^0+(?=.)/, '');
  return {
    orderProductId: field(product, color),
    orderColorId: field(color, size),
    orderSizeId: field(size, end),
  };
}

export async function resolveEpcSkuIdsFromEpc(
  epc: string,
): Promise<{ orderIds: EpcOrderIds; skuIds: EpcSkuIds } | null> {
  const orderIds = extractEpcOrderIds(epc);
  return orderIds && { orderIds, skuIds: await resolveEpcSkuIds(orderIds) };
}

export async function resolveEpcSkuIds(ids: Partial<EpcOrderIds>): Promise<EpcSkuIds> {
  if (needsDatabaseQuery(ids)) await lookUp([ids]);
  return resolveCachedEpcSkuIds(ids);
}

export function resolveCachedEpcSkuIds(ids: Partial<EpcOrderIds>): EpcSkuIds {
  return skuIdsBy(({ orderId, known }) => known.get(trimmedText(ids[orderId]))?.id);
}

/** Of a text that holds the numbers somewhere: the longest known one counts, of equally long ones the latest. */
export function resolveCachedEpcSkuIdsFromContent(content: string): EpcSkuIds {
  const text = content.trim();
  return skuIdsBy(({ known }) => {
    let [longest, found] = ['', ''];
    for (const [orderId, { id }] of known) {
      if (orderId.length >= longest.length && text.includes(orderId)) [longest, found] = [orderId, id];
    }
    return found;
  });
}

export function clearEpcSkuResolverCache(): void {
  account += 1;
  for (const { known } of relations) known.clear();
}

function skuIdsBy(find: (relation: Relation) => string | undefined): EpcSkuIds {
  const ids: EpcSkuIds = { product_id: '', color_id: '', size_id: '' };
  for (const relation of relations) ids[relation.skuId] = find(relation) ?? '';
  return ids;
}

function needsDatabaseQuery(ids: Partial<EpcOrderIds>): boolean {
  return hasNumber(ids, known => known?.round !== round);
}

function hasNumber(ids: Partial<EpcOrderIds>, test: (known: KnownId | undefined) => boolean): boolean {
  return relations.some(({ orderId, known }) => {
    const id = trimmedText(ids[orderId]);
    return id !== '' && test(known.get(id));
  });
}

async function lookUp(asked: readonly Partial<EpcOrderIds>[], requiresSuccess = false): Promise<void> {
  const [askedFor, askedIn] = [account, round];
  try {
    await executeSqlWithProcessor(relationSql(asked), answer => {
      if (requiresSuccess && !(isRecord(answer) && answer.success)) {
        throw new Error('The relations of tags could not be read');
      }
      if (askedFor === account) remember(rowsOfAnswer(answer), askedIn);
    });
  } catch (error) {
    // Those that were only asked for once more are still known.
    if (asked.some(ids => hasNumber(ids, known => !known))) throw error;
  }
}

/** The newest rows come first. */
function relationSql(asked: readonly Partial<EpcOrderIds>[]): string {
  const conditions = relations.flatMap(({ orderId, orderColumn }) => {
    const ids = new Set(asked.map(ids => trimmedText(ids[orderId])).filter(id => id !== ''));
    const list = [...ids].map(id => `'${escapeSqlString(id)}'`).join(',');
    return list === '' ? [] : `${orderColumn} IN (${list})`;
  });
  return `SELECT product_id, order_product_id, color_id, order_color_id, size_id, order_size_id FROM epc_relation WHERE ${conditions.join(' OR ')} ORDER BY id DESC`;
}

function remember(rows: readonly SqlRow[], askedIn: number): void {
  for (const { orderColumn, skuId, known } of relations) {
    const answered = new Set<string>();
    for (const row of rows) {
      const orderId = trimmedText(row[orderColumn]);
      const id = trimmedText(row[skuId]);
      if (orderId === '' || id === '' || answered.has(orderId)) continue;
      answered.add(orderId);
      // A slow answer may come after a newer one.
      if ((known.get(orderId)?.round ?? 0) <= askedIn) known.set(orderId, { id, round: askedIn });
    }
  }
}
