import type { AnyFunction, Fields, Realm } from './realm';
import type { Tasks } from './tasks';

interface Settings {
  realm: Realm;
  tasks: Tasks;
}

interface Job {
  callback: ((isLate: boolean) => unknown) | null;
}

const levels = {
  unstable_ImmediatePriority: 1,
  unstable_UserBlockingPriority: 2,
  unstable_NormalPriority: 3,
  unstable_LowPriority: 4,
  unstable_IdlePriority: 5,
};

/** React's own queue, without a hurry: each job runs to its end. */
function createScheduler(tasks: Tasks): Fields {
  let current = levels.unstable_NormalPriority;
  function perform(job: Job, level: number): void {
    const { callback } = job;
    if (!callback) return;
    const before = current;
    job.callback = null;
    current = level;
    try {
      const rest = callback(false);
      if (typeof rest === 'function') schedule(level, rest as Job['callback'], job);
    } finally {
      current = before;
    }
  }
  function schedule(level: number, callback: Job['callback'], job: Job = { callback }): Job {
    job.callback = callback;
    tasks.add(() => perform(job, level));
    return job;
  }
  return {
    ...levels,
    unstable_scheduleCallback: (level: number, callback: Job['callback']) => schedule(level, callback),
    unstable_cancelCallback(job: Job) {
      job.callback = null;
    },
    unstable_shouldYield: () => false,
    unstable_requestPaint() {},
    unstable_now: tasks.now,
    unstable_getCurrentPriorityLevel: () => current,
  };
}

/** What the app finds in its engine before any module is asked for, and how it is called from outside. */
export function prepareEngine({ realm, tasks }: Settings) {
  const { global } = realm;
  const callable = new Map<string, () => Record<string, AnyFunction>>();
  const log: string[] = [];
  // Node's engine has them, the phone's doesn't.
  for (const name of ['WebAssembly', 'SharedArrayBuffer', 'Atomics']) delete global[name];
  Object.assign(global, {
    global,
    // React Native then takes the engine's own promises.
    HermesInternal: { hasPromise: () => true },
    setTimeout: (task: AnyFunction, delay = 0, ...args: unknown[]) => tasks.after(delay, () => task(...args)),
    setInterval: (task: AnyFunction, delay = 0, ...args: unknown[]) =>
      tasks.every(delay, () => task(...args)),
    clearTimeout: tasks.cancel,
    clearInterval: tasks.cancel,
    requestAnimationFrame: (draw: AnyFunction) => tasks.after(16, () => draw(tasks.now())),
    cancelAnimationFrame: tasks.cancel,
    nativePerformanceNow: tasks.now,
    nativeRuntimeScheduler: createScheduler(tasks),
    nativeLoggingHook: (line: string) => log.push(line),
    RN$Bridgeless: true,
    RN$registerCallableModule: (name: string, load: () => Record<string, AnyFunction>) =>
      callable.set(name, load),
    // Asked only for what a host may put upon its keyboard; this one doesn't.
    __nativeComponentRegistry__hasComponent: () => false,
  });
  return {
    log,
    /** Calls a module that the app has registered, as a task of its own. */
    call(name: string, method: string, ...args: unknown[]): void {
      tasks.add(() => {
        const module = callable.get(name)?.();
        module?.[method]?.(...args.map(realm.copy));
      });
    },
  };
}
