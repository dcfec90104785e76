import { type HostPageParams, openPage } from './nativeHelpers';

/** For pages that nobody waits for: what is changed there comes back as a notice. One that can't open was logged. */
export function openHostPage(module: string, action: string, params?: HostPageParams): void {
  openPage(module, action, params).catch(() => {});
}
