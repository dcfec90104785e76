/*
 * Draws the rows of the payment popup: summary lines with a label and a value, and entry fields
 * for account, text and date. The rows hold no entries of their own; values come in as props and
 * edits go out through callbacks, so the parent decides what is shown next. Entry fields put their
 * validation message below themselves. Those that are typed into also hand their own view to
 * `onFocus`, so that the parent can scroll it clear of the keyboard.
 */
import { type ReactNode, type RefObject, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { FieldErrorTip } from '#/order/form/FieldErrorTip';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import type { FetchCompletions } from '#/ui/autocomplete/useCompletionRows';
import { CalendarIcon } from '#/ui/icons/CalendarIcon';
import { ChevronDownIcon } from '#/ui/icons/ChevronDownIcon';
import { TextInput, type TextInputProps } from '#/ui/input/TextInput';
import type { RevealFocusedInputOptions } from '#/ui/keyboard/revealFocusedInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import type { BankOption } from './paymentRecords';

/** The rows that the payment popup is made of. */

export const DROPDOWN_HEIGHT = 220;

/** With the row's main line, which is to stay clear of the keyboard. */
export type FocusRow = (row: RefObject<View | null>, options?: RevealFocusedInputOptions) => void;

interface SummaryProps {
  label: ReactNode;
  value?: string;
  /** Draws the value in red. */
  danger?: boolean;
  /** Stands before the value. */
  children?: ReactNode;
  onPress?: () => void;
}

/**
 * A text label gets the standard style, while any other node is drawn as it is, which leaves room
 * for `PaymentRecordsSummaryLabel`. An undefined `value` draws no text at all, so an input passed
 * as `children` can take the whole end of the row.
 */
export function PaymentSummaryRow({ label, value, danger = false, children, onPress }: SummaryProps) {
  const content = (
    <>
      {typeof label === 'string' ? <Text style={styles.label}>{label}</Text> : label}
      <View style={styles.end}>
        {children}
        {value !== undefined && <Text style={[styles.value, danger && styles.danger]}>{value}</Text>}
      </View>
    </>
  );
  // Only a row with a handler becomes a button; otherwise screen readers would announce an action
  // that does not exist.
  if (!onPress) return <View style={styles.summary}>{content}</View>;
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={styles.summary}>
      {content}
    </Pressable>
  );
}

/** An amount that is typed into a `PaymentSummaryRow`. */
export function PaymentSummaryInput(props: TextInputProps) {
  // The fixed props stand after the spread, so a caller cannot override the keyboard, the
  // selection on focus or the style.
  return (
    <TextInput {...props} keyboardType="decimal-pad" selectTextOnFocus={true} style={styles.summaryInput} />
  );
}

/**
 * The arrow points down while folded and is turned by 180 degrees when expanded. Without a `label`
 * the translated default is shown.
 */
export function PaymentRecordsSummaryLabel({ expanded, label }: { expanded: boolean; label?: string }) {
  const t = useTranslate();
  return (
    <View style={styles.foldingLabel}>
      <Text style={styles.labelText}>{label ?? t('received2')}</Text>
      <View style={expanded && styles.upwards}>
        <ChevronDownIcon width={11} height={7} color={normalColors.grayText} />
      </View>
    </View>
  );
}

interface FieldProps {
  value: string;
  placeholder: string;
  validationMessage?: string;
}

interface AccountProps extends FieldProps {
  formKey: string;
  fetchOptions: FetchCompletions;
  onInputChange: (text: string) => void;
  onSelect: (account: BankOption) => void;
  onFocus: FocusRow;
  onBlur: () => void;
  required: boolean;
  validationLabel: string;
  repositionSignal: unknown;
}

