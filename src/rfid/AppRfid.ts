import { callAppNativeMethodWithContext, subscribeAppNativeEvent } from '#/bridge/appChannels';
import { isRecord } from '#/utils/isRecord';
import { deviceTypeOrNull, type RfidDeviceType } from './rfidBridge';

/** What the host's settings say of the reader, for each use of it. */

const powerProfiles = ['sale', 'instock', 'stocktaking'] as const;

/** "sale" is for returns too. */
export type RfidPowerProfile = (typeof powerProfiles)[number];

export interface AppRfidSettings {
  enabled: boolean;
  deviceType: RfidDeviceType | null;
  /** From 0 to 30; null leaves the reader at its own. */
  power: number | null;
}

const MOST_POWER = 30;

export async function getAppRfidSettingsWithContext(
  context?: unknown,
  powerProfile: RfidPowerProfile = 'sale',
): Promise<AppRfidSettings> {
  const params = powerProfiles.includes(powerProfile) ? { powerProfile } : {};
  return normalizeAppRfidSettings(
    await callAppNativeMethodWithContext('AppRfid', 'getSettings', params, null, context),
  );
}

export function normalizeAppRfidSettings(answer: unknown): AppRfidSettings {
  const { enabled, deviceType, power } = isRecord(answer) ? answer : {};
  const level = power === undefined ? Number.NaN : Number(power);
  return {
    enabled: enabled === true || enabled === 1 || enabled === '1',
    deviceType: deviceTypeOrNull(deviceType),
    power: Number.isInteger(level) && level >= 0 && level <= MOST_POWER ? level : null,
  };
}

/** The terminal's own key for the reader. */
export function subscribeAppRfidTriggerPressed(listener: (payload: unknown) => void): () => void {
  return subscribeAppNativeEvent('AppRfidTriggerPressed', listener);
}

export const AppRfid = {
  getSettings: getAppRfidSettingsWithContext,
  subscribeTriggerPressed: subscribeAppRfidTriggerPressed,
};
