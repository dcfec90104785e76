import { Dimensions, StatusBar } from 'react-native';
import { initialWindowMetrics, type Metrics } from 'react-native-safe-area-context';

const window = Dimensions.get('window');

const platformMetrics: Metrics = initialWindowMetrics ?? {
  frame: { x: 0, y: 0, width: window.width, height: window.height },
  insets: { top: StatusBar.currentHeight ?? 0, right: 0, bottom: 0, left: 0 },
};

/** The window's metrics of the first frame; the host knows the status bar before the platform does. */
export function resolveInitialSafeAreaMetrics(initialStatusBarHeight?: number | string): Metrics {
  const given = Number(initialStatusBarHeight);
  const top =
    Number.isFinite(given) && given > 0
      ? given
      : initialWindowMetrics?.insets.top || StatusBar.currentHeight || 0;
  return { ...platformMetrics, insets: { ...platformMetrics.insets, top } };
}
