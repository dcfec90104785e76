import { Circle } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function MoreIcon({ width = 21, height = 21, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      <Circle cx={4} cy={12} r={1} />
      <Circle cx={12} cy={12} r={1} />
      <Circle cx={20} cy={12} r={1} />
    </Icon>
  );
}
