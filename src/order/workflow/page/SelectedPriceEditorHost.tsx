/*
 * Connects the price editor with the order lines it is to edit. A caller opens it through the ref
 * with a target and starting prices, which stay in state here. On confirmation the target goes to
 * `onConfirmTarget` together with the entered values, and the answer is passed on to the editor.
 * While open, it is reported as an overlay of the page.
 */
import { type Ref, useImperativeHandle, useState } from 'react';
import { resolveCartProductPriceDisplay } from '#/order/cart-views/cartPriceTexts';
import {
  OrderProductCartPriceEditor,
  type PriceEditorProps,
} from '#/order/cart-views/OrderProductCartPriceEditor';
import type { PriceEditorConfirmation } from '#/order/cart-views/priceEditing';
import { orderItemToProduct } from '#/order/lines/cartProduct';
import type { OrderType, SaleInfo } from '#/order/lines/saleInfo';
import type { SelectedEditorTarget } from './selectedLineEditing';
import { usePageOverlay } from './usePageOverlay';

export interface SelectedPriceEditor {
  open(target: SelectedEditorTarget, saleInfo: SaleInfo): void;
}

/**
 * `priceDisplay` is first resolved for the line being edited; the other three reach the editor
 * unchanged through `...editor`.
 */
type PassedOn = Pick<PriceEditorProps, 'mode' | 'priceDisplay' | 'canEditDiscount' | 'showWholeDiscount'>;

interface Props extends PassedOn {
  ref: Ref<SelectedPriceEditor>;
  orderType: OrderType;
  quantityLabel: string;
  quantityDecimalPlaces: number;
  onLimitExceeded: (limit: number, adjusted: boolean) => void;
  onMaxDigitsExceeded: () => void;
  /** False keeps the editor open. */
  onConfirmTarget: (
    target: SelectedEditorTarget,
    price: number | undefined,
    discountPercent: number,
    details: PriceEditorConfirmation,
  ) => boolean;
}

interface Edited {
  /**
   * This alone tells whether the editor is open, as the target outlives the closing.
   */
  isOpen: boolean;
  target?: SelectedEditorTarget;
  saleInfo?: SaleInfo;
}

/** Holds what is being edited, so that opening the editor draws nothing but the editor. */
export function SelectedPriceEditorHost({
  ref,
  orderType,
  priceDisplay,
  quantityLabel,
  quantityDecimalPlaces,
  onLimitExceeded,
  onMaxDigitsExceeded,
  onConfirmTarget,
  ...editor
}: Props) {
  // It keeps what it shows while it leaves the screen.
  const [{ isOpen, target, saleInfo }, setEdited] = useState<Edited>({ isOpen: false });
  // The empty list keeps one handle for good. That works because the handle uses nothing but the
  // state setter, which React keeps the same.
  useImperativeHandle(
    ref,
    () => ({ open: (next, initial) => setEdited({ isOpen: true, target: next, saleInfo: initial }) }),
    [],
  );
  usePageOverlay(isOpen);
  const close = () => setEdited(edited => ({ ...edited, isOpen: false }));
  // The first line stands for the whole target when the price display is resolved. Before the
  // first opening there is none, and undefined is passed.
  const [line] = target?.items ?? [];

  return (
    <OrderProductCartPriceEditor
      {...editor}
      priceDisplay={resolveCartProductPriceDisplay(priceDisplay, orderType, line && orderItemToProduct(line))}
      numberInputConfirmSound={orderType === 'sales-order'}
      visible={isOpen}
      saleInfo={saleInfo}
      contextRows={target?.contextRows}
      partialEditValues={target?.partialEditValues}
      quantityEditor={
        target?.quantityEditable
          ? {
              value: target.quantityValue,
              label: quantityLabel,
              decimalPlaces: quantityDecimalPlaces,
              allowNegative: target.allowNegativeQuantity,
              minQuantity: target.minQuantity,
              maxQuantity: target.maxQuantity,
              validateQuantity: target.validateQuantity,
              onLimitExceeded,
              onMaxDigitsExceeded,
            }
          : undefined
      }
      onClose={close}
      onConfirm={(price, discountPercent = 0, details) => {
        // The target stays in state after closing, so a late confirmation would still find one;
        // `isOpen` keeps it from changing the order.
        if (!target || !isOpen) return undefined;
        if (!onConfirmTarget(target, price, discountPercent, details)) return false;
        // A quantity of 0 leads to the question whether to delete the line, so the editor makes
        // way at once. Otherwise closing is left to the editor, by way of `onClose`.
        if (target.quantityEditable && details.quantity === 0) close();
        return undefined;
      }}
    />
  );
}
