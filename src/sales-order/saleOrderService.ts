import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { deleteSavedOrder } from '#/order/saved/deleteSavedOrder';
import { useAppStore } from '#/store/useAppStore';
import { textOf } from '#/utils/textOf';

/** Calls about a saved sales order. Each hands back the answer as it is, or the error that stands for a missing one. */

interface SaleOrderQuery {
  id: string;
}

/** Shows its progress and its failure; who calls tells the other pages. */
export function deleteSaleOrder({ id }: SaleOrderQuery): Promise<ApiEnvelope> {
  return deleteSavedOrder('/SaleOrder', id);
}

/** How many copies to offer, and how waybills are printed. */
export function getSaleOrderPrintBefore({ id }: SaleOrderQuery): Promise<ApiEnvelope> {
  return httpClient.get('/Ajax/getSaleOrderPrintBefore', { id }, { showToast: false });
}

export function saveSaleOrderPrintCopies({
  salePrintCopies,
  waybillPrintCopies,
}: {
  salePrintCopies?: string;
  waybillPrintCopies?: string;
}): Promise<ApiEnvelope> {
  const copies = {
    type: 'app',
    'app_config[sale_print_copies]': salePrintCopies,
    'habits[print][copies][saleorder_viewwaybill]': waybillPrintCopies,
  };
  // A refusal here must not sign the user out, so that the session travels as plain parameters.
  return httpClient.post('/Ajax/updateAppToConfig', copies, {
    useFormData: true,
    injectSession: false,
    showToast: false,
    params: getSaleOrderPrintCopiesRequestParams(),
  });
}

/** The marks that a document may carry; those of sales orders have `mark_type` "1". */
export function getMarkList(query: { mark_type: string }): Promise<ApiEnvelope> {
  return httpClient.get('/Ajax/getMarkList', query, { showToast: true, showLoading: true });
}

export interface DocumentMark {
  module: 'SaleOrder';
  /** The document. */
  module_id: string;
  /** The chosen mark; "0" takes the mark away. */
  id: string;
  /** The document's mark until now, if any. */
  org_id?: string;
}

export function setMark(mark: DocumentMark): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/setDocMarkInfo', mark, { showToast: true, showLoading: true });
}

export function getSaleOrderPrintCopiesRequestParams(): Record<string, string> {
  const { baseQuery } = useAppStore.getState().settings;
  const entries = ['session_id', 'sys_id', 'l'].map(name => [name, textOf(baseQuery?.[name])] as const);
  return Object.fromEntries(entries.filter(([, text]) => text !== ''));
}
