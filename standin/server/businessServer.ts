/*
 * Runs the business API over an in-memory SQL database that is filled with a sample company.
 * `createBusinessServer` returns the state with a `handle` that sorts requests by path into API
 * actions, host calls and pictures, and says false for other paths; `startBusinessServer` puts it
 * behind a real port. An API call first meets a scripted behaviour, if one is set, and unless that
 * answers already, the session check and then the action or event stream. Sessions, behaviours and
 * stored answers live in the closure, so two servers share none of them.
 */
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import type { Database } from 'sql.js';
import { picPathConfiguration, stockFormatOf } from '../company/configuration';
import { recountSql, type StockFormat } from '../company/countStock';
import { productPicture } from '../company/productPicture';
import { createSampleCompany, LARGE_COMPANY, SMALL_COMPANY } from '../company/sampleCompany';
import { openDatabase, queryDatabase } from '../database/openDatabase';
import { isTableName, schema, schemaSql, type TableName } from '../database/schema';
import type { SqlParams } from '../database/sqlParams';
import { actions } from './actions';
import { uploadedPicture } from './attachmentActions';
import { storeFromHostPage } from './hostPageRecords';
import { followPreCreation, type StreamFault } from './preCreation';
import { type Fields, nestFields, readBody } from './requestBody';

/** What an action of the server gets, and answers: the members of the envelope beside `status`. */
export interface ActionCall {
  query: Fields;
  body: Fields;
  server: ServerState;
}

/**
 * `perform` spreads these members over status 1 and "OK", so an action that sets neither counts as
 * successful, and one that refuses has to give its own `status`.
 */
export interface Answer {
  status?: unknown;
  info?: string;
  [payload: string]: unknown;
}

export type Action = (call: ActionCall) => Answer | Promise<Answer>;

export interface ServerState {
  database: Database;
  rows(sql: string, params?: SqlParams): Record<string, unknown>[];
  run(sql: string, params?: SqlParams): void;
}

/** How an action behaves in place of answering: for tests. */
export interface Behaviour {
  /**
   * Milliseconds to wait before the body is read and the action runs.
   */
  delay?: number;
  /** The envelope's status, with its message. */
  status?: unknown;
  /**
   * Goes out only together with `status`; without one the action gives the answer and this is
   * ignored.
   */
  info?: string | unknown[];
  /**
   * Sent with a JSON answer only. Setting it also keeps an event stream from starting, so the call
   * is answered in the ordinary way.
   */
  httpStatus?: number;
  /** What other servers answer in place of this one's answer; a text goes out as a web page. */
  change?: (answer: Record<string, unknown>) => unknown;
  /** Cuts the connection; "after" lets the action do its work first, as when only the answer is lost. */
  disconnect?: 'before' | 'after';
  /** How an event stream goes wrong after its first message. */
  stream?: StreamFault;
  /** How many calls behave so; all until told otherwise. */
  times?: number;
}

/** What the host itself asks of the server. */
const hostRoads = ['/standin/login', '/standin/database', '/standin/tables', '/standin/hostPage'];

/** What answers bit by bit. */
const streams: Record<string, (call: ActionCall, fault?: StreamFault) => AsyncIterable<string>> = {
  '/App/getCrossInstockPreCreateProgress': followPreCreation,
};

/**
 * These statuses travel inside the JSON, normally under HTTP 200; the HTTP status changes only for
 * a behaviour that asks for it or an error that was thrown.
 */
const REFUSED = 0;
const SESSION_EXPIRED = 999;

