import type { FastImageProps } from '@d11/react-native-fast-image';
import { useState } from 'react';
import { Image, type ImageProps, StyleSheet, View, type ViewStyle } from 'react-native';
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
  const picture = browserSource(source);
  const placeholder = isLoaded ? undefined : (defaultSource as ImageProps['defaultSource']);
  const { uri } = picture as { uri?: string };
  if (uri && !onLoad && !onError) {
    // React Native's element draws itself anew for each picture, which a phone's list doesn't.
    const { style, resizeMode = 'cover' } = rest;
    return (
      <View style={[style as ViewStyle, styles.frame]}>
        {placeholder !== undefined && <Image source={placeholder} style={styles.picture} />}
        <img
          src={uri}
          alt=""
          decoding="async"
          draggable={false}
          onLoad={() => setLoaded(true)}
          style={{ position: 'absolute', width: '100%', height: '100%', objectFit: fits[resizeMode] }}
        />
      </View>
    );
  }
  return (
    <Image
      {...(rest as ImageProps)}
      source={picture}
      defaultSource={placeholder}
      onLoad={event => {
        setLoaded(true);
        onLoad?.(event as never);
      }}
      onError={() => onError?.({ nativeEvent: { error: 'The picture could not be loaded' } })}
    />
  );
}

const fits = { cover: 'cover', contain: 'contain', stretch: 'fill', center: 'none' } as const;

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  picture: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
});
