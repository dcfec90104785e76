/*
 * Lays out a filter drawer as a column: a coloured header, a list that takes the remaining height,
 * and two buttons of equal width at the foot. It keeps no state of its own; scroll positions,
 * reset and confirm go straight to the caller's callbacks. Through the two refs the caller can
 * reach the column and the list, for measuring and for scrolling by program.
 */
import type { ReactNode, RefObject } from 'react';
import {
  Keyboard,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ANDROID_HEADER_HEIGHT } from '../header/navigationHeader';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors, normalStyles } from '../theme';

interface Props {
  width: number;
  /** True lets the user scroll the list; scrolling by the program works either way. */
  scrollLocked?: boolean;
  filterScrollViewRef?: RefObject<ScrollView | null>;
  /**
   * Refers to the whole column, header and buttons included, not only to the list.
   */
  viewportRef?: RefObject<View | null>;
  onScrollY?: (offset: number) => void;
  onScroll?: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
  /**
   * Tied to the end of the momentum, not to the moment the finger lifts.
   */
  onScrollEnd?: () => void;
  onReset: () => void;
  onConfirm: () => void;
  children?: ReactNode;
}

/** Header, fields and buttons of the filter drawer. */
export function FilterPopupPanel(props: Props) {
  // Without scrollLocked the value is false, and the user cannot drag the list.
  const { width, viewportRef, filterScrollViewRef, scrollLocked = false, children } = props;
  const t = useTranslate();
  // The inset goes into the header's height and into its top padding alike, so the title is
  // centred in the same ANDROID_HEADER_HEIGHT whether top is 0 or 24.
  const { top } = useSafeAreaInsets();

  // The outer Pressable closes the keyboard on a tap that nothing inside it takes;
  // accessible={false} keeps screen readers from treating the whole panel as one button. On
  // Android, collapsable={false} keeps the column as a native view, which measuring through
  // viewportRef needs.
  return (
    <Pressable accessible={false} onPress={Keyboard.dismiss} style={styles.panel}>
      <View ref={viewportRef} collapsable={false} style={[styles.column, { width }]}>
        <View style={[styles.header, { height: ANDROID_HEADER_HEIGHT + top, paddingTop: top }]}>
          <Text style={[normalStyles.normalText, styles.title]}>{t('Refine')}</Text>
        </View>
        <ScrollView
          ref={filterScrollViewRef}
          scrollEnabled={scrollLocked}
          nestedScrollEnabled={scrollLocked}
          removeClippedSubviews={false}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={16}
          onScroll={event => {
            props.onScrollY?.(event.nativeEvent.contentOffset.y);
            props.onScroll?.(event);
          }}
          onMomentumScrollEnd={props.onScrollEnd}
          style={styles.list}
        >
          {children}
        </ScrollView>
        <View style={styles.footer}>
          <Pressable accessibilityRole="button" onPress={props.onReset} style={[styles.button, styles.reset]}>
            <Text style={[normalStyles.normalText, normalStyles.themePrimaryText]}>{t('reset')}</Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            onPress={props.onConfirm}
            style={[styles.button, styles.confirm]}
          >
            <Text style={[normalStyles.normalText, styles.title]}>{t('Confirm')}</Text>
          </Pressable>
        </View>
      </View>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  panel: { flex: 1 },
  column: { flex: 1, backgroundColor: normalColors.white },
  header: { justifyContent: 'center', paddingHorizontal: 10, backgroundColor: normalColors.themePrimary },
  title: { color: normalColors.white },
  list: { flex: 1, paddingRight: 4, backgroundColor: normalColors.white },
  footer: { flexDirection: 'row' },
  button: { flex: 1, alignItems: 'center', paddingVertical: 20 },
  reset: {
    borderTopWidth: 1,
    borderTopColor: normalColors.themePrimary,
    backgroundColor: normalColors.white,
  },
  confirm: { backgroundColor: normalColors.themePrimary },
});
