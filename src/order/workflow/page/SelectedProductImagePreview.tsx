/*
 * Shows images in a viewer that is open for as long as this is mounted, so the owner has to
 * unmount it in `onClose`.
 */
import { ImageViewer } from '#/ui/image/ImageViewer';

export interface ImagePreview {
  images: readonly string[];
  index: number;
}

interface Props {
  preview: ImagePreview;
  onClose: () => void;
}

export function SelectedProductImagePreview({ preview, onClose }: Props) {
  return (
    <ImageViewer
      visible={true}
      images={preview.images}
      initialIndex={preview.index}
      showCloseButton={false}
      onClose={onClose}
    />
  );
}
