/*
 * Draws the line icons of the customer screens. Each one hands its shapes to `ClientIcon`, which
 * sets size and colour and passes both to the shared `Icon`. The shapes are written for a box of
 * 24 by 24, so another width or height scales them and their coordinates stay as they are.
 */
import { Circle, Path } from 'react-native-svg';
import { Icon, type IconProps } from '#/ui/icons/Icon';
import { normalColors } from '#/ui/theme';

interface Props extends IconProps {
  children: React.ReactNode;
}

function ClientIcon({ width = 24, height = 24, color = normalColors.themePrimary, children }: Props) {
  return (
    <Icon width={width} height={height} color={color} viewBox="0 0 24 24">
      {children}
    </Icon>
  );
}

export function UserIcon(props: IconProps) {
  return (
    <ClientIcon {...props}>
      <Circle cx={12} cy={8} r={4} />
      <Path d="M4 21c0-5 3.5-7 8-7s8 2 8 7" />
    </ClientIcon>
  );
}

export function CustomerIcon(props: IconProps) {
  return (
    <ClientIcon {...props}>
      <Path d="M4 20V4M4 20h16M8 16v-4M12 16V8M16 16v-6" />
    </ClientIcon>
  );
}

/**
 * The colour stands after the spread, so it wins over one the caller passes. Icons without a
 * colour of their own take the caller's, or else the theme's.
 */
export function CoinIcon(props: IconProps) {
  return (
    <ClientIcon {...props} color="#e5484d">
      <Circle cx={12} cy={12} r={9} />
      <Path d="M15.5 8.5a5 5 0 1 0 0 7M7 11h6M7 13.5h5" />
    </ClientIcon>
  );
}

export function CoinHistoryIcon(props: IconProps) {
  return (
    <ClientIcon {...props} color="#f5a524">
      <Path d="M3 7h18v11H3ZM3 11h18M7 15h3" />
    </ClientIcon>
  );
}

export function OrderHistoryIcon(props: IconProps) {
  return (
    <ClientIcon {...props} color="#7c66dc">
      <Path d="M6 3h12v18H6ZM9 8h6M9 12h6M9 16h3" />
    </ClientIcon>
  );
}

export function SaleHistoryIcon(props: IconProps) {
  return (
    <ClientIcon {...props}>
      <Path d="M5 8h14l-1 12H6ZM9 8a3 3 0 0 1 6 0" />
    </ClientIcon>
  );
}

export function AddressIcon(props: IconProps) {
  return (
    <ClientIcon {...props} color="#30a46c">
      <Path d="M12 21s-7-6-7-11a7 7 0 0 1 14 0c0 5-7 11-7 11Z" />
      <Circle cx={12} cy={10} r={2.5} />
    </ClientIcon>
  );
}

/** One icon for both: a list that shows another customer's answer only redraws its lines. */
export function AnswerIcon({ isAccepted, ...props }: IconProps & { isAccepted: boolean }) {
  // `isAccepted` is taken out of the props above, so that it does not travel on to `ClientIcon`.
  return (
    <ClientIcon {...props} color={isAccepted ? '#30a46c' : '#e5484d'}>
      <Path d={isAccepted ? 'm5 12 5 5L19 7' : 'M6 6l12 12M18 6 6 18'} />
    </ClientIcon>
  );
}
