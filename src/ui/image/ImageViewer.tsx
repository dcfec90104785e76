/*
 * Shows images in a full-screen modal that pages sideways. The inner component is mounted only
 * while `visible` is true, so each opening starts with fresh state. The list reports which page is
 * in view, and `currentIndex` carries that to the page indicator and back to the pages, which
 * compare it with their own index. Offsets are the index times the screen width, so a page must be
 * exactly that wide.
 */
import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Dimensions, Modal, StyleSheet, View, type ViewToken } from 'react-native';
import { FlatList, GestureHandlerRootView } from 'react-native-gesture-handler';
import { useTranslate } from '../language/useTranslate';
import { Pressable } from '../Pressable';
import { Text } from '../Text';
import { normalColors } from '../theme';
import { ImageItem } from './ImageItem';
import { type ImageViewerImage, type NormalizedImage, normalizeImage } from './normalizeImage';

const SCREEN_WIDTH = Dimensions.get('window').width;
/**
 * In milliseconds.
 */
const JUMP_DELAY = 100;

interface Props {
  images: readonly ImageViewerImage[];
  initialIndex?: number;
  visible: boolean;
  onClose: () => void;
  showPageIndicator?: boolean;
  showCloseButton?: boolean;
  tapToCloseEnabled?: boolean;
}

/** Pictures over the whole screen, one page each. */
export function ImageViewer({ visible, ...props }: Props) {
  return visible ? <OpenImageViewer {...props} /> : null;
}

/**
 * By default a tap closes the viewer exactly when there is no close button, so a caller who sets
 * neither still has a way out by touch.
 */
function OpenImageViewer({
  images,
  initialIndex = 0,
  onClose,
  showPageIndicator = true,
  showCloseButton = false,
  tapToCloseEnabled = !showCloseButton,
}: Omit<Props, 'visible'>) {
  const t = useTranslate();
  const pager = useRef<FlatList<NormalizedImage>>(null);
  const [currentIndex, setCurrentIndex] = useState(initialIndex);
  // The pages get this fixed function, while the modal and the close button take `onClose`
  // directly.
  const requestClose = useForwarder(onClose);
  const pictures = images.map(normalizeImage);

  // A new `initialIndex` while the viewer is open moves it to that page: index 2 on a screen 400
  // wide scrolls to 800. The cleanup cancels a jump still waiting, so after quick changes only the
  // last one runs, and none after closing.
  useEffect(() => {
    setCurrentIndex(initialIndex);
    const timer = setTimeout(() => {
      pager.current?.scrollToOffset({ offset: initialIndex * SCREEN_WIDTH, animated: false });
    }, JUMP_DELAY);
    return () => clearTimeout(timer);
  }, [initialIndex]);

  // The pager takes its listener once and for all.
  const [viewability] = useState(() => [
    {
      viewabilityConfig: { itemVisiblePercentThreshold: 50 },
      onViewableItemsChanged: ({ viewableItems }: { viewableItems: ViewToken[] }) => {
        // When no page passes the 50 percent threshold the list is empty, and the last index
        // stays.
        if (viewableItems.length > 0) setCurrentIndex(viewableItems[0]?.index ?? 0);
      },
    },
  ]);

  // The list's starting index is kept within the pictures: with three of them 5 becomes 2 and -1
  // becomes 0, and with none it is 0. `getItemLayout` lets the list start at a page whose
  // predecessors were never measured.
  return (
    <Modal transparent={true} animationType="fade" statusBarTranslucent={true} onRequestClose={onClose}>
      <GestureHandlerRootView testID="image-viewer" style={styles.window}>
        {showCloseButton && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            onPress={onClose}
            style={styles.closeButton}
          >
            <Text style={styles.closeSign}>✕</Text>
          </Pressable>
        )}
        <FlatList
          ref={pager}
          data={pictures}
          keyExtractor={(_, index) => String(index)}
          renderItem={({ item, index }) => (
            <ImageItem
              image={item}
              index={index}
              currentIndex={currentIndex}
              tapToCloseEnabled={tapToCloseEnabled}
              onRequestClose={requestClose}
            />
          )}
          extraData={currentIndex}
          getItemLayout={(_, index) => ({ length: SCREEN_WIDTH, offset: SCREEN_WIDTH * index, index })}
          initialScrollIndex={Math.max(0, Math.min(initialIndex, pictures.length - 1))}
          horizontal={true}
          pagingEnabled={true}
          showsHorizontalScrollIndicator={false}
          initialNumToRender={1}
          maxToRenderPerBatch={3}
          windowSize={3}
          removeClippedSubviews={!tapToCloseEnabled}
          viewabilityConfigCallbackPairs={viewability}
        />
        {showPageIndicator && pictures.length > 1 && (
          <View pointerEvents={tapToCloseEnabled ? 'none' : 'auto'} style={styles.indicator}>
            <Text style={styles.indicatorText}>{`${currentIndex + 1} / ${pictures.length}`}</Text>
          </View>
        )}
      </GestureHandlerRootView>
    </Modal>
  );
}

/** Never changes itself, so that a new handler of the owner redraws no page. */
function useForwarder(handler: () => void): () => void {
  const latest = useRef(handler);
  // Without a dependency list this runs after every render, so a call reaches the newest handler.
  useLayoutEffect(() => {
    latest.current = handler;
  });
  // `useState` runs the outer function once and keeps the inner one. With a single arrow it would
  // call the handler at once and keep its result.
  const [forward] = useState(() => () => latest.current());
  return forward;
}

/**
 * The close button comes before the list in the tree, so it needs its `zIndex` to lie above the
 * pages and receive presses.
 */
const styles = StyleSheet.create({
  window: { flex: 1, backgroundColor: normalColors.ink },
  closeButton: {
    position: 'absolute',
    top: 40,
    right: 20,
    zIndex: 10,
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
  },
  closeSign: { color: normalColors.white, fontSize: 24, fontWeight: 'bold' },
  indicator: {
    position: 'absolute',
    bottom: 40,
    alignSelf: 'center',
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 20,
    backgroundColor: 'rgba(0, 0, 0, 0.5)',
  },
  indicatorText: { color: normalColors.white, fontSize: 16, fontWeight: '600' },
});
