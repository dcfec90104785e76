import { type AppRfidSettings, getAppRfidSettingsWithContext, type RfidPowerProfile } from './AppRfid';
import {
  configure,
  detectDevices,
  getPower,
  getState,
  type RfidBridgeState,
  type RfidDeviceEntry,
  type RfidDeviceType,
  releaseDevice,
  rfidDeviceTypes,
  setPower,
} from './rfidBridge';

export interface RfidReaderOptions {
  /** False: nothing is asked of the host. */
  enabled?: boolean;
  /** The host hands over a repeated tag once in so many milliseconds. */
  dedupeWindowMs?: number;
  /** In place of the host's setting. */
  configuredPower?: number | null;
  powerProfile?: RfidPowerProfile;
}

export interface RfidReaderStatus {
  /** Whether the host's settings switch the reader on; null until they are known. */
  settingsEnabled: boolean | null;
  ready: boolean;
  /** This session's own scan runs. */
  scanning: boolean;
  deviceType: RfidDeviceType | null;
  power: number | null;
}

const emptySettings: AppRfidSettings = { enabled: false, deviceType: null, power: null };

interface Surroundings {
  ownerId: string;
  options: () => RfidReaderOptions;
  bridgeContext: () => unknown;
  /** False once the screen is gone or gives the reader back. */
  isWanted: () => boolean;
  update: (changes: Partial<RfidReaderStatus>) => void;
}

/** Opens the terminal's reader and sets its power. What brings it up answers which reader is ready, or null. */
export function createRfidReader({ ownerId, options, bridgeContext, isWanted, update }: Surroundings) {
  let settings = emptySettings;
  /** The reader and the power that was set last, as long as both hold. */
  let appliedPower = '';
  let refreshing: Promise<RfidDeviceType | null> | undefined;
  let warming: Promise<RfidDeviceType | null> | undefined;

  function apply(state: RfidBridgeState): void {
    const deviceType = resolveRfidDeviceType(state, settings.deviceType);
    const entry = entryOf(state, deviceType);
    const ready = isReady(entry);
    if (settings.power !== null && !(ready && entry?.power === settings.power)) appliedPower = '';
    update({
      deviceType,
      ready,
      scanning: state.scanning && state.activeOwnerId === ownerId,
      power: entry?.power ?? settings.power,
    });
  }

  function needsPower(deviceType: RfidDeviceType): boolean {
    return settings.power !== null && appliedPower !== `${deviceType}:${settings.power}`;
  }

  async function refresh(): Promise<RfidDeviceType | null> {
    if (options().enabled === false || !isWanted()) return null;
    refreshing ??= prepare().finally(() => {
      refreshing = undefined;
    });
    return refreshing;
  }

  async function prepare(): Promise<RfidDeviceType | null> {
    const loaded = await loadSettings();
    if (!isWanted()) return null;
    const { configuredPower, dedupeWindowMs = 1000 } = options();
    settings = { ...(loaded ?? emptySettings), ...(configuredPower != null && { power: configuredPower }) };
    if (loaded) update({ settingsEnabled: loaded.enabled });
    await configure(null, null, { dedupeWindowMs });
    if (!isWanted()) return null;
    const wanted = settings.deviceType;
    let state = getState();
    if (!resolveRfidDeviceType(state, wanted)) {
      state = await detectDevices(null, null, wanted && { deviceType: wanted });
    }
    apply(state);
    return isWanted() ? warmUp(resolveRfidDeviceType(state, wanted) ?? wanted) : null;
  }

  async function loadSettings(): Promise<AppRfidSettings | null> {
    try {
      return await getAppRfidSettingsWithContext(bridgeContext(), options().powerProfile);
    } catch (error) {
      console.warn('[RfidDeviceSession] RFID settings failed:', error);
      return null;
    }
  }

  function warmUp(deviceType: RfidDeviceType | null): Promise<RfidDeviceType | null> {
    const own = bringUp(deviceType).finally(() => {
      if (warming === own) warming = undefined;
    });
    warming = own;
    return own;
  }

  /** Opens the reader and sets its power; null when it doesn't work. */
  async function bringUp(deviceType: RfidDeviceType | null): Promise<RfidDeviceType | null> {
    if (!deviceType) return null;
    const log = (event: string) => {
      if (deviceType !== 'xinda') return;
      const { available, initialized, power } = entryOf(getState(), deviceType) ?? {};
      const ready = available && initialized;
      console.debug(`[RfidDeviceSession] Xinda RFID ${event}:`, { available, initialized, ready, power });
    };
    log('init check');
    let entry = entryOf(getState(), deviceType);
    if (!isReady(entry)) {
      try {
        const state = await getPower(null, null, { deviceType });
        apply(state);
        entry = entryOf(state, deviceType);
      } catch {
        // The line below tells of it, and the start that needs the reader fails.
        entry = undefined;
      }
      log(isReady(entry) ? 'init success' : 'init failed');
    }
    if (!isReady(entry) || !isWanted()) return null;
    log('current power');
    const { power } = settings;
    if (power === null || (!needsPower(deviceType) && entry?.power === power)) return deviceType;
    try {
      apply(await setPower(null, null, { deviceType, power, ownerId }));
      appliedPower = `${deviceType}:${power}`;
      log('setPower success');
      return deviceType;
    } catch {
      appliedPower = '';
      log('setPower failed');
      return null;
    }
  }

  async function reopen(deviceType: RfidDeviceType): Promise<RfidDeviceType | null> {
    try {
      const state = await releaseDevice(null, null, { deviceType, ownerId });
      appliedPower = '';
      apply(state);
      return await refresh();
    } catch (error) {
      console.warn('[RfidDeviceSession] RFID reader could not be opened anew:', error);
      return null;
    }
  }

  return {
    apply,
    needsPower,
    refresh,
    reopen,
    /** Both only while they are under way. */
    get refreshing() {
      return refreshing;
    },
    get warming() {
      return warming;
    },
  };
}

/** The reader in use, else the preferred one of those that are there. */
export function resolveRfidDeviceType(
  state: RfidBridgeState,
  preferredType?: RfidDeviceType | null,
): RfidDeviceType | null {
  if (state.activeDeviceType) return state.activeDeviceType;
  const order = preferredType ? [preferredType, ...rfidDeviceTypes] : rfidDeviceTypes;
  return (
    order.find(type => {
      const entry = entryOf(state, type);
      return entry?.initialized || entry?.available;
    }) ?? null
  );
}

function entryOf(state: RfidBridgeState, deviceType: RfidDeviceType | null): RfidDeviceEntry | undefined {
  return state.devices.find(entry => entry.deviceType === deviceType);
}

function isReady(entry: RfidDeviceEntry | undefined): boolean {
  return entry?.available === true && entry.initialized;
}
