import { useRef, useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { isNetworkRequestError } from '#/network/HttpClient';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { type AddressDic, isBlankAddress } from './addressDic';
import { AddressChange, saveClientDeliverAddress } from './addressService';

const TOAST_DURATION = 1000;

interface Options {
  clientId: string;
  lockVersion?: string;
  /** The id of the address that is edited; without one the address is new. */
  editedId?: string;
  isEdit: boolean;
  /** Closes the form, or hands the address on. */
  onSaved: (address: AddressDic) => unknown;
}

/** From the first tap on, further taps do nothing until the form has closed or the save has failed. */
export function useAddressSave({ clientId, lockVersion, editedId, isEdit, onSaved }: Options) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const isUnderWay = useRef(false);
  const [isSaving, setSaving] = useState(false);
  const tell = (message: string) => showToast({ message, duration: TOAST_DURATION });

  async function send(address: AddressDic): Promise<boolean> {
    showLoadingToast(t('Loading'));
    const answer = await saveClientDeliverAddress({
      id: clientId,
      lock_version: lockVersion,
      type: isEdit ? AddressChange.update : AddressChange.add,
      addition: { id: '0', ...address, ...(isEdit && editedId ? { id: editedId } : null) },
    }).catch(() => null);
    hideToast();
    // Without an answer the host has asked for a newer app.
    if (!answer) return false;
    if (answer.status === 1) return true;
    if (isNetworkRequestError(answer)) tell(t('network_error_check_network'));
    else tell(String(answer.info || t('Save failed')));
    return false;
  }

  async function save(address: AddressDic): Promise<void> {
    if (isUnderWay.current) return;
    if (clientId === '') {
      tell(t('missing_customer_info'));
      return;
    }
    if (isBlankAddress(address)) {
      tell(t('Can not be empty'));
      return;
    }
    isUnderWay.current = true;
    setSaving(true);
    if (await send(address)) {
      syncDataWithServer(['client_delivery_address', 'company']).catch(error =>
        console.warn('[AddressInsert]', error),
      );
      await onSaved(address);
      return;
    }
    isUnderWay.current = false;
    setSaving(false);
  }

  return { save, isSaving };
}
