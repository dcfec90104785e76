/*
 * Builds the draft of a new sales order out of an existing document, by one of two routes: a copy
 * of a sales order, or a conversion of another kind of document. Both map the server's answer,
 * normalise it, put the lines into one warehouse and then calculate the amounts, in that order,
 * because the warehouse step can lower the quantities of a copy. The order number, and for
 * conversions the default order type, are laid over the result at the end.
 */
import { recordOf } from '#/data/serverValues';
import { messageText } from '#/network/answers';
import { resolveCustomerTaxRate } from '#/order/customer/localCustomers';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderCreateDraftLoadArgs } from '#/order/draft/OrderWorkflowConfig';
import { type ConfigReader, firstConfigText, readFixedConfig } from '#/order/lines/configReading';
import type { CustomerProfile } from '#/order/lines/customerPatches';
import { orderInventoryUserId } from '#/order/lines/inventoryUser';
import type { OrderItem } from '#/order/lines/OrderItem';
import { ExactDecimal, orderLineAmount, sumOrderAmounts } from '#/order/lines/orderArithmetic';
import { firstTextValue } from '#/order/lines/orderTexts';
import { buildSalesOrderAmountPatch, salesOrderMoneyDecimalPlaces } from '#/order/lines/orderTotals';
import {
  allowOversellEnabled,
  defaultWarehouseIdFromConfig,
  multiWarehouseEnabled,
} from '#/order/lines/orderValueHelpers';
import { buildWarehouseListSql, type InventoryUserId } from '#/order/lines/productSql';
import { readLocalRows, runLocalSql } from '#/order/lines/runLocalSql';
import { saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import {
  hasDefaultReference,
  resolveSalesOrderCreateBasicPatch,
  resolveSalesOrderCreateSalesmanPatch,
  salesOrderSupportsMultipleBasics,
} from '#/order/lines/salesOrderPolicies';
import { rowToWarehouse, type WarehouseOption } from '#/order/lines/warehouseOption';
import { trimmedText } from '#/utils/textOf';
import { copyWithinStock } from './copyWithinStock';
import { sortSalesOrderDraftItems } from './loadSalesOrder';
import { normalizeCopiedDraft } from './normalizeCopiedDraft';
import {
  acceptedAnswer,
  getSalesOrderCreateSourceDraft,
  getSalesOrderTypes,
  isSalesOrderTransformSource,
  loadNextSalesOrderNo,
  resolveRouteOrderId,
  salesOrderTypeDefaultPatch,
} from './salesOrderApi';
import {
  mapSalesOrderCopyResponseToDraft,
  mapSalesOrderEditResponseToDraft,
} from './salesOrderResponseMapping';
import { salesOrderTaxSwitchedOn } from './salesOrderSettings';

/** A new order out of a saved one ("copy-sale-order"), a pre-order or a production order. */
export async function loadSalesOrderFromSource(
  source: string,
  request: OrderCreateDraftLoadArgs,
): Promise<OrderDraft> {
  const { routeParams } = request;
  // Checked before anything is requested, so a route without an id fails at once.
  if (resolveRouteOrderId(routeParams) === '') throw new Error('缺少来源单ID');
  const read = request.defaultDraftContext?.objectForNestedKeyPath ?? readFixedConfig;
  const isConversion = isSalesOrderTransformSource(source);
  const answer = acceptedAnswer(await getSalesOrderCreateSourceDraft(source, routeParams));

  const draft = isConversion
    ? await convertedDraft(answer, request, read)
    : await copiedDraft(answer, request, read);
  // Both requests run side by side, and a failure of either rejects the whole draft. A copy asks
  // for no types.
  const [orderNo, types] = await Promise.all([
    loadNextSalesOrderNo(),
    isConversion ? getSalesOrderTypes() : [],
  ]);
  // Later spreads win: a new number replaces the one in the draft, but an empty answer leaves that
  // one standing.
  const complete: OrderDraft = {
    ...draft,
    ...salesOrderTypeDefaultPatch(types),
    ...(orderNo !== '' && { orderNo }),
  };
  return isConversion ? sortSalesOrderDraftItems(complete) : complete;
}

async function copiedDraft(
  answer: { rs?: unknown },
  request: OrderCreateDraftLoadArgs,
  read: ConfigReader,
): Promise<OrderDraft> {
  // Needed twice: it helps decide whether the source's company is cleared, and it is laid over the
  // finished draft.
  const company = resolveSalesOrderCreateBasicPatch(read);
  const loaded = mapSalesOrderCopyResponseToDraft(answer, {
    showTax: salesOrderTaxSwitchedOn(),
    taxCreatesFund: saleTaxCreatesFund(),
    moneyPrecision: salesOrderMoneyDecimalPlaces(),
  });
  let draft = await normalizeCopiedDraft(loaded, {
    clearsCompany: !salesOrderSupportsMultipleBasics(read) || company.basicId !== undefined,
    keepsSource: false,
    onAttachmentsLoaded: request.onAttachmentsLoaded,
  });
  // A copied line gives up the source line's server id and starts with an original quantity of 0,
  // as nothing has been saved for the new order yet.
  draft = await inOneWarehouse(draft, read, ({ serverLineId, ...line }) => ({
    ...line,
    originalQuantity: 0,
  }));

  // Quantities are compared as one text in line order, so '5,3' against '5,2' reveals a cut line,
  // and '5' a dropped one.
  const quantities = ({ items }: OrderDraft) => items.map(({ quantity }) => quantity).join();
  // The server's own message takes precedence; the notice about adjusted stock appears only if
  // that message is empty and a quantity differs.
  const notice =
    messageText(recordOf(answer.rs).remind_out_of_stock) ||
    (quantities(draft) === quantities(loaded) ? '' : t('automatically_adjusted_to_maximum_stock'));
  if (notice !== '') request.onNotice(notice);

  const { taxableAmount, taxAmount } = draft;
  // Payments belong to the source and are emptied, while the taxable amount and the tax are handed
  // on as the draft has them.
  const unpaid = { paymentDetails: [], taxPaymentDetails: [], taxableAmount, taxAmount };
  // The salesman is blanked before the configured one is spread in, so the source's salesman
  // cannot survive when the settings name none. Both dates come from the draft that is being
  // created.
  return {
    ...draft,
    ...buildSalesOrderAmountPatch(draft, unpaid),
    ...company,
    saleDate: request.draft.saleDate,
    deliveryDate: request.draft.deliveryDate,
    salesmanId: '',
    salesmanName: '',
    ...(await resolveSalesOrderCreateSalesmanPatch(read)),
  };
}

async function convertedDraft(
  answer: unknown,
  request: OrderCreateDraftLoadArgs,
  read: ConfigReader,
): Promise<OrderDraft> {
  const loaded = mapSalesOrderEditResponseToDraft(answer);
  // No callback for copied lines is given here, so the lines keep their server ids and their
  // quantities are not limited to the stock.
  const draft = await inOneWarehouse(
    await normalizeCopiedDraft(loaded, { clearsCompany: false, keepsSource: true }),
    read,
  );
  // The line amounts are calculated anew with the dozens, and the product amount below is summed
  // from them so that both agree.
  const items = draft.items.map(line => ({ ...line, amount: convertedLineAmount(line) }));
  const { document } = draft;
  const { sales } = document.modules;
  // The configured company fills in only where the source has no usable one. Tax starts switched
  // off, and the customer's terms are refreshed only if the source brought a profile.
  return {
    ...draft,
    ...(!hasDefaultReference(draft.basicId, draft.basicName) && resolveSalesOrderCreateBasicPatch(read)),
    ...buildSalesOrderAmountPatch(draft, {
      items,
      taxEnabled: false,
      productAmount: sumOrderAmounts(items.map(({ amount }) => amount)),
    }),
    ...(draft.customerProfile && (await customerOfToday(draft.customerId, draft.customerProfile))),
    saleDate: firstTextValue(request.draft.saleDate, draft.saleDate),
    // The parcel is still without its carrier's data.
    formerLogisticsId: '',
    document: {
      ...document,
      modules: {
        sales: {
          ...sales,
          sourceOrderType: firstTextValue(sales?.sourceOrderType, request.routeParams.order_type),
        },
      },
      extensions: { ...document.extensions, 'sales.isAppOrderTransform': true },
    },
  };
}

/** The source's stock may lie anywhere; the new order takes all from one warehouse. */
async function inOneWarehouse(
  draft: OrderDraft,
  read: ConfigReader,
  copied?: (line: OrderItem) => OrderItem,
): Promise<OrderDraft> {
  // Without lines no warehouse is looked up, so a missing warehouse cannot stop an empty draft.
  if (draft.items.length === 0) return draft;
  const userId = orderInventoryUserId('sales-order', read);
  const { id, warehouseNo, warehouseName } = await sourceWarehouse(userId);
  // The warehouse is written after the callback has run, so it overrides whatever the line had.
  const items = draft.items.map(line => ({
    ...(copied ? copied(line) : line),
    warehouseId: id,
    warehouseNo,
    warehouseName,
  }));
  const { document } = draft;
  const extensions = { ...document.extensions, 'sales.sourceWarehouseAssigned': true };
  const placed = { ...draft, items, document: { ...document, extensions } };
  // Only copies are fitted to the stock, and only where overselling is not allowed.
  if (!copied || allowOversellEnabled()) return placed;
  return copyWithinStock(placed, { id, warehouseNo, warehouseName }, userId, read);
}

async function sourceWarehouse(userId: InventoryUserId): Promise<WarehouseOption> {
  // The statement and its parameters depend on the same user id: without one, no parameter is
  // bound.
  const rows = await readLocalRows(
    buildWarehouseListSql(userId),
    userId === undefined ? null : { inventoryUserId: userId },
    { scene: 'sales-order-create-warehouse' },
  );
  const options = rows.map(rowToWarehouse).filter(({ id }) => id !== '');
  const own = multiWarehouseEnabled() ? undefined : defaultWarehouseIdFromConfig();
  // The configured warehouse comes first, but only when the company does not work with several;
  // then the one marked as default, then the first in the list.
  const chosen =
    options.find(({ id }) => id === own) ?? options.find(({ isDefault }) => isDefault) ?? options[0];
  if (!chosen) throw new Error(t('Data error'));
  return chosen;
}

/** Documents that are converted count the dozens of a line apart. */
function convertedLineAmount({ quantity, capability, price, discount, dozen }: OrderItem): number {
  // A capability or dozen of 0 counts as 1, and a discount of 120 as 100. A line of 2 at 5 without
  // discount gives 10, and with a dozen of 3 it gives 30.
  const amount = orderLineAmount(quantity, capability || 1, price || 0, Math.min(100, discount || 0));
  return new ExactDecimal(amount).times(dozen || 1).toNumber();
}

/** The source may be old: client type and tax rate are those of now. */
async function customerOfToday(customerId: string, profile: CustomerProfile): Promise<OrderDraftPatch> {
  // The left join keeps a customer whose type has no row of its own. If no customer is found, the
  // type stays as the profile has it and the rate is resolved without a stored value.
  const [customer] = await readLocalRows(
    'SELECT company.iva, company.detail_type, client_type.client_type_name FROM company ' +
      'LEFT JOIN client_type ON client_type.id = company.detail_type ' +
      'WHERE company.id = :customerId AND company.to_hide = 1 AND company.comp_type = 1 LIMIT 1',
    { customerId },
    { scene: 'sales-order-transform-customer-tax' },
  );
  const typeId = trimmedText(customer?.detail_type);
  // A type that the profile already names is kept, and the one read here only fills a gap; the
  // rate is replaced in either case.
  const customerProfile: CustomerProfile = {
    ...profile,
    ...(!profile.typeId && typeId !== '' && { typeId, typeName: trimmedText(customer?.client_type_name) }),
    iva: await resolveCustomerTaxRate(
      runLocalSql,
      customer?.iva,
      customerId,
      firstConfigText(readFixedConfig, ['login_user.sys_country_id']),
    ),
  };
  // The type is repeated beside the profile so that the draft's own fields say the same.
  return {
    customerProfile,
    customerTypeId: customerProfile.typeId ?? '',
    customerTypeName: customerProfile.typeName ?? '',
  };
}
