/*
 * Shows a name on one line, followed by an arrow and its counterpart where there is one.
 */
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';

interface Props {
  source: string;
  /** What it stands for here. */
  target?: string;
}

export function AssociationMappingText({ source, target }: Props) {
  // A target that trims to nothing counts as none: the source then stands alone, in the emphasised
  // style that a target would have.
  if (trimmedText(target) === '') {
    return (
      <Text numberOfLines={1} style={[styles.text, styles.target]}>
        {source}
      </Text>
    );
  }
  return (
    <View style={styles.line}>
      <Text numberOfLines={1} style={[styles.text, styles.source]}>
        {source}
      </Text>
      <Text style={[styles.text, styles.arrow]}> → </Text>
      <Text numberOfLines={1} style={[styles.text, styles.target]}>
        {target}
      </Text>
    </View>
  );
}

/**
 * The source's cap of 46% leaves room for the target, which takes what remains.
 */
const styles = StyleSheet.create({
  line: { flex: 1, flexDirection: 'row', alignItems: 'center' },
  text: { fontSize: 16 },
  source: { maxWidth: '46%', color: normalColors.grayText },
  arrow: { color: normalColors.grayText },
  target: { flex: 1, color: normalColors.emphasis },
});
