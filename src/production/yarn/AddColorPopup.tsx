import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { syncDataWithServer } from '#/bridge/nativeHelpers';
import { getColorGroup } from '#/data/autoCompleteSources';
import { isAccepted, messageText } from '#/network/answers';
import { SESSION_EXPIRED } from '#/network/envelope';
import { useSave } from '#/network/useSave';
import { useAppActions } from '#/store/useAppStore';
import { AutoComplete } from '#/ui/autocomplete/AutoComplete';
import { formStyles } from '#/ui/form/formStyles';
import { TextInput } from '#/ui/input/TextInput';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import type { PickedColor } from './colorGrid';
import { NewRecordForm, NewRecordPopup, newRecordStyles } from './NewRecordPopup';
import { addColorScheme } from './productionApi';

interface Props {
  /** What the cell holds for which a colour is wanted. */
  targetScheme: Pick<PickedColor, 'colorCode' | 'colorName'> | undefined;
  onConfirm: (color: PickedColor) => void;
  onClose: () => void;
}

/** Creates a colour from within the form. */
export function AddColorPopup({ targetScheme, onConfirm, onClose }: Props) {
  return (
    <NewRecordPopup visible={targetScheme !== undefined} width={320} onClose={onClose}>
      {targetScheme && <ColorForm opened={targetScheme} onConfirm={onConfirm} onClose={onClose} />}
    </NewRecordPopup>
  );
}

interface FormProps extends Omit<Props, 'targetScheme'> {
  opened: NonNullable<Props['targetScheme']>;
}

function ColorForm({ opened, onConfirm, onClose }: FormProps) {
  const { showToast } = useAppActions();
  const [color, setColor] = useState({ ...opened, group: '' });
  const colorCode = color.colorCode.trim();
  const colorName = color.colorName.trim();

  const { isSaving, pressSave } = useSave({
    async send() {
      if (colorCode === '' || colorName === '') {
        showToast({ message: colorCode === '' ? '请输入色号' : '请输入颜色' });
        return null;
      }
      const answer = await addColorScheme({
        color_no: colorCode,
        color_name: colorName,
        group_name: color.group,
      });
      // Also after a failure: if only the answer was lost, the colour is there, and would be refused ever after.
      syncDataWithServer(['color']).catch(() => {});
      if (!isAccepted(answer) && answer.status !== SESSION_EXPIRED) {
        showToast({ message: messageText(answer.info) || '保存失败，请重试' });
      }
      return answer;
    },
    onSaved({ id }) {
      onConfirm({ colorCode, colorName, colorId: textOf(id) });
      onClose();
    },
  });

  return (
    <NewRecordForm
      canConfirm={colorCode !== '' && colorName !== ''}
      isSaving={isSaving}
      onCancel={onClose}
      onConfirm={pressSave}
    >
      <Labelled label="色号" required={true}>
        <TextInput
          accessibilityLabel="新色号"
          placeholder="请输入色号"
          placeholderTextColor={normalColors.placeholderGray}
          autoFocus={true}
          selectTextOnFocus={true}
          value={color.colorCode}
          onChangeText={text => setColor({ ...color, colorCode: text })}
          style={[newRecordStyles.field, styles.field]}
        />
      </Labelled>
      <Labelled label="颜色" required={true}>
        <TextInput
          accessibilityLabel="新颜色"
          placeholder="请输入颜色"
          placeholderTextColor={normalColors.placeholderGray}
          selectTextOnFocus={true}
          value={color.colorName}
          onChangeText={text => setColor({ ...color, colorName: text })}
          style={[newRecordStyles.field, styles.field]}
        />
      </Labelled>
      <Labelled label="分组">
        <View style={[newRecordStyles.field, styles.field, styles.group]}>
          <AutoComplete
            formKey="colorGroup"
            accessibilityLabel="分组"
            placeholder="请选择分组"
            value={color.group}
            fetchDataApi={getColorGroup}
            onValueChange={({ value }) => setColor(current => ({ ...current, group: value }))}
            blurReturn={true}
            maxDropdownHeight={190}
            inputStyle={formStyles.searchText}
          />
        </View>
      </Labelled>
    </NewRecordForm>
  );
}

interface LabelledProps {
  label: string;
  required?: boolean;
  children: ReactNode;
}

function Labelled({ label, required, children }: LabelledProps) {
  return (
    <View style={styles.row}>
      <Text style={styles.label}>
        {label}
        {required && <Text style={formStyles.required}> *</Text>}
      </Text>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  label: { width: 52, fontSize: 15 },
  field: { flex: 1, minWidth: 0 },
  group: { paddingHorizontal: 0 },
});
