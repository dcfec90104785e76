/*
 * Draws one size below its colour, indented by followRow, with its own mark, name and quantity. No
 * price is shown here, as the colour's row above carries it.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '#/ui/Text';
import type { BatchSize } from '../skuRows';
import { useBatchRowSettings } from './BatchRowSettings';
import { BatchSkuQuantity } from './BatchSkuQuantity';
import { batchRowStyles } from './batchRowStyles';
import { RowCheckCircle } from './RowCheckCircle';
import { SelectableRow } from './SelectableRow';

interface Props {
  row: BatchSize;
  checked: boolean;
  disabled: boolean;
  onRowPress: () => void;
}

export const BatchSizeRow = memo(function BatchSizeRow({ row, checked, disabled, onRowPress }: Props) {
  const { look } = useBatchRowSettings();
  // Each size but the last has a divider below it, and the first has one above as well, so two
  // neighbours never draw a double line.
  return (
    <SelectableRow
      checked={checked}
      disabled={disabled}
      onPress={onRowPress}
      style={[batchRowStyles.row, batchRowStyles.followRow, styles.row]}
    >
      <RowCheckCircle checked={checked} disabled={disabled} />
      <View style={[batchRowStyles.figures, styles.cell]}>
        {row.isFirstIndex && <look.Divider style={styles.top} />}
        <Text style={[batchRowStyles.grayFigure, styles.name]}>{row.size_name}</Text>
        <BatchSkuQuantity line={row} />
        {!row.isLastIndex && <look.Divider />}
      </View>
    </SelectableRow>
  );
});

/**
 * The style for the top divider also resets bottom, so that the line sits at the upper edge of the
 * cell.
 */
const styles = StyleSheet.create({
  row: { paddingRight: 11 },
  cell: { flex: 1 },
  name: { flexShrink: 1, paddingRight: 8 },
  top: { top: 0, bottom: 'auto' },
});
