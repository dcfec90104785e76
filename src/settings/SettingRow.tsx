import type { ReactNode } from 'react';
import { FormRow } from '#/ui/form/FormRow';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { settingStyles as styles } from './settingStyles';

interface Props {
  /** A key of the language table. */
  label: string;
  /** The label takes what its control leaves free. */
  wideLabel?: boolean;
  isLast?: boolean;
  children: ReactNode;
}

export function SettingRow({ isLast, ...row }: Props) {
  return <FormRow {...row} style={[styles.row, isLast && styles.lastRow]} />;
}

interface ChoiceRowProps extends Pick<Props, 'label' | 'isLast'> {
  value: string;
  onPress: () => void;
  /** Takes the place of the arrow. */
  mark?: ReactNode;
}

/** A row that opens a choice. */
export function ChoiceRow({ value, onPress, mark, ...row }: ChoiceRowProps) {
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <SettingRow {...row}>
        <Text numberOfLines={2} style={styles.value}>
          {value}
        </Text>
        {mark ?? <ChevronRightIcon />}
      </SettingRow>
    </Pressable>
  );
}
