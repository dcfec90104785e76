import type { ReactNode } from 'react';
import { Modal } from 'react-native';
import { usePortalContent } from '../portal/usePortalContent';

interface Props {
  idPrefix: string;
  /** Asked by the back button, which only a window of its own gets. */
  onRequestClose?: () => void;
  /** What to draw above everything; nothing draws nothing. */
  children: ReactNode;
}

/** Draws in the overlay portal, or in a transparent window where no portal host is above. */
export function PortalOrModal({ idPrefix, onRequestClose, children }: Props) {
  const portal = usePortalContent(idPrefix, children);
  if (portal || !children) return null;
  return (
    <Modal
      transparent={true}
      statusBarTranslucent={true}
      animationType="none"
      onRequestClose={onRequestClose}
    >
      {children}
    </Modal>
  );
}
