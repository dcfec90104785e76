import { type ReactNode, useEffect, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { getColorGroup, getSizeGroup } from '#/data/autoCompleteSources';
import { isAccepted, messageText, withNumericStatus } from '#/network/answers';
import { type ApiEnvelope, SESSION_EXPIRED } from '#/network/envelope';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { useForgetCompletions } from '#/ui/autocomplete/useCompletionRows';
import { SearchRow } from '#/ui/form/SearchRow';
import { TextRow } from '#/ui/form/TextRow';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { normalColors } from '#/ui/theme';
import { NewRecordForm, NewRecordPopup, newRecordStyles } from './NewRecordPopup';

/** What a new colour or size is called. */
export interface Scheme {
  /** Empty where the server numbers them itself. */
  code: string;
  name: string;
  group: string;
}

const usualTexts = {
  enterCode: 'Please enter the number',
  group: 'grouping',
  saveFailed: 'Save failed',
  cancel: 'Cancel',
  confirm: 'Confirm',
};

/** Keys of the language table, or the texts of a screen that has one language alone. */
interface SchemeTexts extends Partial<typeof usualTexts> {
  code: string;
  name: string;
  enterName: string;
  selectGroup: string;
  /** What a screen reader calls the typed fields, if not by their labels. */
  spoken?: Pick<Scheme, 'code' | 'name'>;
}

interface Props {
  kind: 'color' | 'size';
  texts: SchemeTexts;
  /** The popup is open while there are some. */
  opened: Pick<Scheme, 'code' | 'name'> | undefined;
  isNumbered: boolean;
  /** The fields stand in frames, as in the popups of production, not on lines. */
  isFramed?: boolean;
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
const groupsOf = { color: getColorGroup, size: getSizeGroup };

/** Creates a colour or a size on the server. */
export function SchemePopup({ opened, ...props }: Props) {
  return (
    <NewRecordPopup visible={opened !== undefined} width={WIDTH} onClose={props.onClose}>
      {opened && <SchemeForm key={`${opened.code}\n${opened.name}`} opened={opened} {...props} />}
    </NewRecordPopup>
  );
}

interface FormProps extends Props {
  opened: Pick<Scheme, 'code' | 'name'>;
}

function SchemeForm({ kind, opened, isNumbered, isFramed, ...props }: FormProps) {
  const t = useTranslate();
  const texts = { ...usualTexts, ...props.texts };
  const { showToast } = useAppActions();
  const [fields, setFields] = useState<Scheme>({ ...opened, group: '' });
  const firstField = useRef<TextInputHandle>(null);
  const scheme = { ...fields, code: isNumbered ? fields.code.trim() : '', name: fields.name.trim() };
  const missing =
    isNumbered && scheme.code === '' ? texts.enterCode : scheme.name === '' ? texts.enterName : undefined;
  useEffect(() => {
    const timer = setTimeout(() => firstField.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, []);

  const forgetCompletions = useForgetCompletions();
  const { isSaving, pressSave } = useSave({
    async send() {
      if (missing) {
        showToast({ message: t(missing) });
        return null;
      }
      const sent = await props.send(scheme);
      if (sent.status === SESSION_EXPIRED) return sent;
      const answer = withNumericStatus(sent);
      // Also one that was stored unheard, or by a colleague, can be chosen once it is on the phone.
      syncDataWithServer([kind]).then(forgetCompletions, () => {});
      if (!isAccepted(answer)) showToast({ message: messageText(answer.info) || t(texts.saveFailed) });
      return answer;
    },
    onSaved({ id }) {
      props.onSaved(scheme, id);
      props.onClose();
    },
  });

  const frame = isFramed ? framed : undefined;
  const field = (name: 'code' | 'name', label: string, placeholder: string) => (
    <TextRow
      ref={name === 'code' || !isNumbered ? firstField : undefined}
      label={label}
      required={true}
      accessibilityLabel={t(texts.spoken?.[name] ?? label)}
      placeholder={t(placeholder)}
      selectTextOnFocus={true}
      value={fields[name]}
      onChangeText={text => setFields(current => ({ ...current, [name]: text }))}
      rowStyle={[styles.row, frame?.row]}
      labelStyle={frame?.label}
      style={frame?.field}
    />
  );
  return (
    <NewRecordForm
      cancel={t(texts.cancel)}
      confirm={t(texts.confirm)}
      canConfirm={missing === undefined}
      isSaving={isSaving}
      onCancel={props.onClose}
      onConfirm={pressSave}
      style={isFramed ? undefined : styles.fields}
    >
      {isNumbered && field('code', texts.code, texts.enterCode)}
      {field('name', texts.name, texts.enterName)}
      {props.children}
      <SearchRow
        label={texts.group}
        formKey={`${kind}Group`}
        placeholder={t(texts.selectGroup)}
        value={fields.group}
        fetchDataApi={groupsOf[kind]}
        onValueChange={({ value }) => setFields(current => ({ ...current, group: value }))}
        needSearchIcon={false}
        blurReturn={true}
        maxDropdownHeight={190}
        opensUpwards={true}
        rowStyle={[styles.row, frame?.row, frame?.searchRow]}
        labelStyle={frame?.label}
        inputContainerStyle={frame?.field}
      />
    </NewRecordForm>
  );
}

const styles = StyleSheet.create({
  fields: { paddingTop: 8, paddingBottom: 4 },
  row: { minHeight: 52 },
});

const framed = StyleSheet.create({
  row: { minHeight: 44, paddingHorizontal: 0, borderBottomWidth: 0 },
  label: { width: 52, color: normalColors.emphasis },
  field: newRecordStyles.field,
  // Keeps the frame in line with the others.
  searchRow: { gap: 13 },
});
