/*
 * Draws one product's cartons as a list of separately tickable lines next to a single picture. The
 * outer row flattens the lines of all its headers and works out for each whether it is ticked or
 * locked; BoxLine then gets plain booleans. A press goes back up through onToggleLine with the
 * cart key of that line.
 */
import { memo } from 'react';
import { View } from 'react-native';
import { ProductPromotionBadge } from '#/order/selected-list/ProductPromotionBadge';
import { distinctKeys, type Selection } from '../batchSelection';
import type { BatchBoxGroup, BatchBoxLine } from '../skuRows';
import { BatchPriceDiscount } from './BatchPriceDiscount';
import { type ShowImages, useBatchRowSettings } from './BatchRowSettings';
import { BatchSkuQuantity } from './BatchSkuQuantity';
import { batchRowStyles } from './batchRowStyles';
import { skuColumnStyles } from './ColorName';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  row: BatchBoxGroup;
  selectedSkuKeys: Selection;
  /**
   * A line whose key is in here is drawn as disabled and takes no press.
   */
  fundLockedSkuKeys: Selection;
  onToggleLine: (cartKey: string) => void;
  onImagePress: ShowImages;
}

/** All cartons of a product beside its one picture, each to be chosen by itself. */
export const BatchBoxGroupRow = memo(function BatchBoxGroupRow(props: Props) {
  const { row, selectedSkuKeys, fundLockedSkuKeys, onToggleLine, onImagePress } = props;
  const { look } = useBatchRowSettings();
  // The headers themselves are not drawn; their lines follow one another in header order.
  const lines = row.boxHeaders.flatMap(header => header.lines);
  // Read by position below, so cartKeys has to run in the same order as the flattened lines. Lines
  // may share a cart key, and React needs different ones among siblings: two times "sr_1" become
  // "sr_1" and "sr_1#1". Ticking still goes by the plain cart key, so such lines are ticked
  // together.
  const keys = distinctKeys(row.cartKeys);
  return (
    <View style={[batchRowStyles.row, { alignItems: 'flex-start' }]}>
      <ProductPromotionBadge isPromotion={row.isPromotion} promotionKey={row.key} />
      <look.Picture picUrl={row.picUrl} isReturn={row.isReturn} onImagePress={onImagePress} />
      <View style={batchRowStyles.text}>
        {lines.map((line, at) => (
          <BoxLine
            key={keys[at]}
            line={line}
            isLast={at === lines.length - 1}
            checked={selectedSkuKeys.has(line.cartKey)}
            disabled={fundLockedSkuKeys.has(line.cartKey)}
            onToggleLine={onToggleLine}
          />
        ))}
      </View>
    </View>
  );
});

interface BoxLineProps extends Pick<Props, 'onToggleLine'> {
  line: BatchBoxLine;
  isLast: boolean;
  checked: boolean;
  disabled: boolean;
}

/**
 * The sets change with a selection, which renders the outer row again, but a line whose own props
 * stayed the same is skipped. That is why the press handler is made in here and not passed in
 * ready-made.
 */
const BoxLine = memo(function BoxLine({ line, isLast, checked, disabled, onToggleLine }: BoxLineProps) {
  const { look } = useBatchRowSettings();
  return (
    <SelectableRow
      checked={checked}
      disabled={disabled}
      onPress={() => onToggleLine(line.cartKey)}
      style={batchRowStyles.figures}
    >
      <RowCheckCircle checked={checked} disabled={disabled} />
      <BatchPriceDiscount price={line.price} discount={line.discount} style={skuColumnStyles.price} />
      <BatchSkuQuantity line={line} />
      {!isLast && <look.Divider />}
    </SelectableRow>
  );
});
