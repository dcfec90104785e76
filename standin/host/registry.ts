import type { HostModule } from '#/bridge/platform';

/** The native modules that the phone offers by name; empty until a host is installed. */
let modules: Record<string, HostModule> = {};

export function installHostModules(installed: Record<string, HostModule>): void {
  modules = installed;
}

/** Parts of the app keep the module they found at their start, so it always answers for the newest host. */
export function installedHostModule(name: string): HostModule | null {
  if (!modules[name]) return null;
  return new Proxy<HostModule>({}, { get: (_, method) => modules[name]?.[String(method)] });
}
