import type { ReactNode } from 'react';
import type { ChangeDraft, OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { ProductEntryOpenContext } from '#/order/draft/OrderProductEntryConfig';
import type { OrderMode } from '#/order/draft/OrderWorkflowConfig';
import type { OrderWorkflowContext } from '#/order/draft/OrderWorkflowContext';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderSelectedProductGroup } from '#/order/selected-list/selectedProductsModel';

export type OrderPageProps = OrderWorkflowContext & OrderPageSettings;

/** What an order type's screen adds to the shared page. */
export interface OrderPageSettings {
  primaryField?: OrderPrimaryField;
  footerPaymentAction?: OrderFooterPaymentAction;

  /** Above 0, the page shows a button for the tags that wait for a decision. */
  rfidExceptionCount?: number;
  onRfidExceptionPress?(): void;

  /** The user has removed all products at once. */
  onProductsCleared?(): void;
  /** True: the screen calls `open` itself, now or later. */
  onBeforeProductSelection?(open: (context?: ProductEntryOpenContext) => void): boolean;

  renderProductEntryAccessory?(args: {
    draft: OrderDraft;
    onDraftChange: ChangeDraft;
    onShowSelectedProducts(): void;
  }): ReactNode;
  renderProductEntryTabAccessory?(args: { draft: OrderDraft; onDraftChange: ChangeDraft }): ReactNode;
  renderSelectedProductFooter?(group: OrderSelectedProductGroup): ReactNode;

  /** What else changes when lines leave the order. */
  buildDeleteSelectedItemsPatch?(
    removed: readonly OrderItem[],
    draft: OrderDraft,
    options: { reason: 'delete' | 'clear' },
  ): OrderDraftPatch | undefined;

  selectedProductsPerformanceOptimized?: boolean;
  stockInRfidPerformanceOptimized?: boolean;
}

/** The field at the page's top, such as the customer. */
export interface OrderPrimaryField {
  visible?(args: { mode: OrderMode; draft: OrderDraft }): boolean;
  render(args: OrderPrimaryFieldArgs): ReactNode;
}

export interface OrderPrimaryFieldArgs {
  mode: OrderMode;
  draft: OrderDraft;
  createDraftReady: boolean;
  preserveDraftValues: boolean;
  onDraftChange: ChangeDraft;
  /** While active, the field stays in sight. */
  onInteractionChange(active: boolean): void;
  /** To be called before the currency changes: prices in the cart stay as they are. */
  preserveProductPrices(): void;
}

export interface OrderFooterPaymentAction {
  visible?(draft: OrderDraft): boolean;
  render(args: {
    draft: OrderDraft;
    getDraft(): OrderDraft;
    onDraftChange: ChangeDraft;
    renderTrigger(onPress: () => void): ReactNode;
  }): ReactNode;
}
