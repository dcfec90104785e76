import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { endsWithin } from '#/utils/endsWithin';
import { isRecord } from '#/utils/isRecord';
import {
  addErrorListener,
  addStateListener,
  addTagListener,
  getState,
  type RfidBridgeError,
  type RfidBridgeState,
  type RfidDeviceType,
  type RfidTagEvent,
  releaseDevice,
  startScan,
  stopScan,
} from './rfidBridge';
import { createRfidReader, type RfidReaderOptions, type RfidReaderStatus } from './rfidReader';

export interface RfidDeviceSessionOptions extends RfidReaderOptions {
  /** While true nothing is read; a scan that ran goes on afterwards. */
  suspended?: boolean;
  hardwareTriggerEnabled?: boolean;
  /** Asked when the trigger would start a scan. */
  shouldHandleHardwareTrigger?: () => boolean;
  logTagEvents?: boolean;
  /** In place of starting or stopping. */
  onHardwareTrigger?: () => unknown;
  onTag?: (tag: RfidTagEvent) => void;
  onError?: (error: RfidBridgeError) => void;
}

/** What a screen shows of it. */
export interface RfidReaderView extends RfidReaderStatus {
  /** Its scan was interrupted, and goes on by itself. */
  resting: boolean;
}

export interface RfidDeviceSession extends RfidReaderView {
  refresh(): Promise<RfidDeviceType | null>;
  /** False when it can't or may not start; fails with the host's error. */
  start(): Promise<boolean>;
  stop(): Promise<void>;
  /** Gives the reader back: nothing starts any more until the session is set up anew. */
  release(): Promise<void>;
  toggle(): Promise<boolean>;
  /** Nothing is read until `resume`, as while suspended. A reader that hangs is waited for only for a while. */
  pause(): Promise<void>;
  resume(): void;
}

export const noReader: RfidReaderView = {
  settingsEnabled: null,
  ready: false,
  scanning: false,
  resting: false,
  deviceType: null,
  power: null,
};

/** How long a failed start waits for the next one. */
const retryDelays: Record<RfidDeviceType, readonly number[]> = { xinda: [300, 700], yuanwanggu: [] };

/** What the reader says when its last scan was never ended. */
const XINDA_BUSY = 252;

/** Without an answer for so long, a scan hasn't begun or ended. */
const ANSWER_PATIENCE = 10_000;
/** For whoever needs what was read, rather than a reader at rest. */
export const REST_PATIENCE = 2000;

class UnansweredError extends Error {}

let lastOwner = 0;

interface Start {
  done: Promise<boolean>;
  generation: number;
  /** A covered screen ended it. */
  isCut: boolean;
}

interface Surroundings {
  /** Read anew each time: a screen hands over new functions with every drawing. */
  options: () => RfidDeviceSessionOptions;
  bridgeContext: () => unknown;
  show: (view: RfidReaderView) => void;
}

