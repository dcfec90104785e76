import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/** Stands at what isn't linked yet. A long list has hundreds: it is plain views, which draw faster than an icon. */
export function WarningMark() {
  return (
    <View style={styles.disc}>
      <Text style={styles.sign}>!</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  disc: {
    width: 15,
    height: 15,
    marginHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 8,
    backgroundColor: normalColors.warning,
  },
  sign: { fontSize: 11, lineHeight: 14, fontWeight: 'bold', color: normalColors.white },
});
