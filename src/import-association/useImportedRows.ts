/*
 * Turns groups of imported products into list rows, working them out during render when the list
 * is shown and its source or order differs from last time. State keeps each result with its
 * inputs, and the groups before are handed on when new ones are made.
 */
import { useState } from 'react';
import { type AssociationListRow, importedGroupRows } from './associationListRows';
import type { ImportedGroup } from './associationRecords';
import { mergeAssociationProducts } from './mergeAssociation';
import { type ImportedGroupOrder, reuseImportedProductGroups } from './reuseImportedProductGroups';

interface Derived {
  source?: readonly ImportedGroup[];
  order?: ImportedGroupOrder;
  groups: readonly ImportedGroup[];
  rows: readonly AssociationListRow[];
}

/** The rows of the groups, as they last were while these aren't to be seen. */
export function useImportedRows(
  isShown: boolean,
  source: readonly ImportedGroup[],
  order: ImportedGroupOrder,
): readonly AssociationListRow[] {
  const [derived, setDerived] = useState<Derived>({ groups: [], rows: [] });
  if (!isShown || (derived.source === source && derived.order === order)) return derived.rows;
  const groups = reuseImportedProductGroups(derived.groups, source.map(mergedGroup), order);
  const next = { source, order, groups, rows: importedGroupRows(groups) };
  // React renders again at once after this. The identity check above ends that, so a source array
  // made anew in each render would loop.
  setDerived(next);
  return next.rows;
}

function mergedGroup(group: ImportedGroup): ImportedGroup {
  return { ...group, products: mergeAssociationProducts(group.products) };
}