/** One screen's use of the reader, of which the host has but one: what others scan never comes here. */
export function createRfidDeviceSession({ options, bridgeContext, show }: Surroundings) {
  lastOwner += 1;
  const ownerId = `rn-rfid-${lastOwner}`;
  const logged = new Set<string>();
  let clientSessionId = 0;
  /** Each end outdates the starts before it. */
  let generation = 0;
  let view = noReader;
  let shown = noReader;
  let isActive = false;
  let isAccepting = false;
  let resumes = false;
  let starting: Start | undefined;
  let releasing: Promise<void> | undefined;
  let suspensions = Promise.resolve();
  let isPaused = false;

  const isWanted = () => isActive && !releasing;
  const isSuspended = () => isPaused || options().suspended === true;
  const reader = createRfidReader({ ownerId, options, bridgeContext, isWanted, update });

  function update(changes: Partial<RfidReaderView>): void {
    view = { ...view, ...changes };
    const names = Object.keys(view) as (keyof RfidReaderView)[];
    if (!isActive || names.every(name => view[name] === shown[name])) return;
    shown = view;
    show(view);
  }

  function start(): Promise<boolean> {
    const earlier = starting;
    if (earlier && earlier.generation === generation && !earlier.isCut) return earlier.done;
    if (earlier) return startAfter(earlier.done);
    const own: Start = { generation, isCut: false, done: Promise.resolve(false) };
    starting = own;
    own.done = scan(own).finally(() => {
      starting = undefined;
    });
    return own.done;
  }

  /** A start that was ended still has to stop what it began. */
  async function startAfter(earlier: Promise<boolean>): Promise<boolean> {
    const asked = generation;
    await settled(earlier);
    return asked === generation ? start() : false;
  }

  function setResumes(value: boolean): void {
    resumes = value;
    update({ resting: value });
  }

  function mayGoOn(own: Start): boolean {
    if (!isWanted() || own.generation !== generation) return false;
    if (!isSuspended()) return true;
    own.isCut = true;
    setResumes(true);
    return false;
  }

  async function scan(own: Start): Promise<boolean> {
    const { enabled = true, dedupeWindowMs = 1000 } = options();
    if (!enabled || !isWanted() || isSuspended()) return false;
    if (view.scanning && isAccepting) return true;
    isAccepting = false;
    // A stop that failed: the scan still runs, but its tags are no longer taken.
    if (view.scanning) await stopOwnScan();
    const { deviceType: known, ready } = view;
    let deviceType = known && ready && !reader.needsPower(known) ? known : await reader.refresh();
    if (!mayGoOn(own) || !deviceType) return false;
    if (reader.warming) deviceType = await reader.warming;
    if (!mayGoOn(own) || !deviceType || !view.ready || reader.needsPower(deviceType)) return false;
    clientSessionId += 1;
    const session = { dedupeWindowMs, ownerId, clientSessionId };
    const delays = retryDelays[deviceType];
    for (let attempt = 0; ; attempt += 1) {
      try {
        const started = startScan(null, null, { deviceType, ...session });
        const state = await answerOf(started, t('rfid_scan_start_failed'), late => showOrEnd(own, late));
        return await adopt(own, state);
      } catch (failure) {
        if (!mayGoOn(own)) return false;
        const delay = delays[attempt];
        if (delay === undefined || failure instanceof UnansweredError) throw failure;
        if (isRecoverableXindaStartError(failure)) {
          deviceType = await reader.reopen(deviceType);
          if (!mayGoOn(own) || !deviceType || !view.ready) return false;
        }
        await new Promise(resolve => setTimeout(resolve, delay));
        if (!mayGoOn(own)) return false;
      }
    }
  }

  /** The host scans: for this start, or for nobody any more. */
  async function adopt(own: Start, state: RfidBridgeState): Promise<boolean> {
    if (mayGoOn(own)) {
      reader.apply(state);
      isAccepting = view.scanning;
      return view.scanning;
    }
    if (!state.scanning) return false;
    // Should the stop fail, the screen shows the scan, so that the user can stop it.
    reader.apply(state);
    await stopOwnScan();
    return false;
  }

  async function stopOwnScan(): Promise<void> {
    const { deviceType } = view;
    const stopped = stopScan(null, null, { ...(deviceType && { deviceType }), ownerId });
    reader.apply(await answerOf(stopped, t('rfid_scan_stop_failed')));
  }

  /** Fails with this text when the reader hangs. What it says later only shows whether it scans. */
  async function answerOf(
    asked: Promise<RfidBridgeState>,
    failure: string,
    showState: (state: RfidBridgeState) => void = reader.apply,
  ): Promise<RfidBridgeState> {
    if (await endsWithin(ANSWER_PATIENCE, asked)) return asked;
    asked.then(showState, () => {});
    showState(getState());
    throw new UnansweredError(failure);
  }

  /** A scan that was ended before it began, or that the user can't see, would go on until the battery is empty. */
  function showOrEnd(own: Start, state: RfidBridgeState): void {
    reader.apply(state);
    const isEnded = !isAccepting && own.generation !== generation;
    if (!view.scanning || (isActive && !isSuspended() && !isEnded)) return;
    stopOwnScan().catch(error => console.warn('[RfidDeviceSession] RFID stop failed:', error));
  }

  function stop(): Promise<void> {
    setResumes(false);
    return endScan();
  }

  async function endScan(): Promise<void> {
    outdateScans();
    const pending = starting?.done;
    if (view.scanning) await stopOwnScan();
    await settled(pending);
  }

  function outdateScans(): void {
    isAccepting = false;
    clientSessionId += 1;
    generation += 1;
  }

  function release(): Promise<void> {
    if (releasing) return releasing;
    outdateScans();
    const own = freeReader().catch(failure => {
      if (releasing === own) releasing = undefined;
      console.warn('[RfidDeviceSession] RFID release failed:', view.deviceType);
      throw failure;
    });
    releasing = own;
    return own;
  }

  async function freeReader(): Promise<void> {
    await settled(starting?.done);
    await reader.refreshing;
    const { deviceType } = view;
    if (!deviceType) return;
    const state = await releaseDevice(null, null, { deviceType, ownerId });
    reader.apply(state);
    const { scanning, activeDeviceType } = state;
    console.debug('[RfidDeviceSession] RFID release completed:', { scanning, activeDeviceType });
  }

  async function toggle(): Promise<boolean> {
    if (!view.scanning) return start();
    await stop();
    return false;
  }

  function report(code: string, failure: unknown, text: string, deviceType = view.deviceType): void {
    const message = failure instanceof Error ? failure.message : text;
    options().onError?.({ code, message, deviceType, sdkData: null });
  }

  /** To be told of each change: what the steps before it began comes to its end first. */
  function suspensionChanged(begins: boolean): Promise<void> {
    suspensions = suspensions.then(async () => {
      try {
        if (begins && view.scanning) {
          // One that is being stopped already isn't to come back.
          setResumes(resumes || isAccepting || starting?.generation === generation);
          await endScan();
        } else if (!begins && resumes && isActive && !isSuspended()) {
          await goOn();
        }
      } catch (failure) {
        report('sdk_error', failure, t('rfid_scan_mode_switch_failed'));
      }
    });
    return suspensions;
  }

  async function goOn(): Promise<void> {
    resumes = false;
    const asked = generation;
    try {
      const isScanning = await start();
      const isEnded = generation !== asked || resumes || !isWanted();
      if (!isScanning && !isEnded) report('start_failed', undefined, t('rfid_scan_start_failed'));
    } finally {
      update({ resting: resumes });
    }
  }

  async function pause(): Promise<void> {
    isPaused = true;
    await endsWithin(REST_PATIENCE, suspensionChanged(true));
  }

  function resume(): void {
    isPaused = false;
    void suspensionChanged(false);
  }

  async function triggerPressed(): Promise<void> {
    const { shouldHandleHardwareTrigger, onHardwareTrigger = toggle } = options();
    if (isSuspended()) return;
    const { scanning } = view;
    try {
      if (scanning || !shouldHandleHardwareTrigger || shouldHandleHardwareTrigger())
        await onHardwareTrigger();
    } catch (failure) {
      report('sdk_error', failure, t(scanning ? 'rfid_scan_stop_failed' : 'rfid_scan_start_failed'));
    }
  }

  function receiveTag(tag: RfidTagEvent): void {
    if (!isAccepting || isPaused || tag.ownerId !== ownerId || tag.clientSessionId !== clientSessionId)
      return;
    if (view.deviceType && tag.deviceType !== view.deviceType) return;
    const { logTagEvents = true, onTag } = options();
    if (logTagEvents) logFirstRead(tag);
    onTag?.(tag);
  }

  function logFirstRead(tag: RfidTagEvent): void {
    const epc = normalizedEpc(tag.epc);
    if (logged.has(epc)) return;
    logged.add(epc);
    console.debug('[RfidDeviceSession] RFID tag received:', tag);
  }

  function receiveError(error: RfidBridgeError): void {
    const currentDeviceType = view.deviceType;
    if (error.deviceType && currentDeviceType && error.deviceType !== currentDeviceType) {
      console.debug('[RfidDeviceSession] RFID error ignored:', error, { currentDeviceType });
      return;
    }
    console.warn('[RfidDeviceSession] RFID error received:', error);
    options().onError?.(error);
  }

  /** Answers how to end it. */
  function setUp(): () => void {
    releasing = undefined;
    isActive = options().enabled !== false;
    if (!isActive) {
      view = noReader;
      shown = noReader;
      show(noReader);
      return () => {};
    }
    let isCurrent = true;
    const subscriptions = [
      addTagListener(receiveTag),
      addStateListener(reader.apply),
      addErrorListener(receiveError),
    ];
    reader.refresh().catch(failure => {
      // Most phones have no reader, which is no reason for a message on each order.
      const hasNoReader = isRecord(failure) && failure.code === 'unsupported_platform';
      if (isCurrent && !hasNoReader) report('init_failed', failure, t('rfid_not_initialized'), null);
    });
    return () => {
      isCurrent = false;
      isActive = false;
      for (const subscription of subscriptions) subscription.remove();
      stop().catch(error => console.warn('[RfidDeviceSession] RFID stop failed:', error));
    };
  }

  return {
    setUp,
    suspensionChanged,
    triggerPressed,
    actions: { refresh: reader.refresh, start, stop, release, toggle, pause, resume },
  };
}

/** Opening the reader anew helps. */
function isRecoverableXindaStartError(failure: unknown): boolean {
  const own = (isRecord(failure) ? failure : {}) as Record<string, unknown>;
  const further = isRecord(own.userInfo) ? own.userInfo : {};
  const read = (name: string) => own[name] ?? further[name];
  const sdkData = read('sdkData');
  return (
    read('code') === 'start_failed' &&
    read('deviceType') === 'xinda' &&
    ((isRecord(sdkData) && Number(sdkData.errCode) === XINDA_BUSY) ||
      String(read('message') ?? '').includes('startInventoryTag'))
  );
}

/** Until it is over, however it ends. */
async function settled(work: Promise<unknown> | undefined): Promise<void> {
  await work?.catch(() => {});
}