/** A business server with its own database, of which the phone holds a copy. */
export async function createBusinessServer({ large = false } = {}) {
  const database = await openDatabase();
  fill(database, large);
  const sessions = new Set<string>();
  // Keyed by the action's path without its parameters, as `readActionPath` returns it.
  const behaviours = new Map<string, Behaviour>();
  /** The answers of stored submissions, so that a repeated one stores nothing twice. */
  const stored = new Map<string, Answer>();
  const state: ServerState = {
    database,
    rows: (sql, params) => queryDatabase(database, sql, params),
    run: (sql, params) => {
      queryDatabase(database, sql, params);
    },
  };

  // The format the stock is in now. It is kept as JSON text because two format objects of equal
  // content are not equal by `===`.
  let counted = JSON.stringify(stockFormatOf());
  function countStock(format: StockFormat): void {
    const wanted = JSON.stringify(format);
    // Signing in again with the same format leaves the storage table as it is.
    if (wanted !== counted) database.run(recountSql(format));
    counted = wanted;
  }

  /** The query that the host gives the app for a new session. */
  function logIn(language: 'en' | 'cn' = 'en'): Record<string, string> {
    // The running count sets the sessions of one server apart; the random tail makes it unlikely
    // that an id from an earlier start is accepted.
    const session_id = `session-${sessions.size + 1}-${Math.random().toString(36).slice(2, 10)}`;
    sessions.add(session_id);
    return { session_id, sys_id: '88', visit_server_id: language === 'en' ? '1' : '2', l: language };
  }

  // Checks the session before it looks for the action. A refusal is an ordinary answer with its
  // own `status`, whereas an exception passes on to `handle`, which makes it a 500.
  async function perform(name: string, call: ActionCall): Promise<Answer> {
    if (!sessions.has(String(call.query.session_id))) {
      return { status: SESSION_EXPIRED, info: 'Your session has expired. Please sign in again.' };
    }
    const action = actions[name];
    if (!action) return { status: REFUSED, info: `No action ${name}` };
    const token = call.body.api_token;
    // The name is part of the key, so one token used with two actions keeps two separate answers.
    const key = `${name} ${token}`;
    const earlier = token ? stored.get(key) : undefined;
    // The action doesn't run again, and the rest of the repeated body is not looked at.
    if (earlier) return { ...earlier, is_request_repeat: 1 };
    // The action's members come last so that they win: `{}` becomes status 1 with "OK", while a
    // refusal keeps its 0.
    const answer = { status: 1, info: 'OK', ...(await action(call)) };
    // Only successes are kept, so a refused submission can be corrected and sent again with the
    // same token.
    if (token && answer.status === 1) stored.set(key, answer);
    return answer;
  }

  async function answerApi(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    const { name, parameters } = readActionPath(url.pathname.slice('/api.php'.length));
    const behaviour = behaviours.get(name);
    if (behaviour?.times !== undefined) {
      // Counted before the first wait, so that calls which overlap each use up one. With `times:
      // 2` the first call leaves 1; the second reaches 0 and removes the entry, but still behaves
      // so itself, since it already holds the behaviour.
      behaviour.times -= 1;
      if (behaviour.times <= 0) behaviours.delete(name);
    }
    if (behaviour?.delay) await new Promise(resolve => setTimeout(resolve, behaviour.delay));
    if (behaviour?.disconnect === 'before') {
      request.socket.destroy();
      return;
    }
    // A parameter in the query string wins over one of the same name in the path.
    const query = { ...parameters, ...nestFields(url.searchParams) };
    const call = { query, body: await readBody(request), server: state };
    // Without a valid session no stream starts; the call goes on to `perform`, which reports the
    // expired session as JSON.
    const stream = behaviour?.httpStatus ? undefined : streams[name];
    if (stream && sessions.has(String(query.session_id))) {
      await sendStream(response, stream(call, behaviour?.stream));
      return;
    }
    const answer =
      behaviour?.status === undefined
        ? await perform(name, call)
        : { status: behaviour.status, info: behaviour.info ?? '' };
    const changed = behaviour?.change ? behaviour.change(answer) : answer;
    if (behaviour?.disconnect === 'after') request.socket.destroy();
    else if (typeof changed === 'string') send(response, 'text/html', changed);
    else sendJson(response, changed, behaviour?.httpStatus);
  }

  async function answerHost(request: IncomingMessage, response: ServerResponse, url: URL): Promise<void> {
    if (url.pathname === '/standin/login') {
      // Signing in also switches the stock to the company's way of counting. All sessions share
      // one database, so the switch holds for those signed in earlier, too.
      countStock(stockFormatOf(JSON.parse(url.searchParams.get('company') ?? '{}')));
      sendJson(response, logIn(url.searchParams.get('lang') === 'zh' ? 'cn' : 'en'));
    } else if (url.pathname === '/standin/database')
      send(response, 'application/octet-stream', database.export());
    else if (url.pathname === '/standin/hostPage') {
      const { searchParams } = url;
      sendJson(response, storeFromHostPage(state, searchParams.get('action') ?? '', searchParams));
    } else {
      // Names that are not in the schema are dropped, so only known tables get into the SQL text
      // below. When no name is left, all tables are sent.
      const names = (url.searchParams.get('names') ?? '').split(',').filter(isTableName);
      const tables = names.length > 0 ? names : (Object.keys(schema) as TableName[]);
      sendJson(
        response,
        Object.fromEntries(tables.map(table => [table, state.rows(`SELECT * FROM "${table}"`)])),
      );
    }
    // Nothing here reads the request's body, so it is drained to free the connection for the next
    // request.
    request.resume();
  }

  return {
    ...state,
    sessions,
    logIn,
    countStock,
    /** `action` such as "/Client/index"; no behaviour puts it back to normal. */
    behave(action: string, behaviour?: Behaviour) {
      // Stored as a copy because `answerApi` counts `times` down in it, and a test may use its
      // object again.
      if (behaviour) behaviours.set(action, { ...behaviour });
      else behaviours.delete(action);
    },
    /** True when the request was for this server. */
    handle(request: IncomingMessage, response: ServerResponse): boolean {
      // `request.url` holds only path and query, and `URL` can't parse those without a base. The
      // host name is not used.
      const url = new URL(request.url ?? '/', 'http://standin');
      const { pathname } = url;
      let answered: Promise<void>;
      if (request.method === 'OPTIONS') {
        // A browser's preflight needs only the CORS headers, so it is answered for every path,
        // even one that would be declined below.
        sendJson(response, {});
        return true;
      }
      if (pathname.startsWith('/api.php/')) answered = answerApi(request, response, url);
      else if (hostRoads.includes(pathname)) {
        answered = answerHost(request, response, url);
      } else if (pathname.startsWith('/uploads/'))
        answered = Promise.resolve(sendPicture(response, pathname, state));
      else return false;
      // A `company` text that isn't JSON or an SQL error in an action ends here.
      answered.catch(error => sendJson(response, { status: REFUSED, info: String(error) }, 500));
      return true;
    },
  };
}

