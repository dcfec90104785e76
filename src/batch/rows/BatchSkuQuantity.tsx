/*
 * Shows the quantity text of a line at the right, with a picture of an open box before it where
 * the settings and the line ask for one. For a split carton the text is cut in two, so that the
 * number of pieces can have its own colour.
 */
import { Image, StyleSheet, View } from 'react-native';
import { mantissaPicture } from '#/assets/appPictures';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { useBatchRowSettings } from './BatchRowSettings';
import { batchRowStyles } from './batchRowStyles';

interface Props {
  line: { displayQuantity: string; isCartonSplit: boolean; mantissa: string };
}

/**
 * Has to match, spaces included, the separator inside displayQuantity; otherwise nothing is
 * highlighted.
 */
const TIMES = ' × ';

/** A line's quantity; the pieces of an opened carton stand out, being not the product's usual ones. */
export function BatchSkuQuantity({ line }: Props) {
  const { showMantissa } = useBatchRowSettings();
  const { displayQuantity, isCartonSplit, mantissa } = line;
  // "2 × 12" gives "12", and the slice below leaves "2 × " for the plain part. Without the
  // separator this is undefined and the text is shown whole.
  const pieces = isCartonSplit ? displayQuantity.split(TIMES)[1] : undefined;
  return (
    <View style={styles.column}>
      {showMantissa && mantissa === '2' && <Image source={mantissaPicture} style={styles.openBox} />}
      <Text style={[batchRowStyles.figure, styles.text]}>
        {pieces === undefined ? displayQuantity : displayQuantity.slice(0, -pieces.length)}
        {pieces !== undefined && <Text style={styles.pieces}>{pieces}</Text>}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  column: {
    flex: 1,
    minWidth: '30%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  openBox: { width: 20, height: 20, marginRight: 6 },
  text: { flexShrink: 1 },
  pieces: { fontWeight: '500', color: normalColors.warning },
});
