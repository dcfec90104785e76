import { useState } from 'react';
import { TextInput } from 'react-native';
import { getAndroidProductSearchKeyboardType, type ProductSearchKeyboardType } from './productSearchKeyboard';

/** The native text input that has the focus. */
export type NativeInput = NonNullable<ReturnType<typeof TextInput.State.currentlyFocusedInput>>;

interface Options {
  enabled?: boolean;
  onFocus?: (token?: unknown) => void;
  onBlur?: (token?: unknown) => void;
  /** Without effect on Android. */
  iosToolbarInInput?: boolean;
}

export interface InputKeyboard {
  enabled: boolean;
  /** For an input with focus callbacks of its own. */
  field: {
    keyboardType?: ProductSearchKeyboardType;
    onInputFocus: (token?: unknown) => void;
    onInputBlur: (token?: unknown) => void;
  };
  /** For a plain text input. */
  textInput: { keyboardType?: ProductSearchKeyboardType; onFocus: () => void; onBlur: () => void };
  input: NativeInput | null;
  isFocused: boolean;
}

interface Focus {
  token: unknown;
  input: NativeInput | null;
}

/** Gives a field the remembered keyboard and tells the toolbar which native input is being edited. */
export function useInputKeyboard({ enabled = true, onFocus, onBlur }: Options = {}): InputKeyboard {
  const [focus, setFocus] = useState<Focus | null>(null);
  const [wasEnabled, setWasEnabled] = useState(false);
  const [keyboardType, setKeyboardType] = useState<ProductSearchKeyboardType>();
  if (enabled !== wasEnabled) {
    setWasEnabled(enabled);
    setKeyboardType(enabled ? getAndroidProductSearchKeyboardType() : undefined);
    if (!enabled) setFocus(null);
  }

  function focused(token?: unknown) {
    if (enabled) setFocus({ token, input: TextInput.State.currentlyFocusedInput() });
    onFocus?.(token);
  }

  function blurred(token?: unknown) {
    // A late blur of an earlier focus leaves the newer one's input.
    setFocus(current =>
      token == null || current?.token == null || current.token === token ? null : current,
    );
    onBlur?.(token);
  }

  const input = focus?.input ?? null;
  return {
    enabled,
    field: { keyboardType, onInputFocus: focused, onInputBlur: blurred },
    textInput: { keyboardType, onFocus: () => focused(), onBlur: () => blurred() },
    input,
    isFocused: enabled && input !== null,
  };
}
