/*
 * Lets the user choose a start and an end date in a popup, with one set of wheels for both. The
 * owner's initial dates are taken into `range`, where the wheels change the side picked in the
 * switch. The owner hears of the result only through Confirm or a quick button, and both go
 * through `finish`, which reports and then closes the popup. The state is brought in line with
 * `visible` and the initial dates during rendering, not in an effect.
 */
import { useRef, useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { DateFormatter } from '#/utils/DateFormatter';
import { startOfDay } from '#/utils/startOfDay';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from '../popup/AutoHeightCustomPopup';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { DateTimePickerContent } from './DateTimePickerContent';
import { WHEEL_HEIGHT } from './DateTimeWheelColumn';
import { DEFAULT_MINIMUM_DATE, defaultMaximumDate } from './dateTimeWheels';
import { userDateFormat } from './userDateFormat';

type RangeSide = 'start' | 'end';

export interface DateRange {
  startDate: Date;
  endDate: Date;
}

interface Props {
  visible: boolean;
  onClose: () => void;
  onCancel: () => void;
  onConfirm: (range: DateRange) => void;
  initialStartDate?: Date | null;
  initialEndDate?: Date | null;
  minimumDate?: Date;
  maximumDate?: Date;
  maskClosable?: boolean;
  /** The side edited first. */
  initialDateType?: RangeSide;
  /**
   * An empty list removes the row of quick buttons. The numbers also serve as the buttons' keys,
   * so they must differ from each other.
   */
  quickDays?: readonly number[];
  /** Puts the switch between start and end on a row of its own. */
  stackedHeader?: boolean;
  /** Lets the header's texts shrink to fit. */
  headerAutoFit?: boolean;
}

const defaultQuickDays = [3, 7, 30];

export function DateRangePicker({
  visible,
  onClose,
  onCancel,
  onConfirm,
  initialStartDate,
  initialEndDate,
  minimumDate = DEFAULT_MINIMUM_DATE,
  maximumDate = defaultMaximumDate(),
  maskClosable = false,
  initialDateType = 'end',
  quickDays = defaultQuickDays,
  stackedHeader = false,
  headerAutoFit = false,
}: Props) {
  const translate = useTranslate();
  const popup = useRef<AutoHeightCustomPopupHandle>(null);
  // Built anew at each render, so it has to be compared by its times, not by identity.
  const initial: RangeState = {
    start: validDate(initialStartDate),
    end: validDate(initialEndDate),
    side: initialDateType,
  };
  const [range, setRange] = useState(() => openedRange(initial));
  const [opened, setOpened] = useState<RangeState | null>(null);
  // Until the opening animation has ended, a blank of the wheels' height holds their place, so the
  // sheet doesn't change its layout when they come.
  const [wheelsShown, setWheelsShown] = useState(false);

  // Taken at each opening, and while open only when the owner really hands other dates.
  if (!visible && opened) setOpened(null);
  // An owner may create equal `Date` objects at each render; comparing times keeps those from
  // wiping what the user has turned. State set while rendering makes React render again at once,
  // and it settles because `opened` then matches `initial`.
  if (visible && (!opened || !sameRange(opened, initial))) {
    // Other dates handed over while the popup is open leave the wheels standing; only a new
    // opening goes back to the blank.
    if (!opened) setWheelsShown(false);
    setOpened(initial);
    setRange(openedRange(initial));
  }

  // The quick buttons come here too, so one press on them confirms and closes without Confirm. The
  // range they pass leaves the edited `range` as it is.
  function finish(chosen: DateRange) {
    onConfirm(chosen);
    popup.current?.handleClose();
  }

  const { side } = range;
  const actions = { stackedHeader, headerAutoFit };
  const sideSwitch = (
    <SideSwitch
      {...actions}
      range={range}
      labels={{ start: translate('start_time'), end: translate('end_time') }}
      onChange={next => setRange({ ...range, side: next })}
    />
  );

  return (
    <AutoHeightCustomPopup
      ref={popup}
      visible={visible}
      onClose={onClose}
      onOpenAnimationEnd={() => setWheelsShown(true)}
      maskClosable={maskClosable}
      openDuration={200}
      closeDuration={200}
      popupStyle={styles.popup}
    >
      <View style={styles.sheet}>
        {quickDays.length > 0 && (
          <View style={styles.quickRow}>
            {quickDays.map(days => (
              <QuickButton
                key={days}
                label={`${days}${translate('Day2')}`}
                onPress={() => finish(quickRange(range.end, days))}
              />
            ))}
          </View>
        )}
        <View style={[styles.actionRow, stackedHeader && styles.stackedActionRow]}>
          <ActionButton
            {...actions}
            label={translate('Cancel')}
            onPress={() => {
              // The edited dates aren't handed over, and the next opening starts from the initial
              // ones again.
              onCancel();
              popup.current?.handleClose();
            }}
          />
          {!stackedHeader && sideSwitch}
          <ActionButton
            {...actions}
            label={translate('Confirm')}
            onPress={() => finish(orderedRange(range))}
          />
        </View>
        {stackedHeader && <View style={styles.switchRow}>{sideSwitch}</View>}
        {visible && wheelsShown ? (
          <DateTimePickerContent
            // A wheel that still turns when the side is changed keeps to its own date.
            key={side}
            value={range[side]}
            onChange={date => setRange(current => ({ ...current, [side]: date }))}
            minimumDate={minimumDate}
            maximumDate={maximumDate}
          />
        ) : (
          <View style={styles.blank} />
        )}
      </View>
    </AutoHeightCustomPopup>
  );
}

/**
 * What the owner hands over: either date may be missing.
 */
interface RangeState {
  start?: Date;
  end?: Date;
  side: RangeSide;
}

/**
 * What the user edits: both dates are there, so the wheels and the switch needn't check for a
 * missing one.
 */
type OpenedRange = { start: Date; end: Date; side: RangeSide };

/**
 * A missing date becomes today, each side on its own: a given start with no end runs from that
 * start to today.
 */
function openedRange({ start, end, side }: RangeState): OpenedRange {
  return { start: start ?? startOfDay(new Date()), end: end ?? startOfDay(new Date()), side };
}

/** An unreadable date can't be shown, nor compared. */
function validDate(date: Date | null | undefined): Date | undefined {
  // NaN doesn't equal itself, so an invalid date let through would make `sameRange` false at each
  // render, and the updates made while rendering would never settle.
  return date && !Number.isNaN(date.getTime()) ? date : undefined;
}

/**
 * Two missing dates count as equal, since undefined equals undefined. The side is compared as
 * well, so a new `initialDateType` during an open popup also starts the range afresh.
 */
function sameRange(a: RangeState, b: RangeState): boolean {
  return (
    a.start?.getTime() === b.start?.getTime() && a.end?.getTime() === b.end?.getTime() && a.side === b.side
  );
}

/**
 * Neither side limits the other while the wheels turn, so the order is put right only here: a
 * start of 24 May with an end of 10 May becomes 10 to 24 May. Equal dates stay as they are.
 */
export function orderedRange({ start, end }: { start: Date; end: Date }): DateRange {
  return start > end ? { startDate: end, endDate: start } : { startDate: start, endDate: end };
}

/** The last `days` days up to the chosen end. */
export function quickRange(end: Date, days: number): DateRange {
  // The end day counts as one of the days, hence `1 - days`: for 20 May and 7 the offset is -6,
  // which gives 14 to 20 May. With 1 the range is the end day alone.
  const endDate = startOfDay(end);
  return { startDate: startOfDay(end, 1 - days), endDate };
}

function QuickButton({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [styles.quickButton, pressed && styles.filled]}
    >
      {({ pressed }) => <Text style={[styles.quickText, pressed && styles.filledText]}>{label}</Text>}
    </Pressable>
  );
}

