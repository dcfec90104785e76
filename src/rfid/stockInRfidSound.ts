import { getNativeModule } from '#/bridge/nativeHelpers';

/** The host plays them: a sound for each of hundreds of tags a second is too much for a player of the app's. */
export type StockInRfidSound = 'add' | 'subtract';

export function playStockInRfidSound(sound: StockInRfidSound): void {
  call('play', sound);
}

export function preloadStockInRfidSounds(): void {
  call('preload');
}

export function stopStockInRfidSounds(): void {
  call('stop');
}

/** Phones without a reader lack the module. */
function call(method: string, ...parameters: unknown[]): void {
  const sounded: unknown = getNativeModule('StockInRfidSound')?.[method]?.(...parameters);
  Promise.resolve(sounded).catch(error => console.warn('[stockInRfidSound]', method, error));
}
