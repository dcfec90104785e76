import { useState } from 'react';
import { StyleSheet } from 'react-native';
import type { LiveCart } from '#/order/cart/OrderProductCart';
import { showToast } from '#/store/showToast';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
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
  const [isAsking, setAsking] = useState(false);
  useOverlayScopeItem(isAsking);
  const ask = () => {
    const { skuRows = [], skuQuantities = {} } = live.latest().activeProduct ?? {};
    if (skuRows.some(({ key }) => (skuQuantities[key] ?? 0) !== 0)) setAsking(true);
    else showToast(t('Please add product first'), 1000);
  };
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="product-selection-cart-delete-product"
        hitSlop={4}
        onPress={ask}
        style={({ pressed }) => [styles.clear, pressed && cartStyles.pressed]}
      >
        <TrashIcon width={22} height={22} />
      </Pressable>
      <ConfirmDialog
        visible={isAsking}
        message={t('Are you sure you want to empty?')}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={() => setAsking(false)}
        onConfirm={() => {
          setAsking(false);
          onClear();
        }}
      />
    </>
  );
}

const styles = StyleSheet.create({
  clear: { width: 40, height: 44, alignItems: 'flex-end', justifyContent: 'center' },
});
