/*
 * Keeps 75 generated notices in memory and returns one function that runs a named operation on
 * them. Reading and marking share the same array, so a mark shows in the next `list`. An unknown
 * operation gives undefined.
 */
import { createRandom } from '../company/random';

interface Message {
  id: string;
  type: string;
  title: string;
  content: string;
  timestamp: number;
  read: boolean;
}

interface Query {
  read?: boolean;
  types?: string[];
  startTime?: number;
  endTime?: number;
  beforeTime?: number;
  beforeId?: string;
  limit?: number;
}

const HOUR = 3_600_000;
const samples: [type: string, title: string, content: string][] = [
  ['new_sales', 'New sales order', 'Boutique Girard ordered 48 pieces for 1,240.00€.'],
  ['new_order', 'New pre-order', 'Abbigliamento Conti asks for M26017 in three colours.'],
  ['new_storage', 'New receipt', '320 pieces arrived in Prato.'],
  ['inventory_alert', 'Low stock', 'M26031 Rosso has 4 pieces left.'],
  ['daily_operation', 'Yesterday’s business', ''],
  ['update_sales', 'Sales order changed', 'Anna changed the prices of order S-2207.'],
  ['delete_order', 'Pre-order deleted', 'Marco deleted P-1180.'],
  ['pending_client', 'New customer to check', 'Moda Fernández, Valencia'],
  ['factory_chain_production_order_arrival', 'Fabric has arrived', 'Viscose twill, 240 m'],
];

/** The notices that the host keeps on the phone. */
export function createMessages(now = Date.now()) {
  const random = createRandom(24);
  let time = now;
  const messages: Message[] = Array.from({ length: 75 }, (_, at) => {
    // Time runs backwards from `now`, so the array is newest first; paging in `list` relies on
    // that order.
    time -= random.integer(1, 14) * HOUR;
    const [type, title, content] = random.pick(samples);
    // Ids count down from m75, and the newest 13 start unread.
    return { id: `m${75 - at}`, type, title, content, timestamp: time, read: at > 12 };
  });

  // An absent filter lets everything through; the start time is inclusive, the end time exclusive.
  const matching = ({ read, types, startTime = 0, endTime = Number.POSITIVE_INFINITY }: Query) =>
    messages.filter(
      message =>
        (read === undefined || message.read === read) &&
        (!types || types.includes(message.type)) &&
        message.timestamp >= startTime &&
        message.timestamp < endTime,
    );

  const operations: Record<string, (query: Query & { id?: string }) => unknown> = {
    context: () => ({ canSettings: true, roleId: '1' }),
    list(query) {
      const found = matching(query);
      // `beforeId` only switches paging on; the place is found by `beforeTime`, at the first
      // strictly older notice. With none older the index is -1 and the page is empty.
      const after = query.beforeId
        ? found.findIndex(({ timestamp }) => timestamp < (query.beforeTime ?? 0))
        : 0;
      const rest = after < 0 ? [] : found.slice(after);
      // Copies, so the caller can't change the kept notices; without a limit all the rest is
      // returned.
      const records = rest.slice(0, query.limit).map(message => ({ ...message }));
      // Counts over all notices, whatever the query filters.
      const unreadCount = messages.filter(({ read }) => !read).length;
      // With 35 left and a limit of 20, `hasMore` is true; the next page has 15 of 15, so it is
      // false.
      return { records, hasMore: rest.length > records.length, unreadCount };
    },
    markRead(query) {
      // A query without filters marks every notice.
      for (const message of matching(query)) message.read = true;
    },
    open({ id }) {
      const message = messages.find(candidate => candidate.id === id);
      if (message) message.read = true;
      return Boolean(message);
    },
    settings: () => {},
  };
  return (op: string, payload: Query) => operations[op]?.(payload);
}
