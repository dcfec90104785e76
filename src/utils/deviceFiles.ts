/** The phone's own files. Its package looks for its native part on import, so it is loaded at the first use. */
const fileAccess = () => require('react-native-file-access') as typeof import('react-native-file-access');

/** Connecting, and every wait for further data, may take this long. */
const DOWNLOAD_PATIENCE = 30_000;

/** Where files stay until the app deletes them; a host without a file system has no such place. */
export function documentDirectory(): string | undefined {
  try {
    return fileAccess().Dirs.DocumentDir || undefined;
  } catch {
    return undefined;
  }
}

/** Makes a folder and those above it; one that is there already will do. */
export async function makeFolder(path: string): Promise<void> {
  if (!(await fileExists(path))) await fileAccess().FileSystem.mkdir(path);
}

export async function fileExists(path: string): Promise<boolean> {
  return fileAccess().FileSystem.exists(path);
}

/** The source may also be a "file:" or "content:" address. */
export async function copyFile(source: string, target: string): Promise<void> {
  await fileAccess().FileSystem.cp(source, target);
}

/** Deletes a file, or a folder with all that is in it; nothing to delete is no failure. */
export async function deleteFile(path: string): Promise<void> {
  if (await fileExists(path)) await fileAccess().FileSystem.unlink(path);
}

/** Gives the server's status code. Only a whole file that the server really had stays at the path. */
export async function downloadFile(url: string, path: string): Promise<number> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitOn = () => {
    clearTimeout(timer);
    timer = setTimeout(cancel, DOWNLOAD_PATIENCE);
  };
  const { result, cancel } = fileAccess().FileSystem.fetchManaged(url, { path }, waitOn);
  waitOn();
  let isComplete = false;
  try {
    const { ok, status } = await result;
    isComplete = ok;
    return status;
  } finally {
    clearTimeout(timer);
    if (!isComplete) await deleteFile(path).catch(() => {});
  }
}
