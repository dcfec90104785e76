import { StyleSheet, View } from 'react-native';
import { normalColors } from '#/ui/theme';

/** A printer, of plain views: it stands in many rows of long lists, where a drawing costs more. */
export function PrintedMark() {
  return (
    <View style={styles.disc}>
      <View style={styles.paper} />
      <View style={styles.printer} />
      <View style={styles.paper} />
    </View>
  );
}

const styles = StyleSheet.create({
  disc: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 9,
    backgroundColor: normalColors.themePrimary,
  },
  paper: { width: 6, height: 3, backgroundColor: normalColors.white },
  printer: {
    width: 10,
    height: 4,
    marginVertical: 0.5,
    borderRadius: 1,
    backgroundColor: normalColors.white,
  },
});
