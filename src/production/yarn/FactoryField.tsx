/*
 * Renders a search field for a factory, together with a button for a factory that isn't among its
 * suggestions. The text shown is the caller's `company`, so a change goes out through `onChoose`
 * and comes back as props. While the field has focus, the view around it is the target of
 * `reveal`; on blur that target is cleared.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import type { CompleteSource } from '#/data/autoCompleteSources';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { formStyles } from '#/ui/form/formStyles';
import { textOf } from '#/utils/textOf';
import { useSameFunction } from '#/utils/useSameFunction';
import { NewRecordButton } from './NewRecordButton';
import type { FieldReveal } from './ProcessPopup';
import type { OutsourcingRow } from './sendOuts';

/** Room below the field for its suggestions. */
const LIST_HEIGHT = 220;

interface Props {
  processName: string;
  company: OutsourcingRow['company'];
  placeholder?: string;
  debounce?: boolean;
  onChoose: (company: OutsourcingRow['company']) => void;
  fetchFactories: CompleteSource;
  /** Opens the host's page, with what was typed. */
  onNewFactory: (typedName: string) => void;
  reveal: FieldReveal;
}

/** The factory that a send-out goes to. */
export function FactoryField(props: Props) {
  const { processName, company, placeholder, onChoose, fetchFactories, reveal } = props;
  const field = useRef<View>(null);
  // NewRecordButton calls this only after a short delay, when the field may have handed over more
  // text. A plain closure from the press would still hold the `company.value` of its own render.
  const openNewFactory = useSameFunction(() => props.onNewFactory(company.value));
  return (
    <View ref={field} collapsable={false} style={formStyles.searchField}>
      <AutoComplete
        formKey={`${processName}公司`}
        accessibilityLabel={`${processName}公司`}
        placeholder={placeholder}
        value={company.value}
        onValueChange={({ id, value }) => onChoose({ id: textOf(id), value })}
        fetchDataApi={fetchFactories}
        blurReturn={true}
        debounce={props.debounce}
        needSearchIcon={true}
        maxDropdownHeight={LIST_HEIGHT}
        inputStyle={formStyles.searchText}
        onInputFocus={() => reveal.reveal(field, { bottomOffset: LIST_HEIGHT })}
        onInputBlur={reveal.clearActiveTarget}
      >
        <NewRecordButton label={`+新${processName}公司`} onPress={openNewFactory} />
      </AutoComplete>
    </View>
  );
}
