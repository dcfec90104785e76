import type { SupplierCandidate } from '#/instock-lookups/supplierCandidates';
import { collators } from '#/utils/collators';
import { getPinyinFirstLetter } from '#/utils/getPinyinFirstLetter';

/** By the letters beside the list; names that begin with a digit or a sign stand last. */
export function sortSuppliersByName(suppliers: readonly SupplierCandidate[]): SupplierCandidate[] {
  return suppliers
    .map(supplier => ({ supplier, letter: getPinyinFirstLetter(supplier.comp_name) || '#' }))
    .sort((a, b) => {
      if (a.letter === b.letter) return collators.chinese.compare(a.supplier.comp_name, b.supplier.comp_name);
      if (a.letter === '#') return 1;
      return b.letter === '#' || a.letter < b.letter ? -1 : 1;
    })
    .map(({ supplier }) => supplier);
}
