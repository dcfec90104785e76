/*
 * Lays out a saved order as one list, with its details as the header, sold and returned lines as
 * the rows, its sums after them and a footer of totals. The config is first turned into a policy
 * and a display config, which steer the model of the lines and the texts around it. The helpers at
 * the end work out the footer's quantity and received amount, preferring the summary in the detail
 * view.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import { firstTextValue, formatAmount } from '#/order/lines/orderTexts';
import { resolveSaleProductConfigFromFixedConfig } from '#/order/lines/productConfig';
import { resolveSalesOrderDetailPolicy, type SalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { SalesOrderDetailFooter } from '#/order/saved/SalesOrderDetailFooter';
import { SavedOrderLines } from '#/order/saved/SavedOrderLines';
import { buildOrderSelectedProducts } from '#/order/selected-list/buildOrderSelectedProducts';
import { resolveOrderSelectedProductsPermission } from '#/order/selected-list/selectedProductsPermission';
import { productCountOf } from '#/order/workflow/page/orderPageRules';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { formatNumberToEn } from '#/utils/numberText';
import { SalesOrderDetailHeader, SalesOrderDetailSums } from './SalesOrderDetailSections';

interface Props {
  draft: OrderDraft;
  config: AppFixedConfigSnapshot;
  navigation?: AppNavigation;
  focusProductId?: string;
  onPreview: (urls: string[], index: number) => void;
  onProductPress: (product: { productId?: unknown; productNo?: unknown }) => void;
}

/** The saved order's lines between its details and its sums. */
export function SalesOrderDetailLines(props: Props) {
  const { draft, config, navigation, onPreview, onProductPress } = props;
  // The detail view may be missing. Then no returned lines are added, the products are counted
  // from the items, the quantity comes from the model and the received amount from the draft.
  const { items, detailView, currencySymbol, currencyId } = draft;
  const t = useTranslate();
  const policy = resolveSalesOrderDetailPolicy(config);
  const displayConfig = resolveSaleProductConfigFromFixedConfig(config);
  // Returned lines are put behind the sold ones, and the model is asked to keep that order.
  const model = buildOrderSelectedProducts({
    items: [...items, ...(detailView?.returnItems ?? [])],
    displayConfig,
    permission: resolveOrderSelectedProductsPermission({ fixedConfig: config }),
    currencySymbol: firstTextValue(currencySymbol, currencySymbolForIdOrNo(currencyId)),
    returnAvailabilityEnabled: policy.showReturnAvailability,
    orderType: 'sales-order',
    preserveSourceOrder: true,
  });
  return (
    <SavedOrderLines
      model={model}
      focusProductId={props.focusProductId}
      listHeaderComponent={
        <SalesOrderDetailHeader
          draft={draft}
          policy={policy}
          read={config.objectForNestedKeyPath}
          navigation={navigation}
        />
      }
      listFooterComponent={
        <SalesOrderDetailSums
          draft={draft}
          policy={policy}
          countsPieces={displayConfig.capabilityEnabled}
          onPreview={onPreview}
        />
      }
      onPreview={onPreview}
      onProductItemPress={onProductPress}
      onColorGroupPress={onProductPress}
      onSkuPress={onProductPress}
      footer={
        <SalesOrderDetailFooter
          productCount={detailView?.summary.productCount || String(productCountOf(items))}
          quantityLabel={t(policy.storageFormat === '1' ? 'total quantity' : 'Total box quantity')}
          quantityText={quantityText(draft, policy) || model.totalQuantityText}
          showMoney={policy.showMoney}
          amountLabel={t('receivable2')}
          amountText={formatAmount(draft.actualPayableAmount, policy.moneyLength)}
          receivedPaymentLabel={t('received2')}
          receivedPaymentText={formatAmount(receivedAmount(draft, policy), policy.moneyLength)}
        />
      }
    />
  );
}

/** What came back and what was sold, such as "-3 +1200". */
function quantityText({ detailView }: OrderDraft, policy: SalesOrderDetailPolicy): string {
  // An empty text lets the caller fall back to the model's total.
  if (!detailView) return '';
  const { summary } = detailView;
  // Format "1" counts pieces and any other value boxes. The footer's label makes the same test, so
  // the two must change together or the label would name the wrong unit.
  const inPieces = policy.storageFormat === '1';
  const sold = plainQuantity(inPieces ? summary.saleQuantityText : summary.saleBoxQuantityText);
  const returned = policy.showReturn
    ? plainQuantity(inPieces ? summary.returnQuantityText : summary.returnBoxQuantityText)
    : '';
  // The plus only parts the two figures, so it is left out when one of them is missing: "-3" and
  // "1200" give "-3 +1200", while "1200" alone stays "1200". No minus is added here; it has to
  // come with the returned quantity.
  return returned !== '' && sold !== '' ? `${returned} +${sold}` : returned || sold;
}

/**
 * Takes the thousands commas out of the formatted number, so "1,200" becomes "1200". Empty stays
 * empty, which is how the caller tells a missing quantity from a zero.
 */
function plainQuantity(text: string): string {
  return text === '' ? '' : formatNumberToEn(text, 0).replaceAll(',', '');
}

function receivedAmount(
  { detailView, receivedAmount, taxPaidAmount }: OrderDraft,
  policy: SalesOrderDetailPolicy,
): number {
  // The order's own sum has the tax in it.
  if (!detailView) return receivedAmount;
  // The summary's sum is without the tax, which is added only where the policy shows tax funds:
  // 100 received and 16 of tax paid give 116, or 100 where they are hidden.
  return detailView.summary.receivedAmount + (policy.showTaxFunds ? taxPaidAmount : 0);
}
