import { StyleSheet, View } from 'react-native';
import { Path, Svg } from 'react-native-svg';
import { normalColors } from './theme';

interface Props {
  checked: boolean;
  /** A white tick on blue in place of a blue one on white. */
  filled?: boolean;
  color?: string;
}

/** Only the picture: the row or label around it takes the press. */
export function TickBox({ checked, filled = false, color = normalColors.themePrimary }: Props) {
  return (
    <View
      style={[styles.box, checked && { borderColor: color }, checked && filled && { backgroundColor: color }]}
    >
      {checked && (
        <Svg width={14} height={14} viewBox="0 0 14 14">
          <Path
            d="M2.5 7.5 L5.8 10.5 L11.5 3.8"
            stroke={filled ? normalColors.white : color}
            strokeWidth={2}
            strokeLinecap="round"
            strokeLinejoin="round"
            fill="none"
          />
        </Svg>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    width: 18,
    height: 18,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: normalColors.placeholderGray,
    backgroundColor: normalColors.white,
  },
});
