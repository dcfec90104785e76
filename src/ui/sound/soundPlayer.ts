import { Image } from 'react-native';
import type Sound from 'react-native-sound';

/** The first way that is given wins. */
interface SoundSource {
  /** Under which the loaded sound is kept. */
  key?: string;
  /** A raw resource of the app package. */
  androidRaw?: string;
  filename?: string;
  basePath?: string;
  asset?: number;
}

interface SoundOptions {
  /** From 0 to 1. */
  volume?: number;
  category?: Parameters<typeof Sound.setCategory>[0];
  mixWithOthers?: boolean;
}

interface SoundFile {
  key: string;
  name: string;
  folder: string;
}

interface HeldSound {
  sound: Sound;
  isLoading: boolean;
}

/** Loaded once, and kept as long as the app lives. */
const sounds = new Map<string, HeldSound>();
/** The newest wish to hear a sound; what an earlier one still reports is stale. */
const latestPlays = new WeakMap<Sound, symbol>();

/** Plays a sound from its start. Sounds are extras: nothing that goes wrong with them reaches the caller. */
export function playSound(source: SoundSource, options: SoundOptions = {}): void {
  const file = resolve('playSound', source);
  if (!file) return;
  const held = sounds.get(file.key);
  const { volume = 1 } = options;
  if (!held) load('playSound', file, options, sound => play(file.key, sound, volume, false));
  else if (!held.isLoading) play(file.key, held.sound, volume, true);
}

export function preloadSound(source: SoundSource, options: SoundOptions = {}): void {
  const file = resolve('preloadSound', source);
  if (file && !sounds.has(file.key)) load('preloadSound', file, options, () => {});
}

export function releaseSound(key: string): void {
  const held = sounds.get(key);
  sounds.delete(key);
  held?.sound.release();
}

type Request = 'playSound' | 'preloadSound';

function resolve(request: Request, source: SoundSource): SoundFile | undefined {
  try {
    const file = fileOf(source);
    if (file) return file;
  } catch {
    // Told below, like a source that names nothing.
  }
  console.warn(`[${request}] resolve sound source failed:`, source);
  return undefined;
}

function fileOf({ key, androidRaw, filename, basePath, asset }: SoundSource): SoundFile | undefined {
  // Without a folder a name is that of a resource in the app package.
  const found = (name: string, folder = '') => ({ key: key || `android:${folder}:${name}`, name, folder });
  if (androidRaw) return found(androidRaw);
  if (filename) return found(filename, basePath);
  const uri = asset === undefined ? undefined : Image.resolveAssetSource(asset)?.uri;
  if (!uri) return undefined;
  return found(uri.startsWith('file://') ? decodeURIComponent(uri.slice('file://'.length)) : uri);
}

function load(
  request: Request,
  { key, name, folder }: SoundFile,
  { category = 'Playback', mixWithOthers = true }: SoundOptions,
  onLoaded: (sound: Sound) => void,
): void {
  const failed = (error: unknown) => {
    console.warn(`[${request}] load sound failed:`, { key, filename: name, basePath: folder, error });
    releaseSound(key);
  };
  try {
    // The package looks for its native part on import.
    const Player = (require('react-native-sound') as { default: typeof Sound }).default;
    Player.setCategory(category, mixWithOthers);
    const sound: Sound = new Player(name, folder, error => {
      const held = sounds.get(key);
      if (held?.sound !== sound) sound.release();
      else if (error) failed(error);
      else {
        held.isLoading = false;
        onLoaded(sound);
      }
    });
    sounds.set(key, { sound, isLoading: true });
  } catch (error) {
    failed(error);
  }
}

function play(key: string, sound: Sound, volume: number, wasPlayed: boolean): void {
  const token = Symbol(key);
  latestPlays.set(sound, token);
  const isLatest = () => sounds.get(key)?.sound === sound && latestPlays.get(sound) === token;
  const failed = (error: unknown) => {
    if (!isLatest()) return;
    releaseSound(key);
    console.warn('[playSound] play sound failed:', { key, error });
  };
  const start = () => {
    if (!isLatest()) return;
    try {
      sound.play(isPlayed => {
        if (!isPlayed) failed(new Error('Native sound playback failed'));
        else if (isLatest()) latestPlays.delete(sound);
      });
    } catch (error) {
      failed(error);
    }
  };
  try {
    sound.setVolume(volume);
    // Else a second scan within the sound would be silent.
    if (wasPlayed) sound.stop(start);
    else start();
  } catch (error) {
    failed(error);
  }
}
