import { StyleSheet, View } from 'react-native';
import { Circle, Path, Svg } from 'react-native-svg';
import { normalColors } from '#/ui/theme';

/** In a scan button's corner while tags are read. */
export function ScanSignal() {
  return (
    <View pointerEvents="none" style={styles.signal}>
      <Svg
        width={14}
        height={14}
        viewBox="0 0 14 14"
        fill="none"
        stroke={normalColors.white}
        strokeWidth={1.5}
      >
        <Circle cx={3} cy={11} r={1.5} fill={normalColors.white} stroke="none" />
        <Path d="M3 6a5 5 0 0 1 5 5M3 2a9 9 0 0 1 9 9" strokeLinecap="round" />
      </Svg>
    </View>
  );
}

const styles = StyleSheet.create({
  signal: { position: 'absolute', top: 3, right: 3, opacity: 0.42 },
});
