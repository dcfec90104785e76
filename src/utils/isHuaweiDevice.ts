/*
 * Searches the device's brand and maker in either case; missing constants count as empty, and a
 * failed read as no.
 */
import { Platform } from 'react-native';

export function isHuaweiDevice(): boolean {
  try {
    const { Brand = '', Manufacturer = '' } = Platform.constants as { Brand?: string; Manufacturer?: string };
    return /huawei|honor/i.test(`${Brand} ${Manufacturer}`);
  } catch (error) {
    console.warn('判断华为设备失败:', error);
    return false;
  }
}
