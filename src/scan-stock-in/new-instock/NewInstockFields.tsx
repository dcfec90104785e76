import type { ReactNode } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import {
  getClothInstockWarehouseComplete,
  getInstockLogisticsComplete,
  getInstockWarehouseComplete,
  type InstockLookupOption,
} from '#/import-association/instockLookups';
import type { InstockModeConfig } from '#/import-association/instockModes';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { CalendarIcon } from '#/ui/icons/CalendarIcon';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TextInput } from '#/ui/input/TextInput';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatDecimalInput } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import type { CurrencyOptions } from './instockCurrencies';
import type { InstockDraft } from './instockDraft';
import type { HeaderFlags, WarehouseAccess } from './newInstockSettings';
import { WarningMark } from './WarningMark';

interface Props {
  draft: InstockDraft;
  change: (changes: Partial<InstockDraft>) => void;
  flags: HeaderFlags;
  currencies: CurrencyOptions;
  /** Of the goods. */
  currency: InstockLookupOption;
  warehouses: InstockModeConfig['warehouseAutocompleteDataSource'];
  access: WarehouseAccess;
  scroll: Pick<FormScroll, 'textField' | 'searchField'>;
  onPickDate: () => void;
  /** While another warehouse is being typed. */
  onWarehouseFocus: (isFocused: boolean) => void;
}

const LONGEST_LABEL = 13;

/** What a stock-in has beside its goods. */
export function NewInstockFields({ draft, change, flags, currencies, currency, scroll, ...props }: Props) {
  const { userId, multiStorage } = props.access;
  const t = useTranslate();
  return (
    <>
      <View style={styles.notice}>
        <Text style={styles.noticeText}>{noticePrefix(t)}</Text>
        <WarningMark />
        <Text style={styles.noticeText}>{t('instock_notice_suffix')}</Text>
      </View>
      <FieldRow label="supplier2">
        <Text style={styles.text}>{draft.supplier.comp_name}</Text>
      </FieldRow>
      {flags.showCurrency && (
        <CurrencyChoice
          label="Currency"
          options={currencies.goods}
          currencyId={draft.currencyId}
          onChange={currencyId => change({ currencyId })}
        >
          <FieldRow label="Currency" required={true}>
            <Text style={[styles.text, currency.value === '' && formStyles.placeholder]}>
              {currency.value || t('Currency')}
            </Text>
            <ChevronDownIcon />
          </FieldRow>
        </CurrencyChoice>
      )}
      <FieldRow label="Receipt No.">
        <TextInput
          accessibilityLabel={t('Receipt No.')}
          selectTextOnFocus={true}
          value={draft.receiptNo}
          onChangeText={receiptNo => change({ receiptNo })}
          scrollRequest={scroll.textField('receiptNo')}
          style={styles.input}
        />
      </FieldRow>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('Date of storage')}
        onPress={() => {
          Keyboard.dismiss();
          props.onPickDate();
        }}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <FieldRow label="Date of storage" required={true}>
          <Text style={styles.text}>{draft.instockDate}</Text>
          <CalendarIcon width={18} height={18} />
        </FieldRow>
      </Pressable>
      {flags.requireWarehouse && (
        <SearchRow
          label="warehouse"
          required={true}
          formKey={`new_instock_warehouse_${draft.factoryClassId}_${userId}_${multiStorage}`}
          value={draft.warehouseName}
          fetchOptions={
            props.warehouses === 'material_warehouse'
              ? getClothInstockWarehouseComplete
              : query => getInstockWarehouseComplete({ ...query, userId, multiStorage })
          }
          onChange={(warehouseId, warehouseName) => change({ warehouseId, warehouseName })}
          onFocusChange={props.onWarehouseFocus}
          scroll={scroll}
        />
      )}
      {flags.showLogistics && (
        <SearchRow
          label="Logistics company"
          required={flags.requireLogistics}
          formKey="new_instock_logistics"
          value={draft.logisticsName}
          fetchOptions={getInstockLogisticsComplete}
          onChange={(logisticsId, logisticsName) => change({ logisticsId, logisticsName })}
          scroll={scroll}
        />
      )}
      {flags.requireLogistics && (
        <FreightRow
          draft={draft}
          change={change}
          options={currencies.freight}
          canChoose={flags.showCurrencySelect}
          scroll={scroll}
        />
      )}
    </>
  );
}

interface FieldRowProps {
  label: string;
  required?: boolean;
  children: ReactNode;
}

