/*
 * Shows the totals of a scanned order as one row of cells: SKUs, products, quantity and, where
 * permitted, money. The factory class and the configuration in the app store select a mode, which
 * supplies the label of the product count and the quantity text. The same configuration decides
 * whether the money cell appears and with how many decimals. Without totals the counts read 0.
 */
import { StyleSheet, View } from 'react-native';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { useAppStore } from '#/store/useAppStore';
import { useTranslate } from '#/ui/language/useTranslate';
import { usePortalBottomInset } from '#/ui/portal/OverlayPortal';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { formatNumberToEn } from '#/utils/numberText';
import type { ScannedTotals } from '../scannedSaleOrder';
import { moneyDecimals, type StorageFormat, skuDisplayPermissions } from './newInstockSettings';

interface Props {
  totals: ScannedTotals | undefined;
  factoryClassId: FactoryClassId;
  storageFormat: StorageFormat;
  currencySymbol: string;
}

/** The sums of the supplier's order; nothing on this screen changes them. */
export function SummaryBar({ totals, factoryClassId, storageFormat, currencySymbol }: Props) {
  const t = useTranslate();
  const configuration = useAppStore(state => state.fixConfiguration);
  const paddingBottom = usePortalBottomInset();
  const mode = getInstockModeConfig(factoryClassId, configuration);
  const { purchaseMoney } = skuDisplayPermissions(configuration, mode.showSize);
  // dml_discount_money is shown exactly as it comes. Only null or undefined falls back to
  // discount_money with the configured decimals; an empty string would be kept.
  const amount =
    totals?.dml_discount_money ?? formatNumberToEn(totals?.discount_money, moneyDecimals(configuration));
  return (
    <View style={[styles.bar, { paddingBottom }]}>
      <SummaryItem label="SKU" value={String(totals?.sku_qn ?? 0)} />
      <SummaryItem label={t(mode.productCountLabelKey)} value={String(totals?.product_qn ?? 0)} />
      <SummaryItem label={t('total_qty')} value={mode.getSummaryQuantity(totals, storageFormat) ?? '0'} />
      {purchaseMoney && <SummaryItem label={t('aggregate amount')} value={`${currencySymbol}${amount}`} />}
    </View>
  );
}

/**
 * Equal flex shares the width evenly, whether there are three cells or four. A long label is cut
 * off, whereas a long value first shrinks to as little as 0.6 of its size, from 15 to 9, so that
 * its digits stay readable.
 */
function SummaryItem({ label, value }: { label: string; value: string }) {
  return (
    <View style={styles.item}>
      <Text numberOfLines={1} style={styles.label}>
        {label}
      </Text>
      <Text numberOfLines={1} adjustsFontSizeToFit={true} minimumFontScale={0.6} style={styles.value}>
        {value}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', backgroundColor: normalColors.themePrimary },
  item: {
    flex: 1,
    minHeight: 56,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderLeftWidth: StyleSheet.hairlineWidth,
    borderLeftColor: normalColors.white,
  },
  label: { fontSize: 13, color: normalColors.white },
  value: { fontSize: 15, color: normalColors.white },
});
