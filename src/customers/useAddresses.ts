import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import type { ApiEnvelope } from '#/network/HttpClient';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { isRecord } from '#/utils/isRecord';
import { latestOnly } from '#/utils/latestOnly';
import { type AddressDic, defaultAddressChange } from './addressDic';
import {
  AddressChange,
  getClientDeliveryAddrList,
  type SavedAddress,
  saveClientDeliverAddress,
} from './addressService';

const TOAST_DURATION = 1000;

/** A customer's addresses on the server, with the lock version that every change of them must carry. */
export function useAddresses(clientId: string) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const [addresses, setAddresses] = useState<AddressDic[]>([]);
  const [isLoading, setLoading] = useState(true);
  const [errorText, setErrorText] = useState('');
  const [latest] = useState(latestOnly);
  const lockVersion = useRef<string>(undefined);

  async function load({ silent = false } = {}): Promise<void> {
    const isCurrent = latest.next();
    if (clientId === '') {
      setLoading(false);
      setAddresses([]);
      return;
    }
    if (!silent) setLoading(true);
    setErrorText('');
    const answer = await getClientDeliveryAddrList({ client_id: clientId }).catch((error: unknown) => {
      console.error('[AddressList]', error);
      return {} as ApiEnvelope;
    });
    if (!isCurrent()) return;
    if (answer.status === 1) {
      const listed = isRecord(answer.rs) ? answer.rs : {};
      lockVersion.current = versionOf(listed);
      setAddresses(Array.isArray(listed.delivery_address) ? listed.delivery_address : []);
    } else {
      setErrorText(String(answer.info || t('network_error_click_retry')));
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
    const version = isRecord(answer.data) ? versionOf(answer.data) : undefined;
    if (version !== undefined) lockVersion.current = version;
    setAddresses(change);
    syncDataWithServer(tables).catch(error => console.warn('[AddressList]', error));
  }

  /** Nothing comes back when the server refused, or wants a newer app and the host has said so. */
  async function save(
    change: Pick<SavedAddress, 'type' | 'addition'>,
    failure: string,
  ): Promise<ApiEnvelope | null> {
    const held = { id: clientId, lock_version: lockVersion.current };
    const answer = await saveClientDeliverAddress({ ...held, ...change }).catch(() => {
      hideToast();
      return null;
    });
    if (answer && answer.status !== 1) {
      showToast({ message: String(answer.info || t(failure)), duration: TOAST_DURATION });
    }
    return answer?.status === 1 ? answer : null;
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

function versionOf({ lock_version: version }: Record<string, unknown>): string | undefined {
  return version == null || version === '' ? undefined : String(version);
}
