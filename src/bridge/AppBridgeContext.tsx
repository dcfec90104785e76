import { createContext, type ReactNode, useContext, useLayoutEffect } from 'react';
import { isRecord } from '#/utils/isRecord';

/** The host's own record, handed back untouched with every call; null when there is none. */
export type BridgeContext = Record<string, unknown> | null;

const NearestContext = createContext<BridgeContext>(null);

/** For calls from outside any screen. */
let currentContext: BridgeContext = null;

/** Of the roots that are open, the newest last. */
const openContexts: BridgeContext[] = [];

interface Props {
  appBridgeContext?: unknown;
  children?: ReactNode;
}

export function AppBridgeContextProvider({ appBridgeContext, children }: Props) {
  const context = validContext(appBridgeContext);
  return (
    <NearestContext value={context}>
      {/* First among the children, so that their loading work already finds the context. */}
      <CurrentContext context={context} />
      {children}
    </NearestContext>
  );
}

function CurrentContext({ context }: { context: BridgeContext }) {
  useLayoutEffect(() => {
    openContexts.push(context);
    currentContext = context;
    return () => {
      openContexts.splice(openContexts.lastIndexOf(context), 1);
      // A newer provider's context stays.
      if (currentContext === context) currentContext = openContexts.at(-1) ?? null;
    };
  }, [context]);
  return null;
}

export function useAppBridgeContext(): BridgeContext {
  return useContext(NearestContext);
}

export function resolveAppBridgeContext(context?: unknown): unknown {
  return context ?? currentContext;
}

export function getCurrentAppBridgeContext(): BridgeContext {
  return currentContext;
}

export function setCurrentAppBridgeContext(context: unknown): void {
  currentContext = validContext(context);
}

function validContext(context: unknown): BridgeContext {
  return isRecord(context) ? context : null;
}
