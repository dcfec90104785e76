/*
 * Shows a drawer of filter rows that edits a working copy of the values and keeps the field in use
 * clear of whatever covers it. Rows, pickers and resets write to the copy, while text typed into
 * an autocomplete waits in a ref until the field reports a value or a confirm merges it. For
 * visibility, one active field is tracked: a spacer below the rows takes the covered height, and
 * the list scrolls only once that spacer is laid out. Leaving the field drops its pending scroll.
 */
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { Keyboard, type ScrollView, TextInput, useWindowDimensions, View } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { parseInitialDate } from '#/utils/parseInitialDate';
import { measurePlace } from '../anchored/useAnchorFrame';
import type { AutoCompleteHandle } from '../autocomplete/AutoComplete';
import { DateRangePicker } from '../date/DateRangePicker';
import { DateTimePickerPopup } from '../date/DateTimePickerPopup';
import { userDateFormat } from '../date/userDateFormat';
import { useKeyboardToolbarBounds } from '../keyboard/KeyboardToolbarWindow';
import type { MeasureField } from '../keyboard/needScroll';
import { useKeyboardFooter } from '../keyboard/useKeyboardFooter';
import { useNeedScroll } from '../keyboard/useNeedScroll';
import { createPortalId } from '../portal/portalId';
import { FilterPopupDrawerHost } from './FilterPopupDrawerHost';
import { FilterPopupPanel } from './FilterPopupPanel';
import { FilterRow } from './FilterRow';
import {
  confirmedFilterValues,
  emptyRange,
  type FilterPopupConfig,
  type FilterValue,
  type FilterValues,
  isFilterRange,
  withTypedText,
} from './filterValues';

export interface FilterPopupHandle {
  /** Empties the working copy from outside the drawer. */
  handleReset(): void;
}

interface Props {
  ref?: Ref<FilterPopupHandle>;
  visible: boolean;
  configs: readonly FilterPopupConfig[];
  initialValues: FilterValues;
  resetValues: FilterValues;
  /**
   * Used only by the handle's handleReset, which falls back to resetValues; the drawer's own reset
   * button takes resetValues directly.
   */
  clearValues?: FilterValues;
  dateRangeHeaderAutoFit?: boolean;
  onClose: () => void;
  onConfirm: (values: FilterValues) => void;
}

type ActiveFieldType = 'keyboard' | 'autoComplete' | 'date' | 'dateRange';

/** The field that must stay visible. */
interface ActiveField {
  key: string;
  type: ActiveFieldType;
  /**
   * Tells one field's requests from another's. A picker for the key 'from' gets 'date-from'.
   */
  sourceId: string;
}

/**
 * Assumed heights of the pickers. They set the spacer and are also taken off the visible height,
 * so both uses must share these numbers.
 */
const PICKER_HEIGHTS = { date: 410, dateRange: 450 };
const AUTOCOMPLETE_MARGIN = 12;
/**
 * Milliseconds after a programmed scroll until the list counts as being at rest; a further scroll
 * starts the wait anew.
 */
const SETTLE_DELAY = 500;
const CLOSE_DELAY = 50;
const SHORT_LIST = 10;

