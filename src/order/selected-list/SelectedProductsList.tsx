import { AndroidSelectedProductsList } from './AndroidSelectedProductsList';
import { hostHasList, hostListPlacesFooters } from './nativeListView';
import { OrderSelectedProductsList } from './OrderSelectedProductsList';
import type { SelectedProductsListProps } from './SelectedProductsListProps';

export type { SelectedProductsListProps };

/** The lines of an order, for every screen that shows them. It reports presses; its owner changes the order. */
export function SelectedProductsList(props: SelectedProductsListProps) {
  return isDrawnByHost(props) ? (
    <AndroidSelectedProductsList {...props} />
  ) : (
    <OrderSelectedProductsList {...props} />
  );
}

function isDrawnByHost({ virtualized, model, renderProductFooter }: SelectedProductsListProps): boolean {
  if (!virtualized || model.groups.length === 0 || !hostHasList()) return false;
  return !renderProductFooter || hostListPlacesFooters();
}
