import { type PressableProps, StyleSheet } from 'react-native';
import { Pressable } from '../Pressable';
import { forgetTaps } from '../quickTaps';

/**
 * Takes the touches beside a panel, which closes. People don't see it but what lies beneath: they aim at that, and tap
 * there again.
 */
export function UnseenLayer({ onPress, ...props }: Omit<PressableProps, 'style'>) {
  return (
    <Pressable
      accessible={false}
      {...props}
      onPress={event => {
        forgetTaps();
        onPress?.(event);
      }}
      style={StyleSheet.absoluteFill}
    />
  );
}
