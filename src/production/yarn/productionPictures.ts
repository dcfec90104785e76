/*
 * Turns stored pictures into addresses, with the server's root taken from the API address in the
 * settings.
 */
import { pictureUrl } from '#/config/productImageUrls';
import type { AppSettings } from '#/store/useAppStore';
import type { ProductionPicture } from './yarnProduction';

/** Where the addresses of the server's pictures begin. */
export function serverRoot({ apiUrl }: Pick<AppSettings, 'apiUrl'>): string {
  return apiUrl.replace('/api.php', '');
}

export function productionPictureUrls(
  pictures: readonly ProductionPicture[],
  settings: AppSettings,
): string[] {
  // A picture without an address is dropped, so indexes may differ from the input's.
  return pictures.flatMap(picture => pictureUrl(picture, serverRoot(settings), settings.picPath) ?? []);
}
