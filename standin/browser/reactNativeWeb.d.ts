declare module 'react-native-web' {
  import type { ReactElement } from 'react';

  export * from 'react-native';
  /** An element of the page that takes the app's styles. */
  export function unstable_createElement(name: string, props: object): ReactElement;
}