interface HeaderFit {
  stackedHeader: boolean;
  headerAutoFit: boolean;
}

/**
 * Later styles win: with both header options set, the width of 22% replaces the fixed 72, while
 * the stacked height of 34 stays.
 */
function ActionButton({ label, onPress, ...fit }: HeaderFit & { label: string; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={10}
      onPress={onPress}
      style={[
        styles.action,
        fit.stackedHeader && styles.stackedAction,
        fit.headerAutoFit && styles.fittedAction,
      ]}
    >
      <Text {...fittedText(fit)} style={[styles.actionText, fit.stackedHeader && styles.stackedActionText]}>
        {label}
      </Text>
    </Pressable>
  );
}

interface SwitchProps extends HeaderFit {
  range: OpenedRange;
  labels: Record<RangeSide, string>;
  onChange: (side: RangeSide) => void;
}

/**
 * Shows only the two labels, but gives a screen reader the date of each side too, so both can be
 * heard without switching.
 */
function SideSwitch({ range, labels, onChange, ...fit }: SwitchProps) {
  // With either header option the two halves split the switch's width evenly; otherwise each is at
  // least `SIDE_WIDTH` wide.
  const shared = fit.stackedHeader || fit.headerAutoFit;
  return (
    <View style={[styles.switch, fit.headerAutoFit && !fit.stackedHeader && styles.fittedSwitch]}>
      {(['start', 'end'] as const).map(side => {
        const active = side === range.side;
        return (
          <Pressable
            key={side}
            accessibilityRole="button"
            accessibilityLabel={`${labels[side]} ${DateFormatter.format(range[side], userDateFormat())}`}
            accessibilityState={{ selected: active }}
            onPress={() => onChange(side)}
            style={[
              styles.side,
              shared && styles.sharedSide,
              active && styles.filled,
              side === 'start' ? styles.startSide : styles.endSide,
            ]}
          >
            <Text {...fittedText(fit)} style={[styles.sideText, active && styles.filledText]}>
              {labels[side]}
            </Text>
          </Pressable>
        );
      })}
    </View>
  );
}

