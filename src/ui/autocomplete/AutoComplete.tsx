/*
 * Joins a text input to a floating panel of matching rows. Typed text becomes the search term, at
 * once or after a delay; `useCompletionRows` turns the term into rows, and a pick sends one of
 * them to the owner. Focus opens the panel, and blur closes it and settles text that was typed but
 * not picked. The `entry` ref holds the text and the last value agreed with the owner, so handlers
 * that run before the next render compare current values. Measurements of the container tell the
 * form when it has to scroll the field.
 */
import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import {
  type TextInputProps as NativeTextInputProps,
  StatusBar,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { latestOnly } from '#/utils/latestOnly';
import { runAfterStableLayout } from '#/utils/runAfterStableLayout';
import { useDebounce } from '#/utils/useDebounce';
import { FloatOver } from '../anchored/FloatOver';
import { measurePlace } from '../anchored/useAnchorFrame';
import { ANDROID_HEADER_HEIGHT } from '../header/navigationHeader';
import { SearchIcon } from '../icons/SearchIcon';
import { ClearButton } from '../input/ClearButton';
import { TextInput, type TextInputHandle } from '../input/TextInput';
import { useKeyboardToolbarBounds } from '../keyboard/KeyboardToolbarWindow';
import type { MeasureField } from '../keyboard/needScroll';
import { useActualDimensions } from '../portal/ActualDimensions';
import { normalColors, normalStyles } from '../theme';
import { CompletionPanel } from './CompletionPanel';
import { automaticHeight, panelBeside, type Rectangle } from './panelGeometry';
import { useAutoCompleteScrollSession } from './useAutoCompleteScrollSession';
import { type FetchCompletions, useCompletionRows } from './useCompletionRows';

export interface AutoCompleteHandle {
  focus(): void;
  blur(): void;
  clear(): void;
  forceClose(): void;
  /** Places the panel anew; with `deferDropdownUntilPositionUpdate` it also shows it. */
  updatePosition(): void;
  setNativeProps(props: object): void;
  handleOutsidePress(): void;
}

/** An empty `id` is a free text, or with an empty `value` no choice at all. */
export type AutoCompleteValue = CompleteRow;

export interface AutoCompleteProps {
  ref?: Ref<AutoCompleteHandle>;
  formKey?: string;
  where?: string;
  extra?: string;
  cache?: boolean;
  fetchDataApi: FetchCompletions;
  value?: string;
  /**
   * Called on a pick, on clearing, and on leaving the field with text that differs from the last
   * committed value.
   */
  onValueChange: (value: AutoCompleteValue) => void;
  /**
   * Reports typing and clearing, but not a pick.
   */
  onInputChange?: (text: string) => void;
  /** The row that the user picked. */
  onSelect?: (row: CompleteRow) => void;
  accessibilityLabel?: string;
  placeholder?: string;
  placeholderTextColor?: string;
  /**
   * Delays the search term, not the shown text; the delay is 500 ms unless `debounceDelay` is set.
   */
  debounce?: boolean;
  debounceDelay?: number;
  /** Leaving the field keeps the typed text as a free entry. */
  blurReturn?: boolean;
  maxDropdownHeight?: number;
  autoHeightMode?: boolean;
  /** For the last field above a form's buttons, which stay in reach. */
  opensUpwards?: boolean;
  /**
   * Measures the field on focus too; without effect while the panel is deferred.
   */
  updatePosition?: boolean;
  /**
   * Keeps the panel hidden after focus until the handle's `updatePosition` has measured the field.
   */
  deferDropdownUntilPositionUpdate?: boolean;
  /** Turns scroll sessions on: callbacks get a session id and a way to measure the field. */
  useMeasure?: boolean;
  onNeedScroll?: (field: Rectangle | undefined, measure?: MeasureField, sessionId?: string) => void;
  setScrollEnabled?: (enabled: boolean) => void;
  onInputFocus?: (sessionId?: string) => void;
  onInputBlur?: (sessionId?: string) => void;
  /** Off for fields that are too narrow for the mark. */
  allowClear?: boolean;
  needSearchIcon?: boolean;
  searchIcon?: ReactNode;
  /** Stands in the panel below the rows. */
  children?: ReactNode;
  readOnly?: boolean;
  multiline?: boolean;
  inputStyle?: StyleProp<TextStyle>;
  inputContainerStyle?: StyleProp<ViewStyle>;
  keyboardType?: NativeTextInputProps['keyboardType'];
  inputMode?: NativeTextInputProps['inputMode'];
  inputAccessoryViewID?: string;
  keyboardToolbarLeftActions?: { key: string; label: string; onPress: () => void }[];
}

const noChoice: AutoCompleteValue = { id: '', value: '' };
/** Native text events of a pick arrive late. */
const PICK_SETTLE_DELAY = 350;

/** A text input that offers matching rows while it has the focus. */
export function AutoComplete(props: AutoCompleteProps) {
  const {
    ref,
    value = '',
    where = '',
    extra = '',
    cache = true,
    debounce = false,
    maxDropdownHeight = 0,
    autoHeightMode = false,
    deferDropdownUntilPositionUpdate: deferred = false,
    useMeasure = false,
    onNeedScroll,
  } = props;
  const insets = useSafeAreaInsets();
  const { height: windowHeight } = useActualDimensions();
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  const toolbar = useKeyboardToolbarBounds();

  const input = useRef<TextInputHandle>(null);
  const container = useRef<View>(null);
  const [open, setOpen] = useState(false);
  const [text, setText] = useState(value);
  // What the rows are looked up for; with `debounce` it lags behind `text`.
  const [term, setTerm] = useState(value);
  // The `value` seen at the last render, kept to notice when the owner changes it.
  const [ownerValue, setOwnerValue] = useState(value);
  const [positionReady, setPositionReady] = useState(false);
  // The last measured frame, undefined until a first measurement has answered.
  const inWindow = useRef<Rectangle>(undefined);
  // Marks measurements as outdated, since they answer later and focus may have moved on by then.
  const [measurement] = useState(latestOnly);
  /** Ahead of the drawn state: pick, blur and late text events come in one go. */
  const entry = useRef({ text: value, committed: value, picking: false });

  const followTerm = useDebounce(setTerm, props.debounceDelay ?? 500);

  // Set while rendering, so React renders again with the new text before the old one is shown.
  // Storing `ownerValue` first ends the repetition. A value that merely echoes the typed text
  // changes neither text nor term.
  if (value !== ownerValue) {
    setOwnerValue(value);
    if (value !== text) {
      setText(value);
      if (!debounce) setTerm(value);
    }
  }
  const takeOwnerValue = useEffectEvent(() => {
    // Has to compare before the next line overwrites the text, or a new value from the owner would
    // not start a delayed search.
    if (debounce && value !== entry.current.text) followTerm(value);
    entry.current.text = value;
    entry.current.committed = value;
  });
  useEffect(() => {
    // Names the dependency that the effect runs for; the event function reads the value itself.
    void value;
    takeOwnerValue();
  }, [value]);

  const session = useAutoCompleteScrollSession({
    enabled: useMeasure,
    formKey: props.formKey,
    onInputBlur: props.onInputBlur,
    setScrollEnabled: props.setScrollEnabled,
    onFormKeyChange: leave,
  });
  const {
    rows = [],
    isLoading,
    error,
  } = useCompletionRows({
    kind: 'AutoComplete',
    fetchDataApi: props.fetchDataApi,
    formKey: props.formKey,
    where,
    extra,
    term,
    open,
    cache,
  });

  // `StatusBar.currentHeight` exists on Android alone; elsewhere the safe area's top inset stands
  // in.
  const headerBand = ANDROID_HEADER_HEIGHT + (StatusBar.currentHeight ?? insets.top);

  const measure: MeasureField = callback =>
    measurePlace(container.current, (x, y, width, height) => {
      inWindow.current = { x, y, width, height };
      callback(x, y, width, height);
    });

  // With `useMeasure` the form also gets the means to measure again and a session id; otherwise
  // just the frame.
  function askForScroll(field: Rectangle | undefined) {
    if (useMeasure) onNeedScroll?.(field, measure, session.beginScrollSession());
    else onNeedScroll?.(field);
  }

  // As an effect event it reads the latest props and keyboard height, so a keyboard change alone
  // doesn't run the effect below. `marksReady` is true for calls through the handle, which may
  // reveal a deferred panel.
  const updatePosition = useEffectEvent((marksReady: boolean) => {
    const isCurrent = measurement.next();
    measure((x, y, width, height) => {
      // A newer measurement, a focus or a blur has replaced this one; its answer could reveal the
      // panel at an old place.
      if (!isCurrent()) return;
      const field = { x, y, width, height };
      const { needsScroll } = automaticHeight(
        field,
        windowHeight,
        keyboardHeight,
        headerBand,
        maxDropdownHeight,
      );
      if (autoHeightMode && needsScroll) askForScroll(field);
      if (marksReady && deferred) setPositionReady(true);
    });
  });
  useEffect(() => {
    if (!deferred) updatePosition(false);
  }, [deferred, windowHeight, insets.top, maxDropdownHeight, autoHeightMode, useMeasure, onNeedScroll]);

  const keepAboveToolbar = useEffectEvent((toolbarTop: number) => {
    measure((x, y, width, height) => {
      // A field from 500 to 540 asks for a scroll when the toolbar starts at 520, but not at 540,
      // where they just touch.
      if (!deferred && y + height > toolbarTop) askForScroll({ x, y, width, height });
    });
  });
  const shown = open && (!deferred || positionReady);
  const toolbarTop = toolbar?.top;
  useEffect(() => {
    if (shown && toolbarTop !== undefined) keepAboveToolbar(toolbarTop);
  }, [shown, toolbarTop]);

  // The blur leads to `blurred`, which settles the typed text. Closing here as well doesn't wait
  // for that event, and works where the input had no focus.
  function leave() {
    input.current?.blur();
    setOpen(false);
  }

  function showText(next: string) {
    // The ref goes first, because a blur can follow before the new state is rendered.
    entry.current.text = next;
    setText(next);
    if (debounce) followTerm(next);
    else setTerm(next);
  }

  // Committed value and text both become empty, so the blur that follows finds no difference and
  // doesn't report a second time. The term is emptied directly, without waiting for the debounce.
  function clear() {
    entry.current.committed = '';
    showText('');
    setTerm('');
    props.onInputChange?.('');
    props.onValueChange(noChoice);
  }

  function focused() {
    // An answer still on its way from before this focus must not mark the new panel as placed.
    measurement.cancel();
    setPositionReady(false);
    const sessionId = session.beginScrollSession();
    setOpen(true);
    props.setScrollEnabled?.(false);
    props.onInputFocus?.(sessionId);
    if (!deferred && (props.updatePosition || autoHeightMode)) updatePosition(false);
    session.scheduleFocusScroll(() => {
      // Reads the frame when the scroll is due, so a measurement that arrived since the focus
      // counts.
      if (!autoHeightMode) askForScroll(inWindow.current);
    });
  }

  function blurred() {
    measurement.cancel();
    session.endScrollSession();
    setOpen(false);
    props.setScrollEnabled?.(true);
    // With "Apple" committed and "App" typed, `blurReturn` reports "App" with an empty id;
    // otherwise the field is emptied and `noChoice` is reported. Equal texts, as after a pick,
    // report nothing.
    const { text: typed, committed } = entry.current;
    if (typed === committed) return;
    if (props.blurReturn) {
      entry.current.committed = typed;
      props.onValueChange({ id: '', value: typed });
      return;
    }
    // The owner's value may have been empty before: it wouldn't change, and the typed text would stay.
    entry.current.committed = '';
    showText('');
    props.onValueChange(noChoice);
  }

  // Committed value and text are set before `leave`, since its blur would otherwise take the
  // picked row for unfinished typing and replace it with a free entry or no choice.
  function pick(row: CompleteRow) {
    session.cancelFocusScroll();
    Object.assign(entry.current, { committed: row.value, picking: true });
    showText(row.value);
    props.onValueChange(row);
    leave();
    props.onSelect?.(row);
    // `picking` stays on until the delay after the layout has passed; until then `onChangeText`
    // drops its events.
    runAfterStableLayout(() =>
      setTimeout(() => {
        entry.current.picking = false;
      }, PICK_SETTLE_DELAY),
    );
  }

  // Without a dependency list the handle is made anew on each render, so its methods don't work
  // with old props.
  useImperativeHandle(ref, () => ({
    focus: () => input.current?.focus(),
    blur: leave,
    clear,
    forceClose: leave,
    updatePosition: () => updatePosition(true),
    setNativeProps: nativeProps => input.current?.setNativeProps(nativeProps),
    handleOutsidePress: leave,
  }));

  // The clear mark shows while the panel's open state is on; at other times the search icon may
  // take its place.
  const canClear = open && text !== '' && props.allowClear !== false;
  // `collapsable={false}` keeps the container as a native view on Android, which measuring needs.
  // The panel is anchored to this same view, so scroll requests and placement start from one
  // frame.
  return (
    <View ref={container} collapsable={false} style={styles.container}>
      <View style={[styles.field, props.inputContainerStyle]}>
        <TextInput
          ref={input}
          value={text}
          onChangeText={next => {
            if (entry.current.picking) return;
            showText(next);
            props.onInputChange?.(next);
          }}
          onFocus={focused}
          onBlur={blurred}
          accessibilityLabel={props.accessibilityLabel}
          placeholder={props.placeholder ?? ''}
          placeholderTextColor={props.placeholderTextColor ?? normalColors.placeholderGray}
          editable={!props.readOnly}
          multiline={props.multiline}
          selectTextOnFocus={true}
          returnKeyType="done"
          submitBehavior="blurAndSubmit"
          autoCorrect={false}
          spellCheck={false}
          autoCapitalize="none"
          autoComplete="off"
          keyboardType={props.keyboardType}
          inputMode={props.inputMode}
          inputAccessoryViewID={props.inputAccessoryViewID}
          keyboardToolbarLeftActions={props.keyboardToolbarLeftActions}
          style={[styles.input, normalStyles.normalText, props.inputStyle]}
        />
        {canClear && <ClearButton onPress={clear} size={20} />}
        {!canClear && props.needSearchIcon && (props.searchIcon ?? <SearchIcon />)}
      </View>
      {shown && (
        <FloatOver
          anchorRef={container}
          place={field =>
            panelBeside(field, {
              maxDropdownHeight,
              autoHeightMode,
              windowHeight,
              keyboardHeight,
              headerBand,
              toolbarTop,
              formScrolls: onNeedScroll !== undefined,
              opensUpwards: props.opensUpwards,
            })
          }
          onRequestClose={leave}
        >
          <CompletionPanel
            rows={rows}
            isLoading={isLoading}
            error={error}
            formKey={props.formKey}
            onPick={pick}
          >
            {props.children}
          </CompletionPanel>
        </FloatOver>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  container: { flex: 1 },
  field: { flex: 1, flexDirection: 'row', alignItems: 'center', paddingLeft: 5 },
  input: { flex: 1, minWidth: 0, height: '100%', paddingHorizontal: 6, paddingVertical: 0 },
});
