import { type ReactNode, type RefObject, useState } from 'react';
import { StyleSheet, type View } from 'react-native';
import { useAppNativeChannel } from '#/bridge/appChannels';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMoreFieldOption, OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { TextInput } from '#/ui/input/TextInput';
import { normalColors } from '#/ui/theme';
import type { OrderMoreFormProps } from './OrderMoreForm';
import { orderMorePlaceholder, orderMoreValueText } from './orderMoreSections';

interface InputProps {
  field: OrderMoreFormFieldConfig;
  draft: OrderDraft;
  getLatestDraft: () => OrderDraft;
  row: RefObject<View | null>;
  label: string;
  form: OrderMoreFormProps;
}

/** Typed text in a row. Each key changes the order. */
export function OrderMoreInput({ field, draft, getLatestDraft, row, label, form }: InputProps) {
  /** While it is edited, the text stays as typed, however the order writes it. */
  const [typed, setTyped] = useState<string>();
  const valueText = orderMoreValueText(field.getValue(draft));
  return (
    <TextInput
      testID={`order-more-field-${field.key}-input`}
      accessibilityLabel={label}
      value={typed ?? valueText}
      onChangeText={text => {
        const next = field.normalizeInput?.(text, getLatestDraft()) ?? text;
        setTyped(next);
        form.onDraftChange?.(field.setValue?.(getLatestDraft(), next) ?? {});
      }}
      onFocus={() => {
        setTyped(valueText);
        form.onKeyboardInputFocus?.();
        form.onFieldFocus?.(row, { align: 'nearest' });
      }}
      onBlur={() => {
        setTyped(undefined);
        form.onKeyboardInputBlur?.();
        form.onFieldBlur?.();
      }}
      placeholder={orderMorePlaceholder(field, draft, label)}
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

const LIST_HEIGHT = 220;

interface AutoCompleteProps extends InputProps {
  suffix?: ReactNode;
  onMessage: (message: string) => void;
}

/** A value that comes from a list. */
export function OrderMoreAutoComplete({
  field,
  draft,
  getLatestDraft,
  row,
  label,
  form,
  suffix,
  onMessage,
}: AutoCompleteProps) {
  const { executeSql } = useAppNativeChannel();
  const change = (patch: OrderDraftPatch | undefined) => form.onDraftChange?.(patch ?? {});
  const setText = (text: string) => change(field.setValue?.(getLatestDraft(), text));
  return (
    <PortalFastAutoComplete
      formKey={`order-more-field-${field.key}`}
      value={orderMoreValueText(field.getValue(draft))}
      placeholder={orderMorePlaceholder(field, draft, label)}
      // What is offered depends on the order.
      cache={false}
      debounce={true}
      debounceDelay={150}
      fetchDataApi={({ term }) =>
        field.fetchOptions?.({ term: orderMoreValueText(term), draft: getLatestDraft(), executeSql })
      }
      onInputTextChange={setText}
      onValueChange={option => setText(option.value)}
      onSelect={option => {
        const chosen = option as unknown as OrderMoreFieldOption;
        if (field.onSelectOption) change(field.onSelectOption(getLatestDraft(), chosen));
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
      dropdownRevealReady={form.autocompleteDropdownRevealReady}
      repositionSignal={form.repositionSignal}
      setScrollEnabled={form.setScrollEnabled}
      onInputFocus={options => {
        form.onKeyboardInputFocus?.();
        // Above a keyboard the list has no room but what the row leaves it.
        form.onFieldFocus?.(row, options ?? { align: 'nearest', bottomOffset: LIST_HEIGHT });
      }}
      onInputBlur={() => {
        form.onKeyboardInputBlur?.();
        form.onFieldBlur?.();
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
