/*
 * Lays out a saved stock-in as one scrolling list: the order's details as its header, the product
 * lines, then the notes, with a footer for the totals. A policy resolved from the passed
 * configuration decides which rows and amounts appear, and is shared by the footer and the header.
 * The draft is only read here; image presses are handed on to the parent.
 */
import type { AppFixedConfigSnapshot } from '#/config/AppFixedConfigAccessor';
import { useAppFixedConfig } from '#/config/AppFixedConfigProvider';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { formatSummaryQuantity } from '#/order/lines/orderTexts';
import { OrderDetailDivider, OrderDetailRow, OrderDetailSection } from '#/order/saved/orderDetailPieces';
import { SalesOrderDetailFooter } from '#/order/saved/SalesOrderDetailFooter';
import { SavedOrderLines } from '#/order/saved/SavedOrderLines';
import { buildOrderSelectedProducts } from '#/order/selected-list/buildOrderSelectedProducts';
import { productCountOf } from '#/order/workflow/page/orderPageRules';
import { useTranslate } from '#/ui/language/useTranslate';
import { noteText } from '#/utils/htmlText';
import { formatNumberToEn } from '#/utils/numberText';
import { stockInAmountText, stockInCurrencySymbol } from './stockInAmountText';
import { stockInOf } from './stockInModule';
import { stockInOrderConfig } from './stockInOrderConfig';
import { stockInOrderDisplayDate } from './stockInOrderDates';
import {
  resolveStockInOrderDetailPolicy,
  resolveStockInOrderDetailProductPermission,
  type StockInOrderDetailPolicy,
} from './stockInOrderDetailPolicy';

interface Props {
  draft: OrderDraft;
  config: AppFixedConfigSnapshot;
  onPreview: (urls: string[], index: number) => void;
}

/** The saved stock-in's lines between its details and its notes. */
export function StockInOrderDetailLines({ draft, config, onPreview }: Props) {
  const { items } = draft;
  const t = useTranslate();
  // Resolved once here and passed down to the header, so that its optional rows and the money in
  // the footer follow the same configuration snapshot.
  const policy = resolveStockInOrderDetailPolicy(config);
  const { displayConfig, moneyLength, showMoney } = policy;
  // Product lines have a permission of their own, resolved apart from the policy, whose
  // `showMoney` governs the footer's amount.
  const model = buildOrderSelectedProducts({
    items,
    displayConfig,
    permission: resolveStockInOrderDetailProductPermission(config),
    currencySymbol: stockInCurrencySymbol(draft),
    orderType: 'stock-in-order',
  });
  // The footer's quantity loses its thousands separators, so 1,200 is shown as 1200. Its label
  // speaks of boxes when the display configuration has the capability enabled.
  return (
    <SavedOrderLines
      model={model}
      sectionHeaderBackgroundColor={stockInOrderConfig.productEntry?.selectedProductHeaderBackgroundColor}
      listHeaderComponent={<Head draft={draft} policy={policy} />}
      listFooterComponent={<Notes draft={draft} />}
      onPreview={onPreview}
      footer={
        <SalesOrderDetailFooter
          productCount={String(productCountOf(items))}
          quantityLabel={t(displayConfig.capabilityEnabled ? 'Total box quantity' : 'total quantity')}
          quantityText={formatSummaryQuantity(items).replaceAll(',', '')}
          showMoney={showMoney}
          amountLabel={t('aggregate amount')}
          amountText={stockInAmountText(draft, moneyLength)}
        />
      }
    />
  );
}

function Head({ draft, policy }: { draft: OrderDraft; policy: StockInOrderDetailPolicy }) {
  const t = useTranslate();
  // The date is written with the provider's current configuration, whereas the policy comes from
  // the snapshot the parent holds.
  const { objectForNestedKeyPath } = useAppFixedConfig();
  // The exchange rates fall back to an empty list, since an order without them would otherwise
  // fail at the `map` below.
  const { receiptNo, warehouseName, freightCurrencyName, exchangeRates = [] } = stockInOf(draft);
  // A freight that is missing or not a number counts as 0 and is still shown, with the policy's
  // price decimals. The freight currency falls back to the order's currency only when it is null
  // or undefined; an empty name stays empty. The trim takes off the space that a missing currency
  // number leaves at either end of a rate's label.
  return (
    <>
      <OrderDetailSection>
        <OrderDetailRow label={t('Warehousing No.')} value={draft.orderNo} />
        <OrderDetailRow label={t('Receipt No.')} value={receiptNo} />
        <OrderDetailRow
          label={t('Date of storage')}
          value={stockInOrderDisplayDate(draft.saleDate, objectForNestedKeyPath)}
        />
        {policy.showWarehouse && <OrderDetailRow label={t('warehouse')} value={warehouseName} />}
        {policy.showLogisticsFunds && (
          <>
            <OrderDetailRow label={t('Logistics company')} value={draft.logisticsName} />
            <OrderDetailRow
              label={t('Freight')}
              value={formatNumberToEn(Number(draft.extraFeeAmount) || 0, policy.priceLength)}
            />
            <OrderDetailRow label={t('Freight currency')} value={freightCurrencyName ?? draft.currencyName} />
          </>
        )}
        {policy.showExchangeRate &&
          exchangeRates.map(({ key, fromCurrencyNo, toCurrencyNo, rate }) => (
            <OrderDetailRow
              key={key}
              label={`${fromCurrencyNo} ${t('to')} ${toCurrencyNo}`.trim()}
              value={rate}
            />
          ))}
      </OrderDetailSection>
      <OrderDetailDivider />
      <OrderDetailSection>
        <OrderDetailRow label={t('Product details')} />
      </OrderDetailSection>
    </>
  );
}

function Notes({ draft }: { draft: OrderDraft }) {
  const t = useTranslate();
  // The document's own record of who made it and when comes first. `||` lets an empty text there
  // fall back to the draft's fields, which `??` would not do.
  const { meta } = draft.document;
  return (
    <>
      <OrderDetailDivider />
      <OrderDetailSection>
        <OrderDetailRow label={t('Note')} value={noteText(draft.remark)} multiline={true} />
        <OrderDetailRow label={t('document making time')} value={meta.createdAt || draft.createdAt} />
        <OrderDetailRow
          label={t('document making officer')}
          value={meta.createdByName || draft.createdByName}
        />
      </OrderDetailSection>
    </>
  );
}
