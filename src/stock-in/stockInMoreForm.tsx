/*
 * Describes the form for a stock-in's fields beside its lines, and how an edit flows back. Fields
 * read their value from the draft they are given and answer an edit with a patch, leaving the
 * draft itself untouched. Rows for exchange rates and products are made from the draft's contents,
 * so the form has to be resolved again when these change. A new date runs in two stages: the old
 * rates are emptied at once, and those of the new day are merged in when they arrive.
 */
import type { StockInExchangeRate } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type {
  OrderMoreFieldRenderContext,
  OrderMoreFormFieldConfig,
  OrderMoreFormSection,
} from '#/order/draft/orderMoreForm';
import { dateField, logisticsCompany, remark, shownText } from '#/order/form/basicOrderMoreForm';
import { OrderMoreDateIcon, OrderMoreMutedValueText } from '#/order/form/orderMorePieces';
import { requiredIssue } from '#/order/form/requiredIssue';
import type { OrderItem } from '#/order/lines/OrderItem';
import { firstTextValue } from '#/order/lines/orderTexts';
import { resolveOrderPriceDecimalPlaces } from '#/order/lines/productConfig';
import {
  stockInDeliveryFeeDetailEnabled,
  stockInExchangeRateEnabled,
  stockInFreightFieldsEnabled,
  stockInLogisticsCurrencyIds,
  stockInPerCartonFieldsEnabled,
  stockInProductEditPolicy,
} from '#/order/lines/stockInOrderSwitches';
import { typedDecimal } from '#/utils/numberText';
import { trimmedText } from '#/utils/textOf';
import { StockInFreightCurrencySelector } from './StockInFreightCurrencySelector';
import { fetchStockInExchangeRates } from './stockInExchangeRates';
import { stockInProductExtraGroupKey } from './stockInLineKeys';
import { stockInOf, withStockIn } from './stockInModule';
import { stockInOrderDisplayDate } from './stockInOrderDates';

/** A stock-in's fields beside its lines. Rates and products have rows of their own. */
export function resolveStockInMoreForm(draft: OrderDraft): readonly OrderMoreFormSection[] {
  const { exchangeRates = [] } = stockInOf(draft);
  return [
    {
      key: 'base',
      fields: [
        { ...shownText('orderNo'), labelKey: 'Warehousing No.' },
        receiptNo,
        saleDate,
        logisticsName(draft),
        freightAmount,
        ...exchangeRates.map(exchangeRateField),
        ...productExtraFields(draft.items),
      ],
    },
    {
      key: 'moreInfo',
      fields: [
        { ...remark, tall: false, textPanelConfirmButtonAutoWidth: true },
        { ...shownText('createdAt'), labelKey: 'document making time' },
        { ...shownText('createdByName'), labelKey: 'document making officer' },
      ],
    },
  ];
}

/** The key of a rate's row. */
export function exchangeRateFieldKey({ key }: StockInExchangeRate): string {
  // Keys may come with spaces: " 4" gives "exchangeRate-4". Only the row's name is trimmed; the
  // rate itself is still found by its key as it stands.
  return `exchangeRate-${key.trim()}`;
}

/**
 * Without a container the id is blank, which counts as 0 and leaves the field open. An id that is
 * no number compares false and locks it, as a positive one does.
 */
const receiptNo: OrderMoreFormFieldConfig = {
  key: 'receiptNo',
  labelKey: 'Receipt No.',
  type: 'text',
  inputPlaceholder: '',
  getValue: draft => stockInOf(draft).receiptNo ?? '',
  setValue: (draft, text) => withStockIn(draft, { receiptNo: text }),
  // The container that the goods came in settles the number.
  editable: draft =>
    Number(trimmedText(stockInOf(draft).loadContainerId)) <= 0 &&
    !stockInProductEditPolicy(draft).isProduction,
};

