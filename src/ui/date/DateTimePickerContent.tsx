/*
 * Draws one date as a row of wheels and turns a choice on one wheel into a whole new date. The
 * value is split into columns and their chosen texts; a choice goes through `turnWheel` together
 * with the limits, and the result goes to the owner, who has to pass it back as `value` for the
 * wheels to show it.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppLanguageRevision } from '../language/useAppLanguageRevision';
import { DateTimeWheelColumn } from './DateTimeWheelColumn';
import { type DatePickerUnits, datePickerViewLocale } from './datePickerViewLocale';
import {
  type DateTimePrecision,
  DEFAULT_MINIMUM_DATE,
  dateTimePickerValue,
  dateTimeWheels,
  defaultMaximumDate,
  turnWheel,
  type WheelKind,
} from './dateTimeWheels';
import { weekdayNames } from './weekdayNames';

interface Props {
  value: Date;
  onChange: (date: Date) => void;
  precision?: DateTimePrecision;
  minimumDate?: Date;
  maximumDate?: Date;
}

/** The wheels alone. */
export function DateTimePickerContent({
  value,
  onChange,
  precision = 'day',
  minimumDate = DEFAULT_MINIMUM_DATE,
  maximumDate = defaultMaximumDate(),
}: Props) {
  const texts = wheelTexts(useAppLanguageRevision());
  const latest = useRef(value);
  useEffect(() => {
    // A new value from the owner replaces what the wheels chose last.
    latest.current = value;
  }, [value]);

  function select(kind: WheelKind, text: string) {
    // Two wheels may turn before the owner has redrawn: the second builds on the first.
    const next = turnWheel(latest.current, kind, text, minimumDate, maximumDate);
    // Without a resulting date the owner isn't called and `latest` stays.
    if (!next) return;
    latest.current = next;
    onChange(next);
  }

  // Columns and chosen texts are matched by position below, so both must be made with the same
  // precision.
  const wheels = dateTimeWheels(value, precision, minimumDate, maximumDate, texts.weekdays);
  const chosen = dateTimePickerValue(value, precision);

  return (
    <View style={styles.wheels}>
      {wheels.map((wheel, at) => (
        <DateTimeWheelColumn
          key={wheel.kind}
          wheel={wheel}
          selected={chosen[at] ?? ''}
          unit={texts.units[wheel.kind]}
          share={wheelShare(wheel.kind, wheels.length)}
          onSelect={select}
        />
      ))}
    </View>
  );
}

/** Read anew with each language revision. */
function wheelTexts(_languageRevision: number): { units: DatePickerUnits; weekdays: string[] } {
  return { units: datePickerViewLocale(), weekdays: weekdayNames() };
}

/** With five wheels the day's weekday needs what the month can spare. */
function wheelShare(kind: WheelKind, wheelCount: number): number {
  // The 0.9 and 1.1 add up to 2, so the other columns keep their share of 1.
  if (wheelCount < 5) return 1;
  if (kind === 'month') return 0.9;
  return kind === 'day' ? 1.1 : 1;
}

const styles = StyleSheet.create({ wheels: { flexDirection: 'row', paddingHorizontal: 13 } });
