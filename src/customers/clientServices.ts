import { type ApiEnvelope, httpClient } from '#/network/HttpClient';

/** With `restore` 1 a cancelled customer is in use again. */
export function deleteClient(params: { id: string | number; restore?: 1 }): Promise<ApiEnvelope> {
  return httpClient.get('/Client/delete', params);
}

interface ClientAnalysisParams {
  client_id: string | number;
  start_date: string;
  end_date: string;
}

/** A failure is the caller's to show. */
export function getClientAnalysisInfo(params: ClientAnalysisParams): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/getClientAnalysisInfo', params, { showToast: false, networkToast: false });
}

export function getClientList({
  signal,
  ...fields
}: Record<string, unknown> & { signal?: AbortSignal }): Promise<ApiEnvelope> {
  return httpClient.post('/Client/index', fields, { signal });
}
