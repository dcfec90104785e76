import { Circle, Path } from 'react-native-svg';
import { Icon, type IconProps } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

/** Of a colour or size that has been deleted. */
export function DisabledMarkIcon({
  width = 18,
  height = 18,
  color = normalColors.placeholderGray,
}: IconProps) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 20 20">
      <Circle cx={10} cy={10} r={8} />
      <Path d="m4.5 4.5 11 11" />
    </Icon>
  );
}
