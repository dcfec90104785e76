import {
  buildNativeProductsSnapshot,
  type NativeListActions,
  type NativeListRow,
  type NativeListTarget,
  type NativeProductsSnapshot,
} from './nativeListRows';
import { createNativeListTransaction, type NativeListTransactionState } from './nativeListTransaction';
import type { OrderSelectedProductsModel } from './selectedProductsModel';

/** The app's own content under a product. */
export interface NativeProductFooterRow {
  key: string;
  /** That of the product's rows. */
  groupKey: string;
  contentHeight: number;
}

/** Knows what one view of the host was last sent, and by that what it lacks. */
export interface NativeListFeed {
  /** What brings the view up to date; null when it is. It counts as sent. */
  next(
    model: OrderSelectedProductsModel,
    actions: NativeListActions,
    footers: readonly NativeProductFooterRow[],
    settings: string,
  ): string | null;
  /** What a row's action stands for by now; nothing once the row has gone. */
  targetOf(key: string): NativeListTarget | undefined;
}

export function createNativeListFeed(): NativeListFeed {
  let snapshot: NativeProductsSnapshot | undefined;
  let sent: NativeListTransactionState | null = null;
  return {
    next(model, actions, footers, settings) {
      snapshot = buildNativeProductsSnapshot(model, actions, snapshot);
      const rows = withFooters(snapshot.rows, footers);
      const { state, transaction } = createNativeListTransaction(rows, settings, sent);
      sent = state;
      return transaction;
    },
    targetOf: key => snapshot?.targets.get(key),
  };
}

/** All rows of a product stand together: its footer follows the last one. */
function withFooters(
  rows: readonly NativeListRow[],
  footers: readonly NativeProductFooterRow[],
): readonly NativeListRow[] {
  if (footers.length === 0) return rows;
  const byGroup = new Map(footers.map(footer => [footer.groupKey, footer]));
  return rows.flatMap((row, at) => {
    const endsGroup = row.groupKey !== undefined && rows[at + 1]?.groupKey !== row.groupKey;
    const footer = endsGroup ? byGroup.get(row.groupKey ?? '') : undefined;
    return footer ? [row, footerRow(footer, row.sectionKey)] : [row];
  });
}

function footerRow(
  { key, groupKey, contentHeight }: NativeProductFooterRow,
  sectionKey: string | undefined,
): NativeListRow {
  return { key, type: 'productFooter', groupKey, sectionKey, contentHeight, lines: [] };
}
