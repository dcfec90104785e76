import type { NavigationProp, ParamListBase, RouteProp } from '@react-navigation/native';
import { useNavigation } from '@react-navigation/native';
import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { callNativeMethod } from '#/bridge/platform';
import { CustomBackButton, ScreenNavigationHeader } from '#/ui/header/navigationHeader';
import { normalColors } from '#/ui/theme';

interface Props {
  isPreload?: boolean;
  route?: RouteProp<ParamListBase>;
}

declare module '#/ui/ScreenProps' {
  interface RouteParams {
    RNPreloadScreen: { isPreload?: boolean } | undefined;
  }
}

/** The host keeps its own view over the app until this page tells that the script side is up. */
export function RNPreloadScreen({ isPreload, route }: Props) {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const preloading = isPreload ?? (route?.params as Props | undefined)?.isPreload;

  useEffect(() => {
    if (preloading !== true) return;
    // The host drops its view by itself after a while, so a failure needs no word.
    callNativeMethod(null, null, 'AppPreload', 'removePreloadView', null).catch(() => {});
  }, [preloading]);

  return (
    <View style={styles.page}>
      <ScreenNavigationHeader
        title="RNPreloadScreen"
        headerLeft={
          <CustomBackButton
            onPress={() => {
              if (navigation.canGoBack()) navigation.goBack();
            }}
          />
        }
      />
    </View>
  );
}

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: normalColors.white } });
