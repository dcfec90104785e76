/*
 * Draws a modal question with one or two buttons over a dimmed backdrop. It keeps no state:
 * visibility and texts come from the owner and both answers go back through callbacks, so the box
 * stays up until the owner passes visible as false. The message sits either in a box of fixed
 * height or in one that grows with it, up to the room inside the backdrop's padding, and then
 * scrolls.
 */
import { Modal, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';

/**
 * Least space above and below a growing box. A larger bottom inset replaces it on both sides,
 * which keeps the box centred.
 */
const MARGIN = 24;

interface Props {
  visible: boolean;
  message: string;
  /** Without it there is only the confirm button. */
  cancelText?: string | null;
  confirmText: string;
  /** Also asked for by the back button. */
  onCancel: () => void;
  onConfirm: () => void;
  /** The box grows with a long message, which then scrolls. */
  autoHeight?: boolean;
}

/** A small question. The owner closes it. */
export function ConfirmDialog({
  visible,
  message,
  cancelText,
  confirmText,
  onCancel,
  onConfirm,
  autoHeight = false,
}: Props) {
  // Read before the early return, since a hook has to run on every render, hidden dialog or not.
  const { bottom } = useSafeAreaInsets();
  if (!visible) return null;
  // The loose comparison treats null and undefined alike, while an empty string keeps the cancel
  // button.
  const hasCancel = cancelText != null;
  return (
    <Modal transparent={true} animationType="fade" statusBarTranslucent={true} onRequestClose={onCancel}>
      {/* The window reaches beneath the navigation bar: the buttons of a long message stay above it. */}
      <View style={[styles.backdrop, autoHeight && { paddingVertical: Math.max(MARGIN, bottom) }]}>
        <View accessibilityViewIsModal={true} style={[styles.box, autoHeight ? styles.grown : styles.fixed]}>
          {autoHeight ? (
            <ScrollView bounces={false} style={styles.scroll} contentContainerStyle={styles.scrolled}>
              <Text style={styles.message}>{message}</Text>
            </ScrollView>
          ) : (
            <View style={styles.middle}>
              <Text style={styles.message}>{message}</Text>
            </View>
          )}
          <View style={styles.buttons}>
            {hasCancel && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={cancelText}
                onPress={onCancel}
                style={[styles.button, styles.cancel]}
              >
                <Text style={[styles.label, styles.cancelLabel]}>{cancelText}</Text>
              </Pressable>
            )}
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={confirmText}
              onPress={onConfirm}
              style={[styles.button, styles.confirm, !hasCancel && styles.alone]}
            >
              <Text style={[styles.label, styles.confirmLabel]}>{confirmText}</Text>
            </Pressable>
          </View>
        </View>
      </View>
    </Modal>
  );
}

const RADIUS = 5;

/**
 * The fixed box is 140 high and its buttons take 45, which leaves 95 for the message. The
 * scrolling message has the same 95 as its least height, so a short text gives equal boxes in both
 * modes. The box doesn't clip its children, so the buttons round their own lower corners, and a
 * lone confirm button rounds both.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
  box: { width: 260, borderRadius: RADIUS, backgroundColor: normalColors.white },
  fixed: { height: 140 },
  grown: { maxHeight: '100%' },
  middle: { flex: 1, justifyContent: 'center', paddingHorizontal: 12, overflow: 'hidden' },
  scroll: { flexGrow: 0, flexShrink: 1, minHeight: 95 },
  scrolled: { flexGrow: 1, justifyContent: 'center', paddingVertical: 24, paddingHorizontal: 12 },
  message: { color: normalColors.ink, fontSize: 15, lineHeight: 20, textAlign: 'center' },
  buttons: {
    height: 45,
    flexDirection: 'row',
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: normalColors.themePrimary,
  },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  cancel: { backgroundColor: normalColors.white, borderBottomLeftRadius: RADIUS },
  confirm: { backgroundColor: normalColors.themePrimary, borderBottomRightRadius: RADIUS },
  alone: { borderBottomLeftRadius: RADIUS },
  label: { fontSize: 15, lineHeight: 20 },
  cancelLabel: { color: normalColors.themePrimary },
  confirmLabel: { color: normalColors.white },
});
