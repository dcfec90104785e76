/*
 * Holds a host's pieces in a closure and tells subscribers of changes. A change replaces the array
 * and never edits it, so `current` returns the same array until then, as `useSyncExternalStore` in
 * the layer requires.
 */
import type { ReactNode } from 'react';

export interface PortalEntry {
  id: string;
  content: ReactNode;
}

/** The pieces that one host draws, in drawing order; later ones stand above earlier ones. */
export function createPortalEntries() {
  let entries: readonly PortalEntry[] = [];
  const listeners = new Set<() => void>();

  function change(next: readonly PortalEntry[]) {
    entries = next;
    // Goes through a copy, so that a listener may subscribe or unsubscribe while it runs.
    for (const listener of [...listeners]) listener();
  }

  return {
    /** A known id keeps its place. */
    add(id: string, content: ReactNode) {
      const isKnown = entries.some(entry => entry.id === id);
      change(
        isKnown
          ? entries.map(entry => (entry.id === id ? { id, content } : entry))
          : [...entries, { id, content }],
      );
    },
    remove(id: string) {
      // An unknown id keeps the same array, and nobody is told.
      if (entries.some(entry => entry.id === id)) change(entries.filter(entry => entry.id !== id));
    },
    current: () => entries,
    subscribe(listener: () => void): () => void {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}

export type PortalEntries = ReturnType<typeof createPortalEntries>;
