/*
 * Shows a supplier's name, with the local name after an arrow where the two differ.
 */
import { type StyleProp, StyleSheet, type TextStyle } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

interface Props {
  supplierName: string;
  /** What it is here; only told where it is called otherwise. */
  localName: string;
  style?: StyleProp<TextStyle>;
}

export function MappedName({ supplierName, localName, style }: Props) {
  // An empty local name counts as none. 'Red' and 'Rood' give 'Red → Rood'; 'Red' with 'Red', or
  // with '', gives 'Red' alone.
  const isRenamed = localName !== '' && localName !== supplierName;
  return (
    <Text numberOfLines={2} style={[styles.text, style]}>
      {isRenamed ? <Text style={styles.supplier}>{supplierName} → </Text> : supplierName}
      {isRenamed && localName}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  supplier: { color: normalColors.grayText },
});
