/*
 * Draws one field of a filter, with the control chosen by config.type, and reports what the user
 * does to the caller. The caller owns the value: dropdowns and text inputs send strings through
 * onChange, while the two date types only ask for a picker and show whatever value comes back. An
 * autocomplete sends its value when it is left and each text before that through onType. Focus,
 * blur and scroll requests go up with a source id, so the caller can tell the fields apart.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { getEmptyComplete } from '#/data/autoCompleteSources';
import type { DateFormat } from '#/utils/DateFormatter';
import { AutoComplete, type AutoCompleteHandle } from '../autocomplete/AutoComplete';
import { CustomDropdown } from '../dropdown/CustomDropdown';
import { CalendarIcon } from '../icons/CalendarIcon';
import { SearchIcon } from '../icons/SearchIcon';
import { ClearButton } from '../input/ClearButton';
import { TextInput } from '../input/TextInput';
import type { MeasureField } from '../keyboard/needScroll';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';
import { completionText, type FilterPopupConfig, type FilterValue, shownRange } from './filterValues';

interface Props {
  /** Fields of the same name in two drawers must not share their rows. */
  drawerId: string;
  config: FilterPopupConfig;
  /**
   * The shape depends on the type: a string for dropdown, text and date, an id with a value for an
   * autocomplete, a start with an end for a range. The fields test the shape before they use it,
   * and one that does not fit is drawn as if nothing were chosen.
   */
  value: FilterValue;
  dateFormat: DateFormat;
  onChange: (value: FilterValue) => void;
  /** Each text of an autocomplete, which reports its value only when it is left. */
  onType: (text: string) => void;
  onOpenPicker: (type: 'date' | 'dateRange') => void;
  onFocus: (type: 'keyboard' | 'autoComplete', sourceId: string) => void;
  /**
   * The id can be undefined here: an autocomplete's blur is passed on even without one, its focus
   * only with one.
   */
  onBlur: (sourceId: string | undefined) => void;
  onNeedScroll: (sourceId: string, measure: MeasureField) => void;
  /**
   * Serves as the autocomplete's ref, so it gets the handle on mount and null on unmount. If the
   * function changes between renders, React calls the old one with null and the new one with the
   * handle.
   */
  keepAutoComplete: (handle: AutoCompleteHandle | null) => void;
}

/**
 * In characters, for the label of an empty range: 8 are still drawn in normal text, 9 in small
 * text.
 */
const LONG_LABEL = 8;

/** One field of the filter drawer. */
export function FilterRow(props: Props) {
  const { config, value, onChange, keepAutoComplete } = props;
  // Only a missing label falls back to the key; an empty one stays empty.
  const label = config.label ?? config.key;

  switch (config.type) {
    case 'dropdown':
      return (
        <View style={styles.row}>
          <Label text={label} />
          <DropdownField {...props} label={label} />
          <View style={styles.corner} />
        </View>
      );
    case 'textInput':
      return <TextField {...props} />;
    // Only the text of the value goes into the input, not the id of a chosen suggestion. Since
    // onChange comes only when the field is left, the caller needs the latest onType text to
    // confirm while the field still has the focus; withTypedText merges it into the values. A
    // config without an api gets getEmptyComplete as its source.
    case 'complete':
      return (
        <View style={styles.row}>
          <AutoComplete
            ref={keepAutoComplete}
            formKey={`${props.drawerId}-${config.key}`}
            value={completionText(value)}
            fetchDataApi={config.api ?? getEmptyComplete}
            placeholder={config.placeholder}
            onValueChange={onChange}
            onInputChange={props.onType}
            useMeasure={true}
            blurReturn={true}
            maxDropdownHeight={400}
            autoHeightMode={true}
            deferDropdownUntilPositionUpdate={true}
            debounce={true}
            needSearchIcon={true}
            searchIcon={<SearchIcon width={14} height={14} />}
            inputContainerStyle={styles.autoComplete}
            inputStyle={[normalStyles.normalText, styles.completed]}
            keyboardType={config.autoCompleteKeyboard?.keyboardType}
            inputAccessoryViewID={config.autoCompleteKeyboard?.inputAccessoryViewID}
            onInputFocus={sourceId => {
              // Only the caller's callback depends on an id; the keyboard callback of the config
              // runs either way.
              if (sourceId) props.onFocus('autoComplete', sourceId);
              config.autoCompleteKeyboard?.onInputFocus?.(sourceId);
            }}
            onInputBlur={sourceId => {
              props.onBlur(sourceId);
              config.autoCompleteKeyboard?.onInputBlur?.(sourceId);
            }}
          />
        </View>
      );
    case 'date':
      return (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={label}
          onPress={() => props.onOpenPicker('date')}
          style={styles.row}
        >
          <Label text={label} />
          <Text style={styles.value}>{typeof value === 'string' && value ? value : '请选择日期'}</Text>
        </Pressable>
      );
    case 'dateRange':
      return <RangeField {...props} label={label} />;
    default:
      return null;
  }
}

