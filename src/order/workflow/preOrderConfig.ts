import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { buildBasicOrderAmountPatch, createBasicOrderDraft } from '#/order/form/basicOrder';
import { createBasicOrderMoreForm } from '#/order/form/basicOrderMoreForm';
import { orderSelectedProductsEmptyState } from '#/order/selected-list/selectedProductsModel';

/**
 * A customer's order ahead of delivery. It stays on the device: no server takes it. Made anew for each visit, since
 * the language may have changed.
 */
export function preOrderConfig(): OrderWorkflowConfig {
  return {
    orderType: 'pre-order',
    titles: { create: t('new_order'), edit: t('edit_order'), view: t('pre_order_detail') },
    primaryActionLabelKey: 'Preservation',
    header: { backLabel: t('pre_order_list') },
    createDefaultDraft: () => createBasicOrderDraft({ documentKind: 'pre-order' }),
    buildAmountPatch: ({ draft, patch }) => buildBasicOrderAmountPatch(draft, patch),
    productEntry: { selectedProductsEmptyState: orderSelectedProductsEmptyState },
    moreForm: createBasicOrderMoreForm({
      orderNoLabel: t('pre_order_id'),
      orderDateLabel: t('pre_order_date'),
      deliveryDateLabel: t('Estimated delivery date'),
      showShippingAddress: true,
    }),
  };
}
