import { StyleSheet } from 'react-native';
import { useFormScroll } from './useFormScroll';

/** `useFormScroll` in the form that a page takes it: for its frame, what scrolls in it, and the end of the content. */
export function useScrolledFields(options: Parameters<typeof useFormScroll>[0]) {
  const { page, onPageLayout, onPageTouch, onScroll, isScrollEnabled, spacer, ...scroll } =
    useFormScroll(options);
  return {
    frame: {
      ref: page,
      collapsable: false,
      onLayout: onPageLayout,
      onTouchStart: onPageTouch,
      style: styles.frame,
    },
    scroller: {
      scrollEnabled: isScrollEnabled,
      onScroll,
      scrollEventThrottle: 16,
      keyboardShouldPersistTaps: 'handled' as const,
      showsVerticalScrollIndicator: false,
    },
    spacer,
    scroll,
  };
}

const styles = StyleSheet.create({ frame: { flex: 1 } });
