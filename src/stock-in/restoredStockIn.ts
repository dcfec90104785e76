import type { OrderDraft } from '#/order/draft/OrderDraft';
import { trimmedText } from '#/utils/textOf';
import { stockInOf } from './stockInModule';

/** Older drafts name one supplier for the whole order; now each line has its own. */
export function refreshRestoredStockIn(draft: OrderDraft): OrderDraft {
  const { supplierId, supplierName, ...stockIn } = stockInOf(draft);
  const supplier = {
    ...(trimmedText(supplierId) !== '' && { supplierId: trimmedText(supplierId) }),
    ...(trimmedText(supplierName) !== '' && { supplierName: trimmedText(supplierName) }),
  };
  const { document } = draft;
  return {
    ...draft,
    document: { ...document, modules: { ...document.modules, stockIn } },
    items: draft.items.map(item => (item.supplierId || item.supplierName ? item : { ...item, ...supplier })),
  };
}
