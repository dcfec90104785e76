import { Dimensions, Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import { loadingPicture } from '#/assets/appPictures';

const window = Dimensions.get('window');

interface Props {
  image: ImageSourcePropType;
  text: string;
}

/** Fills an empty list or a failed page. Its caption follows the system's font size. */
export function EmptyFill({ image, text }: Props) {
  return (
    <View style={styles.block}>
      <Image source={image} resizeMode="contain" accessible={false} style={styles.picture} />
      <Text style={[styles.caption, image === loadingPicture && styles.below]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { height: window.height / 2, alignItems: 'center', justifyContent: 'center' },
  picture: { width: window.width * 0.7, height: window.width * 0.7, marginBottom: 16 },
  caption: { position: 'absolute', top: '70%', fontSize: 13, color: 'rgba(0, 0, 0, 0.45)' },
  /** This picture is filled to its edges; the others leave room for the caption. */
  below: { position: 'relative', top: 0 },
});
