/*
 * Gathers how a sales order is created, loaded, checked, saved and announced into the one object
 * that the order workflow runs on. Most entries only pass the workflow's arguments on to the
 * functions that do the work. A new draft starts with empty RFID lists and then gets its defaults
 * and the customer of the route. A save goes through submitSalesOrder, and notices to other pages
 * follow it without holding it up.
 */
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { createBasicOrderDraft } from '#/order/form/basicOrder';
import { buildSalesOrderAmountPatch } from '#/order/lines/orderTotals';
import {
  resolveMissingSaleCompany,
  resolveMissingSaleSalesman,
  saleCreateSalesmanConfigKey,
} from '#/order/lines/saleCreateDefaults';
import { salesOrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import {
  salesOrderDefaultReturnAvailability,
  salesOrderNegativeQuantityEnabled,
  salesOrderReturnAvailabilityEnabled,
} from '#/order/lines/salesOrderReturnConfig';
import { orderSelectedProductsEmptyState } from '#/order/selected-list/selectedProductsModel';
import { loadSalesOrderEditDraft, loadSalesOrderViewDraft } from './loadSalesOrder';
import { publishSavedSalesOrder } from './publishSavedSalesOrder';
import { refreshRestoredSalesOrder } from './restoredSalesOrder';
import { loadSalesOrderCreateDefaultDraft } from './salesOrderCreateDraft';
import { salesOrderMoreForm } from './salesOrderMoreForm';
import { withCustomerOfRoute } from './salesOrderOfCustomer';
import {
  missingCompanyIssue,
  salesOrderSaveConfirmations,
  salesOrderValidationIssues,
  unknownCustomerIssue,
} from './salesOrderValidation';
import { submitSalesOrder } from './submitSalesOrder';

const titleKeys = { create: 'New sales2', edit: 'Edit sales order', view: 'Sales details' };

export const salesOrderConfig: OrderWorkflowConfig = {
  orderType: 'sales-order',
  titles: titleKeys,
  titleKeys,
  documentNumber: { labelKey: 'Sales order No.', resolvePolicy: () => salesOrderDocumentNumberPolicy() },
  primaryActionLabelKey: 'Preservation',
  header: { backLabel: '' },
  saveProtection: true,

  createDefaultDraft: context => createSalesOrderDraft(context?.objectForNestedKeyPath),
  // The defaults must be there first, as the customer of the route is worked into them.
  async loadCreateDraft(request) {
    const defaults = await loadSalesOrderCreateDefaultDraft(request);
    return withCustomerOfRoute(defaults, request.draft, request.routeParams);
  },
  // The company is filled in only after a change of the fixed configuration; otherwise the empty
  // patch leaves the draft alone.
  resolveCreateDraftDefaults: (draft, read, canApply, fixedConfigChanged) =>
    fixedConfigChanged ? resolveMissingSaleCompany(draft, read, canApply) : {},
  createDraftFixedConfigKey: saleCreateSalesmanConfigKey,
  async resolveCreateDraftFixedConfigPatch(draft, read, options) {
    // Only a converted order is loaded without a salesman.
    const isConverted = draft.document.extensions['sales.isAppOrderTransform'] === true;
    // A draft already set up with the current configuration needs no salesman from here, unless it
    // was converted. One that was not set up so goes on in either case.
    if (options.initializedWithCurrentConfig && !isConverted) return {};
    return resolveMissingSaleSalesman(draft, read, options);
  },
  // The arrow function puts off reading `salesOrderConfig` until the call. Named directly here,
  // the constant would not be initialized yet and would throw.
  refreshRestoredDraft: args => refreshRestoredSalesOrder(args, salesOrderConfig),
  validateRestoredDraft: ({ draft }) => unknownCustomerIssue(draft),

  loadEditDraft: ({ orderId, routeParams }) =>
    loadSalesOrderEditDraft({ id: orderId, sys_id: routeParams.sys_id }),
  loadViewDraft: ({ orderId, routeParams }) =>
    loadSalesOrderViewDraft({ id: orderId, sys_id: routeParams.sys_id }),

  validate: ({ draft }) => salesOrderValidationIssues(draft),
  getSaveConfirmation: ({ draft }) => salesOrderSaveConfirmations(draft),
  async submit({ mode, draft, submission, onSaved }) {
    // submitSalesOrder may report a saved patch through this callback, apart from the result that
    // it returns in the end.
    const saved = await submitSalesOrder(draft, submission, (patch, syncSavedOrder) =>
      onSaved(patch, async () => {
        // The notice waits for the sync; if that rejects, none is sent from this callback.
        await syncSavedOrder();
        void publishSavedSalesOrder(mode, draft, patch);
      }),
    );
    // Not awaited: "Loading" has gone, and a cart that is opened before the save has ended would lose its goods.
    void publishSavedSalesOrder(mode, draft, saved);
    return saved;
  },
  shouldShowSaveSuccessPopup: ({ mode }) => mode === 'create',

  // A restored draft that loses lines comes through here too, since refreshRestoredSalesOrder
  // passes this config on for the new totals.
  buildAmountPatch: ({ draft, patch }) => buildSalesOrderAmountPatch(draft, patch),
  productEntry: {
    validateBeforeOpen: missingCompanyIssue,
    // The setting is looked up through `read` at each call, not once when this object is built.
    allowNegativeQuantity: (_, read) => salesOrderNegativeQuantityEnabled(read),
    allowProductHeaderDelete: true,
    selectedProductsEmptyState: orderSelectedProductsEmptyState,
    entryButtonHeight: 50,
    selectedProductHeaderBackgroundColor: '#F8F8F8',
    returnAvailability: {
      enabled: (_, read) => salesOrderReturnAvailabilityEnabled(read),
      defaultValue: (_, read) => salesOrderDefaultReturnAvailability(read),
    },
  },
  moreForm: salesOrderMoreForm,
  moreFormRequiredMarkRed: true,
};

/**
 * The type of `read` is taken from createBasicOrderDraft, so the two cannot drift apart. The lists
 * are made anew at each call, so that no two drafts share one.
 */
function createSalesOrderDraft(read?: Parameters<typeof createBasicOrderDraft>[1]): OrderDraft {
  return {
    ...createBasicOrderDraft({}, read),
    rfidDeductionEnabled: false,
    rfidOriginalEpcs: [],
    rfidCurrentEpcs: [],
    rfidAcceptedSoldEpcs: [],
    rfidExceptions: [],
  };
}
