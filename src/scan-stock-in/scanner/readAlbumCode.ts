import { Alert } from 'react-native';
import { showToast } from '#/store/showToast';
import { PickFailure, pickPictures } from '#/ui/image/pickPictures';
import { openAppSettings } from '#/ui/openAppSettings';
import { playScanFeedback } from '#/ui/sound/playScanFeedback';
import { trimmedText } from '#/utils/textOf';

/** In bytes: larger photos are more than the host can decode. */
const LARGEST_PHOTO = 20 * 1024 * 1024;
const TOAST_TIME = 1200;

/** The text of the code in a photo that the user picks; empty without one, of which the user has been told. */
export async function readAlbumCode(decode: (imageUri: string) => Promise<unknown>): Promise<string> {
  try {
    const [photo] = await pickPictures({ source: 'album' });
    if (!photo) return '';
    if (Number(photo.size) > LARGEST_PHOTO) {
      showToast('图片过大，请重新选择或截图后上传', TOAST_TIME);
      return '';
    }
    const text = trimmedText(await decode(photo.path));
    if (text === '') {
      playScanFeedback('error');
      showToast(t('instock_scan_qr_not_found'), TOAST_TIME);
    }
    return text;
  } catch (error) {
    tellFailure(error);
    return '';
  }
}

function tellFailure(error: unknown): void {
  const code = error instanceof PickFailure ? error.code : undefined;
  if (code === 'E_PICKER_CANCELLED') return;
  if (code === 'E_NO_LIBRARY_PERMISSION') {
    Alert.alert(t('Prompt'), t('The album permission is not enabled. Please settin'), [
      { text: t('Cancel'), style: 'destructive' },
      { text: t('Settings'), onPress: () => openAppSettings('CodeScanner') },
    ]);
    return;
  }
  console.warn('[CodeScanner] scan QR code from album failed:', error);
  showToast(t('instock_scan_failed_retry'), TOAST_TIME);
}
