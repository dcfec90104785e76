/*
 * Lays a line out in columns: a first one that differs, then quantity, then money if the flags
 * show it. The figures of a line put their price in the first column, a size its name; both leave
 * the rest to the same Columns, so their numbers stand beneath each other. Which parts appear is
 * read from the context, not passed in.
 */
import type { ReactNode } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { mantissaPicture } from '#/assets/appPictures';
import { amountDisplayText, PriceDiscount } from '#/order/selected-list/LineFigures';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { SaleDetailFigures, SaleDetailSize } from './buildSaleDetailRows';
import { useSaleDetailView } from './SaleDetailViewContext';

interface FiguresProps {
  figures: SaleDetailFigures;
  style?: StyleProp<ViewStyle>;
}

/** Price, quantity and money of a line, under the totals of its product. */
export function SaleDetailFigureColumns({ figures, style }: FiguresProps) {
  // A comparing price needs both the flag and the line's own needComparePrice. A discount of 10
  // reads -10%, and without a discount no text is made.
  const { flags } = useSaleDetailView();
  return (
    <Columns amounts={figures} style={style}>
      <View style={styles.first}>
        <PriceDiscount
          priceText={figures.price}
          discountText={figures.discount && `-${figures.discount}%`}
          compareResult={figures.compare_result}
          showPrice={flags.price}
          showDiscount={flags.discount}
          showComparePrice={flags.showComparePrice && figures.needComparePrice}
        />
      </View>
    </Columns>
  );
}

interface SizeProps {
  size: SaleDetailSize;
  style: StyleProp<ViewStyle>;
}

export function SaleDetailSizeColumns({ size, style }: SizeProps) {
  return (
    <Columns amounts={size} style={style}>
      <Text style={[styles.first, styles.sizeName]}>{size.size_name}</Text>
    </Columns>
  );
}

interface ColumnsProps {
  /**
   * Just the four fields that a line's figures and a size have in common, so either can be handed
   * over whole.
   */
  amounts: Pick<SaleDetailSize, 'quantity' | 'capability' | 'money' | 'mantissa'>;
  style?: StyleProp<ViewStyle>;
  /** The first column. */
  children: ReactNode;
}

/** As few views as can be: a flying list draws many of these in each frame. */
function Columns({ amounts, style, children }: ColumnsProps) {
  const { flags } = useSaleDetailView();
  const { quantity, capability, money, mantissa } = amounts;
  // A quantity of 5 with a capability of 12 reads 5 × 12; an empty or zero capability leaves the 5
  // alone. The picture beside it needs the flag and a mantissa that is the text '2', not the
  // number.
  const quantityText = capability ? `${quantity} × ${capability}` : quantity;
  return (
    <View style={[styles.columns, style]}>
      {children}
      {flags.mantissa && mantissa === '2' ? (
        <View style={[styles.quantity, styles.besideBox]}>
          <Image source={mantissaPicture} style={styles.openBox} />
          <Text style={[styles.figure, styles.besideBoxText]}>{quantityText}</Text>
        </View>
      ) : (
        <Text style={[styles.figure, styles.quantity]}>{quantityText}</Text>
      )}
      {flags.money && (
        <Text numberOfLines={2} style={[styles.figure, styles.money]}>
          {amountDisplayText(money)}
        </Text>
      )}
    </View>
  );
}

/**
 * The first column takes 40% and money 30%, which leaves 30% for the quantity, or 60% without
 * money.
 */
const styles = StyleSheet.create({
  columns: { flexDirection: 'row', alignItems: 'center' },
  first: { width: '40%' },
  /** Without money beside it, it reaches to the edge. */
  quantity: { flex: 1 },
  besideBox: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  besideBoxText: { flexShrink: 1 },
  openBox: { width: 20, height: 20, marginRight: 6 },
  money: { width: '30%', paddingLeft: 8 },
  figure: { fontSize: 15, lineHeight: 18, textAlign: 'right', color: normalColors.emphasis },
  sizeName: { fontSize: 15, lineHeight: 18, color: normalColors.grayText },
});
