import type { StockInDocumentModule } from '#/order/draft/OrderDocumentDescriptor';
import type { OrderDraft } from '#/order/draft/OrderDraft';

/** What only stock-ins have, beside what they share with other orders. */
export function stockInOf({ document }: Pick<OrderDraft, 'document'>): StockInDocumentModule {
  return document.modules.stockIn ?? {};
}

/** A patch that changes these fields alone. */
export function withStockIn(
  { document }: Pick<OrderDraft, 'document'>,
  change: StockInDocumentModule,
): Pick<OrderDraft, 'document'> {
  const stockIn = { ...document.modules.stockIn, ...change };
  return { document: { ...document, modules: { ...document.modules, stockIn } } };
}
