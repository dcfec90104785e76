import type { FastImageProps } from '@d11/react-native-fast-image';
import { useState } from 'react';
import { Image, type ImageProps } from 'react-native';

/** Plays the phone's image loader: the browser keeps pictures by itself. */
export default function FastImage({ source, defaultSource, onLoad, onError, ...rest }: FastImageProps) {
  const [isLoaded, setLoaded] = useState(false);
  return (
    <Image
      {...(rest as ImageProps)}
      source={source as ImageProps['source']}
      defaultSource={isLoaded ? undefined : (defaultSource as ImageProps['defaultSource'])}
      onLoad={event => {
        setLoaded(true);
        onLoad?.(event as never);
      }}
      onError={() => onError?.({ nativeEvent: { error: 'The picture could not be loaded' } })}
    />
  );
}
