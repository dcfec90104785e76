import { type AssociationCardSettings, AssociationProductVirtualItem } from './AssociationProductVirtualItem';
import type { AssociationRow } from './AssociationRow';
import { associationRowItems } from './associationListItems';

interface Props {
  row: AssociationRow;
  card: AssociationCardSettings;
  showSize?: boolean;
}

/** A product's whole card, for a form that shows one at a time. */
export function AssociationProductCard({ row, card, showSize }: Props) {
  return associationRowItems(row, { permissions: card.permissions, showSize }).map(item => (
    <AssociationProductVirtualItem key={item.key} item={item} card={card} />
  ));
}
