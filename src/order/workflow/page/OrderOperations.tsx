/*
 * Puts a toggle on the page that opens the operation menu, and runs the chosen operation: a
 * discount for all lines, the batch screen or clearing the order. Each operation first checks its
 * conditions against the order at the moment of the press and shows a toast if one fails. The
 * discount and clearing then go through a dialog, while the batch operation navigates away. Menu
 * and dialog have separate states, because the dialog opens while the menu is still leaving.
 */
import { useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import { formatQuestionTitle } from '#/order/lines/orderTexts';
import { showToast } from '#/store/showToast';
import { ConfirmDialog } from '#/ui/dialog/ConfirmDialog';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import type { AppNavigation } from '#/ui/ScreenProps';
import { OperationMenu, type OrderOperation } from './OperationMenu';
import { OperationToggleIcon } from './OperationToggleIcon';
import { openBatchOperation } from './openBatchOperation';
import { clearOrderLines, type OrderPageEditing } from './orderPageEdits';
import type { OrderPageRules } from './orderPageRules';
import { orderPageStyles } from './orderPageStyles';
import type { LookUpClientTypePrices } from './useClientTypePrices';
import { usePageOverlay } from './usePageOverlay';
import type { SelectedProducts } from './useSelectedProductsModel';
import { WholeDiscountDialog } from './WholeDiscountDialog';

export interface OrderOperationsProps {
  page: OrderPageEditing;
  navigation?: AppNavigation;
  rules: OrderPageRules;
  products: SelectedProducts;
  /** Of the footer, which the menu covers. */
  height: number;
  /** A return order can be cleared of tags that wait for a decision, too. */
  hasExceptions: boolean;
  closeSwipes: () => void;
  lookUpClientTypePrices: LookUpClientTypePrices;
  onProductsCleared?: () => void;
}

/** Opens the menu of what can be done to all lines at once, and does it. */
export function OrderOperations(props: OrderOperationsProps) {
  const { page, navigation, rules, products, height, closeSwipes } = props;
  const { permission, model, priceDisplay } = products;
  const { orderType } = page.config;
  const t = useTranslate();
  const { executeSql } = useAppNativeChannel();
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [dialog, setDialog] = useState<'discount' | 'clear'>();
  // Stays true without a gap from menu to dialog, since the menu counts as open until its closing
  // motion ends.
  usePageOverlay(isMenuOpen || dialog !== undefined);
  const closeDialog = () => setDialog(undefined);

  // Does more than answer: it also shows the toast, so callers just return when it is true.
  function refusesLocked(): boolean {
    if (rules.isSupplierLocked) showToast(t('supplier_product_locked'));
    return rules.isSupplierLocked;
  }

  // Reads the draft through getDraft, so it sees edits made after the last render. Like
  // refusesLocked it shows its own toast.
  function hasLines(): boolean {
    const isFilled = page.getDraft().items.length > 0;
    if (!isFilled) showToast(t('Please add product first'), 1000);
    return isFilled;
  }

  function openWholeDiscount() {
    if (!refusesLocked() && hasLines()) setDialog('discount');
  }

  function openBatch() {
    // The lines are checked first, so an empty order gets its toast even where there is no
    // navigation; with lines but no navigation nothing happens.
    if (!hasLines() || !navigation) return;
    openBatchOperation(page, navigation, executeSql, {
      permission,
      warehousePermission: model.permission.multiStorage,
      lookUpClientTypePrices: props.lookUpClientTypePrices,
    });
  }

  function askToClear() {
    if (refusesLocked()) return;
    // Products may be counted in the entry's cart without being lines of the draft yet. Without an
    // entry the quantity is 0.
    const isCartFilled = (page.entry.get()?.cartQuantity() ?? 0) > 0;
    const hasExceptions = orderType === 'return-order' && props.hasExceptions;
    // hasLines comes last because it shows a toast when it fails: with 3 in the cart and no lines,
    // the dialog opens and no toast appears. Only an order with nothing at all to clear gets the
    // message.
    if (isCartFilled || hasExceptions || hasLines()) setDialog('clear');
  }

  const operations: OrderOperation[] = [
    { key: 'whole-discount', title: t('Whole discount'), onPress: openWholeDiscount },
    { key: 'batch-operation', title: t('batch_operation'), onPress: openBatch },
    { key: 'clear', title: t('Clear'), danger: true, onPress: askToClear },
  ];
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="sales-order-toggle-operation-menu"
        onPress={() => setMenuOpen(true)}
        style={({ pressed }) => [orderPageStyles.operationToggle, pressed && orderPageStyles.pressed]}
      >
        <OperationToggleIcon direction="up" />
      </Pressable>
      {isMenuOpen && (
        <OperationMenu
          height={height}
          operations={operations.filter(({ key }) => key !== 'whole-discount' || permission.discount)}
          onDrag={closeSwipes}
          onClosed={() => setMenuOpen(false)}
        />
      )}
      <WholeDiscountDialog
        page={page}
        visible={dialog === 'discount'}
        decimalPlaces={priceDisplay.priceLength}
        onClose={closeDialog}
      />
      <ConfirmDialog
        visible={dialog === 'clear'}
        message={formatQuestionTitle(t('confirm_clear_products'))}
        cancelText={t('Cancel')}
        confirmText={t('Confirm')}
        onCancel={closeDialog}
        onConfirm={() => {
          // The callback comes last, so the order type's screen finds the order already cleared.
          closeDialog();
          clearOrderLines(page);
          props.onProductsCleared?.();
        }}
      />
    </>
  );
}
