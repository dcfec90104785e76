/*
 * Shows product thumbnails with different settings and a viewer that two buttons open. The viewer
 * has no open flag of its own: it is visible as long as the list of images has entries, so filling
 * the list opens it and emptying it closes it. Taps on two of the thumbnails report through the
 * told line.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { loadingPicture } from '#/assets/appPictures';
import { ImageViewer } from '#/ui/image/ImageViewer';
import type { ImageViewerImage } from '#/ui/image/normalizeImage';
import { ProductImage, resolveProductImageFileUrl } from '#/ui/image/ProductImage';
import { SampleButton, SamplePage } from './Sample';

export function ImageParts() {
  const [told, setTold] = useState('');
  const [images, setImages] = useState<ImageViewerImage[]>([]);
  const [hasButton, setHasButton] = useState(false);
  const open = (withButton: boolean) => {
    // The second number is the id plus 3: 1 gives p1_4_pullover.svg and 2 gives p2_5_pullover.svg.
    const picture = (id: number) =>
      resolveProductImageFileUrl(`p${id}_${id + 3}_pullover.svg`, { size: 'big' });
    // Set together with the images in one handler, so the viewer appears with the right button
    // setting from the start.
    setHasButton(withButton);
    // The entry with a footer has index 1, which is also initialIndex, so the viewer starts there.
    // The last address uses the reserved ending .invalid, which never resolves, so that picture
    // fails to load.
    setImages([
      picture(1),
      { uri: picture(2), footer: { text: 'Front and back' } },
      'https://nowhere.invalid/x',
    ]);
  };
  return (
    <SamplePage told={told}>
      <View style={styles.row}>
        <ProductImage imageId="p1_3_dress.svg" style={styles.picture} previewEnabled={true} />
        <ProductImage
          imageId="p2_5_shirt.svg"
          style={styles.picture}
          onPress={setTold}
          badges={[
            { key: 'new', source: loadingPicture, position: 'topLeft' },
            { key: 'sale', source: loadingPicture },
          ]}
        />
        <ProductImage style={styles.picture} onPress={setTold} />
      </View>
      <SampleButton label="Three pictures, a tap closes" onPress={() => open(false)} />
      <SampleButton label="Three pictures with a close button" onPress={() => open(true)} />
      <ImageViewer
        visible={images.length > 0}
        images={images}
        initialIndex={1}
        showCloseButton={hasButton}
        onClose={() => setImages([])}
      />
    </SamplePage>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  picture: { width: 90, height: 90, borderRadius: 8 },
});
