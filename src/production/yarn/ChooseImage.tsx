/*
 * Shows the picked pictures as a row of tiles, with a tile in front for adding more while there is
 * room. The parent owns the list: each change goes out as a function from the current list to the
 * next, and only the open viewer and the running pick are kept here. Picking passes from the
 * source dialog through `pickImages`, which drops files that are too large and turns failures into
 * an empty list.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Alert, Dimensions, Image, ScrollView, StyleSheet, View } from 'react-native';
import { ImageViewer } from '#/ui/image/ImageViewer';
import { PickFailure, pickPictures } from '#/ui/image/pickPictures';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { exceedsImageSizeLimit, imageUri, type PickedImage, readPickedImages } from './pickedImages';

interface Props {
  images: readonly PickedImage[];
  /**
   * Takes an updater rather than a list, because picker and dialogs stay open for a while and the
   * list rendered before them may be outdated by then.
   */
  onChange: (change: (images: readonly PickedImage[]) => PickedImage[]) => void;
  /** In per cent. */
  quality?: number;
  /** How many tiles the window's width has to hold. */
  columns?: number;
  imageSize?: number;
  spacing?: number;
  maxCount?: number;
}

/** The most that one visit to the album brings. */
const ALBUM_LIMIT = 9;

/** Pictures from album and camera, to be sent with a form. */
export function ChooseImage({
  images,
  onChange,
  quality = 100,
  columns = 4,
  imageSize = 60,
  spacing = 8,
  maxCount = Number.POSITIVE_INFINITY,
}: Props) {
  const [isPicking, setPicking] = useState(false);
  // The state above only disables the button after the next render. The ref changes at once, so a
  // second call in between is stopped too.
  const isUnderWay = useRef(false);
  // Position of the picture in the viewer, `undefined` while it is closed. 0 is the first picture,
  // so test against `undefined`, not for truthiness.
  const [shown, setShown] = useState<number>();
  // Width left for one tile after margins and gaps. A window of 320 with 4 columns and a spacing
  // of 8 gives (320 - 32 - 24) / 4 = 66, so an `imageSize` of 80 shrinks to 66 while one of 60
  // stays.
  const room = (Dimensions.get('window').width - 32 - spacing * (columns - 1)) / columns;
  const size = Math.min(imageSize, room);
  const tile = [styles.tile, { width: size, height: size }];

  async function pick(source: 'camera' | 'album') {
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    setPicking(true);
    // With a `maxCount` of 12 and 5 pictures present, the album may bring min(9, 7) = 7. Without a
    // `maxCount` it is 9.
    const limit = source === 'camera' ? 1 : Math.min(ALBUM_LIMIT, maxCount - images.length);
    const added = await pickImages(source, limit, quality);
    // Cut again at `maxCount`, as the limit was worked out from the list before the picker opened.
    if (added.length > 0) onChange(current => [...current, ...added].slice(0, maxCount));
    // Reached after failures as well, since `pickImages` catches what the picker throws. Otherwise
    // the button would stay disabled.
    isUnderWay.current = false;
    setPicking(false);
  }

  function askForSource() {
    const sources = [
      { text: '取消', style: 'cancel' as const },
      { text: '从相册选择', onPress: () => void pick('album') },
      { text: '拍照', onPress: () => void pick('camera') },
    ];
    Alert.alert('选择图片', '请选择图片来源', sources, { cancelable: true });
  }

  function askToDelete(image: PickedImage) {
    // Compares the object, not its position, so the right picture goes even if the list has
    // shifted while the question was open.
    const remove = () => onChange(current => current.filter(other => other !== image));
    const answers = [
      { text: '取消', style: 'cancel' as const },
      { text: '删除', style: 'destructive' as const, onPress: remove },
    ];
    Alert.alert('确认删除', '确定要删除这张图片吗？', answers, { cancelable: true });
  }

  return (
    <ScrollView horizontal={true} showsHorizontalScrollIndicator={false} keyboardShouldPersistTaps="handled">
      <View style={[styles.tiles, { gap: spacing }]}>
        {images.length < maxCount && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="选择图片"
            disabled={isPicking}
            onPress={askForSource}
            style={[tile, styles.add]}
          >
            {isPicking ? <ActivityIndicator size="small" /> : <Text style={styles.plus}>+</Text>}
          </Pressable>
        )}
        {images.map((image, at) => (
          <View key={imageKey(image, at)}>
            <Pressable
              accessibilityRole="imagebutton"
              accessibilityLabel={`图片 ${at + 1}`}
              onPress={() => setShown(at)}
            >
              <Image source={{ uri: imageUri(image) }} style={tile} />
            </Pressable>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`删除图片 ${at + 1}`}
              hitSlop={8}
              onPress={() => askToDelete(image)}
              style={styles.badge}
            >
              <Text style={styles.cross}>×</Text>
            </Pressable>
          </View>
        ))}
      </View>
      <ImageViewer
        visible={shown !== undefined && images.length > 0}
        initialIndex={shown}
        images={images.map(imageUri)}
        onClose={() => setShown(undefined)}
      />
    </ScrollView>
  );
}

/** None where the user was told why, or has changed his mind. */
async function pickImages(
  source: 'camera' | 'album',
  limit: number,
  quality: number,
): Promise<PickedImage[]> {
  try {
    // Per cent become a fraction here: 80 is passed on as 0.8.
    const pictures = await pickPictures({ source, limit, quality: quality / 100, includeBase64: true });
    const fitting = pictures.filter(picture => !exceedsImageSizeLimit(picture));
    // Pictures within the limit are still added; the message only accounts for those left out.
    if (fitting.length < pictures.length) Alert.alert('提示', '图片大小不能超过 15MB');
    return readPickedImages(fitting);
  } catch (error) {
    // Cancelling is the user's choice and stays silent. Anything else is logged and told.
    if (!(error instanceof PickFailure) || error.code !== 'E_PICKER_CANCELLED') {
      console.error('ImagePicker error:', error);
      Alert.alert('错误', source === 'camera' ? '拍照失败，请重试' : '选择图片失败，请重试');
    }
    return [];
  }
}

/**
 * The position keeps keys distinct when two pictures have the same file name.
 */
function imageKey({ filename }: PickedImage, at: number): string {
  return `${at} ${filename}`;
}

const styles = StyleSheet.create({
  /** The badges reach beyond their pictures. */
  tiles: { flexDirection: 'row', paddingTop: 8, paddingRight: 8 },
  tile: { alignItems: 'center', justifyContent: 'center', borderRadius: 4 },
  add: { borderWidth: 1, borderStyle: 'dashed', borderColor: normalColors.placeholderGray },
  plus: { fontSize: 28, color: normalColors.grayText },
  badge: {
    position: 'absolute',
    top: -8,
    right: -8,
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: normalColors.danger,
  },
  cross: { fontSize: 16, lineHeight: 20, color: normalColors.white },
});
