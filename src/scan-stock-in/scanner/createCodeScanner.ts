/*
 * Takes the text of a code to its screen: an order through the server to the next step of
 * stock-in, a label to the page of its product. scan begins a turn, picks the path by scan type
 * and catches what that path throws. Once the server has answered, hasMovedOn decides whether the
 * answer still counts. A turn is left taken where the screen gets replaced, and ends after a pause
 * on failure. The owner has to call update with new props, as later steps read them from there.
 */
import { createStore } from 'zustand/vanilla';
import type { AppBridge } from '#/bridge/useAppBridge';
import { type FactoryClassId, getInstockModeConfig } from '#/instock-lookups/instockModes';
import { isAnswered, messageText } from '#/network/answers';
import { AppUpgradeRequiredError, isNetworkRequestError } from '#/network/HttpClient';
import { normalizeProductBarcode } from '#/order/cart/barcodeLookup';
import { showToast } from '#/store/showToast';
import { useAppStore } from '#/store/useAppStore';
import type { AppNavigation } from '#/ui/ScreenProps';
import { playScanFeedback } from '#/ui/sound/playScanFeedback';
import { isRecord } from '#/utils/isRecord';
import { nextScanStep } from '../nextScanStep';
import type { MismatchedOrder } from '../preCreation/createPreCreation';
import {
  getProductInfoByBarcode,
  getSaleOrderByScanParams,
  getSaleOrderScanParams,
  type ScanParams,
} from '../scanInstock';
import {
  buildAutoSupplierFromScanPayload,
  buildSaleOrderFromScanPayload,
  buildScanPayloadFromResponse,
} from '../scannedSaleOrder';
import type { ScanTurn, ScanTurns } from '../scanTurns';
import { asRecord, toNumberValue, toStringValue } from '../serverValues';
import { readAlbumCode } from './readAlbumCode';
import { factoryClassIdOf, type ScanType } from './scanTypes';

/**
 * The status for an order of another kind than the one scanned for. Where the mode allows
 * pre-creation the order is offered for it, otherwise it is refused like any other.
 */
const CONFIGURATION_MISMATCH = 1001;
/** How long the user is told of a failure. */
const FAILURE_TIME = 1200;

export interface CodeScannerPage {
  navigation: Pick<AppNavigation, 'isFocused' | 'replace'>;
  bridge: Pick<AppBridge, 'openNativePage' | 'scanQRCodeFromImage'>;
  /** None where the company doesn't work with it. */
  scanType: ScanType | undefined;
  /** The page of a scanned product lies on top, and the next one is scanned once it has closed. */
  resumesAfterProduct: boolean;
  /**
   * The receiver takes over the turn inside the order. No other code is read until that turn ends.
   */
  onMismatch(order: MismatchedOrder): void;
}

/** A code that can't be taken. The user is told why, and nothing is wrong with the app. */
class ScanRefusal extends Error {
  /**
   * The duration is how long the toast stays.
   */
  constructor(
    message: string,
    readonly duration = FAILURE_TIME,
  ) {
    super(message);
  }
}

