/*
 * Lets the user pick a fee type and an amount, and writes them to the order draft as a new or a
 * replaced charge. The form is mounted only while the popup is visible, so each opening starts
 * with fresh state. Choosing a type proposes an amount worked out from the order's items, which
 * can then be overwritten. Confirming checks both entries, rebuilds the charge list from the
 * newest draft and sends a single patch; until then the draft is untouched, so closing discards
 * the entries.
 */
import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { failureMessage } from '#/network/failureMessage';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { ExtraCharge } from '#/order/draft/orderPayments';
import { OrderPopup } from '#/order/form/OrderPopup';
import { OrderMoreCornerMark } from '#/order/form/orderMorePieces';
import { showToast } from '#/store/showToast';
import { PortalFastAutoComplete } from '#/ui/autocomplete/PortalFastAutoComplete';
import type { TextInputHandle } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { PopupTitleBar } from '#/ui/popup/PopupTitleBar';
import { OverlayPortal } from '#/ui/portal/OverlayPortal';
import { trimmedText } from '#/utils/textOf';
import { salesOrderAmountPopupStyles } from './amountPopup';
import { buildSummaryPatch } from './buildSummaryPatch';
import {
  calcExtraChargeAmount,
  salesOrderExtraChargeProductAmount,
  salesOrderExtraChargeQuantity,
} from './extraChargeAmount';
import { type ExtraChargeOption, getSalesOrderExtraChargeOptions } from './extraChargeOptions';
import { decimalText, formatMoney, numberValue } from './moneyTexts';
import { PaymentSummaryInput, PaymentSummaryRow } from './paymentRows';
import { paymentRequiredMessage } from './paymentValidation';

interface Props {
  visible: boolean;
  getDraft: () => OrderDraft;
  /** The charge to change; a new one is added without it. */
  editingIndex?: number;
  onClose: () => void;
  onDraftChange?: ChangeDraft;
}

/**
 * What the popup asks of its form: the amount input lives inside the form, but the end of the
 * opening animation is known only outside it.
 */
interface FormHandle {
  focusAmount(): void;
}

export function SalesOrderExtraChargePopup({ visible, editingIndex, ...props }: Props) {
  const form = useRef<FormHandle>(null);
  return (
    <OrderPopup
      visible={visible}
      onClose={props.onClose}
      overlayOpacity={0.4}
      closeDuration={0}
      popupStyle={salesOrderAmountPopupStyles.popup}
      onOpenAnimationEnd={() => {
        // An existing charge has its type already, so editing starts at the amount. A new one gets
        // no focus here, since its type has to be chosen first.
        if (editingIndex !== undefined) form.current?.focusAmount();
      }}
    >
      {visible && <ExtraChargeForm key={editingIndex} ref={form} {...props} editingIndex={editingIndex} />}
    </OrderPopup>
  );
}

