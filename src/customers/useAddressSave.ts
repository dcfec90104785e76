import { useRef } from 'react';
import { isAccepted, isAnswered, messageText } from '#/network/answers';
import { type ApiEnvelope, isNetworkRequestError } from '#/network/HttpClient';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { type AddressDic, isBlankAddress, isSameAddress } from './addressDic';
import {
  AddressChange,
  copyAddressesToPhone,
  readAddresses,
  saveClientDeliverAddress,
} from './addressService';

interface Options {
  clientId: string;
  /** What the list below held when the form was opened. */
  lockVersion?: string;
  address: AddressDic;
  /** As the list held it; without an id the address is new. */
  opened?: AddressDic;
  isEdit: boolean;
  /** Closes the form, or hands the address on. */
  onSaved: (address: AddressDic) => unknown;
  /** The server has refused, or may have stored it without an answer. */
  onFailed: () => unknown;
}

export function useAddressSave({ clientId, address, opened, isEdit, ...options }: Options) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const tell = (message: string) => showToast({ message });
  /** The address as the server holds it, as far as this form knows. */
  const held = useRef({
    address: isEdit && opened?.id ? opened : undefined,
    lockVersion: options.lockVersion,
  });
  const failed = useRef<{ sent: AddressDic; isRefused: boolean }>(undefined);

  /** After a save that failed: the customer's list tells whether it was stored all the same. */
  async function findStored({ sent, isRefused }: { sent: AddressDic; isRefused: boolean }) {
    const answer = await readAddresses(clientId);
    if (!('addresses' in answer)) return { status: 0, info: answer.info || t('network_error_check_network') };
    const { address: known } = held.current;
    const candidates = answer.addresses.filter(({ id }) => !known || String(id) === String(known.id));
    const stored = candidates.find(entry => isSameAddress(entry, sent));
    if (stored && isSameAddress(stored, address)) return { status: 1 };
    // What was typed since then changes the stored address.
    if (stored && !isRefused) held.current.address = stored;
    // One that someone else has changed keeps the old version, so that the server refuses to overwrite it.
    const { address: expected } = held.current;
    if (!expected || candidates.some(entry => isSameAddress(entry, expected))) {
      held.current.lockVersion = answer.lockVersion;
    }
    return undefined;
  }

  async function store(): Promise<ApiEnvelope> {
    const found = failed.current && (await findStored(failed.current));
    if (found) return found;
    const { address: known, lockVersion } = held.current;
    const answer = await saveClientDeliverAddress({
      id: clientId,
      lock_version: lockVersion,
      type: isEdit || known ? AddressChange.update : AddressChange.add,
      addition: { id: '0', ...address, ...(known && { id: known.id }) },
    });
    if (!isAccepted(answer)) failed.current = { sent: address, isRefused: isAnswered(answer) };
    return answer;
  }

  return useSave({
    async send() {
      if (clientId === '') {
        tell(t('missing_customer_info'));
        return null;
      }
      if (isBlankAddress(address)) {
        tell(t('Can not be empty'));
        return null;
      }
      showLoadingToast(t('Loading'));
      const answer = await store();
      hideToast();
      if (isAccepted(answer)) return answer;
      if (isNetworkRequestError(answer)) tell(t('network_error_check_network'));
      else tell(messageText(answer.info) || t('Save failed'));
      options.onFailed();
      return answer;
    },
    async onSaved() {
      copyAddressesToPhone();
      await options.onSaved(address);
    },
  });
}
