import { isRecord } from '#/utils/isRecord';

export interface ClientArrearsCurrency {
  currency_id?: unknown;
  currency_symbol?: string;
  /** Formatted by the server. */
  dml_need_paid?: string | number | null;
  app_detail_url?: string;
}

/** What the customer owes to one own company. */
export interface ClientArrearsGroup {
  currency_id?: unknown;
  basic_id?: unknown;
  basic_name?: string;
  list?: ClientArrearsCurrency[];
}

export interface ClientAnalysisData {
  analysis?: unknown;
  client_need_paid?: ClientArrearsGroup[];
  last_trade_date?: string | null;
  last_paid_date?: string | null;
  date_diff?: string | number | null;
}

/** The rows of one own company: only groups that hold a debt are shown. */
export function arrearsGroups({ client_need_paid: groups }: ClientAnalysisData): ClientArrearsGroup[] {
  if (!Array.isArray(groups)) return [];
  return groups.filter(group => isRecord(group) && Array.isArray(group.list) && group.list.length > 0);
}

/** The currencies owed, as the host's payment page takes them. */
export function owedCurrencies({ client_need_paid: groups }: ClientAnalysisData): string | undefined {
  if (!Array.isArray(groups)) return undefined;
  const currencies = groups.flatMap(group =>
    group.currency_id ? [group.currency_id] : (group.list ?? []).map(debt => debt.currency_id),
  );
  return [...new Set(currencies.filter(Boolean).map(String))].join(',');
}
