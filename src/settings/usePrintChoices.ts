/*
 * Opens the picker sheets for printers, paper sizes, single options and tick lists, and writes the
 * choice back into the settings draft. Printers and native paper sizes need an answer from the
 * host; the rest comes from the item's schema. Each scan or item picker begins a new question,
 * which outdates the one before, and an outdated answer is dropped. After every wait the settings
 * are read again through `latestSettings`, as the user may have edited them meanwhile.
 */
import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { useAppActions } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { latestOnly } from '#/utils/latestOnly';
import { textOf } from '#/utils/textOf';
import { isValidPrinterIp } from './localPrintConfig';
import {
  getPaperPrinterName,
  nativeOptionsToPickerOptions,
  paperSizesToPickerOptions,
  schemaValueOptionsToPickerOptions,
  tickedOptions,
  tickOptionsToPickerOptions,
} from './printPickerOptions';
import { getPaperSizes, scanLanPrinters } from './printSettingHost';
import {
  getItemLocalConfigKey,
  hasOwnValue,
  itemValue,
  NATIVE_PAPER_SIZES,
  normalizePrintSettingItemCheckStatusValues,
  type PrintSettingItem,
  type PrintSettingValues,
  resolveItemOptionConfig,
} from './printSettingSchema';
import type { PrintPicker } from './usePrintPicker';
import type { PrintSettingsForm } from './usePrintSettings';

/**
 * Which of the device's two printers a scan is for.
 */
export type PrinterTarget = 'local' | 'sale';

/**
 * Name and index describe one printer and are written together, so that they can't point to
 * different ones.
 */
const printerFields = {
  local: { name: 'select_printer_name', index: 'select_printer_index' },
  sale: { name: 'sale_printer_name', index: 'sale_printer_index' },
} as const;

