import { isAnswered, isRefused } from './answers';
import { Network } from './Network';

/**
 * Whether the server's answer to the reading of one record tells that it has no such record. A server that refuses
 * everything, as during maintenance, tells nothing of the record.
 */
export async function isAbsent(answer: unknown): Promise<boolean> {
  if (!isRefused(answer)) return false;
  const { ok, body } = await Network.session.get('/Ajax/getConfigToApp', { showToast: false });
  return ok && isAnswered(body);
}
