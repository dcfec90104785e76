import { getNativeModule } from '#/bridge/nativeHelpers';
import { type ApiEnvelope, httpClient } from '#/network/HttpClient';
import type { AddressDic } from './addressDic';

/** A failure is the caller's to show. */
export function getClientDeliveryAddrList(params: { client_id: string }): Promise<ApiEnvelope> {
  return httpClient.get('/Ajax/clientDeliveryAddrList', params, { showToast: false, networkToast: false });
}

export const AddressChange = { add: '0', update: '1', delete: '2' } as const;

export interface SavedAddress {
  /** The customer's. */
  id: string;
  /** One for all the addresses of the customer; missing when the sender holds none. */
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
