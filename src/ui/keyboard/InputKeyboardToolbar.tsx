/*
 * Builds the toolbar for a field and either returns it in place or hands it to the overlay portal,
 * which two layout effects fill and empty as focus comes and goes.
 */
import { useLayoutEffect, useState } from 'react';
import { Keyboard } from 'react-native';
import { useOptionalPortal } from '../portal/OverlayPortal';
import { createPortalId } from '../portal/portalId';
import { AndroidProductSearchKeyboardToolbar } from './AndroidProductSearchKeyboardToolbar';
import type { InputKeyboard } from './useInputKeyboard';

interface Props {
  keyboard: InputKeyboard;
  onDone?: () => void;
  /** Draws it in the overlay portal, and only while the field is edited. */
  portal?: boolean;
}

/** The toolbar on the keyboard of a product search or code field. */
export function InputKeyboardToolbar({ keyboard, onDone, portal = false }: Props) {
  const host = useOptionalPortal();
  const [portalId] = useState(() => createPortalId('keyboard-toolbar'));
  const { enabled, input, isFocused } = keyboard;
  // If a portal is asked for but no host exists, the toolbar is drawn in place.
  const usesPortal = portal && host !== undefined;

  const toolbar = (
    <AndroidProductSearchKeyboardToolbar
      enabled={enabled}
      input={input}
      onDone={() => {
        onDone?.();
        Keyboard.dismiss();
      }}
    />
  );

  useLayoutEffect(() => {
    if (usesPortal && isFocused) host.addPortal(portalId, toolbar);
  }, [usesPortal, isFocused, host, portalId, toolbar]);
  // Kept apart from the effect above, which runs again with each render because `toolbar` is a new
  // element; a cleanup there would remove the toolbar every time.
  useLayoutEffect(() => {
    if (usesPortal && isFocused) return () => host.removePortal(portalId);
  }, [usesPortal, isFocused, host, portalId]);

  return usesPortal || !enabled ? null : toolbar;
}
