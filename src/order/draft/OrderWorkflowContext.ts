import type { ComponentType } from 'react';
import type { SharedValue } from 'react-native-reanimated';
import type { OrderItem } from '#/order/lines/OrderItem';
import type { OrderItemChangeSet } from '#/order/lines/orderItemChanges';
import type { AppNavigation } from '#/ui/ScreenProps';
import type { ChangeDraft, OrderDraft } from './OrderDraft';
import type { OrderMode, OrderValidationIssue, OrderWorkflowConfig } from './OrderWorkflowConfig';

/** What an order's screen gives to the pages that it draws. */
export interface OrderWorkflowContext {
  config: OrderWorkflowConfig;
  navigation?: AppNavigation;
  /** How far the field at the page's top has gone up under the header. */
  primaryFieldCollapseOffset: SharedValue<number>;

  /** Stays "view" until an order that is about to be edited has been loaded. */
  mode: OrderMode;
  /** As last drawn. */
  draft: OrderDraft;
  /** The newest, also before it is drawn: for whoever has waited. */
  getDraft(): OrderDraft;
  /** As loaded or last saved. */
  originalItems?: readonly OrderItem[];
  itemChanges?: OrderItemChangeSet;
  /** False while a new order still waits for its defaults. */
  createDraftReady: boolean;
  /** Defaults must not replace what a restored draft holds. */
  preserveDraftValues: boolean;
  onDraftChange: ChangeDraft;

  validationIssues: readonly OrderValidationIssue[];
  /** Higher with every check: the same issues are to be shown again. */
  validationRequestId: number;

  onEnterEdit(): void;
  /** A press in the header that the page has to answer. */
  viewAction?: { action: OrderViewAction; requestId: number };
  dismissViewAction(): void;

  /** 0 while no save is to be reported. */
  saveSuccessRequestId: number;
  saveSuccessDraft?: OrderDraft;
  dismissSaveSuccess(afterViewLoad?: () => unknown): void;
  /** Only sales orders can be copied. */
  onCopySavedOrder?(): void;
  onStartNewOrder(): void;

  onBarcodeScannerVisibleChange(visible: boolean): void;
  onPriceRequestPendingChange(pending: boolean): void;
  onBlockingOverlayChange(blocking: boolean): void;
  /** Only where the configuration asks for `saveProtection`, and not in view mode. */
  onProductSelectionVisibleChange?(visible: boolean): void;
}

/** A button in the header of a shown order. */
export interface OrderViewAction {
  key: string;
  label?: string;
  /** Wins over `label`. */
  labelKey?: string;
  icon: ComponentType<{ width?: number; height?: number }>;
  /** The page answers the press, through `viewAction`; else `onPress` does. */
  handledByView?: boolean;
  onPress?(draft: OrderDraft): unknown;
}
