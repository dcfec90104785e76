import { DeviceEventEmitter } from 'react-native';
import { createRandom } from '../company/random';
import { epcOf } from '../company/tags';
import type { DatabaseRow } from '../database/openDatabase';

export type ReaderType = 'xinda' | 'yuanwanggu';

export interface ReaderError {
  code: string;
  message: string;
  deviceType?: ReaderType | null;
  sdkData?: unknown;
}

export interface ReaderSettings {
  enabled: unknown;
  deviceType: unknown;
  power: unknown;
}

interface Device {
  deviceType: ReaderType;
  available: boolean;
  initialized: boolean;
  power: number;
  lastError: ReaderError | null;
}

interface Scan {
  deviceType: ReaderType;
  ownerId: string;
  clientSessionId: number;
  bridgeSessionId: string;
  /** When each tag was handed over last. */
  passed: Map<string, number>;
}

interface Reading {
  /** Most tags that the antenna catches in a second. */
  readsPerSecond?: number;
  /** How many of a hundred reads are of tags that were read before. */
  repeats?: number;
}

export type ReaderMethod =
  'configure' | 'detectDevices' | 'getPower' | 'setPower' | 'startScan' | 'stopScan' | 'releaseDevice';

type Options = Record<string, unknown> | null | undefined;

/** Each tag is an event of its own on the phone; a burst of many would leave the app no time between them. */
const MOST_IN_ONE_TASK = 50;
const TICK = 20;

