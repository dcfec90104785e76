/*
 * Draws the warehouse field of a stock-in as an autocomplete whose options are fetched for the
 * current inventory user. The user comes from the configuration. The field keeps no state of its
 * own: the name comes in from the parent, while focus and the chosen row are reported back through
 * the optional callbacks.
 */
import { useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { CompleteQuery, CompleteRow } from '#/data/autoCompleteSources';
import { getInstockWarehouseComplete } from '#/instock-lookups/instockLookups';
import { inventoryUserIdFromConfig } from '#/order/lines/inventoryUser';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { useTranslate } from '#/ui/language/useTranslate';
import { normalColors } from '#/ui/theme';

interface Props {
  warehouseName?: string;
  /** Whether the field is being edited. */
  onInteractionChange?: (active: boolean) => void;
  /** Empty id and name when the field holds no warehouse. */
  onWarehouseChange?: (warehouse: CompleteRow) => void;
}

/** The warehouse that takes the goods, at the top of a stock-in: one of the user's. */
export function StockInOrderHeaderTitle({
  warehouseName = '',
  onInteractionChange,
  onWarehouseChange,
}: Props) {
  const t = useTranslate();
  const { version, objectForNestedKeyPath } = useAppFixedConfig();
  // Both dropdown anchors point at the whole row, not at the input. The row is kept from being
  // collapsed because Android may otherwise drop a view that only does layout, and there would be
  // nothing to measure.
  const row = useRef<View>(null);
  const userId = inventoryUserIdFromConfig(objectForNestedKeyPath);
  // The form key changes with the user and with the configuration's version, as either can change
  // which warehouses are on offer. In the request `userId` is written last, so it overrides one
  // already in the query.
  return (
    <View ref={row} collapsable={false} style={styles.row}>
      <PortalFastAutoComplete
        formKey={`stock-in-order-warehouse-${userId ?? ''}-${version}`}
        value={warehouseName}
        placeholder={t('warehouse')}
        validationLabel={t('warehouse')}
        fetchDataApi={(query: CompleteQuery) => getInstockWarehouseComplete({ ...query, userId })}
        inputHeight={39}
        needSearchIcon={true}
        mustMatchOption={true}
        autoSelectExactMatch={true}
        dropdownHorizontalAnchorRef={row}
        dropdownVerticalAnchorRef={row}
        onInputFocus={() => onInteractionChange?.(true)}
        onInputBlur={() => onInteractionChange?.(false)}
        onValueChange={warehouse => onWarehouseChange?.(warehouse)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  row: {
    flex: 1,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: normalColors.hairlineSeparator,
    backgroundColor: normalColors.white,
  },
});
