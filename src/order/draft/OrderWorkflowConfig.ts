import type { ConfigReader } from '#/order/lines/configReading';
import type { OrderType } from '#/order/lines/saleInfo';
import type { OrderDocumentNumberPolicy } from '#/order/lines/salesOrderDocumentNumber';
import type { OrderAttachment } from './OrderAttachment';
import type { OrderDraft, OrderDraftPatch, PatchOrNothing } from './OrderDraft';
import type { OrderProductEntryConfig } from './OrderProductEntryConfig';
import type { OrderMoreFormSection } from './orderMoreForm';
import type { OrderSubmitArgs } from './orderSubmission';

export type OrderMode = 'create' | 'edit' | 'view';

/** All that tells one order type from another. */
export interface OrderWorkflowConfig {
  orderType: OrderType;

  titles: Record<OrderMode, string>;
  /** Wins over `titles`, and so follows a change of language. */
  titleKeys?: Record<OrderMode, string>;
  documentNumber?: OrderDocumentNumberConfig;
  /** The save button's; this or the key is there, and the key wins. */
  primaryActionLabel?: string;
  primaryActionLabelKey?: string;
  header?: OrderHeaderConfig;

  /** Puts the save button out of reach while products are being chosen. */
  saveProtection?: boolean;

  createDefaultDraft(context?: { objectForNestedKeyPath: ConfigReader }): OrderDraft;
  /** What a new order holds beyond its defaults, such as the lines of the document it is made from. */
  loadCreateDraft?(args: OrderCreateDraftLoadArgs): Promise<PatchOrNothing>;
  /** Defaults that depend on the configuration, which may change while the order is open. */
  resolveCreateDraftDefaults?(
    draft: OrderDraft,
    read: ConfigReader,
    canApply: CanApply,
    fixedConfigChanged: boolean,
  ): OrderDraftPatch;
  /** The same for defaults that take a look-up; made anew whenever the key differs. */
  resolveCreateDraftFixedConfigPatch?(
    draft: OrderDraft,
    read: ConfigReader,
    options: { initializedWithCurrentConfig: boolean; canApply: CanApply },
  ): Promise<OrderDraftPatch>;
  createDraftFixedConfigKey?(read: ConfigReader): string;

  refreshRestoredDraft?(args: OrderWorkflowArgs): OrderDraft | Promise<OrderDraft>;
  validateRestoredDraft?(args: OrderWorkflowArgs): OneOrMany<OrderValidationIssue>;

  loadEditDraft?(args: OrderDraftLoadArgs): Promise<OrderDraft>;
  loadViewDraft?(args: OrderDraftLoadArgs): Promise<OrderDraft>;

  validate?(args: OrderWorkflowArgs): OneOrMany<OrderValidationIssue>;
  getSaveConfirmation?(args: OrderWorkflowArgs): OneOrMany<OrderSaveConfirmation>;
  /** What the server assigned. Its failures are those of `orderSubmissionErrors.ts`. */
  submit?(args: OrderSubmitArgs): Promise<PatchOrNothing>;
  /** Unlike that of `submit`, this `mode` is the page's. */
  shouldShowSaveSuccessPopup?(args: OrderWorkflowArgs): boolean;

  /** All totals that follow from a change of lines or amounts. */
  buildAmountPatch?(change: { draft: OrderDraft; patch: OrderDraftPatch }): OrderDraftPatch;
  productEntry?: OrderProductEntryConfig;

  moreForm?: readonly OrderMoreFormSection[];
  /** Wins over `moreForm`. */
  resolveMoreForm?(draft: OrderDraft): readonly OrderMoreFormSection[];
  moreFormRequiredMarkRed?: boolean;

  footerSummary?: 'quantity-and-total-amount' | 'quantity-and-return-amount';
  /** True when absent. */
  attachmentsEnabled?: boolean;
}

export interface OrderHeaderConfig {
  backLabel?: string;
  /** Wins over `backLabel`. */
  backLabelKey?: string;
  editTitle?(draft: OrderDraft): string | undefined;
}

export interface OrderDocumentNumberConfig {
  label?: string;
  /** Wins over `label`. */
  labelKey?: string;
  resolvePolicy(draft: OrderDraft): OrderDocumentNumberPolicy;
  /** True when absent. */
  appendToEditTitle?: boolean;
}

/** An alias, since an interface doesn't fit a record. */
export type OrderRouteParams = Readonly<Record<string, unknown>>;

export type OneOrMany<T> = T | readonly T[] | null | undefined;

/** Whether the user has left all of these fields alone. */
export type CanApply = (...keys: (keyof OrderDraft)[]) => boolean;

export interface OrderWorkflowArgs {
  mode: OrderMode;
  draft: OrderDraft;
  routeParams: OrderRouteParams;
}

export interface OrderDraftLoadArgs {
  orderId: string;
  routeParams: OrderRouteParams;
}

export interface OrderCreateDraftLoadArgs {
  routeParams: OrderRouteParams;
  draft: OrderDraft;
  defaultDraftContext?: { objectForNestedKeyPath: ConfigReader };
  signal: AbortSignal;
  /** For defaults that arrive later than the rest. */
  onDefaultsLoaded(patch: OrderDraftPatch): void;
  onNotice(message: string): void;
  /** A promise at once, where pictures are still on their way: a save waits for it. */
  onAttachmentsLoaded(attachments: readonly OrderAttachment[] | Promise<readonly OrderAttachment[]>): void;
}

export interface OrderValidationIssue {
  message: string;
  /** Of a row of the "more" form. */
  fieldKey?: string;
  /** It concerns the field at the page's top, such as the customer. */
  revealPrimaryField?: boolean;
  revealSelectedProducts?: boolean;
}

export interface OrderSaveConfirmation {
  message: string;
  cancelText: string;
  confirmText: string;
}
