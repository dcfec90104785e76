/** The longest that a timer of this process can wait. */
const LONGEST_DELAY = 2 ** 31 - 1;

/** The app's thread: one task after another, each after the promises of the one before. */
export function createTasks(onError: (error: unknown) => void) {
  const timers = new Map<number, NodeJS.Timeout>();
  let lastTimer = 0;
  let isStopped = false;

  function perform(task: () => void): void {
    if (isStopped) return;
    try {
      task();
    } catch (error) {
      onError(error);
    }
  }

  function keep(timer: NodeJS.Timeout): number {
    lastTimer += 1;
    timers.set(lastTimer, timer);
    return lastTimer;
  }

  return {
    /** Milliseconds since the phone was turned on. */
    now: () => performance.now() + 60_000,
    add(task: () => void): void {
      setImmediate(() => perform(task));
    },
    /** Within the present task, after the promises that wait by now. */
    soon(task: () => void): void {
      queueMicrotask(() => perform(task));
    },
    after(delay: number, task: () => void): number {
      const run = () => {
        timers.delete(id);
        perform(task);
      };
      const id = keep(setTimeout(run, Math.min(delay, LONGEST_DELAY)));
      return id;
    },
    every: (delay: number, task: () => void) => keep(setInterval(() => perform(task), delay)),
    cancel(id: number): void {
      clearTimeout(timers.get(id));
      timers.delete(id);
    },
    stop(): void {
      isStopped = true;
      for (const timer of timers.values()) clearTimeout(timer);
    },
  };
}

export type Tasks = ReturnType<typeof createTasks>;
