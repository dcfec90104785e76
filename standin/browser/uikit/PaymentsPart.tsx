/*
 * Shows the fee, tax, payment and refund controls of a sales order, all working on one sample
 * draft. Each control reads that draft and hands its edit to the shared change callback, so an
 * edit made in one shows in the others. The draft's totals are printed as JSON at the foot of the
 * page. Tax starts either as a button that applies a patch with a rate of 10 or as the tax control
 * itself, depending on the draft's taxEnabled flag.
 */
import { View } from 'react-native';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { enableSalesOrderTaxPatch } from '#/order/lines/orderTotals';
import { buildSummaryPatch } from '#/payments/buildSummaryPatch';
import { formatMoney } from '#/payments/moneyTexts';
import { SalesOrderExtraChargeAction } from '#/payments/SalesOrderExtraChargeAction';
import { SalesOrderPaymentAction } from '#/payments/SalesOrderPaymentAction';
import { SalesOrderPaymentPopupTrigger } from '#/payments/SalesOrderPaymentPopup';
import { SalesOrderTaxAction } from '#/payments/SalesOrderTaxAction';
import { SingleOpenSwipeProvider } from '#/ui/swipe/SingleOpenSwipe';
import { SampleButton, SamplePage } from './Sample';
import { sampleOrder } from './sampleOrder';
import { useSampleDraft } from './useSampleDraft';

/**
 * Builds the starting draft in two passes: first the lines, then the summary fields worked out
 * from them.
 */
function payableOrder(): OrderDraft {
  const [line] = sampleOrder('QUANTITY', 1, false);
  // Quantity, price and amount are set together so that they agree: 1 × 123.45 = 123.45. Should
  // the sample hold no line, the order is simply empty.
  const items = line ? [{ ...line, quantity: 1, price: 123.45, amount: 123.45 }] : [];
  const draft = { ...createBasicOrderDraft(), currencyId: '2', items };
  // The patch is spread last, so its computed fields replace the blank ones of the basic draft.
  return { ...draft, ...buildSummaryPatch(draft, {}) };
}

/** What a sales order charges and takes beside its goods. */
export function PaymentsPart() {
  // The builder is passed uncalled, as a function.
  const { draft, getDraft, change } = useSampleDraft(payableOrder);
  const { productAmount, actualPayableAmount, receivedAmount, unreceivedAmount, taxAmount } = draft;
  const totals = { productAmount, taxAmount, actualPayableAmount, receivedAmount, unreceivedAmount };
  return (
    <SingleOpenSwipeProvider>
      <SamplePage told={JSON.stringify(totals)}>
        <View>
          <SalesOrderExtraChargeAction
            draft={draft}
            getDraft={getDraft}
            amountText={formatMoney(draft.extraFeeAmount)}
            onDraftChange={change}
          />
        </View>
        {draft.taxEnabled ? (
          <View>
            <SalesOrderTaxAction draft={draft} getDraft={getDraft} onDraftChange={change} />
          </View>
        ) : (
          <SampleButton
            label="Charge tax"
            onPress={() => change(enableSalesOrderTaxPatch({ ...draft, taxRate: '10' }))}
          />
        )}
        <View>
          <SalesOrderPaymentAction
            draft={draft}
            getDraft={getDraft}
            amountText={formatMoney(draft.receivedAmount)}
            onDraftChange={change}
          />
        </View>
        <SalesOrderPaymentPopupTrigger
          draft={draft}
          getDraft={getDraft}
          mode="refund"
          onDraftChange={change}
          renderTrigger={open => <SampleButton label="Refund it" onPress={open} />}
        />
      </SamplePage>
    </SingleOpenSwipeProvider>
  );
}
