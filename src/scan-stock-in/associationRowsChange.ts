import type { AssociationRow } from '#/import-association/AssociationRow';

/**
 * The new stock-in tells the association screen below it of what was corrected there. Functions among a route's
 * parameters couldn't be kept with the navigation's state, so that each association screen has a key instead.
 */

type Listener = (rows: readonly AssociationRow[]) => void;

const listeners = new Map<string, Listener>();
let lastNumber = 0;

export function createAssociationRowsChangeKey(): string {
  lastNumber += 1;
  return `associationRowsChange:${lastNumber}`;
}

/** The answer ends it, unless another listener has taken its place. */
export function registerAssociationRowsChangeListener(key: string, listener: Listener): () => void {
  listeners.set(key, listener);
  return () => {
    if (listeners.get(key) === listener) listeners.delete(key);
  };
}

export function notifyAssociationRowsChange(key: string | undefined, rows: readonly AssociationRow[]): void {
  if (key) listeners.get(key)?.(rows);
}
