import { NavigationContext } from '@react-navigation/native';
import { useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { isAccepted, messageText } from '#/network/answers';
import { useAppActions } from '#/store/useAppStore';
import { withLoadingToast } from '#/store/withLoadingToast';
import { useTranslate } from '#/ui/language/useTranslate';
import { latestOnly } from '#/utils/latestOnly';
import { type AddressDic, defaultAddressChange, isDefaultAddress } from './addressDic';
import {
  AddressChange,
  copyAddressesToPhone,
  lockVersionOf,
  readAddresses,
  type SavedAddress,
  saveClientDeliverAddress,
} from './addressService';

interface Change extends Pick<SavedAddress, 'type' | 'addition'> {
  /** What the list becomes by it. */
  show: (list: AddressDic[]) => AddressDic[];
  /** Whether the server's list has it. */
  isMade: (list: AddressDic[]) => boolean;
  /** Tells of a refusal without a reason. */
  failure: string;
  /** What the phone has to read anew beside the addresses. */
  tables?: string[];
}

/** A customer's addresses on the server, with the lock version that every change of them must carry. */
export function useAddresses(clientId: string) {
  const t = useTranslate();
  const page = useContext(NavigationContext);
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const [addresses, setAddresses] = useState<AddressDic[]>([]);
  const [isLoading, setLoading] = useState(true);
  const [errorText, setErrorText] = useState('');
  const [latest] = useState(latestOnly);
  const lockVersion = useRef<string>(undefined);

  /** After a write that failed, until the list has been read again. */
  const readingAgain = useRef<Promise<unknown>>(undefined);

  /** One that is `optional` changes nothing when it fails. Answers what the server holds, where it has told. */
  async function load({ silent = false, optional = false } = {}): Promise<AddressDic[] | undefined> {
    const isCurrent = latest.next();
    if (clientId === '') {
      setLoading(false);
      setAddresses([]);
      return undefined;
    }
    if (!silent) setLoading(true);
    if (!optional) setErrorText('');
    const answer = await readAddresses(clientId);
    const listed = 'addresses' in answer ? answer.addresses : undefined;
    if (!isCurrent()) return listed;
    if ('addresses' in answer) {
      lockVersion.current = answer.lockVersion;
      setAddresses(answer.addresses);
      setErrorText('');
    } else if (!optional) {
      setErrorText(answer.info || t('network_error_click_retry'));
    }
    setLoading(false);
    return listed;
  }

  const loadFirst = useEffectEvent(load);
  useEffect(() => {
    void loadFirst();
    return () => latest.cancel();
  }, [clientId, latest]);

  async function save({ show, isMade, failure, tables = [], ...change }: Change): Promise<void> {
    await readingAgain.current;
    const held = { id: clientId, lock_version: lockVersion.current };
    // Nothing comes back when the server wants a newer app, and the host has said so.
    const answer = await saveClientDeliverAddress({ ...held, ...change }).catch(() => null);
    hideToast();
    if (answer === null) return;
    if (isAccepted(answer)) {
      lockVersion.current = lockVersionOf(answer.data) ?? lockVersion.current;
      setAddresses(show);
      copyAddressesToPhone(...tables);
      return;
    }
    // With the version held so far the server would refuse every further change.
    const reading = load({ silent: true, optional: true });
    readingAgain.current = reading;
    const isCovered = page?.isFocused() === false;
    const listed = await (isCovered ? reading : withLoadingToast(reading));
    // A request whose answer was lost may have made it, or someone else was faster.
    if (listed && isMade(listed)) return;
    showToast({ message: messageText(answer.info) || t(failure) });
  }

  function setDefault(address: AddressDic): Promise<void> {
    const isChosen = ({ id }: AddressDic) => id === address.id;
    showLoadingToast(t('Loading'));
    return save({
      type: AddressChange.update,
      addition: defaultAddressChange(address),
      show: list => list.map(entry => ({ ...entry, is_default: isChosen(entry) ? '1' : '0' })),
      isMade: list => list.some(entry => isChosen(entry) && isDefaultAddress(entry)),
      failure: 'set_failed',
    });
  }

  function remove({ id }: AddressDic): Promise<void> {
    return save({
      type: AddressChange.delete,
      addition: { id },
      show: list => list.filter(entry => entry.id !== id),
      isMade: list => list.every(entry => entry.id !== id),
      failure: 'Failed to delete',
      tables: ['sync_del'],
    });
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
