/*
 * Draws a ring that changes colour and gets a dot when it is on; it handles no press itself.
 */
import { StyleSheet, View } from 'react-native';
import { normalColors } from './theme';

/** The round mark of the one that is chosen among several. */
export function DefaultRadioIndicator({ isOn }: { isOn: boolean }) {
  return <View style={[styles.ring, isOn && styles.ringOn]}>{isOn && <View style={styles.dot} />}</View>;
}

/**
 * The ring leaves 15 inside its edges, so the dot of 10 has 2.5 around it.
 */
const styles = StyleSheet.create({
  ring: {
    width: 18,
    height: 18,
    borderRadius: 9,
    borderWidth: 1.5,
    borderColor: normalColors.placeholderGray,
    alignItems: 'center',
    justifyContent: 'center',
  },
  ringOn: { borderColor: normalColors.themePrimary },
  dot: { width: 10, height: 10, borderRadius: 5, backgroundColor: normalColors.themePrimary },
});
