import type { ReactNode } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import type { CompleteSource } from '#/data/autoCompleteSources';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { useCompletionRows } from '#/ui/autocomplete/useCompletionRows';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { CalendarIcon } from '#/ui/icons/CalendarIcon';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TextInput } from '#/ui/input/TextInput';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { Text } from '#/ui/Text';
import { formatDecimalInput } from '#/utils/numberText';
import { textOf } from '#/utils/textOf';
import {
  getStorageCurrencyComplete,
  getStorageLogisticsComplete,
  getStorageWarehouseComplete,
} from '../storageLookups';
import type { StorageEditForm } from './storageEditForm';
import type { StorageOption } from './storageEditLine';

interface Props {
  form: StorageEditForm;
  change: (changes: Partial<StorageEditForm>) => void;
  scroll: Pick<FormScroll, 'textField' | 'searchField'>;
  isEdit: boolean;
  onPickDate: () => void;
}

/** What a stock-in has beside its products. */
export function StorageEditFields({ form, change, scroll, isEdit, onPickDate }: Props) {
  return (
    <>
      {isEdit && (
        <FormRow label="入库单号">
          <Text style={formStyles.text}>{form.instockNo || '-'}</Text>
        </FormRow>
      )}
      <FormRow label="收货单号">
        <TextInput
          accessibilityLabel="收货单号"
          value={form.containerNo}
          onChangeText={containerNo => change({ containerNo })}
          scrollRequest={scroll.textField('containerNo')}
          style={formStyles.input}
        />
      </FormRow>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="入库日期"
        onPress={() => {
          Keyboard.dismiss();
          onPickDate();
        }}
      >
        <FormRow label="入库日期">
          <Text style={formStyles.text}>{form.realArriveDate}</Text>
          <CalendarIcon width={18} height={18} />
        </FormRow>
      </Pressable>
      <SearchRow
        label="仓库"
        option={form.warehouse}
        fetchOptions={getStorageWarehouseComplete}
        onChange={warehouse => change({ warehouse })}
        scroll={scroll}
      />
      <SearchRow
        label="物流公司"
        option={form.logistics}
        fetchOptions={getStorageLogisticsComplete}
        onChange={logistics => change({ logistics })}
        scroll={scroll}
      />
      <FormRow label="运费">
        <TextInput
          accessibilityLabel="运费"
          keyboardType="decimal-pad"
          value={form.deliveryFee}
          onChangeText={text => change({ deliveryFee: formatDecimalInput(text) })}
          scrollRequest={scroll.textField('deliveryFee')}
          style={formStyles.input}
        />
      </FormRow>
      <CurrencyRow
        currency={form.freightCurrency}
        onChange={freightCurrency => change({ freightCurrency })}
      />
      <FormRow label="注意事项">
        <TextInput
          accessibilityLabel="注意事项"
          multiline={true}
          value={form.comments}
          onChangeText={comments => change({ comments })}
          scrollRequest={scroll.textField('comments')}
          style={[formStyles.input, styles.comments]}
        />
      </FormRow>
    </>
  );
}

interface SearchRowProps {
  label: string;
  option: StorageOption;
  fetchOptions: CompleteSource;
  onChange: (option: StorageOption) => void;
  scroll: Props['scroll'];
}

/** What is typed but not chosen has no id. */
function SearchRow({ label, option, fetchOptions, onChange, scroll }: SearchRowProps) {
  return (
    <FormRow label={label}>
      <View style={formStyles.searchField}>
        <AutoComplete
          {...scroll.searchField(label)}
          formKey={`storage-${label}`}
          accessibilityLabel={label}
          value={option.value}
          fetchDataApi={fetchOptions}
          onValueChange={({ id, value }) => onChange({ id: textOf(id), value })}
          blurReturn={true}
          needSearchIcon={true}
          inputStyle={formStyles.searchText}
        />
      </View>
    </FormRow>
  );
}

interface CurrencyRowProps {
  currency: StorageOption;
  onChange: (currency: StorageOption) => void;
}

/** All currencies at once: there are few. */
function CurrencyRow({ currency, onChange }: CurrencyRowProps): ReactNode {
  const { rows = [] } = useCompletionRows({
    kind: 'AutoComplete',
    fetchDataApi: getStorageCurrencyComplete,
    formKey: 'storage-currency',
    where: '',
    extra: '',
    term: '',
    open: true,
    cache: true,
  });
  return (
    <PortalCustomDropdown
      actions={rows.map(({ id, value }) => ({ key: textOf(id), label: value }))}
      modelValue={currency.id}
      accessibilityLabel="运费币种"
      disabled={rows.length === 0}
      onSelect={({ key, label }) => onChange({ id: key, value: label })}
    >
      <FormRow label="运费币种">
        <Text style={formStyles.text}>{currency.value}</Text>
        <ChevronDownIcon />
      </FormRow>
    </PortalCustomDropdown>
  );
}

const styles = StyleSheet.create({ comments: { height: 72, paddingVertical: 12, textAlignVertical: 'top' } });
