/*
 * Edits an order's tax as a formula of taxable amount, rate and tax, and can clear the tax
 * altogether. Each accepted keystroke is kept as typed in the edited state and also sent as a
 * patch, built from the newest draft by buildAmountPatch. The focused field shows the typed text
 * while the others show the draft, so recalculated figures appear beside it at once. Where tax
 * forms a fund of its own, the tax payment popup and the recorded payment follow below the
 * formula.
 */
import { type RefObject, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { ChangeDraft, OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { RevealOrderField } from '#/order/draft/orderMoreForm';
import { OrderMoreAmountActionRow, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { hasSalesOrderTax } from '#/order/lines/orderTotals';
import { saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import { resolveSalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { TextInput } from '#/ui/input/TextInput';
import { useTranslate } from '#/ui/language/useTranslate';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalColors } from '#/ui/theme';
import { textOf } from '#/utils/textOf';
import { buildSummaryPatch } from './buildSummaryPatch';
import { formatMoney, numberValue, paymentAmountText } from './moneyTexts';
import { DeletablePaymentRecord } from './OrderPaymentRecordRow';
import { SalesOrderPaymentPopupTrigger } from './SalesOrderPaymentPopup';
import { useDeleteQuestion } from './useDeleteQuestion';

interface Props {
  draft: OrderDraft;
  /** The newest, also before it is drawn. */
  getDraft: () => OrderDraft;
  onDraftChange?: ChangeDraft;
  onFieldFocus?: RevealOrderField;
  onFieldBlur?: () => void;
  /** The first row's place counts when the form scrolls to the group. */
  scrollAnchorRef?: RefObject<View | null>;
  onScrollAnchorLayout?: (event: LayoutChangeEvent) => void;
  onBeforeCancelTax?: () => void;
  /** The order type's own totals. */
  buildAmountPatch?: (draft: OrderDraft, patch: OrderDraftPatch) => OrderDraftPatch;
  showTaxCollection?: boolean;
  taxCancelable?: boolean;
}

type TaxField = 'taxableAmount' | 'taxRate' | 'taxAmount';

/**
 * The tax payments and the paid and owed sums are cleared together with the tax, so none of them
 * outlives it. The rate becomes an empty text, which means no rate, unlike 0.
 */
const withoutTax: OrderDraftPatch = {
  taxEnabled: false,
  taxableAmount: 0,
  taxRate: '',
  taxAmount: 0,
  taxPaidAmount: 0,
  taxOwedAmount: 0,
  taxPaymentDetails: [],
};

/** Taxable amount × rate = tax; and its payment, where tax is collected by itself. */
export function SalesOrderTaxAction({
  draft,
  getDraft,
  onDraftChange,
  onFieldFocus,
  onFieldBlur,
  scrollAnchorRef,
  onScrollAnchorLayout,
  onBeforeCancelTax,
  buildAmountPatch = buildSummaryPatch,
  showTaxCollection = true,
  taxCancelable = true,
}: Props) {
  const t = useTranslate();
  // Without showMoney only the taxable amount and its multiplication sign disappear; the rate and
  // the tax stay.
  const { showMoney } = resolveSalesOrderDetailPolicy(useAppFixedConfig());
  const ownAnchor = useRef<View>(null);
  // The own ref stands in when the form gives none, so onFieldFocus gets an anchor either way.
  const anchor = scrollAnchorRef ?? ownAnchor;
  /** While it is edited a text stays as typed, whatever the totals make of it. */
  const [edited, setEdited] = useState<{ field: TaxField; text: string }>();

  // Also decides which amount can be typed: with a fund it is the tax, without one the taxable
  // amount. The rate can be edited in both cases.
  const isFund = showTaxCollection && saleTaxCreatesFund();
  // Only the first tax payment is drawn, which is why its delete handler passes a fixed 0.
  const taxPayment = draft.taxPaymentDetails?.[0];
  // The patch is completed from the newest draft, so quick keystrokes don't build on an outdated
  // render.
  const change = (patch: OrderDraftPatch) => onDraftChange?.(buildAmountPatch(getDraft(), patch));
  const { askToDelete, deleteQuestion } = useDeleteQuestion(deleted =>
    change({ taxPaymentDetails: getDraft().taxPaymentDetails.filter((_, index) => index !== deleted) }),
  );

  const rate = textOf(draft.taxRate).trim();
  // Without a rate the tax shows as blank, even if the draft holds 0. A rate of '0' does show the
  // formatted amount.
  const texts: Record<TaxField, string> = {
    taxableAmount: formatMoney(draft.taxableAmount),
    taxRate: rate,
    taxAmount: rate === '' ? '' : formatMoney(draft.taxAmount),
  };

  function type(field: TaxField, input: string) {
    // A decimal comma is taken as a point, so '7,5' becomes '7.5' before it is tested.
    const text = field === 'taxRate' ? input.replace(/,/g, '.') : paymentAmountText(input, true);
    // Returning before both updates leaves the last accepted text in the field: typing another 0
    // after '100' changes nothing.
    if (field === 'taxRate' && !isTaxRateInput(text)) return;
    setEdited({ field, text });
    // The rate goes to the draft as text, so an unfinished '7.' is kept, while the amounts are
    // stored as numbers.
    change({ [field]: field === 'taxRate' ? text : numberValue(text) });
  }

  // Both callbacks run before the patch is sent, so onBeforeCancelTax is called while the tax
  // hasn't been cleared yet.
  function cancelTax() {
    onFieldBlur?.();
    onBeforeCancelTax?.();
    change(withoutTax);
  }

  // A plain function called while rendering, not a component: a component defined here would be a
  // new type on each render, and its input would be mounted again and lose the focus.
  const input = (field: TaxField, label: string, isEditable: boolean) => (
    <TextInput
      accessibilityLabel={label}
      value={edited?.field === field ? edited.text : texts[field]}
      editable={isEditable}
      keyboardType="decimal-pad"
      selectTextOnFocus={true}
      onChangeText={text => type(field, text)}
      onFocus={() => {
        // Starts from the text already on display, so focusing alone changes neither the field nor
        // the draft.
        setEdited({ field, text: texts[field] });
        onFieldFocus?.(anchor, { align: 'nearest' });
      }}
      onBlur={() => {
        // The next input may have the focus already.
        setEdited(current => (current?.field === field ? undefined : current));
        onFieldBlur?.();
      }}
      style={[styles.input, field === 'taxRate' && styles.rate, isEditable && styles.editable]}
    />
  );

  return (
    <View style={styles.group}>
      <View ref={anchor} collapsable={false} onLayout={onScrollAnchorLayout} style={styles.formula}>
        <Pressable
          accessibilityRole="button"
          accessibilityState={{ disabled: !taxCancelable }}
          disabled={!taxCancelable}
          hitSlop={8}
          onPress={cancelTax}
          style={[styles.cancel, !taxCancelable && styles.disabled]}
        >
          <Text numberOfLines={1} adjustsFontSizeToFit={true} style={styles.cancelText}>
            {t('no_taxes')}
          </Text>
        </Pressable>
        {showMoney && input('taxableAmount', t('product_money'), !isFund)}
        {showMoney && <Text style={styles.sign}>×</Text>}
        {input('taxRate', '%', true)}
        <Text style={styles.sign}>% =</Text>
        {input('taxAmount', t('Taxes'), isFund)}
      </View>
      {isFund && hasSalesOrderTax(draft) && (
        <>
          <SalesOrderPaymentPopupTrigger
            draft={draft}
            getDraft={getDraft}
            mode="tax"
            onDraftChange={onDraftChange}
            renderTrigger={open => (
              <Pressable accessibilityRole="button" onPress={open}>
                <OrderMoreAmountActionRow
                  label={t('tax_collection')}
                  amount={<OrderMoreValueText>{formatMoney(draft.taxPaidAmount)}</OrderMoreValueText>}
                />
              </Pressable>
            )}
          />
          {taxPayment && (
            <DeletablePaymentRecord item={taxPayment} onDelete={() => askToDelete(0)} style={styles.record} />
          )}
        </>
      )}
      {deleteQuestion}
    </View>
  );
}

/** A rate of at most 100, also while it is being typed; small ones have a third decimal. */
export function isTaxRateInput(text: string): boolean {
  // An empty text passes, as Number('') is 0, so the field can be cleared. '0.125' passes but
  // '1.125' doesn't, since from 1 upwards two decimals are the limit, and '05' fails for its
  // leading zero. '100.5' fits the pattern and is refused only by the comparison with 100.
  return /^(|0(\.\d{0,3})?|[1-9]\d{0,2}(\.\d{0,2})?)$/.test(text) && Number(text) <= 100;
}

const styles = StyleSheet.create({
  group: { flex: 1 },
  formula: { minHeight: 49, flexDirection: 'row', alignItems: 'center', gap: 5 },
  cancel: {
    height: 32,
    maxWidth: 72,
    flexShrink: 0,
    justifyContent: 'center',
    paddingHorizontal: 7,
    borderWidth: 1,
    borderColor: normalColors.themePrimary,
    borderRadius: 4,
  },
  disabled: { opacity: 0.4 },
  cancelText: { fontSize: 14, color: normalColors.themePrimary },
  sign: { fontSize: 15, color: normalColors.grayText },
  input: {
    flex: 1,
    minWidth: 0,
    height: 40,
    paddingHorizontal: 2,
    paddingVertical: 0,
    fontSize: 15,
    color: normalColors.grayText,
    textAlign: 'right',
  },
  rate: { flexGrow: 0, flexBasis: 44, textAlign: 'center' },
  editable: {
    borderBottomWidth: 1,
    borderBottomColor: normalColors.themePrimary,
    color: normalColors.themePrimary,
  },
  record: { paddingLeft: 28 },
});
