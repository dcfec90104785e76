/*
 * Synchronises the tag relations and `sync_del` with the server on request; change notices are
 * accepted without effect.
 */
import type { HostPart, Phone } from './Phone';
import { synchronise, TAG_RELATIONS, tablesOfServer } from './synchronise';

export function appStockInOrder({ serverUrl, database }: Phone): HostPart {
  return {
    channel: {
      notifyChanged() {},
      syncEpcRelation: () => synchronise(database, tablesOfServer(serverUrl), [TAG_RELATIONS, 'sync_del']),
    },
  };
}
