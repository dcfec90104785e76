/*
 * Draws one size as a pressable row that can be swiped to delete. The line brings finished texts,
 * while the handlers come from the shared row context and receive the line's source item, not the
 * display record. Being memoized, the row relies on unchanged lines staying the same objects.
 */
import { memo } from 'react';
import { StyleSheet } from 'react-native';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { FigureColumns, SelectedQuantityText } from './LineFigures';
import { PressableRow } from './PressableRow';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { SwipeDeleteAction } from './SwipeDeleteAction';
import type { OrderSelectedProductLine } from './selectedProductsModel';
import { orderSelectedProductsStyles as shared, TEXT_INDENT } from './selectedProductsStyles';

interface Props {
  line: OrderSelectedProductLine;
  /**
   * True for the row that ends its product: the divider then keeps its own style instead of the
   * one for a line under the text.
   */
  fullWidthBottomDivider: boolean;
}

/** One size under its colour. */
export const SizeRow = memo(function SizeRow({ line, fullWidthBottomDivider }: Props) {
  // Either handler may be missing. The && then passes undefined on, and without a delete handler
  // the swipe wrapper returns its children bare.
  const { onSkuPress, onSkuDelete } = useSelectedProductsRow().actions;
  return (
    <SwipeDeleteAction
      accessibilityLabel={`order-selected-product-sku-delete-${line.key}`}
      onDelete={onSkuDelete && (() => onSkuDelete(line.sourceItem))}
    >
      <PressableRow
        accessibilityLabel={`order-selected-product-sku-${line.key}`}
        onPress={onSkuPress && (() => onSkuPress(line.sourceItem))}
        style={[shared.separatorContainer, styles.row]}
      >
        <FigureColumns
          first={<Text style={styles.name}>{line.sizeName}</Text>}
          quantity={<SelectedQuantityText line={line} showMantissa={true} />}
          amountText={line.amountText}
        />
        <SelectedProductsDivider style={fullWidthBottomDivider ? null : shared.dividerUnderText} />
      </PressableRow>
    </SwipeDeleteAction>
  );
});

const styles = StyleSheet.create({
  row: { paddingLeft: TEXT_INDENT, paddingRight: 11, paddingVertical: 9 },
  name: { fontSize: 15, lineHeight: 18, color: normalColors.grayText },
});
