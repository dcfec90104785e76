import type { HostRecord } from '#/bridge/platform';

/** What the host hands to a root when it starts it, and again when something of it changes. */
export interface InitialProps {
  baseUrl?: string;
  baseQuery?: Record<string, string>;
  initialRouteName?: string;
  /** Android makes null of a bundle that isn't there. */
  initialRouteParams?: HostRecord | null;
  initialStatusBarHeight?: number | string;
  navigationBarBottomInset?: number;
  appBridgeContext?: unknown;
  isPreload?: boolean;
}
