import { getNativeModule } from '#/bridge/nativeHelpers';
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

/** The customer's addresses, or what the server said in their place. */
export async function readAddresses(clientId: string): Promise<ListedAddresses | { info: string }> {
  const answer = await getClientDeliveryAddrList({ client_id: clientId }).catch((error: unknown) => {
    console.error('[readAddresses]', error);
    return null;
  });
  if (!isAccepted(answer)) return { info: messageText(answer?.info) };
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

export function saveClientDeliverAddress({
  id,
  lock_version,
  type,
  addition,
}: SavedAddress): Promise<ApiEnvelope> {
  return httpClient.post('/Ajax/saveClientDeliverAddress', {
    id,
    flow: 'ClientDeliveryAddress',
    flow_action: 'view',
    lock_version,
    type,
    addition,
  });
}

/** Hands the address of a sale to the host that drives it. */
export function onShippingAddressSelected(selection: { addressDic: AddressDic }): unknown {
  const select = getNativeModule('AppRouter')?.onShippingAddressSelected;
  if (select) return select(selection);
  console.warn('AppRouter.onShippingAddressSelected 方法不存在');
  return null;
}
