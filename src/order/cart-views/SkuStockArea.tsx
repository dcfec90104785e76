/*
 * Draws the stock of one row, with a ditto button beside it while the row is the marked target.
 * Its parts read the shared runtime from context, so the area has to stand inside that provider.
 * The number follows the live cart and the button follows the marks store, each through its own
 * selector, so neither needs new props from the list. Presses hand the row to the split callback
 * or to `enterSku`.
 */
import { Image, StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { mantissaPicture } from '#/assets/appPictures';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { formatQuantityDisplay } from '#/order/lines/orderTexts';
import type { SkuRow } from '#/order/lines/skuRow';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { shownStock } from './cartFigures';
import { useCartSkuRuntime } from './cartSkuRuntime';
import { cartStyles } from './cartStyles';
import { playQuantitySound } from './quantitySound';
import { enterSku, hasCartonToSplit } from './skuQuantityActions';

interface Props {
  row: SkuRow;
  /**
   * Without a label the area takes the free width and centres what it holds.
   */
  hasLabel: boolean;
}

/** What is left of a size; a press on it opens its carton where cartons may be split. */
export function SkuStockArea({ row, hasLabel }: Props) {
  const scope = useCartSkuRuntime();
  // Taken out as a constant so that the check below still holds inside the press handler;
  // TypeScript would forget it for `scope.onSplitSku`.
  const { onSplitSku } = scope;
  return (
    <View style={[styles.area, !hasLabel && styles.wide]}>
      <DittoButton row={row} />
      {onSplitSku && !row.cartonSplit ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`product-selection-cart-split-${row.key}`}
          onPress={() => {
            // Asked at the press and not while drawing: the number stays pressable, and the press
            // does nothing when the answer is no.
            if (hasCartonToSplit(scope, row)) onSplitSku(row);
          }}
          style={({ pressed }) => [styles.stockButton, pressed && cartStyles.pressed]}
        >
          <Stock row={row} />
        </Pressable>
      ) : (
        <Stock row={row} />
      )}
    </View>
  );
}

/**
 * Stock 3 with a capability of 12 reads "3×12"; without capabilities it is the bare 3, and
 * 'QUANTITY' puts the translated word in front.
 */
function Stock({ row }: { row: SkuRow }) {
  const t = useTranslate();
  const scope = useCartSkuRuntime();
  const { capabilityEnabled, mantissaEnabled, configType } = scope.displayConfig;
  const stock = formatQuantityDisplay(
    useLiveCart(scope.live, cart => shownStock(cart, scope.displayConfig, row)),
  );
  // Stands below the hooks, which React needs in the same order at every draw.
  if (!scope.inventoryVisible) return null;
  return (
    <>
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit={true}
        minimumFontScale={0.65}
        testID={`product-selection-cart-sku-stock-action-${row.key}`}
        style={[styles.stock, scope.onSplitSku && !row.cartonSplit && styles.splittable]}
      >
        {configType === 'QUANTITY' ? `${t('Inventory')}   ${stock}` : stock}
        {capabilityEnabled && (
          <>
            ×
            <Text style={row.cartonSplit && styles.halfCapability}>
              {formatQuantityDisplay(row.capability)}
            </Text>
          </>
        )}
      </Text>
      {capabilityEnabled && mantissaEnabled && row.mantissa === '2' && (
        <Image source={mantissaPicture} style={styles.opened} />
      )}
    </>
  );
}

/** Gives the row what the one above it just got: a run of sizes fills by tapping down the list. */
function DittoButton({ row }: { row: SkuRow }) {
  const t = useTranslate();
  const scope = useCartSkuRuntime();
  // Gives undefined for rows that aren't the target. When the mark moves from one row to the next,
  // the first goes from 5 to undefined and the second from undefined to 5; the others keep
  // undefined, so the store doesn't draw them again.
  const quantity = useStore(scope.marks, ({ dittoTarget }) =>
    dittoTarget?.skuKey === row.key ? dittoTarget.quantity : undefined,
  );
  // Compared with undefined because a quantity of 0 can be handed on too.
  if (quantity === undefined) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`product-selection-cart-sku-ditto-${row.key}`}
      android_disableSound={true}
      hitSlop={8}
      onPress={() => {
        // The sound confirms an entry, so it waits for `enterSku` to succeed.
        if (enterSku(scope, row, quantity)) playQuantitySound('addQuantity');
      }}
      style={({ pressed }) => [styles.ditto, pressed && styles.dittoPressed]}
    >
      {({ pressed }) => (
        <Text numberOfLines={1} style={[styles.dittoText, pressed && styles.dittoTextPressed]}>
          {t('Ditto')}
        </Text>
      )}
    </Pressable>
  );
}

/**
 * Both `stockButton` and `stock` may shrink: a long number needs a bounded width before
 * `adjustsFontSizeToFit` makes it smaller.
 */
const styles = StyleSheet.create({
  area: {
    alignSelf: 'stretch',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 12,
    minWidth: 50,
    paddingRight: 4,
  },
  stockButton: {
    alignSelf: 'stretch',
    flexShrink: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 6,
    minWidth: 50,
  },
  wide: { flex: 1, justifyContent: 'center' },
  stock: { flexShrink: 1, fontSize: 15, color: normalColors.grayText },
  splittable: { color: normalColors.themePrimary },
  halfCapability: { color: normalColors.warning },
  opened: { width: 16, height: 16 },
  ditto: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: 6,
    backgroundColor: '#e6e6e7',
  },
  dittoPressed: { backgroundColor: normalColors.themePrimary },
  dittoText: { fontSize: 14, color: '#55555a' },
  dittoTextPressed: { color: normalColors.white },
});
