/*
 * A field for choosing several records: at rest it shows the names its owner holds, a press swaps
 * in a search input, and the focus of that input opens a floating panel with tick boxes. Ticks
 * live in local state and reach the owner through `commit`; closing without it drops them.
 * Touching the panel can cost the input its focus, so a blur is judged only after a short delay,
 * and closes the panel unless `isInteracting` says that a touch is under way.
 */
import { useQuery } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StatusBar, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import type { CompleteRow } from '#/data/autoCompleteSources';
import { useAppStore } from '#/store/useAppStore';
import { FloatOver } from '../anchored/FloatOver';
import { measurePlace } from '../anchored/useAnchorFrame';
import { ANDROID_HEADER_HEIGHT } from '../header/navigationHeader';
import { SearchIcon } from '../icons/SearchIcon';
import { ClearButton } from '../input/ClearButton';
import { TextInput, type TextInputHandle } from '../input/TextInput';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { useActualDimensions } from '../portal/ActualDimensions';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';
import { MultiCompletionPanel } from './MultiCompletionPanel';
import { automaticHeight, panelBeside, type Rectangle } from './panelGeometry';
import { type FetchCompletions, normalizeCompleteResult } from './useCompletionRows';

const SCROLL_DELAY = 50;
/**
 * Shorter than INTERACTION_END_DELAY, so that a blur caused by a touch is judged while the touch
 * still counts. A finger lifted at 0 ms with a blur at 20 ms is judged at 50 ms, and the flag
 * falls only at 120 ms.
 */
const BLUR_DELAY = 30;
/** Android takes the focus from a field when something beside it is touched, and tells it late. */
const INTERACTION_END_DELAY = 120;

interface Props {
  value: readonly CompleteRow[];
  onValueChange: (rows: CompleteRow[]) => void;
  fetchDataApi: FetchCompletions;
  placeholder?: string;
  formKey?: string;
  where?: string;
  /**
   * Sent with the request but no part of the query key, so a change of it alone fetches nothing
   * new.
   */
  extra?: string;
  confirmLabel?: string;
  maxDropdownHeight?: number;
  /** Measures the field, to open the panel where it fits. */
  updatePosition?: boolean;
  onNeedScroll?: (field: Rectangle) => void;
  setScrollEnabled?: (enabled: boolean) => void;
  onInputFocus?: () => void;
  onInputBlur?: () => void;
  inputStyle?: StyleProp<TextStyle>;
  inputContainerStyle?: StyleProp<ViewStyle>;
}

