/*
 * Draws a product picture with its badges and decides what a press on it does. The address comes
 * from the image id, the size and the loaded configuration; an empty one stands for no picture.
 * With an address and a handler the press goes to the owner, otherwise it may open a viewer kept
 * in local state, and with neither the picture can't be pressed.
 */
import FastImage, { type ImageStyle, type ResizeMode } from '@d11/react-native-fast-image';
import { type ReactNode, useState } from 'react';
import {
  Image,
  type ImageSourcePropType,
  type ImageStyle as NativeImageStyle,
  type StyleProp,
  StyleSheet,
  View,
  type ViewStyle,
} from 'react-native';
import { loadingPicture, missingPicture } from '#/assets/appPictures';
import { useAppFixedConfigLoaded } from '#/config/AppFixedConfigProvider';
import { type ProductImageSize, resolveProductImageFileUrl } from '#/config/productImageUrls';
import { Pressable } from '../Pressable';
import { ImageViewer } from './ImageViewer';

export {
  productBigImageUrl,
  resolveProductImageBaseUrl,
  resolveProductImageFileUrl,
  resolveProductImageUrl,
  resolveProductImageUrlFromFixedConfig,
} from '#/config/productImageUrls';

export interface ProductImageBadge {
  /**
   * The React key of the badge, so it must be unique among the badges of one picture.
   */
  key: string;
  source: ImageSourcePropType;
  /** Any other place is the bottom right corner. */
  position?: string;
  containerStyle?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<NativeImageStyle>;
}

interface Props {
  imageId?: string | null;
  imageSize?: ProductImageSize;
  style?: StyleProp<ImageStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  resizeMode?: ResizeMode;
  badges?: ProductImageBadge[];
  /**
   * Gets the resolved address, and isn't called while that is empty.
   */
  onPress?: (url: string) => void;
  /**
   * Has no effect while there is both an address and an `onPress`, since the owner's handler comes
   * first.
   */
  previewEnabled?: boolean;
}

/** A product's picture in a list. Without a picture a press shows the placeholder large. */
export function ProductImage({
  imageId,
  imageSize = 'medium',
  style,
  containerStyle,
  resizeMode = 'cover',
  badges = [],
  onPress,
  previewEnabled = false,
}: Props) {
  // Shown only together with `hasPreview`: a viewer vanishes when a new render rules the preview
  // out, but this flag stays true until the viewer is closed.
  const [isPreviewOpen, setPreviewOpen] = useState(false);
  const url = useProductImageUrl(imageId ?? '', imageSize);
  const opensOwner = url !== '' && onPress !== undefined;
  // A handler without an address counts as a preview too, so the press still does something: it
  // shows the placeholder.
  const hasPreview = previewEnabled || (url === '' && onPress !== undefined);

  const content = (
    <>
      <FastImage
        source={url ? { uri: url, priority: 'low' } : missingPicture}
        defaultSource={loadingPicture}
        resizeMode={resizeMode}
        style={style}
      />
      {badges.map(badge => (
        <View key={badge.key} style={[styles.badge, cornerOf(badge.position), badge.containerStyle]}>
          <Image source={badge.source} style={[styles.badgeImage, badge.imageStyle]} />
        </View>
      ))}
    </>
  );
  return (
    <>
      <Frame
        style={containerStyle}
        onPress={opensOwner ? () => onPress(url) : hasPreview ? () => setPreviewOpen(true) : undefined}
      >
        {content}
      </Frame>
      {isPreviewOpen && hasPreview && (
        <ImageViewer
          visible={true}
          images={[url || missingPicture]}
          showPageIndicator={false}
          onClose={() => setPreviewOpen(false)}
        />
      )}
    </>
  );
}

function useProductImageUrl(imageId: string, size: ProductImageSize): string {
  // The address depends on the configuration too, which the compiler can't see.
  'use no memo';
  // The result isn't needed. The call stands here for the render it can bring about, after which
  // the address is resolved anew.
  useAppFixedConfigLoaded();
  return resolveProductImageFileUrl(imageId, { size });
}

interface FrameProps {
  style?: StyleProp<ViewStyle>;
  onPress?: () => void;
  children: ReactNode;
}

function Frame({ style, onPress, children }: FrameProps) {
  // Without a handler there is no button role either. Passing from one branch to the other changes
  // the element type, so React mounts the children afresh.
  if (!onPress) return <View style={style}>{children}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="product-image-preview"
      onPress={onPress}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {children}
    </Pressable>
  );
}

/**
 * Each axis is decided by itself: 'topRight' gives { top: 1, right: 1 }, and undefined falls
 * through both tests to { bottom: 1, right: 1 }.
 */
function cornerOf(position: string | undefined): ViewStyle {
  const isTop = position === 'topLeft' || position === 'topRight';
  const isLeft = position === 'topLeft' || position === 'bottomLeft';
  return { [isTop ? 'top' : 'bottom']: 1, [isLeft ? 'left' : 'right']: 1 };
}

const styles = StyleSheet.create({
  pressed: { opacity: 0.75 },
  badge: { position: 'absolute' },
  badgeImage: { width: 18, height: 18 },
});
