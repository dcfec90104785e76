import { createContext, useContext } from 'react';
import { StyleSheet } from 'react-native';
import { type FormScroll, useFormScroll } from '#/ui/keyboard/useFormScroll';

/**
 * The form that a card's fields scroll in. It changes with every movement of the keyboard; by a context it reaches the
 * field in use without drawing all others anew.
 */
export const AssociationFieldScroll = createContext<Pick<FormScroll, 'floatingField' | 'textField'> | null>(
  null,
);

export function useAssociationFieldScroll() {
  const scroll = useContext(AssociationFieldScroll);
  if (!scroll) throw new Error('A card needs an AssociationFieldScroll above it');
  return scroll;
}

/** For a page of such fields: what its frame and what scrolls in it take, with `spacer` for the end of the content. */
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
