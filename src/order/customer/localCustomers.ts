/*
 * Reads customers from the table `company` through the SQL runner that the caller passes in, and
 * shapes them into the selection an order takes. Search, lookup by id and default customer return
 * what the row itself holds; `enrichCustomerSelection` then adds names, address and profile.
 * `loadLocalCustomerSelection` does both steps in one call. A failing query for the customer
 * rejects, while failing lookups of names or tax rate fall back to what is known.
 */
import { normalizeSqlRows } from '#/data/normalizeSqlRows';
import { textOf, trimmedText } from '#/utils/textOf';
import type { SqlRunner } from '../lines/currencies';
import type { CustomerProfile, CustomerSelection } from '../lines/customerPatches';
import { formatDiscountPercent, parseDiscountPercent } from '../lines/discountPercent';
import { type CustomerAddressEntry, countryNameColumn } from '../lines/shippingAddress';

type Row = Record<string, unknown>;

/** Customers in the phone's copy of the business database. */

const addressColumns = [
  'contact',
  'address_street1',
  'address_street2',
  'address_city',
  'address_provinces',
  'country_id',
  'post_code',
  'phone',
  'mobile',
  'email',
  'default_courier',
  'client_number',
];
/**
 * The address columns are part of every read, so `completeCustomer` can build the address from
 * `raw` without another query.
 */
const customerColumns = [
  'id',
  'comp_name',
  'detail_type',
  'employee_id',
  'discount',
  'currency_id',
  'iva',
  'comments',
  ...addressColumns,
].join(', ');
/**
 * Every query on `company` here includes this, so a customer taken out of use is found neither by
 * name nor by its id.
 */
const IN_USE = 'to_hide = 1 AND comp_type = 1';
/**
 * Applied by the query, before rows without a name are dropped, so a search can return fewer even
 * if more would match.
 */
const MOST_FOUND = 50;

/** The exact name first, then the shorter names. */
export function searchLocalCustomers(run: SqlRunner, text: string): Promise<CustomerSelection[]> {
  // A blank search lists customers without a filter. The statement then names no parameters, which
  // is why `null` is passed for them.
  const keyword = text.trim();
  const condition = keyword === '' ? '' : ' AND comp_name LIKE :keywordLike';
  const exactFirst = keyword === '' ? '' : 'CASE WHEN comp_name = :keyword THEN 0 ELSE 1 END, ';
  return readCustomers(
    run,
    `${IN_USE}${condition} ORDER BY ${exactFirst}LENGTH(comp_name), comp_name COLLATE NOCASE LIMIT ${MOST_FOUND}`,
    keyword === '' ? null : { keyword, keywordLike: `%${keyword}%` },
    'sales-order-customer-search',
  );
}

/**
 * Null if the id is unknown, the customer is out of use or its name is blank.
 */
export async function loadLocalCustomerById(run: SqlRunner, id: string): Promise<CustomerSelection | null> {
  const found = await readCustomers(
    run,
    `id = :id AND ${IN_USE} LIMIT 1`,
    { id },
    'sales-order-customer-by-id',
  );
  return found[0] ?? null;
}

export async function loadLocalDefaultCustomer(run: SqlRunner): Promise<CustomerSelection | null> {
  const found = await readCustomers(
    run,
    `${IN_USE} AND is_default = 1 LIMIT 1`,
    null,
    'sales-order-default-customer',
  );
  return found[0] ?? null;
}

/** The customer with the names behind its ids, its address and, when asked for, the tax rate that applies to it. */
export function enrichCustomerSelection(
  run: SqlRunner,
  customer: CustomerSelection,
  useEffectiveTaxRate: boolean,
  systemCountryId: unknown,
): Promise<CustomerSelection> {
  return completeCustomer(run, customer, useEffectiveTaxRate, systemCountryId, 'sales-order-customer');
}

/** A whole customer; null for one that is out of use or has no name. */
export async function loadLocalCustomerSelection(
  run: SqlRunner,
  customerId: unknown,
  systemCountryId: unknown = '',
): Promise<CustomerSelection | null> {
  // Takes a number as well as text. A blank id ends here without a query.
  const id = trimmedText(customerId);
  if (id === '') return null;
  const scene = 'sales-order-draft-customer';
  const [customer] = await readCustomers(run, `id = :id AND ${IN_USE} LIMIT 1`, { id }, `${scene}-by-id`);
  return customer ? completeCustomer(run, customer, true, systemCountryId, scene) : null;
}

/** The customer's own rate, else that of the country where its goods go, else that of the company's country. */
export async function resolveCustomerTaxRate(
  run: SqlRunner,
  rate: unknown,
  customerId: unknown,
  systemCountryId: unknown,
): Promise<string> {
  // Returned as written, so "7,5" keeps its comma. Zero, empty and unreadable rates all go on to
  // the countries.
  if (percentOf(rate) > 0) return textOf(rate);
  const id = trimmedText(customerId);
  const scene = 'sales-order-customer-tax';
  // The default delivery address goes first, then the one with the highest id. Without any address
  // the result is empty. A failure here rejects the whole call, and `completeCustomer` then keeps
  // the customer's own rate.
  let country = await readValue(
    run,
    'SELECT country_id AS found FROM client_delivery_address WHERE client_id = :id ' +
      'ORDER BY CASE WHEN is_default = 1 THEN 0 ELSE 1 END, id DESC LIMIT 1',
    id,
    `${scene}-delivery-country`,
  );
  // Written as a negation so that text that is no number, which gives NaN, also leads to the
  // customer's own country.
  if (!(Number(country) > 0)) {
    country = await readValue(
      run,
      `SELECT country_id AS found FROM company WHERE id = :id AND ${IN_USE} LIMIT 1`,
      id,
      `${scene}-company-country`,
    );
  }

  // A set keeps the order, with the customer's country before the company's, and asks only once if
  // both are the same. Missing countries are taken out.
  const countries = new Set([Number(country) > 0 ? country : '', trimmedText(systemCountryId)]);
  countries.delete('');
  let found = '';
  // The first rate other than 0 wins: with 0 for the customer's country and 19 for the company's,
  // the result is "19". If none has one, the answer for the last country is returned, for example
  // "0". A failed lookup counts as empty and doesn't stop the next.
  for (const countryId of countries) {
    found = await readValue(
      run,
      'SELECT iva AS found FROM district WHERE id = :id AND to_hide = 1 LIMIT 1',
      countryId,
      `${scene}-${countryId === country ? 'customer' : 'system'}-country`,
    ).catch(() => '');
    if (percentOf(found) !== 0) return found;
  }
  return found;
}

