import { Linking } from 'react-native';
import { useAppStore } from '#/store/useAppStore';

/** Where the user can allow what was refused before. */
export async function openAppSettings(screenName: string): Promise<void> {
  try {
    await Linking.openSettings();
  } catch (error) {
    console.warn(`[${screenName}] open settings failed:`, error);
    useAppStore.getState().actions.showToast({ message: t('set_failed') });
  }
}
