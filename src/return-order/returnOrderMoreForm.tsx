/*
 * Declares the form of a return order as data: sections of fields that read their value from the
 * draft, decide whether they show, and answer input with a patch to the draft. Much is taken over
 * from the sales order's form, with members after a spread replacing what differs for returns.
 * Settings and most labels are read through functions and getters, so they are looked up on use
 * and not when the module loads.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMoreFormFieldConfig, OrderMoreFormSection } from '#/order/draft/orderMoreForm';
import { dateField, remark, shownText } from '#/order/form/basicOrderMoreForm';
import { fetchBasicCompanyOptions } from '#/order/form/orderMoreOptions';
import {
  OrderMoreMultilineValue,
  OrderMoreMutedValueText,
  OrderMoreSearchIcon,
} from '#/order/form/orderMorePieces';
import { firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import {
  saleAdvanceEnabled,
  salesOrderSupportsMultipleBasics,
  salesOrderUserBasicIds,
} from '#/order/lines/salesOrderPolicies';
import { formatMoney } from '#/payments/moneyTexts';
import { buildReturnOrderTaxAmountPatch, enableReturnOrderTaxPatch } from '#/payments/returnOrderAmounts';
import { SalesOrderTaxAction } from '#/payments/SalesOrderTaxAction';
import { choice, isUnsaved, productAmount, salesmanField } from '#/sales-order/salesOrderMoreForm';
import { salesOrderTaxSwitchedOn } from '#/sales-order/salesOrderSettings';
import { trimmedText } from '#/utils/textOf';
import { ReturnOrderRefundAction } from './ReturnOrderRefundAction';

/** Sales belong to the company that sold: with another one the links are void. */
const basicName: OrderMoreFormFieldConfig = {
  ...choice('basicId', 'basicName'),
  key: 'basicName',
  // A getter, so that the translation happens when the label is read. Spreading this object would
  // freeze the text.
  get label() {
    return `${t('Corporate name')} *`;
  },
  // The same name without the asterisk that marks a required field.
  get validationLabel() {
    return t('Corporate name');
  },
  // Typed text names no known company yet, so the id is emptied until a suggestion is picked.
  setValue: (_, text) => ({ basicId: '', basicName: text, relatedSalesOrders: [] }),
  fetchOptions: query => fetchBasicCompanyOptions(query, 'order-more-basic-company-search'),
  onSelectOption: (_, { id, value }) => ({ basicId: id, basicName: value, relatedSalesOrders: [] }),
  // A user with exactly one company has nothing to choose and sees the field only if the draft
  // already names one.
  visible: draft =>
    salesOrderSupportsMultipleBasics() &&
    (trimmedText(draft.basicName) !== '' || salesOrderUserBasicIds().length !== 1),
  editable: isUnsaved,
  renderValue: () => <OrderMoreSearchIcon />,
};

const relatedSalesOrders: OrderMoreFormFieldConfig = {
  key: 'relatedSalesOrders',
  labelKey: 'link_sales_order',
  type: 'action',
  // A draft without the list counts as having no links and shows an empty text.
  getValue: ({ relatedSalesOrders: orders = [] }) => orders.map(({ orderNo }) => orderNo).join('，'),
  visible: () => firstConfigText(readFixedConfig, ['config.sale.return_deduction']) !== '1',
  editable: canLinkSales,
  // Uses the same condition as `editable`, so the arrow appears only where the draft allows
  // linking.
  renderValue: ({ draft, value }) =>
    canLinkSales(draft) ? (
      <OrderMoreMultilineValue showArrow={true}>{String(value)}</OrderMoreMultilineValue>
    ) : (
      <OrderMoreMutedValueText>{String(value)}</OrderMoreMutedValueText>
    ),
};

/** A return order's fields beside its lines. */
export const returnOrderMoreForm: readonly OrderMoreFormSection[] = [
  {
    key: 'return-order-base',
    fields: [
      basicName,
      {
        ...dateField('saleDate', 'second'),
        // Must stand after the spread to replace the label that `dateField` brings.
        get label() {
          return `${t('return_date')} *`;
        },
      },
      salesmanField('return-order-salesman-search'),
      relatedSalesOrders,
    ],
  },
  {
    key: 'return-order-amount',
    fields: [
      {
        ...productAmount,
        // Pressing the amount turns the tax on. The patch starts from the latest draft because the
        // rendered one may lag behind an edit just made.
        onPress({ getLatestDraft, editable, onDraftChange }) {
          if (editable) onDraftChange?.(enableReturnOrderTaxPatch(getLatestDraft()));
        },
      },
    ],
  },
  {
    key: 'return-order-tax-and-refund',
    fields: [
      {
        key: 'taxGroup',
        type: 'dynamicGroup',
        fullWidthValue: true,
        getValue: draft => draft.taxAmount,
        // Needs both the setting and a draft with tax, so the group disappears once the tax is
        // cancelled.
        visible: draft => salesOrderTaxSwitchedOn() && draft.taxEnabled,
        scrollToFieldOnPress: 'productAmount',
        // Lends the sales order's tax control the patch builder for returns, so that amounts
        // follow their rules. The scroll is requested before the tax is cancelled, while this
        // group is still there.
        renderValue: ({ draft, editable, requestScrollOnPress, ...context }) => (
          <SalesOrderTaxAction
            draft={draft}
            getDraft={context.getDraft}
            onDraftChange={context.onDraftChange}
            onFieldFocus={context.onFieldFocus}
            onFieldBlur={context.onFieldBlur}
            scrollAnchorRef={context.scrollAnchorRef}
            onScrollAnchorLayout={context.onScrollAnchorLayout}
            onBeforeCancelTax={requestScrollOnPress}
            buildAmountPatch={buildReturnOrderTaxAmountPatch}
            showTaxCollection={false}
            taxCancelable={editable}
          />
        ),
      },
      {
        key: 'refund',
        type: 'dynamicGroup',
        fullWidthValue: true,
        // In a return, the received amount is what was refunded.
        getValue: draft => draft.receivedAmount,
        visible: () => saleAdvanceEnabled(),
        // Gets the draft for display and `getDraft` to read it again later, when a refund is
        // entered.
        renderValue: ({ draft, getDraft, onDraftChange }) => (
          <ReturnOrderRefundAction
            draft={draft}
            getDraft={getDraft}
            amountText={formatMoney(draft.receivedAmount)}
            onDraftChange={onDraftChange}
          />
        ),
      },
    ],
  },
  {
    key: 'return-order-more-info',
    fields: [
      { ...remark, textPanelHeaderButtonTextAutoFit: true },
      { ...shownText('createdAt'), labelKey: 'document making time', visible: isSaved },
      { ...shownText('createdByName'), labelKey: 'document making officer', visible: isSaved },
    ],
  },
];

/**
 * Who made the document and when is shown for saved drafts only.
 */
function isSaved(draft: OrderDraft): boolean {
  return !isUnsaved(draft);
}

/** The server offers the sales of one customer, one company and one currency. */
function canLinkSales({ customerId, basicId, currencyId }: OrderDraft): boolean {
  // All three must be settled first, so without a customer, a company or a usable currency the
  // links are shown muted.
  return trimmedText(customerId) !== '' && trimmedText(basicId) !== '' && isUsableCurrencyId(currencyId);
}
