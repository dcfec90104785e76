/*
 * Describes the "more" form as data: sections of fields, each with functions that read its value
 * from the draft and return a patch for a new one. The form that renders them is expected to apply
 * these patches; nothing here changes a draft. createBasicOrderMoreForm puts the sections together
 * from the options, using the field constants and the small builders below. Those builders leave
 * out the label, which is added where a field is placed.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OrderMoreFieldRenderContext,
  OrderMoreFormFieldConfig,
  OrderMoreFormSection,
} from '#/order/draft/orderMoreForm';
import {
  basicOrderAmountInputText,
  basicOrderAmountNumber,
  basicOrderFormatAmount,
  buildBasicOrderAmountPatch,
} from './basicOrder';
import { openShippingAddressForm } from './openShippingAddressForm';
import { fetchLogisticsCompanyOptions } from './orderMoreOptions';
import {
  OrderMoreAddressValue,
  OrderMoreDateIcon,
  OrderMoreMultilineValue,
  OrderMoreMutedValueText,
  OrderMoreSearchIcon,
} from './orderMorePieces';
import { orderMoreValueText } from './orderMoreSections';

interface BasicOrderMoreFormOptions {
  /** Translated already. */
  orderNoLabel?: string;
  orderDateLabel?: string;
  /** Adds the row. */
  deliveryDateLabel?: string;
  /**
   * Adds the row, which sits last in the first section.
   */
  showLogisticsCompany?: boolean;
  productAmountLabel?: string;
  discountLabel?: string;
  showShippingAddress?: boolean;
  /**
   * True when absent, so a low remark field has to be asked for with false.
   */
  remarkTall?: boolean;
}

/**
 * The order in which the address is shown. As const keeps the literal names, so that each one is
 * checked against the fields of the shipping address.
 */
const addressLines = [
  'receiverName',
  'street1',
  'street2',
  'cityName',
  'provinceName',
  'countryName',
  'postalCode',
  'phone',
  'mobile',
  'email',
  'defaultCourier',
  'clientNumber',
] as const;

/** The "more" form of order types without rules of their own for it. */
export function createBasicOrderMoreForm(options: BasicOrderMoreFormOptions): OrderMoreFormSection[] {
  // Labels passed in are final texts and go to label; the built-in ones are keys and go to
  // labelKey. An empty productAmountLabel or discountLabel counts as absent.
  const { deliveryDateLabel, productAmountLabel, discountLabel, remarkTall = true } = options;
  return [
    {
      key: 'base',
      fields: [
        { ...shownText('orderNo'), label: options.orderNoLabel },
        { ...dateField('saleDate', 'second'), label: options.orderDateLabel },
        ...(deliveryDateLabel ? [{ ...dateField('deliveryDate', 'day'), label: deliveryDateLabel }] : []),
        ...(options.showLogisticsCompany ? [logisticsCompany] : []),
      ],
    },
    {
      key: 'amount',
      fields: [
        {
          ...shownAmount('productAmount'),
          ...(productAmountLabel ? { label: productAmountLabel } : { labelKey: 'product_money' }),
        },
        {
          key: 'discountAmount',
          ...(discountLabel ? { label: discountLabel } : { labelKey: 'discount' }),
          type: 'numberInput',
          // Shows the stored number cut to the money decimals, while normalizeInput handles the
          // text during typing.
          getValue: draft => basicOrderFormatAmount(draft.discountAmount),
          normalizeInput: basicOrderAmountInputText,
          // Returns the recalculated totals along with the discount, so that the open amount
          // further down follows in the same change.
          setValue: (draft, text) =>
            buildBasicOrderAmountPatch(draft, { discountAmount: basicOrderAmountNumber(text) }),
        },
        { ...shownAmount('unreceivedAmount'), labelKey: 'Total amount' },
      ],
    },
    {
      key: 'moreInfo',
      fields: [
        ...(options.showShippingAddress ? [shippingAddress] : []),
        { ...remark, tall: remarkTall },
        { ...shownText('createdAt'), labelKey: 'document making time' },
        { ...shownText('createdByName'), labelKey: 'document making officer' },
      ],
    },
  ];
}