export function formatLocalCustomerDiscount(value: unknown): string {
  const text = textOf(value);
  const percent = Number(text);
  // `Number('')` is 0, so without the check for blank text a missing discount would turn into one
  // of 0 percent. Text such as "none" is handed back unchanged.
  return text.trim() !== '' && Number.isFinite(percent) ? formatDiscountPercent(percent) : text;
}

/** Nothing for a row without an id or a name. */
export function rowToOption(row: Row): CustomerSelection | undefined {
  const id = trimmedText(row.id);
  const name = trimmedText(row.comp_name);
  if (id === '' || name === '') return undefined;
  // `raw` keeps the whole row, since the address columns are not copied into the selection itself.
  return {
    id,
    value: name,
    name,
    type: textOf(row.detail_type),
    employeeId: textOf(row.employee_id),
    currencyId: textOf(row.currency_id),
    discount: formatLocalCustomerDiscount(row.discount),
    iva: textOf(row.iva),
    comments: textOf(row.comments),
    countryId: textOf(row.country_id),
    raw: row,
  };
}

/**
 * Only the country has both a text and a value: its name is shown and its id kept. The id is shown
 * only if `countryName` is undefined; an empty name stays empty.
 */
export function buildCustomerAddress(row: Row, countryName?: string): CustomerAddressEntry[] {
  return addressColumns.map(key => {
    const text = textOf(row[key]);
    return key === 'country_id'
      ? { key, show: countryName ?? text, value: text }
      : { key, show: text, value: '' };
  });
}

async function readCustomers(
  run: SqlRunner,
  condition: string,
  params: Row | null,
  scene: string,
): Promise<CustomerSelection[]> {
  // `condition` becomes part of the statement, so anything a user typed has to come in through
  // `params`.
  const answer = await run(`SELECT ${customerColumns} FROM company WHERE ${condition}`, params, { scene });
  return normalizeSqlRows(answer).flatMap(row => rowToOption(row) ?? []);
}

async function completeCustomer(
  run: SqlRunner,
  customer: CustomerSelection,
  useEffectiveTaxRate: boolean,
  systemCountryId: unknown,
  scene: string,
): Promise<CustomerSelection> {
  const { id = '', name = '', type = '', employeeId = '', currencyId = '', raw } = customer;
  const { discount = '', iva = '', comments = '' } = customer;
  const countryId = textOf(customer.countryId);
  // Without an id there is nothing to ask, and the name is empty. A failed query keeps the name
  // already known, while a query that finds no row gives an empty one.
  const nameOf = (sql: string, ofId: string, known = '', kind: string) =>
    ofId === '' ? '' : readValue(run, sql, ofId, `${scene}-${kind}-name`).catch(() => known);

  // The lookups don't depend on each other and run together. Each handles its own failure, so one
  // that fails doesn't cost the customer the others.
  const [typeName, countryName, employeeName, taxRate] = await Promise.all([
    nameOf(
      'SELECT client_type_name AS found FROM client_type WHERE id = :id LIMIT 1',
      type,
      customer.typeName,
      'type',
    ),
    nameOf(
      `SELECT ${countryNameColumn()} AS found FROM district WHERE id = :id LIMIT 1`,
      countryId,
      customer.countryName,
      'country',
    ),
    nameOf(
      'SELECT employee_name AS found FROM employee WHERE id = :id AND to_hide = 1 LIMIT 1',
      employeeId,
      customer.employeeName,
      'employee',
    ),
    useEffectiveTaxRate ? resolveCustomerTaxRate(run, iva, id, systemCountryId).catch(() => iva) : iva,
  ]);
  // A selection without its row, such as one not read here, keeps the address it came with.
  const address = raw ? buildCustomerAddress(raw, countryName) : (customer.address ?? []);
  const profile: CustomerProfile = {
    id,
    name,
    typeId: type,
    typeName,
    currencyId,
    employeeId,
    employeeName,
    discount,
    iva: taxRate,
    comments,
    countryId,
    countryName,
    address,
  };
  // The new values come after the spread and so replace the old ones. They are the same as in
  // `profile`, which keeps the two in step.
  return { ...customer, iva: taxRate, typeName, employeeName, countryName, address, currencyId, profile };
}

/** The column "found" of the only row; empty without one. */
async function readValue(run: SqlRunner, sql: string, id: string, scene: string): Promise<string> {
  // Every statement passed in has to call its column `found` and take its value as `:id`.
  const [row] = normalizeSqlRows(await run(sql, { id }, { scene }));
  return trimmedText(row?.found);
}

/** 0 for what is no number. */
function percentOf(rate: unknown): number {
  // Makes an unreadable rate the same as 0, so in `resolveCustomerTaxRate` both lead on to the
  // next source.
  return parseDiscountPercent(rate) ?? 0;
}
