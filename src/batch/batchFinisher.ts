/** Takes the result of a batch screen to whoever opened it, once at a time. */
export function batchFinisher() {
  let running: AbortController | undefined;
  return {
    /** The user has left: the result is no longer wanted, and nothing closes by itself. */
    abort() {
      running?.abort();
      running = undefined;
    },
    async run(handOver: (signal: AbortSignal) => unknown, leave: () => unknown): Promise<void> {
      if (running) return;
      const own = new AbortController();
      running = own;
      try {
        await handOver(own.signal);
        if (!own.signal.aborted) await leave();
      } catch (error) {
        // The screen stays as it was, ready for another try.
        console.warn('[BatchOperation] finish', error);
      } finally {
        if (running === own) running = undefined;
      }
    },
  };
}
