import { useState } from 'react';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { useAppNativeRouter } from '#/bridge/nativeRouter';
import type { FactoryClassId, InstockModeConfig } from '#/import-association/instockModes';
import { useSave } from '#/network/useSave';
import type { AppNavigation } from '#/ui/ScreenProps';
import { createInstockSave } from './createInstockSave';
import type { InstockDraft } from './instockDraft';
import { instockIssues } from './instockIssues';
import { type InstockPage, openInstockPage, tellShortly } from './instockPages';
import type { HeaderFlags } from './newInstockSettings';
import type { InstockSaveResult } from './saveInstockDraft';

interface Options {
  navigation: AppNavigation;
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
export function useInstockSave({ navigation, mode, factoryClassId, flags, ...screen }: Options) {
  const { openPage } = useAppNativeRouter();
  const [{ isStored, save }] = useState(createInstockSave);
  const [saved, setSaved] = useState<InstockSaveResult>();

  const open = (page: InstockPage, result: InstockSaveResult) =>
    openInstockPage(openPage, mode.nativeOrderModuleName, page, result);

  function scanNext() {
    if (!navigation.isFocused()) return;
    const params = mode.continueScanWithCurrentFactoryClassId ? { factoryClassId } : {};
    navigation.reset({ index: 0, routes: [{ name: 'CodeScanner', params }] });
  }

  const { isSaving, pressSave } = useSave<InstockSaveResult>({
    staysOpen: true,
    async send(apiToken) {
      const draft = await screen.readDraft();
      const issues = isStored() ? [] : instockIssues(draft, flags, t);
      if (issues.length > 0) {
        tellShortly(issues.join('\n'));
        return null;
      }
      const { result, isAsShown, isSent } = await save(draft, apiToken);
      if (result.status === 1) {
        setSaved(result);
        if (isAsShown) screen.showSaved();
        // What is stored is an earlier state of the draft: the user sees which.
        else if (navigation.isFocused()) void open('detail', result);
        return isSent ? result : null;
      }
      tellShortly(result.info || t('instock_save_failed'));
      if (result.status === IS_IN_ALREADY) {
        await new Promise(resolve => setTimeout(resolve, REASON_SHOWS));
        scanNext();
      }
      return null;
    },
    onSaved() {
      // What the server has created with it; nobody waits for it.
      syncDataWithServer().catch(() => {});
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
