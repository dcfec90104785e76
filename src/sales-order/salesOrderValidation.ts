/*
 * Finds what keeps a sales order from being saved and what the user has to confirm beforehand.
 * Currency, customer and lines are checked one after the other, and the first that is missing is
 * reported alone; after that, faulty quantities and empty header fields are gathered and reported
 * together. Confirmations are worked out separately: they ask about prices of zero and about an
 * amount below the least purchase, which is measured on the lines as they are sent. Which checks
 * apply depends on the company's settings.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSaveConfirmation, OrderValidationIssue } from '#/order/draft/OrderWorkflowConfig';
import { requiredIssue } from '#/order/form/requiredIssue';
import { type ConfigReader, readFixedConfig } from '#/order/lines/configReading';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal, saleQuantityError } from '#/order/lines/orderArithmetic';
import { distinctTexts } from '#/order/lines/orderTexts';
import { salesOrderMoneyDecimalPlaces } from '#/order/lines/orderTotals';
import {
  resolveSaleProductConfigFromAccessor,
  saleProductQuantityMultiplier,
} from '#/order/lines/productConfig';
import { salesOrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import {
  hasDefaultReference,
  salesOrderSupportsMultipleBasics,
  salesOrderUsesMultipleCurrencies,
} from '#/order/lines/salesOrderPolicies';
import { resolveOrderDocumentNumberAccess } from '#/order/workflow/orderDocumentNumber';
import { trimmedText } from '#/utils/textOf';
import { salesmanRequired, showCompanyField } from './salesOrderSettings';
import { salesOrderProductAmountForMinimum } from './salesOrderSubmitCommand';

/** What keeps an order from being saved. The first three leave nothing else to check. */
export function salesOrderValidationIssues(draft: OrderDraft): OrderValidationIssue[] {
  if (salesOrderUsesMultipleCurrencies() && !isUsableCurrencyId(draft.currencyId)) {
    return [{ message: t('please_select_currency_first') }];
  }
  if (isEmpty(draft.customerId)) {
    // If a name was typed, the message says that this customer doesn't exist; if not, the field is
    // merely reported as required.
    return [
      unknownCustomerIssue(draft) ?? {
        ...requiredIssue('Customers', 'customerId'),
        revealPrimaryField: true,
      },
    ];
  }
  if (draft.items.length === 0) {
    return [{ message: t('Please add product first'), revealSelectedProducts: true }];
  }
  return [...quantityIssues(draft.items), ...headerIssues(draft)];
}

/** A name that was typed, but belongs to no customer. */
export function unknownCustomerIssue({
  customerId,
  customerName,
}: OrderDraft): OrderValidationIssue | undefined {
  const name = trimmedText(customerName);
  // A customer who has an id is known, whatever the name says. Without a name there is nothing to
  // call unknown, and the caller has to report the empty field itself.
  if (!isEmpty(customerId) || name === '') return undefined;
  return {
    fieldKey: 'customerId',
    revealPrimaryField: true,
    message: `${t('Customers')}：${name} ${t('not_exist')}`,
  };
}

/** Prices depend on the company that sells. */
export function missingCompanyIssue(
  { basicId }: OrderDraft,
  read: ConfigReader,
): OrderValidationIssue | undefined {
  // Looks at the id alone, whereas `headerIssues` is content with a company's name.
  return salesOrderSupportsMultipleBasics(read) && !hasDefaultReference(basicId, '')
    ? requiredIssue('Corporate name', 'basicName')
    : undefined;
}

export function salesOrderSaveConfirmations({ items }: OrderDraft): OrderSaveConfirmation[] {
  // The question about prices comes before the one about the amount; a check that has nothing to
  // ask gives undefined and drops out.
  return [zeroPriceConfirmation(items), salesOrderMinimumSaveConfirmation(items)].filter(
    confirmation => confirmation !== undefined,
  );
}

