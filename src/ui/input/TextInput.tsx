import {
  type ReactElement,
  type ReactNode,
  type Ref,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import {
  type MeasureInWindowOnSuccessCallback,
  type MeasureOnSuccessCallback,
  TextInput as NativeTextInput,
  type TextInputProps as NativeTextInputProps,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { latestOnly } from '#/utils/latestOnly';
import { generateRandomString } from '#/utils/randomText';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { measurePlace } from '../anchored/useAnchorFrame';
import { countTap, forgetTaps } from '../quickTaps';
import { useDismissActiveLogicalInput } from './InputFocusCoordinator';

export interface TextSelection {
  start: number;
  end: number;
}

/** Asks the surrounding form to bring a field clear of the keyboard. */
export interface NeedScrollRequest {
  scrollType: string;
  dropDownHeight?: number;
  sourceId: string;
  /** The field's place in the app at the moment of the call. */
  measure(callback: MeasureInWindowOnSuccessCallback): void;
}

export interface ScrollRequest {
  /** "formLabel", "dropdown" or "autoComplete"; passed back as it is. */
  scrollType: string;
  /** Height of a dropdown that opens below the field. */
  dropDownHeight?: number;
  /** The field's identity; one is made up when absent. */
  sourceId?: string;
  onInputFocus?(sourceId: string): void;
  onNeedScroll(request: NeedScrollRequest): void;
  onCancelNeedScroll(sourceId: string): void;
}

export interface TextInputHandle {
  focus(): void;
  blur(): void;
  clear(): void;
  setSelection(start: number, end: number): void;
  isFocused(): boolean;
  setNativeProps(props: object): void;
  measure(callback: MeasureOnSuccessCallback): void;
  measureInWindow(callback: MeasureInWindowOnSuccessCallback): void;
  /** Holds the selection until the user's next touch, selection change or edit. */
  setInternalSelection(selection: TextSelection): void;
  /** The same after two frames, focusing first when asked. */
  setSelectionAfterLayout(selection: TextSelection, options?: { focus?: boolean }): void;
}

export interface TextInputProps extends NativeTextInputProps {
  ref?: Ref<TextInputHandle>;
  /** Drawn before and after the input; the row is there as soon as the property is, even when it is empty. */
  prefix?: ReactElement | false | null;
  suffix?: ReactElement | false | null;
  containerStyle?: StyleProp<ViewStyle>;
  /** Takes the place of `style` inside the row. */
  inputStyle?: StyleProp<TextStyle>;
  scrollRequest?: ScrollRequest;
  /** These are accepted and without effect: on Android no toolbar is attached to an input. */
  keyboardToolbar?: unknown;
  keyboardToolbarDoneText?: string;
  keyboardToolbarLeftActions?: { key: string; label: string; onPress: () => void }[];
  keyboardToolbarLeftContent?: ReactNode;
  onKeyboardToolbarDonePress?: () => void;
  iosCompositionGuard?: unknown;
}

/** The app's text entry. Focusing it closes whatever other input is active. */
export function TextInput(props: TextInputProps) {
  const {
    ref,
    allowFontScaling = false,
    selectTextOnFocus = false,
    prefix,
    suffix,
    containerStyle,
    inputStyle,
    style,
    scrollRequest,
    selection,
    onFocus,
    onBlur,
    onTouchStart,
    onTouchEnd,
    onSelectionChange,
    onChangeText,
    keyboardToolbar: _keyboardToolbar,
    keyboardToolbarDoneText: _keyboardToolbarDoneText,
    keyboardToolbarLeftActions: _keyboardToolbarLeftActions,
    keyboardToolbarLeftContent: _keyboardToolbarLeftContent,
    onKeyboardToolbarDonePress: _onKeyboardToolbarDonePress,
    iosCompositionGuard: _iosCompositionGuard,
    ...nativeProps
  } = props;
  const isControlled = 'value' in props;
  const [typedNumber, setTypedNumber] = useState('');
  // A record of the server may hold a number there, which the native input leaves out.
  const value = withTypedPoint(props.value?.toString(), typedNumber);
  const defaultValue = props.defaultValue?.toString();
  const hasRow = 'prefix' in props || 'suffix' in props;

  const native = useRef<NativeTextInput>(null);
  /** What the user made of an uncontrolled text; null until the first edit. */
  const typedText = useRef<string | null>(null);
  const [selectAll] = useState(latestOnly);
  const [heldSelection, setHeldSelection] = useState<TextSelection>();
  const dismissActiveLogicalInput = useDismissActiveLogicalInput();
  const scrollSource = useScrollSource(scrollRequest);

  // A changed default replaces the text in the native input.
  useEffect(() => {
    typedText.current = null;
  }, [defaultValue]);

  function holdSelection(next: TextSelection) {
    setHeldSelection(next);
    native.current?.setSelection(next.start, next.end);
  }

  function releaseSelection() {
    selectAll.cancel();
    setHeldSelection(undefined);
  }

  function selectAllAfterLayout() {
    const length = (isControlled ? value : (typedText.current ?? defaultValue))?.length ?? 0;
    const isCurrent = selectAll.next();
    runAfterStableLayout(() => {
      if (!isCurrent() || length === 0) return;
      holdSelection({ start: 0, end: length });
      // The text stays selected; only the hold on it ends, so that the caret can be moved.
      requestAnimationFrame(() => {
        if (isCurrent()) setHeldSelection(undefined);
      });
    });
  }

  useImperativeHandle(
    ref,
    (): TextInputHandle => ({
      focus: () => native.current?.focus(),
      blur: () => native.current?.blur(),
      clear() {
        typedText.current = '';
        native.current?.clear();
      },
      setSelection: (start, end) => native.current?.setSelection(start, end),
      isFocused: () => native.current?.isFocused() ?? false,
      setNativeProps: next => native.current?.setNativeProps(next),
      measure: callback => native.current?.measure(callback),
      measureInWindow: callback => native.current?.measureInWindow(callback),
      setInternalSelection: holdSelection,
      setSelectionAfterLayout(next, options) {
        requestAnimationFrame(() =>
          requestAnimationFrame(() => {
            if (options?.focus) native.current?.focus();
            holdSelection(next);
          }),
        );
      },
    }),
    [],
  );

  const input = (
    <NativeTextInput
      {...nativeProps}
      {...(isControlled && { value: value ?? '' })}
      ref={native}
      defaultValue={defaultValue}
      // The native input writes an uncontrolled text back to its default when this property changes.
      selection={selection ?? (isControlled ? heldSelection : undefined)}
      allowFontScaling={allowFontScaling}
      // The native option selects before the layout has settled, and the selection is lost again.
      selectTextOnFocus={false}
      style={hasRow ? [styles.input, inputStyle ?? style] : style}
      onFocus={event => {
        dismissActiveLogicalInput?.();
        if (selectTextOnFocus) selectAllAfterLayout();
        onFocus?.(event);
        scrollSource.request(callback => measurePlace(native.current, callback));
      }}
      onBlur={event => {
        selectAll.cancel();
        setTypedNumber('');
        scrollSource.cancel();
        onBlur?.(event);
      }}
      onTouchStart={event => {
        releaseSelection();
        onTouchStart?.(event);
      }}
      onTouchEnd={event => {
        // The field takes every tap. It counts as the field's, so that the list that opens below takes no second one.
        forgetTaps();
        countTap(native, event);
        onTouchEnd?.(event);
      }}
      onSelectionChange={event => {
        setHeldSelection(undefined);
        onSelectionChange?.(event);
      }}
      onChangeText={text => {
        typedText.current = text;
        if (props.keyboardType === 'decimal-pad') setTypedNumber(text);
        releaseSelection();
        onChangeText?.(text);
      }}
    />
  );
  if (!hasRow) return input;

  return (
    <View style={[styles.row, containerStyle]}>
      {prefix ? <View style={styles.prefix}>{prefix}</View> : null}
      {input}
      {suffix ? <View style={styles.suffix}>{suffix}</View> : null}
    </View>
  );
}

TextInput.displayName = 'TextInput';

/**
 * Whoever takes whole numbers only drops a point as it is typed, and "12.5" would become 125. The field goes on showing
 * it until it is left: what follows it is dropped, too. A value that isn't what was typed before the point came from
 * elsewhere, and the next key would land before a point behind it.
 */
function withTypedPoint(value: string | undefined, typed: string): string | undefined {
  const [whole = '', fraction] = typed.split(/[.,]/);
  if (value === undefined || fraction === undefined || /[.,]/.test(value)) return value;
  const hasOtherSign = value.startsWith('-') && !whole.startsWith('-');
  const isSameNumber =
    /\d/.test(value) && !hasOtherSign && significantDigits(whole) === significantDigits(value);
  return isSameNumber || value === whole ? `${value}.` : value;
}

function significantDigits(text: string): string {
  return text.replace(/\D/g, '').replace(/^0+/, '');
}

/** Requests scrolling for the focused field and takes the request back when it lapses, whatever ends it. */
function useScrollSource(scrollRequest: ScrollRequest | undefined) {
  const givenId = scrollRequest?.sourceId;
  const ownId = useRef<string>(undefined);
  const pendingId = useRef<string>(undefined);
  const latestCancel = useRef<ScrollRequest['onCancelNeedScroll']>(undefined);

  useLayoutEffect(() => {
    if (scrollRequest) latestCancel.current = scrollRequest.onCancelNeedScroll;
  }, [scrollRequest]);

  function cancel() {
    const sourceId = pendingId.current;
    pendingId.current = undefined;
    if (sourceId != null) latestCancel.current?.(sourceId);
  }

  useEffect(
    () => () => {
      if (givenId != null && pendingId.current === givenId) cancel();
    },
    [givenId],
  );
  useEffect(() => cancel, []);

  function ownSourceId(): string {
    const id = ownId.current ?? generateRandomString(16);
    ownId.current = id;
    return id;
  }

  function request(measure: NeedScrollRequest['measure']) {
    if (!scrollRequest) return;
    const { scrollType, dropDownHeight } = scrollRequest;
    const sourceId = givenId ?? ownSourceId();
    pendingId.current = sourceId;
    scrollRequest.onInputFocus?.(sourceId);
    scrollRequest.onNeedScroll({ scrollType, dropDownHeight, sourceId, measure });
  }

  return { request, cancel };
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  prefix: { alignItems: 'center', justifyContent: 'center', marginRight: 8 },
  suffix: { alignItems: 'center', justifyContent: 'center', marginLeft: 8 },
  input: {
    flex: 1,
    // In the browser an input never gets narrower than its natural width without this.
    minWidth: 0,
    paddingVertical: 8,
    paddingHorizontal: 0,
    fontSize: 14,
    color: '#333',
  },
});
