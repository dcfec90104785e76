/*
 * Offers three ranges that run up to now and one with two ends of the user's choice, and reports a
 * choice through `onChange`. The bar keeps no range of its own: which button is lit is worked out
 * anew from the `range` passed in. A shortcut is told from a picked range by its empty end, so a
 * start with no end means "up to now". The only state is whether the date picker is open.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { DateRangePicker } from '#/ui/date/DateRangePicker';
import { type FilterValue, isFilterRange } from '#/ui/filter/filterValues';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { DateFormatter } from '#/utils/DateFormatter';
import { parseInitialDate } from '#/utils/parseInitialDate';
import { firstDayOf } from './returnOrderListFilters';

interface Props {
  range: FilterValue;
  onChange: (range: { start: string; end: string }) => void;
}

type Shortcut = 'days30' | 'days180' | 'year';

/** The usual ranges, each up to now, and one that the user picks. */
export function ReturnOrderListDateBar({ range, onChange }: Props) {
  const t = useTranslate();
  const [isPicking, setPicking] = useState(false);
  const selected = selectedShortcut(range);
  // A filter value that is not a range counts as one with two empty ends, which lights no button
  // and gives the picker no dates to begin with.
  const [start, end] = isFilterRange(range) ? [String(range.start), String(range.end)] : ['', ''];
  // The order of these keys is the order of the buttons.
  const labels = { days30: `30${t('Day')}`, days180: `180${t('Day')}`, year: `1${t('Year')}` };
  // Needs both ends. A start alone that fits no shortcut lights nothing, and the last button then
  // keeps its general text.
  const isCustom = !selected && start !== '' && end !== '';

  return (
    <View style={styles.bar}>
      {Object.entries(labels).map(([shortcut, label]) => (
        <DateButton
          key={shortcut}
          text={label}
          isSelected={shortcut === selected}
          onPress={() => {
            // Worked out at the press and not while drawing, so a bar that was drawn before
            // midnight still counts from the current day.
            const first = shortcutStarts()[shortcut as Shortcut];
            // A second press on the lit shortcut loads nothing again. A picked range with the same
            // start still changes, since its end has to go.
            if (start !== first || end !== '') onChange({ start: first, end: '' });
          }}
        />
      ))}
      <DateButton
        text={start !== '' && end !== '' ? `${start}\n${end}` : t('selects_date')}
        isSelected={isCustom}
        isWide={true}
        onPress={() => setPicking(true)}
      />
      <DateRangePicker
        visible={isPicking}
        initialStartDate={start === '' ? null : parseInitialDate(start)}
        initialEndDate={end === '' ? null : parseInitialDate(end)}
        quickDays={noQuickDays}
        headerAutoFit={true}
        onConfirm={({ startDate, endDate }) =>
          onChange({ start: DateFormatter.toISO(startDate), end: DateFormatter.toISO(endDate) })
        }
        onCancel={() => {}}
        onClose={() => setPicking(false)}
      />
    </View>
  );
}

/**
 * Kept outside the component so that the picker gets the same array at each drawing.
 */
const noQuickDays: number[] = [];

/** The usual range that this is, if any. */
function selectedShortcut(range: FilterValue): Shortcut | undefined {
  if (!isFilterRange(range) || range.end || !range.start) return undefined;
  const starts = shortcutStarts();
  // Compared with the starts as of today: a shortcut chosen yesterday no longer matches after
  // midnight.
  return (['days30', 'days180', 'year'] as const).find(shortcut => starts[shortcut] === range.start);
}

function shortcutStarts(): Record<Shortcut, string> {
  const today = new Date();
  // A month below zero rolls back into the year before: in March 2025 this is month 2 - 12 = -10,
  // which gives March 2024. 29 February 2024 becomes 1 March 2023, as 2023 has no such day.
  const yearAgo = new Date(today.getFullYear(), today.getMonth() - 12, today.getDate());
  return { days30: firstDayOf(30), days180: firstDayOf(180), year: DateFormatter.toISO(yearAgo) };
}

interface DateButtonProps {
  text: string;
  isSelected: boolean;
  isWide?: boolean;
  onPress: () => void;
}

function DateButton({ text, isSelected, isWide = false, onPress }: DateButtonProps) {
  // The line break is what marks a text with two dates, which then gets two lines and smaller
  // type.
  const isRange = text.includes('\n');
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityState={{ selected: isSelected }}
      onPress={onPress}
      style={({ pressed }) => [styles.button, isWide && styles.wide, pressed && styles.pressed]}
    >
      <Text
        numberOfLines={isRange ? 2 : 1}
        adjustsFontSizeToFit={true}
        minimumFontScale={0.7}
        style={[styles.text, isRange && styles.range, isSelected && styles.selected]}
      >
        {text}
      </Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  bar: { height: 44, flexDirection: 'row', backgroundColor: normalColors.white },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4 },
  wide: { flex: 1.5 },
  pressed: { backgroundColor: normalColors.pageBgColor },
  text: { fontSize: 14, textAlign: 'center', color: normalColors.grayText },
  range: { fontSize: 12 },
  selected: { color: normalColors.themePrimary, fontWeight: 'bold' },
});
