/*
 * Shows a popup with text inputs for price and discount, and for quantity if a quantity editor is
 * given. What is typed stays text in local state and becomes numbers when OK is pressed. The
 * numbers go to `onConfirm`, whose answer decides whether the popup closes.
 */
import { useState } from 'react';
import { TextInput, View } from 'react-native';
import { OrderPopup } from '#/order/form/OrderPopup';
import type { QuantityValidationMode } from '#/order/lines/orderArithmetic';
import type { SaleInfo } from '#/order/lines/saleInfo';
import type { ProductPriceDisplayConfig } from '#/products/ProductPriceDisplayConfig';
import { Button } from '#/ui/Button';
import { Text } from '#/ui/Text';

export interface PriceEditorConfirmation {
  /**
   * Undefined when the editor had no quantity to offer, which is not the same as an entered 0.
   */
  quantity?: number;
  wholeDiscount: boolean;
  preservePrice?: boolean;
  preserveDiscount?: boolean;
}

export interface PriceEditorProps {
  visible: boolean;
  mode: 'price' | 'discount' | 'priceDiscount';
  saleInfo?: SaleInfo;
  priceDisplay: ProductPriceDisplayConfig;
  canEditDiscount?: boolean;
  showWholeDiscount?: boolean;
  keyboardToolbar?: boolean;
  numberInputConfirmSound?: boolean;
  contextRows?: readonly { label: string; value: string }[];
  partialEditValues?: { price?: number; discountPercent?: number };
  quantityEditor?: {
    value: number;
    label: string;
    decimalPlaces?: number;
    allowNegative?: boolean;
    minQuantity?: number;
    maxQuantity?: number;
    validateQuantity?: (quantity: number, source: QuantityValidationMode) => string | undefined;
    onLimitExceeded?: (limit: number, adjusted: boolean) => void;
    onMaxDigitsExceeded?: () => void;
  };
  onClose: () => void;
  /**
   * Returning false keeps the popup open. Anything else closes it, undefined and a promise
   * included, since the answer isn't awaited.
   */
  onConfirm: (price: number, discountPercent: number, details: PriceEditorConfirmation) => unknown;
}

export function OrderProductCartPriceEditor(props: PriceEditorProps) {
  return (
    <OrderPopup visible={props.visible} position="center" onClose={props.onClose}>
      <Fields {...props} />
    </OrderPopup>
  );
}

function Fields({ saleInfo, contextRows = [], quantityEditor, onConfirm, onClose }: PriceEditorProps) {
  // The starting values are read when the fields mount. A later change of `saleInfo` doesn't
  // overwrite what has been typed. Without sale info, price and discount start at 0.
  const [price, setPrice] = useState(String(saleInfo?.price ?? 0));
  const [discount, setDiscount] = useState(String(saleInfo?.discountPercent ?? 0));
  const [quantity, setQuantity] = useState(String(quantityEditor?.value ?? 0));
  return (
    <View style={{ padding: 20, backgroundColor: 'white' }}>
      {contextRows.map(row => (
        <Text key={row.label}>{`${row.label} ${row.value}`}</Text>
      ))}
      <TextInput accessibilityLabel="price" value={price} onChangeText={setPrice} />
      <TextInput accessibilityLabel="discount" value={discount} onChangeText={setDiscount} />
      {quantityEditor && (
        <TextInput accessibilityLabel="quantity" value={quantity} onChangeText={setQuantity} />
      )}
      <Button
        text="OK"
        onPress={() => {
          // The quantity passes through only with a quantity editor, so the receiver can tell "not
          // asked" from 0. Typing has no effect outside until this call.
          const result = onConfirm(Number(price), Number(discount), {
            quantity: quantityEditor && Number(quantity),
            wholeDiscount: false,
            preservePrice: false,
            preserveDiscount: false,
          });
          // Compared with false strictly, because a handler that returns nothing has accepted the
          // values.
          if (result !== false) onClose();
        }}
      />
    </View>
  );
}