function ExtraChargeForm({
  ref,
  getDraft,
  editingIndex,
  onClose,
  onDraftChange,
}: Omit<Props, 'visible'> & { ref: Ref<FormHandle> }) {
  const t = useTranslate();
  // Read once on mounting and kept even if the draft changes later. It is undefined for a new
  // charge, and also when the index holds no charge, in which case confirm adds one instead of
  // replacing.
  const [edited] = useState(() =>
    editingIndex === undefined ? undefined : getDraft().extraCharges?.[editingIndex],
  );
  const [type, setType] = useState<Pick<ExtraCharge, 'id' | 'name'> | undefined>(edited);
  // Kept as text, so that an empty field can be told apart from a zero.
  const [amount, setAmount] = useState(edited ? formatMoney(edited.amount) : '');
  const amountInput = useRef<TextInputHandle>(null);
  const typeRow = useRef<View>(null);

  // The text is passed in because, right after setAmount, the amount of this render is still the
  // old one. All of it is selected, so typing replaces it: a text of six characters is selected
  // from 0 to 6.
  function focusAmount(text: string) {
    amountInput.current?.setSelectionAfterLayout({ start: 0, end: text.length }, { focus: true });
  }
  // There is no dependency list, so the handle is renewed on each render and selects by the length
  // of the current amount.
  useImperativeHandle(ref, () => ({ focusAmount: () => focusAmount(amount) }));

  async function fetchTypes() {
    try {
      const options = await getSalesOrderExtraChargeOptions(trimmedText(getDraft().currencyId));
      // The dropdown gets the name as its value, and the other fields travel along because choose
      // needs them for the calculation.
      return options.map(option => ({ ...option, value: option.name }));
    } catch (error) {
      showToast(failureMessage(error, 'request_failed'));
      // Thrown again after the toast, so the dropdown sees a failed fetch and not a result of
      // undefined.
      throw error;
    }
  }

  function choose(option: ExtraChargeOption) {
    // The items are read at the moment of choosing. Choosing again replaces whatever amount had
    // been typed.
    const { items } = getDraft();
    const proposed = formatMoney(
      calcExtraChargeAmount(
        option,
        salesOrderExtraChargeProductAmount(items),
        salesOrderExtraChargeQuantity(items),
      ),
    );
    setType({ id: option.id, name: option.name });
    setAmount(proposed);
    focusAmount(proposed);
  }

  function confirm() {
    if (!type) {
      showToast(paymentRequiredMessage(t('fee_type')));
      return;
    }
    // Only an empty text is refused here; a typed 0 gets through to the check of the value below.
    if (amount === '') {
      showToast(paymentRequiredMessage(t('Sum')));
      return;
    }
    const value = numberValue(amount);
    // Zero leaves the draft alone and just closes the popup, so an edited charge keeps its former
    // amount.
    if (value > 0) {
      const draft = getDraft();
      const charges = draft.extraCharges ?? [];
      // Spreading the edited charge first keeps its further fields; for a new charge it is
      // undefined and adds nothing.
      const charge = { ...edited, id: type.id, name: type.name, amount: value };
      // A replaced charge stays in its place, while a new one goes to the front: adding C to [A,
      // B] gives [C, A, B].
      const extraCharges = edited
        ? charges.map((other, index) => (index === editingIndex ? charge : other))
        : [charge, ...charges];
      onDraftChange?.(buildSummaryPatch(draft, { extraCharges }));
    }
    onClose();
  }

  return (
    <View style={styles.fill}>
      <OverlayPortal.Host>
        <PopupTitleBar
          title={t('additional_fee')}
          left={{ text: t('close'), onPress: onClose }}
          right={{ text: t('Confirm'), onPress: confirm }}
          style={salesOrderAmountPopupStyles.header}
        />
        <ScrollView keyboardShouldPersistTaps="handled" style={styles.fill}>
          <View ref={typeRow} collapsable={false}>
            <PaymentSummaryRow label={t('fee_type')}>
              <PortalFastAutoComplete
                formKey="sales-order-extra-charge-type"
                value={type?.name ?? ''}
                placeholder={t('Please select')}
                inputEditable={false}
                cache={false}
                fetchDataApi={fetchTypes}
                onValueChange={() => {}}
                onSelect={option => choose(option as unknown as ExtraChargeOption)}
                suffix={<OrderMoreCornerMark />}
                inputHeight={48}
                inputStyle={styles.choice}
                maxDropdownHeight={220}
                dropdownOffsetY={0}
                dropdownVerticalAnchorRef={typeRow}
                dropdownHorizontalAnchorRef={typeRow}
                dropdownHorizontalAlign="right"
                dropdownHorizontalInsetRight={14}
              />
            </PaymentSummaryRow>
          </View>
          <PaymentSummaryRow label={t('Sum')}>
            <PaymentSummaryInput
              ref={amountInput}
              accessibilityLabel={t('Sum')}
              value={amount}
              onChangeText={text => setAmount(decimalText(text))}
            />
          </PaymentSummaryRow>
        </ScrollView>
      </OverlayPortal.Host>
    </View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  choice: { textAlign: 'right' },
});
