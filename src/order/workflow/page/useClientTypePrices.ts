import { useEffect, useState } from 'react';
import { useAppNativeChannel } from '#/bridge/appChannels';
import type { OrderItem } from '#/order/lines/OrderItem';
import { type ClientTypePrices, type ComparedOrder, createClientTypePrices } from './clientTypePrices';
import type { OrderPageEditing } from './orderPageEdits';

export type LookUpClientTypePrices = (lines: readonly OrderItem[]) => Promise<ClientTypePrices | null>;

/** Keeps what the lines say of the customer type's prices up to date, and looks such prices up for others. */
export function useClientTypePrices(
  page: OrderPageEditing,
  { mode, draft, scope, isPreserved }: ComparedOrder,
  isReady: boolean,
  isCompared: boolean,
): LookUpClientTypePrices {
  const { executeSql } = useAppNativeChannel();
  const [prices] = useState(createClientTypePrices);
  const { clientTypeId, currencyId } = scope;
  useEffect(() => {
    if (!isReady) {
      prices.reset();
      return;
    }
    if (!isCompared) return;
    const order = { mode, draft, scope: { clientTypeId, currencyId }, isPreserved };
    void prices.refresh(order, executeSql, page.getDraft).then(lines => {
      // No amount follows from it: a tax that was entered stays.
      if (lines) page.onDraftChange({ items: lines });
    });
    return prices.cancel;
  }, [page, prices, mode, draft, clientTypeId, currencyId, isPreserved, isReady, isCompared, executeSql]);

  return lines => prices.lookUp(lines, { clientTypeId, currencyId }, executeSql);
}
