/*
 * Draws the switch for the camera's light and keeps no state of its own: the owner passes in
 * whether it is lit and whether it can be switched, and a press only calls back.
 */
import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import { Path } from 'react-native-svg';
import { Icon } from '../icons/Icon';
import { Pressable } from '../Pressable';
import { normalColors } from '../theme';

interface Props {
  isOn: boolean;
  /** Whether there is light to switch now. */
  canToggle: boolean;
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/**
 * While `canToggle` is false presses are blocked and the button fades to 0.45, yet `isOn` alone
 * still picks the colour and the rays above the lamp.
 */
export function TorchButton({ isOn, canToggle, onPress, style }: Props) {
  return (
    <Pressable
      accessibilityRole="switch"
      accessibilityState={{ checked: isOn, disabled: !canToggle }}
      testID="camera-torch-button"
      disabled={!canToggle}
      hitSlop={16}
      onPress={onPress}
      style={[styles.button, style, !canToggle && styles.disabled]}
    >
      <Icon
        width={26}
        height={26}
        color={isOn ? normalColors.themePrimary : normalColors.white}
        viewBox="0 0 24 24"
      >
        <Path d="M7 8h10l-2 4v9H9v-9ZM7 8V6h10v2M12 14v2" />
        {isOn && <Path d="M12 1v2M6 2l1 1.5M18 2l-1 1.5" />}
      </Icon>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: { width: 38, height: 38, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.45 },
});
