/*
 * Draws one product as one row of the tab "by product". The row fills the slots of ProductColumns
 * with title, price and quantity, and that component decides whether the price slot is shown at
 * all. Widths and the treatment of long quantities come from the look in the settings.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import { Text } from '#/ui/Text';
import type { BatchProductLine } from '../BatchCartLine';
import { BatchPriceDiscount } from './BatchPriceDiscount';
import { type ShowImages, useBatchRowSettings } from './BatchRowSettings';
import { batchRowStyles } from './batchRowStyles';
import { ProductColumns, productColumnStyles } from './ProductColumns';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  line: BatchProductLine;
  checked: boolean;
  disabled: boolean;
  onToggle: () => void;
  onImagePress: ShowImages;
}

export const BatchProductLineRow = memo(function BatchProductLineRow({
  line,
  checked,
  disabled,
  onToggle,
  onImagePress,
}: Props) {
  const { look, showWarehouse } = useBatchRowSettings();
  // The promotion badge shares a view with the picture, so it is placed in relation to the picture
  // and not to the whole row. isPromotion is compared with true because a line may lack it. The
  // price keeps its space even when it is empty: where only discounts are shown, a product without
  // one would otherwise have its quantity out of line with the rest. A look that shrinks
  // quantities holds them to one line and makes the type smaller; otherwise a long one wraps.
  return (
    <SelectableRow checked={checked} disabled={disabled} onPress={onToggle} style={batchRowStyles.row}>
      <RowCheckCircle checked={checked} disabled={disabled} />
      <View>
        <look.Picture picUrl={line.picUrl} isReturn={line.isReturn} onImagePress={onImagePress} />
        <ProductPromotionBadge isPromotion={line.isPromotion === true} promotionKey={line.id} />
      </View>
      <ProductColumns
        number={
          <look.ProductTitle
            productNo={line.product_no}
            warehouseName={showWarehouse ? (line.w_name ?? '') : ''}
          />
        }
        price={
          <BatchPriceDiscount
            price={line.price}
            discount={line.discount}
            reserveSpace={true}
            style={productColumnStyles.price}
            priceStyle={styles.price}
          />
        }
        quantity={
          <Text
            numberOfLines={look.shrinksQuantity ? 1 : undefined}
            adjustsFontSizeToFit={look.shrinksQuantity}
            style={[batchRowStyles.grayFigure, styles.quantity]}
          >
            {String(line.quantity)}
          </Text>
        }
      />
      <look.Divider under="product" />
    </SelectableRow>
  );
});

const styles = StyleSheet.create({
  price: { textAlign: 'center' },
  quantity: { textAlign: 'right' },
});
