import { useAppStore } from '#/store/useAppStore';
import { isRecord } from '#/utils/isRecord';

type Configuration = Record<string, unknown>;

/** Whether the signed-in user may do this; "all" grants every verb. */
export function hasRight({ purview }: Configuration, object: string, verb: string): boolean {
  const entry = isRecord(purview) ? purview[object] : undefined;
  return entry === 'all' || (Array.isArray(entry) && entry.includes(verb));
}

/** Supplier companies have accounts of their own. */
export function hasSupplierAccounts(configuration: Configuration): boolean {
  return isOn(configuration.is_open_factory_chain_module ?? configuration.product_factory);
}

export function isOn(value: unknown): boolean {
  return ['1', 'true'].includes(String(value));
}

export function useUserConfiguration(): Configuration {
  return useAppStore(state => state.fixConfiguration);
}

export function signedInUser({ login_user }: Configuration): Configuration {
  return isRecord(login_user) ? login_user : {};
}
