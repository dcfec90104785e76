/*
 * Keeps the numbers of copies for the order shown, loads the server's defaults for them and saves
 * changes back when the sheet is closed. Calling refresh resets the state, waits a limited time
 * for earlier saves and then loads; update, step and normalize change the numbers, and close
 * compares them with onServer to decide what to send. Saves run one after another. A load counter
 * makes answers worthless once a newer refresh, a close or dropLoad has come.
 */
import { endsWithin } from '#/utils/endsWithin';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';
import { getSaleOrderPrintBefore, saveSaleOrderPrintCopies } from './saleOrderService';

/** How many copies to print of the labels, the waybill and the order; digits. */
export interface SalesPrintCopies {
  sticker: string;
  waybill: string;
  order: string;
}

export type SalesPrintCopiesKey = keyof SalesPrintCopies;

export interface SalesPrintCopiesState {
  /** While one is being typed, it may be empty. */
  copies: SalesPrintCopies;
  loading: boolean;
  editing: boolean;
  /** On small paper a waybill is printed page by page. */
  waybill: { smallPaper: boolean; pageCount: number };
}

/**
 * Shared as the starting value of several variables, so it must not be modified; changes build new
 * objects.
 */
const oneEach: SalesPrintCopies = { sticker: '1', waybill: '1', order: '1' };
/**
 * Holds for waybill and order; labels are not limited.
 */
const MOST_COPIES = 5;
/** Nothing can be printed while a save is waited for, and a lost one takes long to fail. */
const SAVE_PATIENCE = 3000;

/**
 * Looks at own keys alone, so that an inherited name such as "toString" is refused.
 */
export function isSalesPrintCopiesKey(key: string): key is SalesPrintCopiesKey {
  return Object.hasOwn(oneEach, key);
}

export function normalizeSalesPrintCopies(key: string, text: string): string {
  const count = Number.parseInt(text, 10);
  // Written as a negation to catch NaN too, which text without a leading number gives; count < 1
  // would let it through.
  if (!(count >= 1)) return '1';
  return String(key === 'sticker' ? count : Math.min(count, MOST_COPIES));
}

export type SalesPrintCopiesStore = ReturnType<typeof createSalesPrintCopies>;

