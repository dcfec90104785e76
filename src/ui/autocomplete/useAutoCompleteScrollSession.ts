/*
 * Keeps one session object for the life of the component: beginning marks the field active and may
 * give it an id, ending reports that id once. A changed form key and unmounting both end a session
 * that is still running. The delayed scroll shares the object, so ending also drops a scroll that
 * hasn't run.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { generateRandomString } from '#/utils/randomText';

const FOCUS_SCROLL_DELAY = 50;

interface Options {
  /** Off: sessions have no id, and no change of the field ends them. */
  enabled: boolean;
  formKey?: string;
  onInputBlur?: (sessionId?: string) => void;
  setScrollEnabled?: (enabled: boolean) => void;
  onFormKeyChange?: () => void;
}

export interface AutoCompleteScrollSession {
  /** The id of this activation, from focus to blur. */
  beginScrollSession(): string | undefined;
  endScrollSession(): void;
  scheduleFocusScroll(scroll: () => void): void;
  cancelFocusScroll(): void;
}

/** Gives a form's scrolling one id for all requests of one activation of a field. */
export function useAutoCompleteScrollSession(options: Options): AutoCompleteScrollSession {
  const { formKey } = options;
  // The session is created only once; through these two it still reaches the options of the latest
  // render.
  const ended = useEffectEvent((sessionId?: string) => options.onInputBlur?.(sessionId));
  const isEnabled = useEffectEvent(() => options.enabled);
  const [session] = useState(() =>
    createSession(
      () => isEnabled(),
      id => ended(id),
    ),
  );

  const lastKey = useRef(String(formKey));
  const leaveField = useEffectEvent(() => {
    // Ends first, so `onInputBlur` hears the old id before the form learns of the new key.
    session.endScrollSession();
    if (!options.enabled) return;
    options.onFormKeyChange?.();
    options.setScrollEnabled?.(true);
  });
  useEffect(() => {
    if (lastKey.current === String(formKey)) return;
    lastKey.current = String(formKey);
    leaveField();
  }, [formKey]);
  useEffect(() => () => session.endScrollSession(), [session]);

  return session;
}

function createSession(
  isEnabled: () => boolean,
  onEnd: (sessionId?: string) => void,
): AutoCompleteScrollSession {
  let active = false;
  let sessionId: string | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function cancelFocusScroll() {
    clearTimeout(timer);
  }

  return {
    cancelFocusScroll,
    beginScrollSession() {
      active = true;
      // A second begin without an end keeps the id it has.
      if (isEnabled()) sessionId ??= generateRandomString(16);
      return sessionId;
    },
    endScrollSession() {
      // Stands before the check, as a scroll can be scheduled without a session.
      cancelFocusScroll();
      if (!active) return;
      // Cleared before the callback runs, so an end called from within it does nothing.
      const endedId = sessionId;
      active = false;
      sessionId = undefined;
      onEnd(endedId);
    },
    scheduleFocusScroll(scroll) {
      cancelFocusScroll();
      timer = setTimeout(scroll, FOCUS_SCROLL_DELAY);
    },
  };
}
