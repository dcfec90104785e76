/*
 * Gives typed access to the host's RFID module: commands go out through one shared helper and come
 * back as a freshly mapped state, and events are mapped to typed records before a listener sees
 * them. Device types are compared with a fixed list, while the other members are copied as the
 * host sent them, some with null for a missing value. Nothing is remembered between calls. Without
 * the module, commands reject, the state reads as idle with unavailable readers, and subscriptions
 * do nothing, so a caller may subscribe before knowing whether there is a reader.
 */
import { hostModule, subscribeModuleEvent } from '#/bridge/platform';

/** The host's module that drives the terminal's reader. All that it sends is checked here. */

export const rfidDeviceTypes = ['xinda', 'yuanwanggu'] as const;

/**
 * Derived from the list, so a reader added there widens the type and the check in
 * `deviceTypeOrNull` together; `retryDelays` in the device session then needs an entry for it too.
 */
export type RfidDeviceType = (typeof rfidDeviceTypes)[number];

export interface RfidBridgeState {
  scanning: boolean;
  /** The reader that is scanning or was used last. */
  activeDeviceType: RfidDeviceType | null;
  activeOwnerId: string | null;
  /** In milliseconds. */
  dedupeWindowMs: number;
  devices: readonly RfidDeviceEntry[];
}

export interface RfidDeviceEntry {
  deviceType: RfidDeviceType;
  available: boolean;
  initialized: boolean;
  /**
   * Null when the host names none; 0 is kept as a value.
   */
  power: number | null;
  lastError: RfidBridgeError | null;
}

export interface RfidBridgeError {
  code: string;
  message: string;
  deviceType: RfidDeviceType | null;
  /** The reader's own detail. */
  sdkData: unknown;
}

export interface RfidTagEvent {
  deviceType: RfidDeviceType;
  /** As the reader wrote it. */
  epc: string;
  timestamp: unknown;
  bridgeSessionId: unknown;
  /**
   * The device session compares this and `clientSessionId` with its own and drops the tag if
   * either differs, so null never matches.
   */
  ownerId: string | null;
  clientSessionId: number | null;
  sdkData: unknown;
}

interface Subscription {
  remove(): void;
}

interface DeviceFilter {
  deviceType?: RfidDeviceType | null;
}

type HostRef = number | null | undefined;
type Extra = Record<string, unknown> | null | undefined;

const MODULE = 'RnRfidBridge';

/**
 * Thrown as it stands, a plain object and not an `Error`: the device session tells a phone without
 * a reader by its `code`.
 */
const unsupported: RfidBridgeError = {
  code: 'unsupported_platform',
  message: 'rn-rfid-bridge is not available on this platform',
  deviceType: null,
  sdkData: null,
};

export function configure(
  hostRef: HostRef,
  extra: Extra,
  options: { dedupeWindowMs: number },
): Promise<RfidBridgeState> {
  return ask('configure', hostRef, extra, options);
}

/** Without a type the host looks for every reader that it knows. */
export function detectDevices(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType: RfidDeviceType } | null,
): Promise<RfidBridgeState> {
  return ask('detectDevices', hostRef, extra, options);
}

/** Opens the reader where it isn't yet. */
export function getPower(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType: RfidDeviceType },
): Promise<RfidBridgeState> {
  return ask('getPower', hostRef, extra, options);
}

export function setPower(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType: RfidDeviceType; power: number; ownerId: string },
): Promise<RfidBridgeState> {
  return ask('setPower', hostRef, extra, options);
}

export function startScan(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType: RfidDeviceType; dedupeWindowMs: number; ownerId: string; clientSessionId: number },
): Promise<RfidBridgeState> {
  return ask('startScan', hostRef, extra, options);
}

/**
 * The type may be left out, as the device session does while it knows of no reader.
 */
export function stopScan(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType?: RfidDeviceType; ownerId: string },
): Promise<RfidBridgeState> {
  return ask('stopScan', hostRef, extra, options);
}

/** Closes the reader; `getPower` opens it again. */
export function releaseDevice(
  hostRef: HostRef,
  extra: Extra,
  options: { deviceType: RfidDeviceType; ownerId: string },
): Promise<RfidBridgeState> {
  return ask('releaseDevice', hostRef, extra, options);
}

/**
 * Answers at once and, unlike the commands, doesn't fail without the module: each known reader is
 * then listed as unavailable, with `unsupported` as its last error.
 */
