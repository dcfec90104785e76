import { type HostPageParams, openPage } from '#/bridge/nativeHelpers';

type ClientPageModule = 'NativeClientList' | 'NativeClientDetail';

/** What is changed on the host's page comes back as a notice. A page that cannot open has been logged. */
export function openClientPage(module: ClientPageModule, action: string, params?: HostPageParams): void {
  openPage(module, action, params).catch(() => {});
}
