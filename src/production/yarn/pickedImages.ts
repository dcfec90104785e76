/*
 * Reduces picked pictures to base64 records, from which data URIs are built, and measures a
 * picture against the size limit separately.
 */
import type { PickedPicture } from '#/ui/image/pickPictures';

export interface PickedImage {
  base64: string;
  width: number;
  height: number;
  mime: string;
  filename: string | undefined;
}

/** 15 MB. */
const SIZE_LIMIT = 15_728_640;

export function exceedsImageSizeLimit({
  size = 0,
  data = '',
}: Pick<PickedPicture, 'size' | 'data'>): boolean {
  // Without a positive size, the base64 length decides: 8 characters count as 6 bytes. With
  // neither, the picture counts 0 and passes.
  return (size > 0 ? size : Math.ceil((data.length * 3) / 4)) > SIZE_LIMIT;
}

/** Pictures of which the picker doesn't tell enough are left out. */
export function readPickedImages(pictures: readonly PickedPicture[]): PickedImage[] {
  // A width or height of 0 also drops the picture.
  return pictures.flatMap(({ data, mime, width, height, path, filename }) =>
    data && mime && width && height
      ? [{ base64: data, mime, width, height, filename: path.split('/').pop() || filename }]
      : [],
  );
}

export function imageUri({ mime, base64 }: Pick<PickedImage, 'mime' | 'base64'>): string {
  return `data:${mime};base64,${base64}`;
}
