import { createStore } from 'zustand/vanilla';
import { removeOrderDraftAttachmentDirectory } from '#/order/attachments/draftAttachmentFiles';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderMode, OrderRouteParams, OrderWorkflowArgs } from '#/order/draft/OrderWorkflowConfig';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { showToast } from '#/store/showToast';
import type { AppNavigation } from '#/ui/ScreenProps';
import { trimmedText } from '#/utils/textOf';
import { isSameOrderDraft } from './isSameOrderDraft';
import { createLocalDraftKeeper, type LocalDraftKeeper } from './localDraftKeeper';
import type { OrderPageInput, OrderPageState } from './OrderPageController';
import {
  createOrderDraftRepository,
  type OrderDraftRepository,
  rememberDraftOwner,
  type TextStorage,
} from './orderDraftRepository';
import {
  resolveCreateSource,
  resolveOrderId,
  resolveOrderMode,
  shouldUseOrderDraftByDefault,
} from './orderRoute';

/** What an order's page needs of the world around it. */
export interface OrderPageSurroundings {
  storage: TextStorage;
  /** Closes the screen. */
  goBack(navigation: AppNavigation): void;
  /** Lets the field in use hand over what was typed last. */
  settleFields(): Promise<unknown>;
}

/** All that is drawn, but as it is: the view that stays on screen while its order is loaded anew stands apart. */
export interface OrderPageMemory
  extends Omit<OrderPageState, 'preserveViewDuringEditLoad' | 'preserveDraftValues' | 'validationIssue'> {
  viewedDraft?: OrderDraft;
  /** The new order is one that was found on the device. */
  isRestored: boolean;
}

const openPages = new Set<OrderPageCore>();
/** A save goes on after its screen has closed. */
const savingPages = new Set<OrderPageCore>();

/** What the parts of an order's page share: the order, and what they know of it beyond what is drawn. */
export class OrderPageCore {
  readonly memory;
  readonly repository: OrderDraftRepository;
  readonly keeper: LocalDraftKeeper;
  readonly openedAs: OrderMode;
  readonly source: string;

  newOrders = 0;
  /** A new order that equals it holds nothing worth keeping. */
  createBaseline: OrderDraft;
  /** The device holds a new order, or is about to. */
  isKept = false;
  isSubmitting = false;
  /** The order is saved, and the page only waits to be left or to show it. */
  isDone = false;
  submission?: OrderSubmissionContext;
  /** Pictures of a copied order that are still being fetched. */
  comingPictures?: Promise<unknown>;

  private readonly owner = rememberDraftOwner();
  private returnTimer?: ReturnType<typeof setTimeout>;

  constructor(
    public input: OrderPageInput,
    readonly surroundings: OrderPageSurroundings,
  ) {
    const { config, defaultDraftContext, routeParams = {} } = input;
    this.openedAs = resolveOrderMode(routeParams.mode);
    this.source = resolveCreateSource(routeParams);
    this.createBaseline = config.createDefaultDraft(defaultDraftContext);
    this.repository = createOrderDraftRepository({
      storage: surroundings.storage,
      onDiscardDraft: () => this.removePictures(),
      owner: this.owner,
    });
    this.memory = createStore<OrderPageMemory>(() => ({
      mode: this.openedAs,
      draft: this.createBaseline,
      loadStatus: { state: this.openedAs === 'create' ? 'idle' : 'loading' },
      createDraftReady: this.openedAs !== 'create',
      isRestored: false,
      barcodeScannerVisible: false,
      draftSaveStatus: { state: 'idle' },
      validationIssues: [],
      validationRequestId: 0,
      saveSuccessRequestId: 0,
    }));
    this.keeper = createLocalDraftKeeper(
      config.orderType,
      this.repository,
      () => this.isOpen,
      draftSaveStatus => this.change({ draftSaveStatus }),
    );
  }

  /** False once the screen has closed; what is under way then still comes to its end. */
  get isOpen(): boolean {
    return openPages.has(this);
  }