export type BusinessServer = Awaited<ReturnType<typeof createBusinessServer>>;

/** On a port of its own, for tests. */
export async function startBusinessServer({ port = 0, large = false } = {}) {
  const server = await createBusinessServer({ large });
  const http = createServer((request, response) => {
    if (!server.handle(request, response)) sendJson(response, {}, 404);
  });
  // A busy test would ask over a connection that closes just then, and lose the answer.
  http.keepAliveTimeout = 0;
  // With port 0 the system picks a free one, so the address can be read only after listening has
  // begun.
  await new Promise<void>(resolve => http.listen(port, '127.0.0.1', resolve));
  const url = `http://127.0.0.1:${(http.address() as AddressInfo).port}`;
  return {
    ...server,
    url,
    apiUrl: `${url}/api.php`,
    // `http.close` waits for open connections, and an event stream could hold it up for long, so
    // they are cut first.
    close(): Promise<void> {
      http.closeAllConnections();
      return new Promise(resolve => http.close(() => resolve()));
    },
  };
}

/** Parameters may follow the action: "/App/getPriceByProductIds/currency_id/2". */
function readActionPath(path: string): { name: string; parameters: Fields } {
  if (actions[path]) return { name: path, parameters: {} };
  // The path begins with a slash, so the first part is empty and skipped. The example above gives
  // "/App/getPriceByProductIds" with `{ currency_id: '2' }`; a last name without a value gets
  // undefined.
  const [, controller, action, ...rest] = path.split('/').map(decodeURIComponent);
  const parameters: Fields = {};
  for (let at = 0; at < rest.length; at += 2) parameters[rest[at] ?? ''] = rest[at + 1];
  return { name: `/${controller}/${action}`, parameters };
}

function fill(database: Database, large: boolean): void {
  database.run(schemaSql);
  const tables = createSampleCompany(large ? LARGE_COMPANY : SMALL_COMPANY);
  // One transaction around all rows spares a commit for each of them.
  database.run('BEGIN');
  for (const [table, rows] of Object.entries(tables)) {
    // The INSERT names no columns, so this order must be the one in which `schemaSql` creates
    // them. A member that a row lacks is stored as NULL.
    const columns = Object.keys(schema[table as TableName]);
    const statement = database.prepare(`INSERT INTO "${table}" VALUES (${columns.map(() => '?').join(',')})`);
    for (const row of rows as Record<string, string | number | null>[]) {
      statement.run(columns.map(column => row[column] ?? null));
    }
    // sql.js holds a prepared statement in its own memory until it is freed.
    statement.free();
  }
  database.run('COMMIT');
}

function sendPicture(response: ServerResponse, pathname: string, server: ServerState): void {
  // Only paths under the company's own `sys_path` lead to a picture; others get 404. An uploaded
  // picture goes before a drawn one of the same path.
  const isOwn = pathname.startsWith(`/uploads/${picPathConfiguration().sys_path}`);
  const uploaded = isOwn && uploadedPicture(server, pathname);
  const picture = isOwn && productPicture(pathname);
  if (uploaded) send(response, typeOfPicture(uploaded, pathname), uploaded);
  else if (picture) send(response, 'image/svg+xml', picture);
  else sendJson(response, {}, 404);
}

function typeOfPicture(picture: Uint8Array, name: string): string {
  // The sample company's drawings come back with a copied order, under the name of a photo.
  if (picture[0] === '<'.charCodeAt(0)) return 'image/svg+xml';
  return name.endsWith('.png') ? 'image/png' : 'image/jpeg';
}

async function sendStream(response: ServerResponse, events: AsyncIterable<string>): Promise<void> {
  response.writeHead(200, headersOf('text/event-stream'));
  try {
    for await (const event of events) {
      // Leaving the loop also ends the generator, so no more events are made for a client that has
      // gone.
      if (response.destroyed) return;
      response.write(event);
    }
    response.end();
  } catch {
    // The headers are out, so the failure can't become a 500 any more. Cutting the connection lets
    // the client see a broken stream instead of a finished one.
    response.destroy();
  }
}

function sendJson(response: ServerResponse, body: unknown, httpStatus = 200): void {
  send(response, 'application/json; charset=utf-8', JSON.stringify(body), httpStatus);
}

function send(response: ServerResponse, type: string, body: string | Uint8Array, httpStatus = 200): void {
  // An error may turn up after an answer has begun, and writing the headers twice would throw.
  if (response.headersSent) return;
  response.writeHead(httpStatus, headersOf(type));
  response.end(body);
}

function headersOf(type: string): Record<string, string> {
  return {
    'Content-Type': type,
    // The page may come from another port.
    'Access-Control-Allow-Origin': '*',
    'Access-Control-Allow-Headers': '*, customheader-api-platform, customheader-api-device, content-type',
    'Access-Control-Allow-Methods': '*',
  };
}
