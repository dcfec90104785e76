import { useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { useAppStore } from '#/store/useAppStore';
import { isAccepted, isUnreadable } from './answers';
import { AppUpgradeRequiredError } from './envelope';

/** The field in use hands over its text when the keyboard leaves. */
export const FIELDS_SETTLE = 100;

export interface Save<Answer> {
  /**
   * Checks and sends what the screen holds, and tells of a refusal. No answer means that nothing was sent. Where the
   * server knows repeated requests, a `createSubmission` sends it.
   */
  send(): Promise<Answer | null | undefined>;
  /** The server has accepted: closes the screen, or shows what comes next. */
  onSaved(answer: Answer): unknown;
  /** The screen takes further saves after an accepted one. */
  staysOpen?: boolean;
}

/**
 * The save of a screen: one at a time, and none after an accepted one, since a late press while the screen leaves
 * would store the record twice. A popup that stays mounted calls it in its contents, so that each opening begins anew.
 */
export function useSave<Answer>(save: Save<Answer>): { isSaving: boolean; pressSave: () => void } {
  const latestSave = useRef(save);
  const isUnderWay = useRef(false);
  const [isSaving, setSaving] = useState(false);
  useLayoutEffect(() => {
    latestSave.current = save;
  });

  async function run(): Promise<void> {
    const current = latestSave.current;
    const isStored = await attempt(current);
    if (isStored && !current.staysOpen) return;
    isUnderWay.current = false;
    setSaving(false);
  }

  function pressSave(): void {
    if (isUnderWay.current) return;
    isUnderWay.current = true;
    setSaving(true);
    Keyboard.dismiss();
    setTimeout(run, FIELDS_SETTLE);
  }

  return { isSaving, pressSave };
}

/** The client tells of errors and refusals, but not of an answer that can't be read; some screens do. */
function tellUnlessTold(): void {
  const { ui, actions } = useAppStore.getState();
  if (!ui.toast || ui.toast.type === 'loading') actions.showToast({ message: t('Save failed') });
}

/** Whether the server has stored it, whatever went wrong afterwards. */
async function attempt<Answer>({ send, onSaved }: Save<Answer>): Promise<boolean> {
  let isStored = false;
  try {
    const answer = await send();
    isStored = isAccepted(answer);
    if (isStored) await onSaved(answer as Answer);
    else if (isUnreadable(answer)) tellUnlessTold();
  } catch (error) {
    const { ui, actions } = useAppStore.getState();
    if (error instanceof AppUpgradeRequiredError) {
      // The user is told already, but the screen's own loading toast would stay.
      if (ui.toast?.type === 'loading') actions.hideToast();
    } else {
      console.error('[useSave]', error);
      if (!isStored) actions.showToast({ message: t('Save failed') });
    }
  }
  return isStored;
}
