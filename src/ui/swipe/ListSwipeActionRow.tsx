import { type ReactNode, use, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated, {
  measure,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import {
  LIST_SWIPE_BUTTON_WIDTH,
  type ListSwipeActionButton,
  ListSwipeActionButtonView,
} from './ListSwipeActionButtonView';
import { ListSwipeActionContext, type ListSwipeActionContextValue } from './ListSwipeActionContext';

interface Props {
  /** Unique in its list, as text. */
  id: string;
  right?: ListSwipeActionButton[];
  buttonWidth?: number;
  closeOnAction?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  styles?: { actionButton?: StyleProp<ViewStyle>; actionText?: StyleProp<TextStyle> };
  children: ReactNode;
}

/** A row whose buttons come out from under its right edge when it is dragged to the left. */
export function ListSwipeActionRow({
  id,
  right = [],
  buttonWidth = LIST_SWIPE_BUTTON_WIDTH,
  closeOnAction = true,
  containerStyle,
  styles: overrides,
  children,
}: Props) {
  const { activeSwipeIdValue, swipeTranslateX, swipeTouchEpoch, visibleSwipeRows, close } =
    useListSwipeAction();
  const content = useAnimatedRef<Animated.View>();
  const [wasTouched, setTouched] = useState(false);
  const actionsWidth = right.length * buttonWidth;
  // Lists give a row other records while they scroll: animations that read them from here needn't start anew.
  const row = useSharedValue({ id, actionsWidth });
  useEffect(() => row.set({ id, actionsWidth }), [row, id, actionsWidth]);

  useAnimatedReaction(
    () => swipeTouchEpoch.get(),
    (epoch, previous) => {
      // The first run only finds the present count.
      if (previous === null || epoch === previous) return;
      const bounds = measure(content);
      if (!bounds) return;
      const { pageY: top, height } = bounds;
      const own = { actionsWidth: row.get().actionsWidth, top, bottom: top + height };
      visibleSwipeRows.set({ ...visibleSwipeRows.get(), [row.get().id]: own });
    },
  );
  const contentStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: activeSwipeIdValue.get() === row.get().id ? swipeTranslateX.get() : 0 }],
  }));

  // By the time a slow action has ended, another row may be open.
  const closeThisRow = () => {
    if (activeSwipeIdValue.get() === id) close();
  };

  return (
    <View
      // Before any drag; most rows only scroll by and never need their buttons.
      onStartShouldSetResponderCapture={() => {
        setTouched(true);
        return false;
      }}
      style={[wasTouched && layout.opening, containerStyle]}
    >
      {wasTouched && (
        <SwipeButtons row={row} width={actionsWidth}>
          {right.map((button, index) => (
            <ListSwipeActionButtonView
              // The buttons of a row have nothing but their place.
              // biome-ignore lint/suspicious/noArrayIndexKey: see above
              key={index}
              rowId={id}
              button={button}
              buttonStyle={[{ width: buttonWidth }, overrides?.actionButton]}
              textStyle={overrides?.actionText}
              onDone={closeOnAction ? closeThisRow : undefined}
            />
          ))}
        </SwipeButtons>
      )}
      <Animated.View ref={content} collapsable={false} style={contentStyle}>
        {children}
      </Animated.View>
    </View>
  );
}

interface SwipeButtonsProps {
  row: SharedValue<{ id: string; actionsWidth: number }>;
  width: number;
  children: ReactNode;
}

/** They follow the row's end, but no further than their own width. */
function SwipeButtons({ row, width, children }: SwipeButtonsProps) {
  const { activeSwipeIdValue, swipeTranslateX } = useListSwipeAction();
  const style = useAnimatedStyle(() => {
    const { id, actionsWidth } = row.get();
    const isActive = activeSwipeIdValue.get() === id;
    return {
      transform: [
        { translateX: isActive ? Math.max(0, actionsWidth + swipeTranslateX.get()) : actionsWidth },
      ],
    };
  });
  return <Animated.View style={[layout.actions, { width }, style]}>{children}</Animated.View>;
}

function useListSwipeAction(): ListSwipeActionContextValue {
  const context = use(ListSwipeActionContext);
  if (!context) throw new Error('ListSwipeActionRow 必须在 ListSwipeAction 内使用');
  return context;
}

const layout = StyleSheet.create({
  /** Cuts off the buttons beyond the row's end. */
  opening: { overflow: 'hidden' },
  actions: { position: 'absolute', top: 0, bottom: 0, right: 0, flexDirection: 'row' },
});
