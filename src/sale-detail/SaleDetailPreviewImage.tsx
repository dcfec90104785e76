/*
 * Shows an attachment at a fixed width and corrects its height once the picture's own size is
 * known.
 */
import FastImage from '@d11/react-native-fast-image';
import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import { loadingPicture } from '#/assets/appPictures';
import { Pressable } from '#/ui/Pressable';
import { clamp } from '#/utils/clamp';

const WIDTH = 70;

/** An attached picture, as high as its shape asks for. Another picture needs another `key`. */
export function SaleDetailPreviewImage({ url, onPress }: { url: string; onPress: () => void }) {
  const [height, setHeight] = useState(WIDTH);

  useEffect(() => {
    // The size may arrive after the picture is gone or its address has changed; the flag keeps
    // such a late answer from setting the height.
    let isShown = true;
    Image.getSize(
      url,
      (width, ownHeight) => {
        // A picture of 1000 by 2000 becomes 140 high; one of 1000 by 500 would be 35 and is held
        // at 56. A width of zero would divide by zero.
        if (isShown && width > 0) setHeight(clamp((WIDTH * ownHeight) / width, 56, 180));
      },
      // It stays a square.
      () => {},
    );
    return () => {
      isShown = false;
    };
  }, [url]);

  return (
    <Pressable accessibilityRole="button" accessibilityLabel="sale-detail-attachment" onPress={onPress}>
      <FastImage
        source={{ uri: url }}
        defaultSource={loadingPicture}
        resizeMode="contain"
        style={{ width: WIDTH, height }}
      />
    </Pressable>
  );
}
