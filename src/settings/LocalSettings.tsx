/*
 * Draws the part of the print settings that belongs to the device. The page's form owns the
 * values: each row shows a piece of `form.settings.local` and reports changes through the form's
 * setters, so nothing is stored here. The print method decides the middle of the section, which is
 * either the bridge panel or the rows for default user, printer address and printer. Fields ask
 * `reveal` to scroll them clear of the keyboard when they gain focus.
 */
import { useRef } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { ownTouches } from '#/ui/anchored/ownTouches';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { formStyles } from '#/ui/form/formStyles';
import { TextInput } from '#/ui/input/TextInput';
import type { RevealActions } from '#/ui/keyboard/revealFocusedInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { BRIDGE_PRINTING, PRINT_FONT_SIZE_OPTIONS, PRINT_METHOD_OPTIONS } from './localPrintConfig';
import { PrintBridgePanel } from './PrintBridgePanel';
import { PrintHelp } from './PrintHelp';
import { searchDefaultPrintUsers } from './printSettingServices';
import { RadioChoices } from './RadioChoices';
import { SectionHead } from './SectionHead';
import { ChoiceRow, SettingRow } from './SettingRow';
import { settingStyles as styles } from './settingStyles';
import type { PrintBridges } from './usePrintBridges';
import type { PrintChoices } from './usePrintChoices';
import type { PrintSettingsForm } from './usePrintSettings';

interface Props {
  form: PrintSettingsForm;
  choices: PrintChoices;
  bridges: PrintBridges;
  /** Brings a field clear of the keyboard. */
  reveal: RevealActions['reveal'];
}

/** What this device prints with. */
export function LocalSettings({ form, choices, bridges, reveal }: Props) {
  const t = useTranslate();
  const { setLocalValue, changePrinterIp, commitPrinterIp } = form;
  const { local } = form.settings;
  const { scanning, scanPrinters } = choices;
  // Derived at each render from the chosen method, so picking another radio button swaps the rows
  // below at once, before anything is saved.
  const usesBridge = local.print_method === BRIDGE_PRINTING;
  // The options hold label keys, not texts. Translating them during the render lets the labels
  // follow a change of language, while the stored value stays independent of it.
  const translated = (options: typeof PRINT_METHOD_OPTIONS) =>
    options.map(({ value, labelKey }) => ({ value, label: t(labelKey) }));

  // The method row counts as last when the bridge is used, because a remark follows it instead of
  // another row. The font size applies to both ways of printing and therefore stands outside the
  // condition.
  return (
    <View>
      <SectionHead title="Local settings">
        <PrintHelp />
      </SectionHead>
      <SettingRow label="Print_method" wideLabel={true} isLast={usesBridge}>
        <RadioChoices
          options={translated(PRINT_METHOD_OPTIONS)}
          value={local.print_method}
          onChoose={method => setLocalValue('print_method', method)}
        />
      </SettingRow>
      {usesBridge && <Text style={styles.remark}>{t('mac_unavailable')}</Text>}
      {usesBridge ? (
        <PrintBridgePanel bridges={bridges} local={local} />
      ) : (
        <>
          <DefaultUserRow name={local.default_user_name} setLocalValue={setLocalValue} reveal={reveal} />
          <PrinterIpRow
            address={local.printer_ip}
            onChange={changePrinterIp}
            onLeave={commitPrinterIp}
            reveal={reveal}
          />
          <PrinterRow
            label="Select printer"
            printer={local.select_printer_name}
            isScanning={scanning === 'local'}
            onPress={() => scanPrinters('local')}
          />
        </>
      )}
      <SettingRow label="font_size" wideLabel={true} isLast={true}>
        <RadioChoices
          options={translated(PRINT_FONT_SIZE_OPTIONS)}
          value={local.print_font_size}
          onChoose={size => setLocalValue('print_font_size', size)}
        />
      </SettingRow>
    </View>
  );
}

interface PrinterRowProps {
  label: string;
  printer: string;
  isScanning: boolean;
  onPress: () => void;
}