function Label({ text }: { text: string }) {
  return <Text style={[normalStyles.normalText, normalStyles.placeholderGray]}>{text}</Text>;
}

/**
 * Looks up the label of the held key among the actions. With the keys '1' and '2', a value of '2'
 * shows the label of '2', while an undefined value leaves the text blank and gives the menu '1' as
 * its modelValue. Without actions the modelValue falls back to 'all'.
 */
function DropdownField({ config, value, onChange, label }: Props & { label: string }) {
  const actions = config.actions ?? [];
  const held = typeof value === 'string' ? value : undefined;
  const shown = held ? actions.find(({ key }) => key === held)?.label : undefined;
  return (
    <CustomDropdown
      accessibilityLabel={shown ? `${label} ${shown}` : label}
      actions={actions}
      modelValue={held ?? actions[0]?.key ?? 'all'}
      placement={config.placement ?? 'bottom'}
      onSelect={action => onChange(action.key)}
      containerStyle={styles.dropdown}
      triggerStyle={styles.dropdownTrigger}
    >
      <Text style={styles.value}>{shown ?? ''}</Text>
    </CustomDropdown>
  );
}

/**
 * The local focus state only picks the suffix: the clear button while the field has the focus and
 * some text, the search icon otherwise. The caller hears of the focus separately, through
 * scrollRequest.
 */
function TextField({ config, value, onChange, onFocus, onBlur, onNeedScroll }: Props) {
  const _t = useTranslate();
  const [focused, setFocused] = useState(false);
  const text = typeof value === 'string' ? value : '';
  const sourceId = `text-${config.key}`;
  return (
    <View style={styles.row}>
      <TextInput
        value={text}
        onChangeText={onChange}
        placeholder={config.placeholder ?? ''}
        placeholderTextColor={normalColors.placeholderGray}
        selectTextOnFocus={true}
        onFocus={() => setFocused(true)}
        onBlur={() => setFocused(false)}
        containerStyle={styles.text}
        inputStyle={[normalStyles.normalText, config.inputTextAlign === 'right' && styles.rightAligned]}
        suffix={
          focused && text !== '' ? (
            <ClearButton onPress={() => onChange('')} size={20} />
          ) : (
            <SearchIcon width={14} height={14} />
          )
        }
        scrollRequest={{
          scrollType: 'formLabel',
          sourceId,
          onInputFocus: () => onFocus('keyboard', sourceId),
          onNeedScroll: request => onNeedScroll(request.sourceId, request.measure),
          onCancelNeedScroll: onBlur,
        }}
      />
    </View>
  );
}

/**
 * Shows either both dates or the label as a placeholder, never half a range: with a start of
 * '2024-05-06' and an end of '' shownRange returns undefined and the label stays.
 */
function RangeField({ value, dateFormat, onOpenPicker, label }: Props & { label: string }) {
  const range = shownRange(value, dateFormat);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={range ? `${label} ${range.start} - ${range.end}` : label}
      hitSlop={10}
      onPress={() => onOpenPicker('dateRange')}
      style={styles.row}
    >
      {range ? (
        <View style={styles.range}>
          <Text style={styles.rangeEnd}>{String(range.start)}</Text>
          <Text style={styles.rangeDash}>-</Text>
          <Text style={styles.rangeEnd}>{String(range.end)}</Text>
        </View>
      ) : (
        <Text
          style={[
            label.length > LONG_LABEL ? normalStyles.smallText : normalStyles.normalText,
            normalStyles.placeholderGray,
          ]}
        >
          {label}
        </Text>
      )}
      <CalendarIcon />
    </Pressable>
  );
}

/**
 * The corner style has no size of its own: its two borders of 10, the left one transparent, meet
 * in a diagonal and leave a small triangle at the row's bottom right.
 */
const styles = StyleSheet.create({
  row: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 10,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  value: { minWidth: 100, textAlign: 'right', color: normalColors.ink, ...normalStyles.normalText },
  dropdown: { flex: 1, height: '100%' },
  dropdownTrigger: { flex: 1, alignItems: 'flex-end', justifyContent: 'center' },
  corner: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    borderLeftWidth: 10,
    borderBottomWidth: 10,
    borderLeftColor: 'transparent',
    borderBottomColor: normalColors.sectionBorderColor,
  },
  text: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  rightAligned: { textAlign: 'right' },
  autoComplete: { paddingLeft: 0, gap: 10 },
  completed: { paddingHorizontal: 0 },
  range: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  rangeEnd: { minWidth: 60, textAlign: 'center', color: normalColors.ink, ...normalStyles.normalText },
  rangeDash: { fontSize: 15, color: '#b1b1bb' },
});