function quantityIssues(items: readonly OrderItem[]): OrderValidationIssue[] {
  const config = resolveSaleProductConfigFromAccessor();
  // Each faulty line gives an issue of its own that starts with its product number. The multiplier
  // is passed along because a line may count cartons: 3 of 6 stand for 18 pieces.
  return items.flatMap(({ quantity, capability, productNo }) => {
    const error = saleQuantityError(
      quantity,
      saleProductQuantityMultiplier(capability),
      config,
      'calculated',
    );
    return error ? [{ message: `${trimmedText(productNo)}: ${t(error)}` }] : [];
  });
}

function headerIssues(draft: OrderDraft): OrderValidationIssue[] {
  // A number that the user can't see is not asked for, since there would be no field to enter it
  // in.
  const showsNumber = resolveOrderDocumentNumberAccess(salesOrderDocumentNumberPolicy(), draft).visible;
  const hasSalesman = hasDefaultReference(draft.salesmanId, draft.salesmanName);
  // The order here is the order of the messages. Where the company field isn't shown, a missing
  // company is still reported, but without a field to lead the user to.
  const checks: [isMissing: boolean, labelKey: string, fieldKey?: string][] = [
    [showsNumber && isEmpty(draft.orderNo), 'Sales order No.', 'orderNo'],
    [
      isEmpty(draft.basicId) && isEmpty(draft.basicName),
      'Corporate name',
      showCompanyField() ? 'basicName' : undefined,
    ],
    [salesmanRequired() && !hasSalesman, 'Salesman', 'salesman'],
    [isEmpty(draft.saleDate), 'Sales Date', 'saleDate'],
    [isEmpty(draft.deliveryDate), 'Estimated delivery date', 'deliveryDate'],
    [
      isEmpty(draft.salesOrderTypeId) && isEmpty(draft.salesOrderTypeName),
      'sales_order_type',
      'salesOrderTypeName',
    ],
  ];
  return checks
    .filter(([isMissing]) => isMissing)
    .map(([, labelKey, fieldKey]) => requiredIssue(labelKey, fieldKey));
}

function zeroPriceConfirmation(items: readonly OrderItem[]): OrderSaveConfirmation | undefined {
  // A price that is missing counts like one of 0. A product that stands on several lines is named
  // once.
  const productNos = distinctTexts(items.filter(({ price }) => !price).map(({ productNo }) => productNo));
  if (productNos.length === 0) return undefined;
  return {
    message: withValue('unit_price_product_is_zero_sure_to_save_it', productNos.join(',')),
    cancelText: t('Cancel'),
    confirmText: t('Preservation'),
  };
}

function salesOrderMinimumSaveConfirmation(items: readonly OrderItem[]): OrderSaveConfirmation | undefined {
  const minimum = readFixedConfig('config.min_purchase_amount');
  const isGiven = typeof minimum === 'number' || typeof minimum === 'string';
  const text = isGiven ? String(minimum).trim() : '';
  // The pattern has to come first, as the constructor throws on text that is no number and would
  // accept "Infinity". "100", ".5" and "1e3" pass; an empty text or "1,000" doesn't. A minimum of
  // 0 or less asks for nothing either.
  if (!/^[+-]?(?:\d+\.?\d*|\.\d+)(?:e[+-]?\d+)?$/i.test(text) || !new ExactDecimal(text).greaterThan(0)) {
    return undefined;
  }
  const amount = salesOrderProductAmountForMinimum(items, salesOrderMoneyDecimalPlaces());
  // Reaching the minimum exactly is enough: an amount of 13.00 passes at 13 and leads to the
  // question at 13.01.
  if (!amount.lessThan(text)) return undefined;
  return {
    message: withValue('product_purchase_amount_below_xx_save', String(minimum)),
    cancelText: t('Cancel'),
    confirmText: t('Confirm'),
  };
}

/**
 * Fills in only the first "XX"; a text without one stays as it is.
 */
function withValue(key: string, value: string): string {
  // A function, since a "$" in the value would stand for something else.
  return t(key).replace('XX', () => value);
}

/**
 * Text that consists of blanks alone counts as empty, too.
 */
function isEmpty(value: unknown): boolean {
  return trimmedText(value) === '';
}