export function PaymentAccountAutocompleteRow({ value, onInputChange, onSelect, ...props }: AccountProps) {
  // One ref serves two ends: the dropdown is anchored to the whole row, and the parent scrolls to
  // it on focus. `collapsable={false}` keeps the native view on Android, where a view used only
  // for layout may be removed and could then not be measured.
  const row = useRef<View>(null);
  // Typing reports only the name through `onInputChange`, while picking an entry reports id and
  // name through `onSelect`. On focus, `bottomOffset` asks for 220 more below the row, as much as
  // the dropdown may take up at its tallest.
  return (
    <>
      <View ref={row} collapsable={false} style={styles.field}>
        <PortalFastAutoComplete
          formKey={props.formKey}
          value={value}
          placeholder={props.placeholder}
          placeholderTextColor={normalColors.grayText}
          cache={false}
          debounce={true}
          debounceDelay={150}
          fetchDataApi={props.fetchOptions}
          onInputTextChange={onInputChange}
          onValueChange={option => onInputChange(textOf(option.value))}
          onSelect={({ id, value: name }) => onSelect({ id: textOf(id), name })}
          alwaysRenderInput={true}
          selectTextOnFocus={true}
          mustMatchOption={true}
          autoSelectExactMatch={true}
          blurReturn={true}
          required={props.required}
          validationLabel={props.validationLabel}
          inputHeight={FIELD_HEIGHT}
          inputContainerStyle={styles.account}
          inputStyle={styles.accountText}
          maxDropdownHeight={DROPDOWN_HEIGHT}
          dropdownMinWidth={DROPDOWN_HEIGHT}
          dropdownOffsetY={0}
          dropdownVerticalAnchorRef={row}
          repositionSignal={props.repositionSignal}
          onInputFocus={() => props.onFocus(row, { align: 'nearest', bottomOffset: DROPDOWN_HEIGHT })}
          onInputBlur={props.onBlur}
        />
      </View>
      <FieldErrorTip align="left" message={props.validationMessage} />
    </>
  );
}

interface PlainInputProps extends FieldProps {
  onChangeText: (text: string) => void;
  onFocus: FocusRow;
  onBlur: () => void;
}

/**
 * `validationMessage` and `onFocus` are taken out so that the spread passes on just the input's
 * own props. The placeholder doubles as the accessibility label, since it is no longer visible
 * once something has been typed.
 */
export function PaymentPlainInputRow({ validationMessage, onFocus, ...input }: PlainInputProps) {
  const row = useRef<View>(null);
  return (
    <>
      <View ref={row} collapsable={false} style={styles.field}>
        <TextInput
          {...input}
          accessibilityLabel={input.placeholder}
          placeholderTextColor={normalColors.grayText}
          onFocus={() => onFocus(row, { align: 'nearest' })}
          style={styles.input}
        />
      </View>
      <FieldErrorTip align="left" message={validationMessage} />
    </>
  );
}

export function PaymentDateSelectRow({
  value,
  placeholder,
  validationMessage,
  onPress,
}: FieldProps & { onPress: () => void }) {
  // The date is not typed here: a press calls the parent, which has to supply the new `value`. An
  // empty one shows the placeholder in grey, and the label for screen readers stays the
  // placeholder either way.
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={placeholder}
        onPress={onPress}
        style={styles.field}
      >
        <Text numberOfLines={1} style={[styles.date, value === '' && styles.empty]}>
          {value || placeholder}
        </Text>
        <CalendarIcon width={14} height={14} />
      </Pressable>
      <FieldErrorTip align="left" message={validationMessage} />
    </>
  );
}

/**
 * Shared by the field styles and the autocomplete's `inputHeight`, so that the rows stay equally
 * tall. The components above read it and `styles` only when they render, after the module has
 * loaded, so both may stand below them.
 */
const FIELD_HEIGHT = 44;

/**
 * `minWidth: 0` next to `flex: 1` lets an input shrink within its row, so a long text does not
 * push its neighbours out.
 */
const styles = StyleSheet.create({
  summary: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
  label: { minWidth: 96, maxWidth: '55%', fontSize: 15, color: normalColors.grayText },
  labelText: { fontSize: 15, color: normalColors.grayText },
  foldingLabel: { minWidth: 96, flexDirection: 'row', alignItems: 'center', gap: 6 },
  upwards: { transform: [{ rotate: '180deg' }] },
  end: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end', gap: 10 },
  value: { fontSize: 16, color: normalColors.ink, textAlign: 'right' },
  danger: { color: '#D9001B' },
  summaryInput: {
    flex: 1,
    minWidth: 0,
    height: 48,
    paddingHorizontal: 0,
    paddingVertical: 0,
    fontSize: 16,
    color: normalColors.emphasis,
    textAlign: 'right',
  },
  /** Below the name of the way of paying, not its picture. */
  field: {
    minHeight: FIELD_HEIGHT,
    marginLeft: 42,
    marginRight: 14,
    flexDirection: 'row',
    alignItems: 'center',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.hairlineSeparator,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: FIELD_HEIGHT,
    paddingHorizontal: 0,
    paddingVertical: 0,
    fontSize: 15,
    color: normalColors.emphasis,
  },
  account: { paddingHorizontal: 0 },
  accountText: { paddingHorizontal: 0, fontSize: 15, color: normalColors.emphasis },
  date: { flex: 1, fontSize: 15, color: normalColors.emphasis },
  empty: { color: normalColors.grayText },
});
