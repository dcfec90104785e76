/*
 * Draws the heading of one colour at one price: mark, picture, name, price and summed quantity. It
 * holds no state; whether it is ticked or locked comes from outside, and a press anywhere on the
 * row reports through onRowPress.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import { Text } from '#/ui/Text';
import type { BatchColorGroup } from '../skuRows';
import { BatchPriceDiscount } from './BatchPriceDiscount';
import { type ShowImages, useBatchRowSettings } from './BatchRowSettings';
import { batchRowStyles } from './batchRowStyles';
import { ColorName, skuColumnStyles } from './ColorName';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  row: BatchColorGroup;
  checked: boolean;
  disabled: boolean;
  onRowPress: () => void;
  onImagePress: ShowImages;
}

export const BatchColorGroupRow = memo(function BatchColorGroupRow({
  row,
  checked,
  disabled,
  onRowPress,
  onImagePress,
}: Props) {
  const { look } = useBatchRowSettings();
  // The quantity is the bare sum of the group and not the carton text that single lines show:
  // cartons of 2, 2 and -1 give 3, whatever they contain. The text block is at least as high as
  // the picture, so that name and figures are centred beside it.
  return (
    <SelectableRow checked={checked} disabled={disabled} onPress={onRowPress} style={batchRowStyles.row}>
      <ProductPromotionBadge isPromotion={row.isPromotion} promotionKey={row.key} />
      <RowCheckCircle checked={checked} disabled={disabled} />
      <look.Picture picUrl={row.picUrl} isReturn={row.isReturn} onImagePress={onImagePress} />
      <View style={[batchRowStyles.text, batchRowStyles.besidePicture]}>
        <ColorName name={row.color_name} />
        <View style={batchRowStyles.figures}>
          <BatchPriceDiscount price={row.price} discount={row.discount} style={skuColumnStyles.price} />
          <Text style={[batchRowStyles.figure, skuColumnStyles.quantity]}>{String(row.quantity)}</Text>
        </View>
      </View>
    </SelectableRow>
  );
});
