/*
 * Keeps the account's list of bridges in step with the bridge number in the device's settings.
 * Entering bridge printing reads the list, and the default found there is written into the
 * settings draft. Adding and deleting go to the server at once, while the choice of a default
 * stays in the draft until the settings are saved. Callbacks read `latestSettings` and
 * `latestInfo` rather than rendered state, because both may change during a request.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { useTranslate } from '#/ui/language/useTranslate';
import { useDraftStateWithRef } from '#/ui/useDraftStateWithRef';
import { BRIDGE_PRINTING } from './localPrintConfig';
import {
  addVyPrintBridge,
  currentBridgeNo,
  defaultBridgeOf,
  deleteVyPrintBridge,
  getVyPrintBridgeInfo,
  type VyBridgeInfo,
  type VyBridgeItem,
  withBridge,
  withDefaultBridge,
  withoutBridge,
} from './printBridges';
import { copyTextToClipboard, isRefusedByHost } from './printSettingHost';
import type { PrintSettingsForm } from './usePrintSettings';

/** The account's print bridges, read whenever the device begins to print over one. */
export function usePrintBridges({ settings, latestSettings, setLocalValue }: PrintSettingsForm) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const [bridgeInfo, setBridgeInfo, latestInfo] = useDraftStateWithRef<VyBridgeInfo | undefined>(undefined);
  const [isLoading, setLoading] = useState(false);
  const loading = useRef<Promise<void>>(undefined);
  // True from before an add request until its answer arrives. A request that throws leaves it
  // true, which makes the next attempt look at the list first.
  const mayHaveAdded = useRef(false);
  const { ask, question } = useQuestion();
  const usesBridge = settings.local.print_method === BRIDGE_PRINTING;

  const current = () => currentBridgeNo(latestSettings.current.local);
  // Both fields get the bridge's number; there is no separate name.
  const keepDefault = (bridgeNo: string) => {
    setLocalValue('vy_bridge_name', bridgeNo);
    setLocalValue('vy_bridge_no', bridgeNo);
  };

  // Writes only when number or name differs, since each write also marks its key as changed by the
  // user. Without a default the settings stay as they are.
  function applyDefaultBridge(info: VyBridgeInfo): void {
    const bridgeNo = defaultBridgeOf(info, current());
    const { vy_bridge_name } = latestSettings.current.local;
    if (bridgeNo && (current() !== bridgeNo || vy_bridge_name !== bridgeNo)) keepDefault(bridgeNo);
  }

  async function readBridgeInfo(): Promise<void> {
    setLoading(true);
    // A failure becomes `undefined`, which also clears the former list, so `loadMissingBridges`
    // will read again.
    const info = await getVyPrintBridgeInfo().catch(() => undefined);
    setBridgeInfo(info);
    if (info) applyDefaultBridge(info);
    else showToast({ message: t('network_error_check_network') });
    setLoading(false);
  }

  /** Whoever asks while they are being read waits for the same answer. */
  function loadBridgeInfo(): Promise<void> {
    const reading =
      loading.current ??
      readBridgeInfo().finally(() => {
        // Runs only after the assignment below, as `finally` calls back asynchronously; the next
        // caller then starts a fresh read.
        loading.current = undefined;
      });
    loading.current = reading;
    return reading;
  }
  /** After a read that failed, or for a device that turns out to print over a bridge. */
  async function loadMissingBridges(): Promise<void> {
    // Taken from the ref, because a save calls this right after the device's record was read,
    // perhaps before the hook has rendered with it.
    const { print_method } = latestSettings.current.local;
    if (print_method === BRIDGE_PRINTING && !latestInfo.current) await loadBridgeInfo();
  }
  const open = useEffectEvent(() => void loadBridgeInfo());
  // Runs again on each switch to bridge printing, not on other changes of the settings.
  useEffect(() => {
    if (usesBridge) open();
  }, [usesBridge]);

  /** After a lost answer the account's list tells whether a bridge was added all the same. */
  async function addOnce(): Promise<VyBridgeItem[]> {
    // Example: the list held A, an add lost its answer, and the server now lists A and B. B is
    // returned and no second bridge is created. With nothing new in the list, a normal add
    // follows.
    if (mayHaveAdded.current) {
      const { list } = await getVyPrintBridgeInfo();
      mayHaveAdded.current = false;
      const known = latestInfo.current?.list.map(({ bridgeNo }) => bridgeNo) ?? [];
      const found = list.filter(({ bridgeNo }) => !known.includes(bridgeNo));
      if (found.length > 0) return found;
    }
    mayHaveAdded.current = true;
    const bridge = await addVyPrintBridge();
    mayHaveAdded.current = false;
    return bridge ? [bridge] : [];
  }

  const { pressSave: addBridge } = useSave({
    staysOpen: true,
    async send() {
      // `undefined` stands for a failed request and an empty list for an answer without a bridge;
      // the toast below tells them apart.
      const added = await addOnce().catch(() => undefined);
      if (added?.length) return { status: 1, added };
      showToast({ message: t(added ? 'request_failed' : 'network_error_check_network') });
      return null;
    },
    onSaved({ added }) {
      // The ref is read anew in each round, so that every bridge is added to the list that already
      // holds the one before.
      for (const bridge of added) setBridgeInfo(withBridge(latestInfo.current, bridge, current()));
    },
  });

  async function removeBridge(bridge: VyBridgeItem): Promise<void> {
    // `null` marks a request that failed, as distinct from an answer that says no.
    const isDeleted = await deleteVyPrintBridge(bridge.id).catch(() => null);
    if (isDeleted === null) showToast({ message: t('network_error_check_network') });
    const info = latestInfo.current;
    if (!isDeleted || !info) return;
    const next = withoutBridge(info, bridge, current());
    setBridgeInfo(next);
    // Deleting the default makes another bridge the default, and the device has to follow.
    if (next.defaultBridgeNo !== current()) keepDefault(next.defaultBridgeNo);
  }

  return {
    bridgeInfo,
    latestInfo,
    isLoading,
    /** To be drawn. */
    question,
    loadMissingBridges,
    addBridge,

    setDefaultBridge(bridgeNo: string) {
      keepDefault(bridgeNo);
      if (latestInfo.current) setBridgeInfo(withDefaultBridge(latestInfo.current, bridgeNo));
    },

    deleteBridge(bridge: VyBridgeItem) {
      Keyboard.dismiss();
      // A list that was never read counts as empty, so nothing can be deleted before the bridges
      // are known.
      const { list = [] } = latestInfo.current ?? {};
      if (list.length <= 1) showToast({ message: t('keep_at_least_one_bridge') });
      else if (bridge.id === '') showToast({ message: t('request_failed') });
      else ask(`${t('delete')} ${bridge.bridgeNo} ?`, () => removeBridge(bridge));
    },

    async copyPrintText(value: string) {
      const text = value.trim();
      if (text === '') return;
      // A call that throws, a host without a clipboard and a refusal all end in the same failure
      // text.
      const copied = await copyTextToClipboard(text).catch(() => undefined);
      const isCopied = copied?.available && !isRefusedByHost(copied.data);
      showToast({ message: isCopied ? `${text} ${t('copied_to_clipboard')}` : t('copy_failed') });
    },
  };
}

export type PrintBridges = ReturnType<typeof usePrintBridges>;
