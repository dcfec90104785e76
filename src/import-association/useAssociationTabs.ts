import { useEffect, useRef, useState } from 'react';
import type { AssociationTab, StorageImportAssociationProps } from './StorageImportAssociation';

interface Showing {
  /** What the user chose, or what the sheet began with. */
  selected: AssociationTab;
  /** The tab whose lists may be derived. */
  prepared?: AssociationTab;
  drawn: readonly AssociationTab[];
}

interface AssociationTabs {
  active: AssociationTab;
  isReady: boolean;
  /** Those that were seen since the sheet was opened. */
  drawn: readonly AssociationTab[];
  select: (tab: AssociationTab) => void;
}

/** Which tab shows. The first time one waits until the sheet has begun to move. */
export function useAssociationTabs({
  visible,
  unlinkedCount = 0,
  importedCount = 0,
  onPrepareTab,
}: StorageImportAssociationProps): AssociationTabs {
  const first = unlinkedCount > 0 ? 'unlinked' : 'imported';
  const [showing, setShowing] = useState<Showing>();
  if (visible !== (showing !== undefined)) {
    setShowing(visible ? { selected: first, drawn: [] } : undefined);
  }
  const selected = showing?.selected ?? first;
  const active = unlinkedCount > 0 && importedCount > 0 ? selected : first;
  const isReady = showing?.prepared === active;

  const preparedBefore = useRef(new Set<AssociationTab>());
  useEffect(() => {
    if (!visible || isReady) return;
    const prepare = () => {
      onPrepareTab?.(active);
      preparedBefore.current.add(active);
      setShowing(
        latest => latest && { ...latest, prepared: active, drawn: [...new Set([...latest.drawn, active])] },
      );
    };
    if (preparedBefore.current.has(active)) {
      prepare();
      return;
    }
    let frame = requestAnimationFrame(() => {
      frame = requestAnimationFrame(prepare);
    });
    return () => cancelAnimationFrame(frame);
  }, [visible, isReady, active, onPrepareTab]);

  return {
    active,
    isReady,
    drawn: showing?.drawn ?? [],
    select: tab => setShowing(latest => latest && { ...latest, selected: tab }),
  };
}
