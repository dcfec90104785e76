/*
 * Builds the context for looking up earlier sales from an order's draft, filling gaps from the
 * customer's profile and the configuration.
 */
import type { ProductSaleHistoryContext } from '#/order/cart/saleHistory';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { type ConfigReader, firstConfigText } from '#/order/lines/configReading';
import { isUsableCurrencyId } from '#/order/lines/currencies';
import { firstTextValue } from '#/order/lines/orderTexts';
import type { OrderType } from '#/order/lines/saleInfo';

/** For whom the order's products are priced, and which earlier sales count. */
export function saleHistoryContextOf(
  draft: OrderDraft,
  orderType: OrderType,
  read: ConfigReader,
): Required<ProductSaleHistoryContext> {
  // A sales order goes by the country it is shipped to, other orders by the customer's own.
  const country =
    orderType === 'sales-order' ? draft.shippingAddress.countryId : draft.customerProfile?.countryId;
  // An unusable currency id becomes an empty text, and an order that has an id is itself kept out
  // of the earlier sales.
  return {
    clientId: draft.customerId,
    clientTypeId: firstTextValue(draft.customerTypeId, draft.customerProfile?.typeId),
    currencyId: isUsableCurrencyId(draft.currencyId) ? draft.currencyId : '',
    basicId: draft.basicId || firstConfigText(read, ['config.default_basic_id', 'default_basic_id']),
    countryId: firstTextValue(country),
    orderDate: draft.saleDate,
    excludeSaleOrderIds: draft.document.meta.id ?? '',
  };
}
