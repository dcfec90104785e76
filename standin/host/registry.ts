import type { HostModule } from '#/bridge/platform';

/** The native modules that the phone offers by name; empty until a host is installed. */
let modules: Record<string, HostModule> = {};

export function installHostModules(installed: Record<string, HostModule>): void {
  modules = installed;
}

export function installedHostModule(name: string): HostModule | null {
  return modules[name] ?? null;
}
