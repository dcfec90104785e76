/*
 * Supplies the shared order workflow with what is particular to stock-in orders: how a draft is
 * created, loaded, refreshed, checked, priced and saved, and what the product entry allows. It
 * keeps no state; the hooks get the draft or context at the call and hand it to functions of
 * neighbouring modules. The product permissions are worked out from the draft at each call, so
 * they follow its current contents.
 */
import type { OrderWorkflowConfig } from '#/order/draft/OrderWorkflowConfig';
import { buildBasicOrderAmountPatch } from '#/order/form/basicOrder';
import { stockInProductEditPolicy } from '#/order/lines/stockInOrderSwitches';
import { orderSelectedProductsEmptyState } from '#/order/selected-list/selectedProductsModel';
import { normalColors } from '#/ui/theme';
import { loadStockInOrderEditDraft, loadStockInOrderViewDraft } from './loadStockInOrder';
import { refreshRestoredStockIn } from './restoredStockIn';
import { createStockInDraft, loadStockInOrderCreateDraftWithFormDefaults } from './stockInCreateDefaults';
import { resolveStockInMoreForm } from './stockInMoreForm';
import { stockInOrderIssue } from './stockInValidation';
import { saveStockInOrder } from './submitStockInOrder';

/**
 * One object serves as both `titles` and `titleKeys`, so a change here reaches both.
 */
const titleKeys = {
  create: 'New Warehousing',
  edit: 'Edit Warehousing',
  view: 'Details of warehousing',
};

export const stockInOrderConfig: OrderWorkflowConfig = {
  orderType: 'stock-in-order',
  titles: titleKeys,
  titleKeys,
  primaryActionLabelKey: 'Preservation',
  header: { backLabel: '' },
  saveProtection: true,

  // The context may be absent, as when a caller passes no argument; the reader handed on is then
  // undefined.
  createDefaultDraft: context => createStockInDraft(context?.objectForNestedKeyPath),
  loadCreateDraft: loadStockInOrderCreateDraftWithFormDefaults,
  refreshRestoredDraft: ({ draft }) => refreshRestoredStockIn(draft),
  loadEditDraft: loadStockInOrderEditDraft,
  loadViewDraft: loadStockInOrderViewDraft,

  validate: ({ draft }) => stockInOrderIssue(draft),
  submit: saveStockInOrder,
  // Edits are saved without this popup.
  shouldShowSaveSuccessPopup: ({ mode }) => mode === 'create',

  buildAmountPatch: ({ draft, patch }) => buildBasicOrderAmountPatch(draft, patch),
  productEntry: {
    allowProductAddition: draft => stockInProductEditPolicy(draft).allowProductAddition,
    allowProductQuantityEdit: draft => stockInProductEditPolicy(draft).allowProductQuantityEdit,
    // Header and line deletion hang on the same `allowProductDelete`, so a draft can't permit one
    // without the other.
    allowProductHeaderDelete: draft => stockInProductEditPolicy(draft).allowProductDelete,
    allowProductLineDelete: draft => stockInProductEditPolicy(draft).allowProductDelete,
    selectedTabBadgeLowered: draft => stockInProductEditPolicy(draft).isProduction,
    selectedProductsEmptyState: orderSelectedProductsEmptyState,
    entryButtonHeight: 50,
    selectedProductHeaderBackgroundColor: '#EBF6FF',
    selectedProductNoColor: normalColors.ink,
  },
  footerSummary: 'quantity-and-total-amount',
  resolveMoreForm: resolveStockInMoreForm,
  moreFormRequiredMarkRed: true,
  attachmentsEnabled: false,
};
