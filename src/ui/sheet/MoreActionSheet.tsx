import { type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { Modal, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { SafeAreaView, useSafeAreaInsets } from 'react-native-safe-area-context';
import { CloseIcon } from '../icons/CloseIcon';
import { HasLeftContext, Pressable } from '../Pressable';
import { AutoHeightCustomPopup, type AutoHeightCustomPopupHandle } from '../popup/AutoHeightCustomPopup';
import { WithoutPortal } from '../portal/OverlayPortal';
import { normalColors } from '../theme';

export interface MoreActionSheetHandle {
  /** `animated` false shows the sheet, and later hides it, at once. */
  open(options?: { animated?: boolean }): void;
  handleClose(): void;
}

interface Props {
  ref?: Ref<MoreActionSheetHandle>;
  children?: ReactNode;
  /** Told whatever closed the sheet. */
  onClose?: () => void;
  /** A tap beside the panel, which also closes it. */
  onMaskPress?: () => void;
  popupStyle?: StyleProp<ViewStyle>;
  /** Drawn above the panel, such as a success message. */
  overlayContent?: ReactNode;
  /** Shows the sheet in a window of its own, over the header too. */
  coverNavigation?: boolean;
  overlayOpacity?: number;
  showCloseButton?: boolean;
}

/** The panel of actions that detail and list screens open from their more buttons. */
export function MoreActionSheet({
  ref,
  children,
  onClose,
  onMaskPress,
  popupStyle,
  overlayContent,
  coverNavigation = false,
  overlayOpacity = 0.5,
  showCloseButton = true,
}: Props) {
  const { bottom } = useSafeAreaInsets();
  const popup = useRef<AutoHeightCustomPopupHandle>(null);
  const isOpen = useRef(false);
  const [visible, setVisible] = useState(false);
  const [animated, setAnimated] = useState(true);

  function closed() {
    if (!isOpen.current) return;
    isOpen.current = false;
    setVisible(false);
    onClose?.();
  }

  function close() {
    if (coverNavigation) closed();
    else popup.current?.handleClose();
  }

  useImperativeHandle(ref, () => ({
    open(options) {
      isOpen.current = true;
      setAnimated(options?.animated !== false);
      setVisible(true);
    },
    handleClose: close,
  }));

  const body = (
    <View style={styles.body}>
      {overlayContent && (
        <View pointerEvents="none" style={styles.overlayContent}>
          {overlayContent}
        </View>
      )}
      <View style={styles.content}>{children}</View>
      {showCloseButton && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('close')}
          hitSlop={20}
          onPress={close}
          style={styles.close}
        >
          <CloseIcon width={27} height={27} color={normalColors.white} />
        </Pressable>
      )}
    </View>
  );

  if (coverNavigation) {
    return (
      <Modal
        transparent={true}
        statusBarTranslucent={true}
        navigationBarTranslucent={true}
        visible={visible}
        animationType="none"
        onRequestClose={close}
      >
        <HasLeftContext value={() => !isOpen.current}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            onPress={() => {
              onMaskPress?.();
              close();
            }}
            style={[StyleSheet.absoluteFill, { backgroundColor: `rgba(0, 0, 0, ${overlayOpacity})` }]}
          />
          <SafeAreaView
            // The window reaches beneath the navigation bar even where the host keeps the app above it, and `bottom` is 0:
            // the view then finds the bar by itself, though only after the first frame.
            edges={{ bottom: 'maximum' }}
            style={[styles.pinned, popupStyle, { paddingBottom: bottom }]}
          >
            <WithoutPortal>{body}</WithoutPortal>
          </SafeAreaView>
        </HasLeftContext>
      </Modal>
    );
  }
  return (
    <AutoHeightCustomPopup
      ref={popup}
      visible={visible}
      onClose={closed}
      onMaskPress={onMaskPress}
      animationType="slide"
      overlayOpacity={overlayOpacity}
      popupStyle={popupStyle}
      openDuration={animated ? undefined : 0}
      closeDuration={animated ? undefined : 0}
    >
      {body}
    </AutoHeightCustomPopup>
  );
}

const styles = StyleSheet.create({
  body: { marginHorizontal: 12, marginVertical: 16 },
  content: { flexDirection: 'row', flexWrap: 'wrap' },
  // Distances are from the panel's own edge, which the margin puts higher.
  overlayContent: {
    position: 'absolute',
    left: -12,
    right: -12,
    bottom: '100%',
    marginBottom: 88 + 16,
    alignItems: 'center',
  },
  close: { position: 'absolute', top: -40 - 16, right: 15 - 12 },
  pinned: { position: 'absolute', left: 0, right: 0, bottom: 0 },
});
