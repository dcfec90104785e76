import { useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { type SwipeActionButton, SwipeActionButtonView } from './SwipeActionButtonView';

interface Props {
  side: 'left' | 'right';
  buttons?: SwipeActionButton[];
  /** 0 closed, 1 fully open. */
  progress: SharedValue<number>;
  styles?: { actionButton?: StyleProp<ViewStyle>; actionText?: StyleProp<TextStyle> };
  onDone?: () => void;
}

/** The pane of buttons at one end of a row. */
export function RenderActions({ side, buttons, progress, styles, onDone }: Props) {
  const [paneWidth, setPaneWidth] = useState(0);
  if (!buttons?.length) return null;
  return (
    <View style={layout.pane} onLayout={event => setPaneWidth(event.nativeEvent.layout.width)}>
      {buttons.map((button, index) => (
        <SwipeActionButtonView
          // The buttons of a pane have nothing but their place.
          // biome-ignore lint/suspicious/noArrayIndexKey: see above
          key={index}
          side={side}
          button={button}
          paneWidth={paneWidth}
          progress={progress}
          buttonStyle={styles?.actionButton}
          textStyle={styles?.actionText}
          onDone={onDone}
        />
      ))}
    </View>
  );
}

const layout = StyleSheet.create({ pane: { flexDirection: 'row' } });
