/*
 * Asks how many pieces one part of an opened carton should have and shows the other part beside
 * it. The typed text is the only state; the other part is worked out from it on each render and
 * also decides whether confirming is possible. A valid split goes to onConfirm, whose answer
 * decides whether the field is emptied. The owner closes the dialog through visible.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { OrderSingleActionDialog } from '#/order/form/OrderSingleActionDialog';
import { normalizeQuantity } from '#/order/lines/orderValueHelpers';
import { showToast } from '#/store/showToast';
import { TextInput } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { typedDecimal } from '#/utils/numberText';
import { otherCartonPart } from './cartonInput';

interface Props {
  visible: boolean;
  /** Pieces of the carton that is opened. */
  parentCapability: number;
  /**
   * Used for the keyboard, the typed text, the title's figure and the other part, so they agree on
   * precision.
   */
  decimalPlaces: number;
  onRequestClose: () => void;
  /** False when the cart refuses; it says why itself. */
  onConfirm: (capability: number) => boolean;
}

/** Makes two cartons of one. */
export function OrderCartonSplitDialog({ visible, ...props }: Props) {
  // Keyed by the carton's size: a carton of another size starts with an empty field, and so does
  // each new opening.
  return visible ? <OpenDialog key={props.parentCapability} {...props} /> : null;
}

function OpenDialog({ parentCapability, decimalPlaces, onRequestClose, onConfirm }: Omit<Props, 'visible'>) {
  const t = useTranslate();
  const [text, setText] = useState('');
  // Undefined means that the text makes no valid split. The display and confirm share this one
  // result, so a part that can be confirmed is also one that is shown.
  const rest = otherCartonPart(parentCapability, text, decimalPlaces);

  function confirm() {
    if (rest !== undefined) {
      // After a refusal the text stays, so it can be corrected. No toast is shown here, as the
      // cart has already told the user.
      if (onConfirm(Number(text))) setText('');
    } else if (Number(text) > 0) {
      // Reached when there is a positive number but no other part for it, so the number itself is
      // what doesn't fit.
      showToast(t('the_size_box_cannot_be_greater_than_the_original_s'));
    } else {
      // An empty field lands here, because Number('') is 0. So does a typed zero.
      showToast(t('please_enter_unpacking_specifications'));
    }
  }

  return (
    <OrderSingleActionDialog
      visible={true}
      dismissAccessibilityLabel="carton-split-dismiss"
      confirmAccessibilityLabel={t('Confirm')}
      panelStyle={styles.panel}
      contentStyle={styles.content}
      onRequestClose={onRequestClose}
      onConfirm={confirm}
    >
      <Text style={styles.title}>
        {t('Spec')} <Text style={styles.whole}>{normalizeQuantity(parentCapability, { decimalPlaces })}</Text>{' '}
        {t('unboxing_sales')}
      </Text>
      <View style={styles.row}>
        <Text numberOfLines={3} style={styles.label}>
          {t('disassemble_specifications')}
        </Text>
        <TextInput
          accessibilityLabel="carton-split-capability-input"
          keyboardType={decimalPlaces > 0 ? 'decimal-pad' : 'number-pad'}
          returnKeyType="done"
          selectTextOnFocus={true}
          value={text}
          onChangeText={next => setText(typedDecimal(next, decimalPlaces))}
          onSubmitEditing={confirm}
          style={[styles.box, styles.input]}
        />
        <Text style={styles.sign}>+</Text>
        <View style={[styles.box, styles.rest]}>
          <Text numberOfLines={1} style={styles.restText}>
            {rest}
          </Text>
        </View>
        <Text style={styles.required}>*</Text>
      </View>
    </OrderSingleActionDialog>
  );
}

/**
 * The row has 320 - 2 × 16 = 288 to fill. Two boxes of 78, the sign of 22 and the asterisk of 12
 * take 190, which leaves the label 90 after its margin of 8. That is why the label may wrap to
 * three lines; wider boxes would squeeze it further.
 */
const styles = StyleSheet.create({
  panel: { width: 320, height: 200 },
  content: { paddingHorizontal: 16, justifyContent: 'space-evenly' },
  title: { fontSize: 17, textAlign: 'center', color: normalColors.emphasis },
  whole: { fontWeight: '600', color: normalColors.themePrimary },
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { flex: 1, marginRight: 8, fontSize: 14, color: normalColors.grayText },
  box: {
    width: 78,
    height: 40,
    paddingHorizontal: 6,
    paddingVertical: 0,
    borderWidth: 1,
    borderRadius: 4,
    borderColor: normalColors.hairlineSeparator,
  },
  input: { fontSize: 17, textAlign: 'center', color: normalColors.emphasis },
  sign: { width: 22, fontSize: 18, textAlign: 'center', color: normalColors.emphasis },
  rest: { justifyContent: 'center', backgroundColor: normalColors.pageBg },
  restText: { fontSize: 17, textAlign: 'center', color: normalColors.grayText },
  required: { width: 12, fontSize: 16, textAlign: 'right', color: normalColors.danger },
});
