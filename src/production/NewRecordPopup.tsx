/*
 * Pairs a centred popup with the form inside it, so that the popup cannot be dismissed during a
 * save. The form knows whether it is saving and the popup decides about closing, so the state
 * travels upwards: `NewRecordForm` reports `isSaving` through a context, and `NewRecordPopup`
 * keeps it and refuses to close while it is true. The owner of the form supplies the saving
 * itself.
 */
import { createContext, type ReactNode, useContext, useEffect, useState } from 'react';
import { Keyboard, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { Pressable } from '#/ui/Pressable';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { normalColors } from '#/ui/theme';

interface PopupProps {
  visible: boolean;
  width: number;
  onClose: () => void;
  /** A `NewRecordForm`, made anew at each opening. */
  children: ReactNode;
}

/** Tells the popup around a form whether that is being stored. */
const SavingContext = createContext((_isSaving: boolean): void => {});

/** A small form in the middle of what the keyboard leaves free. */
export function NewRecordPopup({ visible, width, onClose, children }: PopupProps) {
  // A copy of the form's `isSaving`, needed because the form is passed in as `children` and its
  // props are out of reach here.
  const [isSaving, setSaving] = useState(false);
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  return (
    <AutoHeightCustomPopup
      visible={visible}
      position="center"
      center={true}
      width={width}
      keyboardVisible={keyboardHeight > 0}
      keyboardHeight={keyboardHeight}
      // What is being stored is still to be chosen.
      onClose={() => (isSaving ? false : onClose())}
    >
      <SavingContext value={setSaving}>{children}</SavingContext>
    </AutoHeightCustomPopup>
  );
}

interface FormProps {
  cancel: string;
  confirm: string;
  /**
   * Disables only the confirm button; cancelling stays possible until a save runs.
   */
  canConfirm?: boolean;
  isSaving: boolean;
  onCancel: () => void;
  onConfirm: () => void;
  /** Of the fields' frame. */
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/**
 * An `undefined` style gets the default frame as well, so a caller can pass it on to choose that.
 */
export function NewRecordForm({
  cancel,
  confirm,
  canConfirm = true,
  isSaving,
  style = newRecordStyles.fields,
  ...props
}: FormProps) {
  // Outside a popup this is the context's empty default, so the form also works alone.
  const tellSaving = useContext(SavingContext);
  // Runs after each change of `isSaving`, so the popup hears of both the start and the end of a
  // save.
  useEffect(() => tellSaving(isSaving), [tellSaving, isSaving]);
  // A press beside the inputs puts the keyboard away; `accessible={false}` keeps the wrapper from
  // hiding the fields and buttons from a screen reader as one element.
  return (
    <Pressable accessible={false} onPress={Keyboard.dismiss}>
      <View style={style}>{props.children}</View>
      <View style={styles.buttons}>
        <Button
          text={cancel}
          outlined={true}
          disabled={isSaving}
          onPress={props.onCancel}
          style={styles.button}
        />
        <Button
          text={confirm}
          disabled={!canConfirm}
          isBusy={isSaving}
          onPress={props.onConfirm}
          style={styles.button}
        />
      </View>
    </Pressable>
  );
}

/**
 * Exported so that forms with their own inputs can take over the same frame.
 */
export const newRecordStyles = StyleSheet.create({
  fields: { gap: 12, paddingTop: 16, paddingHorizontal: 16 },
  field: {
    minHeight: 44,
    paddingHorizontal: 8,
    paddingVertical: 0,
    fontSize: 15,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
    color: normalColors.emphasis,
  },
});

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', gap: 12, paddingTop: 12, paddingHorizontal: 16, paddingBottom: 16 },
  button: { flex: 1 },
});
