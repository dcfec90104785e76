/*
 * Shows a product picture in a fixed frame, with an optional tag for returned goods, and decides
 * who takes a press on it. Normally the image itself does and hands its address to the preview. If
 * there is no picture and the caller has a handler for that case, the whole frame becomes the
 * button. Whether there is a picture depends on the resolved address, not on the given value
 * alone.
 */
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfigLoaded } from '#/config/AppFixedConfigProvider';
import { ProductImage, resolveProductImageFileUrl } from '#/ui/image/ProductImage';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { IMAGE_GAP, IMAGE_SIZE, orderSelectedProductsStyles } from './selectedProductsStyles';

interface Props {
  picUrl?: string | null;
  isReturn?: boolean;
  /**
   * Gets a list of one address and the index 0.
   */
  onPreview?: (urls: string[], index: number) => void;
  /** Takes the press where there is no picture; else the placeholder opens by itself. */
  onPreviewPlaceholder?: () => void;
}

/** The picture at the start of a row, with the tag of returned goods. */
export function ProductImageButton({ picUrl, isReturn = false, onPreview, onPreviewPlaceholder }: Props) {
  // Asked on every render, before any return, because it runs hooks.
  const hasPicture = useHasPicture(picUrl);
  // Needs both the caller's handler and a missing picture; with a picture the handler is ignored.
  const pressesPlaceholder = onPreviewPlaceholder !== undefined && !hasPicture;
  // When the frame takes the press, the image gets no handler, so one press can't be claimed by
  // two.
  const content = (
    <>
      <ProductImage
        imageId={picUrl}
        style={styles.picture}
        onPress={onPreview && !pressesPlaceholder ? url => onPreview([url], 0) : undefined}
      />
      {isReturn && <ReturnTag />}
    </>
  );
  // Without a handler for the placeholder the frame is a plain view, and a press is left to the
  // image.
  if (!pressesPlaceholder) return <View style={styles.frame}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="product-image-preview"
      onPress={onPreviewPlaceholder}
      style={({ pressed }) => [styles.frame, pressed && orderSelectedProductsStyles.pressed]}
    >
      {content}
    </Pressable>
  );
}

/**
 * A value that resolves to an empty address counts as no picture, just as a missing one would.
 */
function useHasPicture(picUrl: string | null | undefined): boolean {
  // The address depends on the configuration too, which the compiler can't see.
  'use no memo';
  // The result is not used; the call is there so that the component follows the configuration the
  // address depends on.
  useAppFixedConfigLoaded();
  return resolveProductImageFileUrl(picUrl) !== '';
}

/** On the picture of what comes back. */
export function ReturnTag() {
  // Translations differ in length: a single character keeps size 12, while two or more get size 10
  // and tighter spacing to stay within the small tag.
  const text = useTranslate()('return_tag');
  return (
    <View pointerEvents="none" style={styles.tag}>
      <Text numberOfLines={1} style={[styles.tagText, text.length > 1 && styles.longTagText]}>
        {text}
      </Text>
    </View>
  );
}

/**
 * The frame clips what reaches past its rounded corners, and the tag lies within it at the bottom
 * right. The long text style must come after the normal one to override its size.
 */
const styles = StyleSheet.create({
  frame: {
    width: IMAGE_SIZE,
    height: IMAGE_SIZE,
    marginRight: IMAGE_GAP,
    borderRadius: 4,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.hairlineSeparator,
    overflow: 'hidden',
  },
  picture: { width: IMAGE_SIZE, height: IMAGE_SIZE },
  tag: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    minWidth: 15,
    height: 15,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: normalColors.warning,
    borderRadius: 2,
    backgroundColor: normalColors.white,
  },
  tagText: { fontSize: 12, lineHeight: 14, color: normalColors.warning },
  longTagText: { fontSize: 10, lineHeight: 12, letterSpacing: -0.2 },
});
