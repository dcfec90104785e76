/*
 * Plays sounds through browser audio elements, one per key in a shared map. `prepare` fills the
 * map, `play`, `stop` and `setVolume` look the key up, and `release` drops it.
 */
import type { HostPart } from './Phone';

type Done = (error: unknown, properties?: object) => void;

/** The phone's own player; where there is no sound, all else goes on as if there were. */
export function rnSound(): HostPart {
  const players = new Map<number, HTMLAudioElement>();
  const rewind = (key: number) => {
    const player = players.get(key);
    if (!player) return;
    player.pause();
    player.currentTime = 0;
  };
  return {
    module: {
      getDirectories: () => ({}),
      addListener() {},
      removeListeners() {},
      setCategory() {},
      prepare(file: string, key: number, _options: unknown, done: Done) {
        if (typeof Audio !== 'undefined') players.set(key, new Audio(file));
        // Deferred, so the callback runs after `prepare` has returned; the duration is 0 whatever
        // the file.
        queueMicrotask(() => done(null, { duration: 0 }));
      },
      play(key: number, done: (successfully: boolean) => void) {
        const player = players.get(key);
        // Without a player the sound counts as played, so a caller waiting for the end goes on.
        if (!player) return done(true);
        player.onended = () => done(true);
        // A refused start, or a pause before playback began, ends up here.
        player.play().catch(() => done(false));
      },
      stop(key: number, done: () => void) {
        rewind(key);
        done();
      },
      setVolume(key: number, volume: number) {
        const player = players.get(key);
        if (player) player.volume = volume;
      },
      release(key: number) {
        rewind(key);
        players.delete(key);
      },
    },
  };
}
