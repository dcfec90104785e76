/*
 * Draws the top of an order's detail: labelled lines for client, brand, requirements and product
 * number, with the pictures below. Lines without a value are left out, so the block shrinks with
 * the data.
 */
import { StyleSheet, View } from 'react-native';
import { useAppSettings } from '#/store/useAppStore';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { OrderPictures } from '../../yarn/OrderPictures';
import { productionPictureUrls } from '../../yarn/productionPictures';
import type { YarnProduction } from '../../yarn/yarnProduction';

/** For whom the order is, and what is made. */
export function DetailHeader({ order }: { order: YarnProduction }) {
  const settings = useAppSettings();
  // The labels also serve as React keys and must differ. `as const` keeps them as literal types,
  // so the comparison that places the urgent mark fails to compile if a label is renamed here
  // alone.
  const rows = [
    ['客户', order.client_name],
    ['品牌', order.brand_name],
    ['客户要求', order.brand_comments],
    ['产品号', order.product_no],
  ] as const;
  // At most one product picture, then the brand's: 3 and 2 of them make 3 in all. `slice` also
  // copes with an empty list.
  const pictures = [...order.product_pics.slice(0, 1), ...order.brand_pics];
  return (
    <View style={styles.header}>
      {rows.map(
        ([label, value]) =>
          value !== '' && (
            <View key={label} style={styles.row}>
              <Text style={styles.label}>{label}</Text>
              <Text style={styles.value}>{value}</Text>
              {label === '客户' && order.is_urgent && <Text style={styles.urgent}>加急</Text>}
            </View>
          ),
      )}
      <OrderPictures urls={productionPictureUrls(pictures, settings)} />
    </View>
  );
}

const styles = StyleSheet.create({
  header: { paddingTop: 8, backgroundColor: normalColors.white },
  row: { minHeight: 32, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 16 },
  label: { width: 72, fontSize: 15, color: normalColors.grayText },
  value: { flexShrink: 1, fontSize: 15, color: normalColors.emphasis },
  urgent: { fontSize: 14, fontWeight: 'bold', color: normalColors.danger },
});
