import { getNativeModule } from '#/bridge/nativeHelpers';

/** The host plays them: a sound for each of hundreds of tags a second is too much for a player of the app's. */
export function playStocktakingRfidSound(sound: 'add'): void {
  call('play', sound);
}

export function preloadStocktakingRfidSounds(): void {
  call('preload');
}

/** Nobody waits for it, and phones without a reader lack the module. */
function call(method: string, ...parameters: unknown[]): void {
  const called: unknown = getNativeModule('StockInRfidSound')?.[method]?.(...parameters);
  Promise.resolve(called).catch(error => console.warn('[Stocktaking]', method, error));
}
