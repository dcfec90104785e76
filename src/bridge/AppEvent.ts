import { callAppNativeMethodWithContext, subscribeAppNativeEvent } from './appChannels';

export type ChangedDocument = 'sales-order' | 'pre-order' | 'production-order' | 'return-order';

export interface DocumentChange {
  id: string;
  action: 'created' | 'updated' | 'deleted';
  /** Sales orders tell what their list shows. */
  summary?: object;
}

/** What one page tells the others, those of the host among them. */
export interface AppEventNotice {
  name: `${ChangedDocument}.changed`;
  payload: DocumentChange;
}

export const AppEvent = {
  /** Never fails: a lost notice must not fail the save that it tells of. */
  async publish({ name, payload }: AppEventNotice, context?: unknown): Promise<unknown> {
    try {
      return await callAppNativeMethodWithContext('AppEvent', 'publish', { name, payload }, null, context);
    } catch (error) {
      console.warn('[AppEvent] 发布事件失败', name, error);
      return null;
    }
  },

  subscribe(name: string, handler: (payload: unknown) => void): () => void {
    return subscribeAppNativeEvent(name, handler);
  },
};
