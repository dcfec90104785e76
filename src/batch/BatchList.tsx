/*
 * Draws one tab of batch rows in a recycling list and hands each row to the component for its
 * kind. A row sets its own keys against the selection from context and against the locked keys
 * from props, and so gets its checked and disabled state. A press goes back up as keys through
 * onToggle; nothing chosen is stored here. The list must stand inside a BatchSelectionContext
 * provider, or its rows see only the default selection.
 */
import { FlashList, type FlashListRef } from '@shopify/flash-list';
import { createContext, type Ref, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { HEADER_HORIZONTAL_PADDING } from '#/ui/header/navigationHeader';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import {
  type BatchRow,
  distinctKeys,
  isEverySelected,
  isLocked,
  isProductLine,
  nothingSelected,
  rowKey,
  type Selection,
  selectionKeysOf,
} from './batchSelection';
import { BatchBoxGroupRow } from './rows/BatchBoxGroupRow';
import { BatchColorGroupRow } from './rows/BatchColorGroupRow';
import { BatchBoxSpecRow, BatchColorLineRow } from './rows/BatchColorLineRow';
import { BatchProductHeaderRow } from './rows/BatchProductHeaderRow';
import { BatchProductLineRow } from './rows/BatchProductLineRow';
import { type ShowImages, useBatchRowSettings } from './rows/BatchRowSettings';
import { BatchSizeRow } from './rows/BatchSizeRow';
import { FOLLOW_INDENT, MARK_GAP, MARK_SIZE } from './rows/batchRowStyles';
import { ProductColumns, productColumnStyles } from './rows/ProductColumns';

/** Rows follow it by themselves: the list with its measuring would take longer than they do. */
export const BatchSelectionContext = createContext<Selection>(nothingSelected);

/**
 * What a row needs besides its data. BatchList gathers it with a rest spread, so a field added
 * here reaches BatchListRow without further wiring.
 */
interface Choosing {
  locked: Selection;
  onToggle: (keys: readonly string[]) => void;
  onImagePress: ShowImages;
}

interface Props extends Choosing {
  ref: Ref<FlashListRef<BatchRow>>;
  rows: readonly BatchRow[];
  /** Pixels that the list is drawn ahead. */
  drawDistance: number;
  /** Kept free for what lies over the list's end. */
  bottomSpace: number;
  /**
   * Gets the vertical offset of the content, about once per 16 ms at most while the list moves.
   */
  onScroll: (offset: number) => void;
}

/** The rows of one tab, of which only those in sight are drawn. */
export function BatchList(props: Props) {
  const { ref, rows, drawDistance, bottomSpace, onScroll, ...choosing } = props;
  // Keys are worked out for the whole list at once and looked up by index, so they must come from
  // the same array that is passed as data. The fallback to rowKey covers an index outside that
  // array.
  const keys = distinctKeys(rows.map(rowKey));
  return (
    <FlashList<BatchRow>
      ref={ref}
      data={rows}
      renderItem={({ item }) => <BatchListRow row={item} {...choosing} />}
      keyExtractor={(row, index) => keys[index] ?? rowKey(row)}
      getItemType={row => (isProductLine(row) ? 'product_line' : row.type)}
      drawDistance={drawDistance}
      // A search puts other rows in their place.
      maintainVisibleContentPosition={{ disabled: true }}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={{ paddingBottom: bottomSpace }}
      scrollEventThrottle={16}
      onScroll={event => onScroll(event.nativeEvent.contentOffset.y)}
    />
  );
}

/**
 * Product lines are sorted out before the switch, and getItemType makes the same distinction, so
 * views are recycled only among rows that are drawn alike.
 */
function BatchListRow({ row, locked, onToggle, onImagePress }: Choosing & { row: BatchRow }) {
  const selection = useContext(BatchSelectionContext);
  // One row can stand for several lines, so its mark depends on its whole set of keys and not on a
  // single one.
  const checked = isEverySelected(selectionKeysOf(row), selection);
  const disabled = isLocked(row, locked);
  // Sends the very keys that the mark was worked out from, in one call, so the owner can switch
  // all lines of a group together.
  const press = () => onToggle(selectionKeysOf(row));
  const state = { checked, disabled, onImagePress };
  if (isProductLine(row)) return <BatchProductLineRow line={row} {...state} onToggle={press} />;
  switch (row.type) {
    case 'product_header':
      return <BatchProductHeaderRow row={row} checked={checked} disabled={disabled} onRowPress={press} />;
    case 'color_group':
      return <BatchColorGroupRow row={row} {...state} onRowPress={press} />;
    case 'size_row':
      return <BatchSizeRow row={row} checked={checked} disabled={disabled} onRowPress={press} />;
    // A box group gets the whole selection and the locked keys instead of one checked flag,
    // because its lines are toggled singly: each press sends an array with just one cart key.
    case 'box_group':
      return (
        <BatchBoxGroupRow
          row={row}
          selectedSkuKeys={selection}
          fundLockedSkuKeys={locked}
          onToggleLine={cartKey => onToggle([cartKey])}
          onImagePress={onImagePress}
        />
      );
    case 'box_spec_row':
      return <BatchBoxSpecRow row={row} {...state} onRowPress={press} />;
    // Takes the row types without a case above. A type added to BatchRow lands here too, and
    // compiles only if BatchColorLineRow accepts it.
    default:
      return <BatchColorLineRow row={row} {...state} onRowPress={press} />;
  }
}

/** Names the columns of the product lines below it. */
export function BatchColumnHeadings() {
  const t = useTranslate();
  // Without showPrice only the heading's text goes; the empty price View is still handed to
  // ProductColumns.
  const { showPrice, quantityLabel } = useBatchRowSettings();
  return (
    <View style={styles.headings}>
      <ProductColumns
        price={
          <View style={productColumnStyles.price}>
            {showPrice && <Text style={[styles.heading, styles.centered]}>{t('Unit Price')}</Text>}
          </View>
        }
        quantity={<Text style={[styles.heading, styles.right]}>{quantityLabel}</Text>}
      />
    </View>
  );
}

/**
 * The left padding adds up the constants that the row styles export, so the headings move along
 * when the indent or the mark changes.
 */
const styles = StyleSheet.create({
  headings: {
    flexDirection: 'row',
    paddingLeft: FOLLOW_INDENT + MARK_SIZE + MARK_GAP,
    paddingRight: HEADER_HORIZONTAL_PADDING,
    paddingVertical: 8,
    backgroundColor: normalColors.normalBorderColor,
  },
  heading: { fontSize: 14, color: normalColors.grayText },
  centered: { textAlign: 'center' },
  right: { textAlign: 'right' },
});
