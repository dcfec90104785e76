import { type ReactNode, useLayoutEffect, useState } from 'react';
import { type Portal, useOptionalPortal } from './OverlayPortal';
import { createPortalId } from './portalId';

/** Draws the content above the screen for as long as there is any. Without a portal nothing is drawn. */
export function usePortalContent(idPrefix: string, content: ReactNode): Portal | undefined {
  const portal = useOptionalPortal();
  const [portalId] = useState(() => createPortalId(idPrefix));
  const isDrawn = Boolean(content);

  useLayoutEffect(() => {
    if (content) portal?.addPortal(portalId, content);
  }, [content, portal, portalId]);
  useLayoutEffect(() => {
    if (isDrawn) return () => portal?.removePortal(portalId);
  }, [isDrawn, portal, portalId]);
  return portal;
}