/** The copies of the order that is shown: the server's defaults, which changes become. */
export function createSalesPrintCopies() {
  let state: SalesPrintCopiesState = {
    copies: oneEach,
    loading: false,
    editing: false,
    waybill: { smallPaper: false, pageCount: 0 },
  };
  let onServer = oneEach;
  /** Else only what the user has changed may be saved: the others are nobody's choice. */
  let knowsDefaults = false;
  // Number of the latest load; a load that finds another number here after an await must not touch
  // the state.
  let newestLoad = 0;
  // The end of the queue of saves. Failures are caught before they are stored here, so it never
  // rejects.
  let saves = Promise.resolve();
  /** By the newest save. */
  let sent: Partial<SalesPrintCopies> = {};
  const listeners = new Set<() => void>();

  function change(patch: Partial<SalesPrintCopiesState>): void {
    // Replaced, not modified, so what read returned earlier stays as it was.
    state = { ...state, ...patch };
    for (const tell of listeners) tell();
  }

  function setCopies(key: SalesPrintCopiesKey, text: string): void {
    // Typing during a load would be overwritten by its answer, so it is ignored.
    if (!state.loading) change({ copies: { ...state.copies, [key]: text } });
  }

  function dropLoad(): void {
    newestLoad += 1;
    if (state.loading) change({ loading: false });
  }

  async function save(copies: Partial<SalesPrintCopies>): Promise<void> {
    const answer: unknown = await saveSaleOrderPrintCopies({
      salePrintCopies: copies.order,
      waybillPrintCopies: copies.waybill,
    });
    // Thrown before onServer is updated, so a refused save still counts as a difference at the
    // next close.
    if (!isDone(answer)) throw answer;
    onServer = { ...onServer, ...copies };
  }

  return {
    read: () => state,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    dropLoad,
    setEditing: (editing: boolean) => change({ editing }),

    // Never rejects because of a failed load: it then shows one copy of each, with any unanswered
    // choice on top.
    async refresh(orderId: string): Promise<void> {
      newestLoad += 1;
      const load = newestLoad;
      change({
        copies: oneEach,
        loading: true,
        editing: false,
        waybill: { smallPaper: false, pageCount: 0 },
      });
      // What was just changed is what the server shall answer.
      const isSaved = await endsWithin(SAVE_PATIENCE, saves);
      // Checked after each wait, since the sheet may have been closed or opened for another order
      // meanwhile.
      if (load !== newestLoad) return;
      // If the save is still unanswered, the server may report the old numbers, so those sent are
      // laid over them.
      const unanswered = isSaved ? {} : sent;
      onServer = oneEach;
      knowsDefaults = false;
      const answer: unknown =
        orderId === '' ? undefined : await getSaleOrderPrintBefore({ id: orderId }).catch(error => error);
      if (load !== newestLoad) return;
      if (isDone(answer)) {
        onServer = defaultCopies(answer);
        knowsDefaults = isRecord(answer.rs) && isRecord(answer.rs.default_copies);
        // The unanswered choice goes into copies but not into onServer, so the next close sees a
        // difference and sends it again.
        change({ copies: { ...onServer, ...unanswered }, waybill: waybillPaper(answer), loading: false });
        return;
      }
      if (answer !== undefined) console.warn('[SalesOrderPrint] 获取打印前信息失败', answer);
      change({ copies: { ...oneEach, ...unanswered }, loading: false });
    },

    update(key: SalesPrintCopiesKey, typed: string): void {
      const digits = typed.replace(/\D/g, '');
      // An emptied field stays empty until normalize or close turns it into 1. For the order "12"
      // becomes "5", for labels it stays.
      setCopies(key, key !== 'sticker' && Number(digits) > MOST_COPIES ? String(MOST_COPIES) : digits);
    },
    normalize: (key: SalesPrintCopiesKey) =>
      setCopies(key, normalizeSalesPrintCopies(key, state.copies[key])),
    step(key: SalesPrintCopiesKey, delta: 1 | -1): void {
      // Normalized before and after the step: an empty field counts as 1, so a step up gives 2 and
      // a step down stays at 1.
      const count = Number(normalizeSalesPrintCopies(key, state.copies[key]));
      setCopies(key, normalizeSalesPrintCopies(key, String(count + delta)));
    },

    /** Changed copies become the server's defaults, but those of the labels. */
    close(hasWaybillCopies: boolean): void {
      // What shows until the server has answered is nobody's choice.
      const isChosen = !state.loading;
      // Has to come after isChosen is read, as it ends the loading.
      dropLoad();
      const copies = normalized(state.copies);
      change({ copies, editing: false });
      const saved: SalesPrintCopiesKey[] = hasWaybillCopies ? ['order', 'waybill'] : ['order'];
      const changed = saved.filter(key => copies[key] !== onServer[key]);
      if (!isChosen || changed.length === 0) return;
      // Known defaults let both numbers be sent together; otherwise an unchanged 1 would be stored
      // as if it had been chosen.
      const choice: typeof sent = Object.fromEntries(
        (knowsDefaults ? saved : changed).map(key => [key, copies[key]]),
      );
      // Set at once, not when the save runs, so that a refresh right after closing can fall back
      // on it.
      sent = choice;
      saves = saves
        .then(() => save(choice))
        .catch(failure => console.warn('[SalesOrderPrint] 保存打印份数失败', failure));
    },
  };
}

/**
 * The status is compared as text, so the number 1 counts as well.
 */
function isDone(answer: unknown): answer is Record<string, unknown> {
  return isRecord(answer) && textOf(answer.status) === '1';
}

function normalized({ sticker, waybill, order }: SalesPrintCopies): SalesPrintCopies {
  return {
    sticker: normalizeSalesPrintCopies('sticker', sticker),
    waybill: normalizeSalesPrintCopies('waybill', waybill),
    order: normalizeSalesPrintCopies('order', order),
  };
}

/**
 * Missing or unusable numbers become 1, and too high ones are cut: "0", "8" and "some" give 1, 5
 * and 1.
 */
function defaultCopies({ rs }: Record<string, unknown>): SalesPrintCopies {
  const copies = isRecord(rs) && isRecord(rs.default_copies) ? rs.default_copies : {};
  return normalized({
    sticker: textOf(copies.sticker_pack_copies),
    waybill: textOf(copies.waybill_print_copies),
    order: textOf(copies.sale_print_copies),
  });
}

function waybillPaper({ rs }: Record<string, unknown>): SalesPrintCopiesState['waybill'] {
  const { waybill_print_mode: mode, waybill_page_count: pages } = isRecord(rs) ? rs : {};
  // A page count that is missing, unreadable or negative becomes 0.
  return { smallPaper: Number(mode) === 2, pageCount: Math.max(0, Number.parseInt(textOf(pages), 10) || 0) };
}
