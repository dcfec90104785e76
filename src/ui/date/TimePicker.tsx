/*
 * Shows a bottom sheet with an hour wheel and a minute wheel and hands back a time such as
 * "09:05". The chosen pair lives here as two strings, is read from initialTime at each opening,
 * and is replaced by the wheels as they turn. The wheels are mounted once the opening animation
 * has ended and removed again as soon as visible changes. Confirm sends the pair and then closes
 * through the popup's handle, while Cancel just closes.
 */
import { memo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { twoDigits } from '#/utils/twoDigits';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from '../popup/AutoHeightCustomPopup';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { parseInitialTime } from './initialTime';
import { TIME_WHEEL_HEIGHT, TIME_WHEEL_ITEM_HEIGHT, TimeWheelColumn } from './TimeWheelColumn';

/**
 * The wheel finds its row by comparing strings, so the hour held in state must be written with two
 * digits as well: "9" would match no row and the wheel would stand at "00".
 */
const hours = Array.from({ length: 24 }, (_, hour) => twoDigits(hour));
const minutes = Array.from({ length: 60 }, (_, minute) => twoDigits(minute));

interface Props {
  visible: boolean;
  /** Read at each opening. */
  initialTime?: string;
  /** Two digits, ":" and two digits. */
  onConfirm: (time: string) => void;
  /** After a confirmation too. */
  onClose: () => void;
  maskClosable?: boolean;
}

export const TimePicker = memo(function TimePicker({
  visible,
  initialTime,
  onConfirm,
  onClose,
  maskClosable = false,
}: Props) {
  const t = useTranslate();
  const popup = useRef<AutoHeightCustomPopupHandle>(null);
  // Starts as false, not as visible, so a picker mounted open also passes through the opening
  // branch below.
  const [wasVisible, setWasVisible] = useState(false);
  const [[hour, minute], setTime] = useState(() => parseInitialTime(initialTime));
  // The wheels have many rows: they wait until the panel has slid in.
  const [isReady, setReady] = useState(false);
  // Runs during rendering, so the old time is replaced before the sheet is drawn. Ready is reset
  // on both opening and closing; otherwise the next opening would mount the wheels during its
  // animation. The time is left untouched on closing.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    setReady(false);
    if (visible) setTime(parseInitialTime(initialTime));
  }

  return (
    <AutoHeightCustomPopup
      ref={popup}
      visible={visible}
      onClose={onClose}
      onOpenAnimationEnd={() => setReady(true)}
      maskClosable={maskClosable}
      popupStyle={styles.popup}
    >
      <View style={styles.panel}>
        <View style={styles.header}>
          <Pressable accessibilityRole="button" hitSlop={12} onPress={() => popup.current?.handleClose()}>
            <Text style={styles.cancel}>{t('Cancel')}</Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            hitSlop={12}
            onPress={() => {
              // Joins the values last reported by the wheels, so a wheel still turning counts with
              // the row it has reached. The text is sent before the closing starts.
              onConfirm(`${hour}:${minute}`);
              popup.current?.handleClose();
            }}
          >
            <Text style={styles.confirm}>{t('Confirm')}</Text>
          </Pressable>
        </View>
        <View style={styles.wheels}>
          <View style={styles.band} />
          {isReady && (
            <>
              <TimeWheelColumn
                values={hours}
                selectedValue={hour}
                onSelect={next => setTime(([, kept]) => [next, kept])}
              />
              <TimeWheelColumn
                values={minutes}
                selectedValue={minute}
                onSelect={next => setTime(([kept]) => [kept, next])}
              />
            </>
          )}
        </View>
      </View>
    </AutoHeightCustomPopup>
  );
});

/**
 * The heights depend on each other: the panel's 306 less 56 for the header and 20 of padding
 * leaves 230, exactly the five rows of 46 in a wheel. The band starts two rows down, at 92, behind
 * the middle row. Changing the row height or the number of rows means changing the panel and popup
 * heights too.
 */
const styles = StyleSheet.create({
  popup: { height: 326, justifyContent: 'flex-end' },
  panel: {
    height: 306,
    paddingBottom: 20,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: normalColors.white,
  },
  header: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
  },
  cancel: { fontSize: 18, color: '#8C95A1' },
  confirm: { fontSize: 18, fontWeight: '600', color: normalColors.themePrimary },
  wheels: { height: TIME_WHEEL_HEIGHT, flexDirection: 'row', paddingHorizontal: 34 },
  band: {
    position: 'absolute',
    top: 2 * TIME_WHEEL_ITEM_HEIGHT,
    left: 40,
    right: 40,
    height: TIME_WHEEL_ITEM_HEIGHT,
    borderRadius: 23,
    backgroundColor: '#F2F1F0',
  },
});
