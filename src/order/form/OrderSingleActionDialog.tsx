/*
 * Shows a small modal panel over a dimmed backdrop, with the caller's content above a single
 * button. It keeps no open state of its own: presses and the back button call the owner's
 * callbacks, and the dialog goes once the owner passes visible as false. The one state here is the
 * measured height of the dialog's window, which is set against the keyboard height from the app
 * store to keep the panel centred in the uncovered part.
 */
import { type ReactNode, useState } from 'react';
import {
  Dimensions,
  Keyboard,
  Modal,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { ToastHost } from '#/ui/toast/ToastHost';

interface Props {
  visible: boolean;
  children?: ReactNode;
  dismissAccessibilityLabel?: string;
  confirmAccessibilityLabel?: string;
  /**
   * Without it the button reads the translated "Confirm". An empty string counts as given and
   * leaves the button blank.
   */
  confirmText?: string;
  /** Asked by the back button. */
  onRequestClose: () => void;
  onConfirm: () => void;
  /** The same as the back button when absent. */
  onBackdropPress?: () => void;
  /** The first press beside the panel only closes the keyboard. */
  dismissKeyboardOnBackdropPress?: boolean;
  /** From here on an input inside can take the focus. */
  onShow?: () => void;
  /**
   * Applied after the default size of 290 by 160, so it can replace that. At the default height
   * the content gets 160 - 44.5 = 115.5 above the button.
   */
  panelStyle?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  confirmButtonStyle?: StyleProp<ViewStyle>;
  confirmTextStyle?: StyleProp<TextStyle>;
}

/** A small panel with one button. The owner closes it. */
export function OrderSingleActionDialog(props: Props) {
  const { visible, onRequestClose, onBackdropPress = onRequestClose } = props;
  const t = useTranslate();
  // 0 until the first layout; covered is then 0 too, as long as the keyboard is lower than the
  // screen. The padding lies inside the measured view, so changing it doesn't change this height.
  const [height, setHeight] = useState(0);
  // On a screen of 800 with a keyboard of 300, a window still 800 high gives covered = 300 - 0 =
  // 300. One already shrunk to 500 gives 300 - 300 = 0, so the keyboard isn't counted twice.
  const keyboardHeight = useAppStore(state => state.ui.keyboardHeight);
  // Some phones shrink the dialog's window for the keyboard themselves.
  const covered = Math.max(0, keyboardHeight - (Dimensions.get('screen').height - height));

  function pressBackdrop() {
    if (props.dismissKeyboardOnBackdropPress && Keyboard.isVisible()) Keyboard.dismiss();
    else onBackdropPress();
  }

  return (
    <Modal
      visible={visible}
      transparent={true}
      animationType="fade"
      statusBarTranslucent={true}
      onRequestClose={onRequestClose}
      onShow={props.onShow}
    >
      {/* That of the app doesn't reach into a window of its own. */}
      <GestureHandlerRootView
        style={[styles.window, { paddingBottom: covered }]}
        onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      >
        <Pressable
          accessibilityLabel={props.dismissAccessibilityLabel}
          onPress={pressBackdrop}
          style={styles.backdrop}
        />
        <View accessibilityViewIsModal={true} style={[styles.panel, props.panelStyle]}>
          <View style={[styles.content, props.contentStyle]}>{props.children}</View>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={props.confirmAccessibilityLabel}
            onPress={props.onConfirm}
            style={({ pressed }) => [styles.button, props.confirmButtonStyle, pressed && styles.pressed]}
          >
            <Text style={[styles.buttonText, props.confirmTextStyle]}>
              {props.confirmText ?? t('Confirm')}
            </Text>
          </Pressable>
        </View>
      </GestureHandlerRootView>
      <ToastHost />
    </Modal>
  );
}

const RADIUS = 4;

const styles = StyleSheet.create({
  window: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0, 0, 0, 0.5)' },
  panel: {
    width: 290,
    height: 160,
    borderRadius: RADIUS,
    overflow: 'hidden',
    backgroundColor: normalColors.white,
  },
  content: { flex: 1 },
  button: {
    height: 44.5,
    alignItems: 'center',
    justifyContent: 'center',
    borderBottomLeftRadius: RADIUS,
    borderBottomRightRadius: RADIUS,
    backgroundColor: normalColors.themePrimary,
  },
  pressed: { opacity: 0.75 },
  buttonText: { color: normalColors.white, fontSize: 17, fontWeight: 'bold' },
});
