import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Takes the focus from the field of a view that goes out of use. */
export function useBlurInputWhenInactive(active: boolean, input: RefObject<{ blur(): void } | null>): void {
  const wasActive = useRef(active);
  useLayoutEffect(() => {
    if (wasActive.current && !active) input.current?.blur();
    wasActive.current = active;
  }, [active, input]);
}
