/*
 * Draws two overlapping speech bubbles. The rear outline stays open where the front one lies,
 * because `Icon` fills nothing and a closed line would show through.
 */
import { Path } from 'react-native-svg';
import { normalColors } from '../theme';
import { Icon, type IconProps } from './Icon';

export function ChatIcon({ width = 25, height = 21, color = normalColors.white }: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 25 21">
      <Path d="M9.5 2C5.4 2 2 4.7 2 8c0 1.9 1.1 3.5 2.7 4.6L4 15l3-1.4M9.5 2c3.5 0 6.4 1.9 7.2 4.5" />
      <Path d="M16.5 7.5c3.6 0 6.5 2.3 6.5 5.2 0 1.6-.9 3-2.3 4l.5 2.3-2.7-1.3c-.6.1-1.3.2-2 .2-3.6 0-6.5-2.3-6.5-5.2s2.9-5.2 6.5-5.2Z" />
    </Icon>
  );
}
