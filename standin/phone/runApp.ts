/*
 * Wires a phone together around an app's script: a realm to run it in, a task queue for its
 * thread, a view tree and the modules that it takes for native. Calls go into the app through
 * `engine.call` and through tasks, and come back out through what is set on the realm's global,
 * such as the UI manager and the module proxy. The parts are created in the order in which they
 * need one another, and the script is evaluated after them. The object returned then opens roots,
 * passes on touches and keys, and reads what is drawn; it works on the root opened last.
 */
import type { HostModule } from '#/bridge/platform';
import { createAnimations } from './animations';
import { createBridge } from './bridge';
import { cameraFactories } from './camera';
import { prepareEngine } from './engine';
import { createKeyboard } from './keyboard';
import { keyValueStores } from './keyValueStore';
import { createLayout } from './layout';
import { nativeModules } from './nativeModules';
import { isField } from './nativeView';
import { createNetwork } from './network';
import { type AnyFunction, createRealm, type Fields } from './realm';
import { createReanimated } from './reanimated';
import { createScrolling } from './scrolling';
import { drawingOf, seenViews } from './seenViews';
import { createTasks } from './tasks';
import { createTextFields } from './textFields';
import { createTouches } from './touches';
import { createUiManager, domModule } from './uiManager';
import { createViewEvents } from './viewEvents';
import { createViewTree } from './viewTree';
import { createWorklets } from './worklets';

/** Runs the app's script with all that React Native's native side gives it. */
export async function runApp(script: string, hostModules: Record<string, HostModule>) {
  const layOut = await createLayout();
  const realm = createRealm('app');
  const { global } = realm;
  const errors: string[] = [];
  const report = (message: string, stack = '') => errors.push(`${message}\n${stack}`.trim());
  // `ErrorUtils` is looked up when a task fails and not here, because the script hasn't run yet at
  // this point.
  const tasks = createTasks(error => (global.ErrorUtils as ErrorUtils).reportFatalError(error));
  const engine = prepareEngine({ realm, tasks });
  const emit = (event: string, payload?: unknown) =>
    engine.call('RCTDeviceEventEmitter', 'emit', event, payload);

  const events = createViewEvents({ realm, tasks });
  const tree = createViewTree({ layOut, events });
  const worklets = createWorklets({
    app: realm,
    tasks,
    onError: error => report(`In a worklet: ${(error as Error).message}`, (error as Error).stack),
  });
  const reanimated = createReanimated({ app: realm, worklets, tasks, tree });
  const scrolling = createScrolling({ tree, events, workletEvents: reanimated, tasks });
  const keyboard = createKeyboard({ tasks, emit });
  const fields = createTextFields({ tree, events, tasks, keyboard });
  const touches = createTouches({ tree, events, tasks, fields, keyboard });
  global.nativeFabricUIManager = createUiManager({
    realm,
    tree,
    events,
    // Whatever isn't a text field goes to scrolling, which ignores the names it doesn't know.
    command: (view, name, args) => (isField(view) ? fields : scrolling).command(view, name, args),
  });

  const bridge = createBridge({ realm, tasks });
  const network = createNetwork(emit);
  const animations = createAnimations({ tasks, emit });
  const factories = { ...keyValueStores(), ...cameraFactories };
  // Later entries win: a host module replaces a native one of the same name, and the last two
  // replace either.
  const modules: Record<string, Record<string, AnyFunction | undefined>> = {
    ...nativeModules({ onError: report }),
    ...hostModules,
    NativeAnimatedModule: animations.module,
    Networking: network.module,
  };
  /** These are called without a bridge, and call back at once. */
  const direct: Record<string, Record<string, AnyFunction>> = {
    NativeDOMCxx: domModule(),
    NativeMicrotasksCxx: { queueMicrotask: tasks.soon },
    NativePerformanceCxx: { now: tasks.now },
    // All as React Native has it by itself.
    NativeReactNativeFeatureFlagsCxx: {},
    NitroModules: {
      install() {
        global.NitroModulesProxy = {
          createHybridObject: (name: keyof typeof factories) => factories[name]?.(),
        };
      },
    },
    ReanimatedModule: { installTurboModule: reanimated.install },
    WorkletsModule: { installTurboModule: worklets.install, start: () => true },
  };
  // These are called directly, so they need the guard: an `Error` thrown in this process would not
  // be an `Error` to the app.
  const offered = new Map(Object.entries(direct).map(([name, module]) => [name, realm.guard(module)]));
  global.nativeModuleProxy = new Proxy(
    {},
    {
      get(_, name) {
        const key = String(name);
        const module = modules[key];
        // Offered on first use and then kept, so that the app finds the same object each time.
        // Names from `direct` are in the map from the start and so win over `modules`.
        if (module && !offered.has(key)) offered.set(key, bridge.offer(module));
        return offered.get(key) ?? null;
      },
    },
  );

  // Has to come after the globals above, which the script may read while it loads.
  realm.evaluate(script, 'index.android.js');

  // 1 means that nothing has been opened. The first root gets 11, the next one 21.
  let rootTag = 1;
  return {
    errors,
    log: engine.log,
    requests: network.requests,
    emit,
    open(name: string, initialProps: Fields): void {
      const before = rootTag;
      rootTag += 10;
      engine.call('AppRegistry', 'runApplication', name, { rootTag, initialProps, fabric: true }, 1);
      keyboard.leaveWindow();
      // The former root is stopped in a task of its own, after the new one has been asked for. On
      // the second `open` that is root 11, while `views` already reads 21; on the first there is
      // none to stop.
      if (before > 1) tasks.add(() => (global.RN$stopSurface as AnyFunction)(before));
    },
    /** Hands the open root new properties. */
    update(name: string, initialProps: Fields): void {
      // Copied now rather than in the task: the app gets an object of its own realm, and an `open`
      // in between can't change the tag that it carries.
      const parameters = realm.copy({ rootTag, initialProps, fabric: true });
      tasks.add(() =>
        (global.RN$AppRegistry as Record<string, AnyFunction>).setSurfaceProps?.(name, parameters, 1),
      );
    },
    /** Something is on its way that will change what is seen. */
    isWorking: () => network.isRunning() || animations.isRunning() || bridge.waiting() > 0,
    views: () => seenViews(tree.nodesOf(rootTag), fields.textOf),
    drawing: () => drawingOf(tree.nodesOf(rootTag), fields.textOf),
    tap: (x: number, y: number) => touches.tap(rootTag, x, y),
    isReached: (tag: number, x: number, y: number) => touches.isReached(rootTag, tag, x, y),
    type: fields.type,
    // The first press closes a keyboard that is shown, and the app hears nothing of it; the next
    // one reaches the app.
    back(): void {
      if (keyboard.isShown()) keyboard.hide();
      else emit('hardwareBackPress');
    },
    // Tasks that are already queued still come up after this, but they do nothing, as the queue
    // checks that it is stopped before each.
    stop(): void {
      tasks.stop();
      network.stop();
    },
  };
}

interface ErrorUtils {
  reportFatalError(error: unknown): void;
}
