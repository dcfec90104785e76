import { getAppFixedConfig } from '#/bridge/appChannels';
import { type ConfigTree, valueAtPath } from '#/config/configPaths';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { type ConfigReader, readFixedConfig } from '#/order/lines/configReading';
import type { OrderType } from '#/order/lines/saleInfo';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

const STEP = 8;

/** The new order of each type that the user has begun, kept on the device until it is saved. */
export interface OrderDraftRepository {
  /** With what is known of a save whose answer never came. */
  saveCreateDraft(
    orderType: OrderType,
    draft: OrderDraft,
    submission?: OrderSubmissionContext,
  ): Promise<void>;
  /** Another user's is thrown away. */
  getCreateDraft(orderType: OrderType): Promise<StoredOrderDraft | undefined>;
  removeCreateDraft(orderType: OrderType): Promise<void>;
}

export interface StoredOrderDraft extends OrderDraftOwner {
  kind: 'create';
  orderType: OrderType;
  savedAt: number;
  data: OrderDraft;
  submission?: OrderSubmissionContext;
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
  async function discardDraft(orderType: OrderType): Promise<void> {
    await storage.removeItem(buildDraftKey(orderType));
    try {
      await onDiscardDraft?.({ orderType, kind: 'create' });
    } catch (error) {
      console.warn('[orderDraftRepository] pictures of a discarded draft stay behind:', error);
    }
  }

  return {
    async saveCreateDraft(orderType, draft, submission) {
      const { sys_id, user_name } = await owner();
      const head = { kind: 'create', orderType, savedAt: now(), sys_id, user_name };
      const members = {
        data: draftText(draft),
        ...(submission && { submission: submissionText(submission) }),
      };
      await storage.setItem(buildDraftKey(orderType), withMembers(head, members));
    },

    async getCreateDraft(orderType) {
      const text = await storage.getItem(buildDraftKey(orderType));
      if (text === null) return undefined;
      const stored = readStoredDraft(text);
      if (!stored) console.warn('[orderDraftRepository] removed a draft that cannot be read:', orderType);
      if (stored && isSameDraftOwner(stored, await owner())) return stored;
      await discardDraft(orderType);
      return undefined;
    },

    removeCreateDraft: discardDraft,
  };
}

function buildDraftKey(orderType: OrderType): string {
  return `sale:order-draft:${orderType}:create`;
}

function readStoredDraft(text: string): StoredOrderDraft | undefined {
  try {
    const stored: unknown = JSON.parse(text);
    return isRecord(stored) && isRecord(stored.data) ? (stored as unknown as StoredOrderDraft) : undefined;
  } catch {
    return undefined;
  }
}

function isSameDraftOwner(stored: OrderDraftOwner, owner: OrderDraftOwner): boolean {
  return textOf(stored.sys_id) === owner.sys_id && textOf(stored.user_name) === owner.user_name;
}

export async function resolveCurrentDraftOwner(): Promise<OrderDraftOwner> {
  const known = ownerIn(readFixedConfig);
  if (known.sys_id !== '' && known.user_name !== '') return known;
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
const texts = new WeakMap<object, string>();

function keptText<Source extends object>(source: Source, write: (source: Source) => string): string {
  const known = texts.get(source);
  if (known !== undefined) return known;
  const text = write(source);
  texts.set(source, text);
  return text;
}

/** Makes the texts of new lines beforehand, in steps too short to hold up the user. */
export async function prepareLineTexts(items: OrderDraft['items']): Promise<void> {
  let since = Date.now();
  for (const line of items) {
    keptText(line, JSON.stringify);
    if (Date.now() - since < STEP) continue;
    await new Promise(resolve => setTimeout(resolve));
    since = Date.now();
  }
}

function draftText({ items, ...fields }: OrderDraft): string {
  return withMembers(fields, { items: keptText(items, itemsText) });
}

function submissionText({ sentDraft, ...token }: OrderSubmissionContext): string {
  return withMembers(token, sentDraft ? { sentDraft: draftText(sentDraft) } : {});
}

/** Texts are put together by adding, which copies none of the long ones: that is left to the store's own write. */
function itemsText(items: OrderDraft['items']): string {
  let text = '';
  for (const line of items) text += `${text === '' ? '[' : ','}${keptText(line, JSON.stringify)}`;
  return `${text || '['}]`;
}

/** The JSON text of a record, which is never empty, with further members whose texts are there already. */
function withMembers(record: object, members: Record<string, string>): string {
  let text = JSON.stringify(record).slice(0, -1);
  for (const [name, member] of Object.entries(members)) text += `,"${name}":${member}`;
  return `${text}}`;
}
