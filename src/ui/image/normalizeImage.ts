import type { Source } from '@d11/react-native-fast-image';
import type { StyleProp, TextStyle, ViewStyle } from 'react-native';

export interface ImageCaption {
  text: string;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

/** An address, a picture shipped with the app, or a source of the image loader, perhaps with a caption. */
export type ImageViewerImage = string | number | (Source & { footer?: ImageCaption });

export interface NormalizedImage {
  source: number | Source;
  footer?: ImageCaption;
}

export function normalizeImage(image: ImageViewerImage): NormalizedImage {
  if (typeof image === 'number') return { source: image };
  if (typeof image === 'string') return { source: keptSource({ uri: image }) };
  const { footer, ...source } = image;
  return { source: keptSource(source), ...(footer && { footer }) };
}

function keptSource(source: Source): Source {
  return { priority: 'high', cache: 'immutable', ...source };
}
