import { isValidElement, type ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { Text } from '../Text';

interface Props {
  children?: ReactNode;
  style?: StyleProp<TextStyle>;
}

/** A text becomes a text, anything drawn gets a box, both in the slot's style. */
export function ListItemSlot({ children, style }: Props) {
  const parts = Array.isArray(children) ? children : [children];
  const isText =
    parts.length > 0 && parts.every(part => typeof part === 'string' || typeof part === 'number');
  if (isText && typeof children !== 'number') return <Text style={style}>{parts.join('')}</Text>;
  const isDrawn = parts.some(part => isValidElement(part));
  return <View style={[style as StyleProp<ViewStyle>, ownStyle(children)]}>{isDrawn ? children : null}</View>;
}

/** The box takes on the look of the one element in it. */
function ownStyle(content: ReactNode): StyleProp<ViewStyle> {
  if (!isValidElement<{ style?: StyleProp<ViewStyle>; children?: unknown }>(content)) return undefined;
  const { style, children } = content.props;
  return typeof children === 'function' ? undefined : style;
}
