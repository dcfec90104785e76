import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { isAccepted, messageText } from '#/network/answers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { latestOnly } from '#/utils/latestOnly';
import { type AddressDic, defaultAddressChange } from './addressDic';
import {
  AddressChange,
  lockVersionOf,
  readAddresses,
  type SavedAddress,
  saveClientDeliverAddress,
} from './addressService';

/** A customer's addresses on the server, with the lock version that every change of them must carry. */
export function useAddresses(clientId: string) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const [addresses, setAddresses] = useState<AddressDic[]>([]);
  const [isLoading, setLoading] = useState(true);
  const [errorText, setErrorText] = useState('');
  const [latest] = useState(latestOnly);
  const lockVersion = useRef<string>(undefined);

  /** After a write that failed, until the list has been read again. */
  const readingAgain = useRef<Promise<void>>(undefined);

  /** One that is `optional` changes nothing when it fails. */
  async function load({ silent = false, optional = false } = {}): Promise<void> {
    const isCurrent = latest.next();
    if (clientId === '') {
      setLoading(false);
      setAddresses([]);
      return;
    }
    if (!silent) setLoading(true);
    if (!optional) setErrorText('');
    const answer = await readAddresses(clientId);
    if (!isCurrent()) return;
    if ('addresses' in answer) {
      lockVersion.current = answer.lockVersion;
      setAddresses(answer.addresses);
    } else if (!optional) {
      setErrorText(answer.info || t('network_error_click_retry'));
    }
    setLoading(false);
  }

  const loadFirst = useEffectEvent(load);
  useEffect(() => {
    void loadFirst();
    return () => latest.cancel();
  }, [clientId, latest]);

  /** The server's word counts, whatever the host then makes of its copy. */
  function accept(answer: ApiEnvelope, change: (list: AddressDic[]) => AddressDic[], tables: string[]) {
    const version = lockVersionOf(answer.data);
    if (version !== undefined) lockVersion.current = version;
    setAddresses(change);
    syncDataWithServer(tables).catch(error => console.warn('[AddressList]', error));
  }

  /** Nothing comes back when the server refused, or wants a newer app and the host has said so. */
  async function save(
    change: Pick<SavedAddress, 'type' | 'addition'>,
    failure: string,
  ): Promise<ApiEnvelope | null> {
    await readingAgain.current;
    const held = { id: clientId, lock_version: lockVersion.current };
    const answer = await saveClientDeliverAddress({ ...held, ...change }).catch(() => {
      hideToast();
      return null;
    });
    if (isAccepted(answer)) return answer;
    if (answer) showToast({ message: messageText(answer.info) || t(failure) });
    // With the version held so far the server would refuse every further change.
    readingAgain.current = load({ silent: true, optional: true });
    return null;
  }

  async function setDefault(address: AddressDic): Promise<void> {
    showLoadingToast(t('Loading'));
    const change = { type: AddressChange.update, addition: defaultAddressChange(address) };
    const answer = await save(change, 'set_failed');
    if (!answer) return;
    hideToast();
    accept(
      answer,
      list => list.map(entry => ({ ...entry, is_default: entry.id === address.id ? '1' : '0' })),
      ['client_delivery_address', 'company'],
    );
  }

  async function remove({ id }: AddressDic): Promise<void> {
    const answer = await save({ type: AddressChange.delete, addition: { id } }, 'Failed to delete');
    if (!answer) return;
    accept(answer, list => list.filter(entry => entry.id !== id), [
      'client_delivery_address',
      'company',
      'sync_del',
    ]);
  }

  return {
    addresses,
    isLoading,
    errorText,
    load,
    setDefault,
    remove,
    heldLockVersion: () => lockVersion.current,
  };
}
