import { createContext, type ReactNode, use, useState } from 'react';
import type { SwipeableMethods } from 'react-native-gesture-handler/ReanimatedSwipeable';

type SwipeRow = Pick<SwipeableMethods, 'close'>;

export interface SingleOpenSwipeController {
  closeAll(): void;
  /** Called by a row that begins to open. */
  closePrevious(row: SwipeRow | null): void;
  clearActive(row: SwipeRow | null): void;
}

const noScope: SingleOpenSwipeController = {
  closeAll() {},
  closePrevious() {},
  clearActive() {},
};

const SingleOpenSwipeContext = createContext(noScope);
const SingleOpenSwipeEnabledContext = createContext(true);

interface ProviderProps {
  children: ReactNode;
  /** A popup's content stands outside the page's scope: the page's controller brings it back in. */
  controller?: SingleOpenSwipeController;
}

/** Below it at most one swipe row is open at a time. */
export function SingleOpenSwipeProvider({ children, controller }: ProviderProps) {
  const [own] = useState(createSingleOpenSwipeController);
  return <SingleOpenSwipeContext value={controller ?? own}>{children}</SingleOpenSwipeContext>;
}

interface EnabledProps {
  children: ReactNode;
  enabled?: boolean;
}

/** Switches the swiping of everything below it off; an inner one never switches it back on. */
export function SingleOpenSwipeEnabledProvider({ children, enabled = false }: EnabledProps) {
  const isOuterEnabled = useSingleOpenSwipeEnabled();
  return (
    <SingleOpenSwipeEnabledContext value={isOuterEnabled && enabled}>
      {children}
    </SingleOpenSwipeEnabledContext>
  );
}

export function useSingleOpenSwipe(): SingleOpenSwipeController {
  return use(SingleOpenSwipeContext);
}

export function useSingleOpenSwipeEnabled(): boolean {
  return use(SingleOpenSwipeEnabledContext);
}

export function createSingleOpenSwipeController(): SingleOpenSwipeController {
  let active: SwipeRow | null = null;
  return {
    closeAll() {
      active?.close();
      active = null;
    },
    closePrevious(row) {
      if (active && active !== row) active.close();
      active = row;
    },
    clearActive(row) {
      if (active === row) active = null;
    },
  };
}
