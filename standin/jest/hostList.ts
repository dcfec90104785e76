/*
 * Replays the commands sent to a native list and keeps the rows that result, so that tests can
 * compare what the user would see. The mocked UIManager passes each applyUpdate to the held list
 * of its view, which throws on a transaction that doesn't fit what it holds. Other commands are
 * only recorded.
 */
import { UIManager } from 'react-native';
import type { NativeListRow } from '#/order/selected-list/nativeListRows';
import type { NativeListTransaction } from '#/order/selected-list/nativeListTransaction';

/** What the host's list of selected products holds by the transactions that it was sent. */
export function createHeldList() {
  const rows = new Map<string, NativeListRow>();
  let order: readonly string[] | undefined;
  let settings: unknown;
  return {
    apply(transaction: string) {
      const change: NativeListTransaction = JSON.parse(transaction);
      // The first transaction must have reset true, as there is no order yet; a later one with
      // reset true throws.
      if (change.reset === (order !== undefined))
        throw new Error('A list begins with a reset, and only then');
      // Upserts come before removals, so a key named in both ends up removed.
      for (const row of change.upserts) rows.set(row.key, row);
      for (const key of change.removed) if (!rows.delete(key)) throw new Error(`There was no row ${key}`);
      order = change.order ?? order ?? [];
      settings = change.settings ?? settings;
      // Compared by number: if one of three rows goes and the order still has three keys, this
      // throws.
      if (order.length !== rows.size) throw new Error('The order doesn’t name every row once');
    },
    shown: () => order?.map(key => rows.get(key)),
    settings: () => settings,
  };
}

export interface PlayedHostList extends ReturnType<typeof createHeldList> {
  /** All commands since the view was drawn. */
  commands: [name: string, value?: string][];
}

/** Plays a host that draws the selected products itself. Its views stand in the order in which they were drawn. */
export function playHostList({ supportsProductFooters = true } = {}): PlayedHostList[] {
  const views = new Map<unknown, PlayedHostList>();
  const played: PlayedHostList[] = [];
  const isList = (name: string) => name === 'QXSelectedProductsList';
  jest.mocked(UIManager.hasViewManagerConfig).mockImplementation(isList);
  jest.mocked(UIManager.getViewManagerConfig).mockImplementation(name => ({
    Commands: {},
    Constants: { supportsProductFooters: isList(name) && supportsProductFooters },
  }));
  jest.mocked(UIManager.dispatchViewManagerCommand).mockImplementation((handle, command, values = []) => {
    if (handle === null) throw new Error('No view takes this command');
    // A view is entered at its first command, and that sets its place in the returned array.
    const view = views.get(handle) ?? { ...createHeldList(), commands: [] };
    if (!views.has(handle)) played.push(view);
    views.set(handle, view);
    // Recorded before it is applied, so a transaction that throws can still be looked up.
    view.commands.push([String(command), ...values] as PlayedHostList['commands'][number]);
    if (command === 'applyUpdate') view.apply(values[0]);
  });
  return played;
}
