import type { FastImageProps } from '@d11/react-native-fast-image';
import type { SyntheticEvent } from 'react';
import { Image, StyleSheet } from 'react-native';
import { unstable_createElement as createElement } from 'react-native-web';
import { phoneFile } from '../host/phoneFiles';

type Source = FastImageProps['source'] | FastImageProps['defaultSource'];

const fileAddresses = new WeakMap<Blob, string>();
const fits = { cover: 'cover', contain: 'contain', stretch: 'fill', center: 'scale-down' };

/** The browser finds the phone's own files under addresses of its own. */
function addressOf(source: Source): string | undefined {
  if (typeof source === 'number') return Image.resolveAssetSource(source).uri;
  const uri = (source as { uri?: string } | undefined)?.uri;
  const file = uri ? phoneFile(uri) : undefined;
  if (!file) return uri;
  const address = fileAddresses.get(file) ?? URL.createObjectURL(file);
  fileAddresses.set(file, address);
  return address;
}

/**
 * Plays the phone's image loader: the browser keeps pictures by itself. Like there, the app draws nothing anew when a
 * picture has come, which react-native-web's own images do several times for each row of a flying list.
 */
export default function FastImage({ source, ...rest }: FastImageProps) {
  const address = addressOf(source);
  // A row's next picture mustn't begin as the last one.
  return <Picture key={address} address={address} {...rest} />;
}

interface Props extends Omit<FastImageProps, 'source'> {
  address: string | undefined;
}

function Picture({ address, defaultSource, resizeMode = 'cover', style, onError }: Props) {
  const meanwhile = addressOf(defaultSource);
  const background = meanwhile && {
    backgroundImage: `url("${meanwhile}")`,
    backgroundSize: fits[resizeMode],
  };
  return createElement('img', {
    src: address,
    alt: '',
    draggable: false,
    style: [styles.picture, { objectFit: fits[resizeMode] }, background, style],
    onLoad({ currentTarget }: SyntheticEvent<HTMLImageElement>) {
      currentTarget.style.backgroundImage = 'none';
    },
    onError({ currentTarget }: SyntheticEvent<HTMLImageElement>) {
      if (meanwhile && currentTarget.getAttribute('src') !== meanwhile) currentTarget.src = meanwhile;
      onError?.({ nativeEvent: { error: 'The picture could not be loaded' } });
    },
  });
}

const styles = StyleSheet.create({
  picture: { boxSizing: 'border-box', flexShrink: 0, minWidth: 0, minHeight: 0 },
});
