/** A state that may change more often than its view can be drawn. */
export function createPacedState<State extends object>(first: State, pause: number) {
  const listeners = new Set<() => void>();
  let state = first;
  let shown = first;
  let lastShown = 0;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  function show(): void {
    clearTimeout(waiting);
    waiting = undefined;
    shown = state;
    for (const listener of [...listeners]) listener();
    drawn();
  }

  /** The pause begins after the drawing: a slow phone gets its time in between. */
  function drawn(): void {
    lastShown = Date.now();
  }

  function showAfterPause(): void {
    const rest = lastShown + pause - Date.now();
    if (rest > 0) waiting = setTimeout(showAfterPause, rest);
    else show();
  }

  return {
    now: () => state,
    /** What the view draws. */
    shown: () => shown,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    change(changes: Partial<State>): void {
      state = { ...state, ...changes };
      show();
    },
    show,
    /** For a view that draws by and by. */
    drawn,
    /** Shown at once after a pause, else at its end. */
    changeOften(changes: Partial<State>): void {
      state = { ...state, ...changes };
      waiting ??= setTimeout(showAfterPause, Math.max(0, lastShown + pause - Date.now()));
    },
  };
}
