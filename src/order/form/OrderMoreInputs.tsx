/*
 * Holds the two editors that stand in a row itself: free text, and a text field with a list of
 * options. Both turn what is typed into a patch by the field's `setValue`, starting from
 * `getDraft` and not from the drawn value, and send it through the page. On focus they ask the
 * page to bring the whole row into view, and on blur they report that editing has ended.
 */
import { type ReactNode, type RefObject, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMoreFieldOption, OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { TextInput } from '#/ui/input/TextInput';
import { normalColors } from '#/ui/theme';
import type { OrderMorePage } from './OrderMoreForm';
import { orderMoreValueText } from './orderMoreSections';

interface InputProps {
  field: OrderMoreFormFieldConfig;
  /**
   * The text as the order writes it.
   */
  value: string;
  placeholder: string;
  getDraft: () => OrderDraft;
  /**
   * The whole row, which is scrolled into view and which the list of options is anchored to.
   */
  row: RefObject<View | null>;
  label: string;
  page: OrderMorePage;
}

/** Typed text in a row. Each key changes the order. */
export function OrderMoreInput({ field, value, placeholder, getDraft, row, label, page }: InputProps) {
  /** While it is edited, the text stays as typed, however the order writes it. */
  const [typed, setTyped] = useState<string>();
  return (
    <TextInput
      testID={`order-more-field-${field.key}-input`}
      accessibilityLabel={label}
      value={typed ?? value}
      onChangeText={text => {
        // The field may rewrite the text, and the rewritten one is both shown and stored. So
        // '12,5' can stand there as '12.5' while the order's value already reads '12.50'.
        const next = field.normalizeInput?.(text, getDraft()) ?? text;
        // A cleared input is kept as an empty string, which `??` lets through. Only undefined
        // falls back to the order's value.
        setTyped(next);
        // Without a `setValue` an empty patch is sent, which changes nothing.
        page.onDraftChange?.(field.setValue?.(getDraft(), next) ?? {});
      }}
      onFocus={() => {
        // Fixes the text from the first moment, so a change of the order from elsewhere doesn't
        // replace it under the cursor.
        setTyped(value);
        page.onKeyboardInputFocus?.();
        page.onFieldFocus?.(row, { align: 'nearest' });
      }}
      onBlur={() => {
        setTyped(undefined);
        page.onKeyboardInputBlur?.();
        page.onFieldBlur?.();
      }}
      placeholder={placeholder}
      placeholderTextColor={normalColors.placeholderGray}
      keyboardType={field.type === 'numberInput' ? 'decimal-pad' : 'default'}
      returnKeyType="done"
      selectTextOnFocus={field.selectTextOnFocus ?? true}
      multiline={field.tall}
      textAlignVertical={field.tall ? 'top' : 'center'}
      style={[styles.input, field.tall && styles.tallInput]}
    />
  );
}

/**
 * Used both as the list's greatest height and as the room asked for below the row, which have to
 * agree for the list to fit.
 */
const LIST_HEIGHT = 220;

interface AutoCompleteProps extends InputProps {
  suffix?: ReactNode;
  /** The order has a name without an id. */
  lacksChoice: boolean;
  /**
   * Hears what the list's own validation says; the row draws it below itself.
   */
  onMessage: (message: string) => void;
}

/** A value that comes from a list. */
export function OrderMoreAutoComplete({
  field,
  value,
  placeholder,
  getDraft,
  row,
  label,
  page,
  suffix,
  lacksChoice,
  onMessage,
}: AutoCompleteProps) {
  const { executeSql } = useAppNativeChannel();
  const change = (patch: OrderDraftPatch | undefined) => page.onDraftChange?.(patch ?? {});
  // For text without a chosen option. What becomes of an earlier choice is up to the field: for a
  // carrier, typing 'Nobody' after choosing GLS empties the id and keeps the name.
  const setText = (text: string) => change(field.setValue?.(getDraft(), text));
  return (
    <PortalFastAutoComplete
      formKey={`order-more-field-${field.key}`}
      value={value}
      valueLacksChoice={lacksChoice}
      placeholder={placeholder}
      // What is offered depends on the order.
      cache={false}
      debounce={true}
      debounceDelay={150}
      fetchDataApi={({ term }) =>
        field.fetchOptions?.({ term: orderMoreValueText(term), draft: getDraft(), executeSql })
      }
      onInputTextChange={setText}
      onValueChange={option => setText(option.value)}
      onSelect={option => {
        // The component knows options by a type of its own. The cast relies on it handing back
        // what `fetchOptions` gave.
        const chosen = option as unknown as OrderMoreFieldOption;
        // Gets the whole option, so that an id and a name can be set in one patch. A field without
        // this stores the option's text as if it had been typed.
        if (field.onSelectOption) change(field.onSelectOption(getDraft(), chosen));
        else setText(option.value);
      }}
      inputEditable={!field.selectOnly}
      suffix={suffix}
      selectTextOnFocus={field.selectTextOnFocus ?? true}
      blurReturn={true}
      required={field.required}
      mustMatchOption={field.mustMatchOption}
      autoSelectExactMatch={field.autoSelectExactMatch}
      validationLabel={field.validationLabel ?? label}
      requiredMessage={field.requiredMessage}
      notFoundMessage={field.notFoundMessage}
      onValidationMessageChange={onMessage}
      // The whole row is there to be tapped.
      inputHeight={48}
      inputStyle={styles.listText}
      maxDropdownHeight={LIST_HEIGHT}
      dropdownOffsetY={0}
      dropdownVerticalAnchorRef={row}
      dropdownHorizontalAnchorRef={row}
      dropdownHorizontalInsetRight={15}
      dropdownHorizontalAlign="right"
      dropdownRevealReady={page.autocompleteDropdownRevealReady}
      repositionSignal={page.repositionSignal}
      setScrollEnabled={page.setScrollEnabled}
      onInputFocus={options => {
        page.onKeyboardInputFocus?.();
        // Above a keyboard the list has no room but what the row leaves it.
        page.onFieldFocus?.(row, options ?? { align: 'nearest', bottomOffset: LIST_HEIGHT });
      }}
      onInputBlur={() => {
        page.onKeyboardInputBlur?.();
        page.onFieldBlur?.();
      }}
    />
  );
}

const styles = StyleSheet.create({
  input: {
    flex: 1,
    minWidth: 0,
    height: 48,
    paddingVertical: 0,
    fontSize: 16,
    color: normalColors.emphasis,
    textAlign: 'right',
  },
  tallInput: { height: 58 },
  listText: { color: normalColors.emphasis, textAlign: 'right' },
});
