import { StyleSheet, View } from 'react-native';

/** Of plain views: it stands in many rows of long lists, where a drawing costs more. */
export function TickMark() {
  return (
    <View style={styles.disc}>
      <View style={styles.tick} />
    </View>
  );
}

const styles = StyleSheet.create({
  disc: {
    width: 16,
    height: 16,
    marginTop: 4,
    alignItems: 'center',
    borderRadius: 8,
    backgroundColor: '#1fa463',
  },
  tick: {
    width: 5,
    height: 9,
    marginTop: 2,
    borderRightWidth: 2,
    borderBottomWidth: 2,
    borderColor: '#ffffff',
    transform: [{ rotate: '45deg' }],
  },
});
