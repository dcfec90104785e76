/*
 * Loads a return order as a draft, for editing or for viewing, and fills in the customer type from
 * the local database where the answer lacks it. Both ways check the answer first, map it and then
 * look up the type. They differ in what they demand: editing fails if the lookup fails and also
 * attaches the EPCs to the items, while viewing makes do with the draft it has.
 */
import { failureText } from '#/network/answers';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import { readLocalRows } from '#/order/lines/runLocalSql';
import { attachSalesOrderEpcsToItems } from '#/rfid/salesOrderRfidMerge';
import { isRecord } from '#/utils/isRecord';
import { textOf, trimmedText } from '#/utils/textOf';
import { getReturnOrderEdit, getReturnOrderView, type ReturnOrderQuery } from './returnOrderApi';
import { mapReturnOrderResponseToDraft } from './returnOrderResponseMapping';

export async function loadReturnOrderEditDraft(query: ReturnOrderQuery): Promise<OrderDraft> {
  const draft = mapReturnOrderResponseToDraft(acceptedAnswer(await getReturnOrderEdit(query)));
  // Editing needs the id of the type, so a missing name alone starts no lookup.
  const isTypeMissing = draft.customerId !== '' && draft.customerTypeId === '';
  const typed = isTypeMissing ? await loadReturnOrderCustomerType(draft, 'edit') : draft;
  const items = await attachSalesOrderEpcsToItems(draft.items, draft.rfidOriginalEpcs ?? []);
  // The lookup changes only customer fields, so items built from the first draft can be laid over
  // its result.
  return { ...typed, items };
}

export async function loadReturnOrderViewDraft(query: ReturnOrderQuery): Promise<OrderDraft> {
  const draft = mapReturnOrderResponseToDraft(acceptedAnswer(await getReturnOrderView(query)));
  // Viewing needs only the name. There is nothing to look up if it is known, or if neither type
  // nor customer is there to search by.
  if (draft.customerTypeName !== '' || (draft.customerTypeId === '' && draft.customerId === '')) return draft;
  try {
    return await loadReturnOrderCustomerType(draft, 'view');
  } catch (error) {
    console.warn('[ReturnOrder] Failed to load customer type for view', error);
    return draft;
  }
}

/** Fails with what the server, or the way to it, has to say. */
function acceptedAnswer(answer: unknown): unknown {
  // An Error is refused even if it carries a status of '1'.
  const isAccepted = isRecord(answer) && !(answer instanceof Error) && trimmedText(answer.status) === '1';
  if (!isAccepted) throw new Error(failureText(answer, t('request_failed')));
  return answer;
}

async function loadReturnOrderCustomerType(draft: OrderDraft, mode: 'edit' | 'view'): Promise<OrderDraft> {
  const { customerTypeId: typeId, customerId } = draft;
  // A known type is looked up directly, otherwise by way of the customer. The left join still
  // finds a customer whose type has no row of its own; the name is then null and the draft's name
  // stays.
  const [sql, params] =
    typeId === ''
      ? [
          `select c.detail_type, ct.client_type_name from company c left join client_type ct on ct.id=c.detail_type
           where c.id=:customerId and c.to_hide=1 and c.comp_type=1 limit 1`,
          { customerId },
        ]
      : ['select id as detail_type, client_type_name from client_type where id=:typeId limit 1', { typeId }];
  const [type] = await readLocalRows(sql, params, { scene: `return-order-${mode}-customer-type` });
  // No row, or one with a blank type, leaves the draft as it was.
  if (!type || trimmedText(type.detail_type) === '') return draft;
  const customerTypeId = textOf(type.detail_type);
  const customerTypeName =
    type.client_type_name == null ? draft.customerTypeName : String(type.client_type_name);
  // The type is kept twice, in the draft and in the profile, and both must agree. A draft without
  // a profile gets none.
  const profile = draft.customerProfile;
  return {
    ...draft,
    customerTypeId,
    customerTypeName,
    customerProfile: profile && { ...profile, typeId: customerTypeId, typeName: customerTypeName },
  };
}
