/*
 * Builds the app's stack of pages from the route table. The host's initial properties choose the
 * first page, once. Around every page lies a MovingPage, which reports its transitions so that
 * late work can wait for them, and a ScreenPortal. Titles and other header options are worked out
 * from the route, the language and the configuration, and ScreenHeader draws them.
 */
import { NavigationContainer, type ParamListBase } from '@react-navigation/native';
import {
  createStackNavigator,
  type StackCardInterpolationProps,
  type StackCardStyleInterpolator,
  type StackHeaderProps,
  type StackNavigationProp,
} from '@react-navigation/stack';
import { type ComponentType, type ReactNode, useEffect, useState } from 'react';
import { Animated } from 'react-native';
import { smartGoBack } from '#/bridge/nativeHelpers';
import { useAppStore } from '#/store/useAppStore';
import { CustomBackButton, ScreenNavigationHeader } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { ScreenPortal } from '#/ui/portal/OverlayPortal';
import { screenMovement } from '#/utils/runAfterStableLayout';
import type { InitialProps } from './initialProps';
import { routeOptions, routes } from './routes';

export {
  AdaptiveBackButton,
  AdaptiveNavigationHeader,
  ANDROID_HEADER_HEIGHT,
  CustomBackButton,
} from '#/ui/header/navigationHeader';

/**
 * Route names come from the table at run time, so the stack is typed with the general parameter
 * list.
 */
const Stack = createStackNavigator<ParamListBase>();

interface Props {
  initialProps: InitialProps;
}

/**
 * Registers every route at once, but through getComponent, so a page's module is loaded only when
 * the page is first needed.
 */
export function I18nNavigator({ initialProps }: Props) {
  // The host may hand new properties later; the stack then belongs to the user.
  const [firstState] = useState(() => firstNavigationState(initialProps));
  // Both this and the configuration are read here, so that a change in either draws the navigator
  // again and open pages get their new titles.
  const translate = useTranslate();
  // It arrives after the first page has been drawn.
  const configuration = useAppStore(state => state.fixConfiguration);

  // In a route's options the back button comes first and routeOptions is spread over it, so a left
  // part set there wins.
  return (
    <NavigationContainer initialState={firstState} documentTitle={{ enabled: false }}>
      {/* Covered screens stay attached, so that they keep their state, lists their scroll offset. */}
      <Stack.Navigator
        detachInactiveScreens={false}
        screenLayout={props => (
          <MovingPage navigation={props.navigation}>
            <ScreenPortal>{props.children}</ScreenPortal>
          </MovingPage>
        )}
        screenOptions={{
          header: ScreenHeader,
          animation: 'slide_from_right',
          cardOverlayEnabled: false,
          cardStyleInterpolator: slideOver,
        }}
      >
        {routes.map(entry => (
          <Stack.Screen
            key={entry.name}
            name={entry.name}
            getComponent={entry.load as () => ComponentType}
            options={({ route, navigation }) => ({
              ...(entry.back && { headerLeft: backButton(navigation) }),
              ...routeOptions(entry, route, translate, configuration),
            })}
          />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}

interface MovingPageProps {
  navigation: Pick<StackNavigationProp<ParamListBase>, 'addListener'>;
  children: ReactNode;
}

/** Lets late work wait until the page has come in or gone. */
function MovingPage({ navigation, children }: MovingPageProps) {
  useEffect(() => {
    // Each page has a movement of its own, kept for as long as its navigation object stays the
    // same.
    const movement = screenMovement();
    const stopListening = [
      navigation.addListener('transitionStart', movement.begin),
      navigation.addListener('transitionEnd', movement.end),
    ];
    // A page removed in mid-transition may never hear transitionEnd. Ending the movement here
    // keeps waiting work from being held up by it. For a page that had already come to rest, `end`
    // is thus called once more.
    return () => {
      for (const stop of stopListening) stop();
      movement.end();
    };
  }, [navigation]);
  return children;
}

/**
 * Without a name the app starts on ProductList. An unknown name does the same, but with a warning
 * and without the host's parameters, which were meant for another page.
 */
function firstNavigationState({ initialRouteName, initialRouteParams }: InitialProps) {
  const known = routes.some(route => route.name === initialRouteName);
  if (initialRouteName && !known)
    console.warn(`[I18nNavigator] The host named no route: ${initialRouteName}`);
  // `??` turns a null from the host into undefined, so a page sees it as no parameters at all.
  const first =
    known && initialRouteName
      ? { name: initialRouteName, params: initialRouteParams ?? undefined }
      : { name: 'ProductList' };
  // The stack starts with a single page, so there is nothing in it to go back to from there.
  return { routes: [first] };
}

/**
 * Gives a function, as headerLeft is called to draw. The press goes through smartGoBack rather
 * than straight to the stack's own goBack.
 */
function backButton(navigation: StackNavigationProp<ParamListBase>) {
  return () => <CustomBackButton onPress={() => smartGoBack(navigation)} />;
}

/** No route relies on an automatic back button: each has its own left part or sets it while shown. */
function ScreenHeader({ options }: StackHeaderProps) {
  // Only a headerTitle that draws something is passed on. A plain string is dropped, and the
  // header then has just `title` for its text.
  return (
    <ScreenNavigationHeader
      title={options.title}
      headerLeft={options.headerLeft as (() => React.ReactNode) | undefined}
      headerTitle={
        typeof options.headerTitle === 'string' ? undefined : (options.headerTitle as () => React.ReactNode)
      }
      headerRight={options.headerRight as (() => React.ReactNode) | undefined}
    />
  );
}

/** The new page slides over the old one, which keeps its place. */
const slideOver: StackCardStyleInterpolator = ({
  current,
  inverted,
  layouts,
}: StackCardInterpolationProps) => ({
  cardStyle: {
    transform: [
      {
        translateX: Animated.multiply(
          current.progress.interpolate({ inputRange: [0, 1], outputRange: [layouts.screen.width, 0] }),
          inverted,
        ),
      },
    ],
  },
});