/** Edits a copy of a list's filters in a drawer; the screen gets them only when the user confirms. */
export function FilterPopup(props: Props) {
  const { ref, visible, configs, initialValues, resetValues, onClose } = props;
  const width = useWindowDimensions().width * 0.8;
  // Selected here instead of left to the default argument of userDateFormat, so that a changed
  // configuration renders the drawer again.
  const fixConfiguration = useAppStore(state => state.fixConfiguration);
  const dateFormat = userDateFormat(fixConfiguration);

  const [values, setValues] = useState<FilterValues>(initialValues);
  const [picker, setPicker] = useState<{ key: string; type: 'date' | 'dateRange'; shown: boolean }>();

  // What the working copy was last loaded from. Comparing during render, not in an effect, keeps
  // stale values from being shown first. A new initialValues object or another number of configs
  // reloads the copy and drops the user's edits, so the owner must keep that object's identity
  // while the drawer is open.
  const [opened, setOpened] = useState<{ initialValues: FilterValues; count: number }>();
  // Forgetting the source on closing makes the next opening load again, even from the same object;
  // otherwise unconfirmed edits would come back.
  if (!visible && opened) setOpened(undefined);
  if (visible && (opened?.initialValues !== initialValues || opened.count !== configs.length)) {
    setOpened({ initialValues, count: configs.length });
    setValues(initialValues);
  }

  const [drawerId] = useState(() => createPortalId('filter'));
  const autoCompletes = useRef(new Map<string, AutoCompleteHandle>());
  /** In an autocomplete that hasn't reported yet: on a phone a button leaves the focus where it is. */
  const typed = useRef<{ key: string; text: string }>(undefined);
  const { listRef, viewportRef, ...field } = useVisibleField({
    scrollsByTouch: configs.length > SHORT_LIST,
    pickerShown: picker?.shown ? picker.type : undefined,
    onSettled: key => autoCompletes.current.get(key)?.updatePosition(),
  });

  // Pending text goes too, or a later confirm would merge it into a freshly loaded copy.
  const leaveFields = useEffectEvent(() => {
    typed.current = undefined;
    field.end();
    setPicker(undefined);
  });
  useEffect(() => {
    if (!visible) leaveFields();
    // Else the keyboard would stay up for a field that has gone.
    else return () => Keyboard.dismiss();
  }, [visible]);

  useImperativeHandle(ref, () => ({
    handleReset: () => setValues(props.clearValues ?? resetValues),
  }));

  function change(key: string, value: FilterValue) {
    // The reported value replaces the pending text, which a later confirm would otherwise still
    // merge.
    if (typed.current?.key === key) typed.current = undefined;
    setValues(current => ({ ...current, [key]: value }));
  }

  function openPicker(key: string, type: 'date' | 'dateRange') {
    // The field becomes active before the keyboard is dismissed: onKeyboardHide then finds a
    // picker field and returns, instead of ending it and scrolling to the top.
    field.begin({ key, type, sourceId: `${type}-${key}` });
    Keyboard.dismiss();
    setPicker({ key, type, shown: true });
  }

  function closePicker() {
    // Only shown changes. Key and type stay, so a hidden picker keeps its value and a late
    // callback still knows its field.
    setPicker(current => current && { ...current, shown: false });
    field.end();
  }

  function reset() {
    // Unreported text lives in the input and not in the values, so the input is cleared itself.
    // Setting the values afterwards overrides any change that clearing reports.
    if (typed.current) autoCompletes.current.get(typed.current.key)?.clear();
    setValues(resetValues);
  }

  function confirm() {
    // The button may leave the focus in the field, so pending text is merged here. For an
    // autocomplete 'factory' with the typed text 'Rossi', the owner gets { factory: { id: '',
    // value: 'Rossi' } }.
    const edited = withTypedText(values, typed.current);
    props.onConfirm(confirmedFilterValues(configs, edited, resetValues, dateFormat));
    // The owner has the values before it is asked to close.
    setTimeout(onClose, CLOSE_DELAY);
  }

  const picked = picker && values[picker.key];
  // A missing value or one of another kind opens the range picker empty.
  const pickedRange = isFilterRange(picked) ? picked : emptyRange;
  const rangeEnd = (end: Date | string) => (end ? parseInitialDate(end) : null);

  return (
    <FilterPopupDrawerHost visible={visible} width={width} onClose={onClose}>
      <FilterPopupPanel
        width={width}
        scrollLocked={field.scrollsByTouch}
        filterScrollViewRef={listRef}
        viewportRef={viewportRef}
        onScroll={field.onScroll}
        onScrollEnd={field.settle}
        onReset={reset}
        onConfirm={confirm}
      >
        {configs.map(config => {
          const { key } = config;
          // Judged on the working copy, so a row can come and go while others are edited. Its
          // value stays in the copy while it is hidden.
          if (config.hideWhen?.(values)) return null;
          return (
            <View key={key} ref={row => field.keepRow(key, row)} collapsable={false}>
              <FilterRow
                drawerId={drawerId}
                config={config}
                value={values[key]}
                dateFormat={dateFormat}
                onChange={value => change(key, value)}
                onType={text => {
                  // A ref, so typing doesn't render the whole drawer for each character.
                  typed.current = { key, text };
                }}
                onOpenPicker={type => openPicker(key, type)}
                onFocus={(type, sourceId) => field.begin({ key, type, sourceId })}
                onBlur={field.blur}
                onNeedScroll={field.needScroll}
                keepAutoComplete={handle => {
                  // A null handle removes the entry, so no call reaches an autocomplete that has
                  // gone.
                  if (handle) autoCompletes.current.set(key, handle);
                  else autoCompletes.current.delete(key);
                }}
              />
            </View>
          );
        })}
        <View
          onLayout={event => field.spacerLaidOut(event.nativeEvent.layout.height)}
          style={{ height: field.spacerHeight }}
        />
      </FilterPopupPanel>
      {configs.some(({ type }) => type === 'date') && (
        <DateTimePickerPopup
          visible={picker?.type === 'date' && picker.shown}
          initialDate={typeof picked === 'string' ? picked : ''}
          onConfirm={text => picker && change(picker.key, text)}
          onClose={closePicker}
        />
      )}
      {configs.some(({ type }) => type === 'dateRange') && (
        <DateRangePicker
          visible={picker?.type === 'dateRange' && picker.shown}
          maskClosable={true}
          initialDateType="start"
          initialStartDate={rangeEnd(pickedRange.start)}
          initialEndDate={rangeEnd(pickedRange.end)}
          headerAutoFit={props.dateRangeHeaderAutoFit}
          quickDays={configs.find(({ key }) => key === picker?.key)?.quickDays}
          onConfirm={({ startDate, endDate }) =>
            picker && change(picker.key, { start: startDate, end: endDate })
          }
          onCancel={() => picker && change(picker.key, emptyRange)}
          onClose={closePicker}
        />
      )}
    </FilterPopupDrawerHost>
  );
}

