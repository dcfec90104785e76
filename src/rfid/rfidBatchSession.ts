import { normalizedEpc } from '#/order/lines/normalizedEpc';
import { latestOnly } from '#/utils/latestOnly';
import { resolveEpcSkuIdsFromEpcs } from './epcSkuResolver';
import type { ResolvedRfidTag } from './ResolvedRfidTag';

export interface RfidBatchSessionOptions {
  /** Most tags of one batch; so many begin one at once. 80 unless told. */
  batchSize?: number;
  /** How long the first tag waits for others, in milliseconds. 300 unless told. */
  flushDelayMs?: number;
  resolveBatch?: (epcs: readonly string[]) => Promise<ResolvedRfidTag[]>;
  /**
   * The next batch waits for its promise; if it fails, the batch's tags can be read again. After a wait `isWanted`
   * tells whether the session was reset meanwhile: then the tags are to be dropped.
   */
  onResolved: (tags: ResolvedRfidTag[], isWanted: () => boolean) => unknown;
  onError?: (failure: unknown, context: RfidBatchErrorContext) => void;
}

export interface RfidBatchErrorContext {
  stage: 'resolve' | 'merge';
  epcCount: number;
}

/** Lets each tag through once, and hands them over in batches, one at a time. */
export interface RfidBatchSession {
  /** False for a tag that was seen before. */
  enqueue(epc: string): boolean;
  hasSeenEpc(epc: string): boolean;
  /** Until everything read so far is in the order. False if it was forgotten instead. */
  flushAndWait(): Promise<boolean>;
  /** The same; from then on no tag is taken until `resume` or `reset`. */
  stopAndDrain(): Promise<boolean>;
  resume(): void;
  /** Tags that are counted already. */
  restoreSeenEpcs(epcs: Iterable<string>): void;
  /** Tags that may be read again. */
  releaseSeenEpcs(epcs: Iterable<string>): void;
  /** Forgets everything, the batch under way too. */
  reset(): void;
}

/** From one batch to the next where somebody waits for them. */
const DRAIN_DELAY = 16;

/** Reads the options anew each time: a screen hands over new functions with every drawing. */
export function createRfidBatchSession(options: () => RfidBatchSessionOptions): RfidBatchSession {
  const seen = new Set<string>();
  const queue = new Set<string>();
  const life = latestOnly();
  let isWanted = life.next();
  let isProcessing = false;
  let isAccepting = true;
  let isDraining = false;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let waiters: ((isDone: boolean) => void)[] = [];

  function enqueue(epc: string): boolean {
    if (!isAccepting) return false;
    const tag = normalizedEpc(epc);
    if (tag === '' || seen.has(tag)) return false;
    seen.add(tag);
    queue.add(tag);
    const { batchSize = 80, flushDelayMs = 300 } = options();
    if (queue.size >= batchSize) void processBatch();
    else if (timer === undefined && !isProcessing) startTimer(flushDelayMs);
    return true;
  }

  function startTimer(delay: number): void {
    timer = setTimeout(processBatch, delay);
  }

  function stopTimer(): void {
    clearTimeout(timer);
    timer = undefined;
  }

  async function processBatch(): Promise<void> {
    if (isProcessing) return;
    stopTimer();
    const epcs = takeBatch();
    if (epcs.length === 0) return;
    isProcessing = true;
    const isStillWanted = isWanted;
    try {
      await resolveAndMerge(epcs, isStillWanted);
    } finally {
      if (isStillWanted()) {
        isProcessing = false;
        const { flushDelayMs = 300 } = options();
        if (queue.size > 0) startTimer(isAccepting && !isDraining ? flushDelayMs : DRAIN_DELAY);
        else releaseWaiters(true);
      }
    }
  }

  function takeBatch(): string[] {
    const { batchSize = 80 } = options();
    const epcs: string[] = [];
    for (const epc of queue) {
      if (epcs.length >= batchSize) break;
      epcs.push(epc);
      queue.delete(epc);
    }
    return epcs;
  }

  async function resolveAndMerge(epcs: readonly string[], isStillWanted: () => boolean): Promise<void> {
    const fail = (failure: unknown, context: RfidBatchErrorContext) => {
      if (!isStillWanted()) return;
      releaseSeenEpcs(epcs);
      options().onError?.(failure, context);
    };
    let tags: ResolvedRfidTag[];
    try {
      const { resolveBatch = resolveEpcSkuIdsFromEpcs } = options();
      tags = await resolveBatch(epcs);
    } catch (failure) {
      fail(failure, { stage: 'resolve', epcCount: epcs.length });
      return;
    }
    if (!isStillWanted() || tags.length === 0) return;
    try {
      await options().onResolved(tags, isStillWanted);
    } catch (failure) {
      fail(failure, { stage: 'merge', epcCount: tags.length });
    }
  }

  function drained(): Promise<boolean> {
    isDraining = true;
    stopTimer();
    return new Promise(resolve => {
      waiters.push(resolve);
      if (isProcessing) return;
      if (queue.size > 0) void processBatch();
      else releaseWaiters(true);
    });
  }

  function releaseWaiters(isDone: boolean): void {
    const released = waiters;
    waiters = [];
    for (const release of released) release(isDone);
  }

  function releaseSeenEpcs(epcs: Iterable<string>): void {
    for (const epc of epcs) seen.delete(normalizedEpc(epc));
  }

  return {
    enqueue,
    hasSeenEpc: epc => seen.has(normalizedEpc(epc)),
    async flushAndWait() {
      const isDone = await drained();
      isDraining = false;
      return isDone;
    },
    stopAndDrain() {
      isAccepting = false;
      return drained();
    },
    resume() {
      isAccepting = true;
      isDraining = false;
    },
    restoreSeenEpcs(epcs) {
      for (const epc of epcs) seen.add(normalizedEpc(epc));
    },
    releaseSeenEpcs,
    reset() {
      isWanted = life.next();
      stopTimer();
      isAccepting = true;
      isDraining = false;
      isProcessing = false;
      seen.clear();
      queue.clear();
      releaseWaiters(false);
    },
  };
}
