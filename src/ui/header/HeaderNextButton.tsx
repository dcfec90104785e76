import { Pressable, StyleSheet, View } from 'react-native';
import { Text } from '../Text';
import { normalStyles } from '../theme';
import { HEADER_ACTION_HEIGHT, HEADER_HORIZONTAL_PADDING } from './navigationHeader';

interface Props {
  label: string;
  onPress: () => void;
  disabled?: boolean;
}

/** The action at the header's right, such as saving. Its touch area runs to the screen's edge. */
export function HeaderNextButton({ label, onPress, disabled = false }: Props) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      accessibilityState={{ disabled }}
      disabled={disabled}
      hitSlop={10}
      onPress={onPress}
      style={({ pressed }) => [styles.area, pressed && styles.pressed, disabled && styles.disabled]}
    >
      <View pointerEvents="none" style={[normalStyles.saveButton, label.length > 7 && styles.narrow]}>
        <Text
          numberOfLines={1}
          style={[normalStyles.saveButtonText, label.length > 5 && normalStyles.smallText]}
        >
          {label}
        </Text>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  area: {
    height: HEADER_ACTION_HEIGHT,
    justifyContent: 'center',
    marginRight: -HEADER_HORIZONTAL_PADDING,
    paddingRight: HEADER_HORIZONTAL_PADDING,
  },
  narrow: { paddingHorizontal: 4 },
  pressed: { opacity: 0.75 },
  disabled: { opacity: 0.6 },
});
