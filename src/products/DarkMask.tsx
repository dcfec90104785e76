import { StyleSheet, View } from 'react-native';

/** Over what can't be used while a group is being chosen. */
export function DarkMask() {
  return <View onStartShouldSetResponder={() => true} style={[StyleSheet.absoluteFill, styles.mask]} />;
}

const styles = StyleSheet.create({ mask: { backgroundColor: 'rgba(0, 0, 0, 0.6)' } });
