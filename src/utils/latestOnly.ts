/**
 * For answers that may come late: of several requests only the last one counts.
 *
 *     const isCurrent = latest.next();
 *     const answer = await ask();
 *     if (!isCurrent()) return;
 */
export interface LatestOnly {
  /** Begins a request and outdates all earlier ones; the answer tells whether it still counts. */
  next(): () => boolean;
  /** Outdates every request so far. */
  cancel(): void;
}

export function latestOnly(): LatestOnly {
  let generation = 0;
  return {
    next() {
      generation += 1;
      const own = generation;
      return () => own === generation;
    },
    cancel() {
      generation += 1;
    },
  };
}