/** Several records out of a list that can be searched. Ticks count once they are confirmed. */
export function MultiAutoComplete(props: Props) {
  const { value, formKey = 'multi_ac', where = '', extra = '', placeholder = '' } = props;
  const { maxDropdownHeight = 260, updatePosition = false, onNeedScroll } = props;
  const t = useTranslate();
  const { height: windowHeight } = useActualDimensions();
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  const container = useRef<View>(null);
  const input = useRef<TextInputHandle>(null);
  // The field as last measured; undefined until the first measurement is back.
  const inWindow = useRef<Rectangle>(undefined);
  const isInteracting = useRef(false);
  // Lets `blurred` and `leave` both report the loss of focus while the owner hears of it once.
  const hasFocus = useRef(false);
  // One pending timer for each name; see `later`.
  const timers = useRef<Record<string, ReturnType<typeof setTimeout>>>({});
  const [isEditing, setEditing] = useState(false);
  const [isOpen, setOpen] = useState(false);
  const [term, setTerm] = useState('');
  /** The ticks of this visit; null while nobody edits. */
  const [ticked, setTicked] = useState<readonly CompleteRow[] | null>(null);
  // Only null falls back to the owner's value: an empty list of ticks means that everything was
  // unticked.
  const chosen = ticked ?? value;
  const headerBand = ANDROID_HEADER_HEIGHT + (StatusBar.currentHeight ?? 0);

  // Each changed term is a query of its own, sent without a pause in typing. The panel gets
  // `isFetching`, so its loading text also replaces rows that are merely being refreshed. A term
  // asked again within 30 seconds is answered from what is kept.
  const { data, isFetching, error } = useQuery({
    queryKey: ['multi-autocomplete', where, formKey, term],
    queryFn: async () => normalizeCompleteResult(await props.fetchDataApi({ term, where, extra })),
    enabled: isOpen,
    staleTime: 30_000,
    gcTime: 300_000,
    retry: 1,
  });

  // Starting a name again cancels its earlier run, so repeated touches push the end of an
  // interaction back instead of ending it early.
  function later(name: string, delay: number, run: () => void) {
    clearTimeout(timers.current[name]);
    timers.current[name] = setTimeout(run, delay);
  }

  // An effect event reads the newest props and sizes without being a dependency; otherwise a new
  // `onNeedScroll` function on each render would measure again each time.
  const measure = useEffectEvent(() => {
    measurePlace(container.current, (x, y, width, height) => {
      const field = { x, y, width, height };
      inWindow.current = field;
      const { needsScroll } = automaticHeight(
        field,
        windowHeight,
        keyboardHeight,
        headerBand,
        maxDropdownHeight,
      );
      if (updatePosition && needsScroll) onNeedScroll?.(field);
    });
  });
  useEffect(() => {
    measure();
  }, [windowHeight, keyboardHeight, maxDropdownHeight, isOpen]);
  // The input is mounted by the same change of state, so focusing waits for the next frame, when
  // the ref is filled.
  useEffect(() => {
    if (isEditing) requestAnimationFrame(() => input.current?.focus());
  }, [isEditing]);
  // The record itself is captured and `later` writes into that same object, so timers started long
  // after mounting are cleared as well.
  useEffect(() => {
    const pending = timers.current;
    return () => Object.values(pending).forEach(clearTimeout);
  }, []);

  function endInteraction() {
    later('interaction', INTERACTION_END_DELAY, () => {
      isInteracting.current = false;
    });
  }

  // The flag has to stand before the action runs, because the action may itself take the focus
  // from the input.
  function interact(action: () => void) {
    isInteracting.current = true;
    action();
    endInteraction();
  }

  /** The search goes on: only a field that has the focus can lose it, and close. */
  function interactInPlace(action: () => void) {
    interact(action);
    input.current?.focus();
  }

  // The term is left as it is; the next press on the resting field empties it.
  function close() {
    setTicked(null);
    setOpen(false);
    setEditing(false);
  }

  function tellBlur() {
    if (!hasFocus.current) return;
    hasFocus.current = false;
    props.setScrollEnabled?.(true);
    props.onInputBlur?.();
  }

  // Scrolling is given back here as well, since `tellBlur` does nothing when the blur has already
  // been told.
  function leave() {
    close();
    props.setScrollEnabled?.(true);
    input.current?.blur();
    // The search field is gone before Android reports its loss of focus.
    tellBlur();
  }

  // The owner gets a fresh array it may keep and change. It is told first, because `leave` throws
  // the ticks away.
  function commit(rows: readonly CompleteRow[]) {
    props.onValueChange([...rows]);
    leave();
  }

  // Compares ids, as the same record may come back as another object. With 1 and 2 chosen,
  // flipping 2 leaves 1, and flipping 3 gives 1, 2, 3 with the new one last. A press on a name
  // commits this result, so the name of a ticked row takes it out.
  const flipped = (row: CompleteRow) =>
    chosen.some(({ id }) => id === row.id) ? chosen.filter(({ id }) => id !== row.id) : [...chosen, row];

  function focused() {
    hasFocus.current = true;
    setOpen(true);
    props.setScrollEnabled?.(false);
    props.onInputFocus?.();
    // The frame is read when the timer fires, not now, so the measurement made on opening can
    // still arrive in time.
    later('scroll', SCROLL_DELAY, () => {
      if (inWindow.current) onNeedScroll?.(inWindow.current);
    });
  }

  // The owner hears of the blur at once; only the closing waits, to see whether the panel was
  // touched.
  function blurred() {
    tellBlur();
    later('blur', BLUR_DELAY, () => {
      if (!isInteracting.current) close();
    });
  }

  return (
    <View ref={container} collapsable={false} style={styles.container}>
      {isEditing ? (
        <View style={[styles.field, props.inputContainerStyle]}>
          <TextInput
            ref={input}
            value={term}
            onChangeText={setTerm}
            onFocus={focused}
            onBlur={blurred}
            placeholder={placeholder}
            placeholderTextColor={normalColors.placeholderGray}
            returnKeyType="done"
            submitBehavior="blurAndSubmit"
            selectTextOnFocus={true}
            autoCorrect={false}
            spellCheck={false}
            autoCapitalize="none"
            autoComplete="off"
            style={[styles.input, normalStyles.normalText, props.inputStyle]}
          />
          {term !== '' && <ClearButton onPress={() => interactInPlace(() => setTerm(''))} size={20} />}
          <SearchIcon width={20} height={20} />
        </View>
      ) : (
        <Pressable
          isField={true}
          accessibilityRole="button"
          onPress={() => {
            // Each visit starts from what the owner holds now, with an empty search.
            setTicked(value);
            setTerm('');
            setEditing(true);
          }}
          style={[styles.field, props.inputContainerStyle]}
        >
          <Text
            style={[
              styles.summary,
              normalStyles.normalText,
              value.length === 0 && normalStyles.placeholderGray,
              props.inputStyle,
            ]}
          >
            {value.length === 0 ? placeholder : namesOf(value)}
          </Text>
          <SearchIcon width={20} height={20} />
        </Pressable>
      )}
      {isOpen && (
        <FloatOver
          anchorRef={container}
          place={field =>
            panelBeside(field, {
              maxDropdownHeight,
              autoHeightMode: updatePosition,
              windowHeight,
              keyboardHeight,
              headerBand,
              formScrolls: onNeedScroll !== undefined,
            })
          }
          onRequestClose={leave}
        >
          <MultiCompletionPanel
            rows={data ?? []}
            isLoading={isFetching}
            error={error}
            chosen={chosen}
            confirmLabel={props.confirmLabel ?? `${t('confirm')} (${chosen.length})`}
            onTouchStart={() => {
              // No end is scheduled yet, so a long press or a slow scroll is not cut short;
              // lifting the finger starts the timer.
              isInteracting.current = true;
            }}
            onTouchEnd={endInteraction}
            onTick={row => interactInPlace(() => setTicked(flipped(row)))}
            onPick={row => interact(() => commit(flipped(row)))}
            onConfirm={() => interact(() => commit(chosen))}
          />
        </FloatOver>
      )}
    </View>
  );
}

/**
 * Records without a name are left out, so 'A', '' and 'B' give 'A、B' with no doubled separator.
 */
function namesOf(rows: readonly CompleteRow[]): string {
  return rows
    .map(row => row.value)
    .filter(Boolean)
    .join('、');
}

const styles = StyleSheet.create({
  container: { flex: 1 },
  field: { minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: 8 },
  input: { flex: 1, minWidth: 0, height: 40, padding: 0, color: normalColors.emphasis },
  summary: { flex: 1, color: normalColors.emphasis },
});
