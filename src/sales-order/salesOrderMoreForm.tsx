/*
 * Describes the fields of a sales order beside its lines as configuration objects, grouped into
 * sections. A field reads its value from the draft and hands edits back as a patch; edits that
 * touch money go through the amount calculation so that the totals follow. Labels, visibility and
 * editability that hang on settings are worked out when asked for, not when the module loads. For
 * the carrier, the draft also remembers whose data the address holds, which keeps a retyped name
 * from overwriting the user's entries.
 */
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderMoreFormFieldConfig, OrderMoreFormSection } from '#/order/draft/orderMoreForm';
import {
  dateField,
  logisticsCompany,
  remark,
  shippingAddress,
  shownText,
} from '#/order/form/basicOrderMoreForm';
import {
  fetchBasicCompanyOptions,
  fetchLogisticsCompanyOptions,
  fetchSalesmanOptions,
  type LogisticsCompanyOption,
} from '#/order/form/orderMoreOptions';
import {
  OrderMoreActionValue,
  OrderMoreAddressValue,
  OrderMoreCornerMark,
  OrderMoreMutedValueText,
  OrderMoreOutlineTag,
  OrderMoreSearchIcon,
  OrderMoreTaxTag,
  OrderMoreValueText,
} from '#/order/form/orderMorePieces';
import { firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import { format, parse, sanitizeInput, sum } from '#/order/lines/decimalUnits';
import { saleTotalQuantity } from '#/order/lines/orderArithmetic';
import { formatSummaryQuantity } from '#/order/lines/orderTexts';
import {
  buildSalesOrderAmountPatch,
  canWipeZeroAmount,
  hasSalesOrderTax,
  salesOrderMoneyDecimalPlaces,
  wipeZeroPatch,
} from '#/order/lines/orderTotals';
import {
  resolveSaleProductConfigFromAccessor,
  saleProductQuantityMultiplier,
} from '#/order/lines/productConfig';
import { saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import { salesOrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { saleAdvanceEnabled } from '#/order/lines/salesOrderPolicies';
import { salesOrderShippingAddressLines } from '#/order/lines/shippingAddress';
import { createOrderDocumentNumberField } from '#/order/workflow/orderDocumentNumber';
import { SalesOrderExtraChargeAction } from '#/payments/SalesOrderExtraChargeAction';
import { SalesOrderPaymentAction } from '#/payments/SalesOrderPaymentAction';
import { SalesOrderTaxAction } from '#/payments/SalesOrderTaxAction';
import { Pressable } from '#/ui/Pressable';
import { Text } from '#/ui/Text';
import { normalStyles } from '#/ui/theme';
import { trimmedText } from '#/utils/textOf';
import { enableSalesOrderTax } from './enableSalesOrderTax';
import { askSalesOrderTypes } from './salesOrderApi';
import {
  canViewSalesOrderProductAmount,
  salesmanMode,
  salesmanRequired,
  salesOrderTaxSwitchedOn,
  showCompanyField,
} from './salesOrderSettings';

/**
 * The company can be changed only until the order is saved; after that the search icon goes as
 * well.
 */
const basicName: OrderMoreFormFieldConfig = {
  ...choice('basicId', 'basicName'),
  key: 'basicName',
  // A getter, so the text is translated when it is read. It has to stand in the literal itself:
  // spreading an object with a getter copies just the value of that moment.
  get label() {
    return `${t('Corporate name')} *`;
  },
  // The same name without the asterisk that marks the field as required.
  get validationLabel() {
    return t('Corporate name');
  },
  fetchOptions: query => fetchBasicCompanyOptions(query, 'sales-order-basic-company-search'),
  visible: () => showCompanyField(),
  editable: isUnsaved,
  renderValue: ({ draft }) => isUnsaved(draft) && <OrderMoreSearchIcon />,
};

/**
 * The scene is passed on to the search for salesmen, so each caller can name its own.
 */
export function salesmanField(scene: string): OrderMoreFormFieldConfig {
  return {
    ...choice('salesmanId', 'salesmanName'),
    key: 'salesman',
    get label() {
      return salesmanRequired() ? `${t('Salesman')} *` : t('Salesman');
    },
    get validationLabel() {
      return t('Salesman');
    },
    fetchOptions: query => fetchSalesmanOptions(query, scene),
    // Mode '0' hides the field, '1' shows it locked and without an icon, and any other mode lets
    // the user choose.
    visible: () => salesmanMode() !== '0',
    editable: () => salesmanMode() !== '1',
    renderValue: () => salesmanMode() !== '1' && <OrderMoreSearchIcon />,
  };
}

const salesLogisticsCompany: OrderMoreFormFieldConfig = {
  ...logisticsCompany,
  // Typed text no longer stands for a known carrier, so the id goes, but the former one is kept:
  // 'GLS' with id '5' edited to 'GLSx' gives an empty logisticsId and a formerLogisticsId of '5'.
  // Further typing carries that '5' along.
  setValue: (draft, text) => ({
    logisticsId: '',
    logisticsName: text,
    formerLogisticsId: lastLogisticsId(draft),
  }),
  fetchOptions: query => fetchLogisticsCompanyOptions(query, 'sales-order-logistics-company-search'),
  // The cast relies on fetchOptions above, whose options carry the telephone and contact.
  onSelectOption: (draft, option) => selectLogisticsCompanyOption(draft, option as LogisticsCompanyOption),
  visible: showLogisticsField,
};

/**
 * The name is picked from the list and not typed, and mustMatchOption overrides the true that
 * comes with choice.
 */
const salesOrderType: OrderMoreFormFieldConfig = {
  ...choice('salesOrderTypeId', 'salesOrderTypeName'),
  key: 'salesOrderTypeName',
  get label() {
    return `${t('sales_order_type')} *`;
  },
  get validationLabel() {
    return t('sales_order_type');
  },
  selectOnly: true,
  mustMatchOption: false,
  async fetchOptions() {
    const types = await askSalesOrderTypes();
    // A failed request is thrown, so that it does not look like a company without order types.
    if (!types) throw new Error(t('request_failed'));
    return types.map(({ id, name }) => ({ id, value: name }));
  },
  renderValue: () => <OrderMoreCornerMark />,
};

const totalQuantity: OrderMoreFormFieldConfig = {
  key: 'totalQuantity',
  labelKey: 'total quantity',
  type: 'readonly',
  // Quantities are summed with the multiplier that belongs to a line's capability, and the row is
  // shown only where capabilities are in use.
  getValue: ({ items }) =>
    formatSummaryQuantity(items, ({ quantity, capability }) =>
      saleTotalQuantity(quantity, saleProductQuantityMultiplier(capability)),
    ),
  visible: () => resolveSaleProductConfigFromAccessor().capabilityEnabled,
  renderValue: ({ value }) => <OrderMoreMutedValueText>{String(value)}</OrderMoreMutedValueText>,
};

/** Until tax is charged, the row is the button for it. */
export const productAmount: OrderMoreFormFieldConfig = {
  key: 'productAmount',
  labelKey: 'product_money',
  // Without the right to see amounts the label goes too, and only the tax tag remains.
  labelVisible: () => canViewSalesOrderProductAmount(),
  type: 'readonly',
  flexibleAmount: true,
  // Undefined, unlike 0, tells renderValue to print no amount at all.
  getValue: draft => (canViewSalesOrderProductAmount() ? draft.productAmount : undefined),
  // The row must stay for users who may not see amounts as long as tax can be added, because its
  // press is what adds it.
  visible: draft => canViewSalesOrderProductAmount() || canEnableSalesOrderTax(draft),
  editable: canEnableSalesOrderTax,
  scrollToFieldOnPress: 'taxGroup',
  onPress: enableSalesOrderTax,
  renderValue({ draft, value, editable, scrollAnchorRef, onScrollAnchorLayout }) {
    const amount = value === undefined ? '' : moneyText(draft.productAmount);
    // Both conditions matter: a form that is locked shows the plain amount even if the settings
    // would allow tax.
    if (!editable || !canEnableSalesOrderTax(draft)) {
      return <OrderMoreMutedValueText flexibleAmount={true}>{amount}</OrderMoreMutedValueText>;
    }
    const tag = (
      <OrderMoreTaxTag ref={scrollAnchorRef} onLayout={onScrollAnchorLayout}>
        {t('Taxes')}
      </OrderMoreTaxTag>
    );
    return <OrderMoreActionValue action={tag}>{amount}</OrderMoreActionValue>;
  },
};

const extraFee: OrderMoreFormFieldConfig = {
  key: 'extraFee',
  type: 'dynamicGroup',
  fullWidthValue: true,
  getValue: draft => draft.extraFeeAmount,
  renderValue: ({ draft, getDraft, onDraftChange }) => (
    <SalesOrderExtraChargeAction
      draft={draft}
      getDraft={getDraft}
      amountText={moneyText(draft.extraFeeAmount)}
      onDraftChange={onDraftChange}
    />
  ),
};

const discountAmount: OrderMoreFormFieldConfig = {
  key: 'discountAmount',
  labelKey: 'Discount amount2',
  type: 'numberInput',
  getValue: draft => moneyText(draft.discountAmount),
  // Input is cut to the same number of decimals that setValue parses with, so the typed text and
  // the stored amount agree.
  normalizeInput: text => sanitizeInput(text, salesOrderMoneyDecimalPlaces()),
  // The discount is not written alone; the totals that depend on it come back in the same patch.
  setValue: (draft, text) =>
    buildSalesOrderAmountPatch(draft, { discountAmount: parse(text, salesOrderMoneyDecimalPlaces()) }),
};

const taxGroup: OrderMoreFormFieldConfig = {
  key: 'taxGroup',
  type: 'dynamicGroup',
  fullWidthValue: true,
  getValue: draft => draft.taxPaidAmount,
  visible: draft => draft.taxEnabled,
  scrollToFieldOnPress: 'productAmount',
  // Cancelling the tax makes this group disappear, so the scroll to the product amount, where the
  // tax tag returns, is requested beforehand.
  renderValue: ({ draft, requestScrollOnPress, ...context }) => (
    <SalesOrderTaxAction
      draft={draft}
      getDraft={context.getDraft}
      onDraftChange={context.onDraftChange}
      onFieldFocus={context.onFieldFocus}
      onFieldBlur={context.onFieldBlur}
      scrollAnchorRef={context.scrollAnchorRef}
      onScrollAnchorLayout={context.onScrollAnchorLayout}
      onBeforeCancelTax={requestScrollOnPress}
    />
  ),
};

const receivedAmount: OrderMoreFormFieldConfig = {
  key: 'receivedAmount',
  type: 'dynamicGroup',
  fullWidthValue: true,
  getValue: receivedWithoutTax,
  visible: () => saleAdvanceEnabled(),
  // The text leaves out tax that is collected by itself, so it can be lower than the draft's
  // receivedAmount.
  renderValue: ({ draft, getDraft, onDraftChange }) => (
    <SalesOrderPaymentAction
      draft={draft}
      getDraft={getDraft}
      amountText={moneyText(receivedWithoutTax(draft))}
      onDraftChange={onDraftChange}
    />
  ),
};

/**
 * This row and taxIncludedUnreceivedAmount show the same amount and exclude each other by
 * hasSalesOrderTax; a change to one condition needs the same change in the other.
 */
const unreceivedAmount: OrderMoreFormFieldConfig = {
  ...arrears('unreceivedAmount'),
  visible: draft => !hasSalesOrderTax(draft) && canViewSalesOrderProductAmount(),
  renderValue({ draft, getDraft, onDraftChange }) {
    const amount = moneyText(draft.unreceivedAmount);
    if (!canWipeZeroAmount(draft.unreceivedAmount)) return <OrderMoreValueText>{amount}</OrderMoreValueText>;
    const wipe = (
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={() => {
          // Calculated from the draft at the time of the press, as it may have moved on since
          // rendering. An empty patch is not reported, so the order does not count as changed for
          // nothing.
          const patch = wipeZeroPatch(getDraft());
          if (Object.keys(patch).length > 0) onDraftChange?.(patch);
        }}
      >
        <OrderMoreOutlineTag>{t('wipeZero')}</OrderMoreOutlineTag>
      </Pressable>
    );
    return (
      <OrderMoreActionValue action={wipe}>
        <Text style={normalStyles.emphasisText}>{amount}</Text>
      </OrderMoreActionValue>
    );
  },
};

const taxIncludedUnreceivedAmount: OrderMoreFormFieldConfig = {
  ...arrears('taxIncludedUnreceivedAmount'),
  visible: draft => hasSalesOrderTax(draft) && canViewSalesOrderProductAmount(),
  renderValue: ({ draft }) => (
    <OrderMoreMutedValueText>{moneyText(draft.unreceivedAmount)}</OrderMoreMutedValueText>
  ),
};

/** A sales order's fields beside its lines. */
export const salesOrderMoreForm: readonly OrderMoreFormSection[] = [
  {
    key: 'base',
    fields: [
      createOrderDocumentNumberField({
        labelKey: 'Sales order No.',
        resolvePolicy: salesOrderDocumentNumberPolicy,
      }),
      basicName,
      salesmanField('sales-order-salesman-search'),
      {
        ...dateField('saleDate', 'second'),
        // Placed after the spread, so it replaces the label that dateField may bring.
        get label() {
          return `${t('Sales Date')} *`;
        },
      },
      {
        ...dateField('deliveryDate', 'day'),
        get label() {
          return `${t('Estimated delivery date')} *`;
        },
      },
      salesLogisticsCompany,
      salesOrderType,
    ],
  },
  { key: 'amount', fields: [totalQuantity, productAmount, extraFee, discountAmount] },
  { key: 'tax', fields: [taxGroup] },
  { key: 'payment', fields: [receivedAmount, unreceivedAmount, taxIncludedUnreceivedAmount] },
  {
    key: 'moreInfo',
    fields: [
      {
        ...shippingAddress,
        renderValue: ({ draft }) => (
          <OrderMoreAddressValue
            lines={salesOrderShippingAddressLines(draft.shippingAddress)}
            textAlign="left"
            showArrow={true}
          />
        ),
      },
      { ...remark, tall: true, textPanelCloseDuration: 0 },
      { ...shownText('createdAt'), labelKey: 'document making time' },
      { ...shownText('createdByName'), labelKey: 'document making officer' },
    ],
  },
];

/**
 * A logistics company's telephone and contact go onto the parcel. One that is only chosen again, as after a slip in its
 * name, leaves the parcel as the user has addressed it.
 */
export function selectLogisticsCompanyOption(
  draft: OrderDraft,
  { id, value, mobile, contact }: LogisticsCompanyOption,
): OrderDraftPatch {
  // Undefined ends the memory of a former carrier, and from here on logisticsId speaks for the
  // address again.
  const patch: OrderDraftPatch = { logisticsId: id, logisticsName: value, formerLogisticsId: undefined };
  // The address is left out of the patch when the carrier's data is there already, or when the
  // carrier has neither telephone nor contact to give.
  if (id === lastLogisticsId(draft) || (!mobile && !contact)) return patch;
  const { clientNumber, defaultCourier } = draft.shippingAddress;
  // A value that the carrier lacks does not erase the present one: telephone '555' with an empty
  // contact changes clientNumber and leaves defaultCourier.
  return {
    ...patch,
    shippingAddress: {
      ...draft.shippingAddress,
      clientNumber: mobile || clientNumber,
      defaultCourier: contact || defaultCourier,
    },
  };
}

/** The carrier whose data the parcel has. */
function lastLogisticsId({ logisticsId, formerLogisticsId }: OrderDraft): string {
  // An empty formerLogisticsId is meaningful and must not fall through to logisticsId: it says
  // that the address has no carrier's data yet, so even the same carrier brings its own. Only
  // undefined falls back.
  return formerLogisticsId ?? logisticsId;
}

/**
 * Serves both as the product amount's visibility and as its editability, so the tag vanishes as
 * soon as tax is on.
 */
export function canEnableSalesOrderTax(draft: OrderDraft): boolean {
  return salesOrderTaxSwitchedOn() && !draft.taxEnabled;
}

/** The name that the user types or chooses, with the id behind it. */
export function choice(
  idKey: 'basicId' | 'salesmanId' | 'salesOrderTypeId',
  nameKey: 'basicName' | 'salesmanName' | 'salesOrderTypeName',
): Omit<OrderMoreFormFieldConfig, 'key'> {
  // Id and name are written together. Typing 'Li' as salesman empties salesmanId, so a name never
  // keeps the id of someone chosen earlier; choosing an option sets both.
  return {
    type: 'autocomplete',
    inputPlaceholder: '',
    getValue: draft => draft[nameKey],
    setValue: (_, text) => ({ [idKey]: '', [nameKey]: text }),
    onSelectOption: (_, { id, value }) => ({ [idKey]: id, [nameKey]: value }),
    getSelectionId: draft => draft[idKey],
    mustMatchOption: true,
  };
}

function arrears(key: string): OrderMoreFormFieldConfig {
  return { key, labelKey: 'Arrears', type: 'numberPanel', getValue: draft => draft.unreceivedAmount };
}

export function isUnsaved(draft: OrderDraft): boolean {
  // An id made of spaces alone counts as unsaved too.
  return trimmedText(draft.document.meta.id) === '';
}

function showLogisticsField(draft: OrderDraft): boolean {
  const setting = firstConfigText(readFixedConfig, ['config.sale.show_logistics', 'sale.show_logistics']);
  // Without a setting the row appears only for an order that already names a carrier; with one,
  // only '1' shows it.
  return setting === '' ? draft.logisticsName !== '' : setting === '1';
}

/** Tax that is collected by itself stands in its own row. */
function receivedWithoutTax(draft: OrderDraft): number {
  // The draft's total is used when no tax was paid or tax makes no fund of its own. Otherwise only
  // paymentDetails are added up: 50 and 30 give 80, whatever was paid in tax.
  if (draft.taxPaidAmount === 0 || !saleTaxCreatesFund()) return draft.receivedAmount;
  return sum(
    draft.paymentDetails.map(({ amount }) => amount),
    salesOrderMoneyDecimalPlaces(),
  );
}

function moneyText(amount: number): string {
  return format(amount, salesOrderMoneyDecimalPlaces());
}
