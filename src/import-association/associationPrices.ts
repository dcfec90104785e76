/*
 * Reads the prices of one item and shapes them into the fields that a row shows. The mode's
 * configuration picks the source: a single table with one price, or the extended prices of a
 * product, where one purchase field comes first and the sale fields of the client types follow.
 * Every price passes through `formatSqlPriceValue`, which settles decimals and empty values.
 */
import Decimal from 'decimal.js';
import { executeSqlWithProcessor, rowsOfAnswer, type SqlRow } from '#/data/executeSqlWithProcessor';
import { buildQuerySql, escapeSqlString } from '#/data/sqlBuilders';
import { getFixedConfigValue } from '#/instock-lookups/instockLookups';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { textOf, trimmedText } from '#/utils/textOf';
import type { AssociationPriceField } from './AssociationRow';

interface PriceOptions {
  /** Scanned goods always name theirs. Then a purchase price of 0 counts as none. */
  factoryClassId?: FactoryClassId;
  /** Decimals of the prices; as stored when absent. */
  priceLength?: unknown;
}

/** What an item costs in a currency and, for a product, what each client type pays. */
export async function fetchAssociationProductPriceFields(
  itemId: string,
  currencyId: string,
  { factoryClassId, priceLength }: PriceOptions = {},
): Promise<AssociationPriceField[]> {
  const id = escapeSqlString(trimmedText(itemId));
  // Without an id no statement is sent.
  if (id === '') return [];
  const currency = trimmedText(currencyId);
  const { fixConfiguration } = useAppStore.getState();
  const { associationPrice } = getInstockModeConfig(factoryClassId, fixConfiguration);
  if (associationPrice.source === 'single_table_price') {
    const decimals = getFixedConfigValue(fixConfiguration, 'material_price_length');
    // This source has no sale prices. Its decimals come from the configuration and not from
    // `priceLength`, and a price of 0 counts as none here.
    const rows = await rowsOf(`SELECT price FROM ${associationPrice.table} WHERE id = '${id}'`);
    return [purchaseField(currency, formatSqlPriceValue(rows[0]?.price, decimals, true))];
  }
  const [purchase, sales] = await Promise.all([
    rowsOf(purchasePriceSql(id, escapeSqlString(currency))),
    rowsOf(salePricesSql(id)),
  ]);
  // Only the purchase price can turn empty at 0; a sale price of 0 stays a price.
  return [
    purchaseField(currency, formatSqlPriceValue(purchase[0]?.price, priceLength, factoryClassId != null)),
    ...sales.map(row => saleField(row, priceLength)),
  ];
}

/** Rounded half up; as stored without a usable number of decimals. */
export function formatSqlPriceValue(value: unknown, decimals?: unknown, isZeroEmpty = false): string {
  const text = textOf(value);
  // The server writes larger prices with commas between the thousands, which no field takes.
  const plain = /^-?\d{1,3}(,\d{3})+(\.\d*)?$/.test(text.trim()) ? text.replaceAll(',', '') : text;
  // Text that is no number comes back unchanged, so "12,34", whose comma doesn't part thousands,
  // is not reinterpreted.
  if (!/^\s*[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?\s*$/i.test(plain)) return plain;
  // Decimal avoids binary fractions: "1.005" with 2 decimals gives "1.01", where a Number would
  // give "1.00". "1,234.565" arrives here as 1234.565 and becomes "1234.57".
  const price = new Decimal(plain.trim());
  if (isZeroEmpty && price.isZero()) return '';
  const places = trimmedText(decimals);
  return /^\d+$/.test(places) ? price.toFixed(Number(places), Decimal.ROUND_HALF_UP) : plain;
}

function purchaseField(currencyId: string, value: string): AssociationPriceField {
  // An empty currency is written as 0, so the key is "1_0_0" without one and "1_0_2" for currency
  // 2.
  return {
    key: `1_0_${currencyId || '0'}`,
    label: t('instock_purchase'),
    value,
    kind: 'purchase',
    clientType: '0',
    currencyId,
  };
}

function saleField(row: SqlRow, priceLength: unknown): AssociationPriceField {
  const clientType = textOf(row.client_type);
  const currencyId = textOf(row.currency_id);
  return {
    key: `2_${clientType}_${currencyId || '0'}`,
    label: textOf(row.client_type_name ?? clientType),
    value: formatSqlPriceValue(row.price, priceLength),
    kind: 'sale',
    clientType,
    currencyId,
  };
}

/**
 * Both values are set between quotes as they come, so the caller must have escaped them. Of
 * several matching prices the lowest id counts.
 */
function purchasePriceSql(productId: string, currencyId: string): string {
  return buildQuerySql({
    table: 'product_price_extend',
    selectFields: ['price'],
    whereConditions: ['type = 1', `product_id = '${productId}'`, `currency_id = '${currencyId}'`],
    orderBy: 'id',
    limit: 1,
  });
}

/** Every client type, also those that have no price yet. */
function salePricesSql(productId: string): string {
  // The conditions on the price belong in the join: in WHERE they would drop the client types
  // without one. A client type with prices in two currencies yields two rows.
  return buildQuerySql({
    table: 'client_type',
    tableAlias: 'c',
    joins: [
      {
        type: 'LEFT',
        table: 'product_price_extend',
        alias: 'p',
        on: `p.type = 2 AND p.client_type = c.id AND p.product_id = '${productId}'`,
      },
    ],
    selectFields: ['c.id AS client_type', 'c.client_type_name', 'p.currency_id', 'p.price'],
    whereConditions: ['c.to_hide = 1'],
    orderBy: ['c.numeric_sort', 'c.id', 'p.id'],
  });
}

function rowsOf(sql: string): Promise<SqlRow[]> {
  return executeSqlWithProcessor(sql, rowsOfAnswer);
}
