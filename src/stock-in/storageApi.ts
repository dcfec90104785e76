import type { CompleteQuery } from '#/data/autoCompleteSources';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { deleteSavedOrder } from '#/order/saved/deleteSavedOrder';

/** The server's stock-ins. Each hands back the answer as it is, or the error that stands for a missing one. */

interface Abortable {
  signal?: AbortSignal;
}

export interface StorageListQuery extends Abortable {
  nextPage: number;
  listRows: number;
  /** A product's name or number. */
  key_value: string;
  /** -2 all, 1 typed, 2 by container, 3 from a production order. */
  instock_type: number;
  query?: Record<string, string | number>;
  date?: Record<string, string>;
}

export function getStorageList({ signal, ...params }: StorageListQuery): Promise<ApiEnvelope> {
  return httpClient.post('/Instock/index', params, { useFormData: true, signal, showToast: false });
}

/** For the simple form: it shows its progress. */
export function getStorageEdit(params: { id: string | number }): Promise<ApiEnvelope> {
  return httpClient.get('/Instock/edit', params, { showLoading: true, showToast: false });
}

export function insertStorage(body: object, { signal }: Abortable = {}): Promise<ApiEnvelope> {
  return httpClient.post('/Instock/insert', body, { useFormData: true, showLoading: true, signal });
}

export function updateStorage(body: object, { signal }: Abortable = {}): Promise<ApiEnvelope> {
  return httpClient.post('/Instock/update', body, { useFormData: true, showLoading: true, signal });
}

/** Shows its progress and its failure. */
export function deleteStorage({ id }: { id: string | number }): Promise<ApiEnvelope> {
  return deleteSavedOrder('/Instock', String(id));
}

export function getInstockNoComplete(query: CompleteQuery): Promise<ApiEnvelope> {
  return httpClient.post('/AutoComplete/instockNo', query, { useFormData: true });
}

export function getInstockContainerNoComplete(query: CompleteQuery): Promise<ApiEnvelope> {
  return httpClient.post('/AutoComplete/instockContainerNo', query, { useFormData: true });
}