/** The terminal's RFID reader: what the app asks of it, and in `controls` what happens around it. */
export function createRfidReader(query: (sql: string) => Promise<DatabaseRow[]>) {
  const devices: Record<ReaderType, Device> = {
    xinda: absentDevice('xinda'),
    yuanwanggu: absentDevice('yuanwanggu'),
  };
  const settings = new Map<string, ReaderSettings>();
  const failures: { method: ReaderMethod; error: ReaderError }[] = [];
  let latency = 0;
  let dedupeWindowMs = 1000;
  let activeDeviceType: ReaderType | null = null;
  let scan: Scan | undefined;
  let scans = 0;
  let stopLaidTags = () => {};

  function state() {
    return {
      scanning: scan !== undefined,
      activeDeviceType,
      activeOwnerId: scan?.ownerId ?? null,
      dedupeWindowMs,
      devices: Object.values(devices).map(device => ({ ...device })),
    };
  }

  function changed(): void {
    DeviceEventEmitter.emit('onRfidStateChanged', state());
  }

  async function perform(method: ReaderMethod, act: () => void) {
    if (latency > 0) await new Promise(resolve => setTimeout(resolve, latency));
    const at = failures.findIndex(failure => failure.method === method);
    const [failure] = at < 0 ? [] : failures.splice(at, 1);
    if (failure) fail(failure.error);
    act();
    changed();
    return state();
  }

  function fail(error: ReaderError): never {
    const { deviceType = null, sdkData = null, ...rest } = error;
    if (deviceType) devices[deviceType].lastError = { ...rest, deviceType, sdkData };
    // As a native module refuses: an error with the fields upon it.
    throw Object.assign(new Error(error.message), { ...rest, deviceType, sdkData });
  }

  function deviceOf(options: Options): Device {
    const device = devices[options?.deviceType as ReaderType];
    if (!device?.available) {
      fail({
        code: 'device_unavailable',
        message: 'The reader does not answer.',
        deviceType: device?.deviceType,
      });
    }
    return device;
  }

  const module = {
    getState: state,
    configure: (_ref: unknown, _extra: unknown, options: { dedupeWindowMs: number }) =>
      perform('configure', () => {
        dedupeWindowMs = options.dedupeWindowMs;
      }),
    detectDevices: () => perform('detectDevices', () => {}),
    getPower: (_ref: unknown, _extra: unknown, options: Options) =>
      perform('getPower', () => {
        deviceOf(options).initialized = true;
      }),
    setPower: (_ref: unknown, _extra: unknown, options: Options) =>
      perform('setPower', () => {
        deviceOf(options).power = Number(options?.power);
      }),
    startScan: (_ref: unknown, _extra: unknown, options: Options) =>
      perform('startScan', () => {
        const device = deviceOf(options);
        const { deviceType } = device;
        if (!device.initialized) fail({ code: 'start_failed', message: 'The reader is closed.', deviceType });
        if (scan) fail({ code: 'already_scanning', message: 'The reader is busy.', deviceType });
        scans += 1;
        activeDeviceType = deviceType;
        dedupeWindowMs = Number(options?.dedupeWindowMs);
        scan = {
          deviceType,
          ownerId: String(options?.ownerId),
          clientSessionId: Number(options?.clientSessionId),
          bridgeSessionId: `scan-${scans}`,
          passed: new Map(),
        };
      }),
    stopScan: (_ref: unknown, _extra: unknown, options: Options) =>
      perform('stopScan', () => {
        if (scan?.ownerId === options?.ownerId) scan = undefined;
      }),
    releaseDevice: (_ref: unknown, _extra: unknown, options: Options) =>
      perform('releaseDevice', () => {
        const device = devices[options?.deviceType as ReaderType];
        if (scan?.deviceType === device.deviceType) scan = undefined;
        device.initialized = false;
      }),
  };

  /** The antenna catches a tag; the host passes it on unless it did so a moment ago. */
  function catchTag(epc: string): boolean {
    if (!scan) return false;
    const { passed, deviceType, ownerId, clientSessionId, bridgeSessionId } = scan;
    const now = Date.now();
    if (now - (passed.get(epc) ?? Number.NEGATIVE_INFINITY) < dedupeWindowMs) return false;
    passed.set(epc, now);
    DeviceEventEmitter.emit('onRfidTag', {
      deviceType,
      epc,
      timestamp: now,
      bridgeSessionId,
      ownerId,
      clientSessionId,
      sdkData: { rssi: -52 },
    });
    return true;
  }

  /** Reads them while a scan runs, again and again at the share of repeats, until each was read. */
  function layTags(epcs: readonly string[], { readsPerSecond = 400, repeats = 90 }: Reading = {}) {
    stopLaidTags();
    const random = createRandom(epcs.length);
    let next = 0;
    let repeated = 0;
    let reads = 0;
    let due = 0;
    let last = Date.now();
    return new Promise<{ reads: number }>(resolve => {
      const timer = setInterval(() => {
        const now = Date.now();
        if (scan) due += ((now - last) / 1000) * readsPerSecond;
        last = now;
        for (let caught = 0; due >= 1 && caught < MOST_IN_ONE_TASK && next < epcs.length; caught += 1) {
          due -= 1;
          reads += 1;
          if (next > 0 && random.chance(repeats / 100)) {
            // The one that was read longest ago, so that the host's pause between equal reads is over.
            catchTag(epcs[repeated % next] ?? '');
            repeated += 1;
          } else {
            catchTag(epcs[next] ?? '');
            next += 1;
          }
          if (!scan) break;
        }
        if (next >= epcs.length) stopLaidTags();
      }, TICK);
      stopLaidTags = () => {
        clearInterval(timer);
        stopLaidTags = () => {};
        resolve({ reads });
      };
    });
  }

  const controls = {
    /** The phone is a terminal with this reader from now on. */
    connect(deviceType: ReaderType = 'xinda', wanted: Partial<ReaderSettings> = {}): void {
      devices[deviceType] = { ...absentDevice(deviceType), available: true };
      settings.set('', { enabled: '1', deviceType, power: 25, ...wanted });
      changed();
    },
    /** The reader falls silent, as with an empty battery. */
    disconnect(deviceType: ReaderType = 'xinda'): void {
      devices[deviceType] = absentDevice(deviceType);
      if (scan?.deviceType === deviceType) scan = undefined;
      changed();
    },
    /** What the host's own pages set, for one use ("sale", "instock", "stocktaking") or for all. */
    setSettings(changes: Partial<ReaderSettings>, powerProfile = ''): void {
      settings.set(powerProfile, { ...settingsOf(powerProfile), ...changes });
    },
    pressTrigger(): void {
      DeviceEventEmitter.emit('AppEventEmitter.AppRfidTriggerPressed', {});
    },
    /** The next call of this kind fails; told twice, the next two. */
    failNext(method: ReaderMethod, error: ReaderError): void {
      failures.push({ method, error });
    },
    forgetFailures(): void {
      failures.length = 0;
    },
    /** The reader complains by itself. */
    reportError(error: ReaderError): void {
      DeviceEventEmitter.emit('onRfidError', { deviceType: activeDeviceType, sdkData: null, ...error });
    },
    /** How long the reader takes to answer, in milliseconds. */
    answerAfter(milliseconds: number): void {
      latency = milliseconds;
    },
    /** Reads these at once; false for those that the app doesn't hear of. */
    read: (...epcs: string[]): boolean[] => epcs.map(catchTag),
    layTags,
    takeTagsAway: () => stopLaidTags(),
    /** Codes of the sample company's goods, as a carton holds them: so many specifications, so many pieces of each. */
    async carton(specifications = 20, pieces = 5, firstPiece = 1): Promise<string[]> {
      const goods = await query(
        `SELECT pc.product_id, pc.color_id, ps.size_id FROM product_color pc
         JOIN product_size ps ON ps.product_id = pc.product_id JOIN product p ON p.id = pc.product_id AND p.to_hide = 1
         JOIN epc_relation e ON e.product_id = p.id ORDER BY pc.product_id, pc.color_id, ps.size_id
         LIMIT ${Number(specifications)}`,
      );
      return goods.flatMap(({ product_id, color_id, size_id }) =>
        Array.from({ length: pieces }, (_, at) =>
          epcOf(Number(product_id), Number(color_id), Number(size_id), firstPiece + at),
        ),
      );
    },
    state,
  };

  function settingsOf(powerProfile: unknown): ReaderSettings {
    return (
      settings.get(String(powerProfile)) ??
      settings.get('') ?? { enabled: '0', deviceType: null, power: null }
    );
  }

  return { module, settingsOf, controls };
}

export type RfidReader = ReturnType<typeof createRfidReader>;

function absentDevice(deviceType: ReaderType): Device {
  return { deviceType, available: false, initialized: false, power: 20, lastError: null };
}
