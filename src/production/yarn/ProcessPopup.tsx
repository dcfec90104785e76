import type { ReactNode } from 'react';
import { Dimensions, ScrollView, StyleSheet, View } from 'react-native';
import type { RevealActions, RevealState } from '#/ui/keyboard/revealFocusedInput';
import { useRevealFocusedInput } from '#/ui/keyboard/useRevealFocusedInput';
import { AutoHeightCustomPopup } from '#/ui/popup/AutoHeightCustomPopup';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { normalColors } from '#/ui/theme';
import { useSameFunction } from '#/utils/useSameFunction';

/** Brings a field of the form clear of the keyboard. */
export type Reveal = Omit<RevealActions, 'scrollViewRef' | 'contentRef'> & RevealState;

/** For a form whose fields know nothing of its scrolling. */
export type FieldReveal = Pick<Reveal, 'reveal' | 'clearActiveTarget'>;

interface PopupProps {
  visible: boolean;
  onClose: () => void;
  /** A `ProcessPopupForm`, in a component of its own that calls `useSave`: it is made anew at each opening. */
  children: ReactNode;
}

/** The high sheet in which send-outs and retrieves are entered. */
export function ProcessPopup({ visible, onClose, children }: PopupProps) {
  const height = Dimensions.get('window').height * 0.9;
  return (
    <AutoHeightCustomPopup visible={visible} onClose={onClose} popupStyle={[styles.popup, { height }]}>
      {children}
    </AutoHeightCustomPopup>
  );
}

interface FormProps {
  title: string;
  onClose: () => void;
  onConfirm: () => void;
  isSaving?: boolean;
  /** Not all that is to be confirmed has arrived. */
  isLoading?: boolean;
  children: (reveal: Reveal, scrollTo: (y: number) => void) => ReactNode;
}

export function ProcessPopupForm({
  title,
  onClose,
  onConfirm,
  isSaving = false,
  isLoading = false,
  children,
}: FormProps) {
  const { scrollViewRef, contentRef, ...reveal } = useRevealFocusedInput({
    align: 'nearest',
    animated: false,
  });
  const scrollTo = useSameFunction((y: number) => {
    // Else the form goes back to the last field, once it has grown.
    reveal.clearActiveTarget();
    scrollViewRef.current?.scrollTo({ y });
  });
  return (
    <View style={styles.form}>
      <PopupTitleBar
        title={title}
        left={{ text: '关闭', onPress: onClose }}
        right={{ text: '确定', onPress: onConfirm, disabled: isSaving, isBusy: isLoading }}
      />
      <ScrollView
        ref={scrollViewRef}
        onScroll={reveal.onScroll}
        onContentSizeChange={reveal.onContentSizeChange}
        scrollEventThrottle={16}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        <View ref={contentRef} collapsable={false} style={styles.content}>
          {children(reveal, scrollTo)}
        </View>
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  popup: {
    overflow: 'hidden',
    borderTopLeftRadius: 8,
    borderTopRightRadius: 8,
    backgroundColor: normalColors.white,
  },
  form: { flex: 1 },
  /** The last fields and their lists need the room above the keyboard. */
  content: { paddingBottom: 550 },
});
