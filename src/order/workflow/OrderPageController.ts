import type { ChangeDraft, OrderDraft } from '#/order/draft/OrderDraft';
import type {
  OrderMode,
  OrderRouteParams,
  OrderSaveConfirmation,
  OrderValidationIssue,
  OrderWorkflowConfig,
} from '#/order/draft/OrderWorkflowConfig';
import type { OrderViewAction } from '#/order/draft/OrderWorkflowContext';
import type { BeforeSave } from '#/order/draft/orderSubmission';
import type { ConfigReader } from '#/order/lines/configReading';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import type { AppNavigation } from '#/ui/ScreenProps';

/** What an order's page is made from. */
export interface OrderPageInput {
  config: OrderWorkflowConfig;
  /** One object for each state of the fixed configuration: another one tells that it has changed. */
  defaultDraftContext?: { objectForNestedKeyPath: ConfigReader };
  navigation?: AppNavigation;
  routeParams?: OrderRouteParams;
  beforeSave?: BeforeSave;
}

/** The order on a screen and all that can be done with it. The operations stay the same for the screen's life. */
export type OrderPageController = OrderPageState & OrderPageOperations;

export interface OrderPageState {
  /** Stays "view", with the draft that was viewed, until an order that is about to be edited has been loaded. */
  mode: OrderMode;
  draft: OrderDraft;
  itemChanges?: OrderItemChangeSet;
  /** As loaded or last saved. */
  originalItems?: readonly OrderItem[];
  loadStatus: OrderLoadStatus;
  preserveViewDuringEditLoad: boolean;
  createDraftReady: boolean;
  preserveDraftValues: boolean;
  barcodeScannerVisible: boolean;
  draftSaveStatus: OrderDraftSaveStatus;

  /** Questions to the user, each there while it is open. */
  draftRestorePrompt?: OrderDraftRestorePrompt;
  saveConfirmationPrompt?: OrderSaveConfirmation;
  submitErrorMessage?: string;

  validationIssue?: OrderValidationIssue;
  validationIssues: readonly OrderValidationIssue[];
  validationRequestId: number;

  viewAction?: OrderViewActionRequest;
  /** 0 while no save is to be reported. */
  saveSuccessRequestId: number;
  saveSuccessDraft?: OrderDraft;
}

export interface OrderPageOperations {
  /** The newest, also before it is drawn. */
  getDraft(): OrderDraft;
  handleDraftChange: ChangeDraft;
  handleBack(): void;
  handleSave(): void;
  handleConfirmSave(): void;
  handleCancelSaveConfirmation(): void;
  dismissSubmitError(): void;
  retryLoad(): void;
  handleBarcodeScannerVisibleChange(visible: boolean): void;
  handleViewAction(action: OrderViewAction): void;
  dismissViewAction(): void;
  handleEnterEdit(): void;
  /** `afterViewLoad` runs once the saved order has been loaded to be viewed. */
  dismissSaveSuccess(afterViewLoad?: () => unknown): void;
  handleCopySavedOrder(): void;
  handleStartNewOrder(): void;
  /** The order lies open before the user. Where nothing has been entered since yesterday, it begins anew. */
  handleRest(signal: AbortSignal): Promise<void>;
}

export type OrderLoadStatus =
  | { state: 'idle' }
  | { state: 'loading' }
  | { state: 'failed'; message: string; retryable?: boolean }
  /** The user has been told why, and the screen is about to close. */
  | { state: 'returning' };

export type OrderDraftSaveStatus =
  { state: 'idle' } | { state: 'saving' } | { state: 'saved'; savedAt: number } | { state: 'failed' };

export interface OrderDraftRestorePrompt {
  onRestore(): void;
  onDiscard(): void;
}

export interface OrderViewActionRequest {
  action: OrderViewAction;
  requestId: number;
}
