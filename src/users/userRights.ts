import { useAppStore } from '#/store/useAppStore';
import { isFlagSet } from '#/utils/isFlagSet';
import { isRecord } from '#/utils/isRecord';

type Configuration = Record<string, unknown>;

/** Supplier companies have accounts of their own. */
export function hasSupplierAccounts(configuration: Configuration): boolean {
  return isFlagSet(configuration.is_open_factory_chain_module ?? configuration.product_factory);
}

export function useUserConfiguration(): Configuration {
  return useAppStore(state => state.fixConfiguration);
}

export function signedInUser({ login_user }: Configuration): Configuration {
  return isRecord(login_user) ? login_user : {};
}
