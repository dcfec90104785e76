import { textOf } from '#/utils/textOf';
import type { ClientListRecord } from './buildClientListSql';

/** What the host tells of a customer that was changed on one of its pages. */
export interface ClientNotice {
  refresh?: unknown;
  clientID?: unknown;
  clientName?: unknown;
  companyName?: unknown;
  iva?: unknown;
  mobile?: unknown;
  client_type_name?: unknown;
  tax_no_state?: unknown;
}

/** Brings the changed customer's row up to date, or drops it when it no longer fits the search. */
export function patchClients(
  list: ClientListRecord[],
  notice: ClientNotice,
  searchTerm: string,
): ClientListRecord[] {
  const term = searchTerm.trim().toLowerCase();
  const { clientName, companyName, iva, mobile } = notice;
  const fits = [clientName, companyName, iva, mobile].some(part => textOf(part).toLowerCase().includes(term));
  const isChanged = (client: ClientListRecord) => String(client.id) === String(notice.clientID);
  if (!fits) return list.filter(client => !isChanged(client));
  const patch = {
    comp_name: textOf(clientName),
    corporate_name: textOf(companyName),
    tax_no: textOf(iva),
    mobile: textOf(mobile),
    client_type_name: textOf(notice.client_type_name),
    tax_no_state: textOf(notice.tax_no_state),
  };
  return list.map(client => (isChanged(client) ? { ...client, ...patch } : client));
}
