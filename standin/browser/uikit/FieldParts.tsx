/*
 * A page of text fields and pickers, with the state of nearly all of them held in one component.
 * The two single pickers store the whole chosen value, get its text back for display, and also
 * report the choice in the line that the page receives as told. The colours and the plain text
 * field change their own state without such a report. The last field and the toolbar share one
 * keyboard object.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import {
  type CompleteRow,
  getClientNameComplete,
  getColorNameComplete,
  getProductNoComplete,
} from '#/data/autoCompleteSources';
import { AutoComplete, type AutoCompleteValue } from '#/ui/autocomplete/AutoComplete';
import { MultiAutoComplete } from '#/ui/autocomplete/MultiAutoComplete';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { TextInput } from '#/ui/input/TextInput';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { normalColors } from '#/ui/theme';
import { SamplePage } from './Sample';

export function FieldParts() {
  const [told, setTold] = useState('');
  const [text, setText] = useState('M-26001');
  const [customer, setCustomer] = useState<AutoCompleteValue>({ id: '', value: '' });
  const [product, setProduct] = useState<AutoCompleteValue>({ id: '', value: '' });
  const [colors, setColors] = useState<CompleteRow[]>([]);
  // The Code field gets the textInput props of this object and the toolbar gets the object itself,
  // so both must come from the same hook call.
  const keyboard = useInputKeyboard();
  // A choice of { id: '7', value: 'Ana' } is told as "7: Ana". Both single pickers write here, so
  // the latest choice replaces the one before it, whichever picker made it.
  const tell = (value: AutoCompleteValue) => setTold(`${value.id}: ${value.value}`);

  return (
    <SamplePage told={told}>
      <MultiAutoComplete
        formKey="kit-colors"
        fetchDataApi={getColorNameComplete}
        value={colors}
        onValueChange={setColors}
        placeholder="Colours, several"
        updatePosition={true}
        inputContainerStyle={styles.field}
      />
      <TextInput
        value={text}
        onChangeText={setText}
        selectTextOnFocus={true}
        placeholder="Selects its text"
        prefix={<SearchIcon />}
        containerStyle={styles.field}
      />
      <AutoComplete
        formKey="kit-customer"
        fetchDataApi={getClientNameComplete}
        value={customer.value}
        onValueChange={value => {
          // State keeps id and text together although the field is handed just the text; tell
          // takes the new value as an argument because customer still holds the old one during
          // this call.
          setCustomer(value);
          tell(value);
        }}
        placeholder="Customer"
        debounce={true}
        needSearchIcon={true}
        inputContainerStyle={styles.field}
      />
      <View style={styles.gap} />
      <AutoComplete
        formKey="kit-product"
        fetchDataApi={getProductNoComplete}
        value={product.value}
        onValueChange={value => {
          setProduct(value);
          tell(value);
        }}
        blurReturn={true}
        autoHeightMode={true}
        placeholder="Product number, low on the page"
        inputContainerStyle={styles.field}
      />
      <TextInput placeholder="Code" {...keyboard.textInput} style={styles.field} />
      <InputKeyboardToolbar keyboard={keyboard} portal={true} />
    </SamplePage>
  );
}

/**
 * The gap of 260 is what puts the product picker low on the page, as its placeholder promises;
 * shrink it and the picker moves up towards the customer field.
 */
const styles = StyleSheet.create({
  field: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 10,
    borderWidth: 1,
    borderRadius: 8,
    borderColor: normalColors.placeholderGray,
  },
  gap: { height: 260 },
});
