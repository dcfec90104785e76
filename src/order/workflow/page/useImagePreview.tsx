import { useState } from 'react';
import { productOriginalImageUrl } from '#/config/productImageUrls';
import { type ImagePreview, SelectedProductImagePreview } from './SelectedProductImagePreview';

/** Enlarges the pictures of an order. Its owner draws `preview`, which is undefined while none is shown. */
export function useImagePreview() {
  const [shown, setShown] = useState<ImagePreview>();
  return {
    showImages: (urls: readonly string[], index: number) =>
      setShown({ images: urls.map(productOriginalImageUrl), index }),
    preview: shown && <SelectedProductImagePreview preview={shown} onClose={() => setShown(undefined)} />,
  };
}
