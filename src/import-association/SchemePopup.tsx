import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, StyleSheet, View } from 'react-native';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import type { CompleteSource } from '#/data/autoCompleteSources';
import { isAccepted, isAnswered, messageText } from '#/network/answers';
import { type ApiEnvelope, SESSION_EXPIRED } from '#/network/envelope';
import { useSave } from '#/network/useSave';
import { useAppActions, useAppStore } from '#/store/useAppStore';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { Button } from '#/ui/Button';
import { FormRow } from '#/ui/form/FormRow';
import { formStyles } from '#/ui/form/formStyles';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { normalColors } from '#/ui/theme';

/** What a new colour or size is called. */
export interface Scheme {
  /** Empty where the server numbers them itself. */
  code: string;
  name: string;
  group: string;
}

/** Keys of texts, and where the data lies: what colours and sizes differ in. */
export interface SchemeKind {
  table: string;
  numberLabel: string;
  nameLabel: string;
  enterName: string;
  groupFormKey: string;
  selectGroup: string;
  fetchGroups: CompleteSource;
}

interface Props {
  kind: SchemeKind;
  /** The popup is open while there are some. */
  opened: Pick<Scheme, 'code' | 'name'> | undefined;
  isNumbered: boolean;
  /** Stands between the name and the group. */
  children?: ReactNode;
  send: (scheme: Scheme) => Promise<ApiEnvelope>;
  /** The server has stored it; closing follows. */
  onSaved: (scheme: Scheme, id: unknown) => void;
  onClose: () => void;
}

const WIDTH = 320;
/** The popup moves in first, and puts away the keyboard of the field below it. */
const FOCUS_DELAY = 230;

/** Creates a colour or a size on the server, in the middle of what the keyboard leaves free. */
export function SchemePopup({ opened, ...props }: Props) {
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  const [isSaving, setSaving] = useState(false);
  return (
    <AutoHeightCustomPopup
      visible={opened !== undefined}
      position="center"
      center={true}
      width={WIDTH}
      keyboardVisible={keyboardHeight > 0}
      keyboardHeight={keyboardHeight}
      // What is being stored is still to be chosen.
      onClose={() => (isSaving ? false : props.onClose())}
    >
      {opened && (
        <SchemeForm key={`${opened.code}\n${opened.name}`} opened={opened} onSaving={setSaving} {...props} />
      )}
    </AutoHeightCustomPopup>
  );
}

interface FormProps extends Props {
  opened: Pick<Scheme, 'code' | 'name'>;
  onSaving: (isSaving: boolean) => void;
}

function SchemeForm({ kind, opened, isNumbered, children, onSaving, ...props }: FormProps) {
  const t = useTranslate();
  const { showToast } = useAppActions();
  const [fields, setFields] = useState<Scheme>({ ...opened, group: '' });
  const firstField = useRef<TextInputHandle>(null);
  const scheme = { ...fields, code: isNumbered ? fields.code.trim() : '', name: fields.name.trim() };
  const missing =
    isNumbered && scheme.code === ''
      ? 'Please enter the number'
      : scheme.name === ''
        ? kind.enterName
        : undefined;
  useEffect(() => {
    const timer = setTimeout(() => firstField.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  const { isSaving, pressSave } = useSave({
    async send() {
      if (missing) {
        showToast({ message: t(missing) });
        return null;
      }
      const answer = await props.send(scheme);
      // If only the answer was lost, it is stored all the same, and can be chosen once it is on the phone.
      if (isAccepted(answer) || !isAnswered(answer)) syncDataWithServer([kind.table]).catch(() => {});
      if (!isAccepted(answer) && answer.status !== SESSION_EXPIRED) {
        showToast({ message: messageText(answer.info) || t('Save failed') });
      }
      return answer;
    },
    onSaved({ id }) {
      props.onSaved(scheme, id);
      props.onClose();
    },
  });
  useEffect(() => onSaving(isSaving), [onSaving, isSaving]);

  const field = (name: 'code' | 'name', label: string, placeholder: string) => (
    <FormRow label={label} required={true} style={styles.row}>
      <TextInput
        ref={name === 'code' || !isNumbered ? firstField : undefined}
        accessibilityLabel={t(label)}
        placeholder={t(placeholder)}
        placeholderTextColor={normalColors.placeholderGray}
        selectTextOnFocus={true}
        value={fields[name]}
        onChangeText={text => setFields(current => ({ ...current, [name]: text }))}
        style={formStyles.input}
      />
    </FormRow>
  );
  return (
    <Pressable accessible={false} onPress={Keyboard.dismiss} style={styles.form}>
      {isNumbered && field('code', kind.numberLabel, 'Please enter the number')}
      {field('name', kind.nameLabel, kind.enterName)}
      {children}
      <FormRow label="grouping" style={styles.row}>
        <View style={formStyles.searchField}>
          <AutoComplete
            formKey={kind.groupFormKey}
            accessibilityLabel={t('grouping')}
            placeholder={t(kind.selectGroup)}
            value={fields.group}
            fetchDataApi={kind.fetchGroups}
            onValueChange={({ value }) => setFields(current => ({ ...current, group: value }))}
            blurReturn={true}
            maxDropdownHeight={190}
            inputStyle={formStyles.searchText}
          />
        </View>
      </FormRow>
      <View style={styles.buttons}>
        <Button
          text={t('Cancel')}
          outlined={true}
          disabled={isSaving}
          onPress={props.onClose}
          style={styles.button}
        />
        <Button
          text={t('Confirm')}
          disabled={missing !== undefined}
          isBusy={isSaving}
          onPress={pressSave}
          style={styles.button}
        />
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  form: { paddingTop: 8 },
  row: { minHeight: 52 },
  buttons: { flexDirection: 'row', gap: 12, padding: 16 },
  button: { flex: 1 },
});
