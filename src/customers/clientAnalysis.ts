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
export function arrearsGroups(data: ClientAnalysisData): ClientArrearsGroup[] {
  return groupsOf(data)
    .map(group => ({ ...group, list: debtsOf(group) }))
    .filter(({ list }) => list.length > 0);
}

/** The currencies owed, as the host's payment page takes them. */
export function owedCurrencies(data: ClientAnalysisData): string | undefined {
  if (!Array.isArray(data.client_need_paid)) return undefined;
  const currencies = groupsOf(data).flatMap(group =>
    group.currency_id ? [group.currency_id] : debtsOf(group).map(debt => debt.currency_id),
  );
  return [...new Set(currencies.filter(Boolean).map(String))].join(',');
}

function groupsOf({ client_need_paid: groups }: ClientAnalysisData): ClientArrearsGroup[] {
  return Array.isArray(groups) ? groups.filter(isRecord) : [];
}

function debtsOf({ list }: ClientArrearsGroup): ClientArrearsCurrency[] {
  return Array.isArray(list) ? list.filter(isRecord) : [];
}
