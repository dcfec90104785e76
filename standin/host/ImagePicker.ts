import type { Album, AlbumPhoto } from './album';
import type { HostPart } from './Phone';
import { phoneFiles } from './phoneFiles';

interface Options {
  selectionLimit: number;
  includeBase64: boolean;
  /** From 0 to 1. */
  quality: number;
}

type Answer = (response: Record<string, unknown>) => void;

/** A blue, a red and a green shirt, 16 by 16. */
const pictures = [
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQAQMAAAAlPW0iAAAABlBMVEXz8ewsX4rehcE0AAAAIklEQVR42mNgYGCQsWCwq2Go/8fw/z8I3f/NIP8DO2JgAACa7BEaycg0tgAAAABJRU5ErkJggg==',
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQAQMAAAAlPW0iAAAABlBMVEXz8ey4OzuZaPyhAAAAIklEQVR42mNgYGCQsWCwq2Go/8fw/z8I3f/NIP8DO2JgAACa7BEaycg0tgAAAABJRU5ErkJggg==',
  'iVBORw0KGgoAAAANSUhEUgAAABAAAAAQAQMAAAAlPW0iAAAABlBMVEXz8ew/fU77XpyUAAAAIklEQVR42mNgYGCQsWCwq2Go/8fw/z8I3f/NIP8DO2JgAACa7BEaycg0tgAAAABJRU5ErkJggg==',
];

/** The camera takes the first picture; in the album the user picks as many as allowed. */
export function imagePicker(album: Album): HostPart {
  let picked = 0;
  const pick = (photos: AlbumPhoto[], { includeBase64, quality }: Options, answer: Answer) => {
    const assets = photos.map((photo, at) => {
      const base64 = pictures[at] ?? '';
      const type = namedType(photo, quality);
      picked += 1;
      const fileName = `picked_${picked}.${type.replace('image/', '').replace('jpeg', 'jpg')}`;
      const bytes = Uint8Array.from(atob(base64), byte => byte.charCodeAt(0));
      phoneFiles.set(`/cache/${fileName}`, new Blob([bytes], { type }));
      album.keepCode(`/cache/${fileName}`, photo);
      return {
        uri: `file:///cache/${fileName}`,
        fileName,
        fileSize: photo.size ?? bytes.length,
        type,
        width: photo.isBroken ? -1 : 16,
        height: photo.isBroken ? -1 : 16,
        base64: includeBase64 ? base64 : undefined,
      };
    });
    answer({ assets });
  };
  return {
    module: {
      launchCamera: (options: Options, answer: Answer) => pick([{ type: 'image/jpeg' }], options, answer),
      launchImageLibrary(options: Options, answer: Answer) {
        // 0 allows any number.
        const count = Math.min(options.selectionLimit || pictures.length, pictures.length);
        pick([album.top(), ...Array(count - 1).fill({})], options, answer);
      },
    },
  };
}

/**
 * The type and the file's ending that Android's picker tells. With a quality below 1 it makes a JPEG of all but PNG, and
 * goes on naming the former type; a HEIC that is to stay as good becomes a JPEG by name, too.
 */
function namedType({ type = 'image/png', isBroken = false }: AlbumPhoto, quality: number): string {
  return type === 'image/heic' && quality === 1 && !isBroken ? 'image/jpeg' : type;
}
