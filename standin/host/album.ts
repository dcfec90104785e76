/** A photo that lies on top in the phone's album. */
export interface AlbumPhoto {
  /** The text of the QR code in it. */
  code?: string;
  /** In bytes; as large as its picture when absent. */
  size?: number;
  /** A PNG when absent. */
  type?: 'image/png' | 'image/jpeg' | 'image/gif' | 'image/heic' | 'image/webp';
  /** The phone can't read it. */
  isBroken?: boolean;
}

/** What the phone's album holds beside its drawings of shirts. */
export function createAlbum() {
  let top: AlbumPhoto = {};
  const codes = new Map<string, string>();
  return {
    /** The user picks this one from now on. */
    lay(photo: AlbumPhoto): void {
      top = photo;
    },
    top: () => top,
    /** The photo has been copied for the app. */
    keepCode(path: string, { code = '' }: AlbumPhoto): void {
      codes.set(path, code);
    },
    /** Empty without a code. */
    codeIn: (address: string) => codes.get(address.replace(/^file:\/\//, '')) ?? '',
  };
}

export type Album = ReturnType<typeof createAlbum>;