  /** From the press of the save button until its end. */
  get isSaving(): boolean {
    return savingPages.has(this);
  }

  set isSaving(isSaving: boolean) {
    if (isSaving) savingPages.add(this);
    else savingPages.delete(this);
  }

  get config() {
    return this.input.config;
  }

  get state(): OrderPageMemory {
    return this.memory.getState();
  }

  get draft(): OrderDraft {
    return this.state.draft;
  }

  change(patch: Partial<OrderPageMemory>): void {
    this.memory.setState(patch);
  }

  /** For drafts that come from elsewhere than the user's hands: what changed in their lines is not followed. */
  replaceDraft(draft: OrderDraft, further: Partial<OrderPageMemory> = {}): void {
    const { itemChanges } = this.state;
    this.change({
      draft,
      itemChanges: draft.items === this.draft.items ? itemChanges : undefined,
      ...further,
    });
  }

  /** What a new order was made from doesn't concern the next one. */
  get routeParams(): OrderRouteParams {
    const { routeParams = {} } = this.input;
    if (this.newOrders === 0 || this.source === '') return routeParams;
    return routeParams.sys_id == null ? {} : { sys_id: routeParams.sys_id };
  }

  /** Empty for a new order: the id that its page was opened with is that of its source. */
  get orderId(): string {
    const { id } = this.draft.document.meta;
    return trimmedText(id) || (this.openedAs === 'create' ? '' : resolveOrderId(this.routeParams));
  }

  get args(): OrderWorkflowArgs {
    return { mode: this.state.mode, draft: this.draft, routeParams: this.routeParams };
  }

  get usesLocalDraft(): boolean {
    // An order that is never sent has no other place.
    const source = this.newOrders > 0 || !this.config.submit ? '' : this.source;
    return shouldUseOrderDraftByDefault({ mode: this.state.mode, routeParams: { source } });
  }

  /** Sales and return orders tell a lost connection from other failures. */
  get tellsNetworkFailures(): boolean {
    return ['sales-order', 'return-order'].includes(this.config.orderType);
  }

  /** Stores the new order as it is now, or nothing where nothing would be lost. */
  keepDraft(): void {
    if (!this.usesLocalDraft || !this.state.createDraftReady || this.isDone) return;
    const submission = this.submission?.sentDraft && this.submission;
    // The server may have what was sent without an answer: only its token can tell.
    this.isKept = submission !== undefined || !isSameOrderDraft(this.draft, this.createBaseline);
    const { orderNo } = this.createBaseline;
    this.keeper.keep(this.isKept ? { draft: this.draft, submission, givenOrderNo: orderNo } : undefined);
    if (!this.isOpen) void this.keeper.settle();
  }

  readonly goBack = (): void => {
    // Else the host would close the page below, too.
    clearTimeout(this.returnTimer);
    const { navigation } = this.input;
    if (navigation) this.surroundings.goBack(navigation);
  };

  /** Those of new orders that are left behind, or of changes to saved ones. */
  async removePictures(kind: 'create' | 'edit' = 'create'): Promise<void> {
    const { orderType } = this.config;
    // Orders of one type keep them in one folder: another one may need it still.
    const isShared = [...openPages, ...savingPages].some(
      page =>
        page !== this && page.config.orderType === orderType && page.state.mode === kind && !page.isDone,
    );
    if (isShared || (kind === 'create' && (await this.repository.hasCreateDraft(orderType)))) return;
    await removeOrderDraftAttachmentDirectory({ orderType, kind });
  }

  leaveWithMessage(message: string): void {
    showToast(message, 2500);
    clearTimeout(this.returnTimer);
    this.returnTimer = setTimeout(this.goBack, 2700);
  }

  open(): void {
    openPages.add(this);
    // Later there may be nobody to be found.
    this.owner().catch(() => {});
  }

  close(): void {
    openPages.delete(this);
    clearTimeout(this.returnTimer);
    void this.keeper.settle();
  }
}
