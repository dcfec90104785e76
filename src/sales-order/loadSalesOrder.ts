/*
 * Loads a saved order from the server and turns it into a draft, for editing or for viewing. Both
 * ways reject a refused answer, map it and fill in a company that is missing. The way for editing
 * also attaches RFID codes to the lines and then sorts them with ranks from the local database.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import {
  buildColorSizeSortQuery,
  colorSizeSortRanks,
  sortRowsByColorSizeRanks,
} from '#/order/lines/colorSizeOrder';
import { distinctTexts } from '#/order/lines/orderTexts';
import { multiWarehouseEnabled } from '#/order/lines/orderValueHelpers';
import { readLocalRows } from '#/order/lines/runLocalSql';
import { saleTaxCreatesFund } from '#/order/lines/salePaymentConfig';
import {
  hasDefaultReference,
  salesOrderSupportsMultipleBasics,
  salesOrderUserBasicIds,
} from '#/order/lines/salesOrderPolicies';
import { preserveSalesOrderBlockOrder } from '#/order/selected-list/productGroupKeys';
import { attachSalesOrderEpcsToItems } from '#/rfid/salesOrderRfidMerge';
import { acceptedAnswer, getSalesOrderEdit, getSalesOrderView, type SalesOrderQuery } from './salesOrderApi';
import { mapSalesOrderEditResponseToDraft, mapSalesOrderViewResponse } from './salesOrderResponseMapping';

export async function loadSalesOrderEditDraft(query: SalesOrderQuery): Promise<OrderDraft> {
  const answer = acceptedAnswer(await getSalesOrderEdit(query));
  const draft = mapSalesOrderEditResponseToDraft(answer, {
    mode: 'edit',
    taxCreatesFund: saleTaxCreatesFund(),
  });
  // The codes are attached before the sort, which thus works on the finished lines.
  const items = await attachSalesOrderEpcsToItems(draft.items, draft.rfidOriginalEpcs ?? []);
  return sortSalesOrderDraftItems(withSalesOrderSingleCompany({ ...draft, items }));
}

/** With the returned goods and the figures that only the view shows. */
export async function loadSalesOrderViewDraft(query: SalesOrderQuery): Promise<OrderDraft> {
  const answer = acceptedAnswer(await getSalesOrderView(query));
  return withSalesOrderSingleCompany(mapSalesOrderViewResponse(answer, saleTaxCreatesFund()).document);
}

/** Colours and sizes in the company's order; the products stay in theirs. */
export async function sortSalesOrderDraftItems(draft: OrderDraft): Promise<OrderDraft> {
  const { items } = draft;
  const { sql, params } = buildColorSizeSortQuery(
    distinctTexts(items.map(({ colorId }) => colorId)),
    distinctTexts(items.map(({ sizeId }) => sizeId)),
  );
  // Without a query there is nothing to rank by, and the same draft object goes back.
  if (sql === '') return draft;
  // A failed read is not caught here, so it also fails loadSalesOrderEditDraft, which returns this
  // promise.
  const rows = await readLocalRows(sql, params, { scene: 'sales-order-draft-specification-sort' });
  const sorted = sortRowsByColorSizeRanks(items, colorSizeSortRanks(rows));
  return {
    ...draft,
    items: preserveSalesOrderBlockOrder('sales-order', items, sorted, multiWarehouseEnabled()),
  };
}

/** Where a user works for one company only, servers may leave it out. */
function withSalesOrderSingleCompany(draft: OrderDraft): OrderDraft {
  // A company that the draft already names is not replaced.
  if (hasDefaultReference(draft.basicId, draft.basicName) || !salesOrderSupportsMultipleBasics()) {
    return draft;
  }
  const [basicId, ...others] = salesOrderUserBasicIds();
  // A user with the one company "5" gets basicId "5"; with "5" and "8" the draft stays as it is,
  // since neither can be preferred. Only the id is set, basicName is left alone.
  return basicId && others.length === 0 ? { ...draft, basicId } : draft;
}
