import type { OrderDraft } from '#/order/draft/OrderDraft';
import { OrderDetailRow, OrderDetailSection } from '#/order/saved/orderDetailPieces';
import { useTranslate } from '#/ui/language/useTranslate';
import type { AppNavigation } from '#/ui/ScreenProps';
import type { StockInDocumentAction } from './stockInDocumentActions';

export interface StockInOrderDetailViewProps {
  draft: OrderDraft;
  /** The header's "more" has been pressed. */
  moreRequested: boolean;
  onMoreRequestHandled: () => void;
  onMoreAction: (action: Exclude<StockInDocumentAction, 'list'>) => unknown;
  onEdit: () => void;
  /** Before the page is left. */
  onDeleted: () => void;
  navigation: AppNavigation;
}

/** A saved stock-in. */
export function StockInOrderDetailView({ draft }: StockInOrderDetailViewProps) {
  const t = useTranslate();
  return (
    <OrderDetailSection>
      <OrderDetailRow label={t('Warehousing No.')} value={draft.orderNo} />
    </OrderDetailSection>
  );
}
