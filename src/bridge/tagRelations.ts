const listeners = new Set<() => void>();

/** Told when the host may have learnt anew which tags belong to which goods. Answers how to end it. */
export function subscribeTagRelations(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** A synchronisation that brings them, too. */
export async function withTagRelations(synchronised: Promise<unknown>): Promise<unknown> {
  try {
    return await synchronised;
  } finally {
    for (const listener of listeners) listener();
  }
}
