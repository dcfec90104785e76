import { answeredList } from '#/data/answeredList';
import type { Page } from '#/data/createPages';
import { firstNumber, firstText, named, recordOf, recordsOf, type ServerFields } from '#/data/serverValues';
import { collators } from '#/utils/collators';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

/** A stock-in as the list shows it. */
export interface StorageListRow {
  id: string;
  sysId: string;
  containerNo: string;
  instockNo: string;
  quantity: string;
  /** A line for each currency. */
  money: string;
  /** As the server writes it for the user; empty for goods that are still on their way. */
  arrivalDate: string;
}

/** `page` is the one that was asked for. */
export function readStorageListPage(answer: ServerFields, page: number): Page<StorageListRow> {
  const list = answeredList(answer);
  const rows = recordsOf(isRecord(list) ? Object.values(list).flat() : list).map(storageListRow);
  const pages = pageCount(recordOf(answer.pageInfo ?? recordOf(answer.list).pageInfo));
  return { rows, hasMore: rows.length > 0 && (pages === 0 || page < pages) };
}

/** The latest arrival first; of one day, the highest number. */
export function byArrival(rows: readonly StorageListRow[]): StorageListRow[] {
  const times = new Map(rows.map(({ arrivalDate }) => [arrivalDate, dayTime(arrivalDate)]));
  const timeOf = ({ arrivalDate }: StorageListRow) => times.get(arrivalDate) ?? 0;
  return [...rows].sort((a, b) => timeOf(b) - timeOf(a) || collators.plain.compare(b.instockNo, a.instockNo));
}

function storageListRow(row: ServerFields): StorageListRow {
  return {
    id: textOf(row.id),
    sysId: textOf(row.sys_id),
    containerNo: textOf(row.container_no),
    instockNo: textOf(row.instock_no),
    quantity: quantityText(row),
    money: moneyText(row),
    arrivalDate: firstText(...named(row, 'fmd_real_arrive_date', 'real_arrive_date')),
  };
}

function quantityText(row: ServerFields): string {
  const quantity = named(row, 'dml_sum_qua', 'dml_sum_quantity', 'sum_quantity').find(Boolean) ?? 0;
  return textOf(quantity)
    .replaceAll(',', '')
    .replace(/\.00$/, '')
    .replace(/(\.\d)0$/, '$1');
}

function moneyText(row: ServerFields): string {
  const sums = Object.values(recordOf(row.currency_id_sum))
    .filter(isRecord)
    .filter(({ dml_money }) => textOf(dml_money) !== '')
    .map(({ dml_money, currency_symbol }) => `${dml_money} ${textOf(currency_symbol)}`.trim());
  return sums.join('\n') || firstText(...named(row, 'dml_total_price', 'total_price'), '0');
}

/** 0 when the server doesn't tell. */
function pageCount(pageInfo: ServerFields): number {
  const pages = firstNumber(...named(pageInfo, 'totalPages', 'total_pages'));
  if (pages > 0) return pages;
  const total = firstNumber(...named(pageInfo, 'totalRows', 'total_rows'));
  const perPage = firstNumber(...named(pageInfo, 'listRows', 'list_rows'));
  return total > 0 && perPage > 0 ? Math.ceil(total / perPage) : 0;
}

/** The day in any of the ways in which users write it; what can't be read is older than any real one. */
function dayTime(text: string): number {
  const yearFirst = text.match(/^(\d{4})-(\d{1,2})-(\d{1,2})/)?.slice(1);
  const dayFirst = text.match(/^(\d{1,2})\/(\d{1,2})\/(\d{2,4})/)?.slice(1);
  const [year, month = 0, day] = (yearFirst ?? dayFirst?.reverse() ?? []).map(Number);
  if (year === undefined) return Date.parse(text) || 0;
  // Goods came in this century.
  return Date.UTC(year < 100 ? 2000 + year : year, month - 1, day);
}
