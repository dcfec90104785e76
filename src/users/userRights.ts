/*
 * Answers what the configuration allows and who is signed in. The plain functions take the
 * configuration as an argument, so they work outside React, while the hooks read it from the
 * store.
 */
import { hasRight } from '#/config/hasRight';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';

type Configuration = Record<string, unknown>;

/** Supplier companies have accounts of their own. */
export function hasSupplierAccounts(configuration: Configuration): boolean {
  // The second setting counts only when the first is null or undefined; a first one of "0" is
  // final.
  return isFlagSet(configuration.is_open_factory_chain_module ?? configuration.product_factory);
}

export function useUserConfiguration(): Configuration {
  return useAppStore(state => state.fixConfiguration);
}

/** Runs an action only with the right, and tells when it is missing. */
export function useWithRight() {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const { purview } = useUserConfiguration();
  return (object: string, verb: string, action: () => unknown): unknown => {
    // Hands back the action's own result, so a promise can be awaited.
    if (hasRight(purview, object, verb)) return action();
    showToast({ message: t('Without permission') });
    return undefined;
  };
}

export function signedInUser({ login_user }: Configuration): Configuration {
  return isRecord(login_user) ? login_user : {};
}
