/*
 * Ties the pack bar to the live cart: the number of packs is derived from the SKU quantities of
 * the active product, and presses or typed pack counts go to the quantity actions.
 */
import { buildProductFitOperationEntries, productFitPackCount } from '#/order/cart/productFit';
import { useLiveCart } from '#/order/cart/useLiveCart';
import { CartProductFitBar } from './CartProductFitBar';
import { shownQuantity } from './cartFigures';
import { useCartSkuRuntime } from './cartSkuRuntime';
import { changePacks, enterPacks } from './skuQuantityActions';

/** The whole product, pack by pack. */
export function ProductPacks({ onShowDetail }: { onShowDetail: () => void }) {
  const scope = useCartSkuRuntime();
  const { live, allowNegativeQuantity } = scope;
  // The count and the changes use the same entries, so both rest on the same sizes.
  const entries = buildProductFitOperationEntries(scope.fitEntries, scope.rows);
  // With no active product, packs are counted from an empty set of quantities.
  return (
    <CartProductFitBar
      displayQuantity={useLiveCart(live, shownQuantity)}
      packCount={useLiveCart(live, ({ activeProduct }) =>
        productFitPackCount(entries, activeProduct?.skuQuantities ?? {}),
      )}
      allowNegativeQuantity={allowNegativeQuantity}
      onAdd={() => changePacks(scope, entries, 1)}
      onSubtract={() => changePacks(scope, entries, -1)}
      onSet={packs => enterPacks(scope, entries, packs)}
      onShowDetail={onShowDetail}
    />
  );
}
