import { type ReactNode, use } from 'react';
import { type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native';
import Animated, {
  measure,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedStyle,
} from 'react-native-reanimated';
import {
  LIST_SWIPE_BUTTON_WIDTH,
  type ListSwipeActionButton,
  ListSwipeActionButtonView,
} from './ListSwipeActionButtonView';
import { ListSwipeActionContext } from './ListSwipeActionContext';

interface Props {
  /** Unique in its list, as text. */
  id: string;
  right?: ListSwipeActionButton[];
  closeOnAction?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  styles?: { actionButton?: StyleProp<ViewStyle>; actionText?: StyleProp<TextStyle> };
  children: ReactNode;
}

/** A row whose buttons come out from under its right edge when it is dragged to the left. */
export function ListSwipeActionRow({
  id,
  right = [],
  closeOnAction = true,
  containerStyle,
  styles: overrides,
  children,
}: Props) {
  const context = use(ListSwipeActionContext);
  if (!context) throw new Error('ListSwipeActionRow 必须在 ListSwipeAction 内使用');
  const { activeSwipeIdValue, swipeTranslateX, swipeTouchEpoch, visibleSwipeRows, close } = context;
  const content = useAnimatedRef<Animated.View>();
  const actionsWidth = right.length * LIST_SWIPE_BUTTON_WIDTH;

  useAnimatedReaction(
    () => swipeTouchEpoch.get(),
    (epoch, previous) => {
      // Scrolling builds rows and gives them other records; that alone asks for no bounds.
      if (previous === null || epoch === previous || epoch === 0) return;
      const bounds = measure(content);
      if (!bounds) return;
      const row = { actionsWidth, top: bounds.pageY, bottom: bounds.pageY + bounds.height };
      visibleSwipeRows.set({ ...visibleSwipeRows.get(), [id]: row });
    },
    [id, actionsWidth],
  );
  const contentStyle = useAnimatedStyle(() => ({
    transform: [{ translateX: activeSwipeIdValue.get() === id ? swipeTranslateX.get() : 0 }],
  }));
  const actionsStyle = useAnimatedStyle(() => {
    const isActive = activeSwipeIdValue.get() === id;
    return {
      transform: [
        { translateX: isActive ? Math.max(0, actionsWidth + swipeTranslateX.get()) : actionsWidth },
      ],
    };
  });

  return (
    <View style={[layout.row, containerStyle]}>
      <Animated.View style={[layout.actions, { width: actionsWidth }, actionsStyle]}>
        {right.map((button, index) => (
          <ListSwipeActionButtonView
            // The buttons of a row have nothing but their place.
            // biome-ignore lint/suspicious/noArrayIndexKey: see above
            key={index}
            button={button}
            buttonStyle={overrides?.actionButton}
            textStyle={overrides?.actionText}
            onDone={closeOnAction ? close : undefined}
          />
        ))}
      </Animated.View>
      <Animated.View ref={content} collapsable={false} style={contentStyle}>
        {children}
      </Animated.View>
    </View>
  );
}

const layout = StyleSheet.create({
  row: { overflow: 'hidden' },
  actions: { position: 'absolute', top: 0, bottom: 0, right: 0, flexDirection: 'row' },
});
