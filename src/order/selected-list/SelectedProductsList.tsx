import { OrderSelectedProductsList } from './OrderSelectedProductsList';
import type { SelectedProductsListProps } from './SelectedProductsListProps';

export type { SelectedProductsListProps };

/** The lines of an order, for every screen that shows them. It reports presses; its owner changes the order. */
export function SelectedProductsList(props: SelectedProductsListProps) {
  return <OrderSelectedProductsList {...props} />;
}
