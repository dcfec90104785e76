/*
 * Decides from an order type's policy whether the order number is shown, can be changed and is
 * sent. The form field works the policy out from the draft it is given at each question, so the
 * answer can change while the order is edited.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderDocumentNumberConfig } from '#/order/draft/OrderWorkflowConfig';
import type { OrderMoreFormFieldConfig } from '#/order/draft/orderMoreForm';
import type { OrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import { trimmedText } from '#/utils/textOf';

/** When an order's number can be seen, changed and sent. */

export function createOrderDocumentNumberField(config: OrderDocumentNumberConfig): OrderMoreFormFieldConfig {
  const access = (draft: OrderDraft) => resolveOrderDocumentNumberAccess(config.resolvePolicy(draft), draft);
  return {
    key: 'orderNo',
    // Read at each drawing, since the language may change.
    get label() {
      return `${config.labelKey ? t(config.labelKey) : (config.label ?? '')} *`;
    },
    type: 'text',
    inputPlaceholder: '',
    getValue: draft => draft.orderNo,
    setValue: (_, value) => ({ orderNo: value }),
    visible: draft => access(draft).visible,
    editable: draft => access(draft).editable,
  };
}

export function resolveOrderDocumentNumberAccess(
  { assignment, edit }: OrderDocumentNumberPolicy,
  draft: OrderDraft,
): { visible: boolean; editable: boolean } {
  const isSaved = trimmedText(draft.document.meta.id) !== '';
  // With assignment "server" and edit "editable", the number is hidden on a new order and open
  // once the document has an id.
  const isOpen = isSaved ? edit === 'editable' : assignment !== 'server';
  return { visible: isOpen, editable: isOpen };
}

export function shouldSubmitOrderDocumentNumber(
  { assignment, edit }: OrderDocumentNumberPolicy,
  operation: 'insert' | 'update',
): boolean {
  // Must agree with the access rule above: an insert matches an order without an id, an update one
  // with an id.
  return operation === 'insert' ? assignment !== 'server' : edit === 'editable';
}