/** Only the mark of a required field makes a long label too long. */
function FieldRow({ label, required = false, children }: FieldRowProps) {
  return (
    <FormRow label={label} required={required} longestLabel={required ? LONGEST_LABEL : undefined}>
      {children}
    </FormRow>
  );
}

interface SearchRowProps {
  label: string;
  required: boolean;
  formKey: string;
  value: string;
  fetchOptions: FetchCompletions;
  /** Both are empty for what was typed and isn't there. */
  onChange: (id: string, name: string) => void;
  onFocusChange?: (isFocused: boolean) => void;
  scroll: Props['scroll'];
}

function SearchRow({ label, required, onChange, onFocusChange, scroll, ...field }: SearchRowProps) {
  const t = useTranslate();
  const { onInputFocus, onInputBlur, ...place } = scroll.searchField(label);
  return (
    <FieldRow label={label} required={required}>
      <View style={formStyles.searchField}>
        <AutoComplete
          {...place}
          formKey={field.formKey}
          accessibilityLabel={t(label)}
          value={field.value}
          fetchDataApi={field.fetchOptions}
          cache={false}
          onValueChange={({ id, value }) => onChange(textOf(id), value)}
          needSearchIcon={true}
          inputContainerStyle={styles.search}
          inputStyle={styles.searchText}
          onInputFocus={() => {
            onInputFocus();
            onFocusChange?.(true);
          }}
          onInputBlur={() => {
            onInputBlur();
            onFocusChange?.(false);
          }}
        />
      </View>
    </FieldRow>
  );
}

interface FreightRowProps extends Pick<Props, 'draft' | 'change' | 'scroll'> {
  options: readonly InstockLookupOption[];
  canChoose: boolean;
}

function FreightRow({ draft, change, options, canChoose, scroll }: FreightRowProps) {
  const t = useTranslate();
  const currency = options.find(({ id }) => id === draft.freightCurrencyId);
  return (
    <FieldRow label="Freight" required={true}>
      <TextInput
        accessibilityLabel={t('Freight')}
        placeholder={t('Sum')}
        placeholderTextColor={normalColors.placeholderGray}
        keyboardType="decimal-pad"
        selectTextOnFocus={true}
        value={draft.freightAmount}
        onChangeText={text => change({ freightAmount: formatDecimalInput(text) })}
        scrollRequest={scroll.textField('freight')}
        style={styles.input}
      />
      {canChoose ? (
        <CurrencyChoice
          label="Freight currency"
          options={options}
          currencyId={draft.freightCurrencyId}
          onChange={freightCurrencyId => change({ freightCurrencyId })}
        >
          <View style={styles.freightCurrency}>
            <Text style={!currency && formStyles.placeholder}>{currency?.value ?? t('Currency')}</Text>
            <ChevronDownIcon />
          </View>
        </CurrencyChoice>
      ) : (
        <Text style={formStyles.unit}>{currency?.value}</Text>
      )}
    </FieldRow>
  );
}

interface CurrencyChoiceProps {
  label: string;
  options: readonly InstockLookupOption[];
  currencyId: string;
  onChange: (currencyId: string) => void;
  children: ReactNode;
}

function CurrencyChoice({ label, options, currencyId, onChange, children }: CurrencyChoiceProps) {
  const t = useTranslate();
  return (
    <PortalCustomDropdown
      accessibilityLabel={t(label)}
      actions={options.map(({ id, value }) => ({ key: id, label: value }))}
      modelValue={currencyId}
      disabled={options.length === 0}
      onSelect={({ key }) => onChange(key)}
    >
      {children}
    </PortalCustomDropdown>
  );
}

/** Chinese names the mark with a word on either side. It takes `t`, which is another one for each language. */
function noticePrefix(_translate: typeof t): string {
  return /^zh/i.test(appLang.getLocale()) ? '带' : '';
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    backgroundColor: '#FFF5EA',
  },
  noticeText: { flexShrink: 1, fontSize: 13, color: '#C25B00' },
  text: { flex: 1, fontSize: 15, textAlign: 'right', color: normalColors.emphasis },
  input: {
    flex: 1,
    minWidth: 0,
    height: 44,
    padding: 0,
    fontSize: 15,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
  /** As high as the row: what is brought to the top of the list stays whole. */
  search: { height: 46 },
  searchText: { paddingLeft: 0, paddingRight: 6, fontSize: 15, textAlign: 'right' },
  freightCurrency: { flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 44 },
  pressed: { opacity: 0.8 },
});