const saleDate: OrderMoreFormFieldConfig = {
  ...dateField('saleDate', 'day'),
  labelKey: 'Date of storage',
  // Date and emptied rates go into one patch, so no draft ever holds the new day with the old
  // day's rates. The same day in another notation leaves the rates alone.
  setValue: (draft, date) => ({
    saleDate: date,
    ...(stockInExchangeRateEnabled() && !isSameDay(date, draft.saleDate) && withoutRates(draft)),
  }),
  // Resolves to a function and not to a patch, because the draft may change during the request.
  // `draft` is how things stood when the rates were asked for; `latest` is what the function is
  // given once they are there. Without rates there is no follow-up.
  async onDateConfirm({ draft, value }) {
    const rates =
      stockInExchangeRateEnabled() && value !== '' ? await fetchStockInExchangeRates(value) : undefined;
    return rates && (latest => withRatesOfDay(rates, draft, latest));
  },
  renderValue: ({ draft }) => (
    <>
      <OrderMoreMutedValueText>{stockInOrderDisplayDate(draft.saleDate)}</OrderMoreMutedValueText>
      <OrderMoreDateIcon />
    </>
  ),
};

/**
 * Compares the days as they are displayed, so that two notations of one day are equal.
 */
const isSameDay = (a: string, b: string) => stockInOrderDisplayDate(a) === stockInOrderDisplayDate(b);

/** Those of another day must not be stored, however late the new ones come: without them the save asks for them. */
function withoutRates(draft: OrderDraft): OrderDraftPatch {
  // The rows stay with their currencies and only the rates go blank, so the fields remain for the
  // user to fill.
  return withStockIn(draft, { exchangeRates: ratesOf(draft).map(row => ({ ...row, rate: '' })) });
}

/** What the user has typed since they were asked for stays. */
function withRatesOfDay(
  rates: readonly StockInExchangeRate[],
  asked: OrderDraft,
  latest: OrderDraft,
): OrderDraftPatch {
  // The new day's rows decide which rates there are; a row that the server no longer names is
  // dropped, even if something was typed in it.
  const exchangeRates = rates.map(row => {
    const rate = rateOf(latest, row.key);
    // A rate counts as typed if it is filled in and differs from what stood there at the request.
    // Asked with a blank and now 0.3, it stays 0.3 whatever the server says; still blank, it takes
    // the server's.
    return rate === '' || rate === rateOf(asked, row.key) ? row : { ...row, rate };
  });
  return withStockIn(latest, { exchangeRates });
}

/**
 * The star follows the draft, while the label for messages leaves it out. The field isn't marked
 * as required, since stockInOrderIssue reports a missing carrier when saving.
 */
function logisticsName(draft: OrderDraft): OrderMoreFormFieldConfig {
  return {
    ...logisticsCompany,
    labelKey: undefined,
    get label() {
      return t('Logistics company') + (stockInFreightFieldsEnabled(draft) ? ' *' : '');
    },
    get validationLabel() {
      return t('Logistics company');
    },
    required: false,
  };
}

const freightAmount: OrderMoreFormFieldConfig = {
  key: 'freightAmount',
  // A getter, because this object is made once when the module loads: the text is translated each
  // time it is read.
  get label() {
    return `${t('Freight')} *`;
  },
  type: 'numberInput',
  inputPlaceholder: () => t('Sum'),
  selectTextOnFocus: true,
  visible: stockInFreightFieldsEnabled,
  // Thousands separators are taken out for editing, so "1,200.5" is shown as "1200.5".
  getValue: draft => trimmedText(stockInOf(draft).freightAmount).replaceAll(',', ''),
  normalizeInput: text => typedDecimal(text, resolveOrderPriceDecimalPlaces()),
  // The freight is kept twice, as typed text and as a number in `extraFeeAmount`, and both must
  // change together. Text that is no number yet, such as ".", counts as 0 there.
  setValue: (draft, text) => ({
    ...withStockIn(draft, { freightAmount: text }),
    extraFeeAmount: Number(text) || 0,
  }),
  // The currency stands at the row's end.
  validationTipBeforeSuffix: message => message === requiredIssue('Freight').message,
  renderValue: context => <FreightCurrency {...context} />,
};

