import { getAppFixedConfig } from '#/bridge/appChannels';
import { type ConfigTree, valueAtPath } from '#/config/configPaths';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { type ConfigReader, readFixedConfig } from '#/order/lines/configReading';
import type { OrderType } from '#/order/lines/saleInfo';
import { isRecord } from '#/utils/isRecord';
import { oncePerObject } from '#/utils/oncePerObject';
import { textOf } from '#/utils/textOf';

const STEP = 8;

/**
 * The new orders that the user has begun, kept on the device until they are saved: one of each type, or several while
 * their pages lie one above the other. Each then has a place of its own.
 */
export interface OrderDraftRepository {
  saveCreateDraft(
    orderType: OrderType,
    draft: OrderDraft,
    background?: DraftBackground,
    place?: number,
  ): Promise<void>;
  /** Another user's is thrown away. */
  getCreateDraft(orderType: OrderType, place?: number): Promise<StoredOrderDraft | undefined>;
  removeCreateDraft(orderType: OrderType, place?: number): Promise<void>;
  /** In any place, whosever it is. */
  hasCreateDraft(orderType: OrderType): Promise<boolean>;
}

/** Down to the usual one. Nobody leaves more new orders open below each other. */
export const DRAFT_PLACES = [5, 4, 3, 2, 1] as const;

/** What a draft alone doesn't tell. */
export interface DraftBackground {
  /** Of a save whose answer never came. */
  submission?: OrderSubmissionContext;
  /** The number that the order was given when it was begun; the draft may have one that the user typed. */
  givenOrderNo?: string;
}

export interface StoredOrderDraft extends OrderDraftOwner, DraftBackground {
  kind: 'create';
  orderType: OrderType;
  savedAt: number;
  data: OrderDraft;
}

export interface OrderDraftOwner {
  sys_id: string;
  user_name: string;
}

export interface TextStorage {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, text: string): Promise<void>;
  removeItem(key: string): Promise<void>;
}

export interface OrderDraftRepositoryOptions {
  storage: TextStorage;
  /** A draft has gone, and with it all use of its pictures. */
  onDiscardDraft?(draft: { orderType: OrderType; kind: 'create' }): unknown;
  now?(): number;
  owner?(): OrderDraftOwner | Promise<OrderDraftOwner>;
}

export function createOrderDraftRepository({
  storage,
  onDiscardDraft,
  now = Date.now,
  owner = resolveCurrentDraftOwner,
}: OrderDraftRepositoryOptions): OrderDraftRepository {
  /** While nobody is logged in, what a user has left stays as it is. */
  async function isSomebodyElses(key: string, current: OrderDraftOwner): Promise<boolean> {
    if (isKnown(current)) return false;
    const text = await storage.getItem(key);
    const stored = text === null ? undefined : readStoredDraft(text);
    return stored !== undefined && !isSameDraftOwner(stored, current);
  }

  async function discardDraft(orderType: OrderType, place?: number): Promise<void> {
    const key = buildDraftKey(orderType, place);
    if (await isSomebodyElses(key, await owner())) return;
    await storage.removeItem(key);
    try {
      await onDiscardDraft?.({ orderType, kind: 'create' });
    } catch (error) {
      console.warn('[orderDraftRepository] pictures of a discarded draft stay behind:', error);
    }
  }

  return {
    async saveCreateDraft(orderType, draft, { submission, givenOrderNo } = {}, place) {
      const key = buildDraftKey(orderType, place);
      const { sys_id, user_name } = await owner();
      if (await isSomebodyElses(key, { sys_id, user_name })) throw new Error('Nobody is logged in');
      const head = { kind: 'create', orderType, savedAt: now(), sys_id, user_name, givenOrderNo };
      const members = {
        data: draftText(draft),
        ...(submission && { submission: submissionText(submission) }),
      };
      await storage.setItem(key, withMembers(head, members));
    },

    async getCreateDraft(orderType, place) {
      const text = await storage.getItem(buildDraftKey(orderType, place));
      if (text === null) return undefined;
      const stored = readStoredDraft(text);
      if (!stored) console.warn('[orderDraftRepository] removed a draft that cannot be read:', orderType);
      if (stored && isSameDraftOwner(stored, await owner())) return stored;
      await discardDraft(orderType, place);
      return undefined;
    },

    removeCreateDraft: discardDraft,

    async hasCreateDraft(orderType) {
      const keys = DRAFT_PLACES.map(place => buildDraftKey(orderType, place));
      const texts = await Promise.all(keys.map(key => storage.getItem(key)));
      return texts.some(text => text !== null);
    },
  };
}

