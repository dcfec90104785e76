/*
 * Shows a bottom sheet in which a date, and if asked a time, is turned on wheels and handed back
 * as text. The sheet keeps its own draft date: it is seeded from initialDate at each opening,
 * changed by the wheels through setDate, and reaches the caller when Confirm or Today is pressed.
 * Both buttons end in confirm, which builds the text with confirmedText, calls onConfirm and then
 * asks the popup to close. Cancel closes without calling onConfirm, so the draft is dropped at the
 * next opening.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { type DateFormat, DateFormatter } from '#/utils/DateFormatter';
import { twoDigits } from '#/utils/twoDigits';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from '../popup/AutoHeightCustomPopup';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { DateTimePickerContent } from './DateTimePickerContent';
import { WHEEL_HEIGHT } from './DateTimeWheelColumn';
import {
  type DateTimePrecision,
  DEFAULT_MINIMUM_DATE,
  defaultMaximumDate,
  parseInitialDateTime,
  withinBounds,
} from './dateTimeWheels';
import { userDateFormat } from './userDateFormat';

interface Props {
  visible: boolean;
  onClose: () => void;
  /** Receives the chosen moment in the user's form. */
  onConfirm: (text: string) => void;
  title?: string;
  /** Read each time the sheet opens. */
  initialDate?: Date | string | null;
  /**
   * Sets which wheels appear and also how much of the time confirmedText writes.
   */
  precision?: DateTimePrecision;
  maskClosable?: boolean;
  /** The sheet's left button leaves the date as it was; else it chooses today. */
  canCancel?: boolean;
  /**
   * Defaults to 1 January 1990. Today is held to this bound as well as the wheels.
   */
  minimumDate?: Date;
  /**
   * Defaults to the last second of 2030 or of next year, whichever is later.
   */
  maximumDate?: Date;
  /**
   * When left out, userDateFormat is asked at the moment of confirming, not at opening.
   */
  format?: DateFormat;
  /** Drawn at the top of the sheet. */
  portalAccessory?: ReactNode;
}

export function DateTimePickerPopup({
  visible,
  onClose,
  onConfirm,
  title,
  initialDate,
  precision = 'day',
  maskClosable = false,
  canCancel = false,
  minimumDate = DEFAULT_MINIMUM_DATE,
  maximumDate = defaultMaximumDate(),
  format,
  portalAccessory,
}: Props) {
  const translate = useTranslate();
  const popup = useRef<AutoHeightCustomPopupHandle>(null);
  const [date, setDate] = useState(() => parseInitialDateTime(initialDate));
  const [wasVisible, setWasVisible] = useState(visible);
  // Setting state while rendering makes React render again before it goes on to the children, so
  // the wheels mount with the fresh date. An effect would let them show the previous draft first.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setDate(parseInitialDateTime(initialDate));
  }

  // Takes the date as an argument because setDate does not change the date of the running render:
  // confirmToday would otherwise send the old draft.
  function confirm(chosen: Date) {
    onConfirm(confirmedText(chosen, precision, format ?? userDateFormat()));
    popup.current?.handleClose();
  }

  function confirmToday() {
    // Today can lie outside the bounds. With a maximum of 31 December 2020, a press in a later
    // year confirms that maximum.
    const today = withinBounds(new Date(), minimumDate, maximumDate);
    setDate(today);
    confirm(today);
  }

  return (
    <AutoHeightCustomPopup
      ref={popup}
      visible={visible}
      onClose={onClose}
      maskClosable={maskClosable}
      popupStyle={styles.popup}
    >
      <View style={styles.sheet}>
        {portalAccessory}
        <View style={styles.header}>
          {canCancel ? (
            <HeaderAction label={translate('Cancel')} onPress={() => popup.current?.handleClose()} />
          ) : (
            <HeaderAction label={translate('Today')} onPress={confirmToday} />
          )}
          <Text numberOfLines={1} style={styles.title}>
            {title ?? translate('Please select date')}
          </Text>
          <HeaderAction label={translate('Confirm')} onPress={() => confirm(date)} />
        </View>
        {visible ? (
          <DateTimePickerContent
            value={date}
            onChange={setDate}
            precision={precision}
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
 * Builds the text step by step and returns at the asked precision. For 6 May 2024 at 09:05 in ISO,
 * "hour" gives "2024-05-06 09", "minute" adds ":05", and "second" ends in ":00" whatever seconds
 * the date holds.
 */
export function confirmedText(date: Date, precision: DateTimePrecision, format: DateFormat): string {
  const day = DateFormatter.format(date, format);
  if (precision === 'day') return day;
  const hour = `${day} ${twoDigits(date.getHours())}`;
  if (precision === 'hour') return hour;
  const minute = `${hour}:${twoDigits(date.getMinutes())}`;
  return precision === 'minute' ? minute : `${minute}:00`;
}

function HeaderAction({ label, onPress }: { label: string; onPress: () => void }) {
  return (
    <Pressable accessibilityRole="button" hitSlop={12} onPress={onPress} style={styles.action}>
      <Text style={styles.actionText}>{label}</Text>
    </Pressable>
  );
}

/**
 * The title is positioned absolutely, so it stays centred however wide the two actions are. The
 * blank view holds the place of the wheels while the sheet is not visible.
 */
const styles = StyleSheet.create({
  popup: { minHeight: 410, borderTopLeftRadius: 20, borderTopRightRadius: 20 },
  sheet: {
    minHeight: 390,
    paddingBottom: 20,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: normalColors.white,
  },
  header: {
    height: 76,
    paddingHorizontal: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  action: { minWidth: 45 },
  actionText: { fontSize: 18, lineHeight: 26, fontWeight: '600', color: normalColors.themePrimary },
  title: {
    position: 'absolute',
    left: 80,
    right: 80,
    fontSize: 20,
    lineHeight: 28,
    textAlign: 'center',
    color: normalColors.themePrimary,
  },
  blank: { height: WHEEL_HEIGHT },
});
