import { type Draft, freeze, produce } from 'immer';
import { type RefObject, useLayoutEffect, useRef, useState } from 'react';

/** A new state, or a recipe that edits a draft of the latest one. */
export type DraftUpdate<State> = State | ((draft: Draft<State>) => unknown);

/** State whose newest value can be read at once: updates of one event build on each other. */
export function useDraftStateWithRef<State>(
  initial: State | (() => State),
): [State, (update: DraftUpdate<State>) => void, RefObject<State>] {
  const [state, setState] = useState<State>(() =>
    freeze(typeof initial === 'function' ? (initial as () => State)() : initial, true),
  );
  const latest = useRef(state);
  useLayoutEffect(() => {
    latest.current = state;
  }, [state]);
  const [update] = useState(() => (change: DraftUpdate<State>) => {
    const next =
      typeof change === 'function'
        ? produce(latest.current, change as (draft: Draft<State>) => void)
        : freeze(change, true);
    latest.current = next;
    setState(() => next);
  });
  return [state, update, latest];
}
