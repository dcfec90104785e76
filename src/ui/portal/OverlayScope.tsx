/*
 * Counts open overlays by registration. The scope hands a register function down through context;
 * an open item calls it in a layout effect and returns its result as the cleanup, which takes the
 * item off the count again. The count is state of the scope, and effects report it to the
 * callbacks.
 */
import { createContext, type ReactNode, useContext, useEffect, useLayoutEffect, useState } from 'react';

type Register = () => () => void;

const OverlayScopeContext = createContext<Register | undefined>(undefined);

interface Props {
  children?: ReactNode;
  onActiveChange?: (active: boolean) => void;
  onCountChange?: (count: number) => void;
}

/** Knows how many overlays are open over what it holds. */
export function OverlayScope({ children, onActiveChange, onCountChange }: Props) {
  const [count, setCount] = useState(0);
  // Made once, so its identity stays the same and items don't register again when the scope
  // renders.
  const [register] = useState(
    (): Register => () => {
      // Lets a release count once however often it is called, so the count can't fall below zero.
      let isOpen = true;
      setCount(open => open + 1);
      return () => {
        if (isOpen) setCount(open => open - 1);
        isOpen = false;
      };
    },
  );
  const isActive = count > 0;
  useEffect(() => onCountChange?.(count), [count, onCountChange]);
  useEffect(() => onActiveChange?.(isActive), [isActive, onActiveChange]);
  return <OverlayScopeContext value={register}>{children}</OverlayScopeContext>;
}

/** Counts an overlay while it is open; without a scope around it nothing happens. */
export function useOverlayScopeItem(active: boolean): void {
  const register = useContext(OverlayScopeContext);
  useLayoutEffect(() => (active ? register?.() : undefined), [active, register]);
}

export function OverlayScopeItem({ active, children }: { active: boolean; children?: ReactNode }) {
  useOverlayScopeItem(active);
  return children;
}
