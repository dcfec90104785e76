/*
 * Connects a `PreCreation` with its two popups: its state decides which one shows and with what,
 * and their taps go straight to its methods. Nothing is kept here, so a popup hidden for lack of
 * focus comes back as it was.
 */
import { useSyncExternalStore } from 'react';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { ConfigMismatchPopup } from './ConfigMismatchPopup';
import { CreateProductsProgressPopup } from './CreateProductsProgressPopup';
import { asksSupplier, type PreCreation } from './createPreCreation';

interface Props {
  /**
   * Its methods are handed on without their object, which works because they use closures and not
   * `this`.
   */
  preCreation: PreCreation;
  /** Under another screen they would take the back button from it. */
  isFocused: boolean;
}

export function PreCreationPopups({ preCreation, isFocused }: Props) {
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  // `subscribe` and `read` are the store's own functions and stay the same between renders, so
  // React doesn't subscribe anew each time.
  const { order, isMismatchShown, isProgressShown, isSyncing, created, total, failedTasks } =
    useSyncExternalStore(preCreation.subscribe, preCreation.read);
  return (
    <>
      <ConfigMismatchPopup
        visible={isMismatchShown && isFocused}
        asksSupplier={asksSupplier(configuration)}
        supplierName={order?.supplier?.comp_name ?? ''}
        onCancel={preCreation.cancel}
        onSelectSupplier={preCreation.chooseSupplier}
        onCreate={preCreation.start}
      />
      <CreateProductsProgressPopup
        visible={isProgressShown && isFocused}
        title={t(isSyncing ? 'data_syncing' : 'instock_create_progress_title')}
        showProgress={!isSyncing}
        createdCount={created}
        totalCount={total}
        failedTasks={failedTasks}
        onClose={preCreation.dismissProgress}
      />
    </>
  );
}
