/*
 * Lays out a saved return order as one scrolling list: the details as its header, the grouped
 * products in the middle, the sums as its footer, and a fixed bar with the totals. The
 * configuration yields a display policy and a permission, and the draft's items pass with these
 * through a model that the list draws. Header and sums receive the same policy and currency
 * symbol, so they agree on decimals and on what may be shown.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { currencySymbolForIdOrNo } from '#/order/lines/currencies';
import { firstTextValue, formatAmount, formatSummaryQuantity } from '#/order/lines/orderTexts';
import { resolveOrderProductConfigFromFixedConfig } from '#/order/lines/productConfig';
import { resolveSalesOrderDetailPolicy } from '#/order/lines/salesOrderPolicies';
import { SalesOrderDetailFooter } from '#/order/saved/SalesOrderDetailFooter';
import { SavedOrderLines } from '#/order/saved/SavedOrderLines';
import { buildOrderSelectedProducts } from '#/order/selected-list/buildOrderSelectedProducts';
import type { OrderSelectedProductGroup } from '#/order/selected-list/selectedProductsModel';
import { resolveOrderSelectedProductsPermission } from '#/order/selected-list/selectedProductsPermission';
import { productCountOf } from '#/order/workflow/page/orderPageRules';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import { ReturnOrderDetailHeader, ReturnOrderDetailSums } from './ReturnOrderDetailSections';
import { ReturnOrderProductRemarkFooter, returnOrderProductRemark } from './ReturnOrderProductRemarkFooter';
import { useSeesSeveralWarehouses } from './useSeesSeveralWarehouses';

interface Props {
  draft: OrderDraft;
  config: AppFixedConfigSnapshot;
  navigation?: AppNavigation;
  /**
   * Passed on to the list as the product to begin with.
   */
  focusProductId?: string;
  onPreview: (urls: string[], index: number) => void;
}

/** The saved return's lines between its details and its sums. */
export function ReturnOrderDetailLines({ draft, config, navigation, focusProductId, onPreview }: Props) {
  const { items } = draft;
  const t = useTranslate();
  const policy = resolveSalesOrderDetailPolicy(config);
  // The symbol saved with the order comes first; the one looked up by currency id fills in when
  // the draft has none.
  const currencySymbol = firstTextValue(draft.currencySymbol, currencySymbolForIdOrNo(draft.currencyId));
  const permission = resolveOrderSelectedProductsPermission({
    fixedConfig: config,
    items,
    orderType: 'return-order',
  });
  // The permission's own answer is only an input here. The hook's answer replaces it in the model
  // below, so the two must not be mixed up.
  const multiStorage = useSeesSeveralWarehouses(permission.multiStorage, config.objectForNestedKeyPath);
  // The spread has to come before multiStorage, or the permission's value would overwrite the
  // hook's.
  const model = buildOrderSelectedProducts({
    items,
    displayConfig: resolveOrderProductConfigFromFixedConfig('return-order', config),
    permission: { ...permission, multiStorage },
    currencySymbol,
    orderType: 'return-order',
    returnAvailabilityEnabled: true,
    defaultReturnAvailability: '2',
  });
  // One object for both parts keeps them from drifting apart when a value is added.
  const sections = { draft, policy, currencySymbol };
  // The bar shows the quantity without grouping commas, 1,200 as 1200, while its amounts keep
  // theirs. It gets showMoney along with both amounts, as the refunded one may be shown to users
  // who can't see the rest.
  return (
    <SavedOrderLines
      model={model}
      focusProductId={focusProductId}
      listHeaderComponent={
        <ReturnOrderDetailHeader {...sections} read={config.objectForNestedKeyPath} navigation={navigation} />
      }
      listFooterComponent={<ReturnOrderDetailSums {...sections} />}
      renderProductFooter={drawRemark}
      onPreview={onPreview}
      footer={
        <SalesOrderDetailFooter
          testID="return-order-detail-footer"
          productCount={String(productCountOf(items))}
          quantityLabel={t('total quantity')}
          quantityText={formatSummaryQuantity(items).replaceAll(',', '')}
          showMoney={policy.showMoney}
          amountLabel={t('refundable')}
          amountText={formatAmount(refundableAmount(draft), policy.moneyLength)}
          receivedPaymentLabel={t('refunded')}
          receivedPaymentText={formatAmount(draft.receivedAmount, policy.moneyLength)}
        />
      }
    />
  );
}

/**
 * Kept outside the component, so the list gets the same function on every render. A group without
 * a remark yields false, which draws nothing.
 */
function drawRemark({ sourceItems }: OrderSelectedProductGroup) {
  const remark = returnOrderProductRemark(sourceItems);
  return remark !== '' && <ReturnOrderProductRemarkFooter remark={remark} />;
}

/** Drafts of older versions may lack it. */
function refundableAmount({ actualPayableAmount, productAmount, discountAmount }: OrderDraft): number {
  // Only a missing amount is worked out: products of 100 with a discount of 10 give 90. A saved 0
  // stays 0, which || would not respect.
  return actualPayableAmount ?? productAmount - discountAmount;
}
