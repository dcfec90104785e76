import { type RefObject, useRef, useState } from 'react';

/**
 * State whose newest value can be read at once. `useDraftStateWithRef` would also freeze all that it holds, which takes
 * long for the thousands of lines of a stock-in.
 */
export function useLatestState<State>(
  initial: () => State,
): [State, (next: State) => void, Readonly<RefObject<State>>] {
  const [state, draw] = useState(initial);
  const latest = useRef(state);
  const [change] = useState(() => (next: State) => {
    latest.current = next;
    draw(() => next);
  });
  return [state, change, latest];
}