function buildDraftKey(orderType: OrderType, place = 1): string {
  return `sale:order-draft:${orderType}:create${place === 1 ? '' : `:${place}`}`;
}

function readStoredDraft(text: string): StoredOrderDraft | undefined {
  try {
    const stored: unknown = JSON.parse(text);
    const isDraft = isRecord(stored) && isRecord(stored.data) && Array.isArray(stored.data.items);
    return isDraft ? (stored as unknown as StoredOrderDraft) : undefined;
  } catch {
    return undefined;
  }
}

function isSameDraftOwner(stored: OrderDraftOwner, owner: OrderDraftOwner): boolean {
  return textOf(stored.sys_id) === owner.sys_id && textOf(stored.user_name) === owner.user_name;
}

function isKnown({ sys_id, user_name }: OrderDraftOwner): boolean {
  return sys_id !== '' && user_name !== '';
}

/** Keeps the first owner that it finds: when the session ends nobody is logged in, but the order is still theirs. */
export function rememberDraftOwner(): () => Promise<OrderDraftOwner> {
  let known: OrderDraftOwner | undefined;
  return async () => {
    const owner = known ?? (await resolveCurrentDraftOwner());
    if (isKnown(owner)) known ??= owner;
    return known ?? owner;
  };
}

export async function resolveCurrentDraftOwner(): Promise<OrderDraftOwner> {
  const known = ownerIn(readFixedConfig);
  if (isKnown(known)) return known;
  const answer = await getAppFixedConfig();
  const tree = isRecord(answer) ? [answer.data, answer.result, answer].find(isRecord) : undefined;
  return ownerIn(path => valueAtPath(tree as ConfigTree | undefined, path));
}

function ownerIn(read: ConfigReader): OrderDraftOwner {
  return {
    sys_id: textOf(read('login_user.sys_id') ?? read('sys_id')),
    user_name: textOf(read('login_user.user_name') ?? read('user_name')),
  };
}

/**
 * Drafts are stored at nearly every change, and a large order's lines make up nearly all of their text. A change touches
 * few of them, so each text is kept for as long as its line lives.
 */
const lineText = oncePerObject((line: OrderDraft['items'][number]) => JSON.stringify(line));

/** Makes the texts of new lines beforehand, in steps too short to hold up the user. */
export async function prepareLineTexts(items: OrderDraft['items']): Promise<void> {
  let since = Date.now();
  for (const line of items) {
    lineText(line);
    if (Date.now() - since < STEP) continue;
    await new Promise(resolve => setTimeout(resolve));
    since = Date.now();
  }
}

function draftText({ items, ...fields }: OrderDraft): string {
  return withMembers(fields, { items: itemsText(items) });
}

function submissionText({ sentDraft, ...token }: OrderSubmissionContext): string {
  return withMembers(token, sentDraft ? { sentDraft: draftText(sentDraft) } : {});
}

/** Texts are put together by adding, which copies none of the long ones: that is left to the store's own write. */
const itemsText = oncePerObject((items: OrderDraft['items']) => {
  let text = '';
  for (const line of items) text += `${text === '' ? '[' : ','}${lineText(line)}`;
  return `${text || '['}]`;
});

/** The JSON text of a record, which is never empty, with further members whose texts are there already. */
function withMembers(record: object, members: Record<string, string>): string {
  let text = JSON.stringify(record).slice(0, -1);
  for (const [name, member] of Object.entries(members)) text += `,"${name}":${member}`;
  return `${text}}`;
}
