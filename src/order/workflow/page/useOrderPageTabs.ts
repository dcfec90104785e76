import { useState } from 'react';
import type { OrderPageTab } from './OrderTabBar';
import type { OrderValidationRoute } from './orderValidationRoute';

const nothingToMend = wantedBy({ revealsSelectedProducts: false }, 0);

/** Which tab shows. A check that finds something brings up the tab where it is to be mended. */
export function useOrderPageTabs(isReady: boolean, route: OrderValidationRoute, requestId: number) {
  const [tab, setTab] = useState<OrderPageTab>('selected');
  // The "more" tab is drawn from its first opening on.
  const [isMoreOpened, setMoreOpened] = useState(false);
  const [routed, setRouted] = useState(nothingToMend);

  function openTab(next: OrderPageTab) {
    if (next === 'more') setMoreOpened(true);
    setTab(next);
  }

  const wanted = wantedBy(route, requestId);
  if (wanted !== routed) {
    setRouted(wanted);
    if (route.focusFieldKey !== undefined) openTab('more');
    else if (route.revealsSelectedProducts) openTab('selected');
  }
  if (!isReady && (isMoreOpened || tab !== 'selected')) {
    setMoreOpened(false);
    setTab('selected');
  }
  return { tab, isMoreOpened, openTab };
}

function wantedBy(
  { focusFieldKey, revealsSelectedProducts }: OrderValidationRoute,
  requestId: number,
): string {
  return JSON.stringify([focusFieldKey, revealsSelectedProducts, requestId]);
}
