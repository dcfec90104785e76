import { failureText, isAccepted } from '#/network/answers';
import { httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';

/** A kind of fee that a sales order can carry. */
export interface ExtraChargeOption {
  id: string;
  name: string;
  /** "1" a fixed sum, "2" a percentage of the goods, "3" a sum for each step of their quantity. */
  billingMethod: string;
  billingMethodInfo: Readonly<Record<string, unknown>>;
  isDefault: boolean;
}

/** What the company charges in this currency, or in any. Fails with the server's message. */
export async function getSalesOrderExtraChargeOptions(currencyId?: string): Promise<ExtraChargeOption[]> {
  const query = { to_hide: '1', ...(currencyId && { currency_id: currencyId }) };
  const answer = await httpClient.post('/Ajax/getExtraCharge', { query }, { showToast: false });
  if (!isAccepted(answer)) throw new Error(failureText(answer, t('request_failed')));
  const { list, data } = answer as Record<string, unknown>;
  const rows = [list, isRecord(data) ? data.list : data].find(Array.isArray) ?? [];
  return rows.filter(isRecord).flatMap(row => mapExtraChargeOption(row) ?? []);
}

/** Nothing for a row without an id or a name. */
export function mapExtraChargeOption(row: Record<string, unknown>): ExtraChargeOption | undefined {
  const translated = ['', '_cn', '_en', '_it', '_de', '_es'].map(
    language => row[`extra_charge_name${language}`],
  );
  const id = trimmedText(row.id ?? row.extra_charge_id);
  const name = trimmedText([...translated, row.name].find(text => text != null));
  if (id === '' || name === '') return undefined;
  return {
    id,
    name,
    billingMethod: trimmedText(row.billing_method),
    billingMethodInfo: recordOrJson(row.billing_method_info),
    isDefault: row.is_default === true || trimmedText(row.is_default) === '1',
  };
}

function recordOrJson(value: unknown): Record<string, unknown> {
  if (isRecord(value)) return value;
  try {
    const parsed: unknown = JSON.parse(textOf(value));
    return isRecord(parsed) ? parsed : {};
  } catch {
    // A fee without parameters is one of 0: the user types the amount.
    return {};
  }
}
