/*
 * Describes the pre-order to the order workflow, putting the shared basic draft, amounts and
 * "more" form together under its own titles and labels.
 */
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { buildBasicOrderAmountPatch, createBasicOrderDraft } from '#/order/form/basicOrder';
import { createBasicOrderMoreForm } from '#/order/form/basicOrderMoreForm';
import { orderSelectedProductsEmptyState } from '#/order/selected-list/selectedProductsModel';

/** A customer's order ahead of delivery. It stays on the device: no server takes it. */
export function preOrderConfig(translate: typeof t): OrderWorkflowConfig {
  // Titles and labels are translated when this is called and stay in that language; the primary
  // action is given as a key instead.
  return {
    orderType: 'pre-order',
    titles: {
      create: translate('new_order'),
      edit: translate('edit_order'),
      view: translate('pre_order_detail'),
    },
    primaryActionLabelKey: 'Preservation',
    header: { backLabel: translate('pre_order_list') },
    // A function, so that each new order asks for a draft of its own.
    createDefaultDraft: () => createBasicOrderDraft({ documentKind: 'pre-order' }),
    // Only the draft and the patch are passed on from what the workflow gives.
    buildAmountPatch: ({ draft, patch }) => buildBasicOrderAmountPatch(draft, patch),
    productEntry: { selectedProductsEmptyState: orderSelectedProductsEmptyState },
    moreForm: createBasicOrderMoreForm({
      orderNoLabel: translate('pre_order_id'),
      orderDateLabel: translate('pre_order_date'),
      deliveryDateLabel: translate('Estimated delivery date'),
      showShippingAddress: true,
    }),
  };
}
