/*
 * Offers to empty the active product from the cart. A press looks at the cart's latest state: with
 * something ordered it asks first and leaves the clearing to onClear, otherwise a short toast says
 * there is nothing to clear.
 */
import { StyleSheet } from 'react-native';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { showToast } from '#/store/showToast';
import { useQuestion } from '#/ui/dialog/useQuestion';
import { TrashIcon } from '#/ui/icons/TrashIcon';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { useOverlayScopeItem } from '#/ui/portal/OverlayScope';
import { cartStyles } from './cartStyles';

interface Props {
  live: LiveCart;
  onClear: () => void;
}

/** Takes the whole product back, once the user is sure. */
export function ClearProductButton({ live, onClear }: Props) {
  const t = useTranslate();
  const { ask, isAsking, question } = useQuestion();
  useOverlayScopeItem(isAsking);
  const press = () => {
    const { skuRows = [], skuQuantities = {} } = live.latest().activeProduct ?? {};
    // Checks row by row instead of adding up: quantities of 2 and -2 would sum to zero, yet there
    // is something to clear. Negative quantities count, and a row without an entry counts as zero.
    if (skuRows.some(({ key }) => (skuQuantities[key] ?? 0) !== 0))
      ask(t('Are you sure you want to empty?'), onClear);
    else showToast(t('Please add product first'), 1000);
  };
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="product-selection-cart-delete-product"
        hitSlop={4}
        onPress={press}
        style={({ pressed }) => [styles.clear, pressed && cartStyles.pressed]}
      >
        <TrashIcon width={22} height={22} />
      </Pressable>
      {question}
    </>
  );
}

const styles = StyleSheet.create({
  clear: { width: 40, height: 44, alignItems: 'flex-end', justifyContent: 'center' },
});