/** Looking for printers takes its time. */
export function PrinterRow({ label, printer, isScanning, onPress }: PrinterRowProps) {
  // The spinner takes the place of the row's mark while a scan runs. The press handler stays
  // attached meanwhile, so what a second press does is up to the caller's `onPress`.
  return (
    <ChoiceRow
      label={label}
      value={printer}
      mark={isScanning ? <ActivityIndicator size="small" color={normalColors.themePrimary} /> : undefined}
      onPress={onPress}
    />
  );
}

/**
 * Serves twice: as the greatest height of the dropdown and as the space that `reveal` keeps free
 * below the field. If the two differed, the open list could end up behind the keyboard.
 */
const LIST_HEIGHT = 220;

interface DefaultUserRowProps extends Pick<PrintSettingsForm, 'setLocalValue'>, Pick<Props, 'reveal'> {
  name: string;
}

function DefaultUserRow({ name, setLocalValue, reveal }: DefaultUserRowProps) {
  const t = useTranslate();
  // `reveal` gets this ref to find the field. `collapsable={false}` is needed because Android may
  // otherwise flatten the wrapper away, and there would be no native view to measure.
  const field = useRef<View>(null);
  // Id and name change together, so an old id can't remain beside a new name. With user 7 picked,
  // typing "Ann" stores the id '' and the name "Ann"; picking a suggestion then stores both of its
  // values.
  const setUser = (id: string, text: string) => {
    setLocalValue('default_user_id', id);
    setLocalValue('default_user_name', text);
  };
  return (
    <SettingRow label="defaultUser">
      {/* Any other touch on the page sends the keyboard away. */}
      <View ref={field} collapsable={false} style={formStyles.searchField} {...ownTouches}>
        <AutoComplete
          formKey="print_default_user"
          value={name}
          accessibilityLabel={t('defaultUser')}
          placeholder={t('defaultUser')}
          fetchDataApi={searchUsers}
          cache={false}
          debounce={true}
          blurReturn={true}
          needSearchIcon={true}
          maxDropdownHeight={LIST_HEIGHT}
          // Only a picked user has an id.
          onInputChange={text => setUser('', text)}
          onValueChange={({ id, value }) => setUser(String(id), value)}
          onInputFocus={() => reveal(field, { bottomOffset: LIST_HEIGHT })}
          inputStyle={[formStyles.searchText, styles.fieldText]}
        />
      </View>
    </SettingRow>
  );
}

/**
 * Stands outside the component so that the field gets the same function at each render. A failed
 * search isn't caught here; the rejection goes on to the field.
 */
async function searchUsers({ term }: { term?: string }) {
  const users = await searchDefaultPrintUsers(term);
  // A user without an id is given the name as id, so { id: '', name: 'Ann' } becomes { id: 'Ann',
  // value: 'Ann' }. A picked user with a name therefore has an id that isn't empty, which sets it
  // apart from typed text.
  return users.map(({ id, name }) => ({ id: id || name, value: name }));
}

interface PrinterIpRowProps extends Pick<Props, 'reveal'> {
  address: string;
  onChange: (text: string) => void;
  onLeave: () => void;
}

/**
 * Each keystroke goes out through `onChange`, and `onLeave` follows when the field loses focus.
 * Work that needs a finished address belongs in the latter, since the text may be half typed until
 * then.
 */
function PrinterIpRow({ address, onChange, onLeave, reveal }: PrinterIpRowProps) {
  const t = useTranslate();
  const field = useRef<View>(null);
  return (
    <SettingRow label="Printer IP">
      <View ref={field} collapsable={false} style={styles.field} {...ownTouches}>
        <TextInput
          accessibilityLabel={t('Printer IP')}
          value={address}
          placeholder={t('Printer IP')}
          placeholderTextColor={normalColors.placeholderGray}
          autoCorrect={false}
          autoCapitalize="none"
          returnKeyType="done"
          onChangeText={onChange}
          onFocus={() => reveal(field)}
          onBlur={onLeave}
          style={[formStyles.input, styles.fieldText]}
        />
      </View>
    </SettingRow>
  );
}
