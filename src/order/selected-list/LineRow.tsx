import { StyleSheet } from 'react-native';
import { LineFigures, SelectedQuantityText } from './LineFigures';
import { PressableRow } from './PressableRow';
import { SelectedProductsDivider } from './SelectedProductsDivider';
import { useSelectedProductsRow } from './SelectedProductsRowContext';
import { SwipeDeleteAction } from './SwipeDeleteAction';
import type { OrderSelectedProductLine } from './selectedProductsModel';
import { orderSelectedProductsStyles as shared } from './selectedProductsStyles';

interface Props {
  line: OrderSelectedProductLine;
  /** Stands alone beside its picture, whose row is swiped as a whole. */
  isSingle?: boolean;
  isLast: boolean;
  showMantissa?: boolean;
  /** Without it the line can't be pressed. */
  onPress?: () => void;
  canDelete?: boolean;
}

/** Price, quantity and amount of one line, beside the picture of its product or colour. */
export function LineRow({
  line,
  isSingle = false,
  isLast,
  showMantissa = true,
  onPress,
  canDelete = true,
}: Props) {
  const { onSkuDelete } = useSelectedProductsRow().actions;
  const row = (
    <PressableRow
      accessibilityLabel={`order-selected-product-sku-${line.key}`}
      onPress={onPress}
      style={[shared.separatorContainer, !isSingle && styles.line]}
    >
      <LineFigures
        price={line}
        quantity={<SelectedQuantityText line={line} showMantissa={showMantissa} />}
        amountText={line.amountText}
      />
      {!isLast && <SelectedProductsDivider />}
    </PressableRow>
  );
  if (isSingle || !canDelete) return row;
  return (
    <SwipeDeleteAction
      accessibilityLabel={`order-selected-product-sku-delete-${line.key}`}
      onDelete={onSkuDelete && (() => onSkuDelete(line.sourceItem))}
    >
      {row}
    </SwipeDeleteAction>
  );
}

const styles = StyleSheet.create({ line: { paddingVertical: 9 } });