/** Takes what camera, infrared scanner and album read to where it belongs, one code at a time. */
export function createCodeScanner(firstPage: CodeScannerPage, turns: ScanTurns) {
  // Replaced by update and read anew at each use, so after a wait the newest navigation and bridge
  // count.
  let page = firstPage;
  // Kept apart from the turns, because those can be freed while the product page is still open,
  // and codes must not count even then.
  let isProductPageOpen = false;
  const store = createStore(() => ({ isAlbumOpen: false }));

  async function scan(text: string): Promise<void> {
    // The type is taken once, so a change of tab midway doesn't alter how this code is handled.
    const { scanType, navigation } = page;
    const code = text.trim();
    // Checked before a turn is begun, so a code that can't count doesn't block the scanner.
    if (code === '' || scanType === undefined || isProductPageOpen || !navigation.isFocused()) return;
    const turn = turns.begin();
    // Another code is in hand, or its pause still runs. This also swallows the repeated readings
    // of a code that stays in view.
    if (!turn) return;
    try {
      // The await has to stay inside the try, or a rejection would get past the catch.
      await (scanType === 'product'
        ? scanProduct(turn, code)
        : scanSaleOrder(turn, code, factoryClassIdOf(scanType, useAppStore.getState().fixConfiguration)));
    } catch (error) {
      // If the turn is already over, the user has gone on and is told nothing. Otherwise the pause
      // keeps the same code from being read again at once.
      if (!turn.isOver()) refuse(error);
      turn.endSoon();
    }
  }

  async function scanSaleOrder(turn: ScanTurn, code: string, factoryClassId: FactoryClassId): Promise<void> {
    const mode = getInstockModeConfig(factoryClassId, useAppStore.getState().fixConfiguration);
    const params = getSaleOrderScanParams(code, factoryClassId);
    // Text that isn't an order code ends here, before any request.
    if (!params) throw new ScanRefusal(t(mode.invalidSaleOrderScanMessageKey), 1400);
    const answer = await getSaleOrderByScanParams(params, undefined, factoryClassId);
    // Comes before the status is looked at, so that a dropped answer causes neither toast nor
    // sound.
    if (hasMovedOn(turn)) return;
    // The request has told of it.
    if (isNetworkRequestError(answer)) return turn.endSoon();
    const status = toNumberValue(answer.status);
    if (status === CONFIGURATION_MISMATCH && mode.preCreate?.enabled) {
      playScanFeedback('error');
      // The turn is handed over still open instead of being ended here.
      page.onMismatch(mismatchedOrder(turn, params, asRecord(answer.data), factoryClassId));
      return;
    }
    // Also reached by status 1001 where the mode has no pre-creation.
    if (status !== 1) {
      throw new ScanRefusal(messageText(answer.info) || t('instock_scan_failed_retry'), 1000);
    }
    await goOn(turn, code, answer, factoryClassId);
  }

  /** With a known supplier on to the goods; the way back leads to the choice of another. */
  async function goOn(turn: ScanTurn, scanTk: string, answer: object, factoryClassId: FactoryClassId) {
    const payload = buildScanPayloadFromResponse(answer);
    const supplier = buildAutoSupplierFromScanPayload(payload);
    const choice = { scanTk, factoryClassId };
    if (!supplier) {
      playScanFeedback('success');
      page.navigation.replace('SelectSupplier', choice);
      return;
    }
    // Built before the sound of success, so an answer that makes no sense is heard as an error
    // only.
    const saleOrder = buildSaleOrderFromScanPayload(payload, factoryClassId);
    playScanFeedback('success');
    // Gives the arguments for replace, route and params, which are spread below.
    const step = await nextScanStep({
      supplier,
      saleOrder,
      factoryClassId,
      backRoute: { screen: 'SelectSupplier', mode: 'replace', params: choice },
    });
    // Asked again because the step was awaited too, and the screen may have been covered
    // meanwhile.
    if (!hasMovedOn(turn)) page.navigation.replace(...step);
  }

  async function scanProduct(turn: ScanTurn, code: string): Promise<void> {
    const barcode = normalizeProductBarcode(code);
    if (barcode === '') throw new ScanRefusal(t('instock_scan_failed_retry'));
    const answer = await getProductInfoByBarcode(barcode);
    if (hasMovedOn(turn)) return;
    if (isNetworkRequestError(answer)) return turn.endSoon();
    // A plain error, not a refusal: it leads to the general message instead of the claim that
    // there is no such product.
    if (!isAnswered(answer)) throw new Error('Nobody knows whether there is such a product.');
    if (toNumberValue(answer.status) !== 1) {
      throw new ScanRefusal(messageText(answer.info) || t('No such product'));
    }
    if (!isRecord(answer.rs)) throw new ScanRefusal(t('Data error'));
    // Either spelling is accepted. The second counts only where the first is null or undefined.
    const { product_id, productId, product_no, productNo } = answer.rs;
    const product = {
      productId: toStringValue(product_id ?? productId),
      productNo: toStringValue(product_no ?? productNo),
    };
    // When scanning resumes, the sound comes before the page, since showProduct ends only on
    // return, and the turn then ends without a pause. Otherwise the page replaces this screen and
    // the turn stays taken.
    if (page.resumesAfterProduct) {
      playScanFeedback('success');
      await showProduct(product);
      turn.end();
    } else {
      const answer = await openProduct(product, { replace: true });
      // Only an explicit false counts as failure here, whereas showProduct asks for an explicit
      // true.
      if (answer.success === false) throw new Error('The page of the product did not open.');
      playScanFeedback('success');
    }
  }

  /** Until the user has come back from it. */
  async function showProduct(product: object): Promise<void> {
    isProductPageOpen = true;
    try {
      // Hides the outer page within this block; openProduct still reads the bridge from the outer
      // one.
      const page = { ...product, resumeProductScanOnReturn: true };
      const { success, message } = await openProduct(page, { waitResult: true });
      if (success !== true) throw new Error(toStringValue(message));
    } finally {
      // Lowered even when opening fails, or each later code would be ignored.
      isProductPageOpen = false;
    }
  }

  async function openProduct(product: object, options: { replace?: true; waitResult?: true }) {
    const { openNativePage } = page.bridge;
    return asRecord(await openNativePage('NativeSaleOrderDetail', 'toProductDeAction', product, options));
  }

  async function scanFromAlbum(): Promise<void> {
    // Product labels aren't read from photos, and a code in hand comes first.
    if (turns.read() || page.scanType === 'product' || store.getState().isAlbumOpen) return;
    // Set before the first await, so a second tap finds the album open.
    store.setState({ isAlbumOpen: true });
    const text = await readAlbumCode(page.bridge.scanQRCodeFromImage);
    store.setState({ isAlbumOpen: false });
    // The usual checks apply again: an empty text or a covered screen ends there.
    await scan(text);
  }

  /** Then what follows would take the place of whatever screen is in front. */
  function hasMovedOn(turn: ScanTurn): boolean {
    if (turn.isOver()) return true;
    if (page.navigation.isFocused()) return false;
    // The answer is dropped but the turn is still open. Ending it frees the scanner for the user's
    // return.
    turn.endSoon();
    return true;
  }

  // These are closures without this, so they can be passed on unbound. read and subscribe have the
  // shape that useSyncExternalStore expects.
  return {
    read: store.getState,
    subscribe: store.subscribe,
    /** The screen has been drawn anew. */
    update(nextPage: CodeScannerPage) {
      page = nextPage;
    },
    /** Ends when the code has been dealt with. */
    scan,
    scanFromAlbum,
  };
}

/**
 * Without a factory id the supplier is left out altogether, as spreading an empty text adds no
 * field.
 */
function mismatchedOrder(
  turn: ScanTurn,
  { tk }: ScanParams,
  { factory_id, factory_name, sale_order_no }: Record<string, unknown>,
  factoryClassId: FactoryClassId,
): MismatchedOrder {
  const id = toStringValue(factory_id);
  return {
    turn,
    token: tk,
    receiptNo: toStringValue(sale_order_no),
    factoryClassId,
    ...(id && { supplier: { id, comp_name: toStringValue(factory_name), currency_id: '' } }),
  };
}

function refuse(error: unknown): void {
  // The host asks for the upgrade.
  if (error instanceof AppUpgradeRequiredError) return;
  // Refusals are expected and not logged. For the rest, the log is the only place that keeps the
  // real error.
  if (!(error instanceof ScanRefusal)) console.warn('[CodeScanner] scan failed:', error);
  playScanFeedback('error');
  // A refusal brings its own message and time, such as 1400 for text that is no order code.
  // Anything else gets the general message for 1200.
  const { message, duration } =
    error instanceof ScanRefusal ? error : new ScanRefusal(t('instock_scan_failed_retry'));
  showToast(message, duration);
}
