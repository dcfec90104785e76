import { type Ref, useImperativeHandle, useRef } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { type TextInputProps, TextInput as WebTextInput } from 'react-native-web';
import { isField } from './softKeyboard';

type Field = HTMLInputElement & { isFocused(): boolean; clear(): void };

/** Adds what a phone's text input offers and the browser's lacks. */
export function TextInput({ ref, onTouchEnd, ...props }: TextInputProps & { ref?: Ref<unknown> }) {
  const field = useRef<Field>(null);
  useImperativeHandle(ref, () =>
    Object.assign(field.current ?? {}, {
      setSelection: (start: number, end: number) => field.current?.setSelectionRange(start, end),
      setNativeProps({ text, selection }: { text?: string; selection?: { start: number; end?: number } }) {
        if (!field.current) return;
        if (text !== undefined) field.current.value = text;
        if (selection) field.current.setSelectionRange(selection.start, selection.end ?? selection.start);
      },
    }),
  );
  /** On a phone a touch on a field is the field's alone, and tells its place; a mouse touches, too. */
  const click = {
    onClick(event: GestureResponderEvent) {
      event.stopPropagation();
      onTouchEnd?.(event);
    },
  };
  /** The key that ends the entry writes no line break, however many lines the field has. */
  const submit = props.submitBehavior === 'blurAndSubmit' && {
    blurOnSubmit: true,
    onSubmitEditing: props.onSubmitEditing ?? (() => {}),
  };
  return <WebTextInput {...props} {...submit} {...click} ref={field as never} />;
}

TextInput.State = {
  currentlyFocusedInput: () => focusedField(),
  currentlyFocusedField: () => focusedField(),
  focusTextInput: (field: HTMLElement | null) => field?.focus(),
  blurTextInput: (field: HTMLElement | null) => field?.blur(),
};

function focusedField(): Element | null {
  const active = document.activeElement;
  return active && isField(active) ? active : null;
}
