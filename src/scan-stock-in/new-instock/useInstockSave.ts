import { useState } from 'react';
import { useAppNativeRouter } from '#/bridge/nativeRouter';
import type { FactoryClassId, InstockModeConfig } from '#/instock-lookups/instockModes';
import { useSave } from '#/network/useSave';
import { showToast } from '#/store/showToast';
import type { AppNavigation } from '#/ui/ScreenProps';
import type { ScannedSaleOrder } from '../scannedSaleOrder';
import { type InstockSaving, instockSaveOf } from './createInstockSave';
import type { InstockDraft } from './instockDraft';
import { instockIssues } from './instockIssues';
import { type InstockPage, openInstockPage, TOAST_TIME } from './instockPages';
import type { HeaderFlags } from './newInstockSettings';
import type { InstockSaveResult } from './saveInstockDraft';

interface Options {
  navigation: AppNavigation;
  saleOrder: ScannedSaleOrder;
  mode: InstockModeConfig;
  factoryClassId?: FactoryClassId;
  flags: HeaderFlags;
  /** The stock-in as the user has it now. */
  readDraft: () => Promise<InstockDraft>;
  /** Shows what to do with `saved` next. */
  showSaved: () => void;
}

/** So long the user reads why he is sent back to the scanner. */
const REASON_SHOWS = 2000;
/** The supplier's order has been taken in before. */
const IS_IN_ALREADY = -1;

/** Saves the stock-in once, and leads on from there. */
export function useInstockSave({ navigation, saleOrder, mode, factoryClassId, flags, ...screen }: Options) {
  const { openPage } = useAppNativeRouter();
  const { isStored, save } = instockSaveOf(saleOrder);
  const [saved, setSaved] = useState<InstockSaveResult>();

  const open = (page: InstockPage, result: InstockSaveResult) =>
    openInstockPage(openPage, mode.nativeOrderModuleName, page, result);

  function scanNext() {
    if (!navigation.isFocused()) return;
    const params = mode.continueScanWithCurrentFactoryClassId ? { factoryClassId } : {};
    navigation.reset({ index: 0, routes: [{ name: 'CodeScanner', params }] });
  }

  const { isSaving, pressSave } = useSave<InstockSaving>({
    staysOpen: true,
    async send() {
      const draft = await screen.readDraft();
      const issues = isStored() ? [] : instockIssues(draft, flags, t);
      if (issues.length > 0) {
        showToast(issues.join('\n'), TOAST_TIME);
        return null;
      }
      const saving = await save(draft);
      if (saving.status === 1) return saving;
      showToast(saving.info || t('instock_save_failed'), TOAST_TIME);
      if (saving.status === IS_IN_ALREADY) {
        await new Promise(resolve => setTimeout(resolve, REASON_SHOWS));
        scanNext();
      }
      return null;
    },
    onSaved(saving) {
      setSaved(saving);
      if (saving.isAsShown) screen.showSaved();
      // What is stored is an earlier state of the draft: the user sees which.
      else if (navigation.isFocused()) void open('detail', saving);
    },
  });

  return {
    isSaving,
    pressSave,
    saved,
    openSaved: (page: InstockPage) => saved && void open(page, saved),
    scanNext,
  };
}
