import { useEffect, useRef } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { measurePlace } from '#/ui/anchored/useAnchorFrame';
import {
  PortalFastAutoComplete,
  type PortalFastAutoCompleteHandle,
} from '#/ui/autocomplete/PortalFastAutoComplete';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { InputKeyboardToolbar } from '#/ui/keyboard/InputKeyboardToolbar';
import { useInputKeyboard } from '#/ui/keyboard/useInputKeyboard';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import { useAssociationFieldScroll } from './associationFieldScroll';
import type { MappingChoice } from './mappingPropagation';
import { usePressed } from './usePressed';

interface Props {
  /** Tells the field apart from all others, also from those that search elsewhere. */
  id: string;
  /** What it says, for those who can't see the line. */
  label: string;
  value: string;
  placeholder: string;
  fetchDataApi: FetchCompletions;
  /** What was found may serve for a while. */
  cache?: boolean;
  /** With the keyboard of a product search. */
  isProductNo?: boolean;
  onChoose: (choice: MappingChoice, option: CompleteRow) => void;
  /** Stands below what was found. */
  addLabel?: string;
  onAdd?: (text: string) => void;
  style?: StyleProp<ViewStyle>;
}

/** Between the list's upper edge and a field that was brought there. */
const AIR = 4;

/**
 * What something of the supplier's is here. A list has thousands of these: until it is pressed a field is a text alone.
 */
export function AssociationField(props: Props) {
  const { id, label, value, placeholder } = props;
  const [isPressed, setPressed] = usePressed(id);
  if (isPressed) return <PressedField key={id} {...props} onRest={() => setPressed(false)} />;
  return (
    <Pressable
      isField={true}
      accessibilityRole="combobox"
      accessibilityLabel={label}
      accessibilityValue={{ text: value }}
      onPress={() => setPressed(true)}
      style={[styles.box, props.style]}
    >
      <Text numberOfLines={1} style={[styles.text, value === '' && styles.placeholder]}>
        {value || placeholder}
      </Text>
      <SearchIcon />
    </Pressable>
  );
}

function PressedField({ onRest, onAdd, onChoose, ...props }: Props & { onRest: () => void }) {
  const { id, value, isProductNo = false } = props;
  const box = useRef<View>(null);
  const field = useRef<PortalFastAutoCompleteHandle>(null);
  const keyboard = useInputKeyboard({ enabled: isProductNo });
  const { onInputFocus, onInputBlur, ...place } = useAssociationFieldScroll().floatingField(id);
  useEffect(() => field.current?.focus(), []);
  return (
    <View ref={box} collapsable={false} style={[styles.box, props.style]}>
      <View style={styles.field}>
        <PortalFastAutoComplete
          ref={field}
          formKey={id}
          validationLabel={props.label}
          placeholder={props.placeholder}
          value={value}
          fetchDataApi={props.fetchDataApi}
          cache={props.cache ?? false}
          blurReturn={true}
          // Else the focus would come before the input.
          alwaysRenderInput={true}
          needSearchIcon={true}
          inputContainerStyle={styles.inner}
          inputStyle={styles.input}
          keyboardType={keyboard.field.keyboardType}
          onValueChange={option => onChoose({ id: textOf(option.id), name: textOf(option.value) }, option)}
          onSelect={onRest}
          dropdownFooterLabel={onAdd && `+ ${props.addLabel}`}
          onDropdownFooterPress={
            onAdd &&
            (text => {
              // The row doesn't hold the typed text, so it mustn't go on showing.
              onRest();
              onAdd(text || value);
            })
          }
          {...place}
          onInputFocus={options => {
            keyboard.field.onInputFocus();
            onInputFocus(options, callback =>
              measurePlace(box.current, (x, y, width, height) => callback(x, y - AIR, width, height + AIR)),
            );
          }}
          onInputBlur={() => {
            keyboard.field.onInputBlur();
            onInputBlur();
          }}
        />
      </View>
      {isProductNo && <InputKeyboardToolbar keyboard={keyboard} portal={true} />}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    width: '50%',
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    height: 40,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  text: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  placeholder: { color: normalColors.placeholderGray },
  field: { flex: 1 },
  inner: { paddingLeft: 0 },
  input: { paddingHorizontal: 0, fontSize: 15 },
});