/**
 * Without either option the text keeps its size and may wrap. Otherwise it stays on one line and
 * shrinks as needed: the stacked action text of 16 down to 11.2, or down to 8 with
 * `headerAutoFit`, which takes precedence.
 */
function fittedText({ stackedHeader, headerAutoFit }: HeaderFit) {
  if (!stackedHeader && !headerAutoFit) return {};
  return { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale: headerAutoFit ? 0.5 : 0.7 };
}

/** On a narrow screen the actions beside the switch keep their room. */
const SIDE_WIDTH = Math.min(100, (Dimensions.get('window').width - 190) / 2);

/**
 * `SIDE_WIDTH` is worked out once, as the module loads: a window 360 wide gives (360 - 190) / 2 =
 * 85, one of 390 or more gives 100. A later rotation doesn't change it.
 */
const styles = StyleSheet.create({
  popup: { height: 450, maxHeight: '100%', borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  sheet: {
    height: 430,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: normalColors.white,
  },
  quickRow: { flexDirection: 'row', gap: 20, marginHorizontal: 20, marginTop: 18, marginBottom: 8 },
  quickButton: {
    flex: 1,
    paddingVertical: 4,
    alignItems: 'center',
    borderWidth: 1,
    borderRadius: 1,
    borderColor: normalColors.themePrimary,
    backgroundColor: normalColors.white,
  },
  quickText: { fontSize: 16, fontWeight: '600', color: normalColors.themePrimary },
  filled: { backgroundColor: normalColors.themePrimary },
  filledText: { color: normalColors.white },

  actionRow: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
    paddingVertical: 18,
  },
  stackedActionRow: { paddingVertical: 0 },
  switchRow: { paddingHorizontal: 20, paddingBottom: 2 },
  action: { minWidth: 45, paddingHorizontal: 4, alignItems: 'center', justifyContent: 'center' },
  stackedAction: { width: 72, minHeight: 34, paddingHorizontal: 0 },
  fittedAction: { width: '22%', minWidth: 0, paddingHorizontal: 0 },
  actionText: { fontSize: 18, lineHeight: 26, fontWeight: '600', color: normalColors.themePrimary },
  stackedActionText: { fontSize: 16, lineHeight: 22 },

  switch: {
    flexDirection: 'row',
    borderWidth: 1,
    borderRadius: 18,
    borderColor: normalColors.themePrimary,
  },
  fittedSwitch: { flex: 1, marginHorizontal: 4 },
  side: { minWidth: SIDE_WIDTH, paddingVertical: 5, paddingHorizontal: 10, alignItems: 'center' },
  sharedSide: { flex: 1, minWidth: 0, paddingHorizontal: 4 },
  startSide: { borderTopLeftRadius: 15, borderBottomLeftRadius: 15 },
  endSide: { borderTopRightRadius: 15, borderBottomRightRadius: 15 },
  sideText: { fontSize: 16, lineHeight: 22, fontWeight: '600', color: normalColors.themePrimary },
  blank: { height: WHEEL_HEIGHT },
});
