/*
 * Asks for one discount percentage and applies it to the lines of the draft. The typed text lives
 * in the inner component, which is mounted only while the dialog is visible, so each opening
 * starts empty. Confirming parses the text, reprices the lines and hands them to changeOrderLines
 * before closing.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { OrderSingleActionDialog } from '#/order/form/OrderSingleActionDialog';
import { updateOrderItemPriceAndDiscount } from '#/order/form/orderItemEditing';
import { formatDiscountInputValue, normalizedDiscountPercent } from '#/order/lines/orderTexts';
import { showToast } from '#/store/showToast';
import { TextInput, type TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { changeOrderLines, type OrderPageEditing } from './orderPageEdits';
import { orderPageStyles } from './orderPageStyles';

/** A dialog's window takes a moment until the keyboard comes up for its input. */
const FOCUS_DELAY = 110;

interface Props {
  page: OrderPageEditing;
  visible: boolean;
  decimalPlaces: number;
  onClose: () => void;
}

/** One discount for all lines of the order. */
export function WholeDiscountDialog({ visible, ...props }: Props) {
  // Unmounting, rather than hiding, is what clears the text and the shown flag between openings.
  return visible ? <OpenDialog {...props} /> : null;
}

function OpenDialog({ page, decimalPlaces, onClose }: Omit<Props, 'visible'>) {
  const t = useTranslate();
  const input = useRef<TextInputHandle>(null);
  const [isShown, setShown] = useState(false);
  const [text, setText] = useState('');

  // Waits for the dialog's onShow before the delay starts. Closing within the delay clears the
  // timer, so no focus is asked for after unmounting.
  useEffect(() => {
    if (!isShown) return;
    const timer = setTimeout(() => input.current?.focus(), FOCUS_DELAY);
    return () => clearTimeout(timer);
  }, [isShown]);

  function confirm() {
    // An empty input is no error: percent stays undefined, no line is touched and the dialog just
    // closes. Text that can't be read as a discount shows a toast and leaves the dialog open.
    const percent = text === '' ? undefined : normalizedDiscountPercent(text);
    if (text !== '' && percent === undefined) {
      showToast(t('discount'), 1000);
      return;
    }
    if (percent !== undefined) {
      // One cache serves all lines of this confirmation.
      const options = { priceTextCache: new Map<string, string>() };
      // The draft is read at the moment of confirming, not when the dialog opened, so changes made
      // in between are kept. A line without a price is counted as 0.
      const discounted = page
        .getDraft()
        .items.map(line =>
          updateOrderItemPriceAndDiscount(line, line.price || 0, percent, line.quantity, options),
        );
      changeOrderLines(page, discounted);
    }
    onClose();
  }

  return (
    <OrderSingleActionDialog
      visible={true}
      dismissAccessibilityLabel="sales-order-dismiss-whole-discount"
      confirmAccessibilityLabel="sales-order-confirm-whole-discount"
      onShow={() => setShown(true)}
      onRequestClose={onClose}
      onConfirm={confirm}
    >
      <View style={orderPageStyles.discountInputRow}>
        <Text style={orderPageStyles.discountLabel}>{t('discount')}</Text>
        <TextInput
          ref={input}
          accessibilityLabel={t('discount')}
          selectTextOnFocus={true}
          keyboardType="decimal-pad"
          returnKeyType="done"
          value={text}
          onChangeText={next => setText(former => formatDiscountInputValue(next, former, decimalPlaces))}
          onSubmitEditing={confirm}
          style={orderPageStyles.discountInput}
        />
        <Text style={orderPageStyles.discountPercent}>%</Text>
      </View>
    </OrderSingleActionDialog>
  );
}
