/*
 * Puts a test's elements under three providers in a fixed nesting, so that the hooks and overlays
 * inside them find their context without a device.
 */
import type { ReactNode } from 'react';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { ActualDimensionsProvider } from '#/ui/portal/ActualDimensions';
import { OverlayPortal } from '#/ui/portal/OverlayPortal';

/**
 * Handed over at the start, since the provider otherwise draws no children until a native
 * measurement arrives.
 */
const metrics = {
  frame: { x: 0, y: 0, width: 360, height: 640 },
  insets: { top: 24, right: 0, bottom: 0, left: 0 },
};

/** What every screen of the app stands in, on a small phone. */
export function TestScreen({ children }: { children: ReactNode }) {
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <ActualDimensionsProvider>
        <OverlayPortal.Host>{children}</OverlayPortal.Host>
      </ActualDimensionsProvider>
    </SafeAreaProvider>
  );
}
