import { getFixConfiguration, getNativeModule } from '#/bridge/nativeHelpers';
import { httpClient } from '#/network/HttpClient';
import { isRecord } from '#/utils/isRecord';
import { startOfDay } from '#/utils/startOfDay';
import { messageTypes } from './messageTypes';

/** The host keeps the messages; the server only tells which kinds are switched on. */

export interface MessageFilters {
  /** Whole local days, both included. */
  dateRange?: { startDate: Date; endDate: Date };
  /** The id of a message type; none for all. */
  type?: string;
  status: 'all' | 'unread' | 'read';
}

export const emptyMessageFilters: MessageFilters = { status: 'all' };

export interface MessageRecord {
  id: string | number;
  type: string;
  title: string;
  content: string;
  /** Milliseconds since 1970. */
  timestamp: number;
  /** The time as the host wants it shown. */
  displayTime?: string;
  read: boolean;
}

export interface MessagePage {
  /** Newest first. */
  records: MessageRecord[];
  hasMore: boolean;
  unreadCount: number;
}

export interface MessageContext {
  canSettings?: unknown;
  roleId: string;
}

export interface MessageQuery {
  read?: boolean;
  types?: readonly string[];
  startTime?: number;
  endTime?: number;
}

const PAGE_SIZE = 30;

export function getMessageContext(): Promise<MessageContext> {
  return askHost('context', {});
}

/** The page after the cursor's record, or the newest messages. */
export async function getMessagePage(filters: MessageFilters, cursor?: MessageRecord): Promise<MessagePage> {
  const page = await askHost<MessagePage>('list', {
    ...messageQuery(filters, 'android'),
    ...(cursor && { beforeTime: cursor.timestamp, beforeId: cursor.id }),
    limit: PAGE_SIZE,
  });
  return { ...page, records: page.records.filter(isRecord) as unknown as MessageRecord[] };
}

export async function markMessagesRead(filters: MessageFilters): Promise<void> {
  await askHost('markRead', messageQuery(filters, 'android'));
}

/** Truthy when the host has opened it. */
export function openMessage(id: MessageRecord['id']): Promise<unknown> {
  return askHost('open', { id });
}

export function openMessageSettings(): Promise<unknown> {
  return askHost('settings', {});
}

export async function getNotificationConfig(): Promise<Record<string, unknown>> {
  const answer = await httpClient.get('/Ajax/getConfigToApp');
  if (answer.status !== 1) throw new Error('Notification settings unavailable');
  return answer.rs as Record<string, unknown>;
}

/** Asked anew each time: rights may have changed since the app started. */
export async function getMessagePermissionConfig(): Promise<Record<string, unknown>> {
  const keys = ['is_open_factory_chain_module', 'purview', 'is_admin', 'login_user', 'is_open_node'];
  return (await getFixConfiguration(keys)) as Record<string, unknown>;
}

export function messageQuery(filters: MessageFilters, platform: 'android' | 'ios'): MessageQuery {
  const query: MessageQuery = {};
  if (filters.status !== 'all') query.read = filters.status === 'read';
  if (filters.type !== undefined) {
    const type = messageTypes.find(({ id }) => id === filters.type);
    if (!type) throw new Error('Unknown message type');
    query.types = type[platform];
  }
  if (filters.dateRange) {
    const { startDate, endDate } = filters.dateRange;
    query.startTime = startOfDay(startDate).getTime();
    query.endTime = startOfDay(endDate, 1).getTime();
  }
  return query;
}

async function askHost<Answer>(op: string, payload: object): Promise<Answer> {
  const messageCenter = getNativeModule('AppDataRepository')?.messageCenter;
  if (!messageCenter) throw new Error('The host keeps no messages');
  return messageCenter(op, payload);
}
