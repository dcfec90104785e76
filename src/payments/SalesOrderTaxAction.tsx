import type { RefObject } from 'react';
import { type LayoutChangeEvent, Pressable, StyleSheet, View } from 'react-native';
import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type { RevealOrderField } from '#/order/draft/orderMoreForm';
import { OrderMoreOutlineTag, OrderMoreValueText } from '#/order/form/orderMorePieces';
import { format } from '#/order/lines/decimalUnits';
import { buildSalesOrderAmountPatch, salesOrderMoneyDecimalPlaces } from '#/order/lines/orderTotals';
import { useTranslate } from '#/ui/language/useTranslate';

interface Props {
  draft: OrderDraft;
  onDraftChange?: ChangeDraft;
  onFieldFocus?: RevealOrderField;
  onFieldBlur?: () => void;
  /** The first row's place counts when the form scrolls to the group. */
  scrollAnchorRef?: RefObject<View | null>;
  onScrollAnchorLayout?: (event: LayoutChangeEvent) => void;
  onBeforeCancelTax?: () => void;
}

const withoutTax = {
  taxEnabled: false,
  taxableAmount: 0,
  taxRate: '',
  taxAmount: 0,
  taxPaidAmount: 0,
  taxOwedAmount: 0,
  taxPaymentDetails: [],
};

export function SalesOrderTaxAction({ draft, onDraftChange, scrollAnchorRef, ...props }: Props) {
  const t = useTranslate();
  const money = (amount: number) => format(amount, salesOrderMoneyDecimalPlaces());
  const formula = `${money(draft.taxableAmount)} × ${draft.taxRate} % = ${money(draft.taxAmount)}`;

  function cancel() {
    props.onFieldBlur?.();
    props.onBeforeCancelTax?.();
    onDraftChange?.(buildSalesOrderAmountPatch(draft, withoutTax));
  }

  return (
    <View
      ref={scrollAnchorRef}
      collapsable={false}
      onLayout={props.onScrollAnchorLayout}
      style={styles.formula}
    >
      <Pressable accessibilityRole="button" onPress={cancel}>
        <OrderMoreOutlineTag>{t('no_taxes')}</OrderMoreOutlineTag>
      </Pressable>
      <OrderMoreValueText>{formula}</OrderMoreValueText>
    </View>
  );
}

const styles = StyleSheet.create({
  formula: { width: '100%', minHeight: 49, flexDirection: 'row', alignItems: 'center' },
});
