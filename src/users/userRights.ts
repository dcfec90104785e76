import { useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';
import { isSwitchedOn } from '#/utils/isSwitchedOn';

type Configuration = Record<string, unknown>;

/** Supplier companies have accounts of their own. */
export function hasSupplierAccounts(configuration: Configuration): boolean {
  return isSwitchedOn(configuration.is_open_factory_chain_module ?? configuration.product_factory);
}

export function useUserConfiguration(): Configuration {
  return useAppStore(state => state.fixConfiguration);
}

export function signedInUser({ login_user }: Configuration): Configuration {
  return isRecord(login_user) ? login_user : {};
}
