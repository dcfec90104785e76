import { getAppFixedConfig } from '#/bridge/appChannels';
import { type ConfigTree, valueAtPath } from '#/config/configPaths';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { OrderSubmissionContext } from '#/order/draft/orderSubmission';
import { type ConfigReader, readFixedConfig } from '#/order/lines/configReading';
import type { OrderType } from '#/order/lines/saleInfo';
import { isRecord } from '#/utils/isRecord';
import { textOf } from '#/utils/textOf';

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
 * Drafts are stored at nearly every change. A large order's lines make up nearly all of their text, and a change
 * touches few of them, so each line's text is kept for as long as the line lives.
 */
const lineTexts = new WeakMap<object, string>();

function draftText({ items, ...fields }: OrderDraft): string {
  const lines = items.map(line => {
    const text = lineTexts.get(line) ?? JSON.stringify(line);
    lineTexts.set(line, text);
    return text;
  });
  return withMembers(fields, { items: `[${lines.join(',')}]` });
}

function submissionText({ sentDraft, ...token }: OrderSubmissionContext): string {
  return withMembers(token, sentDraft ? { sentDraft: draftText(sentDraft) } : {});
}

/** The JSON text of a record, which is never empty, with further members whose texts are there already. */
function withMembers(record: object, members: Record<string, string>): string {
  const further = Object.entries(members).map(([name, text]) => `,"${name}":${text}`);
  return `${JSON.stringify(record).slice(0, -1)}${further.join('')}}`;
}
