/** More than any animation of the app takes: one whose end is never told must not hold work back for good. */
const LONGEST_MOVEMENT = 1000;

const running = new Set<ScreenMovement>();

/** A page, popup or drawer that moves now and then. */
export interface ScreenMovement {
  begin(): void;
  end(): void;
}

/**
 * Animations run outside the script thread, and the platform doesn't tell when they are over, so whoever starts
 * a large one tells it here.
 */
export function screenMovement(): ScreenMovement {
  let limit: ReturnType<typeof setTimeout>;
  const movement: ScreenMovement = {
    begin() {
      clearTimeout(limit);
      limit = setTimeout(movement.end, LONGEST_MOVEMENT);
      running.add(movement);
    },
    end() {
      clearTimeout(limit);
      running.delete(movement);
    },
  };
  return movement;
}

/** Runs the action once nothing moves on the screen any more and two further frames have been drawn. */
export function runAfterStableLayout(action: () => void): void {
  let framesAtRest = 0;
  function onFrame() {
    framesAtRest = running.size > 0 ? 0 : framesAtRest + 1;
    // The first of them only finds the screen at rest: the navigator starts to move a new page two frames late.
    if (framesAtRest > 2) action();
    else requestAnimationFrame(onFrame);
  }
  requestAnimationFrame(onFrame);
}
