import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { type AppToast, appSelectors, useAppStore } from '#/store/useAppStore';
import { Text } from '../Text';
import { normalColors } from '../theme';

const FADE = { duration: 200 };
const DEFAULT_DURATION = 3000;

/** Draws the app's one toast above everything in its window; a dialog that covers the app holds one more. */
export function ToastHost() {
  const toast = useAppStore(appSelectors.toast);
  // A new toast runs its own course from the start.
  return toast ? <ToastBox key={`${toast.id}-${toast.type}`} toast={toast} /> : null;
}

function ToastBox({ toast }: { toast: AppToast }) {
  const { id, type, title, message, loadingColor = normalColors.white } = toast;
  const window = useWindowDimensions();
  // The shorter side, so that it also stays inside a window on its side.
  const top = Math.min(window.width, window.height) * 0.75;
  const isLoading = type === 'loading';
  const duration = toast.duration ?? DEFAULT_DURATION;
  const opacity = useSharedValue(0);
  const fadeStyle = useAnimatedStyle(() => ({ opacity: opacity.get() }));

  useEffect(() => {
    opacity.set(withTiming(1, FADE));
    if (isLoading || duration <= 0) return;
    const timer = setTimeout(() => {
      opacity.set(
        withTiming(0, FADE, finished => {
          if (finished) scheduleOnRN(hideFaded, id);
        }),
      );
    }, duration);
    return () => clearTimeout(timer);
  }, [opacity, id, isLoading, duration]);

  return (
    <View
      pointerEvents={isLoading ? 'auto' : 'none'}
      style={[styles.layer, isLoading ? styles.middle : { paddingTop: top }]}
    >
      <Animated.View
        accessibilityLiveRegion="polite"
        accessibilityRole="alert"
        style={[styles.box, fadeStyle]}
      >
        {isLoading && <ActivityIndicator size="small" color={loadingColor} />}
        <View style={styles.texts}>
          {title ? <Text style={styles.title}>{title}</Text> : null}
          {message ? <Text style={styles.message}>{message}</Text> : null}
        </View>
      </Animated.View>
    </View>
  );
}

/** The news of the fade-out comes from another thread; a newer toast may be up by then. */
function hideFaded(id: string): void {
  const { ui, actions } = useAppStore.getState();
  if (ui.toast?.id === id) actions.hideToast();
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 1000, elevation: 1000, alignItems: 'center' },
  middle: { justifyContent: 'center' },
  box: {
    maxWidth: '70%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 8,
    backgroundColor: 'rgba(0, 0, 0, 0.75)',
  },
  texts: { flexShrink: 1, gap: 4 },
  title: { fontSize: 16, textAlign: 'center', color: normalColors.white },
  message: { fontSize: 14, lineHeight: 20, textAlign: 'center', color: normalColors.white },
});
