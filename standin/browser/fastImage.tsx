import type { FastImageProps } from '@d11/react-native-fast-image';
import { useState } from 'react';
import { Image, type ImageProps } from 'react-native';
import { phoneFile } from '../host/phoneFiles';

const fileAddresses = new WeakMap<Blob, string>();

/** The browser finds the phone's own files under addresses of its own. */
function browserSource(source: FastImageProps['source']): ImageProps['source'] {
  const uri = typeof source === 'object' && source !== null ? (source as { uri?: string }).uri : undefined;
  const file = uri ? phoneFile(uri) : undefined;
  if (!file) return source as ImageProps['source'];
  const address = fileAddresses.get(file) ?? URL.createObjectURL(file);
  fileAddresses.set(file, address);
  return { uri: address };
}

/** Plays the phone's image loader: the browser keeps pictures by itself. */
export default function FastImage({ source, defaultSource, onLoad, onError, ...rest }: FastImageProps) {
  const [isLoaded, setLoaded] = useState(false);
  return (
    <Image
      {...(rest as ImageProps)}
      source={browserSource(source)}
      defaultSource={isLoaded ? undefined : (defaultSource as ImageProps['defaultSource'])}
      onLoad={event => {
        setLoaded(true);
        onLoad?.(event as never);
      }}
      onError={() => onError?.({ nativeEvent: { error: 'The picture could not be loaded' } })}
    />
  );
}
