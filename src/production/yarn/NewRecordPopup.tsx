/*
 * Supplies the frame, the form and the shared styles for small dialogs that add a record.
 * `NewRecordPopup` centres its content and passes the keyboard height from the app store to the
 * popup, and `NewRecordForm`, placed inside, sets a cancel and a confirm button below the caller's
 * fields. Neither saves or closes by itself; both report through callbacks.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { Button } from '#/ui/Button';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { normalColors } from '#/ui/theme';

interface PopupProps {
  visible: boolean;
  width: number;
  onClose: () => void;
  /** A `NewRecordForm`, made anew at each opening. */
  children: ReactNode;
}

/** A small form in the middle of what the keyboard leaves free. */
export function NewRecordPopup({ visible, width, onClose, children }: PopupProps) {
  // One number serves two props: a height of 0 means that no keyboard is up.
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  return (
    <AutoHeightCustomPopup
      visible={visible}
      position="center"
      center={true}
      width={width}
      keyboardVisible={keyboardHeight > 0}
      keyboardHeight={keyboardHeight}
      onClose={onClose}
    >
      {children}
    </AutoHeightCustomPopup>
  );
}

interface FormProps {
  /**
   * False bars the confirm button alone, so cancelling stays possible. Left out, it counts as
   * true.
   */
  canConfirm?: boolean;
  /**
   * Disables cancel and marks confirm as busy, so that the form isn't cancelled by its button
   * while a save runs.
   */
  isSaving: boolean;
  onCancel: () => void;
  onConfirm: () => void;
  children: ReactNode;
}

export function NewRecordForm({ canConfirm = true, isSaving, onCancel, onConfirm, children }: FormProps) {
  return (
    <View style={newRecordStyles.form}>
      {children}
      <View style={newRecordStyles.buttons}>
        <Button
          text="取消"
          outlined={true}
          disabled={isSaving}
          onPress={onCancel}
          style={newRecordStyles.button}
        />
        <Button
          text="确定"
          disabled={!canConfirm}
          isBusy={isSaving}
          onPress={onConfirm}
          style={newRecordStyles.button}
        />
      </View>
    </View>
  );
}

export const newRecordStyles = StyleSheet.create({
  form: { gap: 12, padding: 16 },
  field: {
    minHeight: 44,
    paddingHorizontal: 8,
    fontSize: 15,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
    color: normalColors.emphasis,
  },
  buttons: { flexDirection: 'row', gap: 12 },
  button: { flex: 1 },
});
