import { createContext, useContext, useEffect, useLayoutEffect, useState } from 'react';

/** Counts one more overlay, until the returned function is called. */
type RegisterOverlay = () => () => void;

export const PageOverlays = createContext<RegisterOverlay>(() => () => {});

/** Tells the page that something modal covers it. */
export function usePageOverlay(isOpen: boolean): void {
  const register = useContext(PageOverlays);
  useLayoutEffect(() => (isOpen ? register() : undefined), [isOpen, register]);
}

/** For the page: hears of the overlays of its parts, and passes on whether there is any. */
export function usePageOverlays(
  hasOwnOverlay: boolean,
  report: (isCovered: boolean) => void,
): RegisterOverlay {
  const [count, setCount] = useState(0);
  const [register] = useState(
    (): RegisterOverlay => () => {
      setCount(open => open + 1);
      return () => setCount(open => open - 1);
    },
  );
  const isCovered = hasOwnOverlay || count > 0;
  useEffect(() => report(isCovered), [report, isCovered]);
  useEffect(() => () => report(false), [report]);
  return register;
}
