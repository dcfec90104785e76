import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import type { CompleteRow, CompleteSource } from '#/data/autoCompleteSources';
import { AutoComplete, type AutoCompleteHandle } from '#/ui/autocomplete/AutoComplete';
import type { RevealTarget } from '#/ui/keyboard/revealFocusedInput';
import type { InputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { wideTableStyles } from './WideTable';

const ONE_LINE = 40;

interface Props {
  /** Fields of one key share their suggestions. */
  formKey: string;
  label: string;
  value: string;
  placeholder?: string;
  readOnly?: boolean;
  fetchDataApi: CompleteSource;
  /** A suggestion, or without an `id` the text that was typed. */
  onValueChange: (option: CompleteRow) => void;
  /** For `reveal` of the form around it, with room for the suggestions. */
  onFocus: (cell: RevealTarget) => void;
  onBlur: () => void;
  keyboard?: InputKeyboard['field'];
  /** Stands below the suggestions. */
  children: ReactNode;
}

/**
 * A table's cell whose text is looked up. A form has hundreds of them: until it is pressed a cell is a text alone, which
 * also shows a long name whole.
 */
export function TableAutoComplete(props: Props) {
  const cell = useRef<View>(null);
  const [editedHeight, setEditedHeight] = useState<number>();
  if (editedHeight !== undefined) {
    return <EditedCell {...props} height={editedHeight} onLeave={() => setEditedHeight(undefined)} />;
  }
  const { label, value, placeholder = '', readOnly = false } = props;
  return (
    <Pressable
      ref={cell}
      isField={true}
      accessibilityRole="combobox"
      accessibilityLabel={label}
      accessibilityValue={{ text: value }}
      disabled={readOnly}
      onPress={() => cell.current?.measure((_x, _y, _width, height) => setEditedHeight(height))}
      style={styles.cell}
    >
      <Text style={[wideTableStyles.text, value === '' && styles.placeholder]}>{value || placeholder}</Text>
    </Pressable>
  );
}

/** As high as the text was, so that the table stands still. */
function EditedCell({ height, onLeave, ...props }: Props & { height: number; onLeave: () => void }) {
  const cell = useRef<View>(null);
  const field = useRef<AutoCompleteHandle>(null);
  const { keyboard } = props;
  useEffect(() => field.current?.focus(), []);
  return (
    <View ref={cell} collapsable={false} style={[styles.edited, { height }]}>
      <AutoComplete
        ref={field}
        formKey={props.formKey}
        accessibilityLabel={props.label}
        placeholder={props.placeholder}
        value={props.value}
        fetchDataApi={props.fetchDataApi}
        onValueChange={props.onValueChange}
        blurReturn={true}
        debounce={true}
        allowClear={false}
        multiline={height > ONE_LINE}
        maxDropdownHeight={210}
        keyboardType={keyboard?.keyboardType}
        inputContainerStyle={styles.field}
        inputStyle={styles.input}
        onInputFocus={() => {
          keyboard?.onInputFocus();
          props.onFocus(cell);
        }}
        onInputBlur={() => {
          keyboard?.onInputBlur();
          props.onBlur();
          onLeave();
        }}
      >
        {props.children}
      </AutoComplete>
    </View>
  );
}

const styles = StyleSheet.create({
  cell: { flexGrow: 1, alignSelf: 'stretch', minHeight: 36, justifyContent: 'center' },
  placeholder: { color: normalColors.placeholderGray },
  edited: { alignSelf: 'stretch' },
  field: { paddingLeft: 0 },
  input: { paddingHorizontal: 0, paddingVertical: 2, fontSize: 14, textAlign: 'center' },
});
