import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { isAccepted, messageText } from '#/network/answers';
import { isNetworkRequestError } from '#/network/HttpClient';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { type AddressDic, isBlankAddress } from './addressDic';
import { AddressChange, saveClientDeliverAddress } from './addressService';

const TOAST_DURATION = 1000;

interface Options {
  clientId: string;
  lockVersion?: string;
  address: AddressDic;
  /** The id of the address that is edited; without one the address is new. */
  editedId?: string;
  isEdit: boolean;
  /** Closes the form, or hands the address on. */
  onSaved: (address: AddressDic) => unknown;
}

export function useAddressSave({ clientId, lockVersion, address, editedId, isEdit, onSaved }: Options) {
  const t = useTranslate();
  const { showToast, showLoadingToast, hideToast } = useAppActions();
  const tell = (message: string) => showToast({ message, duration: TOAST_DURATION });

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
      const answer = await saveClientDeliverAddress({
        id: clientId,
        lock_version: lockVersion,
        type: isEdit ? AddressChange.update : AddressChange.add,
        addition: { id: '0', ...address, ...(isEdit && editedId ? { id: editedId } : null) },
      });
      hideToast();
      if (isNetworkRequestError(answer)) tell(t('network_error_check_network'));
      else if (!isAccepted(answer)) tell(messageText(answer.info) || t('Save failed'));
      return answer;
    },
    async onSaved() {
      syncDataWithServer(['client_delivery_address', 'company']).catch(error =>
        console.warn('[AddressInsert]', error),
      );
      await onSaved(address);
    },
  });
}
