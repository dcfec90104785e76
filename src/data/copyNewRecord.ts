import { syncDataWithServer } from '#/bridge/appChannels';
import { withLoadingToast } from '#/store/withLoadingToast';
import { endsWithin } from '#/utils/endsWithin';
import { executeSqlWithProcessor, rowsOfAnswer } from './executeSqlWithProcessor';
import { escapeSqlString } from './sqlBuilders';

/** The record stands in the first one; the others have what belongs to it. */
const tablesOf = {
  customer: ['company', 'client_delivery_address'],
  supplier: ['company', 'factory_class_info'],
  product: ['product', 'product_color', 'product_size', 'product_price_extend', 'gallery'],
  accessory: ['accessory', 'gallery'],
  cloth: ['cloth', 'gallery'],
} as const;

/** Less than an order's save waits for its new customer. */
const PATIENCE = 3000;

/**
 * The host may tell of a new record before the phone's database has it. Awaited before the record is read, this has a
 * missing one copied. A toast holds the user up meanwhile: goods entered now would lack the prices of a new customer. A
 * page that shows nothing yet needs none. Never fails, so the record may still be missing afterwards.
 */
export async function copyNewRecord(
  kind: keyof typeof tablesOf,
  id: string,
  { hasToast = true } = {},
): Promise<void> {
  const tables = tablesOf[kind];
  const sql = `SELECT id FROM ${tables[0]} WHERE id = '${escapeSqlString(id)}'`;
  const found = await executeSqlWithProcessor(sql, rowsOfAnswer).catch(() => []);
  if (found.length > 0) return;
  const copied = endsWithin(PATIENCE, syncDataWithServer(tables));
  await (hasToast ? withLoadingToast(copied, t('data_syncing')) : copied).catch(error =>
    console.warn(`[copyNewRecord] ${kind}:`, error),
  );
}
