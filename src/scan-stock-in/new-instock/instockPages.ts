import type { useAppNativeRouter } from '#/bridge/nativeRouter';
import { showToast } from '#/store/showToast';
import type { InstockSaveResult } from './saveInstockDraft';

/** What the host does with a stored stock-in; the first two take the place of the current page. */
const pages = {
  list: { action: 'listAction', replace: true },
  detail: { action: 'detailAction', replace: true },
  print: { action: 'printAction', replace: false },
  wechat: { action: 'wechatShareAction', replace: false },
  whatsapp: { action: 'whatsappShareAction', replace: false },
};

export type InstockPage = keyof typeof pages;

export const TOAST_TIME = 1800;

/** Tells when it can't be opened. */
export async function openInstockPage(
  openPage: ReturnType<typeof useAppNativeRouter>['openPage'],
  moduleName: string,
  page: InstockPage,
  { instockId, instockNo }: Pick<InstockSaveResult, 'instockId' | 'instockNo'>,
): Promise<void> {
  const { action, replace } = pages[page];
  try {
    if (page !== 'list' && instockId === '') throw new Error(t('Operation failed'));
    await openPage(moduleName, action, { instockId, instockNo }, { replace });
  } catch (error) {
    showToast(error instanceof Error ? error.message : t('Operation failed'), TOAST_TIME);
  }
}
