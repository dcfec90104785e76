import { useEffect, useEffectEvent } from 'react';
import type { OrderDraft } from '#/order/draft/OrderDraft';
import type { StockInDocumentAction } from './stockInDocumentActions';

export interface StockInOrderSaveSuccessProps {
  /** The saved order. */
  draft: OrderDraft;
  /** Leads on to the saved order's view, and then does what is pending. */
  dismissSaveSuccess: (pending?: () => unknown) => void;
  onStartNewOrder: () => void;
  onAction: (action: StockInDocumentAction) => unknown;
  showLanguageSelector?: boolean;
}

/** What to do next, once a new stock-in has been saved. */
export function StockInOrderSaveSuccess({ dismissSaveSuccess }: StockInOrderSaveSuccessProps) {
  const dismiss = useEffectEvent(() => dismissSaveSuccess());
  useEffect(() => dismiss(), []);
  return null;
}
