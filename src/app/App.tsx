/*
 * Puts the app's providers around its screens and carries what the host passes in `initialProps`
 * into the store. `App` holds the outer providers and the effects that write session, navigation
 * bar inset and keyboard height; `AppLayout` measures the safe area and holds what draws inside
 * it. The effects write through `useAppStore.getState()`, so `App` doesn't render again when those
 * values change. The session is written in a layout effect, ahead of the passive effects of the
 * screens below.
 */
import { QueryClientProvider } from '@tanstack/react-query';
import { type ReactNode, useEffect, useLayoutEffect } from 'react';
import { Keyboard, StatusBar, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import {
  SafeAreaProvider,
  SafeAreaView,
  useSafeAreaFrame,
  useSafeAreaInsets,
} from 'react-native-safe-area-context';
import { AppBridgeContextProvider } from '#/bridge/AppBridgeContext';
import { AppFixedConfigProvider, useAppFixedConfigValue } from '#/config/AppFixedConfigProvider';
import { refreshBaseURL } from '#/network/HttpClient';
import { apiUrlFromVisitServerUrl } from '#/network/Network';
import { useAppStore } from '#/store/useAppStore';
import { InputFocusCoordinatorProvider } from '#/ui/input/InputFocusCoordinator';
import { KeyboardToolbarWindow } from '#/ui/keyboard/KeyboardToolbarWindow';
import { ActualDimensionsProvider } from '#/ui/portal/ActualDimensions';
import { OverlayPortal } from '#/ui/portal/OverlayPortal';
import { normalColors } from '#/ui/theme';
import { ToastHost } from '#/ui/toast/ToastHost';
import { FrontRoot } from './FrontRoot';
import { I18nNavigator } from './I18nNavigator';
import type { InitialProps } from './initialProps';
import { resolveInitialSafeAreaMetrics } from './initialSafeArea';
import { serverDataCache } from './serverDataCache';

export { resolveInitialSafeAreaMetrics };

/**
 * One shared object, so that a root without props gets the same default at every render.
 */
const noProps: InitialProps = {};

interface AppProps {
  initialProps?: InitialProps;
  /** Takes the place of the app's own screens. */
  children?: ReactNode;
}

/**
 * The fallback for the server's address is mounted only while the host gives no usable `baseUrl`,
 * and inside `AppFixedConfigProvider`, because it reads its value from there.
 */
export function App({ initialProps = noProps, children }: AppProps) {
  useSession(initialProps);
  useNavigationBarInset(initialProps.navigationBarBottomInset);
  useKeyboardHeight();

  return (
    <AppBridgeContextProvider appBridgeContext={initialProps.appBridgeContext}>
      <AppFixedConfigProvider>
        {isBlank(initialProps.baseUrl) && <AppApiUrlFallback />}
        <QueryClientProvider client={serverDataCache}>
          <SafeAreaProvider
            initialMetrics={resolveInitialSafeAreaMetrics(initialProps.initialStatusBarHeight)}
          >
            <AppLayout initialProps={initialProps}>{children}</AppLayout>
          </SafeAreaProvider>
        </QueryClientProvider>
      </AppFixedConfigProvider>
    </AppBridgeContextProvider>
  );
}

/**
 * Must stand below a `SafeAreaProvider`, since both hooks throw without one. The height handed on
 * ends above the bottom inset: a frame of 800 with an inset of 48 gives 752, and an inset larger
 * than the frame gives 0 rather than a negative height.
 */
export function AppLayout({ initialProps = noProps, children }: AppProps) {
  const frame = useSafeAreaFrame();
  const insets = useSafeAreaInsets();

  return (
    <ActualDimensionsProvider bottomSafeAreaHeight={Math.max(0, frame.height - insets.bottom)}>
      <GestureHandlerRootView style={styles.fill}>
        <FrontRoot isPreload={initialProps.initialRouteName === 'RNPreloadScreen'}>
          <SafeAreaView edges={['bottom']} style={styles.fill}>
            <KeyboardToolbarWindow>
              <InputFocusCoordinatorProvider>
                <OverlayPortal.Host bottomInset={0}>
                  <StatusBar
                    backgroundColor={normalColors.themePrimary}
                    barStyle="light-content"
                    translucent={true}
                  />
                  {children ?? <I18nNavigator initialProps={initialProps} />}
                  <ToastHost />
                </OverlayPortal.Host>
              </InputFocusCoordinatorProvider>
            </KeyboardToolbarWindow>
          </SafeAreaView>
        </FrontRoot>
      </GestureHandlerRootView>
    </ActualDimensionsProvider>
  );
}

/** Without a `baseUrl` of the host, the server's address comes from the configuration of the login. */
export function AppApiUrlFallback() {
  const visitServerUrl = useAppFixedConfigValue('login_data.visit_server_url');

  useEffect(() => {
    // Until the configuration holds a string there is nothing to derive; the effect runs again
    // when the value changes.
    if (typeof visitServerUrl !== 'string') return;
    const apiUrl = apiUrlFromVisitServerUrl(visitServerUrl);
    const { settings, actions } = useAppStore.getState();
    // Reads the setting at this moment and fills it only when blank, so an address that is already
    // stored wins.
    if (apiUrl !== '' && isBlank(settings.apiUrl)) actions.updateSetting('apiUrl', apiUrl);
  }, [visitServerUrl]);

  return null;
}

/** Before the first frame, so that every screen's first request finds the session. */
function useSession({ baseUrl, baseQuery, initialRouteName, initialRouteParams }: InitialProps) {
  // Runs once for each mounted root, apart from the session below, so a changed session doesn't
  // hide a toast.
  useLayoutEffect(() => {
    // A toast may be left from an earlier root of the same process.
    useAppStore.getState().actions.hideToast();
  }, []);

  useLayoutEffect(() => {
    // A blank address leaves the stored settings alone, and `baseQuery` is then not stored either.
    if (baseUrl != null && !isBlank(baseUrl)) {
      useAppStore.getState().actions.updateSettings({ apiUrl: baseUrl, baseQuery });
      refreshBaseURL(baseUrl);
    }
    // Names only: route parameters may carry what no log should.
    console.log('[App]', baseUrl?.split('?')[0], initialRouteName, Object.keys(initialRouteParams ?? {}));
  }, [baseUrl, baseQuery, initialRouteName, initialRouteParams]);
}

function useNavigationBarInset(inset: unknown) {
  useEffect(() => {
    // The host's value is unchecked until here. Undefined, a string or NaN keeps the former inset,
    // while 0 is a valid one and is stored.
    if (typeof inset === 'number' && Number.isFinite(inset)) {
      useAppStore.getState().actions.setNavigationBarBottomInset(inset);
    }
  }, [inset]);
}

function useKeyboardHeight() {
  useEffect(() => {
    const { setKeyboardHeight } = useAppStore.getState().actions;
    // Android tells less than 0 of one that floats.
    const store = () => setKeyboardHeight(Math.max(0, Keyboard.metrics()?.height ?? 0));
    // Both events share one handler that reads the current metrics, so the stored height doesn't
    // depend on which event came last. No metrics count as 0.
    const shown = Keyboard.addListener('keyboardDidShow', store);
    const hidden = Keyboard.addListener('keyboardDidHide', store);
    // The keyboard may be open already when the root mounts, and no event would tell of that.
    store();
    return () => {
      shown.remove();
      hidden.remove();
      // The host may close a root late, under the keyboard of the next one.
      store();
    };
  }, []);
}

/**
 * True for undefined, null, an empty text and one of spaces only.
 */
function isBlank(text: string | undefined): boolean {
  return text == null || text.trim() === '';
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
