import { createContext, useContext } from 'react';
import type { FormScroll } from '#/ui/keyboard/useFormScroll';

/**
 * The form that a card's fields scroll in. It changes with every movement of the keyboard; by a context it reaches the
 * field in use without drawing all others anew.
 */
export const AssociationFieldScroll = createContext<Pick<FormScroll, 'floatingField' | 'textField'> | null>(
  null,
);

export function useAssociationFieldScroll() {
  const scroll = useContext(AssociationFieldScroll);
  if (!scroll) throw new Error('A card needs an AssociationFieldScroll above it');
  return scroll;
}
