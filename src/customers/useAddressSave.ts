import { NavigationContext } from '@react-navigation/native';
import { useContext, useRef } from 'react';
import { isAccepted, isAnswered, isRefused, messageText } from '#/network/answers';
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
  listed?: AddressDic[];
  lockVersion?: string;
  address: AddressDic;
  /** As the list held it; without an id the address is new. */
  opened?: AddressDic;
  isEdit: boolean;
  /** Closes the form, or hands the address on. */
  onSaved: (address: AddressDic) => unknown;
  /** The server has refused, or may have stored it without an answer. The user is told once this is done. */
  onFailed: () => unknown;
}

export function useAddressSave({ clientId, address, listed = [], opened, isEdit, ...options }: Options) {
  const t = useTranslate();
  const page = useContext(NavigationContext);
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const tell = (message: string) => showToast({ message });
  /** The address as the server holds it, as far as this form knows. */
  const held = useRef({
    address: isEdit && opened?.id ? opened : undefined,
    lockVersion: options.lockVersion,
  });
  /** What went out and got no answer: the server may hold any of it. */
  const unheard = useRef<AddressDic[]>([]);

  /** After a save that failed: the customer's list tells whether it was stored all the same. */
  async function findStored(): Promise<ApiEnvelope | undefined> {
    const answer = await readAddresses(clientId);
    if (!('addresses' in answer)) return { status: 0, info: answer.info || t('network_error_check_network') };
    const { address: known } = held.current;
    // One that was listed before may say the same as the new one, but isn't it.
    const candidates = answer.addresses.filter(({ id }) =>
      known ? String(id) === String(known.id) : !listed.some(other => String(other.id) === String(id)),
    );
    const isOneOf = (sent: AddressDic[]) => (entry: AddressDic) =>
      sent.some(other => isSameAddress(entry, other));
    const stored = candidates.find(isOneOf(unheard.current)) ?? candidates.find(isOneOf([address]));
    if (stored && isSameAddress(stored, address)) return { status: 1 };
    // What was typed since then changes the stored address.
    if (stored) held.current.address = stored;
    // One that someone else has changed keeps the old version, so that the server refuses to overwrite it.
    const { address: expected } = held.current;
    if (!expected || candidates.some(isOneOf([expected]))) held.current.lockVersion = answer.lockVersion;
    return undefined;
  }

  async function post(): Promise<ApiEnvelope> {
    const { address: known, lockVersion } = held.current;
    const answer = await saveClientDeliverAddress({
      id: clientId,
      lock_version: lockVersion,
      type: isEdit || known ? AddressChange.update : AddressChange.add,
      addition: { id: '0', ...address, ...(known && { id: known.id }) },
    });
    if (!isAnswered(answer)) unheard.current.push(address);
    return answer;
  }

  async function store(): Promise<ApiEnvelope> {
    const answer = await post();
    if (!isRefused(answer)) return answer;
    // Perhaps only because someone else has changed another address of the customer.
    const { lockVersion } = held.current;
    const stored = await findStored();
    if (isAccepted(stored)) return stored;
    return held.current.lockVersion === lockVersion ? answer : post();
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
      const found = unheard.current.length > 0 ? await findStored() : undefined;
      const answer = found ?? (await store());
      if (isAccepted(answer)) return answer;
      if (!found) {
        // The client has taken it away with a lost answer.
        if (page?.isFocused() !== false) showLoadingToast(t('Loading'));
        // Before the message, which a list that can't be read takes away.
        await options.onFailed();
      }
      if (isNetworkRequestError(answer)) tell(t('network_error_check_network'));
      else tell(messageText(answer.info) || t('Save failed'));
      return answer;
    },
    async onSaved() {
      hideToast();
      copyAddressesToPhone();
      await options.onSaved(address);
    },
  });
}
