import type { OrderDraft, OrderDraftPatch } from '#/order/draft/OrderDraft';
import type { ConfigReader } from '#/order/lines/configReading';
import { latestOnly } from '#/utils/latestOnly';
import type { OrderPageCore } from './OrderPageCore';

/** Defaults that come, or change, while the user already works on a new order. They never replace the user's work. */
export interface LateDefaults {
  /** A new order begins. */
  begin(): void;
  /** The user has changed these fields. */
  touch(keys: readonly string[]): void;
  /** All of the patch or nothing; `since` is the draft that it was made for. */
  apply(patch: OrderDraftPatch, since: OrderDraft): void;
  /** What came amid a save is for the next try, if there is one. */
  saveEnded(): void;
  /** Asks for what depends on the configuration. */
  resolve(): void;
}

export function createLateDefaults(page: OrderPageCore): LateDefaults {
  const touched = new Set<string>();
  const lookUps = latestOnly();
  let heldBack: [patch: OrderDraftPatch, since: OrderDraft][] = [];
  let readAtStart: ConfigReader | undefined;
  let keyAtStart: unknown;
  /** Of the last look-up for this order. */
  let lastKey: { key: unknown } | undefined;

  const currentRead = () => page.input.defaultDraftContext?.objectForNestedKeyPath;

  function configKey(read: ConfigReader): unknown {
    const { config } = page;
    return config.createDraftFixedConfigKey ? config.createDraftFixedConfigKey(read) : read;
  }

  function canApply(since: OrderDraft, keys: readonly string[]): boolean {
    if (!page.state.createDraftReady || page.isSubmitting || page.isDone || page.orderId !== '') return false;
    const { draft } = page;
    return keys.every(key => {
      const field = key as keyof OrderDraft;
      return !touched.has(key) && draft[field] === since[field];
    });
  }

  function apply(patch: OrderDraftPatch, since: OrderDraft): void {
    const keys = Object.keys(patch);
    // The server may have the order under the number that was sent last.
    if (page.isSubmitting || (page.submission && keys.includes('orderNo'))) {
      heldBack.push([patch, since]);
      return;
    }
    if (keys.length === 0 || !canApply(since, keys)) return;
    page.createBaseline = { ...page.createBaseline, ...patch };
    page.replaceDraft(
      { ...page.draft, ...patch },
      {
        validationIssues: page.state.validationIssues.filter(
          ({ fieldKey }) => !(fieldKey && keys.includes(fieldKey)),
        ),
      },
    );
    if (page.isKept) page.keepDraft();
  }

  async function lookUp(read: ConfigReader): Promise<void> {
    const { config, draft } = page;
    if (!config.resolveCreateDraftFixedConfigPatch) return;
    const key = configKey(read);
    if (lastKey?.key === key) return;
    const initializedWithCurrentConfig = !lastKey && key === keyAtStart;
    lastKey = { key };
    const isCurrent = lookUps.next();
    try {
      const patch = await config.resolveCreateDraftFixedConfigPatch(draft, read, {
        initializedWithCurrentConfig,
        canApply: (...keys) => isCurrent() && canApply(draft, keys),
      });
      if (isCurrent()) apply(patch, draft);
    } catch (error) {
      console.warn('[useOrderPage] create fixed config patch failed:', error);
    }
  }

  return {
    begin() {
      touched.clear();
      heldBack = [];
      lookUps.cancel();
      lastKey = undefined;
      readAtStart = currentRead();
      keyAtStart = readAtStart && configKey(readAtStart);
    },

    touch(keys) {
      for (const key of keys) touched.add(key);
    },

    apply,

    saveEnded() {
      const late = heldBack;
      heldBack = [];
      for (const [patch, since] of late) apply(patch, since);
    },

    resolve() {
      const { mode, createDraftReady, isRestored } = page.state;
      const read = currentRead();
      if (!read || mode !== 'create' || !createDraftReady || isRestored) return;
      const { draft } = page;
      const patch = page.config.resolveCreateDraftDefaults?.(
        draft,
        read,
        (...keys) => canApply(draft, keys),
        read !== readAtStart,
      );
      if (patch) apply(patch, draft);
      void lookUp(read);
    },
  };
}
