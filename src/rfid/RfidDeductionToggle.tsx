import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  checked: boolean;
  /** On a green ground. */
  active?: boolean;
  label?: string;
  accessibilityLabel?: string;
  onPress?: () => void;
}

/** Changes what a read tag means. */
export const RfidDeductionToggle = memo(function RfidDeductionToggle(props: Props) {
  const { checked, active = false, accessibilityLabel = 'order-rfid-deduction', onPress } = props;
  const t = useTranslate();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ checked }}
      onPress={onPress}
      style={styles.toggle}
    >
      <CheckIcon checked={checked} color={active ? normalColors.white : normalColors.grayText} />
      <Text numberOfLines={2} style={[styles.label, active && styles.activeLabel]}>
        {props.label ?? t('reduction')}
      </Text>
    </Pressable>
  );
});

function CheckIcon({ checked, color }: { checked: boolean; color: string }) {
  return (
    <Svg width={16} height={16} viewBox="0 0 16 16" fill="none" stroke={color} strokeWidth={1.5}>
      <Path d="M1.5 1.5h13v13h-13z" />
      {checked && <Path d="M4 8.2l2.8 2.8L12 5.2" strokeLinecap="round" strokeLinejoin="round" />}
    </Svg>
  );
}

const styles = StyleSheet.create({
  toggle: { minHeight: 44, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 5 },
  label: { flexShrink: 1, fontSize: 15, fontWeight: '500', color: normalColors.grayText },
  activeLabel: { fontWeight: '600', color: normalColors.white },
});
