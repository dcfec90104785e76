/*
 * Shows the small pieces of an order form: error tips, an icon, a popup for the remark and a
 * dialog for a discount. One state names which of the two overlays is open, so they can't both be
 * visible. The remark changes when its popup confirms, whereas the discount follows each
 * keystroke.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { BottomTextInputPopup } from '#/order/form/BottomTextInputPopup';
import { ChevronForwardOutlineIcon } from '#/order/form/ChevronForwardOutlineIcon';
import { FieldErrorTip } from '#/order/form/FieldErrorTip';
import { OrderSingleActionDialog } from '#/order/form/OrderSingleActionDialog';
import { useAppActions } from '#/store/useAppStore';
import { TextInput } from '#/ui/input/TextInput';
import { normalColors } from '#/ui/theme';
import { SampleButton, SamplePage } from './Sample';

export function OrderFormParts() {
  const [remark, setRemark] = useState('Leave it at the back door');
  // Stays a string, and the dialog's confirm tests just whether it is empty: an empty one shows
  // the toast and leaves the dialog open, while "0" counts as filled and closes it. Dismissing
  // skips this test, and the typed text is still there at the next opening.
  const [discount, setDiscount] = useState('');
  // Undefined stands for neither overlay. The remark popup's onConfirm stores the text without
  // touching this state, so that popup disappears through its onClose.
  const [open, setOpen] = useState<'remark' | 'discount'>();
  const close = () => setOpen(undefined);
  const { showToast } = useAppActions();
  return (
    <SamplePage told={remark}>
      <SampleButton label="Remark" onPress={() => setOpen('remark')} />
      <SampleButton label="Whole discount" onPress={() => setOpen('discount')} />
      <ChevronForwardOutlineIcon />
      <FieldErrorTip message="Choose a customer from the list, or add a new one first." />
      <FieldErrorTip message="No amount" align="left" />
      <BottomTextInputPopup
        visible={open === 'remark'}
        title="Remarks"
        value={remark}
        onClose={close}
        onConfirm={setRemark}
      />
      <OrderSingleActionDialog
        visible={open === 'discount'}
        dismissAccessibilityLabel="Beside the discount"
        dismissKeyboardOnBackdropPress={true}
        contentStyle={styles.content}
        onRequestClose={close}
        onConfirm={() => (discount ? close() : showToast({ message: 'No discount' }))}
      >
        <TextInput
          value={discount}
          onChangeText={setDiscount}
          placeholder="Discount"
          placeholderTextColor={normalColors.placeholderGray}
          keyboardType="decimal-pad"
          style={styles.discount}
        />
      </OrderSingleActionDialog>
    </SamplePage>
  );
}

const styles = StyleSheet.create({
  content: { justifyContent: 'center', paddingHorizontal: 24 },
  discount: {
    height: 44,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: normalColors.hairlineSeparator,
    borderRadius: 4,
  },
});
