/*
 * Draws the fields of a stock-in that stand above its lines. The form's values are not kept here:
 * each comes in through form, and each edit goes out through change with just the field it
 * touches. The warehouse and the logistics company are searched for by text, the currency is
 * picked from a full list, and the date is left to a popup of the owner's.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { PortalCustomDropdown } from '#/ui/anchored/PortalCustomDropdown';
import { useCompletionRows } from '#/ui/autocomplete/useCompletionRows';
import { DateRow } from '#/ui/form/DateRow';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { SearchRow } from '#/ui/form/SearchRow';
import { TextRow } from '#/ui/form/TextRow';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';
import { Text } from '#/ui/Text';
import { typedDecimal } from '#/utils/numberText';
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
  /**
   * Called with the changed field alone, such as { containerNo: 'A1' }, so the owner must merge it
   * into the form and not replace the form with it.
   */
  change: (changes: Partial<StorageEditForm>) => void;
  /**
   * Ties each field to the scrolling by a name of its own. A text row takes the result as its
   * scrollRequest, while a search row has it spread over its props.
   */
  scroll: Pick<FormScroll, 'textField' | 'searchField'>;
  /**
   * Adds the row with the order's number, which can only be read; '-' stands there while the
   * number is empty.
   */
  isEdit: boolean;
  /**
   * The popup is drawn by the owner, outside the list that holds these fields, so a press here
   * only asks for it.
   */
  onPickDate: () => void;
}

/** What a stock-in has beside its products. */
export function StorageEditFields({ form, change, scroll, isEdit, onPickDate }: Props) {
  // A search row reports both an id and a text, and they are stored together so that the id can't
  // outlast the name it belongs to. The id goes through textOf because options hold it as text.
  // The freight goes through typedDecimal at each change, so the form holds its result and not the
  // raw input.
  return (
    <>
      {isEdit && (
        <FormRow label="入库单号">
          <Text style={formStyles.text}>{form.instockNo || '-'}</Text>
        </FormRow>
      )}
      <TextRow
        label="收货单号"
        value={form.containerNo}
        onChangeText={containerNo => change({ containerNo })}
        scrollRequest={scroll.textField('containerNo')}
      />
      <DateRow label="入库日期" date={form.realArriveDate} onPress={onPickDate} />
      <SearchRow
        {...scroll.searchField('warehouse')}
        label="仓库"
        formKey="storage-warehouse"
        value={form.warehouse.value}
        fetchDataApi={getStorageWarehouseComplete}
        onValueChange={({ id, value }) => change({ warehouse: { id: textOf(id), value } })}
        blurReturn={true}
      />
      <SearchRow
        {...scroll.searchField('logistics')}
        label="物流公司"
        formKey="storage-logistics"
        value={form.logistics.value}
        fetchDataApi={getStorageLogisticsComplete}
        onValueChange={({ id, value }) => change({ logistics: { id: textOf(id), value } })}
        blurReturn={true}
      />
      <TextRow
        label="运费"
        keyboardType="decimal-pad"
        value={form.deliveryFee}
        onChangeText={text => change({ deliveryFee: typedDecimal(text) })}
        scrollRequest={scroll.textField('deliveryFee')}
      />
      <CurrencyRow
        currency={form.freightCurrency}
        onChange={freightCurrency => change({ freightCurrency })}
      />
      <TextRow
        label="注意事项"
        multiline={true}
        value={form.comments}
        onChangeText={comments => change({ comments })}
        scrollRequest={scroll.textField('comments')}
        style={styles.comments}
      />
    </>
  );
}

interface CurrencyRowProps {
  /**
   * The id marks the chosen entry in the dropdown, and the value is what the row shows, so a
   * currency can be read before the list has come.
   */
  currency: StorageOption;
  onChange: (currency: StorageOption) => void;
}

/** All currencies at once: there are few. */
function CurrencyRow({ currency, onChange }: CurrencyRowProps): ReactNode {
  // Open from the start and with an empty term, so the rows are asked for without any typing.
  // Until they are there the list is empty, which keeps the dropdown disabled.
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
  // The id serves as the action's key and comes back as the option's id: picking { key: '7',
  // label: 'EUR' } yields { id: '7', value: 'EUR' }.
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

/**
 * Without 'top', Android would centre a short text in the fixed height.
 */
const styles = StyleSheet.create({ comments: { height: 72, paddingVertical: 12, textAlignVertical: 'top' } });
