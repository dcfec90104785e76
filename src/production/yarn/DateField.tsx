/*
 * Joins a date box with the picker it opens. The chosen day goes straight to `onChange`; only
 * whether the picker is open is kept here.
 */
import { useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { DateTimePickerPopup } from '#/ui/date/DateTimePickerPopup';
import { DateBox } from './DateBox';
import type { FieldReveal } from './ProcessPopup';

/** Of the picker at the screen's bottom. */
const PICKER_HEIGHT = 420;

interface Props {
  label: string;
  /** In the user's form. */
  date: string;
  onChange: (date: string) => void;
  reveal: FieldReveal;
}

/** A day, in view while it is being picked. */
export function DateField({ label, date, onChange, reveal }: Props) {
  // `collapsable={false}` on this view stops Android from flattening it away, which would leave
  // the ref without a native view.
  const box = useRef<View>(null);
  const [isPicking, setPicking] = useState(false);
  return (
    <View ref={box} collapsable={false} style={styles.field}>
      <DateBox
        label={label}
        date={date}
        onPress={() => {
          Keyboard.dismiss();
          reveal.reveal(box, { overlayHeight: PICKER_HEIGHT });
          setPicking(true);
        }}
      />
      <DateTimePickerPopup
        visible={isPicking}
        initialDate={date}
        maskClosable={true}
        onClose={() => {
          // Counterpart of the `reveal` call made on opening; without it this field would remain
          // the active target.
          reveal.clearActiveTarget();
          setPicking(false);
        }}
        onConfirm={onChange}
      />
    </View>
  );
}

const styles = StyleSheet.create({ field: { flex: 1 } });
