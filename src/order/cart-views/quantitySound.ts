import { type AppSoundName, playSound } from '#/bridge/appChannels';

/** Whoever counts goods looks at them, not at the phone. */
export function playQuantitySound(sound: AppSoundName): void {
  playSound(sound).catch(error => console.warn('[CartQuantitySound] 播放提示音失败', error));
}
