import { useEffect, useRef, useState } from 'react';
import { latestOnly } from '#/utils/latestOnly';
import { useSameFunction } from '#/utils/useSameFunction';
import type { AssociationRow } from './AssociationRow';
import { applyAssociationRows, type ImportSurroundings } from './applyAssociationRows';
import { type AssociationEdits, editedProducts, editsOfRemaining, noEdits } from './associationEdits';
import { associationProductKey } from './associationKeys';
import { type AssociationListRow, appendProductRows } from './associationListRows';
import type { AssociationProduct } from './associationRecords';

interface ShownGoods {
  products: readonly AssociationProduct[];
  rows: readonly AssociationListRow[];
  /** Changes when nothing of the former goods is left: the list begins at its top again. */
  delivery: number;
}

export interface UnlinkedGoods extends ShownGoods {
  /** The products with what was edited last, also if that isn't drawn yet. */
  latestProducts: () => AssociationProduct[];
  /** Changes the latest edits, and answers what they are then. */
  edit: (update: (latest: AssociationEdits) => AssociationEdits) => AssociationEdits;
  /** Takes over what an editor's rows say. */
  apply: (rows: readonly AssociationRow[]) => Promise<void>;
  isApplying: boolean;
}

/** The goods that are to be linked, as the user has them now; `products` and `rows` rest while nobody sees them. */
export function useUnlinkedGoods(
  isShown: boolean,
  source: readonly AssociationProduct[],
  surroundings: ImportSurroundings,
): UnlinkedGoods {
  const latest = useRef(noEdits);
  const [edits, drawEdits] = useState(noEdits);
  const [applying] = useState(latestOnly);
  const [isApplying, setApplying] = useState(false);
  const shown = useShownGoods(isShown, source, edits);

  const latestProducts = useSameFunction(() => editedProducts(source, latest.current));
  const edit = useSameFunction((update: (known: AssociationEdits) => AssociationEdits) => {
    latest.current = editsOfRemaining(update(latest.current), source);
    drawEdits(latest.current);
    return latest.current;
  });
  useEffect(() => {
    void source;
    edit(known => known);
  }, [source, edit]);

  async function apply(rows: readonly AssociationRow[]) {
    const isCurrent = applying.next();
    setApplying(true);
    const update = await applyAssociationRows(latestProducts(), rows, surroundings);
    if (!isCurrent()) return;
    edit(update);
    setApplying(false);
  }

  return { ...shown, latestProducts, edit, apply, isApplying };
}

function useShownGoods(
  isShown: boolean,
  source: readonly AssociationProduct[],
  edits: AssociationEdits,
): ShownGoods {
  const [derived, setDerived] = useState<ShownGoods & { source?: unknown; edits?: unknown }>({
    products: [],
    rows: [],
    delivery: 0,
  });
  if (!isShown || (derived.source === source && derived.edits === edits)) return derived;
  const products = editedProducts(source, edits);
  const rows: AssociationListRow[] = [];
  for (const product of products) appendProductRows(rows, product, 'unlinked');
  const former = new Set(derived.products.map(associationProductKey));
  const isSameDelivery = products.some(product => former.has(associationProductKey(product)));
  const delivery = isSameDelivery ? derived.delivery : derived.delivery + 1;
  const next = { source, edits, products, rows, delivery };
  setDerived(next);
  return next;
}
