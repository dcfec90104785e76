import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { Svg } from 'react-native-svg';

export interface IconProps {
  width?: number;
  height?: number;
  color?: string;
}

interface Props extends Required<IconProps> {
  /** The grid on which the lines are drawn: "0 0 width height". */
  viewBox: string;
  children: ReactNode;
}

/** The frame of every icon: plain lines of one colour and weight, with round ends. */
export function Icon({ width, height, color, viewBox, children }: Props) {
  return (
    <Svg
      width={width}
      height={height}
      viewBox={viewBox}
      // Beside a long label an icon keeps its size.
      style={styles.icon}
      fill="none"
      stroke={color}
      strokeWidth={2}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {children}
    </Svg>
  );
}

const styles = StyleSheet.create({ icon: { flexShrink: 0 } });
