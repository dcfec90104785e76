/*
 * Shows a row of pictures that scrolls sideways, and opens a viewer on the same list when one is
 * pressed. The only state is the index of the picture shown large.
 */
import FastImage from '@d11/react-native-fast-image';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { loadingPicture } from '#/assets/appPictures';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { Pressable } from '#/ui/Pressable';

/** Pictures side by side, each large after a press. */
export function OrderPictures({ urls }: { urls: readonly string[] }) {
  // Undefined means that the viewer is closed. The check below compares with undefined, not for
  // truth, since index 0 is the first picture.
  const [shown, setShown] = useState<number>();
  // Without pictures nothing is drawn, not even the padding. This stands after `useState` because
  // hooks must run in every render.
  if (urls.length === 0) return null;
  return (
    <>
      <ScrollView
        horizontal={true}
        keyboardShouldPersistTaps="handled"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.pictures}
      >
        {urls.map((url, at) => (
          <Pressable
            // biome-ignore lint/suspicious/noArrayIndexKey: two pictures may be the same file.
            key={at}
            accessibilityRole="imagebutton"
            accessibilityLabel={`图片 ${at + 1}`}
            onPress={() => setShown(urls.indexOf(url))}
          >
            <FastImage source={{ uri: url }} defaultSource={loadingPicture} style={styles.picture} />
          </Pressable>
        ))}
      </ScrollView>
      <ImageViewer
        visible={shown !== undefined}
        initialIndex={shown}
        images={urls}
        onClose={() => setShown(undefined)}
      />
    </>
  );
}

const styles = StyleSheet.create({
  pictures: { gap: 10, paddingVertical: 10, paddingHorizontal: 16 },
  picture: { width: 150, height: 150 },
});