export function getState(): RfidBridgeState {
  const module = hostModule(MODULE);
  if (module) return mapState(module.getState?.());
  return {
    scanning: false,
    activeDeviceType: null,
    activeOwnerId: null,
    dedupeWindowMs: 1000,
    devices: rfidDeviceTypes.map(deviceType => ({
      deviceType,
      available: false,
      initialized: false,
      power: null,
      lastError: unsupported,
    })),
  };
}

export function addTagListener(listener: (tag: RfidTagEvent) => void, filter?: DeviceFilter): Subscription {
  return listen('onRfidTag', mapTag, listener, filter);
}

export function addStateListener(listener: (state: RfidBridgeState) => void): Subscription {
  return listen('onRfidStateChanged', mapState, listener);
}

export function addErrorListener(
  listener: (error: RfidBridgeError) => void,
  filter?: DeviceFilter,
): Subscription {
  return listen('onRfidError', mapError, listener, filter);
}

/**
 * Being async, it turns a missing module into a rejection, so callers need only handle the
 * promise.
 */
async function ask(
  method: string,
  hostRef: HostRef,
  extra: Extra,
  options: object | null,
): Promise<RfidBridgeState> {
  const module = hostModule(MODULE);
  if (!module) throw unsupported;
  return mapState(await module[method]?.(hostRef ?? 0, extra ?? null, options));
}

function listen<Event extends object>(
  name: string,
  map: (sent: Sent) => Event,
  listener: (event: Event) => void,
  filter?: DeviceFilter,
): Subscription {
  if (!hostModule(MODULE)) return { remove() {} };
  const wanted = filter?.deviceType;
  const remove = subscribeModuleEvent<Sent>(name, sent => {
    let event: Event;
    try {
      // An unknown device type can make `map` throw. That event is logged and dropped, and the
      // subscription lives on. The listener is called outside the `try`, so its own errors aren't
      // taken for a bad event.
      event = map(sent);
    } catch (error) {
      console.warn(`[rfidBridge] ${name}:`, error);
      return;
    }
    // Without a wanted type everything passes. With 'xinda' wanted, an error that names no reader
    // is held back too, since its type is null.
    if (!wanted || ('deviceType' in event && event.deviceType === wanted)) listener(event);
  });
  return { remove };
}

// biome-ignore lint/suspicious/noExplicitAny: a record of the host, read member by member below.
type Sent = any;

/**
 * `devices` must be a list, and one entry of an unknown type throws, which refuses the whole
 * state. An unknown `activeDeviceType` merely becomes null.
 */
function mapState(sent: Sent): RfidBridgeState {
  return {
    scanning: sent.scanning,
    activeDeviceType: deviceTypeOrNull(sent.activeDeviceType),
    activeOwnerId: sent.activeOwnerId ?? null,
    dedupeWindowMs: sent.dedupeWindowMs,
    devices: sent.devices.map(mapDeviceState),
  };
}

function mapDeviceState(sent: Sent): RfidDeviceEntry {
  return {
    deviceType: requiredDeviceType(sent.deviceType),
    available: sent.available,
    initialized: sent.initialized,
    power: sent.power ?? null,
    lastError: sent.lastError ? mapError(sent.lastError) : null,
  };
}

/**
 * Unlike `mapTag`, it doesn't throw over an unknown reader: the type turns to null and the error
 * still gets through.
 */
function mapError(sent: Sent): RfidBridgeError {
  return {
    code: sent.code,
    message: sent.message,
    deviceType: deviceTypeOrNull(sent.deviceType),
    sdkData: sent.sdkData ?? null,
  };
}

function mapTag(sent: Sent): RfidTagEvent {
  return {
    deviceType: requiredDeviceType(sent.deviceType),
    epc: sent.epc,
    timestamp: sent.timestamp,
    bridgeSessionId: sent.bridgeSessionId,
    ownerId: sent.ownerId ?? null,
    clientSessionId: sent.clientSessionId ?? null,
    sdkData: sent.sdkData,
  };
}

/**
 * Compares strictly, without trimming or changing case: 'xinda' passes, 'Xinda' gives null.
 */
export function deviceTypeOrNull(value: unknown): RfidDeviceType | null {
  return rfidDeviceTypes.find(type => type === value) ?? null;
}

function requiredDeviceType(value: unknown): RfidDeviceType {
  const type = deviceTypeOrNull(value);
  if (!type) throw new Error(`Unsupported RFID device type: ${value}`);
  return type;
}
