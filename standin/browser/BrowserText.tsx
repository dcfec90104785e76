import { useLayoutEffect, useRef } from 'react';
import { StyleSheet, type TextProps, Text as WebText } from 'react-native-web';

/** Adds what a phone's text offers and the browser's lacks. */
export function Text(props: TextProps) {
  return props.adjustsFontSizeToFit ? <FittedText {...props} /> : <WebText {...props} />;
}

const USUAL_SIZE = 14;

/** Gets smaller until it fits its line. */
function FittedText({ adjustsFontSizeToFit: _, minimumFontScale = 0, ...props }: TextProps) {
  const text = useRef<HTMLElement>(null);
  const isShrunk = useRef(false);
  const { fontSize = USUAL_SIZE } = StyleSheet.flatten(props.style) ?? {};
  useLayoutEffect(() => {
    const line = text.current;
    if (!line) return;
    // Each change makes the browser lay out the page for the next text that is measured: a list has hundreds.
    if (isShrunk.current) line.style.fontSize = `${fontSize}px`;
    isShrunk.current = line.scrollWidth > line.clientWidth;
    if (!isShrunk.current) return;
    // Widths are told in whole pixels.
    const scale = (line.clientWidth - 1) / line.scrollWidth;
    line.style.fontSize = `${fontSize * Math.max(scale, minimumFontScale)}px`;
  });
  return <WebText {...props} ref={text as never} />;
}
