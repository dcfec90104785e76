/*
 * A search field whose options float in a portal, or in the field's own view where there is no
 * portal. The component draws and measures, while a session made once per field decides on
 * opening, choosing and leaving, and sends back the state to draw. After each render the session
 * is handed the current props and callbacks, and effects tell it of owner values, answers and
 * movement. Its text becomes the search term, and the rows found serve both the list and the
 * matching by name. The list shows once the session has revealed it and an anchor is measured.
 */
import {
  type ReactNode,
  type Ref,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import {
  Keyboard,
  type TextInputProps as NativeTextInputProps,
  StatusBar,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { shallow } from 'zustand/shallow';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import { eachFrame } from '#/utils/eachFrame';
import { useDebounce } from '#/utils/useDebounce';
import { PortalTouchThroughBackdrop } from '../anchored/PortalTouchThroughBackdrop';
import { type AnchorRef, measurePlace } from '../anchored/useAnchorFrame';
import { ANDROID_HEADER_HEIGHT } from '../header/navigationHeader';
import { SearchIcon } from '../icons/SearchIcon';
import { ClearButton } from '../input/ClearButton';
import { OwnLogicalFocus, useLogicalInputFocus } from '../input/InputFocusCoordinator';
import { TextInput, type TextInputHandle } from '../input/TextInput';
import type { Frame } from '../inputpanel/panelPlacement';
import type { MeasureField } from '../keyboard/needScroll';
import type { RevealFocusedInputOptions } from '../keyboard/revealFocusedInput';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { useActualDimensions } from '../portal/ActualDimensions';
import { useOptionalPortal } from '../portal/OverlayPortal';
import { usePortalContent } from '../portal/usePortalContent';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';
import { useBackButton } from '../useBackButton';
import { type FieldRules, fieldMessage, optionNamed } from './fieldRules';
import { createFieldSession, type FieldState } from './fieldSession';
import { measureListAnchor } from './measureListAnchor';
import { PortalCompletionList } from './PortalCompletionList';
import { panelCap } from './panelGeometry';
import { type ListAnchor, portalListPlacement, resolvePortalDropdownVisibility } from './portalListGeometry';
import { type FetchCompletions, KEPT_FOR, useCompletionRows } from './useCompletionRows';

export interface PortalFastAutoCompleteHandle {
  focus(): void;
  blur(): void;
  forceClose(): void;
  handleOutsidePress(): void;
  clear(): void;
  /** Places the list anew. */
  updatePosition(): void;
  /** Tells of a text that can't stay; true when there is none, or when it names an option, which is chosen. */
  validate(): boolean;
  /**
   * Reaches the input only while one is drawn; a resting field ignores it.
   */
  setNativeProps(props: object): void;
}

export interface PortalFastAutoCompleteProps extends FieldRules {
  ref?: Ref<PortalFastAutoCompleteHandle>;
  /** Fields of one key share the answers for `where` and a term; `extra` doesn't count. */
  formKey?: string;
  where?: string;
  extra?: string;
  /**
   * Off: answers are not kept, and the options of the last opening are dropped when the list opens
   * again.
   */
  cache?: boolean;
  fetchDataApi: FetchCompletions;
  /** A value other than the typed text counts as chosen. */
  value?: string;
  /** The owner has the value's text, but not what it stands for: leaving the field looks for its option. */
  valueLacksChoice?: boolean;
  /** A chosen option; without an `id` a free text, or no choice at all. */
  onValueChange: (option: CompleteRow) => void;
  onSelect?: (option: CompleteRow) => void;
  onInputTextChange?: (text: string) => void;

  placeholderTextColor?: string;
  inputHeight?: number;
  inputStyle?: StyleProp<TextStyle>;
  inputContainerStyle?: StyleProp<ViewStyle>;
  /** The field looks the same while it is edited. */
  preserveStyleOnFocus?: boolean;
  needSearchIcon?: boolean;
  suffix?: ReactNode;
  readOnly?: boolean;
  /** Off: a press opens the list, and nothing can be typed. */
  inputEditable?: boolean;
  /**
   * Draws the input at rest too. It changes nothing where `inputEditable` is off.
   */
  alwaysRenderInput?: boolean;
  selectTextOnFocus?: boolean;
  multiline?: boolean;
  keyboardType?: NativeTextInputProps['keyboardType'];
  /**
   * Delays the search term only; the typed text is drawn at once.
   */
  debounce?: boolean;
  debounceDelay?: number;

  /** Leaving the field keeps the typed text as a free entry. */
  blurReturn?: boolean;
  /** A typed text that equals exactly one option chooses it. */
  autoSelectExactMatch?: boolean;
  /** Without it messages are shown as toasts. */
  onValidationMessageChange?: (message: string) => void;

  /**
   * At 0, the default, the form is asked for USUAL_HEIGHT when it has to make room.
   */
  maxDropdownHeight?: number;
  /** For fields too narrow to give the list their own width. */
  dropdownMinWidth?: number;
  matchAnchorWidth?: boolean;
  dropdownHorizontalAlign?: 'left' | 'right';
  /** What the list hangs from, where that is more than the field. */
  dropdownHorizontalAnchorRef?: AnchorRef;
  dropdownHorizontalInsetRight?: number;
  dropdownVerticalAnchorRef?: AnchorRef;
  dropdownOffsetY?: number;
  dropdownFooterLabel?: string;
  /**
   * Gets the typed text. The footer is drawn only if both this and a label are given.
   */
  onDropdownFooterPress?: (text: string) => void;
  dropdownShowDelayMs?: number;
  dropdownRevealReady?: boolean;
  /** Changes whenever the form around the field has moved. */
  repositionSignal?: unknown;
  updatePosition?: boolean;
  useGestureHandlerDropdownScroll?: boolean;
  setScrollEnabled?: (enabled: boolean) => void;
  /** With the room that the list needs, where no keyboard makes the form scroll. */
  onInputFocus?: (options?: RevealFocusedInputOptions, measure?: MeasureField) => void;
  onInputBlur?: () => void;
  onNeedScroll?: (field: Frame) => void;
}

/**
 * Only for the room asked of the form; the height of the list itself is limited through
 * `panelCap`.
 */
const USUAL_HEIGHT = 320;

/** A field whose options float above the form, where nothing cuts them off. */
export function PortalFastAutoComplete({ ref, ...props }: PortalFastAutoCompleteProps) {
  const { value = '', cache = true, readOnly = false, inputEditable: isEditable = true } = props;
  const { debounce = false, maxDropdownHeight = 0, dropdownOffsetY = 5, placeholder = '' } = props;
  const { repositionSignal, dropdownRevealReady = true, dropdownHorizontalInsetRight = 0 } = props;
  const t = useTranslate();
  // Undefined where no portal is provided; the list is then drawn inside the field's own view.
  const portal = useOptionalPortal();
  const screen = useActualDimensions();
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);

  const container = useRef<View>(null);
  const input = useRef<TextInputHandle>(null);
  // What is drawn until the session first calls `draw`; both start from the same value.
  const [state, draw] = useState<FieldState>({
    phase: 'resting',
    text: value,
    isRevealed: false,
    rejections: 0,
  });
  // The initializer runs once, so one session lives as long as the field and its methods can be
  // passed on as they are.
  const [session] = useState(() => createFieldSession(value, draw));
  // The field's place within its parent, as `onLayout` tells it. It is not a window position; that
  // comes from measuring.
  const [frame, setFrame] = useState<Frame>({ x: 0, y: 0, width: 0, height: 0 });
  const [anchor, setAnchor] = useState<ListAnchor>();
  const logicalFocus = useLogicalInputFocus(session.leaveNow);
  const { text, phase } = state;
  // A field that is leaving still counts as open, so the search and the list go on until the
  // session has settled.
  const isOpen = phase === 'open' || phase === 'leaving';

  // The term used when `debounce` is on. It follows the text after 500 ms unless the owner sets
  // another delay.
  const [quietTerm, setQuietTerm] = useState(value);
  const followText = useDebounce(setQuietTerm, props.debounceDelay ?? 500);
  const term = debounce ? quietTerm : text;
  useEffect(() => {
    if (debounce) followText(text);
  }, [debounce, followText, text]);

  const { rows, isLoading, error } = useCompletionRows({
    kind: 'PortalFastAutoComplete',
    fetchDataApi: props.fetchDataApi,
    formKey: props.formKey,
    where: props.where ?? '',
    extra: props.extra ?? '',
    term,
    open: isOpen,
    cache,
    keptFor: cache ? KEPT_FOR : 0,
  });
  /** Those of an earlier term stay while the next are on their way. */
  const [options, setOptions] = useState<CompleteRow[]>();
  // True only for a finished answer without an error while the field is open, so nothing stale is
  // taken for the current answer.
  const isAnswered = isOpen && !isLoading && !error && rows !== undefined;
  // Set during rendering, so React renders again before anything outdated is shown. The comparison
  // is by identity and ends the cycle on the next pass; it relies on `useCompletionRows` returning
  // the same array as long as the answer is the same.
  if (isAnswered && rows !== options) setOptions(rows);

  /** The field in the window. */
  async function placeList(): Promise<Frame | undefined> {
    const measured = await measureListAnchor({
      field: container.current,
      horizontal: props.dropdownHorizontalAnchorRef,
      vertical: props.dropdownVerticalAnchorRef,
      insetRight: dropdownHorizontalInsetRight,
      portal,
      screenHeight: screen.height,
    });
    // Measuring takes time, and the field may have closed in the meantime; its anchor must then
    // stay as it is.
    if (!measured || !session.isOpen()) return undefined;
    // Keeps the old object when all its values are equal, so that placing the list on every frame
    // does not render on every frame.
    setAnchor(known => (shallow(known, measured.anchor) ? known : measured.anchor));
    return measured.field;
  }

  // The session hears of the placement before the form is asked to scroll. A measurement that
  // failed or came too late does neither.
  async function measure(asksForScroll: boolean) {
    const field = await placeList();
    if (!field) return;
    session.placed();
    if (asksForScroll) props.onNeedScroll?.(field);
  }

  // An explicit false wins over `mustMatchOption`; only an absent value falls back to it.
  const choosesByName = props.autoSelectExactMatch ?? props.mustMatchOption;
  // Has no dependency list on purpose: it runs after each render, so the session never works with
  // outdated props. As the first layout effect here it also comes before the owner's value is
  // taken and before the later effects call the session.
  useLayoutEffect(() =>
    session.follow({
      readOnly,
      isEditable,
      lacksChoice: props.valueLacksChoice ?? false,
      keepsFreeText: props.blurReturn ?? false,
      repositionSignal,
      measuresAtOnce: props.updatePosition ?? false,
      mayReveal: dropdownRevealReady,
      revealDelay: props.dropdownShowDelayMs ?? 0,
      // The rows must belong to the typed text. With a delayed term still at 'Por' while 'Porto'
      // is typed, nothing is matched; 'Porto ' and 'Porto' count as the same.
      exactMatch: typed =>
        choosesByName && term.trim() === typed.trim() ? optionNamed(typed, rows) : undefined,
      messageFor: (typed, chosen) => fieldMessage(typed, chosen, props, t),
      focusInput: () => input.current?.focus(),
      blurInput: () => input.current?.blur(),
      measure,
      onOpen() {
        // Without the cache, rows from the last opening would otherwise show until the new answer
        // arrives.
        if (!cache) setOptions(undefined);
        // Nothing can be typed here, so a keyboard left open by another field would only take room
        // from the list.
        if (!isEditable) Keyboard.dismiss();
        logicalFocus.activate();
        props.setScrollEnabled?.(false);
        // With the defaults this is 320 + 5 = 325; a maximum of 200 gives 205. Only a field
        // without typing passes it on, since no keyboard makes the form scroll there.
        const overlayHeight = (maxDropdownHeight > 0 ? maxDropdownHeight : USUAL_HEIGHT) + dropdownOffsetY;
        props.onInputFocus?.(isEditable ? undefined : { align: 'nearest', overlayHeight }, callback =>
          measurePlace(container.current, callback),
        );
      },
      // Takes back what `onOpen` did: the logical focus, the scroll lock and the report to the
      // owner.
      onLeave() {
        logicalFocus.deactivate();
        props.setScrollEnabled?.(true);
        props.onInputBlur?.();
      },
      onMessage(message) {
        // The owner's callback also gets the empty message, which lets it remove an earlier one; a
        // toast is shown only if there is something to say.
        if (props.onValidationMessageChange) props.onValidationMessageChange(message);
        else if (message !== '') showToast(message);
      },
      onInputTextChange: typed => props.onInputTextChange?.(typed),
      onValueChange: props.onValueChange,
      onSelect: option => props.onSelect?.(option),
    }),
  );
  const { rejections } = state;
  // The count is a dependency because a refused text may leave the owner's value unchanged, and
  // the field must still return to it. The effect stands after the one with `follow`, so the
  // session already has this render's rules.
  useLayoutEffect(() => {
    void rejections;
    session.takeOwnerValue(value);
  }, [session, value, rejections]);
  const { dropdownFooterLabel: footerLabel, onDropdownFooterPress: footerPressed } = props;
  // With a footer an empty answer doesn't count as empty, since the missing entry can be made
  // there. Rows that are still undefined are not empty either.
  const isListEmpty = rows?.length === 0 && !(footerLabel && footerPressed);
  useEffect(() => {
    // Named as dependencies so that the session hears of each new text or answer, even when one
    // empty answer follows another.
    void [text, rows];
    if (isAnswered) session.answered(isListEmpty);
  }, [session, isAnswered, isListEmpty, text, rows]);
  // Also runs after mounting, before anything has moved, so the session has to bear a call on a
  // resting field.
  useEffect(() => {
    void [repositionSignal, dropdownHorizontalInsetRight, frame];
    session.formMoved();
  }, [session, repositionSignal, dropdownHorizontalInsetRight, frame]);
  useEffect(() => {
    void dropdownRevealReady;
    session.mayRevealChanged();
  }, [session, dropdownRevealReady]);
  // The session's `end` is returned as the cleanup and runs when the field is unmounted.
  useEffect(() => session.end, [session]);

  function leave() {
    Keyboard.dismiss();
    session.leaveNow();
  }

  // `blur`, `forceClose` and `handleOutsidePress` are the same immediate leave. Without a
  // dependency list the handle is renewed on each render, so `updatePosition` measures with the
  // current props.
  useImperativeHandle(ref, () => ({
    focus: session.press,
    blur: session.leaveNow,
    forceClose: session.leaveNow,
    handleOutsidePress: session.leaveNow,
    clear: session.clear,
    // Places the list without asking the form to scroll.
    updatePosition: () => void measure(false),
    validate: session.validate,
    setNativeProps: nativeProps => input.current?.setNativeProps(nativeProps),
  }));

  const footer =
    footerLabel && footerPressed
      ? {
          label: footerLabel,
          // The session calls the handler instead of this press doing so, as it holds the typed
          // text.
          onPress() {
            Keyboard.dismiss();
            session.pressFooter(footerPressed);
          },
        }
      : undefined;
  // A footer is reason enough to show the list; without one the number of options and the state of
  // the search decide. The check of the anchor also keeps the list from flashing up in a wrong
  // place before the first measurement.
  const isListVisible =
    isOpen &&
    state.isRevealed &&
    anchor !== undefined &&
    // What isn't there yet is made at the foot of the list.
    (footer !== undefined ||
      resolvePortalDropdownVisibility({
        optionCount: options?.length ?? 0,
        isLoading,
        isFetching: isLoading,
        hasResolvedOptions: options !== undefined,
        hasError: error !== null,
      }));
  const headerBand = ANDROID_HEADER_HEIGHT + (StatusBar.currentHeight ?? 0);
  // Options that are still undefined without an error count as loading, so 'no_data' can't appear
  // before the first answer. After a failure the count falls back to 0 if no options are held.
  const list = isListVisible && (
    <PortalCompletionList
      placement={portalListPlacement({
        anchor,
        field: frame,
        screen,
        keyboardHeight,
        headerBand,
        preferredMaxHeight: panelCap({
          maxDropdownHeight,
          autoHeightMode: false,
          windowHeight: screen.height,
          keyboardHeight,
          headerBand,
          fieldHeight: frame.height,
        }),
        optionCount: options?.length ?? 0,
        hasFooter: footer !== undefined,
        minWidth: props.dropdownMinWidth ?? 180,
        matchAnchorWidth: props.matchAnchorWidth ?? false,
        align: props.dropdownHorizontalAlign ?? 'left',
        offsetY: dropdownOffsetY,
        hasPortal: portal !== undefined,
      })}
      formKey={props.formKey}
      options={options ?? []}
      isLoading={isLoading || (options === undefined && !error)}
      error={error}
      usesGestureScroll={props.useGestureHandlerDropdownScroll ?? false}
      footer={footer}
      onTouch={session.listTouched}
      onPick={session.choose}
    />
  );
  const isListShown = Boolean(list);
  // The loop below starts once for each showing, yet calls the `placeList` of the latest render
  // through this event.
  const followForm = useEffectEvent(placeList);
  // Scrolling can move the field without rendering it, so the list is placed anew on each frame
  // while it shows. What `eachFrame` returns is the effect's cleanup.
  useEffect(() => (isListShown ? eachFrame(() => void followForm()) : undefined), [isListShown]);
  useBackButton(isListShown, leave);
  // The backdrop comes before the list, so the list is drawn above it and gets its own touches.
  usePortalContent(
    'portal-fast-autocomplete',
    list && (
      <>
        <PortalTouchThroughBackdrop anchor={anchor} onPressOutside={leave} />
        {list}
      </>
    ),
  );

  const height = props.inputHeight ?? 36;
  const containerStyle = props.inputContainerStyle ?? styles.usualSpace;
  // At rest a pressable text stands in for the input. A field that can't be typed in keeps that
  // text in every phase, even with `alwaysRenderInput`.
  const isInputDrawn = isEditable && (phase !== 'resting' || props.alwaysRenderInput);
  return (
    <View
      ref={container}
      collapsable={false}
      onLayout={event => setFrame(event.nativeEvent.layout)}
      style={[
        styles.outer,
        { height, minHeight: height, maxHeight: height },
        list && !portal && styles.raised,
      ]}
    >
      {list && !portal && (
        <>
          <View onStartShouldSetResponder={() => true} onResponderGrant={leave} style={styles.backdrop} />
          {list}
        </>
      )}
      {isInputDrawn ? (
        <OwnLogicalFocus>
          <TextInput
            ref={input}
            value={text}
            onChangeText={session.typed}
            onFocus={session.inputFocused}
            onBlur={session.inputBlurred}
            accessibilityLabel={props.validationLabel}
            placeholder={placeholder}
            placeholderTextColor={props.placeholderTextColor ?? normalColors.placeholderGray}
            editable={!readOnly}
            multiline={props.multiline}
            keyboardType={props.keyboardType}
            selectTextOnFocus={props.selectTextOnFocus ?? true}
            returnKeyType="done"
            submitBehavior="blurAndSubmit"
            autoCorrect={false}
            spellCheck={false}
            autoCapitalize="none"
            autoComplete="off"
            textContentType="none"
            importantForAutofill="no"
            containerStyle={[styles.inputRow, { height }, props.preserveStyleOnFocus && containerStyle]}
            style={[
              styles.input,
              { height },
              !props.preserveStyleOnFocus && containerStyle,
              normalStyles.normalText,
              props.inputStyle,
            ]}
            suffix={
              <View style={styles.suffix}>
                {isOpen && text !== '' && (
                  <ClearButton
                    size={20}
                    onPressIn={session.listTouched}
                    onPress={() => {
                      // The quiet term is emptied directly, so the search for everything doesn't
                      // wait for the typing delay.
                      session.pressClear();
                      setQuietTerm('');
                    }}
                  />
                )}
                {props.needSearchIcon && <SearchIcon />}
                {props.suffix}
              </View>
            }
          />
        </OwnLogicalFocus>
      ) : (
        <RestingField {...props} text={text} isOpen={isOpen} height={height} onPress={session.press} />
      )}
    </View>
  );
}

interface RestingFieldProps extends PortalFastAutoCompleteProps {
  text: string;
  isOpen: boolean;
  height: number;
  onPress: () => void;
}

/**
 * A read-only field still passes its press on: the session knows of `readOnly` from `follow` and
 * decides. Here it only loses the pressed look and is announced as disabled.
 */
function RestingField({ text, isOpen, height, readOnly, placeholder, onPress, ...props }: RestingFieldProps) {
  // Applied only while the text is empty, which is when the placeholder shows.
  const color = props.placeholderTextColor ?? normalColors.placeholderGray;
  return (
    <Pressable
      isField={true}
      accessibilityRole="combobox"
      accessibilityLabel={props.validationLabel}
      accessibilityValue={{ text }}
      accessibilityState={{ expanded: isOpen, disabled: readOnly }}
      onPress={onPress}
      style={({ pressed }) => [
        styles.restingField,
        { height },
        props.inputContainerStyle ?? styles.usualSpace,
        pressed && !readOnly && styles.pressed,
      ]}
    >
      <Text
        numberOfLines={1}
        style={[
          styles.restingText,
          normalStyles.normalText,
          text === '' ? { color } : normalStyles.commonTextColor,
          props.inputStyle,
        ]}
      >
        {text || placeholder}
      </Text>
      {props.needSearchIcon && <SearchIcon />}
      {props.suffix}
    </Pressable>
  );
}

/**
 * Without a portal the backdrop is a child of the small field, so it reaches 10,000 beyond each
 * edge to catch presses elsewhere on the screen. Its zIndex of 999 keeps it below the list, which
 * has 1000.
 */
const styles = StyleSheet.create({
  /** Takes a row's free width: a phone gives a field that is as wide as its content none. */
  outer: { flexGrow: 1, flexShrink: 1 },
  usualSpace: { paddingLeft: 5 },
  raised: { zIndex: 1000 },
  backdrop: {
    position: 'absolute',
    zIndex: 999,
    top: -10_000,
    right: -10_000,
    bottom: -10_000,
    left: -10_000,
  },
  inputRow: { flex: 1, zIndex: 1001 },
  input: { flex: 1, minWidth: 0, paddingHorizontal: 6, paddingVertical: 0, textAlignVertical: 'center' },
  suffix: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  restingField: { flexDirection: 'row', alignItems: 'center' },
  restingText: { flex: 1 },
  pressed: { opacity: 0.82 },
});
