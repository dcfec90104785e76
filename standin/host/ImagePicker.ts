import type { Album } from './album';
import type { HostPart } from './Phone';
import { phoneFiles } from './phoneFiles';

interface Options {
  selectionLimit: number;
  includeBase64: boolean;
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
  const pick = (count: number, { includeBase64 }: Options, answer: Answer) => {
    const assets = pictures.slice(0, count).map((base64, at) => {
      const photo = at === 0 ? album.top() : {};
      picked += 1;
      const fileName = `picked_${picked}.png`;
      const bytes = Uint8Array.from(atob(base64), byte => byte.charCodeAt(0));
      phoneFiles.set(`/cache/${fileName}`, new Blob([bytes], { type: 'image/png' }));
      album.keepCode(`/cache/${fileName}`, photo);
      return {
        uri: `file:///cache/${fileName}`,
        fileName,
        fileSize: photo.size ?? bytes.length,
        type: 'image/png',
        width: 16,
        height: 16,
        base64: includeBase64 ? base64 : undefined,
      };
    });
    answer({ assets });
  };
  return {
    module: {
      launchCamera: (options: Options, answer: Answer) => pick(1, options, answer),
      // 0 allows any number.
      launchImageLibrary: (options: Options, answer: Answer) =>
        pick(options.selectionLimit || pictures.length, options, answer),
    },
  };
}
