import { httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { trimmedText } from '#/utils/textOf';

export interface SalesOrderTypeOption {
  id: string;
  name: string;
}

/** What kinds of sales the company knows; none when the server refuses. */
export async function getSalesOrderTypes(): Promise<SalesOrderTypeOption[]> {
  const answer = await httpClient.get('/Ajax/getProductQualityToApp', {}, { showToast: false });
  if (answer.status !== 1) return [];
  const data = isRecord(answer.data) ? answer.data.list : answer.data;
  const rows = [answer.list, data].find(Array.isArray) ?? [];
  return rows
    .filter(isRecord)
    .map(row => ({
      id: trimmedText(row.id),
      name: trimmedText(row.product_quality_name) || trimmedText(row.name),
    }))
    .filter(({ id, name }) => id !== '' && name !== '');
}
