import { getNativeModule, syncDataWithServer } from '#/bridge/nativeHelpers';
import { isAccepted, messageText } from '#/network/answers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import type { AddressDic } from './addressDic';

/** A failure is the caller's to show. */
export function getClientDeliveryAddrList(params: { client_id: string }): Promise<ApiEnvelope> {
  return httpClient.get('/Ajax/clientDeliveryAddrList', params, { showToast: false, networkToast: false });
}

export interface ListedAddresses {
  addresses: AddressDic[];
  /** One for all the addresses of the customer; every change of them must carry it. */
  lockVersion?: string;
}

/** Customers with a change that has failed, or was stored without an answer. */
const doubtful = new Set<string>();

/** Orders take their addresses from the phone's own copy, which only the host renews. */
export function copyAddressesToPhone(...furtherTables: string[]): void {
  syncDataWithServer(['client_delivery_address', 'company', ...furtherTables]).catch(error =>
    console.warn('[copyAddressesToPhone]', error),
  );
}

/** The customer's addresses, or what the server said in their place. */
export async function readAddresses(clientId: string): Promise<ListedAddresses | { info: string }> {
  const answer = await getClientDeliveryAddrList({ client_id: clientId }).catch((error: unknown) => {
    console.error('[readAddresses]', error);
    return null;
  });
  if (!isAccepted(answer)) return { info: messageText(answer?.info) };
  if (doubtful.delete(clientId)) copyAddressesToPhone('sync_del');
  const listed = isRecord(answer.rs) ? answer.rs.delivery_address : undefined;
  return {
    addresses: Array.isArray(listed) ? listed.filter(isRecord) : [],
    lockVersion: lockVersionOf(answer.rs),
  };
}

export function lockVersionOf(content: unknown): string | undefined {
  return (isRecord(content) && textOf(content.lock_version)) || undefined;
}

export const AddressChange = { add: '0', update: '1', delete: '2' } as const;

export interface SavedAddress {
  /** The customer's. */
  id: string;
  /** Missing when the sender holds none. */
  lock_version?: string;
  type: (typeof AddressChange)[keyof typeof AddressChange];
  addition: AddressDic;
}

/** A failure is the caller's to show. */
export async function saveClientDeliverAddress({
  id,
  lock_version,
  type,
  addition,
}: SavedAddress): Promise<ApiEnvelope> {
  const answer = await httpClient.post(
    '/Ajax/saveClientDeliverAddress',
    { id, flow: 'ClientDeliveryAddress', flow_action: 'view', lock_version, type, addition },
    { showToast: false },
  );
  if (!isAccepted(answer)) doubtful.add(id);
  return answer;
}

/** Hands the address of a sale to the host that drives it. */
export function onShippingAddressSelected(selection: { addressDic: AddressDic }): unknown {
  const select = getNativeModule('AppRouter')?.onShippingAddressSelected;
  if (select) return select(selection);
  console.warn('AppRouter.onShippingAddressSelected 方法不存在');
  return null;
}
