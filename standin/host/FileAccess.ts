/*
 * Keeps the app's files in the shared map `phoneFiles`, where a path leads to a blob, or to null
 * for a directory made here. Creating this part empties that map. Downloads report through
 * listeners rather than by a return value, matched by request id.
 */
import type { HostPart } from './Phone';
import { phoneFile, phoneFiles } from './phoneFiles';

type Listener = (event: Record<string, unknown>) => void;

/** The phone's file system; it fails where the real one does. */
export function fileAccess(): HostPart {
  phoneFiles.clear();
  const downloads = new Map<number, AbortController>();
  const listeners = {
    progress: new Set<Listener>(),
    complete: new Set<Listener>(),
    error: new Set<Listener>(),
  };
  const subscribe = (to: Set<Listener>) => (listener: Listener) => {
    to.add(listener);
    return { remove: () => to.delete(listener) };
  };
  const tell = (to: Set<Listener>, event: Record<string, unknown>) => {
    // Goes through a copy, so a listener may remove itself or add others while being told.
    for (const listener of [...to]) listener(event);
  };

  async function download(requestId: number, url: string, path: string | undefined): Promise<void> {
    const abort = new AbortController();
    downloads.set(requestId, abort);
    try {
      const response = await fetch(url, { signal: abort.signal });
      const body = await response.blob();
      // The body has been read whole by now, so progress is told just once.
      tell(listeners.progress, { requestId, bytesRead: body.size, contentLength: body.size, done: true });
      // An error page is written too.
      if (path) phoneFiles.set(path, body);
      const { ok, status, statusText, redirected } = response;
      // A status such as 404 also ends here, with `ok` false; only a failed or cancelled request
      // reaches the error listeners.
      tell(listeners.complete, { requestId, ok, status, statusText, redirected, url, headers: {} });
    } catch (error) {
      tell(listeners.error, { requestId, message: String(error) });
    }
    downloads.delete(requestId);
  }

  return {
    module: {
      getConstants: () => ({ CacheDir: '/cache', DocumentDir: '/files', MainBundleDir: '/app' }),
      onFetchProgress: subscribe(listeners.progress),
      onFetchComplete: subscribe(listeners.complete),
      onFetchError: subscribe(listeners.error),
      exists: async (path: string) => phoneFiles.has(path),
      async mkdir(path: string) {
        if (phoneFiles.has(path)) throw new Error(`'${path}' already exists.`);
        // Adds missing parents too: '/files/a/b' enters itself, then '/files/a', then '/files'.
        for (let end = path.length; end > 0; end = path.lastIndexOf('/', end - 1)) {
          if (!phoneFiles.has(path.slice(0, end))) phoneFiles.set(path.slice(0, end), null);
        }
        return path;
      },
      async unlink(path: string) {
        if (!phoneFiles.has(path)) throw new Error(`Failed to unlink '${path}'.`);
        for (const name of [...phoneFiles.keys()]) {
          // The slash spares neighbours: removing '/files/a' leaves '/files/ab' alone.
          if (name === path || name.startsWith(`${path}/`)) phoneFiles.delete(name);
        }
      },
      async cp(source: string, target: string) {
        const file = phoneFile(source);
        if (!file) throw new Error(`${source}: open failed: ENOENT (No such file or directory)`);
        phoneFiles.set(target, file);
      },
      async cancelFetch(requestId: number) {
        // Aborting makes the pending fetch reject, so listeners hear of an error; an unknown or
        // finished id does nothing.
        downloads.get(requestId)?.abort();
      },
      fetch(requestId: number, url: string, { path }: { path?: string }) {
        void download(requestId, url, path);
      },
    },
  };
}