function FreightCurrency({ draft, getDraft, onDraftChange }: OrderMoreFieldRenderContext) {
  const { freightCurrencyId = '', freightCurrencyName = '' } = stockInOf(draft);
  // The choice is applied to the draft of that moment, from `getDraft`, and not to the one
  // rendered, or edits made in between would be lost.
  return (
    <StockInFreightCurrencySelector
      currencyId={freightCurrencyId}
      currencyName={freightCurrencyName}
      currencyIds={stockInLogisticsCurrencyIds()}
      onSelect={({ id, value }) =>
        onDraftChange?.(withStockIn(getDraft(), { freightCurrencyId: id, freightCurrencyName: value }))
      }
    />
  );
}

const ratesOf = (draft: OrderDraft) => stockInOf(draft).exchangeRates ?? [];
/**
 * A missing row reads as a blank rate, which withRatesOfDay takes as nothing typed.
 */
const rateOf = (draft: OrderDraft, rateKey: string) =>
  ratesOf(draft).find(({ key }) => key === rateKey)?.rate ?? '';

function exchangeRateField(rate: StockInExchangeRate): OrderMoreFormFieldConfig {
  return {
    ...typedNumber,
    key: exchangeRateFieldKey(rate),
    get label() {
      return `${rate.fromCurrencyNo} ${t('to')} ${rate.toCurrencyNo} *`;
    },
    visible: () => stockInExchangeRateEnabled(),
    // Read from the draft by key and not from the row captured here, which would go stale with the
    // first edit.
    getValue: draft => rateOf(draft, rate.key),
    setValue: (draft, text) =>
      withStockIn(draft, {
        exchangeRates: ratesOf(draft).map(row => (row.key === rate.key ? { ...row, rate: text } : row)),
      }),
  };
}

type ProductExtra = 'deliveryFeeDetail' | 'perSize' | 'perCapability';

const extraLabels: Record<ProductExtra, () => string> = {
  deliveryFeeDetail: () => `${t('Freight')} ${t('details')}`,
  perSize: () => t('Cubic per box'),
  perCapability: () => t('Weight per carton'),
};

/** For each product of each supplier: its share of the freight, or the measures of its cartons. */
function productExtraFields(items: readonly OrderItem[]): OrderMoreFormFieldConfig[] {
  // Both switches may be on, and each product then gets three rows, with the freight share first.
  const extras: ProductExtra[] = [
    ...(stockInDeliveryFeeDetailEnabled() ? (['deliveryFeeDetail'] as const) : []),
    ...(stockInPerCartonFieldsEnabled() ? (['perSize', 'perCapability'] as const) : []),
  ];
  if (extras.length === 0) return [];
  const products = new Map<string, OrderItem>();
  for (const item of items) {
    const group = stockInProductExtraGroupKey(item);
    // The first line of a product stands for its group and gives the row its name. Lines of
    // products A, B and A make two groups, at positions 0 and 1.
    if (!products.has(group)) products.set(group, item);
  }
  return [...products].flatMap(([group, product], position) =>
    extras.map(extra => productExtraField(group, product, position, extra)),
  );
}

function productExtraField(
  group: string,
  { productNo, productName }: OrderItem,
  position: number,
  extra: ProductExtra,
): OrderMoreFormFieldConfig {
  // Lines are matched anew on each call, so lines added to the product later are covered too.
  const isOfGroup = (item: OrderItem) => stockInProductExtraGroupKey(item) === group;
  return {
    ...typedNumber,
    key: `stockInProductExtra-${position}-${extra}`,
    get label() {
      return `${firstTextValue(productNo, productName) || t('product')} · ${extraLabels[extra]()}`;
    },
    editable: draft => stockInProductEditPolicy(draft).allowProductQuantityEdit,
    // Shows the first value that is filled in among the product's lines, so a line without one
    // doesn't hide it.
    getValue: ({ items }) =>
      items.find(item => isOfGroup(item) && trimmedText(item[extra]) !== '')?.[extra] ?? '',
    // Writes the text to every line of the product, which keeps them in agreement.
    setValue: ({ items }, text): OrderDraftPatch => ({
      items: items.map(item => (isOfGroup(item) ? { ...item, [extra]: text } : item)),
    }),
  };
}

const typedNumber = {
  type: 'numberInput',
  inputPlaceholder: '',
  selectTextOnFocus: true,
  // No number of decimals is passed here, unlike for the freight, which is held to that of prices.
  normalizeInput: (text: string) => typedDecimal(text),
} as const;
