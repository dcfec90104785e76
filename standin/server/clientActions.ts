/*
 * Answers for customers: their list, hiding and restoring them, their trade by day and their
 * delivery addresses. Customers and addresses are rows of the server's database, while the trade
 * figures are worked out from the customer's id and the date and touch no table. Saving an address
 * passes a version check and then `changeAddress`; only a change that went through raises the
 * version, which the app must send with its next save if it wants the check.
 */
import { createRandom } from '../company/random';
import type { Action, ActionCall, Answer, ServerState } from './businessServer';
import { asTexts, formattedMoney, keptBeside } from './records';

const DAY = 86_400_000;
const CHANGED_MEANWHILE = 'The addresses were changed by someone else. Please load them again.';

export const clientActions: Record<string, Action> = {
  '/Client/index': ({ server }) => ({
    rs: { list: server.rows('SELECT * FROM company WHERE comp_type = 1 ORDER BY comp_name LIMIT 50') },
  }),

  '/Client/delete'({ query, server }) {
    const [client] = server.rows('SELECT id FROM company WHERE comp_type = 1 AND id = :id', {
      id: String(query.id),
    });
    if (!client) return { status: 0, info: 'There is no such customer.' };
    // The row stays in the table: 2 hides the customer and 1, sent with `restore`, brings it back.
    server.run('UPDATE company SET to_hide = :to_hide WHERE id = :id', {
      to_hide: query.restore ? 1 : 2,
      id: client.id,
    });
    return {};
  },

  '/Ajax/getClientAnalysisInfo': ({ body }) => ({
    data: tradeOf(Number(body.client_id), String(body.start_date), String(body.end_date)),
  }),

  '/Ajax/clientDeliveryAddrList': ({ query, server }) => ({
    rs: {
      lock_version: String(lockVersion(server, query.client_id)),
      delivery_address: server
        .rows(
          `SELECT a.*, d.district_name_en AS country_name FROM client_delivery_address a
           LEFT JOIN district d ON d.id = a.country_id WHERE a.client_id = :client_id ORDER BY a.id`,
          { client_id: String(query.client_id) },
        )
        .map(asTexts),
    },
  }),

  '/Ajax/saveClientDeliverAddress'(call) {
    const { body, server } = call;
    const held = lockVersion(server, body.id);
    // If two users both loaded version 1, the first save makes it 2 and the second is refused. A
    // save without a version skips the check. Both sides are compared as texts, since a form sends
    // '1' and the map holds a number.
    if (body.lock_version !== undefined && String(body.lock_version) !== String(held)) {
      return { status: 0, info: CHANGED_MEANWHILE };
    }
    const refusal = changeAddress(call);
    if (refusal) return refusal;
    lockVersions(server).set(String(body.id), held + 1);
    return { data: { lock_version: String(held + 1) } };
  },
};

const addressColumns = [
  'contact',
  'street1',
  'street2',
  'city',
  'provinces',
  'country_id',
  'post_code',
  'phone',
  'mobile',
  'email',
  'default_courier',
  'client_number',
];

/** Type "0" adds an address, "1" changes it, "2" deletes it. */
function changeAddress({ body, server }: ActionCall): Answer | undefined {
  // Needed for deleting too, as it carries the address's id.
  const address = body.addition as Record<string, string>;
  const keys = { client_id: String(body.id), id: String(address.id) };
  if (body.type === '2') {
    // Both ids must match, so an address of another customer is left alone.
    server.run('DELETE FROM client_delivery_address WHERE id = :id AND client_id = :client_id', keys);
    return undefined;
  }
  // Blanks don't count as content, but a country alone does. `is_default` is not in the list, so
  // that mark by itself doesn't make an address.
  if (!addressColumns.some(column => address[column]?.trim())) {
    return { status: 0, info: 'The address is empty.' };
  }
  const isDefault = String(address.is_default) === '1';
  // A customer has one default at most, so the mark is taken from all addresses before the
  // statement below sets it on this one. The other way round, the new mark would be wiped as well.
  if (isDefault) {
    const { client_id } = keys;
    server.run('UPDATE client_delivery_address SET is_default = 0 WHERE client_id = :client_id', {
      client_id,
    });
  }
  const columns = [...addressColumns, 'is_default'];
  // Built from the fixed column list, so other members of `addition` never get into the SQL. A
  // missing member is stored as '', which on a change empties the column: the app has to send the
  // whole address.
  const values = Object.fromEntries(addressColumns.map(column => [column, address[column] ?? '']));
  const record = { ...values, is_default: isDefault ? 1 : 0 };
  if (body.type === '0') {
    server.run(
      `INSERT INTO client_delivery_address (client_id, ${columns.join(', ')})
       VALUES (:client_id, ${columns.map(column => `:${column}`).join(', ')})`,
      { ...record, client_id: keys.client_id },
    );
  } else {
    server.run(
      `UPDATE client_delivery_address SET ${columns.map(column => `${column} = :${column}`).join(', ')}
       WHERE id = :id AND client_id = :client_id`,
      { ...record, ...keys },
    );
  }
  return undefined;
}

