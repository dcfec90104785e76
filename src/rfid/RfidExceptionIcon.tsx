import { Path, Svg } from 'react-native-svg';
import { normalColors } from '#/ui/theme';

/** An exclamation mark cut out of a disc. */
export function RfidExceptionIcon({ size = 15 }: { size?: number }) {
  return (
    <Svg width={size} height={size} viewBox="0 0 15 15">
      <Path
        fill={normalColors.danger}
        fillRule="evenodd"
        d="M0 7.5a7.5 7.5 0 1 0 15 0a7.5 7.5 0 1 0 -15 0zM6.6 3h1.8v6h-1.8zM6.6 10.2h1.8v1.8h-1.8z"
      />
    </Svg>
  );
}
