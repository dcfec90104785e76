/*
 * Draws one screen-sized page of a picture pager, with an optional footer over the picture.
 * `usePageZoom` supplies the gesture for the page, the animated style for the picture and whether
 * it is zoomed. The footer stands outside the animated view, so it does not move with the picture,
 * and it lets touches through to the page.
 */
import FastImage from '@d11/react-native-fast-image';
import { useState } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { missingPicture } from '#/assets/appPictures';
import { Text } from '../Text';
import { normalColors } from '../theme';
import type { NormalizedImage } from './normalizeImage';
import { usePageZoom } from './usePageZoom';

/**
 * Read once when the module loads, so a later change of the window's size does not reach the
 * pages.
 */
const { width: SCREEN_WIDTH, height: SCREEN_HEIGHT } = Dimensions.get('window');

interface Props {
  image: NormalizedImage;
  index: number;
  currentIndex: number;
  tapToCloseEnabled: boolean;
  onRequestClose: () => void;
}

/** One page of the viewer. */
export function ImageItem({ image, index, currentIndex, tapToCloseEnabled, onRequestClose }: Props) {
  // Holds the source that failed and not just a flag. When the page gets another source the two no
  // longer match, so the new picture is tried without any reset. The comparison is by identity, so
  // an equal but newly built object counts as another source.
  const [failedSource, setFailedSource] = useState<NormalizedImage['source']>();
  const { gesture, pictureStyle, isZoomed } = usePageZoom({
    width: SCREEN_WIDTH,
    height: SCREEN_HEIGHT,
    isCurrent: index === currentIndex,
    tapToCloseEnabled,
    onRequestClose,
  });
  const { source, footer } = image;

  return (
    // A browser must know beforehand whose a drag is.
    <GestureDetector gesture={gesture} touchAction={isZoomed ? 'none' : 'pan-x'}>
      <View collapsable={false} style={styles.page}>
        <Animated.View style={[styles.picture, pictureStyle]}>
          <FastImage
            source={failedSource === source ? missingPicture : source}
            defaultSource={missingPicture}
            resizeMode="contain"
            onError={() => setFailedSource(source)}
            style={styles.picture}
          />
        </Animated.View>
        {footer ? (
          <View pointerEvents="none" style={styles.footer}>
            <View style={footer.containerStyle}>
              <Text style={[styles.footerText, footer.textStyle]}>{footer.text}</Text>
            </View>
          </View>
        ) : null}
      </View>
    </GestureDetector>
  );
}

const styles = StyleSheet.create({
  page: { width: SCREEN_WIDTH, height: SCREEN_HEIGHT, overflow: 'hidden' },
  picture: { width: '100%', height: '100%' },
  footer: { position: 'absolute', bottom: 84, left: 0, right: 0, alignItems: 'center' },
  footerText: { color: normalColors.white, fontSize: 16, textAlign: 'center' },
});