/** One version for all the addresses of a customer. */
const lockVersions = keptBeside(() => new Map<string, number>());

function lockVersion(server: ServerState, clientId: unknown): number {
  // A customer whose addresses were not yet changed has no entry and counts as version 1.
  return lockVersions(server).get(String(clientId)) ?? 1;
}

/** A customer's figures of a day are the same at every call, whatever days are asked for. */
function tradeOf(clientId: number, start: string, end: string) {
  // Seeded by the customer alone, so the usual amount and whether anything is owed don't change
  // with the dates.
  const habits = createRandom(clientId);
  const usual = habits.integer(80, 2400);
  const owes = habits.chance(0.7);
  // Days are numbered from 1970, so a date has the same number in every request. Both ends count:
  // 1 to 31 October gives 31 days.
  const firstDay = Math.round(Date.parse(start) / DAY);
  const days = Math.round(Date.parse(end) / DAY) - firstDay + 1;
  const analysis = Array.from({ length: days }, (_, at) => {
    // Each day has a random source of its own, seeded with customer and day number. A single one
    // for the whole range would make a day's figures depend on where the range starts.
    const random = createRandom(clientId * 100_000 + firstDay + at);
    const orders = random.chance(0.3) ? random.integer(1, 3) : 0;
    // The orders of a day share one draw: with a usual amount of 500, two orders come to between
    // 1000 and 2000.
    const amount = orders * (usual + random.integer(0, usual));
    return {
      date: new Date((firstDay + at) * DAY).toISOString().slice(0, 10),
      order_amount: formattedMoney(amount),
      currency_symbol: '€',
      order_total: orders,
      order_quantity: Math.round(amount / 17),
    };
  });
  const trades = analysis.filter(day => day.order_total > 0);
  // Trades run by date, so the last entry is the latest and the one before it gives the paid date.
  // `date_diff` counts from the last trade to the end of the range, 3 for 28 to 31 October, or is
  // the range's length when there was no trade.
  const last = trades[trades.length - 1]?.date ?? null;
  return {
    analysis,
    last_trade_date: last,
    last_paid_date: trades[trades.length - 2]?.date ?? null,
    date_diff: last ? Math.round((Date.parse(end) - Date.parse(last)) / DAY) : days,
    ...(owes && { client_need_paid: arrearsOf(clientId, usual) }),
  };
}

/**
 * The id decides which debts there are: an odd one adds a debt in dollars, and one divisible by 3
 * adds the second firm. Customer 9 with a usual amount of 600 owes the first firm 1500 in euros
 * and 600 in dollars, and the second 200 in euros.
 */
function arrearsOf(clientId: number, usual: number) {
  const debt = (currency_id: string, currency_symbol: string, amount: number) => ({
    currency_id,
    currency_symbol,
    dml_need_paid: formattedMoney(amount),
    app_detail_url: `/ClientStat/view/id/${clientId}/currency/${currency_id}`,
  });
  const own = { basic_id: '1', basic_name: 'Tessile Aurora S.r.l.' };
  const second = { basic_id: '2', basic_name: '极光服饰', list: [debt('2', '€', usual / 3)] };
  return [
    { ...own, list: [debt('2', '€', usual * 2.5), ...(clientId % 2 ? [debt('3', '$', usual)] : [])] },
    ...(clientId % 3 === 0 ? [second] : []),
  ];
}
