import { failureText } from './answers';
import { isNetworkRequestError, isTimeoutRequestError } from './HttpClient';

/** What to tell the user of a failure: the transport's own texts are in English, and for developers. */
export function failureMessage(failure: unknown, fallbackKey: string): string {
  if (isNetworkRequestError(failure)) {
    return t(isTimeoutRequestError(failure) ? 'Request timed out' : 'No Network');
  }
  const message = failureText(failure, '').trim();
  const isHttpStatus = /^Request failed with status code \d+$/.test(message);
  return (!isHttpStatus && message) || t(fallbackKey);
}