interface VisibleFieldOptions {
  scrollsByTouch: boolean;
  pickerShown?: 'date' | 'dateRange';
  /** The list has come to rest: an autocomplete's rows are placed anew. */
  onSettled: (key: string) => void;
}

/** Keeps the active field clear of keyboard, toolbar and pickers. */
function useVisibleField({ scrollsByTouch, pickerShown, onSettled }: VisibleFieldOptions) {
  const listRef = useRef<ScrollView>(null);
  const viewportRef = useRef<View>(null);
  const rows = useRef(new Map<string, View>());
  // Frames, timers and measurements compare this object by identity. begin stores a new one, so
  // work left from an earlier focus is dropped even when it was for the same field.
  const active = useRef<ActiveField>(undefined);
  const settleTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // The height last laid out, which can lag behind the height asked for.
  const spacer = useRef(0);
  const [activeType, setActiveType] = useState<ActiveFieldType>();
  const toolbar = useKeyboardToolbarBounds();

  // These callbacks use scroll, which is declared further down, so they may run only after this
  // render and not during it.
  const footer = useKeyboardFooter({
    onKeyboardShow() {
      const field = active.current;
      if (!field) return;
      scroll.beginNeedScroll(field.sourceId);
      nextFrame(field);
    },
    onKeyboardHide() {
      const field = active.current;
      // Opening a picker hides the keyboard on purpose, and its field has to stay active.
      if (field?.type === 'date' || field?.type === 'dateRange') return;
      // The keyboard has gone but an input still has the focus: only the pending scroll is
      // dropped, and the field stays active for when the keyboard returns.
      if (field && TextInput.State.currentlyFocusedInput()) {
        clearTimeout(settleTimer.current);
        scroll.cancelNeedScroll(field.sourceId);
        return;
      }
      end();
      listRef.current?.scrollTo({ y: 0, animated: false });
    },
  });
  const scroll = useNeedScroll({
    viewportRef,
    scrollTo(y, animated) {
      listRef.current?.scrollTo({ y, animated });
      clearTimeout(settleTimer.current);
      settleTimer.current = setTimeout(settle, SETTLE_DELAY);
    },
    getExtraHeight: ({ scrollType }) => (scrollType === 'autoComplete' ? AUTOCOMPLETE_MARGIN : 0),
    // The part of the list that nothing covers. A date picker leaves 700 - 410 = 290 of a list 700
    // high. With a toolbar the visible part ends at its top: for a list that starts at 100 and a
    // toolbar at 400 that is 300, held between 0 and the list's height.
    getVisibleHeight(viewportHeight, _scrollType, viewportY) {
      const type = active.current?.type;
      if (type === 'date' || type === 'dateRange') return viewportHeight - PICKER_HEIGHTS[type];
      if (toolbar) return Math.min(viewportHeight, Math.max(0, toolbar.top - viewportY));
      return viewportHeight - footer.keyboardHeight;
    },
    getScrollEnabled: () => active.current !== undefined,
  });

  function begin(field: ActiveField) {
    // A picker's room comes from its own fixed height, so whatever an earlier input left in the
    // footer is cleared first.
    if (field.type === 'date' || field.type === 'dateRange') end();
    clearTimeout(settleTimer.current);
    active.current = field;
    setActiveType(field.type);
    scroll.beginNeedScroll(field.sourceId);
    if (field.type === 'keyboard' || field.type === 'autoComplete') footer.setInputFocused('keyboard');
    nextFrame(field);
  }

  function blur(sourceId: string | undefined) {
    // The next field's focus can arrive before the last one's blur; without the id check that late
    // blur would end the new field.
    if (!active.current || active.current.sourceId !== sourceId) return;
    active.current = undefined;
    setActiveType(undefined);
    clearTimeout(settleTimer.current);
    scroll.cancelNeedScroll(sourceId);
    footer.notifyInputBlur();
  }

  // Unlike blur it asks for no id and ends whatever is active.
  function end() {
    active.current = undefined;
    setActiveType(undefined);
    clearTimeout(settleTimer.current);
    scroll.abortNeedScroll();
    footer.clearFooter();
  }

  /** Runs once the space below the rows is as high as it has to be. */
  const showField = useEffectEvent((measureInput?: MeasureField) => {
    const field = active.current;
    if (!field) return;
    const isPicker = field.type === 'date' || field.type === 'dateRange';
    const expected = isPicker ? PICKER_HEIGHTS[field.type as 'date' | 'dateRange'] : footer.footerInset;
    // An input has nothing to be cleared from until the keyboard is up; onKeyboardShow then tries
    // again.
    if (!isPicker && !footer.keyboardVisible) return;
    // The list can't scroll past its content, so this waits for the spacer. With a date picker and
    // the spacer still at 0 it returns, and spacerLaidOut calls again at 410. The tolerance
    // absorbs rounding in layout.
    if (Math.abs(spacer.current - expected) >= 1) return;
    const measure: MeasureField = callback => {
      // The input's own measurement is preferred; without one the whole row is measured.
      const measureField = measureInput ?? (report => measurePlace(rows.current.get(field.key), report));
      measureField((x, y, width, height) => {
        // A measurement may arrive after the user has moved on, and an old field must not scroll
        // the list.
        if (active.current !== field) return;
        callback(x, y, width, height);
        if (field.type === 'autoComplete') onSettled(field.key);
      });
    };
    const scrollType = field.type === 'autoComplete' ? 'autoComplete' : 'formLabel';
    scroll.onNeedScroll(undefined, scrollType, undefined, measure, field.sourceId);
  });

  function nextFrame(field: ActiveField) {
    // Waits a frame so that a state change made along with the call can be rendered, then checks
    // that the field is still the active one.
    requestAnimationFrame(() => {
      if (active.current === field) showField();
    });
  }

  // Reached both from the end of a touch scroll and from the timer after a programmed one, so
  // whichever comes first cancels the timer.
  function settle() {
    clearTimeout(settleTimer.current);
    const field = active.current;
    if (field?.type !== 'autoComplete') return;
    requestAnimationFrame(() => {
      if (active.current === field) onSettled(field.key);
    });
  }

  const { footerInset, keyboardHeight, keyboardVisible } = footer;
  // A change in what covers the list leads to another attempt. The cleanup cancels the waiting
  // frame, so quick successive changes end in one scroll.
  useEffect(() => {
    const frame = requestAnimationFrame(() => showField());
    return () => cancelAnimationFrame(frame);
  }, [footerInset, keyboardHeight, keyboardVisible, toolbar?.top, pickerShown]);

  const leave = useEffectEvent(end);
  // With no dependencies the cleanup runs on unmount, where it stops the timer and any pending
  // scroll.
  useEffect(() => () => leave(), []);

  return {
    listRef,
    viewportRef,
    begin,
    blur,
    end,
    settle,
    onScroll: scroll.onScroll,
    /** The rows of an autocomplete must not move under the finger. */
    scrollsByTouch: activeType === undefined ? scrollsByTouch : activeType !== 'autoComplete',
    spacerHeight: pickerShown ? PICKER_HEIGHTS[pickerShown] : footerInset,
    spacerLaidOut(height: number) {
      spacer.current = height;
      showField();
    },
    needScroll(sourceId: string, measure: MeasureField) {
      // A request from a field that is no longer active is ignored.
      if (active.current?.sourceId === sourceId) showField(measure);
    },
    // React passes null when a row unmounts, for instance one that has become hidden, and its
    // entry goes with it.
    keepRow(key: string, row: View | null) {
      if (row) rows.current.set(key, row);
      else rows.current.delete(key);
    },
  };
}