/** What the settings offer to choose from; printers and their paper sizes come from the host. */
export function usePrintChoices(
  { latestSettings, setLocalValue, setPcValue }: PrintSettingsForm,
  { openSinglePicker, openMultiPicker }: PrintPicker,
) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  /** A sheet that comes late must not take the place of one that was asked for since. */
  const [questions] = useState(latestOnly);
  // The printer being scanned for, or `undefined` when no scan is running.
  const [scanning, setScanning] = useState<PrinterTarget>();
  useEffect(() => questions.cancel, [questions]);

  const tell = (key: string) => showToast({ message: t(key) });
  // Also sets the scanning mark: a picker opened during a scan clears it, and a scan for the other
  // printer moves it.
  const beginQuestion = (scanned?: PrinterTarget) => {
    setScanning(scanned);
    return questions.next();
  };
  // Trimmed here too, as the field may still hold blanks that `commitPrinterIp` has not removed.
  const currentIp = () => latestSettings.current.local.printer_ip.trim();

  async function scanPrinters(target: PrinterTarget): Promise<void> {
    Keyboard.dismiss();
    const ip = currentIp();
    if (ip === '') return tell('Please input IP');
    if (!isValidPrinterIp(ip)) return tell('IP address error');
    const isCurrent = beginQuestion(target);
    const answer = await scanLanPrinters(ip).catch(() => undefined);
    // The newer question has already set the scanning mark, so an outdated scan must leave it
    // alone.
    if (!isCurrent()) return;
    setScanning(undefined);
    // Else a printer would be stored with another one's address.
    if (!answer || currentIp() !== ip) return;
    if (!answer.available) return tell('本机打印原生模块未接入');
    const options = nativeOptionsToPickerOptions(answer.data);
    if (options.length === 0) return tell('printer_not_found');
    const { name, index } = printerFields[target];
    openSinglePicker(t('Select printer'), options, latestSettings.current.local[name], key => {
      // An empty key means that nothing was chosen, and then both fields are cleared of the former
      // printer.
      const chosen = options.find(option => option.key === key);
      // The former one stays as it is when the host no longer finds it.
      if (!chosen && key !== '') return;
      setLocalValue(name, key);
      setLocalValue(index, textOf(chosen?.index));
    });
  }

  /** For a single value, of the device or of the account. */
  function setItemValue(item: PrintSettingItem, value: string): void {
    // The device's key takes precedence; an item with neither key is left unwritten.
    const localKey = getItemLocalConfigKey(item);
    if (localKey) setLocalValue(localKey, value);
    else if (item.configKey) setPcValue(item.configKey, value);
  }

  function openTicks(item: PrintSettingItem): void {
    const { values } = latestSettings.current;
    // Turns a set of values into the keys whose options count as ticked, the form in which the
    // sheet keeps its selection.
    const keysIn = (current: PrintSettingValues) =>
      tickedOptions(item, current).map(({ configKey = '' }) => configKey);
    // While the sheet is open, each tap is tried out on the values from its opening, so that
    // options bound to the tapped one follow at once. Nothing reaches the draft before the sheet
    // is confirmed.
    openMultiPicker({
      title: item.title || t(item.titleKey),
      options: tickOptionsToPickerOptions(item.options, t),
      selected: keysIn(values),
      normalizeSelected:
        item.checkStatusRelationKeys &&
        ((selected, key) =>
          keysIn(normalizePrintSettingItemCheckStatusValues(item, withTicks(item, values, selected), [key]))),
      onConfirm(selected) {
        // Compares with the values at confirmation, not at opening. Only keys that end up
        // different are set, because a set key counts as changed and is sent even when the
        // account's options are unknown.
        const former = latestSettings.current.values;
        const ticked = withTicks(item, former, selected);
        const changed = Object.keys(ticked).filter(key => ticked[key] !== former[key]);
        const next = normalizePrintSettingItemCheckStatusValues(item, ticked, changed);
        for (const [key, value] of Object.entries(next)) if (value !== former[key]) setPcValue(key, value);
      },
    });
  }

  function askPaperSizes(item: PrintSettingItem) {
    const { local } = latestSettings.current;
    return getPaperSizes({
      ip: currentIp(),
      printerName: getPaperPrinterName(getItemLocalConfigKey(item), local),
      printMethod: local.print_method,
    });
  }

  async function openItemPicker(item: PrintSettingItem): Promise<void> {
    // Begun even for lists that need no host, otherwise a scan still under way could replace the
    // sheet opened here.
    const isCurrent = beginQuestion();
    if (item.control !== 'singleSelect' || !hasOwnValue(item)) return openTicks(item);
    const { local, values } = latestSettings.current;
    const { source, options } = resolveItemOptionConfig(item, local, values);
    const isPaper = source === NATIVE_PAPER_SIZES;
    const sizes = isPaper ? await askPaperSizes(item).catch(() => undefined) : noSizes;
    // A failed request for paper sizes ends here without a sheet.
    if (!sizes || !isCurrent()) return;
    if (!sizes.available) tell('原生纸张列表未接入，当前使用配置纸张');
    // Sizes from the host win; an empty answer falls back to the options configured in the schema.
    const offered =
      sizes.data.length > 0
        ? paperSizesToPickerOptions(sizes.data)
        : schemaValueOptionsToPickerOptions(options, t);
    if (offered.length === 0) return tell(isPaper ? '未配置纸张列表' : '未配置选项');
    openSinglePicker(item.title || t(item.titleKey), offered, itemValue(item, local, values), value =>
      setItemValue(item, value),
    );
  }

  return { scanning, scanPrinters, setItemValue, openItemPicker };
}

/**
 * Stands in for the host's answer where none is needed: counted as available, it raises no toast,
 * and being empty it leads to the schema's options.
 */
const noSizes = { available: true, data: [] };

export type PrintChoices = ReturnType<typeof usePrintChoices>;

function withTicks(
  { options }: PrintSettingItem,
  values: PrintSettingValues,
  ticked: readonly string[],
): PrintSettingValues {
  // An empty array is flattened away, which drops options without a key.
  const keys = options.flatMap(({ configKey }) => configKey || []);
  // With options a and b and only b ticked, a becomes '0' and b '1'; values outside these options
  // are kept.
  return { ...values, ...Object.fromEntries(keys.map(key => [key, ticked.includes(key) ? '1' : '0'])) };
}
