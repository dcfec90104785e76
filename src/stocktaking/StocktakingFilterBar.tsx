/*
 * Draws the two fields that say what is counted: a warehouse picker, present only if there are
 * warehouses, and a button for the product. Both show values the owner passes in and report back
 * through callbacks, so nothing chosen is stored here. The product field is no input; a press on
 * it leaves the choice to the owner.
 */
import { useRef } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import type { CompleteQuery } from '#/data/autoCompleteSources';
import { getInstockWarehouseComplete } from '#/instock-lookups/instockLookups';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import { SearchIcon } from '#/ui/icons/SearchIcon';
import { useDropdownMaxHeight } from '#/ui/keyboard/useDropdownMaxHeight';
import { useKeyboardFooter } from '#/ui/keyboard/useKeyboardFooter';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { useActualDimensions } from '#/ui/portal/ActualDimensions';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import type { StocktakingWarehouse } from './createStocktaking';
import { FILTER_BAR_HEIGHT } from './useFilterBarCollapse';

interface Props {
  hasWarehouses: boolean;
  userId: string;
  /**
   * While undefined, the picker gets an empty text and can show its placeholder.
   */
  warehouse?: StocktakingWarehouse;
  onWarehouseChange: (warehouse: StocktakingWarehouse) => void;
  /** Empty while all products count. */
  productNo: string;
  onProductPress: () => void;
}

/** Where is counted, and whether one product only. */
export function StocktakingFilterBar({ hasWarehouses, productNo, onProductPress, ...warehouse }: Props) {
  const t = useTranslate();
  return (
    <View pointerEvents="box-none" style={styles.bar}>
      {hasWarehouses && <StocktakingWarehousePicker {...warehouse} />}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={productNo || t('stocktaking_specified_product_optional')}
        onPress={() => {
          // Takes the keyboard away from the warehouse field before the owner opens its product
          // choice.
          Keyboard.dismiss();
          onProductPress();
        }}
        style={styles.field}
      >
        <SearchIcon width={18} height={18} />
        <Text numberOfLines={1} style={[styles.text, productNo === '' && styles.placeholder]}>
          {productNo || t('stocktaking_specified_product_optional')}
        </Text>
      </Pressable>
    </View>
  );
}

type WarehouseProps = Pick<Props, 'userId' | 'warehouse' | 'onWarehouseChange'>;

function StocktakingWarehousePicker({ userId, warehouse, onWarehouseChange }: WarehouseProps) {
  const t = useTranslate();
  // The dropdown is anchored to the whole field, icon included, and takes its width.
  // `collapsable={false}` keeps the native view on Android, where a plain wrapper may be flattened
  // away and could not be measured.
  const field = useRef<View>(null);
  const { height } = useActualDimensions();
  const { keyboardHeight, keyboardVisible } = useKeyboardFooter({ showFooterOnFocus: false });
  // Works out how tall the dropdown may be from the keyboard, the field and the available height,
  // so it is limited anew when the keyboard comes or goes.
  const { dropdownMaxHeight } = useDropdownMaxHeight({
    keyboardHeight,
    keyboardVisible,
    inputHeight: FIELD_HEIGHT,
    gap: 10,
    initialContainerHeight: height,
  });
  // Queries carry the user's id, wait for a typing pause of 300 ms and are not cached. A picked id
  // is turned into text, so 1 is reported as '1' and the owner deals with strings only.
  return (
    <View ref={field} collapsable={false} style={styles.field}>
      <SearchIcon width={18} height={18} />
      <View style={styles.input}>
        <PortalFastAutoComplete
          formKey="stocktaking-warehouse"
          value={warehouse?.value ?? ''}
          placeholder={t('stocktaking_warehouse_required')}
          fetchDataApi={(query: CompleteQuery) => getInstockWarehouseComplete({ ...query, userId })}
          cache={false}
          debounce={true}
          debounceDelay={300}
          inputHeight={FIELD_HEIGHT}
          alwaysRenderInput={true}
          preserveStyleOnFocus={true}
          dropdownHorizontalAnchorRef={field}
          dropdownVerticalAnchorRef={field}
          matchAnchorWidth={true}
          maxDropdownHeight={dropdownMaxHeight}
          onValueChange={({ id, value }) => onWarehouseChange({ id: String(id), value: String(value) })}
        />
      </View>
    </View>
  );
}

/**
 * Used for the field's style and for placing the dropdown, which must agree. It has to stand above
 * `styles`, which reads it while the module loads; the picker above reads it only when it renders.
 */
const FIELD_HEIGHT = 39;

/**
 * The bar's height is the shared constant that the screen also uses for the footer of its list, so
 * both change together. The fields align to the top, 4 below the bar's edge, and split the width
 * evenly; without warehouses the product field takes all of it.
 */
const styles = StyleSheet.create({
  bar: {
    height: FILTER_BAR_HEIGHT,
    flexDirection: 'row',
    alignItems: 'flex-start',
    gap: 8,
    paddingHorizontal: 12,
    paddingTop: 4,
  },
  field: {
    flex: 1,
    height: FIELD_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 8,
    borderRadius: 6,
    backgroundColor: normalColors.white,
  },
  input: { flex: 1 },
  text: { flex: 1, paddingLeft: 6, fontSize: 15, color: normalColors.emphasis },
  placeholder: { color: normalColors.placeholderGray },
});
