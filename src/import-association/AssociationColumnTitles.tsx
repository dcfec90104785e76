/*
 * Draws a row of two translated titles with a chevron between them, the supplier first and this
 * system second. It takes no props.
 */
import { StyleSheet, View } from 'react-native';
import { ChevronRightIcon } from '#/ui/icons/ChevronRightIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';

/** Says above the cards which side is whose. */
export function AssociationColumnTitles() {
  const t = useTranslate();
  return (
    <View style={styles.row}>
      <Text numberOfLines={1} style={styles.title}>
        {t('supplier2')}
      </Text>
      <ChevronRightIcon width={18} height={18} color={normalColors.themePrimary} />
      <Text numberOfLines={1} style={styles.title}>
        {t('instock_this_system')}
      </Text>
    </View>
  );
}

/**
 * Both titles have `flex: 1` and share the room equally, so the chevron stays in the middle
 * whatever the length of the translations; a title too long for its half is cut to one line.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    height: 40,
    paddingHorizontal: 15,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
  },
  title: { flex: 1, fontSize: 15, textAlign: 'center', color: normalColors.emphasis },
});
