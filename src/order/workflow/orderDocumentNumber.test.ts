/*
 * Checks the rules for an order's number and the edit title that ends in it. One table runs each
 * policy against a new and a saved order, and expects what is shown to agree with what is sent.
 * The title test then changes one setting at a time on a common configuration.
 */
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { emptyOrder } from '#standin/jest/orderPhone';
import { resolveOrderDocumentNumberAccess, shouldSubmitOrderDocumentNumber } from './orderDocumentNumber';
import { resolveOrderEditTitle } from './orderHeaderTexts';

const draft = emptyOrder();
/**
 * The id makes the order count as saved. The spaces around the number show where it is trimmed.
 */
const saved = { ...draft, document: { ...draft.document, meta: { id: '7' } }, orderNo: ' S7 ' };

test.each([
  ['manual', 'editable', true, true],
  ['prefetch', 'readonly', true, false],
  ['server', 'editable', false, true],
  ['server', 'readonly', false, false],
] as const)(
  'a number by %s that is %s: shown and sent when new %p, when saved %p',
  (assignment, edit, isNew, isSaved) => {
    // For a new order only the assignment matters, for a saved one only `edit`, so the four rows
    // cover both answers on each side.
    const policy = { assignment, edit };
    expect(resolveOrderDocumentNumberAccess(policy, draft)).toEqual({ visible: isNew, editable: isNew });
    expect(resolveOrderDocumentNumberAccess(policy, saved)).toEqual({ visible: isSaved, editable: isSaved });
    expect(shouldSubmitOrderDocumentNumber(policy, 'insert')).toBe(isNew);
    expect(shouldSubmitOrderDocumentNumber(policy, 'update')).toBe(isSaved);
  },
);

test('the title of an edited order ends in its number, unless the order type says otherwise', () => {
  const config: OrderWorkflowConfig = {
    orderType: 'sales-order',
    titles: { create: 'New', edit: 'Edit', view: 'Order' },
    createDefaultDraft: emptyOrder,
  };
  const resolvePolicy = () => ({ assignment: 'server', edit: 'readonly' }) as const;
  const titleOf = (further: Partial<OrderWorkflowConfig>, order = saved) =>
    resolveOrderEditTitle({ ...config, ...further }, order);
  expect(titleOf({})).toBe('Edit');
  expect(titleOf({ documentNumber: { resolvePolicy } })).toBe('Edit S7');
  // A blank number leaves no space at the end.
  expect(titleOf({ documentNumber: { resolvePolicy } }, { ...saved, orderNo: ' ' })).toBe('Edit');
  expect(titleOf({ documentNumber: { resolvePolicy, appendToEditTitle: false } })).toBe('Edit');
  // The order type's own title is used as it is, so the spaces stay.
  expect(titleOf({ header: { editTitle: order => `No.${order.orderNo}` } })).toBe('No. S7 ');
});
