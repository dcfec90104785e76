/** How long a busy screen may put the action off. */
const LONGEST_WAIT = 500;

/** Runs the action once the script thread is idle (transitions are over) and two frames have been drawn. */
export function runAfterStableLayout(action: () => void): void {
  whenIdle(() => requestAnimationFrame(() => requestAnimationFrame(action)));
}

function whenIdle(run: () => void): void {
  if (typeof requestIdleCallback === 'function') requestIdleCallback(run, { timeout: LONGEST_WAIT });
  else setTimeout(run, 0);
}
