import { App } from './App';
import type { InitialProps } from './initialProps';

export function AppRoot(props: InitialProps) {
  return <App initialProps={props} />;
}

/** The same app on the preload route, whose screen finds every host property in its parameters. */
export function PreloadRoot(props: InitialProps) {
  return (
    <App initialProps={{ ...props, initialRouteName: 'RNPreloadScreen', initialRouteParams: { ...props } }} />
  );
}
