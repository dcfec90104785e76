/*
 * Holds back an order page until the app's fixed configuration has raw data. Until then a waiting
 * page is drawn, with a header of its own if the screen asks for one; afterwards
 * OrderScreenContent is mounted and gets the configuration's lookup function for its default
 * drafts. The external overlay is drawn after either page, and the whole may sit inside an
 * OrderBottomSheetScope.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppBridge } from '#/bridge/useAppBridge';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import { OrderBottomSheetScope } from '#/order/form/OrderBottomSheetScope';
import { LoadingOverlay } from '#/ui/fill/LoadingOverlay';
import { AdaptiveNavigationHeader } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { navigationHeaderStyles } from './navigationHeaderStyles';
import { OrderEditBackButton } from './OrderEditNavigationHeader';
import { OrderScreenContent, type OrderScreenProps } from './OrderScreenContent';
import { resolveOrderBackLabel, resolveOrderTitle } from './orderHeaderTexts';
import { resolveOrderMode } from './orderRoute';

interface Props extends OrderScreenProps {
  /** Drawn above the page, such as a panel of the order type's own. */
  externalOverlay?: ReactNode;
}

/** The frame of every order screen. What it draws inside finds the order through `useOrderWorkflow`. */
export function OrderWorkflowProvider({ externalOverlay, ...screen }: Props) {
  // The choice between the two pages rests on rawData alone, so a loadFailed that arrives while
  // data is there does not take the order off the screen.
  const { rawData, loadFailed, refresh, objectForNestedKeyPath } = useAppFixedConfig();
  const content = (
    <>
      {rawData ? (
        <OrderScreenContent {...screen} defaultDraftContext={{ objectForNestedKeyPath }} />
      ) : (
        <View style={styles.screen}>
          {screen.renderHeaderInScreen && <WaitingHeader {...screen} />}
          <View testID="fixed-config-retry" style={styles.waiting}>
            <ConfigurationState retry={loadFailed ? refresh : undefined} />
          </View>
        </View>
      )}
      {externalOverlay}
    </>
  );
  // Both returns have a different root, so a change of this setting while the screen is open would
  // remount everything inside and lose its state.
  if (screen.config.saveProtection !== true) return content;
  return <OrderBottomSheetScope>{content}</OrderBottomSheetScope>;
}

/**
 * The error text is passed in either case; only a given retry tells the overlay that loading has
 * failed and may be repeated.
 */
function ConfigurationState({ retry }: { retry?: () => void }) {
  const t = useTranslate();
  return <LoadingOverlay visible={true} onRefresh={retry} errorText={t('network_error_click_retry')} />;
}

function WaitingHeader({ config, navigation, route }: OrderScreenProps) {
  const t = useTranslate();
  const { smartGoBack } = useAppBridge();
  const mode = resolveOrderMode(route.params?.mode);
  return (
    <AdaptiveNavigationHeader
      left={
        <OrderEditBackButton
          label={mode === 'view' ? undefined : resolveOrderBackLabel(config, t)}
          onPress={() => smartGoBack(navigation)}
        />
      }
      title={
        <Text numberOfLines={1} style={navigationHeaderStyles.title}>
          {resolveOrderTitle(config, mode, t)}
        </Text>
      }
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: normalColors.white },
  waiting: { flex: 1 },
});
