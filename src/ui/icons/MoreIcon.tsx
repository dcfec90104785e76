import { StyleSheet, View } from 'react-native';
import { normalColors } from '../theme';
import type { IconProps } from './Icon';

const dots = ['first', 'second', 'third'];

/** Of plain views: it stands in each row of long lists, where a drawing costs more. */
export function MoreIcon({ width = 21, height = 21, color = normalColors.white }: IconProps) {
  const size = width / 6;
  return (
    <View style={[styles.icon, { width, height, paddingHorizontal: size / 2 }]}>
      {dots.map(dot => (
        <View
          key={dot}
          style={{ width: size, height: size, borderRadius: size / 2, backgroundColor: color }}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  icon: { flexShrink: 0, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
