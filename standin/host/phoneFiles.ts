/** The phone's own files by path, kept in memory; a folder holds nothing. */
export const phoneFiles = new Map<string, Blob | null>();

/** The file behind a path or a "file:" address, if the phone has it. */
export function phoneFile(address: string): Blob | undefined {
  return phoneFiles.get(address.replace(/^file:\/\//, '')) ?? undefined;
}
