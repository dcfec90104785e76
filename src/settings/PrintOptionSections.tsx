/*
 * Turns the print settings schema into rows, section by section. The schema is first filtered by
 * the current local and account values, so a change of one setting can make others appear or
 * vanish. Each remaining item becomes an OptionRow, which picks its control by the item's kind and
 * hands changes back through the functions in choices. Nothing is kept here: values come in with
 * settings, and a change shows once new settings arrive.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Switch } from '#/ui/Switch';
import { PrinterRow } from './LocalSettings';
import { BRIDGE_PRINTING, salePrinterName } from './localPrintConfig';
import { itemSummary, schemaValueOptionsToPickerOptions } from './printPickerOptions';
import { filterVisiblePrintSettingSections, itemValue, type PrintSettingItem } from './printSettingSchema';
import type { PrintSettings } from './printSettings';
import { RadioChoices } from './RadioChoices';
import { SectionHead } from './SectionHead';
import { ChoiceRow, SettingRow } from './SettingRow';
import type { PrintChoices } from './usePrintChoices';

interface Props {
  settings: PrintSettings;
  choices: PrintChoices;
}

/** What the account prints, as its server describes it. */
export function PrintOptionSections({ settings, choices }: Props) {
  const t = useTranslate();
  // setItemValue and openItemPicker are handed to each row as they are. Wrapped in new functions
  // here, they would differ at each drawing, and the memo around OptionRow would no longer hold
  // any row back.
  const { scanning, scanPrinters, setItemValue, openItemPicker } = choices;
  const { schema, local, values } = settings;
  // With method '3' the jobs go over a bridge, so there is no printer to select and its row is
  // left out; '1' and '2' show it. The row also needs the section id 'sale_print_settings', so a
  // schema with another id goes without it.
  const hasPrinters = local.print_method !== BRIDGE_PRINTING;
  return filterVisiblePrintSettingSections(schema, local, values).map(section => (
    <View key={section.id}>
      <SectionHead title={section.titleKey} />
      {section.id === 'sale_print_settings' && hasPrinters && (
        <PrinterRow
          label={`${t('sales')}-${t('Select printer')}`}
          printer={salePrinterName(local)}
          isScanning={scanning === 'sale'}
          onPress={() => scanPrinters('sale')}
        />
      )}
      {section.items.map((item, at) => (
        <OptionRow
          key={item.id}
          item={item}
          value={itemValue(item, local, values)}
          summary={itemSummary(item, local, values, t)}
          isLast={at === section.items.length - 1}
          setItemValue={setItemValue}
          openItemPicker={openItemPicker}
        />
      ))}
    </View>
  ));
}

/**
 * Value and summary are worked out by the parent and come in as texts. Equal texts compare as
 * equal, so a row whose own setting hasn't changed isn't redrawn on their account.
 */
interface OptionRowProps extends Pick<PrintChoices, 'setItemValue' | 'openItemPicker'> {
  item: PrintSettingItem;
  value: string;
  summary: string;
  isLast: boolean;
}

/** Kept while the others change: the whole list would be drawn late after a tap. */
const OptionRow = memo(function OptionRow({ item, value, summary, isLast, ...choices }: OptionRowProps) {
  const t = useTranslate();
  const { setItemValue, openItemPicker } = choices;
  // An item's own title wins. A missing or an empty one falls back to the key.
  const label = item.title || item.titleKey;

  if (item.control === 'radio') {
    // Picker options name their value "key", while RadioChoices wants "value", hence the renaming.
    const options = schemaValueOptionsToPickerOptions(item.options, t).map(option => ({
      value: option.key,
      label: option.label,
    }));
    return (
      <SettingRow label={label} wideLabel={true} isLast={isLast}>
        <RadioChoices options={options} value={value} onChoose={next => setItemValue(item, next)} />
      </SettingRow>
    );
  }
  // A switch is stored as the text '1' or '0'. Whatever isn't exactly '1' shows as off, an empty
  // text included.
  if (item.control === 'switch') {
    return (
      <SettingRow label={label} wideLabel={true} isLast={isLast}>
        <Switch
          accessibilityLabel={t(label)}
          checked={value === '1'}
          onChange={isOn => setItemValue(item, isOn ? '1' : '0')}
        />
      </SettingRow>
    );
  }
  // Each other kind of control, such as singleSelect and multiSelect, shows its summary and opens
  // the picker, where the change is made.
  return <ChoiceRow label={label} isLast={isLast} value={summary} onPress={() => openItemPicker(item)} />;
});
