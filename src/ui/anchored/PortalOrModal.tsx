import { type ReactNode, useLayoutEffect, useState } from 'react';
import { Modal } from 'react-native';
import { useOptionalPortal } from '../portal/OverlayPortal';
import { createPortalId } from '../portal/portalId';

interface Props {
  idPrefix: string;
  /** Asked by the back button, which only a window of its own gets. */
  onRequestClose?: () => void;
  /** What to draw above everything; nothing draws nothing. */
  children: ReactNode;
}

/** Draws in the overlay portal, or in a transparent window where no portal host is above. */
export function PortalOrModal({ idPrefix, onRequestClose, children }: Props) {
  const portal = useOptionalPortal();
  const [portalId] = useState(() => createPortalId(idPrefix));
  const isDrawn = Boolean(children);

  useLayoutEffect(() => {
    if (children) portal?.addPortal(portalId, children);
  }, [children, portal, portalId]);
  useLayoutEffect(() => {
    if (isDrawn) return () => portal?.removePortal(portalId);
  }, [isDrawn, portal, portalId]);

  if (portal || !isDrawn) return null;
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
