/*
 * Fills a new order's defaults with what is known of the customer whose page it was begun on. The
 * customer is looked up on the phone, copied from the server if missing, and looked up once more.
 * If found, their details, salesman and shipping address are laid over the defaults; if not, the
 * order keeps just the ID and the name from the route.
 */
import { AppFixedConfigAccessor } from '#/config/AppFixedConfigAccessor';
import { copyNewRecord } from '#/data/copyNewRecord';
import { loadLocalCustomerSelection } from '#/order/customer/localCustomers';
import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { OrderRouteParams } from '#/order/draft/OrderWorkflowConfig';
import { readFixedConfig } from '#/order/lines/configReading';
import { customerSelectionPatch } from '#/order/lines/customerPatches';
import { runLocalSql } from '#/order/lines/runLocalSql';
import { salesOrderCustomerSalesmanPatch } from '#/order/lines/salesOrderPolicies';
import { loadSalesOrderCustomerShippingAddress } from '#/order/lines/shippingAddress';
import { trimmedText } from '#/utils/textOf';

/** A new order that was begun on a customer's page is for that customer; it keeps the company's currency. */
export async function withCustomerOfRoute(
  defaults: OrderDraftPatch,
  draft: OrderDraft,
  { fromClientDetail, source, clientID, clientName }: OrderRouteParams,
): Promise<OrderDraftPatch> {
  const customerId = trimmedText(clientID);
  // The flag must be exactly true, and an ID of mere spaces counts as none.
  if (fromClientDetail !== true || trimmedText(source) !== '' || customerId === '') return defaults;
  const homeCountryId = trimmedText(readFixedConfig('login_user.sys_country_id'));
  const read = () => loadLocalCustomerSelection(runLocalSql, customerId, homeCountryId);
  let customer = await read();
  if (!customer) {
    // A colleague may have created them a moment ago.
    await copyNewRecord('customer', customerId, { hasToast: false });
    customer = await read();
  }
  if (!customer) return { ...defaults, customerId, customerName: trimmedText(clientName) };

  // The patches are computed from the order as it will be, with the defaults already in it.
  const order: OrderDraft = { ...draft, ...defaults };
  // Remark and currency are taken out here so that those in the defaults survive the spread below.
  const { remark, currencyId, currencyName, currencySymbol, ...patch } = customerSelectionPatch(
    order,
    customer,
  );
  // Without an address no key is spread, so an earlier one is not overwritten with undefined.
  const shippingAddress = await loadSalesOrderCustomerShippingAddress(customerId);
  return {
    ...defaults,
    ...patch,
    customerTypeName: AppFixedConfigAccessor.multiClient() ? (customer.typeName ?? '') : '',
    ...salesOrderCustomerSalesmanPatch(order, customer),
    ...(shippingAddress && { shippingAddress }),
  };
}
