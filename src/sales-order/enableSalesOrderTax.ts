/*
 * Turns tax on for an order and hands the result to onDraftChange as a patch. When the draft
 * itself yields a rate, the patch goes out at once. Otherwise the rate is read from the local
 * database, and the patch is built from the latest draft, which may have changed during the wait.
 */
import type { OrderMoreFieldPressContext } from '#/order/draft/orderMoreForm';
import { readFixedConfig } from '#/order/lines/configReading';
import { parseDiscountPercent } from '#/order/lines/discountPercent';
import { buildSalesOrderAmountPatch, enableSalesOrderTaxPatch } from '#/order/lines/orderTotals';
import { readLocalRows } from '#/order/lines/runLocalSql';
import { trimmedText } from '#/utils/textOf';

/** Charges tax at the order's or the customer's rate, else at that of the company's country. */
export async function enableSalesOrderTax({
  draft,
  getLatestDraft,
  onDraftChange,
}: Pick<OrderMoreFieldPressContext, 'draft' | 'getLatestDraft' | 'onDraftChange'>): Promise<void> {
  const patch = enableSalesOrderTaxPatch(draft);
  const countryId = trimmedText(readFixedConfig('login_user.sys_country_id'));
  // Without a country there is nothing to look up, so the patch goes out even without a rate.
  if (isRate(patch.taxRate) || countryId === '') {
    onDraftChange?.(patch);
    return;
  }
  const taxRate = await taxRateOfCountry(countryId);
  const latest = getLatestDraft();
  // Tax was turned on during the read, and that choice stands.
  if (latest.taxEnabled) return;
  const latestPatch = enableSalesOrderTaxPatch(latest);
  onDraftChange?.(
    isRate(latestPatch.taxRate)
      ? latestPatch
      : buildSalesOrderAmountPatch(latest, { taxEnabled: true, taxRate }),
  );
}

function isRate(text: unknown): boolean {
  // Text that gives no number counts the same as a rate of 0.
  return (parseDiscountPercent(text) ?? 0) !== 0;
}

async function taxRateOfCountry(countryId: string): Promise<string> {
  const sql = 'SELECT iva FROM district WHERE id = :countryId AND to_hide = 1 LIMIT 1';
  const scene = 'sales-order-enable-tax-system-country';
  // Without an answer the user types the rate.
  const [country] = await readLocalRows(sql, { countryId }, { scene }).catch(() => []);
  return trimmedText(country?.iva);
}
