/*
 * Draws a single cart line under its colour, for pieces and for cartons. Both exported rows hand
 * their props to ColorLine and differ only in where they put the check mark. Whether the line is
 * the first of its colour decides the rest of the layout: the first has picture and name, the
 * others are indented to stand below its text.
 */
import { memo, type ReactNode } from 'react';
import { View } from 'react-native';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import type { BatchColorLine } from '../skuRows';
import { BatchPriceDiscount } from './BatchPriceDiscount';
import { type ShowImages, useBatchRowSettings } from './BatchRowSettings';
import { BatchSkuQuantity } from './BatchSkuQuantity';
import { batchRowStyles } from './batchRowStyles';
import { ColorName, skuColumnStyles } from './ColorName';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  row: BatchColorLine;
  checked: boolean;
  disabled: boolean;
  onRowPress: () => void;
  onImagePress: ShowImages;
}

/** A line of a colour that has no sizes. The first of the colour shows its picture and name. */
export const BatchColorLineRow = memo(function BatchColorLineRow(props: Props) {
  // At the start the mark of a first line stands before the picture, and that of a later line at
  // the indent.
  const mark = <RowCheckCircle checked={props.checked} disabled={props.disabled} />;
  return <ColorLine {...props} markAtStart={mark} />;
});

/** The same in cartons: beside prices the marks of all rows stand in one column. */
export const BatchBoxSpecRow = memo(function BatchBoxSpecRow(props: Props) {
  const { showPrice, showDiscount } = useBatchRowSettings();
  const mark = <RowCheckCircle checked={props.checked} disabled={props.disabled} />;
  // The settings decide and not the row's own discount, so that a row without a discount keeps its
  // mark in the same place as its neighbours.
  return showPrice || showDiscount ? (
    <ColorLine {...props} markAtPrice={mark} />
  ) : (
    <ColorLine {...props} markAtStart={mark} />
  );
});

/**
 * The callers give exactly one of the two marks; the other slot stays undefined and draws nothing.
 */
interface ColorLineProps extends Props {
  markAtStart?: ReactNode;
  markAtPrice?: ReactNode;
}

function ColorLine({
  row,
  checked,
  disabled,
  onRowPress,
  onImagePress,
  markAtStart,
  markAtPrice,
}: ColorLineProps) {
  const { look } = useBatchRowSettings();
  const { isFirstInColor } = row;
  // followRow has to come after row in the list, because it overrides that style's padding.
  // Without picture and name a later line is only as high as its figures. The divider is left out
  // on the last line, where the product ends.
  return (
    <SelectableRow
      checked={checked}
      disabled={disabled}
      onPress={onRowPress}
      style={[batchRowStyles.row, !isFirstInColor && batchRowStyles.followRow]}
    >
      <ProductPromotionBadge isPromotion={row.isPromotion} promotionKey={row.key} />
      {markAtStart}
      {isFirstInColor && (
        <look.Picture picUrl={row.picUrl} isReturn={row.isReturn} onImagePress={onImagePress} />
      )}
      <View style={[batchRowStyles.text, isFirstInColor && batchRowStyles.besidePicture]}>
        {isFirstInColor && <ColorName name={row.color_name} />}
        <View style={batchRowStyles.figures}>
          {markAtPrice}
          <BatchPriceDiscount price={row.price} discount={row.discount} style={skuColumnStyles.price} />
          <BatchSkuQuantity line={row} />
        </View>
        {!row.isLastIndex && <look.Divider />}
      </View>
    </SelectableRow>
  );
}
