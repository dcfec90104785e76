/*
 * Draws the heading of a counted product: its number, a badge with the colleague who is counting
 * it, if one is named, and the titles of the two quantity columns. It takes two texts instead of
 * the whole group, because a group is a new object after each change to its tags, while equal
 * texts let the memo skip the drawing.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { StocktakingProductGroup } from './StocktakingProductGroup';

/** Stays at the top while its product scrolls. */
export const StocktakingProductHeader = memo(function StocktakingProductHeader({
  productNo,
  stocktakingOwnerName,
}: Pick<StocktakingProductGroup, 'productNo' | 'stocktakingOwnerName'>) {
  const t = useTranslate();
  // The badge hangs on the name alone: without one the product number may use the whole space left
  // of the columns.
  return (
    <View style={styles.row}>
      <View style={styles.product}>
        <Text
          numberOfLines={1}
          style={[styles.productNo, stocktakingOwnerName !== undefined && styles.besideOwner]}
        >
          {productNo}
        </Text>
        {stocktakingOwnerName !== undefined && (
          <Text numberOfLines={1} style={styles.owner}>
            {stocktakingOwnerName}
            {t('stocktaking_in_progress')}
          </Text>
        )}
      </View>
      <ColumnTitle text={t('stocktaking_before_after')} />
      <ColumnTitle text={t('difference')} />
    </View>
  );
});

/**
 * A long translation shrinks from 14 down to 9.8, the 0.7 below, before it is cut off.
 */
function ColumnTitle({ text }: { text: string }) {
  return (
    <View style={styles.column}>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.7} style={styles.title}>
        {text}
      </Text>
    </View>
  );
}

const ORANGE = '#FD8624';

/**
 * With a badge beside it, besideOwner comes later in the style list and overrides the number's
 * flexShrink. The number then keeps its width up to three quarters of the space, and the badge
 * gives way. The columns are fixed at 82 each, so titles stay in place whatever the product's name
 * needs.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 14,
    paddingVertical: 9,
    borderBottomWidth: 1,
    borderBottomColor: normalColors.white,
    backgroundColor: '#f2f2f2',
  },
  product: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 6 },
  productNo: { flexShrink: 1, fontSize: 16, color: normalColors.ink },
  besideOwner: { flexShrink: 0, maxWidth: '75%' },
  owner: {
    flexShrink: 1,
    paddingHorizontal: 4,
    fontSize: 11,
    lineHeight: 16,
    color: ORANGE,
    borderWidth: 1,
    borderColor: ORANGE,
    borderRadius: 3,
  },
  column: { width: 82, alignItems: 'flex-end' },
  title: { fontSize: 14, textAlign: 'center', color: '#888' },
});