/**
 * Keeps the company's id and name in step. The two flags demand a match with a fetched option and
 * let an exact one be selected without a tap.
 */
export const logisticsCompany: OrderMoreFormFieldConfig = {
  key: 'logisticsName',
  labelKey: 'Logistics company',
  type: 'autocomplete',
  inputPlaceholder: '',
  getValue: draft => draft.logisticsName,
  // Typed text drops the id at once, since the old one would otherwise belong to another name. It
  // comes back through onSelectOption.
  setValue: (_, text) => ({ logisticsId: '', logisticsName: text }),
  fetchOptions: query => fetchLogisticsCompanyOptions(query, 'order-more-logistics-company-search'),
  onSelectOption: (_, { id, value }) => ({ logisticsId: id, logisticsName: value }),
  getSelectionId: draft => draft.logisticsId,
  mustMatchOption: true,
  autoSelectExactMatch: true,
  renderValue: () => <OrderMoreSearchIcon />,
};

/**
 * Has no setValue: pressing the row opens the address page, which hands back the changed address
 * through onDraftChange.
 */
export const shippingAddress: OrderMoreFormFieldConfig = {
  key: 'shippingAddress',
  labelKey: 'Shipping address',
  type: 'dynamicGroup',
  tall: true,
  getValue: draft => draft.shippingAddress,
  onPress: openShippingAddressForm,
  // Passes the lines in their fixed order, with empty ones still among them.
  renderValue: ({ draft }) => (
    <OrderMoreAddressValue lines={addressLines.map(line => draft.shippingAddress[line])} showArrow={true} />
  ),
};

export const remark: OrderMoreFormFieldConfig = {
  key: 'remark',
  labelKey: 'notice',
  type: 'textPanel',
  inputPlaceholder: () => t('Please enter notes'),
  getValue: draft => draft.remark,
  setValue: (_, text) => ({ remark: text }),
  renderValue: ({ draft }) => (
    <OrderMoreMultilineValue showArrow={true}>{draft.remark}</OrderMoreMultilineValue>
  ),
};

/**
 * A read-only row that disappears while its text is blank. In a new draft orderNo, createdAt and
 * createdByName are all '', so none of these rows shows.
 */
export function shownText(key: 'orderNo' | 'createdAt' | 'createdByName'): OrderMoreFormFieldConfig {
  return {
    key,
    type: 'readonly',
    getValue: draft => draft[key],
    // Needs a string in the draft; trimming makes a text of spaces count as blank too.
    visible: draft => draft[key].trim() !== '',
  };
}

function shownAmount(key: 'productAmount' | 'unreceivedAmount'): OrderMoreFormFieldConfig {
  // Shared by reading and display, so the row shows the formatted text and not the raw number.
  const amount = (draft: OrderDraft) => basicOrderFormatAmount(draft[key]);
  return { key, type: 'readonly', getValue: amount, renderValue: mutedValue };
}

/**
 * The precision should fit the stored text: saleDate carries a time and uses 'second',
 * deliveryDate is a bare day and uses 'day'.
 */
export function dateField(
  key: 'saleDate' | 'deliveryDate',
  datePrecision: 'second' | 'day',
): OrderMoreFormFieldConfig {
  return {
    key,
    type: 'datePanel',
    datePrecision,
    getValue: draft => draft[key],
    // Patches just the one date; the other doesn't move with it.
    setValue: (_, value) => ({ [key]: value }),
    renderValue: context => (
      <>
        {mutedValue(context)}
        <OrderMoreDateIcon />
      </>
    ),
  };
}

/**
 * Serves directly as renderValue and is also called as a plain function by dateField, so it has to
 * work from its argument alone, without hooks.
 */
export function mutedValue({ value }: OrderMoreFieldRenderContext) {
  return <OrderMoreMutedValueText>{orderMoreValueText(value)}</OrderMoreMutedValueText>;
}
