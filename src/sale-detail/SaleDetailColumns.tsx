import type { ReactNode } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import { mantissaPicture } from '#/assets/appPictures';
import { amountDisplayText, PriceDiscount } from '#/order/selected-list/LineFigures';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailFigures, SaleDetailSize } from './buildSaleDetailRows';
import { useSaleDetailView } from './SaleDetailViewContext';

/** Price, quantity and money of a line, under the totals of its product. */
export function SaleDetailFigureColumns({ figures }: { figures: SaleDetailFigures }) {
  const { flags } = useSaleDetailView();
  return (
    <SaleDetailColumns
      first={
        <PriceDiscount
          priceText={figures.price}
          discountText={figures.discount && `-${figures.discount}%`}
          compareResult={figures.compare_result}
          showPrice={flags.price}
          showDiscount={flags.discount}
          showComparePrice={flags.showComparePrice && figures.needComparePrice}
        />
      }
      amounts={figures}
    />
  );
}

interface ColumnsProps {
  first: ReactNode;
  amounts: Pick<SaleDetailSize, 'quantity' | 'capability' | 'money' | 'mantissa'>;
}

export function SaleDetailColumns({ first, amounts }: ColumnsProps) {
  const { flags } = useSaleDetailView();
  const { quantity, capability, money, mantissa } = amounts;
  return (
    <View style={styles.columns}>
      <View style={styles.first}>{first}</View>
      <View style={styles.quantity}>
        {flags.mantissa && mantissa === '2' && <Image source={mantissaPicture} style={styles.openBox} />}
        <Text style={styles.figure}>{capability ? `${quantity} × ${capability}` : quantity}</Text>
      </View>
      {flags.money && (
        <View style={styles.money}>
          <Text numberOfLines={2} style={styles.figure}>
            {amountDisplayText(money)}
          </Text>
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', alignItems: 'center' },
  first: { width: '40%' },
  /** Without money beside it, it reaches to the edge. */
  quantity: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  openBox: { width: 20, height: 20, marginRight: 6 },
  money: { width: '30%', paddingLeft: 8 },
  figure: {
    flexShrink: 1,
    fontSize: 15,
    lineHeight: 18,
    textAlign: 'right',
    color: normalColors.emphasis,
  },
});
