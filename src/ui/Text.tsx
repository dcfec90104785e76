import { Text as NativeText, type TextProps } from 'react-native';

/** The text of every screen: it keeps its size whatever the system's font-size setting, unless asked. */
export function Text({ allowFontScaling = false, ...rest }: TextProps) {
  return <NativeText allowFontScaling={allowFontScaling} {...rest} />;
}
