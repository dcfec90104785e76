/*
 * Describes return orders to the shared order workflow as one object of settings and callbacks.
 * Loading, validation, amounts and customer-independent defaults are delegated to the imported
 * functions; only saving has steps of its own. A save first has to succeed on the server, and then
 * the stock is copied, the change is published for other pages and the opener is told.
 */
import { AppEvent } from '#/bridge/AppEvent';
import { copyStockAnew } from '#/data/copyStockAnew';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import {
  resolveMissingSaleCompany,
  resolveMissingSaleSalesman,
  saleCreateSalesmanConfigKey,
} from '#/order/lines/saleCreateDefaults';
import { salesOrderDefaultReturnAvailability } from '#/order/lines/salesOrderReturnConfig';
import { tellOpener } from '#/order/saved/tellOpener';
import { orderSelectedProductsEmptyState } from '#/order/selected-list/selectedProductsModel';
import { buildReturnOrderTaxAmountPatch } from '#/payments/returnOrderAmounts';
import { missingCompanyIssue } from '#/sales-order/salesOrderValidation';
import { loadReturnOrderEditDraft, loadReturnOrderViewDraft } from './loadReturnOrder';
import { returnOrderMoreForm } from './returnOrderMoreForm';
import { returnOrderValidationIssues } from './returnOrderValidation';
import { submitReturnOrder } from './submitReturnOrder';

const titleKeys = { create: 'new_return', edit: 'edit_return_order', view: 'return_order_detail' };

export const returnOrderConfig: OrderWorkflowConfig = {
  orderType: 'return-order',
  titles: titleKeys,
  titleKeys,
  primaryActionLabelKey: 'Preservation',
  header: {
    backLabel: '',
    // Translated when the title is asked for, not once at module load. Without an order number the
    // trim removes the space left at the end.
    editTitle: ({ orderNo }) => `${t('edit_return_order')} ${orderNo}`.trim(),
  },
  saveProtection: true,

  // The empty list comes after the spread, so it wins over one from the basic draft, and it is a
  // new array for each draft.
  createDefaultDraft: context => ({
    ...createBasicOrderDraft({ documentKind: 'return-order' }, context?.objectForNestedKeyPath),
    rfidExceptions: [],
  }),
  resolveCreateDraftDefaults: resolveMissingSaleCompany,
  createDraftFixedConfigKey: saleCreateSalesmanConfigKey,
  resolveCreateDraftFixedConfigPatch: resolveMissingSaleSalesman,

  loadEditDraft: ({ orderId }) => loadReturnOrderEditDraft({ id: orderId }),
  loadViewDraft: ({ orderId }) => loadReturnOrderViewDraft({ id: orderId }),

  validate: ({ draft }) => returnOrderValidationIssues(draft),
  async submit({ mode, draft, submission, routeParams }) {
    // When this rejects, nothing below runs: no page is told of a change that wasn't saved.
    const saved = await submitReturnOrder(draft, submission, mode);
    // Not awaited, so the result of the save doesn't wait for the copy.
    void copyStockAnew('returnOrderConfig');
    // Without an id there is no event, as it couldn't say which order has changed; the opener is
    // told all the same.
    const { id } = saved.document.meta;
    if (id) {
      const action = mode === 'create' ? 'created' : 'updated';
      // Not awaited: "Loading" has gone, and a cart that is opened before the save has ended would lose its goods.
      void AppEvent.publish({ name: 'return-order.changed', payload: { id, action } });
    }
    tellOpener(routeParams.onRefresh);
    return saved;
  },
  shouldShowSaveSuccessPopup: ({ mode }) => mode === 'create',

  buildAmountPatch: ({ draft, patch }) => buildReturnOrderTaxAmountPatch(draft, patch),
  productEntry: {
    validateBeforeOpen: missingCompanyIssue,
    allowProductHeaderDelete: true,
    selectedProductsEmptyState: orderSelectedProductsEmptyState,
    returnAvailability: {
      enabled: true,
      defaultValue: (_, read) => salesOrderDefaultReturnAvailability(read),
    },
  },
  footerSummary: 'quantity-and-return-amount',
  moreForm: returnOrderMoreForm,
  moreFormRequiredMarkRed: true,
  attachmentsEnabled: false,
};
