import { type ApiEnvelope, httpClient } from '#/network/HttpClient';

/** Both hand back the answer as it came, and leave it to the caller to tell of failures. */

export function addColorScheme(color: {
  color_no: string;
  color_name: string;
  group_name: string;
}): Promise<ApiEnvelope> {
  return httpClient.post('/Color/insert', color, { showToast: false });
}

export function addSizeScheme(size: {
  size_name: string;
  /** "1" for yes, "2" for no. */
  is_default: string;
  group_name: string;
  /** Only where sizes are numbered by hand. */
  size_no?: string;
}): Promise<ApiEnvelope> {
  return httpClient.post('/Size/insert', size, { showToast: false });
}
